import { beforeEach, describe, expect, test } from 'vitest'
import type { Sandbox } from '../sandbox/server'
import { describeTicket } from '../sandbox/routes/events'
import { adminevents } from '../src/areas/channels/events/adminevents'
import { eventlist } from '../src/areas/channels/events/eventlist'
import { eventdetails } from '../src/areas/channels/events/eventdetails'
import { eventform } from '../src/areas/channels/events/eventform'
import { fulleventimage } from '../src/areas/channels/events/eventtickets'
import { atCheckout, countProblem, onList } from '../src/areas/channels/events/selection'
import { ticketlist } from '../src/areas/channels/events/ticketlist'
import { scanner } from '../src/platform/scanner'
import type { CompanyEvent } from '../src/services/customer/payments'
import { context } from '../src/shell/context'
import { openDialogs } from '../src/shell/dialogs'
import { current, go } from '../src/shell/go'
import { preferences } from '../src/shell/preferences'
import { user } from '../src/shell/session'
import { answerDialogs, openScreen, openTown } from './town'

let town: Sandbox
let told: string[]

async function signIn(as: string) {
  town = await openTown({ as })
  told = answerDialogs()
  preferences.STATUS = '1'
  await go('categories')
}
beforeEach(() => signIn('u1'))

const alma = () => town.town.people[0]!
const at = (state: string) => expect.poll(() => current.name).toBe(state)
async function press(button: string) {
  await expect.poll(() => openDialogs.length).toBe(1)
  const { props, close } = openDialogs[0]!
  expect((props as { buttons: string[] }).buttons).toContain(button)
  close(button)
}

async function openEvents() {
  await go('customerdetails', { ID: 'k43' })
  await go(
    'commcustevents',
    { ID: 'k43', EventName: 'Events', publicId: 'k43events' },
    { preferences: { Pagefrom: 'customerdetails' } },
  )
  const { screen } = openScreen(eventlist)
  await expect.poll(() => screen.content).toBeTruthy()
  return screen
}
/** Chooses events by their place on the list, and opens the checkout. */
async function choose(...counts: [place: number, count: string][]) {
  const events = await openEvents()
  for (const [place, count] of counts) {
    const choice = events.content!.choices[place]!
    events.tick(choice)
    choice.count = count
  }
  await events.selected()
  const { screen } = openScreen(eventdetails)
  await expect.poll(() => screen.content).toBeTruthy()
  return screen
}

test.each<[number, number | 'noLimit', string, string, string]>([
  [5, 'noLimit', '5', '', ''],
  [5, 'noLimit', '6', 'exceed the limit', 'exceed the limit'],
  [5, 2, '3', 'limit of 2 to enter', 'limit of 2 to buy'],
  [1, 2, '3', 'limit of 2 to enter', 'exceed the limit'],
  [5, 2, '0', 'Please enter Valid', 'Enter Valid'],
  [5, 2, 'x', 'Please enter Valid', 'Enter Valid'],
])('%s tickets are left, %s for each: %s', (maxSoldTickets, maxNumOfTickets, count, listed, checkedOut) => {
  const choice = { event: { maxSoldTickets, maxNumOfTickets } as CompanyEvent, count }
  expect([countProblem(choice, onList), countProblem(choice, atCheckout)]).toEqual([
    expect.stringContaining(listed),
    expect.stringContaining(checkedOut),
  ])
})

