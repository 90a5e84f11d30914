import { onIos, onPhone } from './native'
import { askInTurn, tellRefused } from './permission'

interface BrowserRecognition {
  lang: string
  start(): void
  stop(): void
  onresult: (event: { results: ArrayLike<ArrayLike<{ transcript: string }>> }) => void
  onerror: (event: { error: string }) => void
  onend: () => void
}

/** Ends the listening that is under way; what was said until then counts. */
let end = () => {}
let heard: Promise<string[] | undefined> | undefined

/** Asks for typed text where the browser cannot listen. */
async function typed(prompt: string) {
  return [globalThis.prompt?.(prompt) ?? '']
}

function heardByBrowser(language: string, prompt: string, signal: AbortSignal): Promise<string[]> {
  const Recognition = (globalThis as { webkitSpeechRecognition?: new () => BrowserRecognition }).webkitSpeechRecognition
  if (!Recognition) return typed(prompt)
  return new Promise((resolve) => {
    const recognition = new Recognition()
    let done = false
    const answer = (texts: string[] | Promise<string[]>) => {
      if (done) return
      done = true
      resolve(texts)
    }
    recognition.lang = language
    recognition.onresult = ({ results }) => answer(Array.from(results[0] ?? [], ({ transcript }) => transcript))
    recognition.onerror = () => answer(signal.aborted ? [] : typed(prompt))
    recognition.onend = () => answer([])
    recognition.start()
    end = () => recognition.stop()
  })
}

/** Milliseconds within which the first word must come, and of silence after which listening ends */
const FIRST_WORD = 8000
const PAUSE = 1500
/** Milliseconds within which the last words are understood once listening has ended */
const LAST_WORDS = 1000

/** iOS listens until it is told to stop, and does not show that it listens. */
async function heardByIos(language: string, prompt: string, signal: AbortSignal): Promise<string[]> {
  const [{ SpeechRecognition }, { closeToast, showToast }] = await Promise.all([
    import('@capacitor-community/speech-recognition'),
    import('vant/es/toast'),
    import('vant/es/toast/style/index'),
  ])
  let words: string[] = []
  let silence: ReturnType<typeof setTimeout> | undefined
  const stop = () => void SpeechRecognition.stop()
  const stopAfter = (milliseconds: number) => {
    clearTimeout(silence)
    silence = setTimeout(stop, milliseconds)
  }
  try {
    const understood = new Promise<void>((resolve) => {
      let stopped = false
      // it is told twice: when listening has ended, and when all is understood
      void SpeechRecognition.addListener('listeningState', ({ status }) => {
        if (status !== 'stopped') return
        if (stopped || signal.aborted) resolve()
        stopped = true
        setTimeout(resolve, LAST_WORDS)
      })
    })
    await SpeechRecognition.addListener('partialResults', ({ matches }) => {
      words = matches
      stopAfter(PAUSE)
    })
    await SpeechRecognition.start({ language, partialResults: true })
    end = stop
    if (signal.aborted) stop()
    else showToast({ message: prompt, duration: 0 })
    stopAfter(FIRST_WORD)
    await understood
    return words
  } finally {
    clearTimeout(silence)
    closeToast()
    await SpeechRecognition.removeAllListeners()
  }
}

async function hear(language: string, prompt: string, signal: AbortSignal) {
  if (!onPhone) return heardByBrowser(language, prompt, signal)
  const { SpeechRecognition } = await import('@capacitor-community/speech-recognition')
  const { speechRecognition } = await askInTurn(SpeechRecognition)
  if (speechRecognition !== 'granted') return void (await tellRefused('microphone'))
  if (signal.aborted) return undefined
  if (onIos) return heardByIos(language, prompt, signal)
  const { matches } = await SpeechRecognition.start({ language, prompt, popup: true })
  return matches ?? []
}

export const speech = {
  async askPermission() {
    if (!onPhone) return
    const { SpeechRecognition } = await import('@capacitor-community/speech-recognition')
    await askInTurn(SpeechRecognition)
  },
  /** Whether the device can listen. A browser that cannot asks for typed text. */
  async isAvailable() {
    if (!onPhone) return true
    const { SpeechRecognition } = await import('@capacitor-community/speech-recognition')
    return (await SpeechRecognition.available()).available
  },
  /**
   * Listens once, until `signal` ends it. Resolves with what was understood, the best match first. If the microphone is
   * not permitted, the user is told so and the result is undefined. A further call ends the listening, and gets the same
   * answer.
   */
  listen(language: string, prompt: string, signal: AbortSignal): Promise<string[] | undefined> {
    if (heard) end()
    else {
      signal.onabort = () => end()
      heard = hear(language, prompt, signal).finally(() => {
        heard = undefined
        end = () => {}
      })
    }
    return heard
  },
}
