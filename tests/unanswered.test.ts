/*
 * Makes changes in their screens while the server carries them out but its answer is lost, and
 * checks that people are told that the change may have been saved. A table of changes is crossed
 * with two ways of losing an answer, and one test body runs the resulting cases. That body opens a
 * town and queues the fault before the case seeds data, opens its screen and acts. A case gives
 * back a function instead of a value, because the screen or the shared shop counts may still be
 * settling when its steps are over.
 */
import { expect, test, vi } from 'vitest'
import type { Sandbox } from '../sandbox/server'
import { describeTicket } from '../sandbox/routes/events'
import { questionnaires } from '../sandbox/town/voters'
import { companynotifications } from '../src/areas/account/companynotifications'
import { documents } from '../src/areas/account/documents'
import { otp } from '../src/areas/account/otp'
import { registration } from '../src/areas/account/registration'
import { adminevents } from '../src/areas/channels/events/adminevents'
import { billeraccount } from '../src/areas/channels/payments/billeraccount'
import { voterform } from '../src/areas/channels/voters/voterform'
import { newpassword } from '../src/areas/pointofsale/newpassword'
import { buycredits } from '../src/areas/wallet/buycredits'
import { sanddollaraccount } from '../src/areas/wallet/sanddollaraccount'
import { addresses } from '../src/areas/ecommerce/addresses'
import { cart } from '../src/areas/ecommerce/cart'
import { folder } from '../src/areas/ecommerce/folder'
import { folders } from '../src/areas/ecommerce/folders'
import { product } from '../src/areas/ecommerce/product'
import { quoteform } from '../src/areas/ecommerce/quoteform'
import { review } from '../src/areas/ecommerce/review'
import { shop } from '../src/areas/ecommerce/shop'
import { scanner } from '../src/platform/scanner'
import { setEmployee } from '../src/shell/employee'
import { go } from '../src/shell/go'
import { preferences } from '../src/shell/preferences'
import { registerDeviceRecord } from '../src/shell/session'
import { answerDialogs, openScreen, openTown } from './town'

/** A change of something that the server keeps */
interface Change {
  /** Who makes it; by default the first person of the town, and `null` for a visitor */
  as?: string | null
  /** The call that makes it */
  call: string
  /** Makes it in its screen, and gives what that shows afterwards */
  make: (town: Sandbox) => Promise<() => unknown>
  /**
   * Compared by `toEqual` with what the function from `make` gives, and polled until it fits, so a
   * reload that is still running has time to finish.
   */
  shows: unknown
  /** What people read after what the server has said */
  perhaps: string
}

/**
 * Spelled like the route parameter, so that it can be handed to `go` as a shorthand. Records of
 * the town spell it `companyId`, and there it has to be written out.
 */
const companyid = 'k28'
/**
 * Belongs to `u1`, the person who is signed in by default. Cases spread it together with an empty
 * `wishes`, so they start from a wishlist that holds nothing.
 */
const gifts = {
  id: 'f1',
  userId: 'u1',
  companyId: companyid,
  folderName: 'Gifts',
  folderType: 'Family',
  createdBy: 'own',
  status: 'approved',
}

/**
 * The keys become the beginnings of the test titles. `call` names the request to spoil by its
 * method, a piece of its path or both. The fault is used up by its first match, so the text has to
 * be narrow enough that no earlier request of the same case takes it.
 */
