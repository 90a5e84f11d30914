import { computed, reactive } from 'vue'
import { unique } from '../../rules/lists'
import type { NotificationItem } from '../../services/couponservice'
import { eventPage, flurryService } from '../../services/flurryservice'
import { go } from '../../shell/go'
import { loaded } from '../../shell/screen'
import { user } from '../../shell/session'
import { write } from '../../shell/write'
import { knownNotifications, loadNotifications } from './notificationlist'

/** The marks that a company's notifications leave for the way back, and those of the roads that led there. */
const ended = {
  FullNotificationsPage: '',
  PushNotifyCommcustId: '',
  PushNotifyCommcustname: '',
  PushNotifyIsFromPA: '',
}

/** The senders of notifications: companies, and the platform itself. */
export function mynotifications() {
  const registered = !!user()
  const { data, again, ...list } = loaded(loadNotifications)
  // asks again later, since the server may not know a new device yet
  if (!registered) void again(2000)

  const senders = (type: NotificationItem['type']) =>
    unique(
      (data.value ?? knownNotifications()).filter((item) => item.type === type),
      'commCustId',
    )

  async function open({ type, commCustId, commCustName }: NotificationItem) {
    await go('custnotifications', { ID: commCustId, custName: commCustName, IsFromPA: type === 'PN' })
    flurryService.logEvent('My Push Notifications - Individual -Viewed', eventPage(commCustName))
  }

  write({ preferences: ended })
  if (registered) flurryService.logEvent('My Push Notifications-Viewed', eventPage())

  // visitors get notifications from the platform only
  const companies = computed(() => (registered ? senders('SN') : []))
  const platform = computed(() => senders('PN'))
  return reactive({
    ...list,
    companies,
    platform,
    EnableMessageDiv: computed(() => !!data.value && !companies.value.length && !platform.value.length),
    open,
  })
}
