import { readonly, ref, watch } from 'vue'
import { lifecycle } from '../platform/lifecycle'
import { openDialogs, openMessage } from './dialogs'
import { raise } from './events'
import { isRefusal, serverWords, uncertain } from './failures'
import { current } from './go'
import { REST, rest } from './resting'
import { once, pause } from './screen'
import { keepSent, type KeptPayment } from './sent'

declare module './events' {
  interface AppEvents {
    /** Money moved, or may have moved: balances and lists of transactions that are held are old */
    settled: undefined
  }
}

/**
 * What became of a payment or transfer: a server that has answered without saying yes or no leaves it uncertain. The
 * words of the server in a message may hold markup.
 */
export type Outcome<Reply> =
  | { is: 'done'; reply: Reply }
  | { is: 'refused'; type?: string; message: string }
  | { is: 'unanswered' | 'uncertain'; message: string }

interface SettleOptions<Reply> extends Pick<KeptPayment, 'sent' | 'atTill' | 'isOrder'> {
  /** Whether the reply says that it is done; a reply that says neither yes nor no is no answer. */
  isDone: (reply: Reply) => boolean | undefined
  /** What to tell where the answer does not say what became of it, or none arrived */
  perhaps?: string
}

const perhapsPaid =
  'Your payment may have gone through all the same: please look at your transactions before you pay again.'

const waiting = {
  title: 'Please wait',
  html: 'Your last payment is still waiting for its answer. You will see it as soon as it is there.',
}
const waitingDialog = () => openDialogs.find(({ message }) => message === waiting)

const busy = ref(false)
/** True until the outcome of what was sent last is on show, whatever screen the user is on meanwhile. */
export const underWay = readonly(busy)

/** Tells that the last payment still waits; the message goes as soon as the outcome comes. */
export async function sayWaiting() {
  if (!waitingDialog()) await openMessage(waiting)
}

/**
 * Makes the action of a button that pays or ends a payment. While an earlier payment is under way, on any screen, a tap
 * only tells that it still waits for its answer.
 */
export const payOnce = (action: () => unknown) => once(async () => (busy.value ? sayWaiting() : action()))

/** Resolves once another screen or a further dialog is on show. */
export function nextOnShow() {
  const [screen, dialogs] = [current.opened, [...openDialogs]]
  const isNew = () => current.opened !== screen || openDialogs.some((dialog) => !dialogs.includes(dialog))
  return new Promise<void>((resolve) => watch(isNew, () => resolve(), { once: true, flush: 'sync' }))
}

/** Resolves once something is pressed, by finger or by key. */
const nextPress = () =>
  new Promise<void>((resolve) =>
    globalThis.document?.addEventListener('click', () => resolve(), { capture: true, once: true }),
  )

/** Resolves once the dialog that is on top now has closed or, without one, the screen has, as by the back button. */
function nextGone() {
  const [screen, top] = [current.opened, openDialogs.at(-1)]
  const isGone = () => (top ? !openDialogs.includes(top) : current.opened !== screen)
  return new Promise<void>((resolve) => watch(isGone, () => resolve(), { once: true, flush: 'sync' }))
}

const refused = ({ type, message }: { type?: string; message?: string } = {}): Outcome<never> => ({
  is: 'refused',
  type,
  message: message ?? '',
})

/**
 * Sends what moves money, one at a time in the whole app, and has `show` tell what became of it, wherever the user is
 * by then; `stayed` tells whether that is still the screen that sent it, also once a message has been read. The next
 * one can be sent once the outcome is on show and the dialog that asked for this one has gone. If the app is closed
 * before, its next start tells of what was `sent`.
 */
export async function settle<Reply>(
  send: () => Promise<Reply>,
  show: (outcome: Outcome<Reply>, stayed: () => boolean) => unknown,
  { isDone, perhaps = perhapsPaid, ...kept }: SettleOptions<Reply>,
) {
  if (busy.value) return sayWaiting()
  busy.value = true
  const confirmation = openDialogs.at(-1)
  const screen = current.opened
  const unsure = (words?: string): Outcome<never> => ({
    is: words ? 'uncertain' : 'unanswered',
    message: uncertain(words, perhaps),
  })
  const forget = keepSent({ ...kept, noAnswer: uncertain(undefined, perhaps) })
  try {
    const outcome = await send()
      .then((reply): Outcome<Reply> => {
        const done = isDone(reply)
        if (done) return { is: 'done', reply }
        const said = reply as { type?: string; message?: string } | undefined
        return done === undefined ? unsure(said?.message) : refused(said)
      })
      .catch((error: unknown) => (isRefusal(error) ? refused(error.data) : unsure(serverWords(error))))
    raise('settled')
    // closed before `show`, because the phone's own dialogs would lie over it and leave it open
    waitingDialog()?.close()
    // waits only until the outcome is on show: a dialog that goes with its screen is never answered
    const seen = nextOnShow().then(rest)
    await Promise.race([show(outcome, () => current.opened === screen), seen])
    // not at once: a reload of the page breaks off the call, and the closing page cannot tell the user of that, and what
    // is told while the app lies in the background is not seen before it comes back
    void lifecycle.inSight().then(async () => {
      const gone = nextGone()
      // the server may have booked it only after it had answered, or after the connection had ended
      if (outcome.is === 'unanswered' || outcome.is === 'uncertain') void gone.then(() => raise('settled'))
      await pause(REST)
      // WebKit shows the closing page until the next one has loaded, so "No Answer" is read only once it is pressed away
      if (outcome.is === 'unanswered') await Promise.race([nextPress(), gone])
      forget()
    })
  } finally {
    confirmation?.close()
    waitingDialog()?.close()
    busy.value = false
  }
}