const changes: Record<string, Change> = {
  'a registration': {
    as: null,
    call: 'validateOtp',
    // Starts as a visitor, hence `as: null`. The proof is that the typed code still stands in its
    // field, so it can be sent once more as the message asks.
    async make({ town }) {
      await registerDeviceRecord(null)
      const form = openScreen(registration).screen
      Object.assign(form.User, {
        endUserName: 'Rosie Cartwright',
        countryCode: 'BS',
        mobileNum: '555 0199',
        endUserEmailAddr: 'rosie@example.com',
      })
      // Has to be over before the code is typed, since the next screen is filled from
      // `town.codes[0]`. It does not meet the fault, which waits for `validateOtp`.
      await form.RegisterUser()
      const { screen } = openScreen(otp)
      screen.OTPCode = town.codes[0]!.otp
      await screen.Verify()
      return () => screen.OTPCode === town.codes[0]!.otp
    },
    shows: true,
    perhaps: 'If this is the code that we sent you, please try it once more.',
  },
  'a voter': {
    call: 'POST /kelvora/mobileappext/privateChannelVoterInformation',
    // Goes no further than the first page. With the answer lost, the form stays on page 1 and
    // keeps the typed first name, though the voter may be filed by then.
    async make() {
      const FormOBJ = questionnaires.k41voters!
      const ids = { QuestionId: FormOBJ[0]!.id, CommcustId: 'k41', PrivateChannelId: 'k41voters' }
      await go('voterformdetails', { ...ids, FormOBJ, QuestionnaireName: '' })
      const { screen } = openScreen(voterform)
      const person = { firstname: 'Ann', lastname: 'Smith', mobilenumber: 1, date: '5/3/1980', gender: 'Female' }
      // Fields that `person` does not mention keep their value through `??`. The cast to 'date'
      // only satisfies the type checker, as the field names are plain strings.
      for (const field of screen.form.personal) field.value = person[field.name as 'date'] ?? field.value
      await screen.next()
      return () => [screen.form.page, screen.form.personal[0]!.value]
    },
    shows: [1, 'Ann'],
    perhaps: 'The voter may be in the list already: please look there before you save again.',
  },
  'a notification that is deleted': {
    call: 'DELETE',
    // Three notifications have to be listed before the first can be handed over. Two are left
    // afterwards, so the list follows the deletion although no answer confirmed it.
    async make() {
      await go('custnotifications', { ID: 'k1', custName: 'Conch Corner', IsFromPA: 'false' })
      const { screen } = openScreen(companynotifications)
      await vi.waitFor(() => expect(screen.CommCustdata).toHaveLength(3))
      await screen.deletenotification(screen.CommCustdata[0]!)
      return () => screen.CommCustdata.length
    },
    shows: 2,
    perhaps: 'The notification may have been deleted all the same.',
  },
  'identity documents': {
    call: 'POST /kelvora/api/v1.0/mobileApp/endUser/kycInformation',
    // The documents are emptied first, so that `hasRecord` cannot be true at the end because of
    // something that was there before.
    async make({ town }) {
      town.documents = []
      const { screen } = openScreen(documents)
      await vi.waitFor(() => expect(screen.loading.on).toBe(false))
      screen.kycformaa()
      screen.form.photos.documentImage = 'data:image/jpeg;base64,cGljdHVyZQ=='
      await screen.submit()
      return () => screen.hasRecord
    },
    shows: true,
    perhaps: 'Your documents may have arrived all the same.',
  },
  'a saved account of a biller that is removed': {
    call: 'DELETE',
    // The account is put into the town before the screen opens, because the screen reads its list
    // while opening. It is the single one, so an empty list at the end means that it is gone.
    async make({ town }) {
      town.savedAccounts.push({ id: 'a1', endUserId: 'u1', number: '20250101', createdDtTime: 1 })
      const { screen } = openScreen(billeraccount)
      await vi.waitFor(() => expect(screen.accounts).toHaveLength(1))
      await screen.deleteacnumber(screen.accounts![0]!)
      return () => screen.accounts
    },
    shows: [],
    perhaps: 'Account 20250101 may have been removed all the same.',
  },
  'the admission of a guest': {
    as: 'u5',
    call: 'updateStatus',
    // Scans the same ticket twice. It starts as 'notverified', so the first scan ends in
    // 'verified'; the second ends in 'refused' because the admission was recorded in spite of the
    // lost answer.
    async make({ town }) {
      const ticket = { id: 't1', code: 'T1', eventId: 'k43event1', endUserId: 'u1', createdDtTime: 1 } as const
      town.tickets = [{ ...ticket, status: 'notverified' }]
      // Describes the ticket anew at each scan, from what the town holds at that moment.
      scanner.scan = async () => describeTicket(town, town.tickets[0]!).text
      await go('admincommcustevents', { ID: 'k43', Name: 'Rushin Parade Company', PrivaeChannelId: 'k43reader' })
      const { screen } = openScreen(adminevents)
      // The verdict of one scan is awaited before the next begins; otherwise the second could
      // start before the first admission has been dealt with.
      for (const is of ['verified', 'refused']) {
        await screen.scan()
        await vi.waitFor(() => expect(screen.verdict?.is).toBe(is))
      }
      return () => screen.verdict?.heading
    },
    shows: 'This ticket was used before.',
    perhaps:
      'The admission of ticket T1 may have been recorded all the same. Please scan it again: if it was used before, that was just now.',
  },
  'a Sand Dollar account that is linked': {
    call: 'pairWithAuthCode',
    // Waiting for 'link' first shows that no account was there to begin with. The change to 'list'
    // afterwards therefore comes from the pairing whose answer was lost.
    async make() {
      preferences.STATUS = '1'
      await go('sanddollaraccount')
      const { screen } = openScreen(sanddollaraccount)
      await vi.waitFor(() => expect(screen.panel).toBe('link'))
      screen.authcode = 'REEF2580'
      await screen.CreateAuth()
      return () => screen.panel
    },
    shows: 'list',
    perhaps: 'The account may be linked all the same: please look at your accounts.',
  },
  'a card that is deleted': {
    call: 'DELETE',
    // This case relies on `isNew` being false while a saved card exists. It turns true again once
    // the only card has gone, which shows that the screen noticed the deletion.
    async make({ town }) {
      town.cards.push({ id: 'c1', endUserId: 'u1', cardHolderName: 'Alma Rolle', last4: '4242', bought: 0 })
      const { screen } = openScreen(buycredits)
      await vi.waitFor(() => expect(screen.cards.isNew).toBe(false))
      await screen.deletecard({ id: 'c1', last4: '4242' })
      return () => screen.cards.isNew
    },
    shows: true,
    perhaps: 'The card may have been deleted all the same.',
  },
  "an employee's new password": {
    as: 'u5',
    call: 'updatePremiumPOSMemPwd',
    // `Object.assign` gives back its target, so `opal` is the employee inside the town and
    // `opal.password` is what the server holds. The expected pair is the new password together
    // with `changed` still false: the change took place, but the screen does not claim it.
    async make({ town }) {
      const opal = Object.assign(town.employees[0]!, { phone: '12425550105' })
      setEmployee(opal)
      await go('scanandpayresetpinpremium', { commcustid: 'k3', publicchannelid: 'k3pos' })
      const { screen } = openScreen(newpassword)
      Object.assign(screen.form, { password: 'Hyphen-1', again: 'Hyphen-1' })
      await screen.create()
      return () => [opal.password, screen.changed]
    },
    shows: ['Hyphen-1', false],
    perhaps: 'Your new password may hold already: please use it when you sign in next, or try again.',
  },
  'a review': {
    call: 'createReview',
    // The typed title has to stay, so that nobody must write the review again if it did not
    // arrive.
    async make() {
      await go('mcommproreviewrating', { companyid, productid: 'k28p1' })
      const { screen } = openScreen(review)
      screen.form.title = 'Lovely'
      await screen.reviewsubmit()
      return () => screen.form.title
    },
    shows: 'Lovely',
    perhaps: 'Your review may have been sent all the same.',
  },
  'a request for a quote': {
    call: 'requestforquote',
    // As with a review, what counts is that the comment is still in the form after the failure.
    async make() {
      await go('mcommenquireyform', { companyid, productid: 'k28p5', Prodctname: 'Mat' })
      const { screen } = openScreen(quoteform)
      screen.form.comments = 'In blue?'
      await screen.RegisterUser()
      return () => screen.form.comments
    },
    shows: 'In blue?',
    perhaps: 'Your request may have been sent all the same.',
  },
  'a new address': {
    call: 'POST /kelvora-ecommerce/api/v1/mobileAppEcommerce/deliveryAddress',
    // Checks two things at once: the form keeps its input for another try, and the list already
    // has the one new address, so people can look there as the message advises.
    async make() {
      await go('mcommaddresslist', { companyid })
      const { screen } = openScreen(addresses)
      const address = { street1: 'Unit 4', street2: '12 Bay Street', city: 'Nassau', zip: '8174', country: 'BS' }
      Object.assign(screen.form.form, address)
      await screen.form.save()
      return () => [screen.form.form.street1, screen.list.data?.length]
    },
    shows: ['Unit 4', 1],
    perhaps: 'This may be among your addresses all the same: please look there before you try again.',
  },
  'a new wishlist': {
    call: 'createWishlistFolder',
    // `folders` may still be undefined when it is first read, hence the `?.`; the poll goes on
    // until the new name is listed.
    async make() {
      await go('wishlistfolder', { companyid })
      const { screen } = openScreen(folders)
      Object.assign(screen.form, { open: true, name: 'Gifts' })
      await screen.create()
      return () => screen.folders?.map(({ folderName }) => folderName)
    },
    shows: ['Gifts'],
    perhaps: 'This wishlist may be there all the same.',
  },
  'a wishlist that is deleted': {
    call: 'DELETE',
    async make({ town }) {
      town.folders = [{ ...gifts, wishes: [] }]
      await go('wishlist', { companyid, folder: gifts.id })
      const { screen } = openScreen(folder)
      // Without this wait the case would prove nothing: it expects undefined at the end, and that
      // is also what a wishlist that has not loaded yet would give.
      await expect.poll(() => screen.folder).toBeTruthy()
      await screen.deletelist()
      return () => screen.folder
    },
    shows: undefined,
    perhaps: 'This wishlist may be gone all the same.',
  },
  'what is put into the cart': {
    call: 'createCart',
    // Reads the count from the shared `shop` rather than from the screen. The product has to be
    // loaded before it can be put into the cart.
    async make() {
      await go('productdetails', { productID: 'k28p3', companyid })
      const { screen } = openScreen(product)
      await expect.poll(() => screen.detail.data).toBeTruthy()
      await screen.addtocart()
      return () => shop.cart
    },
    shows: 1,
    perhaps: 'This may be in your cart all the same: please look there before you try again.',
  },
  'a quantity in the cart': {
    call: 'PUT /kelvora-ecommerce',
    // The line starts with a quantity of 1 and is set to 2, so a 2 at the end cannot be the old
    // value.
    async make({ town }) {
      const line = { cartId: 'l1', endUserId: 'u1', companyId: companyid, productId: 'k28p3', attributes: [] }
      town.carts.push({ ...line, quantity: 1 })
      await go('cartitemslistpage', { companyid })
      const { screen } = openScreen(cart)
      await expect.poll(() => screen.cart.lines.length).toBe(1)
      await screen.cart.setQuantity(screen.cart.lines[0]!, 2)
      return () => screen.cart.lines[0]?.quantity
    },
    shows: 2,
    perhaps: 'The quantity may have changed all the same.',
  },
  'what is put on a wishlist': {
    call: 'POST /kelvora-ecommerce/api/v1/mobileAppEcommerce/wishlist',
    // The wish travels as a route parameter, and choosing a folder files it there. The folder
    // starts empty, so a count of 1 in `shop.wishes` is this wish.
    async make({ town }) {
      town.folders = [{ ...gifts, wishes: [] }]
      const item = { productId: 'k28p3', quantity: 1, purchaseCost: 12, productDiscount: 0, productDiscountUnit: null }
      const wish = { origin: 'ProductDetails' as const, item, attributes: [] }
      await go('wishlistaddingfloder', { companyid, productid: 'k28p3', wish })
      const { screen } = openScreen(folders)
      await expect.poll(() => screen.folders?.length).toBe(1)
      await screen.choose(screen.folders![0]!)
      return () => shop.wishes
    },
    shows: 1,
    perhaps: 'This may be on your wishlist all the same: please look there before you try again.',
  },
}

