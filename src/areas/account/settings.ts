import { computed, onScopeDispose, reactive, ref, shallowReactive } from 'vue'
import type { EndUser } from '../../services/records'
import { aboutService } from '../../services/aboutservice'
import { eventPage, flurryService } from '../../services/flurryservice'
import { registerService } from '../../services/registerservice'
import { usersettingservice } from '../../services/usersettingservice'
import { context } from '../../shell/context'
import { alert } from '../../shell/dialogs'
import { failureText } from '../../shell/failures'
import { log } from '../../shell/log'
import { endUserId, refreshUser, user } from '../../shell/session'
import { ownRecord, sendChanges } from './saveprofile'

/** The settings by their field in the user's record. */
type Flag =
  | 'endUserCampaignOptFlag'
  | 'endUserSurveyOptFlag'
  | 'platformNotificationsFlag'
  | 'myHomeScreenFlag'
  | 'mostPopularCategoriesFlag'

interface Switch {
  label: string
  field: Flag
  /** The setting's name in the server's texts and in usage events */
  name: string
  /** The setting's name in the record of a change */
  type: Parameters<typeof usersettingservice.SettingChangeStatusbyUser>[1]
}

const switches: Switch[] = [
  { label: 'Campaigns', field: 'endUserCampaignOptFlag', name: 'allowCampaigns', type: 'CampaignOptStatus' },
  { label: 'Surveys', field: 'endUserSurveyOptFlag', name: 'allowSurveys', type: 'SurveyOptStatus' },
  {
    label: 'Platform Notifications',
    field: 'platformNotificationsFlag',
    name: 'allowNotifications',
    type: 'PushNotificationOptStatus',
  },
  {
    label: 'Start with My Home Screen',
    field: 'myHomeScreenFlag',
    name: 'dashboardAsHomeScreen',
    type: 'myHomeScreenFlag',
  },
  {
    label: 'Most popular categories',
    field: 'mostPopularCategoriesFlag',
    name: 'allowPopulatCategories',
    type: 'mostPopularCategoriesFlag',
  },
]

/** Where the choices of a device are kept before its user has registered. */
const deviceFields = {
  platformNotificationsFlag: 'PushNotificationflagNoregister',
  mostPopularCategoriesFlag: 'ChangemostPopularCategoriesStatusNoregister',
  endUser_channel_view_type: 'Endusergridviewflag',
} as const
const ofDevice = (field: string): field is keyof typeof deviceFields => field in deviceFields

export const Gridviewflag = ['default', 'List View', 'Grid View']

type Values = Pick<EndUser, Flag | 'endUser_channel_view_type'>

/** The settings in a user's record or, before registration, those of the device. */
function valuesIn(record: EndUser | undefined): Values {
  const fields = [...switches.map(({ field }) => field), 'endUser_channel_view_type' as const]
  const valueOf = (field: keyof Values) => {
    if (record) return record[field]
    return ofDevice(field) ? context[deviceFields[field]] : undefined
  }
  return Object.fromEntries(fields.map((field) => [field, valueOf(field)]))
}

/** Choices that are still being saved, by field. They outlive the screen, so that the next visit shows them. */
const chosen = shallowReactive(new Map<keyof Values, Values>())

/** The user's choices of what to receive and how the app looks. Every change is saved at once. */
export function settings() {
  const NoUser = !user()
  const values = computed((): Values => Object.assign(valuesIn(user()), ...chosen.values()))
  const Mostpopularcat = ref(false)
  let open = true
  onScopeDispose(() => (open = false))

  /**
   * Shows a change at once and saves it after the ones before it, so that the last choice stands whatever the server
   * answers first. A change that fails is taken back, unless there was a newer one.
   */
  async function change(field: keyof Values, value: boolean | string, keep: () => Promise<void>) {
    const mine: Values = { [field]: value }
    chosen.set(field, mine)
    try {
      await ownRecord.change(() => keep().finally(() => chosen.get(field) === mine && chosen.delete(field)))
    } catch (error) {
      log.error('a setting was not saved')
      await alert(failureText(error, 'Your setting could not be saved. Please try again.'))
    }
  }

  /** Saves all settings with the changed one; `along` sends what belongs to the change. */
  async function save(field: keyof Values, value: boolean | string, event: string, along: () => void) {
    const owner = user()
    const send = async (record?: EndUser) => {
      const all = { ...valuesIn(record), [field]: value }
      const saved = record
        ? usersettingservice.changeCampaignStatus({ ...all, endUserId: record.id!, endUserSoundnotifyOptFlag: false })
        : usersettingservice.BeforechangeCampaignStatus(endUserId()!, all)
      along()
      await saved
    }
    await (owner ? sendChanges({ [field]: value }, send) : send())
    if (owner && user()?.id === owner.id) context.CURRENT_USER = { ...user(), [field]: value }
    else if (ofDevice(field)) context[deviceFields[field]] = value as never
    flurryService.logEvent(`Settings-${event}-Viewed`, eventPage(value))
  }

  /** The jobs that send what is pending under the new setting. */
  function sendPending(more: boolean) {
    const { platform, uuid } = context.DeviceInfo!
    const id = endUserId()!
    setTimeout(() => {
      if (NoUser) void registerService.BatchJoBFromMobileBeforereg(uuid, platform)
      else void registerService.BatchJoBFromMobile(id, platform)
      if (!more) return
      if (NoUser) void registerService.BeforeRegBatchJoBFromMobileForSurvey(id, platform, uuid)
      else void registerService.batchjobforAdvanceNotifications(id)
    }, 2000)
  }

  function Change({ field, name, type }: Switch) {
    const value = !values.value[field]
    return change(field, value, async () => {
      const explained = aboutService.getAllTextData(`${name}${value ? 'Check' : 'UnCheck'}msg`)
      const text = await explained.catch(() => log.warn('a setting is changed without the text that explains it'))
      if (open && text) await alert(text.alertMsg)
      await save(field, value, name, () => {
        void usersettingservice.SettingChangeStatusbyUser(endUserId()!, type, value)
        if (field === 'platformNotificationsFlag') sendPending(true)
      })
      const { platform, uuid } = context.DeviceInfo!
      if (field === 'endUserSurveyOptFlag' && value)
        void registerService.BatchJoBFromMobileForSurvey(endUserId()!, platform, uuid)
    })
  }

  const updateflagvalue = (view: string) =>
    change('endUser_channel_view_type', view, () =>
      save('endUser_channel_view_type', view, 'App Page View Option', () => sendPending(false)),
    )

  if (!NoUser) refreshUser().catch(() => log.warn('the settings on show may be old'))
  registerService.MobileDashboardSetting().then(
    (list) => (Mostpopularcat.value = list.some(({ type }) => type === 'Most Popular')),
    () => log.error('no dashboard settings'),
  )
  flurryService.logEvent('Settings-Viewed', eventPage())

  return reactive({
    values,
    /** The switches that the user, or a device without one, is offered */
    offered: computed(() =>
      switches
        .filter(({ field }) => !NoUser || ofDevice(field))
        .filter(({ field }) => field !== 'mostPopularCategoriesFlag' || Mostpopularcat.value),
    ),
    Change,
    updateflagvalue,
  })
}