describe('tickets', () => {
  test('are chosen in their order, bought at the price on the screen, and then shown', async () => {
    const screen = await choose([1, '2'], [3, '9'], [0, '3'])
    // the event with 9 tickets is missing, since that is above the limit
    expect(screen.choices.map(({ event }) => event.eventName)).toEqual(['Grandstand Seats', 'Rush on Bay Street'])
    expect(screen.charges).toEqual({ subTotal: 41.55, service: 2.08, tax: 4.99, total: 48.62 })
    void screen.Purchasedata()
    void screen.Purchasedata()
    await press('Ok')
    await at('customerdetails')
    expect(town.town.transactions).toMatchObject([{ subTotal: 48.62, totalTickets: [2, 3], ticketPrice: [11.4, 6.25] }])
    expect(alma().balance).toBe(201.38)

    await go('mytickets')
    const companies = openScreen(ticketlist).screen
    await expect.poll(() => companies.rows).toEqual([{ id: 'k43', name: 'Rushin Parade Company', count: 5 }])
    await companies.open(companies.rows![0]!)
    const events = openScreen(ticketlist).screen
    await expect
      .poll(() => events.rows?.map(({ name, count }) => [name, count]))
      .toEqual([
        ['Grandstand Seats', 2],
        ['Rush on Bay Street', 3],
      ])
  })

  test('whose count was changed are bought at their new price only', async () => {
    const screen = await choose([0, '3'], [1, '2'])
    screen.choices[0]!.typed = '0'
    screen.choices[1]!.typed = '1'
    screen.Updatedata()
    await screen.Purchasedata()
    expect(screen.choices.map(screen.problemOf)).toEqual([
      expect.stringContaining('Enter Valid'),
      expect.stringContaining('tap Update'),
    ])
    expect([screen.charges?.subTotal, town.town.transactions]).toEqual([41.55, []])
    screen.choices[0]!.typed = '2'
    screen.Updatedata()
    expect([screen.canBuy, screen.charges?.subTotal]).toEqual([true, 23.9])
    screen.eventdelete(1)
    void screen.Purchasedata()
    await press('Ok')
    expect(town.town.transactions).toMatchObject([{ totalTickets: [2] }])
    expect(screen.canBuy).toBe(false)
  })

  test.each([
    [
      'that are gone',
      () => (town.town.events.find(({ id }) => id === 'k43event1')!.maxSoldTickets = 1),
      'commcustevents',
    ],
    ['at a wrong price', () => (town.town.events.find(({ id }) => id === 'k43event1')!.ticketCost = 7), 'EventDetails'],
  ])('%s are not bought: "Ok" leads to the list or stays', async (_, arrange, state) => {
    const screen = await choose([0, '3'])
    arrange()
    void screen.Purchasedata()
    await press('Ok')
    await at(state)
    expect([alma().balance, screen.canBuy]).toEqual([250, true])
  })

  test('are asked for where none were chosen, and where their number is missing', async () => {
    const events = await openEvents()
    await events.selected()
    expect(events.errors?.none).toBe('Please choose an event')
    const choice = events.content!.choices[1]!
    events.tick(choice)
    await events.selected()
    expect([events.errors?.none, events.problemOf(choice), current.name]).toEqual([
      '',
      expect.stringContaining('Please enter Valid'),
      'commcustevents',
    ])
  })

  test('are for active users: others are led back to where they were', async () => {
    await go('customerdetails', { ID: 'k43' })
    await go('commcustevents', { ID: 'k43', EventName: 'Events', publicId: 'k43events' })
    context.Userstatus = 'inActive'
    const { screen } = openScreen(eventlist)
    await expect.poll(() => openDialogs.length).toBe(1)
    openDialogs[0]!.close('OK')
    await at('customerdetails')
    expect(screen.content).toBeUndefined()
  })

  test('cannot be bought until their charges are known', async () => {
    town.faults.push({ match: 'k43/publicChannels', fail: 500, times: 1 })
    const events = await openEvents()
    await events.selected()
    const { screen } = openScreen(eventdetails)
    await expect.poll(() => screen.failed).toBe(true)
    expect(screen.canBuy).toBe(false)
  })
})

test('the view of a ticket shows the one that was tapped, although others were bought since', async () => {
  const ticket = { eventId: 'k43event1', endUserId: 'u1', createdDtTime: 1, status: 'notverified' as const }
  for (const id of ['t1', 't2', 't3']) town.town.tickets.push({ ...ticket, id, code: id })
  await go('fulleventimage', {
    ID: 't1',
    Index: 0,
    TicketEventId: 'k43event1',
    TicketEventName: 'Rush',
    CommcustId: 'k43',
    commcustName: 'Rushin Parade Company',
  })
  const { screen } = openScreen(fulleventimage)
  await expect.poll(() => [screen.tickets?.[screen.place]?.id, screen.isLast]).toEqual(['t1', true])
})

