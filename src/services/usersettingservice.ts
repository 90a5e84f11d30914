import type { Id } from '../rules/ids'
import { main, post, put, unread } from './http'

export type ChannelView = 'default' | 'List View' | 'Grid View'

export const usersettingservice = {
  changeCampaignStatus: (
    endUserId: Id,
    endUserCampaignOptFlag: boolean,
    endUserSurveyOptFlag: boolean,
    endUserSoundnotifyOptFlag: boolean,
    platformNotificationsFlag: boolean,
    myHomeScreenFlag: boolean,
    mostPopularCategoriesFlag: boolean,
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
    platformNotificationsFlag: boolean,
    mostPopularCategoriesFlag: boolean,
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
