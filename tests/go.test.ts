/*
 * Drives the navigation functions and checks what a change of screen does to the state that all
 * screens share. Before each test a town is opened as u1 and categories becomes the first screen;
 * the tests then navigate and read `current`, `preferences` and `context`. A go resolves to
 * whether the requested screen itself was opened, so it can be awaited, while the effect of a step
 * back is polled for. Tests that need a visitor open the town again without a user.
 */
import { beforeEach, expect, test } from 'vitest'
import { context } from '../src/shell/context'
import { openDialogs, openMessage } from '../src/shell/dialogs'
import { current, go, goBackTo, goByName, kept, stepBack } from '../src/shell/go'
import { preferences } from '../src/shell/preferences'
import type { StateName } from '../src/shell/states'
import { letPaymentThrough } from '../src/shell/walletgate'
import { answerDialogs, donation, openTown } from './town'

beforeEach(async () => {
  await openTown({ as: 'u1' })
  await go('categories')
})

test('a change of screen brings its parameters and hands over what the next screen reads', async () => {
  await go(
    'products',
    { ID: 7, companyid: 'a/b', name: 'Hats & more' },
    {
      preferences: { CurrentState: 'products' },
      context: { searchterm: 'hat' },
    },
  )
  // ID went in as the number 7 and is read as '7', so a screen should compare its parameters as
  // strings. The slash and the ampersand have to arrive unchanged.
  expect(current).toMatchObject({ name: 'products', params: { ID: '7', companyid: 'a/b', name: 'Hats & more' } })
  expect([preferences.CurrentState, context.searchterm]).toEqual(['products', 'hat'])
})

test('parameters may be empty or missing, also those in an address of their own', async () => {
  await go('aroundnewcommcustdetails', { ID: '' })
  expect(current.params).toEqual({})
  await go('aroundnewcommcustdetails', { ID: '12' })
  expect(current.params).toEqual({ ID: '12' })
})

test('of two changes in a row the later one wins, and only it hands over', async () => {
  // Not awaited, so that the second change starts while this one is still under way.
  const first = go('mytickets', {}, { preferences: { IndivudualTicket: 'first', Globallinks: 'first' } })
  const second = go('orderslistpage', {}, { preferences: { IndivudualTicket: 'second' } })
  expect(await Promise.all([first, second])).toEqual([false, true])
  expect(current.name).toBe('orderslistpage')
  // Globallinks was in the first hand-over only. That it is undefined shows that the overtaken
  // change wrote nothing, rather than being overwritten afterwards.
  expect([preferences.IndivudualTicket, preferences.Globallinks]).toEqual(['second', undefined])
})

test('the same screen once more is built afresh but is no further step', async () => {
  await go('mytickets')
  // Copied out before the next change, because `current` is one shared object that is updated in
  // place.
  const { opened } = current
  await go('mytickets')
  expect(current.opened).toBe(opened + 1)
  stepBack()
  await expect.poll(() => current.name).toBe('categories')
})

test('a step back brings what a screen was handed, as it was when the screen was left', async () => {
  await go('mytickets', {}, { preferences: { Globallinks: 'one' }, context: { searchterm: 'hat' } })
  // Changed while mytickets is open: the step back has to bring 'two', the value on leaving, and
  // not the 'one' that was handed over.
  preferences.Globallinks = 'two'
  await go('orderslistpage', {}, { preferences: { Globallinks: 'three' }, context: { searchterm: 'fan' } })
  stepBack()
  await expect.poll(() => current.name).toBe('mytickets')
  expect([preferences.Globallinks, context.searchterm]).toEqual(['two', 'hat'])
  // A negative count goes forward again, here to the screen that was just left.
  stepBack(-1)
  await expect.poll(() => current.name).toBe('orderslistpage')
  expect([preferences.Globallinks, context.searchterm]).toEqual(['three', 'fan'])
})

