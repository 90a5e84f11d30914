import { getCurrentScope, onScopeDispose, reactive, ref, shallowRef } from 'vue'
import { sameId } from '../../../rules/ids'
import type { TicketVerificationReply } from '../../../services/customer/payments'
import { customerservice } from '../../../services/customerservice'
import { RequestFailed } from '../../../services/http'
import { alert } from '../../../shell/dialogs'
import { changeText, failureText, isJudged, isRefusal } from '../../../shell/failures'
import { paramsOf, setTitle } from '../../../shell/go'
import { log } from '../../../shell/log'
import { codeScanner } from '../../../shell/scanner'
import { once } from '../../../shell/screen'
import { readTicket, type ScannedTicket } from './scannedticket'

/** What the check of a ticket has come to. Only "verified" lets somebody in. */
export interface Verdict {
  is: 'verified' | 'Expired' | 'refused' | 'unchecked'
  heading: string
  lines: string[]
}

/** The server's verdict. Only with a good one does it count what the code says of itself, since anybody can make one. */
function verdictOf({ type, message }: TicketVerificationReply, { lines }: ScannedTicket): Verdict {
  if (!type) throw new Error('no verdict')
  const is = type === 'verified' || type === 'Expired' ? type : 'refused'
  return { is, heading: message || type, lines: is === 'verified' ? lines : [] }
}

/** What a failed check says: the server has refused the ticket, or nobody has looked at it. */
const failedCheck = (error: unknown): Verdict =>
  isJudged(error)
    ? { is: 'refused', heading: failureText(error, 'This ticket was refused.'), lines: [] }
    : { is: 'unchecked', heading: 'Not checked', lines: [failureText(error)] }

/**
 * The admissions that are being recorded, by ticket code. A ticket that is scanned again waits for them, even if the
 * reader was opened anew, so that it admits one person only.
 */
const admissions = new Map<string, Promise<unknown>>()

/** Records an admission; without a record the same ticket would let a second person in. */
async function record({ status, type, data }: TicketVerificationReply, qrCode: string) {
  if (type !== 'verified' && type !== 'Expired') return
  const admission = `The admission of ticket ${qrCode}`
  let failure = `${admission} was not recorded. Please scan it again.`
  try {
    if (Number(status) !== 200 || !data?.[0]) throw new Error('the server has not processed it')
    await customerservice.getbarcodeput(data[0].id, type)
  } catch (error) {
    log.error('the verdict on a ticket was not recorded')
    // the next scan must not turn the guest away as a cheat
    if (error instanceof RequestFailed && !isRefusal(error))
      failure = changeText(
        error,
        `${admission} may have been recorded all the same. Please scan it again: if it was used before, that was just now.`,
      )
    if (type === 'verified') void alert(failure)
  }
}

/** At the door of an event: reads the tickets that people show, and admits each once. */
export function adminevents() {
  const { ID = '', Name = '' } = paramsOf('admincommcustevents')
  const phase = ref<'ready' | 'result' | 'rescan'>('ready')
  const ticket = shallowRef<ScannedTicket>()
  /** Undefined while the ticket on show is being checked */
  const verdict = shallowRef<Verdict>()
  const read = codeScanner()
  if (getCurrentScope()) onScopeDispose(() => (ticket.value = undefined))
  setTitle(`${Name} Admin Events`)

  async function verify(scanned: ScannedTicket) {
    const { endUserId, endUserName, qrCode, commCustId, eventId } = scanned
    const earlier = admissions.get(qrCode) ?? Promise.resolve()
    const checked = earlier.then(() => customerservice.getbarcodepost(endUserId, qrCode, commCustId, eventId))
    const recorded = checked.then((reply) => record(reply, qrCode)).catch(() => {})
    admissions.set(qrCode, recorded)
    const found = await checked.then((reply) => verdictOf(reply, scanned)).catch(failedCheck)
    // this ticket counts as used even if the screen shows another one by now, or none
    if (ticket.value === scanned) verdict.value = found
    else void alert([`Ticket ${qrCode} of ${endUserName}`, ...found.lines].join('\n'), { title: found.heading })
  }

  /** Checks the code of a ticket; the next one can be scanned before the server has answered. */
  async function take(text: string) {
    const scanned = readTicket(text)
    verdict.value = undefined
    ticket.value = scanned
    if (scanned && sameId(scanned.commCustId, ID)) {
      phase.value = 'result'
      return verify(scanned)
    }
    phase.value = 'rescan'
    await alert(
      scanned
        ? 'Your Scanning With Invalid CommercialCustomer....Please Check Once...'
        : 'Your Scanning Cancelled....Please try again...',
    )
  }

  const scan = once(async () => {
    try {
      const text = await read()
      if (text !== undefined) void take(text)
    } catch {
      await alert('The camera cannot be used.')
    }
  })

  return reactive({ phase, ticket, verdict, scan })
}
