import { storage } from '../platform/storage'
import { unlessElsewhere } from '../platform/tabs'
import { sameId, type Id } from '../rules/ids'
import { log } from './log'
import { READING } from './resting'
import { pause } from './screen'
import { user } from './session'

/** What a payment or transfer is about, for the text that tells its outcome */
export interface Sent {
  /** Left out where only the server knows it */
  amount?: number
  /** What the amount is counted in, where that is not credits */
  unit?: string
  /** Where it goes, or was to go: "to Conch Shack" */
  whom?: string
}

/** What the device keeps of a payment until its outcome is on show */
export interface KeptPayment {
  sent: Sent
  when: number
  by?: Id
  /** What to say where no answer arrived */
  noAnswer: string
  /** Sent at a point of sale, so it is not among the user's own transactions */
  atTill?: boolean
  /** An order in a shop, or its cancellation: "My Orders" tells what became of it */
  isOrder?: boolean
}

/** Each payment has a key of its own in the device's store, because other tabs may have sent one too. */
const PREFIX = 'sent.'
const keyOf = ({ when }: KeptPayment) => `${PREFIX}${when}`
const unkept = () => log.error('the device did not keep what is under way')

/** Keeps on the device what is about to be sent, until the returned function says that its outcome is on show. */
export function keepSent(payment: Omit<KeptPayment, 'when' | 'by'>) {
  const kept: KeptPayment = { ...payment, when: Date.now(), by: user()?.id }
  storage.set(keyOf(kept), JSON.stringify(kept)).catch(unkept)
  let end = () => {}
  const told = new Promise<void>((resolve) => (end = resolve))
  // a tab that starts meanwhile does not tell of this payment, since this one will
  void unlessElsewhere(keyOf(kept), () => told)
  return () => {
    storage.remove(keyOf(kept)).catch(unkept)
    end()
  }
}

/** The user's payments that were sent before the app was closed, and whose outcome was never shown. */
export async function lostPayments() {
  const kept = Object.entries(await storage.load()).filter(([key]) => key.startsWith(PREFIX))
  return kept.map(([, text]) => JSON.parse(text) as KeptPayment).filter(({ by }) => sameId(by, user()?.id))
}

/**
 * Tells of a lost payment, unless another tab has done so or still waits for its answer. If the app is closed again
 * before anybody could read that, the next start tells it.
 */
export const tellOnce = (lost: KeptPayment, tell: () => Promise<unknown>) =>
  unlessElsewhere(keyOf(lost), async () => {
    if (!(keyOf(lost) in (await storage.load()))) return
    const seen = pause(READING).then(() => storage.remove(keyOf(lost)))
    await Promise.all([tell(), seen])
  })
