/*
 * Drives the screens for events, tickets and registrations against a sandbox server that is opened
 * anew before each test. A test moves by route with go, opens the screen that belongs there with
 * openScreen, calls its methods as taps would, and then compares the screen with the data in the
 * sandbox. Failures and slow answers are arranged by pushing faults, which have to be in place
 * before the request they should meet. Two kinds of dialogs are watched: those of the shell in
 * openDialogs, closed by the test itself, and the texts that answerDialogs gathers in told.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import type { Fault, Sandbox } from '../sandbox/server'
import { describeTicket } from '../sandbox/routes/events'
import { adminevents } from '../src/areas/channels/events/adminevents'
import { eventlist } from '../src/areas/channels/events/eventlist'
import { eventdetails } from '../src/areas/channels/events/eventdetails'
import { eventform } from '../src/areas/channels/events/eventform'
import { eventtickets, fulleventimage } from '../src/areas/channels/events/eventtickets'
import { atCheckout, countProblem, onList } from '../src/areas/channels/events/selection'
import { ticketlist } from '../src/areas/channels/events/ticketlist'
import { pin } from '../src/areas/wallet/pin'
import { nativeDialogs } from '../src/platform/dialogs'
import { scanner } from '../src/platform/scanner'
import type { CompanyEvent } from '../src/services/customer/payments'
import { pressBack } from '../src/shell/back'
import { context } from '../src/shell/context'
import { openDialogs } from '../src/shell/dialogs'
import { raise } from '../src/shell/events'
import { current, go, stepBack } from '../src/shell/go'
import { preferences } from '../src/shell/preferences'
import { user } from '../src/shell/session'
import { answerDialogs, openScreen, openTown } from './town'

/**
 * Both are assigned again by signIn, so helpers must read them when they run and not keep an
 * earlier sandbox or list.
 */
let town: Sandbox
let told: string[]

/**
 * Opens a new sandbox for the given person and starts at the categories page. STATUS '1' lets
 * guarded pages open directly; the registration test sets '0' and meets the PIN page first.
 */
async function signIn(as: string) {
  town = await openTown({ as })
  told = answerDialogs()
  preferences.STATUS = '1'
  await go('categories')
}
beforeEach(() => signIn('u1'))

const alma = () => town.town.people[0]!
/**
 * Hands out the object that the sandbox itself holds, so that assigning to its price or its number
 * of tickets changes what the server answers from then on.
 */
const event = (wanted: string) => town.town.events.find(({ id }) => id === wanted)!
/**
 * Polls, since a page change may follow some time after the tap that caused it.
 */
const at = (state: string) => expect.poll(() => current.name).toBe(state)
/**
 * Waits for exactly one open dialog, so a second one, as from a double tap, makes the test fail
 * here. The button must be among those offered before the dialog is closed with it.
 */
async function press(button: string) {
  await expect.poll(() => openDialogs.length).toBe(1)
  const { props, close } = openDialogs[0]!
  expect((props as { buttons: string[] }).buttons).toContain(button)
  close(button)
}

/**
 * Passes through the company's page first, which gives the events page somewhere to lead back to;
 * several tests expect to end up at customerdetails.
 */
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
  // Places count on the events page. The checkout may hold fewer choices, so an index there need
  // not be the same as the place given here.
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

// Each row gives the tickets left, the limit for each buyer, the typed count, and a part of the
// message on the list and at the checkout. The two differ in which rule speaks first: with 1
// ticket left, a limit of 2 and a count of 3, the list names the limit while the checkout says
// that the count exceeds what is left.
test.each<[number, number | 'noLimit', string, string, string]>([
  [5, 'noLimit', '5', '', ''],
  [5, 'noLimit', '6', 'exceed the limit', 'exceed the limit'],
  [5, 2, '3', 'limit of 2 to enter', 'limit of 2 to buy'],
  [1, 2, '3', 'limit of 2 to enter', 'exceed the limit'],
  [5, 2, '0', 'Please enter Valid', 'Enter Valid'],
  [5, 2, 'x', 'Please enter Valid', 'Enter Valid'],
])('%s tickets are left, %s for each: %s', (maxSoldTickets, maxNumOfTickets, count, listed, checkedOut) => {
  const choice = { event: { ticketCost: 5, maxSoldTickets, maxNumOfTickets } as CompanyEvent, count }
  expect([countProblem(choice, onList), countProblem(choice, atCheckout)]).toEqual([
    expect.stringContaining(listed),
    expect.stringContaining(checkedOut),
  ])
})

