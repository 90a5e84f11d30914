/*
 * Lets people pay merchants by scanned code. A code is first turned into a merchant, then the
 * client works out the charges and posts them with the payment. `pay` calculates the same charges
 * again, asks `refusal` whether this person may spend that much there, and only then books the
 * payment and adds to the person's cash back total. That total, kept on the person, is what later
 * payments are measured against.
 */
import type { Context } from 'hono'
import { scanAndPayCharges } from '../../src/rules/charges.ts'
import { money, rounded } from '../../src/rules/money.ts'
import type {
  PaymentReply,
  ScannedPaymentRequest as Payment,
  ScanPayCode,
} from '../../src/services/customer/payments.ts'
import { routes } from '../../src/services/routes.ts'
import { personOf, refuse, type Server } from '../access.ts'
import { publicChannels } from '../town/channels.ts'
import type { Company } from '../town/companies.ts'
import { cashBackLimit, causes, merchantsOf, printedCode, type Till } from '../town/merchants.ts'
import type { Person } from '../town/people.ts'
import { book } from '../town/ledger.ts'
import { newId } from '../town/town.ts'

/** Paying merchants: their codes, what they charge, and the payments themselves. */
export function scanAndPayRoutes({ town, main }: Server) {
  const companyOf = (id?: string) => town.companies.find((company) => company.id === id)
  // Gives undefined when the company has no public channel for this till. `pay` relies on that to
  // turn away merchants that don't take this kind of payment.
  const channelOf = (company: Company, till: Till) => publicChannels(company).find(({ type }) => type === till)

  main.post(routes.scanandpaydecypition, async (c) => {
    const { code } = await c.req.json<{ code: string }>()
    // The scanned text is never decoded. The printed code of each merchant and till is produced
    // again and compared, so `printedCode` must give the same result every time for the same pair.
    const merchant = merchantsOf(town.companies).find(({ company, till }) => printedCode(company, till) === code)
    if (!merchant) return refuse(c, 'This code is not known.')
    const { company, till } = merchant
    const type = till === 'prescanAndPay' ? 'premium' : ''
    // `data` is itself a JSON string inside the JSON reply, so the client has to parse it a second
    // time.
    return c.json({
      data: JSON.stringify({ merchentCode: merchant.code, commCustId: company.id, type } satisfies ScanPayCode),
    })
  })
  main.get(routes.merchantcodevalidation, (c) => {
    const merchant = merchantsOf(town.companies).find(({ code }) => code === c.req.param('merchantCode'))
    return merchant ? c.json({ data: [merchant.company.id] }) : refuse(c, 'There is no merchant with this code.', 404)
  })
  main.get(routes.getcashbackmetadata, (c) => c.json(causes))

  main.get(routes.totalcashbacklimit, (c) => c.json([cashBackLimit]))
  main.get(routes.toatlcashackrestrictionamt, (c) => {
    const person = personOf(town, c)
    return person ? c.json(person.cashBackTaken ?? 0) : refuse(c, 'Not your account.', 403)
  })

  /** Why a payment is refused, if it is. */
  function refusal(person: Person, company: Company, payment: Payment): Omit<PaymentReply, 'success'> | undefined {
    // Fee and VAT count as cash back too: 20 with a fee of 1 and VAT of 0.10 gives 21.10. `pay`
    // adds the same three parts to `cashBackTaken`, and the two sums must stay alike.
    const back = rounded(payment.cashBackAmt + payment.cashBackKWFees + payment.cashBackVatAmt)
    // Restricted credits can be spent only at companies that offer it, and never for cash back,
    // even there.
    if (person.restricted && (back || !company.offers.includes('restrictedCredits')))
      return { type: 'RestrictedWallet', message: `Your credits cannot be spent at <b>${company.name}</b>.` }
    // The total includes this payment, and reaching the limit exactly is allowed. Payments without
    // cash back skip the check, so someone who has used up the limit can still pay.
    const taken = rounded((person.cashBackTaken ?? 0) + back)
    if (back && person.user.kycStatus !== 'approved' && taken > cashBackLimit.maxAmt)
      return {
        type: 'KYC',
        message: `Without approved documents you can take ${money(cashBackLimit.maxAmt)} cash back.`,
      }
    if (payment.paymentAmtWithCashBack > person.balance)
      return { type: 'endUserCredits', message: `Your wallet holds only KVT ${money(person.balance)}.` }
    return undefined
  }

  /** The prices are the server's own. */
  function isPricedRight(company: Company, till: Till, payment: Payment) {
    // Goes through the server's causes, not the client's list, so the rates come from here and
    // only the amounts from the payment. A cause nobody gave to counts as 0.
    const given = causes.map(({ id, ...rates }) => ({
      ...rates,
      amount: Number(payment.contributes.find(({ metaDataId }) => metaDataId === id)?.amount ?? 0),
    }))
    // The `!` holds because `pay` has already matched the channel; call this only after that
    // check.
    const due = scanAndPayCharges(channelOf(company, till)!, {
      amount: payment.shareAmount,
      cashBack: payment.cashBackAmt,
      given,
    })
    // The comparison is exact, without tolerance, so client and server must share the same
    // calculation and rounding. One figure that differs is enough to refuse.
    return (
      due.total === payment.paymentAmtWithCashBack &&
      due.amountWithFee === payment.netAmount &&
      due.fee === payment.kwFees &&
      due.cashBack.fee === payment.cashBackKWFees &&
      due.cashBack.vat === payment.cashBackVatAmt
    )
  }

  const pay = (till: Till) => async (c: Context) => {
    const payment = await c.req.json<Payment>()
    const person = personOf(town, c, String(payment.endUserId))
    const company = companyOf(String(payment.commCustId))
    if (!person) return refuse(c, 'Not your account.', 403)
    if (!company || channelOf(company, till)?.id !== payment.publicChannelId)
      return refuse(c, 'This merchant cannot be paid here.', 404)
    if (!isPricedRight(company, till, payment)) return refuse(c, 'The charges have changed. Please start again.', 409)
    // Comes after the price check on purpose: `refusal` reads fees, VAT and total straight from
    // the payment, and they are proven right only by then.
    const refused = refusal(person, company, payment)
    // Sent with the normal status, unlike the refusals above, so that the client gets the `type`
    // along with the message.
    if (refused) return c.json({ success: false, ...refused } satisfies PaymentReply)

    const { cashBackAmt, cashBackKWFees, cashBackVatAmt, paymentAmtWithCashBack } = payment
    const transactionId = newId('SP')
    const { contributes, ...paid } = payment
    // The client's fields are spread first, so the id, type, status and names set here win over
    // fields of the same name. Contributions are taken out beforehand because they are recorded in
    // another shape. The balance was checked in `refusal`, with no await in between.
    book(town, [[person, -paymentAmtWithCashBack]], {
      ...paid,
      id: transactionId,
      transactionId,
      type: till,
      status: 'pending',
      endUserName: person.user.endUserName,
      commCustName: company.name,
      cashBackTransId: cashBackAmt ? newId('CB') : undefined,
      contributes: contributes.map(({ metaDataName, amount }) => ({ metaDataName, actualAmt: Number(amount) })),
    })
    person.cashBackTaken = rounded((person.cashBackTaken ?? 0) + cashBackAmt + cashBackKWFees + cashBackVatAmt)
    return c.json({
      success: true,
      message: `You have paid <b>${company.name}</b>. Thank you!`,
      data: [{ transactionId }],
    } satisfies PaymentReply)
  }
  main.post('/mobileApp/createScannedPayment', pay('scanAndPay'))
  main.post('/mobileApp/premiumScanPayment', pay('prescanAndPay'))
}
