/*
 * Finds the account to pay at an outside biller. A number is typed or chosen from the saved ones,
 * both ways go through the same check with the biller, and a known account is passed on to the
 * payment form. Removing a saved account opens this screen anew.
 */
import { reactive, ref, shallowRef } from 'vue'
import type { SavedBillerAccount, ScanPayMerchant } from '../../../services/customer/payments'
import { customerservice } from '../../../services/customerservice'
import { alert, confirm, openMessage } from '../../../shell/dialogs'
import { changeText, refusalText } from '../../../shell/failures'
import { go, paramsOf, setTitle } from '../../../shell/go'
import { log } from '../../../shell/log'
import { busyWhile, loaded, once, whileOpen } from '../../../shell/screen'
import { user } from '../../../shell/session'
import { serverText } from '../../../shell/texts'
import { write } from '../../../shell/write'
import { fieldErrors } from '../../../ui/fielderrors'

/** Has an outside biller look up an account, typed or paid for before, which can then be paid. */
export function billeraccount() {
  const { name = '', commcustid = '', publicchannelid } = paramsOf('BillPaymentthirdpartyAccountverify')
  const here = whileOpen()
  const busy = busyWhile()
  // Asked for as the screen opens and awaited only when a check needs it.
  const invalid = serverText('invalidaccount', 'This account is not known.')
  const accountnumber = ref('')
  const chosen = ref<string>()
  const company = shallowRef<ScanPayMerchant>()

  setTitle(name)
  write({ preferences: { IndivudualCommcustId: commcustid } })
  // if these fail, the account can still be typed
  here(customerservice.commcustdetailsbyidforscanndpaypremium(commcustid, 'BillPayment')).then(
    (record) => (company.value = record),
    () => log.error('no company of a bill'),
  )
  // Only accounts whose type contains "cableBahamas" are offered, the newest first.
  const { data: accounts, load } = loaded(async () => {
    const all = await customerservice.Allbillpaymentsaccounts(user()!.id)
    return all
      .filter(({ actType }) => /cableBahamas/i.test(actType))
      .toSorted((a, b) => b.createdDtTime - a.createdDtTime)
  })

  /** Checks an account. Its number is sent as a whole number, without leading zeros. */
  const verify = once(async (number: number) => {
    // Both outcomes end as a value: the account's details, or a text if the biller does not know
    // it or the request fails. The test for a string below relies on this.
    const check = customerservice.epaycablebahamasverify(commcustid, number).then(
      async ({ details }) => details ?? invalid,
      async (error: unknown) => refusalText(error, await invalid),
    )
    const account = await here(busy.during(check))
    if (typeof account === 'string') return openMessage({ html: account }, { firm: true })
    const payment = { ID: commcustid, Accountnumber: number, name, publicchannelid, account }
    // `BillerAsked` tells the payment form that the account is fresh, which spares it a second
    // request to the biller.
    await go('BillPaymentthirdpartyPayment', payment, { context: { BillerAsked: true } })
  })

  const deleteacnumber = once(async ({ id, actNum }: SavedBillerAccount) => {
    if (!(await here(confirm('Are you sure you want to Remove Account Number ?')))) return
    try {
      await here(busy.during(customerservice.epaycablebahamasaccountdelete(id)))
    } catch (error) {
      // A request that failed may still have removed the account, so the list is loaded again.
      void load()
      return alert(changeText(error, `Account ${actNum} may have been removed all the same.`))
    }
    await go('BillPaymentthirdpartyAccountverify', { name, commcustid, publicchannelid }, { replace: true })
  })

  const byNumber = fieldErrors(() => ({
    number: /^\d{8}$/.test(accountnumber.value) ? '' : 'Please enter the account number',
  }))
  // Before the accounts are loaded nothing matches, so this check fails too.
  const { errors, check } = fieldErrors(() => ({
    chosen: accounts.value?.some(({ actNum }) => actNum === chosen.value) ? '' : 'Please choose an account',
  }))

  return reactive({
    commcustid,
    company,
    accounts,
    accountnumber,
    chosen,
    busy,
    missing: byNumber.errors,
    errors,
    // The number is converted only after the check of eight digits: "00123456" is sent as 123456.
    typed: async () => byNumber.check() && verify(Number(accountnumber.value)),
    // The check has found `chosen` among the saved accounts, so it is set here.
    saved: async () => check() && verify(parseInt(chosen.value!, 10)),
    deleteacnumber,
  })
}