describe('tickets', () => {
  test('are chosen in their order, bought at the price on the screen, and then shown', async () => {
    // The second event is chosen before the first to show that the checkout sorts by the list and
    // not by the order of the taps.
    const screen = await choose([1, '2'], [3, '9'], [0, '3'])
    // the event with 9 tickets is missing, since that is above the limit
    expect(screen.choices.map(({ event }) => event.eventName)).toEqual(['Grandstand Seats', 'Rush on Bay Street'])
    // 2 at 11.40 and 3 at 6.25 make 41.55. Service is 5 percent, 2.0775, shown as 2.08, and tax is
    // 12 percent, 4.986, shown as 4.99. The total adds the rounded amounts to 48.62; rounding just
    // once at the end would give 48.61.
    expect(screen.charges).toEqual({ subTotal: 41.55, service: 2.08, tax: 4.99, total: 48.62 })
    // Two calls without waiting stand for a double tap. One dialog and one transaction must come
    // of them.
    void screen.Purchasedata()
    void screen.Purchasedata()
    await press('Ok')
    await at('customerdetails')
    // The subTotal that is sent is the screen's total with charges, 48.62, and not its subTotal of
    // 41.55. Counts and prices are parallel lists in the order of the checkout.
    expect(town.town.transactions).toMatchObject([{ subTotal: 48.62, totalTickets: [2, 3], ticketPrice: [11.4, 6.25] }])
    // The balance starts at 250, and 250 less 48.62 leaves 201.38.
    expect(alma().balance).toBe(201.38)

    await go('mytickets')
    const companies = openScreen(ticketlist).screen
    await expect.poll(() => companies.rows).toEqual([{ id: 'k43', name: 'Rushin Parade Company', count: 5 }])
    await companies.open(companies.rows![0]!)
    // The same screen serves both levels: first companies with the sum of their tickets, 2 + 3 =
    // 5, then the events of the company that was opened. It has to be opened again after the move
    // to read the new level.
    const events = openScreen(ticketlist).screen
    await expect
      .poll(() => events.rows?.map(({ name, count }) => [name, count]))
      .toEqual([
        ['Grandstand Seats', 2],
        ['Rush on Bay Street', 3],
      ])
    // the server may not know its name
    await events.open({ ...events.rows![0]!, name: undefined! })
    openScreen(eventtickets)
    expect(current.title).toBe('Tickets')
  })

  test('whose count was changed are bought at their new price only', async () => {
    const screen = await choose([0, '3'], [1, '2'])
    // What is typed takes effect with Updatedata alone. Here '0' is not a valid count, so nothing
    // is taken over: the first choice shows its error, the second still asks for Update, and the
    // sum stays at 41.55 with nothing bought.
    screen.choices[0]!.typed = '0'
    screen.choices[1]!.typed = '1'
    screen.Updatedata()
    await screen.Purchasedata()
    expect(screen.choices.map(screen.problemOf)).toEqual([
      expect.stringContaining('Enter Valid'),
      expect.stringContaining('tap Update'),
    ])
    expect([screen.charges?.subTotal, town.town.transactions]).toEqual([41.55, []])
    // Once both entries are valid the update goes through: 2 at 6.25 and 1 at 11.40 make 23.90.
    screen.choices[0]!.typed = '2'
    screen.Updatedata()
    expect([screen.canBuy, screen.charges?.subTotal]).toEqual([true, 23.9])
    // Removing the second choice leaves one event in the purchase. Afterwards the checkout must
    // not offer the same tickets for a second sale.
    screen.eventdelete(1)
    void screen.Purchasedata()
    await press('Ok')
    expect(town.town.transactions).toMatchObject([{ totalTickets: [2] }])
    expect(screen.canBuy).toBe(false)
  })

  test('that were bought while the user went on are listed, and not for sale again a step back', async () => {
    const screen = await choose([0, '3'])
    // The delay keeps the purchase open while the user is already on another page. The list there
    // is empty at first, and has to fill by itself once the purchase is through.
    town.faults.push({ match: 'purchase', delay: 300 })
    void screen.Purchasedata()
    await go('mytickets')
    const companies = openScreen(ticketlist).screen
    await expect.poll(() => companies.rows).toEqual([])
    await press('Ok')
    await expect.poll(() => companies.rows).toMatchObject([{ count: 3 }])
    await stepBack()
    // The step back opens the checkout anew, and its choices must be gone, or the same tickets
    // could be bought twice.
    expect(openScreen(eventdetails).screen.choices).toEqual([])
  })

  // The sandbox is changed after the checkout has loaded, so the screen still shows the old stock,
  // price or balance and the server has to refuse. The last two columns are the button that is
  // pressed and the page where the user ends up.
  test.each([
    ['that are gone', () => (event('k43event1').maxSoldTickets = 1), 'Ok', 'commcustevents'],
    ['at a wrong price', () => (event('k43event1').ticketCost = 7), 'Ok', 'commcustevents'],
    ['for want of credits', () => (alma().balance = 1), 'Cancel', 'customerdetails'],
  ])('%s are not bought: "%s" leads to where that is seen', async (_, arrange, button, state) => {
    const screen = await choose([0, '3'])
    arrange()
    void screen.Purchasedata()
    await press(button)
    await at(state)
    expect(town.town.transactions).toEqual([])
  })

  // An empty price is reported as a problem of the choice and must not count as free. The text
  // '11.40' is reckoned as a number: 2 tickets make 22.80, and with 1.14 service and 2.74 tax
  // 26.68 is paid.
  test('whose price is missing are not sold, and one that is a text is paid as a number is', async () => {
    Object.assign(event('k43event1'), { ticketCost: '' })
    Object.assign(event('k43event2'), { ticketCost: '11.40' })
    const events = await openEvents()
    const both = events.content!.choices.slice(0, 2)
    for (const choice of both) {
      events.tick(choice)
      choice.count = '2'
    }
    expect(both.map(events.problemOf)).toEqual([expect.stringContaining('price'), ''])
    await events.selected()
    const { screen } = openScreen(eventdetails)
    await expect.poll(() => screen.charges).toMatchObject({ subTotal: 22.8 })
    void screen.Purchasedata()
    await press('Ok')
    expect(town.town.transactions).toMatchObject([{ subTotal: 26.68, totalTickets: [2] }])
  })

  // The two errors live in different places. With nothing ticked, errors.none is set; as soon as
  // an event is ticked that message goes, and the missing count is reported for the choice itself.
  // Either way the user stays on the page.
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
    // Set after the page change and before the screen opens, since the screen looks at the status
    // when it starts. It then loads no content and leads back once the dialog is closed.
    context.Userstatus = 'inActive'
    const { screen } = openScreen(eventlist)
    await expect.poll(() => openDialogs.length).toBe(1)
    openDialogs[0]!.close('OK')
    await at('customerdetails')
    expect(screen.content).toBeUndefined()
  })

  test('cannot be bought until their charges are known', async () => {
    // One failing answer about the company's channel is enough to leave the checkout without
    // charges. It must then show the failure and keep buying closed, for the sum would be
    // incomplete.
    town.faults.push({ match: 'k43/publicChannels', fail: 500, times: 1 })
    const events = await openEvents()
    await events.selected()
    const { screen } = openScreen(eventdetails)
    await expect.poll(() => screen.failed).toBe(true)
    expect(screen.canBuy).toBe(false)
  })
})

