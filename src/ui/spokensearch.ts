import { reactive, ref } from 'vue'
import { speech } from '../platform/speech'
import { alert } from '../shell/dialogs'
import { latest, untilClosed, whileOpen } from '../shell/screen'

interface SpokenSearch {
  prompt: string
  /** Gets what was understood */
  heard: (term: string) => unknown
  /** Nothing was understood, or the user gave up */
  failed: () => unknown
  /** Tells the user that nothing was understood, before `failed` is called */
  tells?: boolean
}

/** The microphone beside a search field; it is offered where the device can listen. */
export function spokenSearch({ prompt, heard, failed, tells }: SpokenSearch) {
  const here = whileOpen()
  const newest = latest()
  const signal = untilClosed()
  /** Undefined until the device has said whether it can listen */
  const offered = ref<boolean>()
  void here(speech.askPermission().then(speech.isAvailable)).then(
    (available) => (offered.value = available),
    () => (offered.value = false),
  )
  return reactive({
    offered,
    async startSpeech() {
      const texts = await newest(speech.listen('en-US', prompt, signal)).catch(() => [])
      if (!texts) return
      const term = texts[0]?.trim()
      if (term) return heard(term)
      if (tells) await newest(alert('Please enter a valid keyword', { title: 'No Search Results', button: 'OK' }))
      return failed()
    },
  })
}
