import { onIos, onPhone } from './native'
import { askInTurn, tellRefused } from './permission'

interface BrowserRecognition {
  lang: string
  start(): void
  onresult: (event: { results: ArrayLike<ArrayLike<{ transcript: string }>> }) => void
  onerror: (event: { error: string }) => void
  onend: () => void
}

/** Asks for typed text where the browser cannot listen. */
async function typed(prompt: string) {
  return [globalThis.prompt?.(prompt) ?? '']
}

function heardByBrowser(language: string, prompt: string): Promise<string[]> {
  const Recognition = (globalThis as { webkitSpeechRecognition?: new () => BrowserRecognition }).webkitSpeechRecognition
  if (!Recognition) return typed(prompt)
  return new Promise((resolve) => {
    const recognition = new Recognition()
    let done = false
    const end = (texts: string[] | Promise<string[]>) => {
      if (done) return
      done = true
      resolve(texts)
    }
    recognition.lang = language
    recognition.onresult = ({ results }) => end(Array.from(results[0] ?? [], ({ transcript }) => transcript))
    recognition.onerror = () => end(typed(prompt))
    recognition.onend = () => end([])
    recognition.start()
  })
}

/** Milliseconds within which the first word must come, and of silence after which listening ends */
const FIRST_WORD = 8000
const PAUSE = 1500

/** iOS listens until it is told to stop, and does not show that it listens. */
async function heardByIos(language: string, prompt: string): Promise<string[]> {
  const [{ SpeechRecognition }, { closeToast, showToast }] = await Promise.all([
    import('@capacitor-community/speech-recognition'),
    import('vant/es/toast'),
    import('vant/es/toast/style/index'),
  ])
  let heard: string[] = []
  let silence: ReturnType<typeof setTimeout> | undefined
  const stopAfter = (milliseconds: number) => {
    clearTimeout(silence)
    silence = setTimeout(() => void SpeechRecognition.stop(), milliseconds)
  }
  try {
    const stopped = new Promise<void>((resolve) => {
      void SpeechRecognition.addListener('listeningState', ({ status }) => status === 'stopped' && resolve())
    })
    await SpeechRecognition.addListener('partialResults', ({ matches }) => {
      heard = matches
      stopAfter(PAUSE)
    })
    await SpeechRecognition.start({ language, partialResults: true })
    showToast({ message: prompt, duration: 0 })
    stopAfter(FIRST_WORD)
    await stopped
    return heard
  } finally {
    clearTimeout(silence)
    closeToast()
    await SpeechRecognition.removeAllListeners()
  }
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
   * Listens once. Resolves with what was understood, the best match first. If the microphone is not permitted, the user
   * is told so and the result is undefined.
   */
  async listen(language: string, prompt: string): Promise<string[] | undefined> {
    if (!onPhone) return heardByBrowser(language, prompt)
    const { SpeechRecognition } = await import('@capacitor-community/speech-recognition')
    const { speechRecognition } = await askInTurn(SpeechRecognition)
    if (speechRecognition !== 'granted') return void (await tellRefused('microphone'))
    if (onIos) return heardByIos(language, prompt)
    const { matches } = await SpeechRecognition.start({ language, prompt, popup: true })
    return matches ?? []
  },
}