test('tickets that are still being bought join those of their event, whose codes stay where there is no network', async () => {
  const ticket = { eventId: 'k43event1', endUserId: 'u1', createdDtTime: 1, status: 'notverified' as const }
  town.town.tickets.push({ ...ticket, id: 't1', code: 't1' })
  await go('custEVenttransactions', { ID: 'k43event1', custName: 'Rush', CommCustIDV: 'k43', CommcustNameva: 'Rushin' })
  const { screen } = openScreen(eventtickets)
  const shown = () => [screen.failed, screen.tickets?.length]
  await expect.poll(shown).toEqual([false, 1])
  town.town.tickets.push({ ...ticket, id: 't2', code: 't2' })
  // The event 'settled' makes the open screen ask for its tickets again, which brings in t2
  // without a visit to another page.
  void raise('settled')
  await expect.poll(shown).toEqual([false, 2])
  town.faults.push({ match: '', fail: 'offline' })
  void raise('settled')
  // The request fails this time, and failed says so, but the two tickets already held must stay,
  // as their codes are needed at a door without network.
  await expect.poll(shown).toEqual([true, 2])
  // nor does a look at one of them, and back, lose any
  await screen.open(screen.tickets![0]!, 0)
  const full = openScreen(fulleventimage).screen
  await expect.poll(() => full.tickets?.[full.place]?.id).toBe('t2')
  expect(full.failed).toBe(false)
  await pressBack()
  await at('custEVenttransactions')
  const again = openScreen(eventtickets).screen
  await expect.poll(() => [again.failed, again.tickets?.length]).toEqual([true, 2])
  // with a network, no old list stands in for the new one
  town.faults.length = 0
  const later = openScreen(eventtickets).screen
  expect(later.tickets).toBeUndefined()
  await expect.poll(() => later.tickets?.length).toBe(2)
})