test('what follows a checkout takes the place of all its screens, and behind it lies the screen before them', async () => {
  const checkout: StateName[] = ['cartitemslistpage', 'deliverysection', 'placingorderpage']
  await go('productdetails', { productID: '1', companyid: 'k1' })
  const order = async () => {
    await go('cartitemslistpage', { companyid: 'k1' })
    await go('deliverysection', { companyid: 'k1' })
    await go('placingorderpage', { Companyid: 'k1' })
  }
  await order()
  const opened = current.opened
  // Of categories, productdetails and the three checkout screens, the first two stay and
  // mcommorderlist follows them. The replacement counts as one opening, however many screens it
  // removes.
  expect(await go('mcommorderlist', { companyid: 'k1' }, { replace: checkout })).toBe(true)
  expect(current).toMatchObject({ name: 'mcommorderlist', opened: opened + 1, steps: 0 })
  await order()
  // The second order lies on top of mcommorderlist. Its three screens give way to
  // mcommercedashboard, so three single steps back meet mcommorderlist, productdetails and
  // categories, in that order.
  goBackTo('mcommercedashboard', { commcustid: 'k1' }, {}, checkout)
  await expect.poll(() => current.name).toBe('mcommercedashboard')
  for (const state of ['mcommorderlist', 'productdetails', 'categories']) {
    void stepBack()
    await expect.poll(() => current.name).toBe(state)
  }
})

test('the mark of a followed link ends with its screen, or with one that takes its place', async () => {
  await go('mytickets', {}, { preferences: { FullCouponPage: 'entered' } })
  await go('orderslistpage', {}, { replace: true })
  expect(preferences.FullCouponPage).toBe('entered')
  // An ordinary change, unlike the replacement above, adds a step and so clears the mark. Going
  // back restores it with the rest of what orderslistpage had when it was left.
  await go('mysurveys')
  expect(preferences.FullCouponPage).toBe('')
  stepBack()
  await expect.poll(() => current.name).toBe('orderslistpage')
  expect(preferences.FullCouponPage).toBe('entered')
})

test('a step back finds what a screen has kept at its place; opened afresh it begins anew', async () => {
  // The factory supplies the starting value when the current place has nothing kept under this
  // key; otherwise the kept object comes back, and changes to it last.
  const view = () => kept('view', () => ({ text: '' }))
  await go('mytickets')
  view().text = 'conch'
  await go('categories')
  await go('mytickets')
  expect(view().text).toBe('')
  stepBack(2)
  // Polls the step count and not the name: both places are called mytickets, so a check of the
  // name would pass before the step has happened.
  await expect.poll(() => current.steps).toBe(-2)
  expect(view().text).toBe('conch')
})

test('a state that nobody has built leaves the user in place', async () => {
  expect(await goByName('nosuchscreen', {}, { preferences: { Globallinks: 'x' } })).toBe(false)
  expect([current.name, preferences.Globallinks]).toEqual(['categories', undefined])
})

test('a closed wallet puts the PIN screen first, which knows the payment and has its hand-over', async () => {
  // False although the screen does change, since wallet came up instead of Donate. The requested
  // state and its parameters wait in `asked`, and the hand-over has already been made.
  expect(await go('Donate', donation, { preferences: { Pagefrom: 'customerdetails' } })).toBe(false)
  expect(current).toMatchObject({ name: 'wallet', asked: { name: 'Donate', params: { name: 'Relief' } } })
  expect(preferences.Pagefrom).toBe('customerdetails')

  // Good for one passage: after a visit to categories the same payment is stopped again. With
  // STATUS at '1' it passes without this call.
  letPaymentThrough('Donate')
  expect(await go('Donate', donation)).toBe(true)
  await go('categories')
  expect(await go('Donate', donation)).toBe(false)

  preferences.STATUS = '1'
  expect(await go('Donate', donation)).toBe(true)
})

test('a visitor is asked to register; a declined road hands nothing over', async () => {
  await openTown()
  await go('categories')
  // The answers are used in order, one for each question: the first road is declined, the second
  // accepted. `told` collects the questions' texts.
  const told = answerDialogs(false, true)
  await go('alltypetransactions', {}, { preferences: { Globallinks: 'x' } })
  await expect.poll(() => told).toEqual(['Please register to view the Page'])
  expect([current.name, preferences.Globallinks]).toEqual(['categories', undefined])
  await go('alltypetransactions')
  await expect.poll(() => current.name).toBe('termsconditions')
})

test('a dialog keeps its marker until the last one closes, and goes with its screen', async () => {
  const answers = [openMessage({ html: 'one' }), openMessage({ html: 'two' })]
  openDialogs[0]!.close('OK')
  expect(preferences.ChannelEmail).toBe('Clicking')
  // Closing a dialog takes it out of the list, so index 0 now means the second one. Closed without
  // a value, its promise resolves to undefined.
  openDialogs[0]!.close()
  expect(preferences.ChannelEmail).toBe('')
  expect(await Promise.all(answers)).toEqual(['OK', undefined])

  void openMessage({ html: 'three' })
  await go('mytickets')
  expect([openDialogs.length, preferences.ChannelEmail]).toEqual([0, ''])
})
