import { expect, test, vi } from 'vitest'
import { speech } from '../src/platform/speech'

vi.mock(import('../src/platform/native'), () => ({ onPhone: true, onIos: true }))

type Listener = (event: object) => void
const plugin = vi.hoisted(() => {
  const listeners: Record<string, Listener> = {}
  return {
    listeners,
    addListener: async (name: string, listener: Listener) => void (listeners[name] = listener),
    removeAllListeners: async () => {},
    start: async () => {},
    stop: async () => listeners.listeningState!({ status: 'stopped' }),
  }
})
vi.mock('@capacitor-community/speech-recognition', () => ({ SpeechRecognition: plugin }))

test.each([
  ['a pause ends what is said', ['conch', 'conch salad'], ['conch salad']],
  ['silence ends the listening', [], []],
])('an iPhone, which never stops listening by itself: %s', async (_, words, understood) => {
  vi.useFakeTimers()
  const heard = speech.listen('en-US', 'Say a name')
  await vi.dynamicImportSettled()
  for (const word of words) {
    await vi.advanceTimersByTimeAsync(1000)
    plugin.listeners.partialResults!({ matches: [word] })
  }
  await vi.advanceTimersByTimeAsync(8000)
  expect(await heard).toEqual(understood)
  vi.useRealTimers()
})
