/** The app's log: only what is wrong reaches the console. Never log addresses, bodies, tokens or PINs. */
export const log = {
  warn: (...words: unknown[]) => console.warn(...words),
  error: (...words: unknown[]) => console.error(...words),
}

/** Silences plain console output; warnings and errors are still written. */
export function silenceConsole() {
  console.log = console.info = console.debug = console.time = console.timeEnd = () => {}
}
