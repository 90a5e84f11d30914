/*
 * Runs the list of one company's notifications. It starts from what the last load left in the
 * shared list, loads again, and keeps the items that match sender type and company. Deleting goes
 * to the server first, then to the shared list, and then opens the screen anew.
 */
import { computed, reactive } from 'vue'
import { followLink } from '../../links/followlink'
import { sameId } from '../../rules/ids'
import { couponservice, type NotificationItem } from '../../services/couponservice'
import { context } from '../../shell/context'
import { findCountry } from '../../shell/country'
import { alert, confirm } from '../../shell/dialogs'
import { changeText } from '../../shell/failures'
import { go, paramsOf } from '../../shell/go'
import { registerPrompt } from '../../shell/registerprompt'
import { log } from '../../shell/log'
import { loadFrame } from '../../shell/menus'
import { whereDeviceIs } from '../../shell/position'
import { loaded, once, spinner, whileOpen } from '../../shell/screen'
import { refreshToken, registerDeviceRecord, user } from '../../shell/session'
import { write } from '../../shell/write'
import { forgetNotification, knownNotifications, loadNotifications } from './notificationlist'

/** Milliseconds until the server knows of a push message that has just arrived, or of a device that is entered here */
const KNOWS_MESSAGE = 3000
/**
 * Has to stay above the 3000 ms after which a visitor's device is entered below, or the repeated
 * load would go out before the server was told of the device.
 */
const KNOWS_DEVICE = 4000

/** The notifications of one company, or of the platform under that company's name. */
export function companynotifications() {
  const here = whileOpen()
  const { ID, custName, IsFromPA } = paramsOf('custnotifications')
  const registered = !!user()
  // Visitors get 'PN' whatever the parameters say. For users the comparison is with the text
  // 'false', so a missing IsFromPA also means 'PN'.
  const type = registered && IsFromPA === 'false' ? 'SN' : 'PN'
  const position = whereDeviceIs()
  /** The list to which its links lead back */
  const list = {
    PushNotifyCommcustId: ID ?? '',
    PushNotifyCommcustname: custName ?? '',
    PushNotifyIsFromPA: IsFromPA ?? '',
  }

  const select = (items: NotificationItem[]) =>
    items.filter((item) => item.type === type && (!ID || sameId(item.commCustId, ID)))
  const known = knownNotifications()
  const { data, again, ...notifications } = loaded(loadNotifications)
  void again(registered ? KNOWS_MESSAGE : KNOWS_DEVICE)
  const CommCustdata = computed(() => select(data.value ?? known))

  const ClickedonNotification = ({ notificationLinkType, notificationLink }: NotificationItem) =>
    followLink(notificationLinkType, notificationLink, { marks: list, position })

  const deletenotification = once(async ({ id, deviceNotificationId }: NotificationItem) => {
    if (!(await confirm('Are you sure you want to delete the notification?'))) return
    const owner = user()
    const deleted = spinner.during(
      owner
        ? couponservice.getdeletenotification(id, owner.id)
        : couponservice.Beforegetdeletenotification(deviceNotificationId!, context.DeviceInfo!.uuid, id),
    )
    try {
      await deleted
    } catch (error) {
      log.error('a notification could not be deleted')
      // The server may have deleted the item before the failure, so the list is loaded again and
      // nothing is forgotten here.
      void notifications.load()
      return alert(changeText(error, 'The notification may have been deleted all the same.'))
    }
    // This replaces the shared array, while `known` and `data` above still hold the deleted item;
    // opening the screen anew starts from the shortened list. It stands before `here`, so the item
    // is forgotten even if that goes no further.
    forgetNotification(id)
    await here(deleted)
    await go('custnotifications', { ID, custName, IsFromPA }, { replace: true })
  })

  // notificationLinkBack acts only while FullNotificationsPage is 'entered', so emptying it here
  // ends the way back of an earlier link.
  write({ preferences: { ...list, FullNotificationsPage: '' } })
  void refreshToken()
  findCountry()
  loadFrame('mynotifications')
  const registrationId = context.REGISTEREDID?.registrationId
  if (!registered && registrationId)
    setTimeout(() => registerDeviceRecord(registrationId).catch(() => log.error('the device was not entered')), 3000)

  return reactive({
    ...notifications,
    CustomerName: custName,
    CommCustdata,
    EnableMessageDiv: computed(() => !!data.value && !CommCustdata.value.length),
    Userwithoutregister: !registered,
    ClickedonNotification,
    deletenotification,
    loadMore: () => registerPrompt('Please register to view more Push Notifications'),
  })
}
