/*
 * Takes a wallet's code, PIN and one-time code, checks that none is empty, sends them to the
 * server and goes back a screen once the success message is closed.
 */
import { reactive } from 'vue'
import { paymentservice } from '../../services/paymentservice'
import { context } from '../../shell/context'
import { alert } from '../../shell/dialogs'
import { changeText } from '../../shell/failures'
import { stepBack } from '../../shell/go'
import { once, whileOpen } from '../../shell/screen'
import { fieldErrors } from '../../ui/fielderrors'
import { sandDollarScanner } from './scan'

/** Pairs this phone with a Sand Dollar wallet, by the wallet's code, its PIN and a one-time code. */
export function devicepair() {
  const here = whileOpen()
  // The code starts as the one scanned before this screen opened, and is empty if that scan was
  // cancelled.
  const form = reactive({ Qrimage: context.SQR ?? '', PIN: '', Otp: '' })
  const scan = sandDollarScanner()
  const { errors, check } = fieldErrors(() => ({
    Qrimage: form.Qrimage.trim() ? '' : 'Please scan or enter the code',
    PIN: form.PIN ? '' : 'Please enter the PIN',
    Otp: form.Otp ? '' : 'Please enter the one-time code',
  }))
  const pairdevice = once(async () => {
    if (!check()) return
    const { PIN, Otp, Qrimage } = form
    try {
      await here(paymentservice.pairdevice(PIN, Otp, Qrimage.trim()))
    } catch (error) {
      // Returns without leaving, so the fields keep their content for another try.
      return alert(changeText(error, 'Your device may be paired all the same: please look at your accounts.'))
    }
    await here(alert('Your device is paired.', { title: 'Success', button: 'OK' }))
    stepBack()
  })
  return reactive({
    form,
    errors,
    // A scan that yields nothing leaves the present code in place, whether it was typed or
    // scanned.
    scanAgain: async () => (form.Qrimage = (await scan()) || form.Qrimage),
    pairdevice,
  })
}