describe('at the door', () => {
  const code = () => describeTicket(town.town, town.town.tickets.at(-1)!).text
  async function open(text: () => string) {
    scanner.scan = async () => text()
    await go('admincommcustevents', { ID: 'k43', Name: 'Rushin Parade Company', PrivaeChannelId: 'k43reader' })
    const { screen } = openScreen(adminevents)
    await screen.scan()
    await expect.poll(() => told.length || screen.verdict).toBeTruthy()
    return screen
  }
  beforeEach(async () => {
    await signIn('u5')
    const ticket = { eventId: 'k43event1', endUserId: 'u1', createdDtTime: 1, status: 'notverified' as const }
    town.town.tickets.push({ ...ticket, id: 't1', code: 'T1' })
  })

  test('a ticket lets one person in, however slowly the server takes it down', async () => {
    town.faults.push({ match: 'updateStatus', delay: 100, times: 1 })
    const screen = await open(code)
    expect(screen.verdict?.type).toBe('verified')
    expect(screen.ticket).toMatchObject({
      endUserName: 'Alma Rolle',
      event: 'Rush on Bay Street',
      lines: ['Admits one'],
    })
    await screen.scan()
    await expect.poll(() => screen.verdict?.type).toBe('already verified')
    expect(told).toEqual([])
  })

  test('a ticket whose admission was not recorded can be scanned again', async () => {
    town.faults.push({ match: 'updateStatus', delay: 100, fail: 500, times: 1 })
    const screen = await open(code)
    await screen.scan()
    await expect.poll(() => [told.length, screen.verdict?.type]).toEqual([1, 'verified'])
    await screen.scan()
    await expect.poll(() => screen.verdict?.type).toBe('already verified')
  })

  test.each([
    ['the check', { match: 'qrCodeVerification', fail: 500 }, 'Ticket T1 could not be checked.', undefined],
    ['the verdict', { match: 'qrCodeVerification', fail: 200 }, 'Ticket T1 could not be checked.', undefined],
    ['the admission', { match: 'updateStatus', fail: 500 }, 'The admission of ticket T1 was not recorded.', 'verified'],
    ['the answer to it', { match: 'updateStatus', fail: 'offline' as const }, 'that was just now.', 'verified'],
  ])('the reader hears of it when %s failed', async (_, fault, words, type) => {
    town.faults.push(fault)
    const screen = await open(code)
    await expect.poll(() => told).toEqual([expect.stringContaining(words)])
    expect(screen.verdict?.type).toBe(type)
  })

  test('a verdict that comes after the next ticket was scanned is told', async () => {
    let text = code()
    town.town.tickets.push({ ...town.town.tickets.at(-1)!, id: 't2', code: 'T2' })
    town.faults.push({ match: 'qrCodeVerification', delay: 200, times: 1 })
    scanner.scan = async () => text
    await go('admincommcustevents', { ID: 'k43', Name: 'Rushin Parade Company', PrivaeChannelId: 'k43reader' })
    const { screen } = openScreen(adminevents)
    await screen.scan()
    text = text.replace('T1', 'T2')
    await screen.scan()
    await expect.poll(() => told).toEqual(['Ticket T1 of Alma Rolle: Welcome! This ticket is valid.'])
    expect([screen.ticket?.qrCode, screen.verdict?.type]).toEqual(['T2', 'verified'])
  })

  test.each([
    ['another company', () => code().replace('commCustId:k43', 'commCustId:k44'), 'Invalid CommercialCustomer'],
    ['something else', () => 'a:1,b:2', 'Scanning Cancelled'],
    ['nobody', () => '', 'Scanning Cancelled'],
  ])('a code of %s is not sent', async (_, text, words) => {
    const screen = await open(text)
    expect([screen.phase, told]).toEqual(['rescan', [expect.stringContaining(words)]])
    expect(town.calls.join()).not.toContain('qrCodeVerification')
  })
})

test('a registration asks for the price of the ticket, can be corrected, and is sent once', async () => {
  await go('eventregistrationform', {
    commCustId: 'k43',
    eventId: 'k43event1',
    eventName: 'Rush on Bay Street',
    ticketCost: '6.25',
  })
  const { screen } = openScreen(eventform)
  screen.form.countryCode = 'US'
  screen.form.amount = '6'
  await screen.submit()
  screen.form.amount = '6.250'
  await screen.submit()
  screen.form.amount = '6.25'
  void screen.submit()
  await expect.poll(() => openDialogs[0]?.props).toMatchObject({ amount: 6.25, whom: 'for Rush on Bay Street' })
  await press('Ok')
  await screen.submit()
  expect([told, alma().balance, user()?.countryCode]).toEqual([['Please enter valid amount'], 243.75, 'BS'])
  expect(screen.form.message).toContain('Rush on Bay Street')
})