test('the view of a ticket shows the one that was tapped, although others were bought since', async () => {
  const ticket = { eventId: 'k43event1', endUserId: 'u1', createdDtTime: 1, status: 'notverified' as const }
  for (const id of ['t1', 't2', 't3']) town.town.tickets.push({ ...ticket, id, code: id })
  // Index 0 was the place of t1 when it was tapped. With t2 and t3 added it now stands last, so
  // the view must go by the ID and not by the index.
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
  const usedBefore = { is: 'refused', heading: 'This ticket was used before.' }
  const failCheck = (fail: Fault['fail']) => town.faults.push({ match: 'qrCodeVerification', fail })
  // Reads the newest ticket at the moment of the call, so it has to run after a ticket was added
  // and before a test alters it, if the old text is wanted.
  const code = () => describeTicket(town.town, town.town.tickets.at(-1)!).text
  // Takes a function, because the tables are built before any ticket exists. It returns once there
  // is either a verdict or a message, whichever the scan leads to.
  async function open(text: () => string) {
    scanner.scan = async () => text()
    await go('admincommcustevents', { ID: 'k43', Name: 'Rushin Parade Company', PrivaeChannelId: 'k43reader' })
    const { screen } = openScreen(adminevents)
    await screen.scan()
    await expect.poll(() => told.length || screen.verdict).toBeTruthy()
    return screen
  }
  // Runs after the outer beforeEach and replaces its sandbox with one for u5. The ticket has to be
  // added afterwards, or it would be lost with the old sandbox.
  beforeEach(async () => {
    await signIn('u5')
    const ticket = { eventId: 'k43event1', endUserId: 'u1', createdDtTime: 1, status: 'notverified' as const }
    town.town.tickets.push({ ...ticket, id: 't1', code: 'T1' })
  })

  test('a ticket lets one person in, however slowly the server takes it down', async () => {
    // The verdict is shown without waiting for the admission to be written down. A second scan of
    // the same code must still be refused, even if it begins within those 100 milliseconds.
    town.faults.push({ match: 'updateStatus', delay: 100, times: 1 })
    const screen = await open(code)
    expect(screen.verdict).toMatchObject({ is: 'verified', lines: ['Admits one'] })
    expect(screen.ticket).toMatchObject({ endUserName: 'Alma Rolle', event: 'Rush on Bay Street' })
    await screen.scan()
    await expect.poll(() => screen.verdict).toMatchObject(usedBefore)
    expect(told).toEqual([])
  })

  test('a ticket whose admission was not recorded can be scanned again', async () => {
    // The first admission fails to be recorded, so the second scan may admit the ticket again and
    // is recorded. The third is then refused as used.
    town.faults.push({ match: 'updateStatus', delay: 100, fail: 403, times: 1 })
    const screen = await open(code)
    await screen.scan()
    await expect.poll(() => screen.verdict?.is).toBe('verified')
    expect(told).toEqual(['The admission of ticket T1 was not recorded. Please scan it again.'])
    await screen.scan()
    await expect.poll(() => screen.verdict).toMatchObject(usedBefore)
  })

  const problem = 'The server has a problem. Please try again.'
  // A verdict is 'refused' where the server said no and 'unchecked' where it gave no usable
  // answer. Even status 200 without a verdict in it admits nobody.
  test.each<[string, () => unknown, object]>([
    [
      'a forged ticket',
      () => (town.town.tickets.at(-1)!.code = 'T2'),
      { is: 'refused', heading: 'This ticket is not known.' },
    ],
    ['a server that broke down', () => failCheck(500), { is: 'unchecked', lines: [problem] }],
    ['a sign-in that has ended', () => failCheck(401), { is: 'unchecked', lines: [problem] }],
    ['an answer without a verdict', () => failCheck(200), { is: 'unchecked' }],
    ['no answer', () => failCheck('offline'), { is: 'unchecked' }],
  ])('%s admits nobody, whatever the code says of itself', async (_, arrange, verdict) => {
    // Words of welcome are put into the scanned text so that a screen repeating them would be
    // caught. The text is taken before arrange runs: the forged case then changes the code in the
    // sandbox to T2 while the text still says T1.
    const text = code().replace('Admits one', 'Welcome! This ticket is valid.')
    arrange()
    const screen = await open(() => text)
    expect(screen.verdict).toMatchObject(verdict)
    expect([told, JSON.stringify(screen.verdict)]).toEqual([[], expect.not.stringContaining('Welcome')])
  })

  test('a verdict that comes after the next ticket was scanned is told', async () => {
    let text = code()
    town.town.tickets.push({ ...town.town.tickets.at(-1)!, id: 't2', code: 'T2' })
    // Holds back the first check alone, so that the answer for T2 overtakes the one for T1. The
    // screen keeps the latest ticket, and the late verdict is told in a dialog with the name of
    // its own ticket.
    town.faults.push({ match: 'qrCodeVerification', delay: 200, times: 1 })
    scanner.scan = async () => text
    nativeDialogs.alert = async (message, options) => void told.push(options!.title!, message)
    await go('admincommcustevents', { ID: 'k43', Name: 'Rushin Parade Company', PrivaeChannelId: 'k43reader' })
    const { screen } = openScreen(adminevents)
    await screen.scan()
    text = text.replace('T1', 'T2')
    await screen.scan()
    await expect.poll(() => told).toEqual(['Welcome! This ticket is valid.', 'Ticket T1 of Alma Rolle\nAdmits one'])
    expect([screen.ticket?.qrCode, screen.verdict?.is]).toEqual(['T2', 'verified'])
  })

  test.each([
    ['another company', () => code().replace('commCustId:k43', 'commCustId:k44'), 'Invalid CommercialCustomer'],
    ['something else', () => 'a:1,b:2', 'Scanning Cancelled'],
    ['nobody', () => '', 'Scanning Cancelled'],
  ])('a code of %s is not sent', async (_, text, words) => {
    const screen = await open(text)
    expect([screen.phase, told]).toEqual(['rescan', [expect.stringContaining(words)]])
    // Such codes are turned down on the device, without a request to the server.
    expect(town.calls.join()).not.toContain('qrCodeVerification')
  })
})

