import type { Id } from '../rules/ids'
import { main, post, put, unread } from './http'
import type { EndUser } from './records'

/** What may be chosen before registration too; as in the user's record, an absent value is not sent. */
type DeviceSettings = Pick<
  EndUser,
  'platformNotificationsFlag' | 'mostPopularCategoriesFlag' | 'endUser_channel_view_type'
>
type UserSettings = DeviceSettings &
  Pick<EndUser, 'endUserCampaignOptFlag' | 'endUserSurveyOptFlag' | 'endUserSoundnotifyOptFlag' | 'myHomeScreenFlag'>

export const usersettingservice = {
  changeCampaignStatus: (settings: UserSettings & { endUserId: Id }) =>
    put<void>(main`mobileappext/endUser/campaignOptFlag`, settings, unread),
  BeforechangeCampaignStatus: (recordId: Id, settings: DeviceSettings) =>
    put<void>(main`mobileappext/endUser/registerKVTrailerVersion/${recordId}`, settings, unread),
  /** The id is the user's, or the device record's before registration. */
  SettingChangeStatusbyUser: (
    endUserId: Id,
    type:
      | 'CampaignOptStatus'
      | 'PushNotificationOptStatus'
      | 'SurveyOptStatus'
      | 'myHomeScreenFlag'
      | 'mostPopularCategoriesFlag',
    flag: boolean,
  ) => post<void>(main`mobileApp/endUserOptedFlag`, { endUserId, type, flag }, unread),
  changeGCMSoundStatus: (endUserId: Id, endUserSoundnotifyOptFlag: boolean) =>
    put<void>(main`mobileappext/endUser/endUserNotificationSound`, { endUserId, endUserSoundnotifyOptFlag }, unread),
}
