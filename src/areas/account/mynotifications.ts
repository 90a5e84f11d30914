import { computed, reactive, ref, shallowRef } from 'vue'
import { unique } from '../../rules/lists'
import type { NotificationItem } from '../../services/couponservice'
import { eventPage, flurryService } from '../../services/flurryservice'
import { context } from '../../shell/context'
import { go } from '../../shell/go'
import { log } from '../../shell/log'
import { busyWhile, pause, whileOpen } from '../../shell/screen'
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

/** Whom the notifications come from: companies, and the platform itself. */
export function mynotifications() {
  const here = whileOpen()
  const loading = busyWhile()
  const failed = ref(false)
  const registered = !!user()
  const items = shallowRef<NotificationItem[]>()

  const senders = (type: NotificationItem['type']) =>
    unique(
      (items.value ?? knownNotifications()).filter((item) => item.type === type),
      'commCustId',
    )

  async function load() {
    failed.value = false
    try {
      items.value = await here(loading.during(loadNotifications()))
    } catch {
      log.error('no notifications')
      failed.value = true
    }
  }

  async function open({ type, commCustId, commCustName }: NotificationItem) {
    await go('custnotifications', { ID: commCustId, custName: commCustName, IsFromPA: type === 'PN' })
    flurryService.logEvent('My Push Notifications - Individual -Viewed', eventPage(commCustName))
  }

  write({ preferences: ended })
  context.CategorySearch = ''
  if (registered) {
    flurryService.logEvent('My Push Notifications-Viewed', eventPage())
    void load()
  }
  // a new device is given the time to be entered with the server
  else void here(loading.during(pause(2000))).then(load)

  // a device without a user hears of the platform alone
  const companies = computed(() => (registered ? senders('SN') : []))
  const platform = computed(() => senders('PN'))
  return reactive({
    companies,
    platform,
    EnableMessageDiv: computed(() => !!items.value && !companies.value.length && !platform.value.length),
    loading,
    failed,
    load,
    open,
  })
}