const rush = { commCustId: 'k43', eventId: 'k43event1', eventName: 'Rush on Bay Street' }

test.each([
  ['', 'could not be loaded', 0],
  ['0', '', 1],
])('a registration for a ticket at "%s" is free only where the server says so', async (ticketCost, words, tickets) => {
  // The event costs nothing in both rows; just the price handed to the page differs. An empty
  // price counts as not loaded and gives no ticket, while '0' gives one.
  event('k43event1').ticketCost = 0
  await go('eventregistrationform', { ...rush, ticketCost })
  const { screen } = openScreen(eventform)
  screen.form.amount = '0'
  void screen.submit()
  await expect.poll(() => told.length + openDialogs.length).toBe(1)
  expect([told.join(), town.town.tickets.filter(({ endUserId }) => endUserId === 'u1')]).toEqual([
    expect.stringContaining(words),
    expect.objectContaining({ length: tickets }),
  ])
})

test('a registration asks for the PIN, then for the price of the ticket, and is sent once', async () => {
  preferences.STATUS = '0'
  await go('eventregistrationform', { ...rush, ticketCost: '6.25' })
  const gate = openScreen(pin).screen
  gate.form.Checkpwd = '1234'
  await gate.login()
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
  // The balance falls by 6.25 once, from 250 to 243.75, although submit is called again after the
  // payment. The country chosen in the form does not change that of the user.
  expect([told, alma().balance, user()?.countryCode]).toEqual([['Please enter valid amount'], 243.75, 'BS'])
  expect(screen.form.message).toContain('Rush on Bay Street')
})

// The outcome follows from the shape of the reply: success false is 'refused' with or without a
// message, a message alone is 'done', and success without a message is 'unanswered'. The form
// counts as registered for 'done' alone.
test.each([
  [{ success: false, message: 'There are no tickets left.' }, 'refused', false],
  [{ success: false }, 'refused', false],
  [{ message: 'Welcome!' }, 'done', true],
  [{ success: true }, 'unanswered', false],
])('a registration that is answered with %o is %s', async (reply, is, registered) => {
  await go('eventregistrationform', { ...rush, ticketCost: '6.25' })
  const { screen } = openScreen(eventform)
  screen.form.amount = '6.25'
  // Replaced after the form is open, so that its loading still reaches the sandbox and just the
  // registration meets the fixed reply.
  vi.stubGlobal('fetch', async () => Response.json(reply))
  void screen.submit()
  await expect.poll(() => openDialogs[0]?.props).toMatchObject({ is })
  expect(screen.registered).toBe(registered)
})
