/*
 * Changes settings through the settings screen, for a user and for a device without one, and
 * compares what the screen shows with what the sandbox server holds and has logged. `open`
 * prepares the town and the screen and empties the list of calls, so a test sees only what its own
 * changes cause. Texts, saves and jobs overlap in time, which is why many tests start changes
 * without awaiting them and then move the fake clock.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import type { Sandbox } from '../sandbox/server'
import { settings } from '../src/areas/account/settings'
import { context } from '../src/shell/context'
import { refreshDeviceToken, registerDeviceRecord } from '../src/shell/session'
import { answerDialogs, openScreen, openTown } from './town'

let town: Sandbox
let told: string[]
const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)
/**
 * Gives the server's own record, not the screen's copy. Writing to it acts like a change made on
 * another phone.
 */
const alma = () => town.town.people[0]!.user

async function open({ as }: { as?: string }) {
  town = await openTown({ as })
  // Without a user the settings belong to the device, so its record has to exist before the screen
  // opens.
  if (!as) await refreshDeviceToken((await registerDeviceRecord(null)).id)
  told = answerDialogs()
  const { screen, close } = openScreen(settings)
  // Lets the screen finish loading before the calls are cleared; otherwise its own requests would
  // count as those of a change.
  await pass(0)
  town.calls.length = 0
  const change = (field: string) => screen.Change(screen.offered.find((item) => item.field === field)!)
  return { screen, close, change }
}
beforeEach(() => void vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

describe('a setting of a user', () => {
  test.each([
    ['endUserCampaignOptFlag', 'CampaignOptStatus', 'allowCampaignsUnCheckmsg'],
    ['endUserSurveyOptFlag', 'SurveyOptStatus', 'allowSurveysUnCheckmsg'],
    ['platformNotificationsFlag', 'PushNotificationOptStatus', 'allowNotificationsUnCheckmsg'],
    ['myHomeScreenFlag', 'myHomeScreenFlag', 'dashboardAsHomeScreenCheckmsg'],
    ['mostPopularCategoriesFlag', 'mostPopularCategoriesFlag', 'allowPopulatCategoriesUnCheckmsg'],
  ] as const)('%s is saved at once, with its text and a record of the change', async (field, type, text) => {
    const { change } = await open({ as: 'u1' })
    // Read before the change, because `alma()` returns the live record, which the change alters.
    const flag = !alma()[field]
    await change(field)
    expect(told).toEqual([town.town.texts[text]])
    // The sound flag has to be false on the server whichever setting was changed.
    expect(alma()).toMatchObject({ [field]: flag, endUserSoundnotifyOptFlag: false })
    expect(context.CURRENT_USER![field]).toBe(flag)
    expect(town.town.settingChanges).toEqual([{ endUserId: 'u1', type, flag }])
  })

  test('leaves alone what was chosen on another phone, which is on show when the settings open', async () => {
    const { screen, change } = await open({ as: 'u1' })
    // The screen still holds true for this field. Saving another setting must load the record
    // first, or it would write the old value back.
    alma().endUserSurveyOptFlag = false
    await change('endUserCampaignOptFlag')
    expect([alma(), screen.values]).toEqual(
      Array(2).fill(expect.objectContaining({ endUserCampaignOptFlag: false, endUserSurveyOptFlag: false })),
    )

    alma().endUserSurveyOptFlag = true
    const { screen: again } = openScreen(settings)
    await pass(0)
    expect(again.values.endUserSurveyOptFlag).toBe(true)
  })

  test('is not sent, nor anything that goes along with it, while the record cannot be loaded', async () => {
    const { screen, change } = await open({ as: 'u1' })
    town.faults.push({ match: 'u1/mobile', fail: 'offline' })
    await change('platformNotificationsFlag')
    // Two seconds are enough for the jobs of a change to start, so their absence means something.
    await pass(2000)
    // The switch is back on after two dialogs, and the next check finds no call but GETs, so
    // nothing was written.
    expect([screen.values.platformNotificationsFlag, told.length]).toEqual([true, 2])
    expect(town.calls).toEqual(town.calls.filter((call) => call.startsWith('GET')))
  })

  test('that could not be saved goes back, unless it was changed again since', async () => {
    const { screen, change } = await open({ as: 'u1' })
    town.faults.push({ match: 'campaignOptFlag', fail: 500, times: 1 })
    await change('endUserSurveyOptFlag')
    expect([screen.values.endUserSurveyOptFlag, alma().endUserSurveyOptFlag]).toEqual([true, true])
    expect(told).toHaveLength(2)

    // Three changes in a row go from true to false, true and false. Only the first save fails, 50
    // ms later, when the choice has moved on; putting its old value back then would wrongly end in
    // true.
    town.faults.push({ match: 'campaignOptFlag', fail: 'offline', delay: 50, times: 1 })
    const first = change('endUserSurveyOptFlag')
    const second = change('endUserSurveyOptFlag')
    const third = change('endUserSurveyOptFlag')
    await pass(100)
    await Promise.all([first, second, third])
    expect([screen.values.endUserSurveyOptFlag, alma().endUserSurveyOptFlag]).toEqual([false, false])
  })

  test('changed twice in a row ends as chosen last, whichever text comes first, and whether it comes', async () => {
    const { screen, change } = await open({ as: 'u1' })
    // The first campaign text comes late and the survey text not at all. Campaigns go off and on
    // again and end true, surveys go off once and end false, so a save must depend neither on the
    // order of the texts nor on their arrival.
    town.faults.push({ match: 'allowCampaigns', delay: 50, times: 1 }, { match: 'allowSurveys', fail: 500 })
    const all = ['endUserCampaignOptFlag', 'endUserSurveyOptFlag', 'endUserCampaignOptFlag'].map(change)
    await pass(100)
    await Promise.all(all)
    const kept = { endUserCampaignOptFlag: true, endUserSurveyOptFlag: false }
    expect([screen.values, alma()]).toEqual([expect.objectContaining(kept), expect.objectContaining(kept)])
  })

  // The closed screen shows no text any more, but the choice still reaches the server.
  test('is saved also when the screen was left before its text came', async () => {
    const { close, change } = await open({ as: 'u1' })
    const changed = change('endUserCampaignOptFlag')
    close()
    await changed
    expect([told, alma().endUserCampaignOptFlag]).toEqual([[], false])
  })

  test('starts the jobs that send what is pending: notifications always, surveys when switched on', async () => {
    const { change } = await open({ as: 'u1' })
    const jobs = async () => {
      await pass(2000)
      // `splice(0)` empties the list while reading it, so each count covers the latest change
      // alone: two jobs for notifications, though these are switched off here, none for surveys
      // switched off and one for surveys switched on.
      return town.calls.splice(0).filter((call) => /instant|commcusts/.test(call)).length
    }
    await change('platformNotificationsFlag')
    expect(await jobs()).toBe(2)
    await change('endUserSurveyOptFlag')
    expect(await jobs()).toBe(0)
    await change('endUserSurveyOptFlag')
    expect(await jobs()).toBe(1)
  })

  test('the channel view is saved without a question, and put back when that fails', async () => {
    const { screen } = await open({ as: 'u1' })
    await screen.updateflagvalue('Grid View')
    expect([told, alma().endUser_channel_view_type]).toEqual([[], 'Grid View'])
    // Only the save fails. The view returns to 'Grid View', and the one dialog is that of the
    // failure, as the change itself asks nothing.
    town.faults.push({ match: 'campaignOptFlag', fail: 'offline' })
    await screen.updateflagvalue('List View')
    expect([screen.values.endUser_channel_view_type, told.length]).toEqual(['Grid View', 1])
  })
})

test('a device without a user has three settings of its own', async () => {
  const { screen, change } = await open({})
  // Two of the three are switches in `offered`; the third is the channel view, which is set
  // through `updateflagvalue`.
  expect(screen.offered.map(({ field }) => field)).toEqual(['platformNotificationsFlag', 'mostPopularCategoriesFlag'])
  await change('platformNotificationsFlag')
  await screen.updateflagvalue('List View')
  const device = town.town.devices[0]!
  expect(device).toMatchObject({ platformNotificationsFlag: false, endUser_channel_view_type: 'List View' })
  expect([context.PushNotificationflagNoregister, context.Endusergridviewflag]).toEqual([false, 'List View'])
  // The device's id stands where a user's would. The change of the channel view leaves no entry.
  expect(town.town.settingChanges).toEqual([{ endUserId: device.id, type: 'PushNotificationOptStatus', flag: false }])
})
