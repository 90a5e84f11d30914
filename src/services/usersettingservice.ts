import type { Id } from '../rules/ids'
import { main, post, put, unread } from './http'

/** As the record holds it: an absent value is not sent, an empty one is sent as null. */
type Switch = boolean | null | undefined
/** "default", "List View" or "Grid View" */
type ChannelView = string | null | undefined

export const usersettingservice = {
  changeCampaignStatus: (
    endUserId: Id,
    endUserCampaignOptFlag: Switch,
    endUserSurveyOptFlag: Switch,
    endUserSoundnotifyOptFlag: Switch,
    platformNotificationsFlag: Switch,
    myHomeScreenFlag: Switch,
    mostPopularCategoriesFlag: Switch,
    endUser_channel_view_type: ChannelView,
  ) =>
    put<void>(
      main`mobileappext/endUser/campaignOptFlag`,
      {
        endUserId,
        endUserCampaignOptFlag,
        endUserSurveyOptFlag,
        endUserSoundnotifyOptFlag,
        platformNotificationsFlag,
        myHomeScreenFlag,
        mostPopularCategoriesFlag,
        endUser_channel_view_type,
      },
      unread,
    ),
  BeforechangeCampaignStatus: (
    recordId: Id,
    platformNotificationsFlag: Switch,
    mostPopularCategoriesFlag: Switch,
    endUser_channel_view_type: ChannelView,
  ) =>
    put<void>(
      main`mobileappext/endUser/registerKVTrailerVersion/${recordId}`,
      { platformNotificationsFlag, mostPopularCategoriesFlag, endUser_channel_view_type },
      unread,
    ),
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
