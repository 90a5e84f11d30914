/*
 * Serves the Sand Dollar part of the sandbox: opening and linking accounts, naming them, and
 * moving money between them or against a person's credits. Nearly all state lives in the shared
 * `town` object, so a change made by one route is seen at once by the others. An account is first
 * opened without an owner, then claimed through `link` with its activation code, and only then
 * passes the ownership check that balances, exchanges and payments rely on. Each movement of money
 * works out a fee, checks the limit, takes from the paying side, and only after that adds to the
 * receiving side and to the person's running totals.
 */
import type { Context } from 'hono'
import { feeOf } from '../../src/rules/charges.ts'
import { rounded } from '../../src/rules/money.ts'
import { sameId, type Id } from '../../src/rules/ids.ts'
import type { SandDollarTransfer } from '../../src/services/paymentservice.ts'
import { personOf, refuse, type Server } from '../access.ts'
import { book, moveSandDollar } from '../town/ledger.ts'
import type { Person } from '../town/people.ts'
import { account, districts, exchanges, sandDollarLimits, walletTiers, type TownAccount } from '../town/sanddollar.ts'
import { inSeconds, newId } from '../town/town.ts'

/**
 * The `!` relies on `exchanges` holding an entry for both kinds; without one the destructuring
 * throws. The result is rounded because it is compared exactly with the fee the client sends, and
 * added to amounts that are rounded too.
 */
const feeFor = (kind: 'KVTOSAND' | 'SANDENDTOEND', amount: number) => {
  const { convCommision, convFixedFee } = exchanges.find(({ currency }) => currency === kind)!
  return rounded(feeOf(amount, convCommision, convFixedFee))
}

