/*
 * Sends Sand Dollar in two steps: first a receiver is named by account number, by custom name or
 * by scan, then an amount is sent through the form that `moving` builds. The three ways of naming
 * meet in `name`, which stores the receiver and ends the first step. The form reads that receiver
 * when it tests the payment, shows whom it goes to and picks the request. Naming somebody again
 * clears both the receiver and the amount.
 */
import { reactive, ref, shallowRef } from 'vue'
import { sameId } from '../../rules/ids'
import { paymentservice, type OnboardedAccount } from '../../services/paymentservice'
import { eventPage, flurryService } from '../../services/flurryservice'
import { outside } from '../../settings'
import { alert } from '../../shell/dialogs'
import { failureText } from '../../shell/failures'
import { goBackTo } from '../../shell/go'
import { busyWhile, latest } from '../../shell/screen'
import { user } from '../../shell/session'
import { serverTexts } from '../../shell/texts'
import { fieldErrors } from '../../ui/fielderrors'
import { covers, moving, type Moving, type Way } from './moving'
import { sandDollarScanner } from './scan'
import { tell } from './tell'

/** Who is paid: the account behind a number, or a name that may belong to another institution. */
type Receiver = { shown: string } & ({ account: OnboardedAccount } | { identifier: string })

/**
 * Marks a scanned text as a payment code. It is removed together with the slash after it, so
 * "nzia:qr/AB 1" names the receiver "AB1".
 */
const PAYMENT_CODE = 'nzia:qr'

/** Sends Sand Dollar from one of the user's accounts to a person, a merchant or a name. */
export function sendsanddollar() {
  const newest = latest()
  const looking = busyWhile()
  const texts = serverTexts({
    amountlargerformvalid: 'The amount is larger than your balance allows.',
    Invalidsdqrscan: 'This is not a Sand Dollar code.',
  })
  const scan = sandDollarScanner({ prompt: 'Place a QRCode inside the scan area', shownFor: 50 })

  // --- the receiver: the latest look-up counts, even if an earlier one answers after it
  const receiver = shallowRef<Receiver>()
  // True while a receiver still has to be named, and false once the form can be filled in.
  const naming = ref(true)
  const accountNumber = ref('')
  const customName = ref('')
  // Takes any look-up, as a promise, and makes its result the receiver. Undefined means that
  // nobody was found, which is said and leaves the user at the naming step. It uses `form`, which
  // is declared further down, so it must not be called before the setup has finished.
  async function name(found: Promise<Receiver | undefined>) {
    // Cleared before the wait, so that nothing can be sent to the previous receiver meanwhile.
    receiver.value = undefined
    // an amount that was typed for one receiver must not go to another
    form.amount = ''
    try {
      receiver.value = await newest(looking.during(found))
      if (!receiver.value) await alert('No records found for this Account Number')
    } catch (error) {
      await alert(failureText(error))
    }
    naming.value = !receiver.value
  }

  const byNumber = fieldErrors(() => ({ number: accountNumber.value.trim() ? '' : 'Please enter an account number' }))
  const byName = fieldErrors(() => ({ name: customName.value.trim() ? '' : 'Please enter a name' }))
  async function validateacnno() {
    const shown = accountNumber.value.trim()
    if (!byNumber.check()) return alert('Please Enter Account Number')
    const asked = paymentservice.getvalidatesdaccno(shown)
    // An empty answer becomes undefined, for which `name` says that there are no records. The
    // typed number is kept as the text to show.
    await name(asked.then((account) => (account ? { account, shown } : undefined)))
  }
  // Nothing is requested here, but the name still passes through `name` as a promise. That way it
  // clears the amount and supersedes a number that is still being looked up.
  const nameByIdentifier = (identifier: string) => name(Promise.resolve({ identifier, shown: identifier }))
  // A typed "anna" becomes "ANNA@" followed by the domain from the settings; a name with "@" keeps
  // its spelling.
  function takeCustomName() {
    const typed = customName.value.trim()
    if (!byName.check()) return tell('Please enter proper Custom name')
    // a name that people have chosen brings its own domain
    return nameByIdentifier(typed.includes('@') ? typed : `${typed.toUpperCase()}@${outside.sandDollarDomain}`)
  }
  async function SDQRScan() {
    const text = await scan()
    // The scanner has already said why it failed, so nothing is added here.
    if (text === undefined) return
    if (!text.includes(PAYMENT_CODE)) return tell(texts.Invalidsdqrscan)
    await nameByIdentifier(text.replace(`${PAYMENT_CODE}/`, '').replace(/\s/g, ''))
  }

  // --- the transfer
  const send: Way<void>['send'] = ({ amount: amt, account }) => {
    const sender = { senderCardId: account.id, senderDeviceNo: account.deviceNo, senderId: user()!.id, amt }
    const paid = receiver.value!
    // Only a receiver found by number has an account with a card and a device. A name goes out as
    // it is, by a request of its own.
    if ('identifier' in paid) return paymentservice.sdtoanotherorgsd({ ...sender, receiverIdentifier: paid.identifier })
    // Of the two owners, `endUserId` decides the request. Where it is null or empty, `commCustId`
    // has to be there, as it is sent as the receiver.
    const { id: receiverCardId, deviceNo: receiverDeviceNo, endUserId, commCustId } = paid.account
    const transfer = { ...sender, receiverCardId, receiverDeviceNo }
    // an account without a user belongs to a merchant
    return endUserId == null || endUserId === ''
      ? paymentservice.sdtocommercialcusttransferpost({ ...transfer, receiverId: commCustId! })
      : paymentservice.sdtosdtransferpost({ ...transfer, receiverId: endUserId })
  }
  // Undefined for a receiver known by name, since there is no account whose id could be compared
  // with the sender's.
  const toAccount = () => (receiver.value && 'account' in receiver.value ? receiver.value.account : undefined)
  const form: Moving = moving<void>({
    kind: 'SANDENDTOEND',
    // Each test pairs a condition that must hold with the message for when it does not. The first
    // keeps a payment from going back to the account it comes from, which the user may change
    // after the receiver was found.
    tests: ({ amount, account, held, total }) => [
      [
        !sameId(toAccount()?.id, account?.id),
        'You are transferring to your selected account only please check your Account Number',
      ],
      [amount > 0 && !!account, 'Please enter proper amount and select atleast one SD Account'],
      covers(held, total, texts.amountlargerformvalid),
    ],
    unit: 'SD',
    // A function, so that it gives the receiver of the moment and not the one at setup, when there
    // is none.
    to: () => receiver.value?.shown,
    send,
    // The content of the reply is not examined: whatever reply is passed in counts as done.
    isDone: () => true,
    words: () => 'Transferred Successfully',
    told: {
      headings: { done: 'Sand Dollar sent', refused: 'Sand Dollar not sent' },
      done: { 'Sand Dollar Accounts': () => goBackTo('sanddollaraccount') },
    },
  })

  flurryService.logEvent('My Credits Transfer', eventPage())
  return reactive({
    receiver,
    naming,
    looking,
    accountNumber,
    customName,
    numberErrors: byNumber.errors,
    nameErrors: byName.errors,
    validateacnno,
    takeCustomName,
    SDQRScan,
    // Returns to the naming step but keeps the receiver and the amount; they are cleared when the
    // next look-up starts.
    cancel: () => (naming.value = true),
    form,
  })
}
