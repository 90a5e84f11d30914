import { beforeEach, describe, expect, test, vi } from 'vitest'
import { companyPage } from '../src/companypage/companypage'
import { menuOf, type MenuRow } from '../src/companypage/menu'
import type { CompanyPageData } from '../src/companypage/page'
import { inAppBrowser } from '../src/platform/browser'
import { contact } from '../src/platform/contact'
import { directions } from '../src/platform/directions'
import { cut, hhmmss } from '../src/rules/filters'
import type { ChannelMenuItem } from '../src/services/customer/company'
import type { PublicChannel } from '../src/services/records'
import { context } from '../src/shell/context'
import { openDialogs } from '../src/shell/dialogs'
import { current, go } from '../src/shell/go'
import { preferences } from '../src/shell/preferences'
import type { CompanyPage } from '../src/shell/companypages'
import { fillMarkup } from '../src/ui/parsestyle'
import { answerDialogs, openScreen, openTown } from './town'

let sandbox: Awaited<ReturnType<typeof openTown>>
beforeEach(async () => {
  sandbox = await openTown({ as: 'u1' })
})

async function open(company: string, from: CompanyPage = 'customerdetails') {
  await go(from, { ID: company })
  return openScreen(companyPage)
}
async function opened(company: string, from?: CompanyPage) {
  const { screen } = await open(company, from)
  await vi.waitFor(() => expect(screen.page.Customer && screen.settled.value).toBe(true))
  return screen
}
const labels = (rows: MenuRow[]) => rows.map(({ label }) => label)

describe('the menu', () => {
  const everybody = ['Coupons', 'Surveys', 'Maps & Directions', 'Transactions']
  test.each([
    ['a visitor', undefined, 'k1', everybody, ['Scan and Pay', 'Point of Sale']],
    ['a user', 'u1', 'k1', [...everybody, 'Scan and Pay'], ['Point of Sale', 'All Company Transactions']],
    ['a clerk', 'u4', 'k1', ['Scan and Pay', 'Point of Sale'], ['All Company Transactions']],
    ['an administrator', 'u5', 'k1', ['Point of Sale', 'All Company Transactions'], ['Premium Point of Sale']],
    ['the phone of a premium till', 'u5', 'k3', ['Premium Point of Sale'], ['Point of Sale', 'Maps']],
    ['a ticket reader', 'u5', 'k43', ['Events', 'Tickets', 'Ticket Reader'], ['Voter Information']],
    ['a voter', 'u1', 'k41', ['Voter Information'], ['Ticket Reader', 'Coupons']],
  ])('offers %s what is theirs, as list and grid alike', async (_, as, company, offered, withheld) => {
    await openTown({ as })
    const { menu, tiles } = await opened(company)
    expect(labels(menu.value)).toEqual(expect.arrayContaining(offered))
    expect(labels(menu.value).filter((label) => withheld.includes(label))).toEqual([])
    expect(labels(tiles.value)).toEqual(labels(menu.value))
  })

  const channel = (type: string, name: string, more: Partial<PublicChannel> = {}): PublicChannel => ({
    id: name,
    name,
    type,
    status: 'yes',
    ...more,
  })
  const publicChannels = [
    channel('Text', 'text'),
    channel('FunctionalText', 'functional text'),
    channel('Text', 'closed', { status: 'no' }),
    channel('Social', 'tenth', { channelType: 'default', channelPosition: '10' }),
    channel('Social', 'ninth', { channelType: 'functional', channelPosition: '9' }),
    channel('Social', 'other', { channelType: 'other', channelPosition: '1' }),
  ]
  const entry = (type: string, priority: string, flag: string | boolean = 'true'): ChannelMenuItem => ({
    type,
    priority,
    flag,
  })
  test.each<[why: string, menuOrder: ChannelMenuItem[], shown: string[], status?: string]>([
    [
      '10 comes after 9',
      [entry('couponsEnable', '10'), entry('eventTickets', '1'), entry('Social', '9')],
      ['ninth', 'tenth', 'Coupons'],
    ],
    [
      '2.7 and 2.1 are one place',
      [entry('couponsEnable', '2.7'), entry('myTransacrionsEnable', '2.1')],
      ['Coupons', 'Transactions'],
    ],
    [
      'only the text "true" shows an entry',
      [entry('couponsEnable', '1', true), entry('informationChannel', '2', 'false')],
      [],
    ],
    ['but voters need none', [entry('PrivateChannel', '1', 'false')], ['voters']],
    ['closed channels stay hidden', [entry('informationChannel', '1')], ['text', 'functional text']],
    ['surveys need a new one', [entry('surveys', '1')], []],
    ['unknown kinds show nothing', [entry('constructor', '1'), entry('later', '2')], []],
    ['nothing of a closed company', [entry('couponsEnable', '1')], [], 'Inactive'],
  ])('%s', (_, menuOrder, shown, commCustStatus = 'Active') => {
    const page = {
      Customer: { id: '1', commCustName: 'C', commCustStatus, publicChannels, menuOrder },
      SurveyChannels: [{ id: 's', name: 'survey' }],
      newSurveyChannels: [],
      PVMprivatechannel: [{ id: 'v', commCustId: '1', channelLabelName: 'voters' }],
    } as unknown as CompanyPageData
    expect(labels(menuOf(page))).toEqual(shown)
  })
})

test.each([
  // the company's own view is a grid for k1 and a list for k3
  ['k1', 'default', true],
  ['k3', 'default', false],
  ['k3', undefined, false],
  ['k3', '', true],
  ['k1', 'List View', false],
  ['k3', 'Grid View', true],
])('%s opens for somebody who chose %o as a grid: %s', async (company, choice, grid) => {
  context.CURRENT_USER!.endUser_channel_view_type = choice
  expect((await opened(company)).gridView.value).toBe(grid)
})

test('what arrives late for one company changes nothing for the next', async () => {
  await openTown({ as: 'u5' }).then(({ faults }) => {
    faults.push({ match: 'commcusts/k1/endUserId', delay: 60 }, { match: 'validatePOSMember', delay: 60, times: 1 })
  })
  const first = await open('k1')
  first.close()
  await opened('k3')
  await new Promise((resolve) => setTimeout(resolve, 80))
  expect(context).toMatchObject({ CURRENT_CUSTOMER: { id: 'k3' }, PrePOSID: 'k3pos', POSID: undefined })
  expect(preferences.IndivudualCommcustId).toBe('k3')
})

test('a company that could not be loaded is asked for again', async () => {
  sandbox.faults.push({ match: 'commcusts/k1/endUserId', fail: 'offline', times: 1 })
  const { screen } = await open('k1')
  await vi.waitFor(() => expect(screen.failed.value).toBe(true))
  await screen.load()
  expect([screen.failed.value, screen.page.Customer?.commCustName]).toEqual([false, 'Conch Corner'])
})
