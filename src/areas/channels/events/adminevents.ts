import { getCurrentScope, onScopeDispose, reactive, ref, shallowRef } from 'vue'
import { sameId } from '../../../rules/ids'
import type { TicketVerificationReply } from '../../../services/customer/payments'
import { customerservice } from '../../../services/customerservice'
import { alert } from '../../../shell/dialogs'
import { failureText, unanswered } from '../../../shell/failures'
import { paramsOf, setTitle } from '../../../shell/go'
import { log } from '../../../shell/log'
import { codeScanner } from '../../../shell/scanner'
import { busyWhile, once } from '../../../shell/screen'
import { readTicket, type ScannedTicket } from './scannedticket'

/**
 * The admissions that are being recorded, by ticket code. A ticket that is scanned again waits for them, even if the
 * reader was opened anew, so that it admits one person only.
 */
const admissions = new Map<string, Promise<unknown>>()

/** At the door of an event: reads the tickets that people show, and admits each once. */
export function adminevents() {
  const { ID = '', Name = '' } = paramsOf('admincommcustevents')
  const busy = busyWhile()
  const phase = ref<'ready' | 'result' | 'rescan'>('ready')
  const ticket = shallowRef<ScannedTicket>()
  const verdict = shallowRef<TicketVerificationReply>()
  const read = codeScanner()
  if (getCurrentScope()) onScopeDispose(() => (ticket.value = undefined))
  setTitle(`${Name} Admin Events`)

  /** Records an admission; without a record the same ticket would let a second person in. */
  async function record({ status, type, data }: TicketVerificationReply, qrCode: string) {
    if (type !== 'verified' && type !== 'Expired') return
    try {
      if (Number(status) !== 200) throw new Error('the server has not processed it')
      await customerservice.getbarcodeput(data[0]!.id, type)
    } catch (error) {
      log.error('the verdict on a ticket was not recorded')
      if (type !== 'verified') return
      // the admission may have been recorded, so the next scan must not turn the guest away as a cheat
      const text = unanswered(error)
        ? `No answer arrived about the admission of ticket ${qrCode}. Please scan it again: if it was used before, that was just now.`
        : `The admission of ticket ${qrCode} was not recorded. Please scan it again.`
      void alert(text)
    }
  }

  async function verify(scanned: ScannedTicket) {
    const { endUserId, endUserName, qrCode, commCustId, eventId } = scanned
    const earlier = admissions.get(qrCode) ?? Promise.resolve()
    const verified = earlier.then(() => customerservice.getbarcodepost(endUserId, qrCode, commCustId, eventId))
    const recorded = verified.then((reply) => record(reply, qrCode)).catch(() => {})
    admissions.set(qrCode, recorded)
    let reply: TicketVerificationReply
    try {
      reply = await busy.during(verified)
      if (!reply?.type) throw new Error('no verdict')
    } catch (error) {
      return alert(`Ticket ${qrCode} could not be checked. ${failureText(error)}`)
    }
    // this ticket counts as used even if the screen shows another one by now, or none
    if (ticket.value === scanned) verdict.value = reply
    else void alert(`Ticket ${qrCode} of ${endUserName}: ${reply.message}`)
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
      void take(await read())
    } catch {
      await alert('The camera cannot be used.')
    }
  })

  return reactive({ phase, ticket, verdict, busy, scan })
}