/** Sand Dollar accounts, what moves between them, and between them and the credits. */
export function sandDollarRoutes({ town, main }: Server) {
  // Searches all accounts whoever owns them, so it suits receivers. For the caller's own account
  // use `ownAccount`, which adds the ownership check.
  const accountOf = (id: Id | undefined) => town.accounts.find((known) => sameId(known.id, id))
  /** The account with this id, if it belongs to the caller. */
  const ownAccount = (c: Context, id: Id | undefined) => {
    // An account that has no `endUserId` is nobody's, so it yields undefined just like an unknown
    // id, and callers answer both the same way.
    const found = accountOf(id)
    return found?.endUserId && personOf(town, c, found.endUserId) ? found : undefined
  }
  // Tries the person, then the company, then falls back to the account number, so an account
  // without a known owner still gets a label.
  const nameOf = ({ endUserId, commCustId, actNum }: TownAccount) =>
    town.people.find(({ user }) => user.id === endUserId)?.user.endUserName ??
    town.companies.find(({ id }) => id === commCustId)?.name ??
    actNum

  // the limit for people without approved documents
  const withinLimit = ({ user, sandDollarMoved }: Person, amount: number) =>
    user.kycStatus === 'approved' ||
    rounded((sandDollarMoved?.credit ?? 0) + (sandDollarMoved?.debit ?? 0) + amount) <= sandDollarLimits.kycLimit
  // Call this only after the money has moved; a refused transfer must not use up the limit. The
  // totals are created at the first movement. Credit and debit are kept apart here but added
  // together in `withinLimit`: with 30 in, 20 out and a new 10, the figure compared with the limit
  // is 60.
  function count(person: Person, side: 'credit' | 'debit', amount: number) {
    const moved = (person.sandDollarMoved ??= { credit: 0, debit: 0 })
    moved[side] = rounded(moved[side] + amount)
  }
  const overLimit = 'Without approved documents you cannot move that much.'

  // settings
  main.get('/mobileApp/exchangeSettings/commCustId/global', (c) => c.json(exchanges))
  main.get('/mobileApp/exchangeSettings/commCustId/global/currency/:kind', (c) =>
    c.json(exchanges.find(({ currency }) => currency === c.req.param('kind'))),
  )
  // The kind in the path is used directly as a key of `sandDollarLimits`. For a key that isn't
  // there the value is undefined, which JSON leaves out, so the reply is an empty object.
  main.get('/mobileappext/sandollar/kycSettings/:kind', (c) =>
    c.json({ limit: sandDollarLimits[c.req.param('kind') as keyof typeof sandDollarLimits] }),
  )
  main.get('/mobileappext/kycLimitCount/:endUserId', (c) => {
    const person = personOf(town, c)
    return person ? c.json(person.sandDollarMoved ?? { credit: 0, debit: 0 }) : refuse(c, 'Not your account.', 403)
  })
  main.get('/mobileappext/sandDollarEnabledUsers', (c) => c.json([]))
  main.get('/mobileappext/sandDollarWalletLimits', (c) => c.json(walletTiers))
  main.get('/mobileappext/sanddollarmetadata', (c) => c.json({ districts }))

  // the caller's accounts
  main.get('/mobileappext/sandollarcards/endUserId/:endUserId', (c) => {
    const person = personOf(town, c)
    // When the caller is not recognised this matches accounts without an owner, so the list must
    // not be used before `person` is checked, as the return below does.
    const own = town.accounts.filter(({ endUserId }) => endUserId === person?.user.id)
    // Fields set to undefined disappear from the JSON. The code, balance and movements therefore
    // stay out of the list; balance and movements have routes of their own.
    return person
      ? c.json(
          own.map((record) => ({ ...record, activationCode: undefined, balance: undefined, movements: undefined })),
        )
      : refuse(c, 'Not your account.', 403)
  })
  main.get('/mobileappext/walletBalance/:cardId', (c) => {
    const own = ownAccount(c, c.req.param('cardId'))
    return own ? c.json({ balance: own.balance }) : refuse(c, 'Not your account.', 403)
  })
  main.get('/mobileappext/transactions/startDate/:startDate/endDate/:endDate/:limit/:cardId', (c) => {
    const { startDate, endDate, limit, cardId } = c.req.param()
    const own = ownAccount(c, cardId)
    if (!own) return refuse(c, 'Not your account.', 403)
    // Movements are stamped in seconds while `Date.parse` gives milliseconds, hence the division.
    // The start is rounded down so that a movement in the same second still counts: a start of
    // 10.5 becomes 10. Both ends are inclusive, and a date that cannot be parsed becomes NaN,
    // which matches nothing.
    const [start, end] = [startDate, endDate].map((text) => Date.parse(text) / 1000)
    const inPeriod = own.movements.filter(
      ({ createdDtTime }) => createdDtTime >= Math.floor(start!) && createdDtTime <= end!,
    )
    return c.json(inPeriod.slice(0, Number(limit)))
  })
  main.delete('/mobileappext/removePairedDevice/:cardId', (c) => {
    const own = ownAccount(c, c.req.param('cardId'))
    // Only the link to the person is cut; the account stays in `town.accounts` with its balance
    // and movements. Clearing `endUserId` is what lets `link` find it again, and an existing code
    // is kept rather than replaced.
    if (!own) return refuse(c, 'Not your account.', 403)
    // a removed account can be linked again with its code
    Object.assign(own, { endUserId: undefined, activationCode: own.activationCode ?? newId('SD').toUpperCase() })
    return c.body(null, 204)
  })

  // new accounts, and linking those that exist
  const withOwnWallet = (endUserId: string) =>
    town.accounts.filter((known) => known.endUserId === endUserId && known.walletId).length
  main.post('/mobileappext/onBoardSandDollarAccount', async (c) => {
    const { accountNo, metadata, walletLimitId } = await c.req.json<{
      accountNo: string
      metadata: { district?: string }
      walletLimitId?: string
    }>()
    // Both choices are checked against the server's lists before anything is created, so a refused
    // request leaves no account behind.
    if (!districts.includes(metadata.district ?? '') || !walletTiers.some(({ id }) => id === walletLimitId))
      return refuse(c, 'Please choose a district and a limit.')
    const activationCode = newId('N').toUpperCase()
    // No owner is set here. The reply hands out the activation code, and the account becomes
    // someone's when that code comes back through `link`.
    const opened = account(newId('A'), accountNo, { activationCode, walletId: newId('W'), actMode: 'parent' })
    town.accounts.push(opened)
    return c.json({ id: opened.id, walletId: opened.walletId, activationCode: { activationCode } })
  })
  function link(c: Context, endUserId: string, code: string, more: Partial<TownAccount> = {}) {
    // A code is usable only while its account has no owner. Linking leaves the code on the
    // account, so a second try finds nothing here and gets the 404 below.
    const waiting = town.accounts.find(({ activationCode, ...known }) => activationCode === code && !known.endUserId)
    if (!personOf(town, c, endUserId)) return refuse(c, 'Not your account.', 403)
    if (!waiting) return refuse(c, 'This code is not known, or was used already.', 404)
    // Only accounts with a `walletId` count towards the limit, but the check applies to whichever
    // account the code belongs to. With a limit of 3, a person holding 2 may link another, and one
    // holding 3 may not.
    if (withOwnWallet(endUserId) >= sandDollarLimits.sandActCreationLimit)
      return refuse(c, `You can have ${sandDollarLimits.sandActCreationLimit} accounts.`, 409)
    Object.assign(waiting, { endUserId, createdDtTime: inSeconds(), ...more })
    return c.json({ data: [{ id: waiting.id, actNum: waiting.actNum }] })
  }
  main.post('/mobileappext/pairWithAuthCode', async (c) => {
    const { endUserId, authCode, actMode } = await c.req.json<Record<string, string>>()
    return link(c, endUserId!, authCode!, actMode === 'parent' ? { canSetupCustomName: true } : {})
  })
  main.post('/mobileappext/devicePairing', async (c) => {
    const { endUserId, pin, otp, qrCode = '' } = await c.req.json<Record<string, string>>()
    if (!pin || !otp) return refuse(c, 'Something is missing.')
    // The QR text carries the code behind a prefix: `nzia:activate/SD7` becomes `SD7`. Text
    // without the prefix goes through unchanged.
    return link(c, endUserId!, qrCode.replace('nzia:activate/', ''))
  })
  main.post('/mobileappext/createIdentifier', async (c) => {
    const { id, identifier } = await c.req.json<Record<string, string>>()
    const own = ownAccount(c, id)
    if (!own) return refuse(c, 'Not your account.', 403)
    // Identifiers must be unique, since QR payments find the receiver by them. The account itself
    // is left out of the comparison, so saving its present name again is no conflict.
    if (town.accounts.some((other) => other !== own && other.identifier === identifier))
      return refuse(c, 'This name is taken.', 409)
    const qrCode = `nzia:qr/${identifier}`
    // The QR text is encoded because it travels as a query value: `nzia:qr/ann` turns into
    // `nzia%3Aqr%2Fann`.
    const qrLink = `outside/qr?data=${encodeURIComponent(qrCode)}`
    Object.assign(own, { identifier, qrCode, qrLink, canSetupCustomName: false })
    return c.body(null, 204)
  })

  // between credits and Sand Dollar
  interface Exchange {
    endUserId: string
    amtToExchg: number | string
    kwFees: number | string
    cardId: string
  }
  // Builds the handler for one direction. The fee is always paid by the side that gives: for 100
  // with a fee of 2, 102 leaves and 100 arrives. After the body is read nothing is awaited, so no
  // other request can change a balance between the checks and the movements.
  const exchange = (to: 'sand' | 'credits') => async (c: Context) => {
    const { endUserId, amtToExchg, kwFees, cardId } = await c.req.json<Exchange>()
    const person = personOf(town, c, endUserId)
    const own = ownAccount(c, cardId)
    const amount = Number(amtToExchg)
    const fee = feeFor('KVTOSAND', amount)
    if (!person || !own) return refuse(c, 'Not your account.', 403)
    if (!(amount > 0)) return refuse(c, 'Please enter an amount.')
    // The client shows the fee before the person confirms. It is worked out again here, and a
    // difference stops the exchange instead of charging something the person did not see.
    if (Number(kwFees) !== fee) return refuse(c, 'The fee has changed. Please start again.', 409)
    const total = rounded(amount + fee)
    if (!withinLimit(person, total)) return refuse(c, overLimit, 403)
    const record = {
      type: 'SandDollar Transfer',
      paymentType: to === 'sand' ? 'KvcToSandExchange' : 'SandToKVExchange',
      senderId: endUserId,
      receiverId: endUserId,
      amount,
      kwFees: fee,
    } as const
    if (to === 'sand') {
      if (person.restricted) return refuse(c, 'Your credits are restricted.', 403)
      // The credits go first, because `book` can fail when the wallet holds too little. Filling
      // the account before that would create Sand Dollar out of nothing.
      if (!book(town, [[person, -total]], record)) return refuse(c, 'Your wallet does not hold that much.')
      moveSandDollar(own, amount, 'Kelvora credits')
    } else {
      // The other direction turns the order round: the account may hold too little, so it is
      // charged before the credits are added.
      if (!moveSandDollar(own, -total, 'Kelvora credits')) return refuse(c, 'Your account does not hold that much.')
      book(town, [[person, amount]], record)
    }
    count(person, to === 'sand' ? 'credit' : 'debit', total)
    return c.json({ amtExchanged: amount })
  }
  main.post('/mobileApp/convertKVCToSDC', exchange('sand'))
  main.post('/mobileApp/convertSDCToKVC', exchange('credits'))

  // to others
  main.get('/mobileappext/searchOnbaordedUser/:accountNo', (c) => {
    // An account nobody has claimed yet is treated as not found, so it cannot be picked as a
    // receiver. The answer is then an empty body with status 200, not an error.
    const found = town.accounts.find(
      ({ actNum, endUserId, commCustId }) => actNum === c.req.param('accountNo') && (endUserId || commCustId),
    )
    if (!found) return c.body(null, 200)
    const { id, deviceNo, endUserId = null, commCustId = null } = found
    return c.json({ id, deviceNo, endUserId, commCustId })
  })
  // Shared by all payments to others. `receiver` is undefined when the money goes to another
  // institution; the sender is then charged as usual and no account here is filled. `party` is the
  // name shown to the sender.
  function send(c: Context, body: SandDollarTransfer, receiver: TownAccount | undefined, party: string) {
    const own = ownAccount(c, body.senderCardId)
    const person = personOf(town, c, String(body.senderId))
    const amount = Number(body.amt)
    if (!person || !own || own.deviceNo !== body.senderDeviceNo) return refuse(c, 'Not your account.', 403)
    if (!(amount > 0) || receiver === own) return refuse(c, 'This cannot be sent.')
    // The sender bears the fee: sending 50 with a fee of 1 takes 51 from the account and adds 50
    // to the receiver. Limit and running total use the 51, and only the sender's totals change.
    const total = rounded(amount + feeFor('SANDENDTOEND', amount))
    if (!withinLimit(person, total)) return refuse(c, overLimit, 403)
    if (!moveSandDollar(own, -total, party)) return refuse(c, 'Your account does not hold that much.')
    count(person, 'debit', total)
    if (receiver) moveSandDollar(receiver, amount, person.user.endUserName!)
    // The empty list means no wallet of credits changes; the call just leaves a record of the
    // transfer.
    book(town, [], {
      type: 'SandDollar Transfer',
      paymentType: receiver?.commCustId ? 'SandEndToCustTransfer' : undefined,
      senderId: person.user.id,
      senderName: person.user.endUserName,
      receiverId: receiver?.endUserId ?? receiver?.commCustId,
      receiverName: party,
      amount,
    })
    return c.body(null, 204)
  }
  // The two routes differ only in which owner field must match `receiverId`, so an account is
  // reached through the route for its kind of owner. The device number has to match as well.
  for (const [route, owner] of [
    ['userSandDollarPayment', 'endUserId'],
    ['userToMerchantSandDollarPayment', 'commCustId'],
  ] as const)
    main.post(`/mobileappext/${route}`, async (c) => {
      const body = await c.req.json<SandDollarTransfer>()
      const receiver = accountOf(body.receiverCardId)
      const isMeant = receiver?.deviceNo === body.receiverDeviceNo && sameId(receiver[owner], body.receiverId)
      return isMeant ? send(c, body, receiver, nameOf(receiver)) : refuse(c, 'This account is not known.', 404)
    })
  main.post('/mobileappext/createSandQRPayment', async (c) => {
    const body = await c.req.json<SandDollarTransfer & { receiverIdentifier: string }>()
    const receiver = town.accounts.find(({ identifier }) => identifier === body.receiverIdentifier)
    // names of other institutions are not known here
    const foreign = !receiver && !body.receiverIdentifier.endsWith('@sanddollar.example')
    if (!receiver && !foreign) return refuse(c, 'Nobody has this name.', 404)
    return send(c, body, receiver, receiver ? nameOf(receiver) : body.receiverIdentifier)
  })
}
