import { RequestFailed } from '../services/http'

/** The app's log: only what is wrong reaches the console. Never log addresses, bodies, tokens or PINs. */
export const log = {
  warn: (...words: unknown[]) => console.warn(...words),
  error: (...words: unknown[]) => console.error(...words),
  /** For what may be a fault in the code, which its stack tells; of a failed request nothing that the server said */
  failure: (words: string, reason: unknown) =>
    console.error(words, reason instanceof RequestFailed ? reason.message : reason),
}

/** Silences plain console output; warnings and errors are still written. */
export function silenceConsole() {
  console.log = console.info = console.debug = console.time = console.timeEnd = () => {}
}