/**
 * `loss` completes the test title, `fail` tells the fault how to lose the answer, and `words` is
 * the first half of the message. `as const` keeps 'offline' and 500 as literal types.
 */
const losses = [
  { loss: 'whose connection was cut', fail: 'offline', words: 'No answer arrived.' },
  { loss: 'for which the server broke down', fail: 500, words: 'The server has a problem. Please try again.' },
] as const
/**
 * Seventeen changes with two losses each make 34 cases. A further entry in `changes` is run with
 * both losses without more code.
 */
const cases = Object.entries(changes).flatMap(([name, change]) => losses.map((loss) => ({ name, ...change, ...loss })))

test.each(cases)('$name $loss may have been saved, and the screen says so', async (change) => {
  // A default replaces undefined but not null, so a case without `as` becomes 'u1' while a
  // visitor's null survives this line.
  const { as = 'u1', call, fail, make, shows, words, perhaps } = change
  // Turns a visitor's null into undefined, so that `openTown` is given nobody to sign in.
  const town = await openTown({ as: as ?? undefined })
  const told = answerDialogs(true)
  // Queued before `make`, which sends the request. `done` lets the server carry the change out
  // before the answer fails, and `times: 1` leaves later requests alone, such as the second scan
  // of a ticket.
  town.faults.push({ match: call, fail, done: true, times: 1 })
  const shown = await make(town)
  // Looks at the last message, because a question that asks for confirmation may come before it.
  expect(told.at(-1)).toBe(`${words} ${perhaps}`)
  await expect.poll(shown).toEqual(shows)
})
