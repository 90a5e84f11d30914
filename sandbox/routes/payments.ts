/*
 * Takes donations and bill payments for companies and keeps the biller accounts that a user has
 * paid. Both payments take the same path: parties finds payer, company and channel, isPricedRight
 * recalculates the charges, further checks follow, and only then does book move credits and record
 * the transaction. A refusal returns at once, so a refused request leaves the town as it was.
 * Paying an outside bill also lowers the balance that the verify route reports.
 */
import type { Context } from 'hono'
import { paymentCharges } from '../../src/rules/charges.ts'
import { money, rounded } from '../../src/rules/money.ts'
import type {
  BillerAccountDetails,
  BillerPayment,
  Donation,
  PaymentReply,
} from '../../src/services/customer/payments.ts'
import { routes } from '../../src/services/routes.ts'
import { ownerOf, personOf, refuse, type Server } from '../access.ts'
import { publicChannels } from '../town/channels.ts'
import { book, moveSandDollar, walletRefusal, type Move } from '../town/ledger.ts'
import { inSeconds, newId } from '../town/town.ts'

/** Bills, at companies and at an outside biller, and donations. */
export function paymentRoutes({ town, main }: Server) {
  const companyOf = (id: unknown) => town.companies.find((company) => company.id === id)

  main.get(routes.getAllCustomerPublicChannelData, (c) => {
    const company = companyOf(c.req.param('commCustId'))
    return company ? c.json(publicChannels(company)) : refuse(c, 'There is no such company.', 404)
  })

  /** The payer, the company and its channel; if one of them is wrong, the answer that refuses the request. */
  function parties(c: Context, sent: { userId: unknown; commCustId: unknown; publicChannelId: unknown }, type: string) {
    const person = personOf(town, c, String(sent.userId))
    const company = companyOf(sent.commCustId)
    // Without a company the channel stays undefined, and the test of its type below refuses the
    // request.
    const channel = company && publicChannels(company).find(({ id }) => id === sent.publicChannelId)
    if (!person) return refuse(c, 'Not your account.', 403)
    // A channel of another type is refused like a missing one, so a donation cannot go to a
    // channel for bills.
    if (!company || channel?.type !== type) return refuse(c, 'This company cannot be paid here.', 404)
    return { person, company, channel }
  }
  const isPricedRight = (channel: object, amount: number, fee: unknown, total: unknown) => {
    const due = paymentCharges(channel, amount)
    // The sent charges must equal the recalculated ones exactly. Text such as '1.50' counts as
    // 1.5, while an absent value becomes NaN, which equals nothing.
    return due.fee === Number(fee) && due.total === Number(total)
  }
  const thanks = (name: string, transactionId: string): PaymentReply => ({
    success: true,
    message: `You have paid <b>${name}</b>. Thank you!`,
    data: [{ transactionId }],
  })

  main.post('/mobileApp/donate', async (c) => {
    const donation = await c.req.json<Donation>()
    const found = parties(c, donation, 'Donate')
    if (found instanceof Response) return found
    const { person, company, channel } = found
    const [amountDonated, kwFees, netAmountDonated] = [
      donation.amountDonated,
      donation.kwFees,
      donation.netAmountDonated,
    ].map(Number) as [number, number, number]
    if (!isPricedRight(channel, amountDonated, kwFees, netAmountDonated))
      return refuse(c, 'The charges have changed. Please start again.', 409)
    // Without a minimum of its own the channel takes 0.01 or more, which keeps out zero and
    // negative amounts.
    const least = channel.minDonateAmountStatus === 'yes' ? Number(channel.minDonateAmount) : 0.01
    // The negated form also refuses NaN, for which every comparison is false; a plain test for
    // less than the minimum would let it through.
    if (!(amountDonated >= least)) return refuse(c, channel.minDonateValidationMsg ?? 'This is no amount to give.')
    const refused = walletRefusal(person, company, netAmountDonated)
    // Goes out with status 200 and a body of its own, unlike an answer from refuse.
    if (refused) return c.json(refused)
    const id = newId('D')
    // The sent donation is spread first, so the generated id, the names from the town and the
    // converted numbers replace what came under the same keys.
    book(town, [[person, -netAmountDonated]], {
      ...donation,
      id,
      transactionId: id,
      donationTransactionId: id,
      type: 'Donate',
      commCustName: company.name,
      endUserName: person.user.endUserName,
      amountDonated,
      kwFees,
      netAmountDonated,
    })
    return c.json(thanks(company.name, id))
  })

  main.post('/mobileApp/billpayments', async (c) => {
    const bill = await c.req.json<BillerPayment & { cableBahamasPay?: true }>()
    const found = parties(c, bill, 'BillPayment')
    if (found instanceof Response) return found
    const { person, company, channel } = found
    const [actualBillpayment, kwFees, paymentAmount] = [bill.actualBillpayment, bill.kwFees, bill.paymentAmount].map(
      Number,
    ) as [number, number, number]
    if (!isPricedRight(channel, actualBillpayment, kwFees, paymentAmount))
      return refuse(c, 'The charges have changed. Please start again.', 409)
    if (!(actualBillpayment >= Number(channel.minBillpaymnetAmount ?? 0.01)))
      return refuse(c, channel.minBillPaymentValidationMsg ?? 'This is no amount to pay.')
    const cableBahamasPay = bill.cableBahamasPay === true
    // The flag and the channel must agree: an outside bill needs a channel with thirdPartyPayment,
    // any other bill a channel without it.
    if (cableBahamasPay !== !!channel.thirdPartyPayment) return refuse(c, 'This bill is paid elsewhere.')

    const account = town.billerAccounts.find(({ number }) => number === String(bill.epayActNum))
    if (cableBahamasPay) {
      if (!account) return refuse(c, 'The biller does not know this account.')
      // With a balance of 80, a connected account can take 30 or 80 but not 90, and a disconnected
      // one takes exactly 80.
      if (actualBillpayment > account.balance)
        return refuse(c, `The biller waits for ${money(account.balance)} only.`, 409)
      if (account.disconnected && actualBillpayment < account.balance)
        return refuse(c, 'A disconnected account is paid in full.', 409)
    }
    const inSandDollar = bill.paymentType === 'sandDollarPayment'
    const takes = town.accounts.find(
      ({ commCustId, identifier }) => commCustId === company.id && identifier === bill.receiverDeviceNo,
    )
    // The first of the user's accounts that holds the whole amount pays; it is not split. With
    // accounts of 5 and 20 and a payment of 10, the second one is charged.
    const gives = town.accounts.find(
      ({ endUserId, balance }) => endUserId === person.user.id && balance >= paymentAmount,
    )
    if (inSandDollar && !(takes && gives))
      return c.json({
        success: false,
        type: 'sandDollars',
        message: 'None of your Sand Dollar accounts holds enough.',
      } satisfies PaymentReply)
    // Stays false for Sand Dollar, where the wallet is not charged and its limits do not matter.
    const refused = !inSandDollar && walletRefusal(person, company, paymentAmount)
    if (refused) return c.json(refused)

    // Each side of the transfer gets the other's name. Both accounts exist here, since the check
    // above has returned if either was missing.
    if (inSandDollar) {
      moveSandDollar(gives!, -paymentAmount, company.name)
      moveSandDollar(takes!, paymentAmount, person.user.endUserName!)
    }
    // A Sand Dollar payment has moved its money already, so book gets no moves and the wallet is
    // not charged as well.
    const moves: Move[] = inSandDollar ? [] : [[person, -paymentAmount]]
    const id = newId('B')
    book(town, moves, {
      ...(bill as object),
      id,
      transactionId: id,
      paymentTransactionId: id,
      type: 'Bill Payment',
      commCustName: company.name,
      endUserName: person.user.endUserName,
      actualBillpayment,
      kwFees,
      paymentAmount,
      cableBahamasPay,
    })
    if (account && cableBahamasPay) {
      // The bill itself is deducted, not paymentAmount, which is the total with the charges.
      account.balance = rounded(account.balance - actualBillpayment)
      // A disconnected account gets this far only if it was paid in full, so no further test is
      // needed.
      account.disconnected = false
      const { number } = account
      const own = { endUserId: person.user.id, number }
      // Saves the account at the user's first payment and adds no duplicate later. Another user
      // who pays the same number gets an entry of their own.
      if (!town.savedAccounts.some((saved) => saved.endUserId === own.endUserId && saved.number === number))
        town.savedAccounts.push({ id: newId('A'), ...own, createdDtTime: inSeconds() })
    }
    return c.json(thanks(company.name, id))
  })

  // accounts at the outside biller
  main.get(routes.Allbillpaymentsaccounts, (c) => {
    const person = personOf(town, c)
    if (!person) return refuse(c, 'Not your account.', 403)
    // Saved entries hold just the number; the holder is looked up at each request, so every saved
    // number must exist in billerAccounts.
    return c.json(
      town.savedAccounts
        .filter(({ endUserId }) => endUserId === person.user.id)
        .map(({ id, number, createdDtTime }) => ({
          id,
          actType: 'cableBahamas',
          actNum: number,
          actHolderName: town.billerAccounts.find((account) => account.number === number)!.holder,
          createdDtTime,
        })),
    )
  })
  main.get(routes.epaycablebahamasverify, (c) => {
    const account = town.billerAccounts.find(({ number }) => number === c.req.param('accountNumber'))
    const details = account && {
      name: account.holder,
      balance: money(account.balance),
      disconnected: account.disconnected,
      accountNumber: account.number,
    }
    // An unknown number is no error: the reply has status 200 and details is null.
    return c.json({ details: details ?? null } satisfies BillerAccountDetails)
  })
  main.delete(routes.epaycablebahamasaccountdelete, (c) => {
    const place = town.savedAccounts.findIndex(({ id }) => id === c.req.param('id'))
    // A missing entry has to be caught first, since findIndex then gives -1 and there is no
    // element to read an owner from.
    if (place < 0 || town.savedAccounts[place]!.endUserId !== ownerOf(town, c))
      return refuse(c, 'Not your account.', 403)
    town.savedAccounts.splice(place, 1)
    return c.body(null, 204)
  })
}
