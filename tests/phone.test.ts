import { afterEach, expect, test, vi } from 'vitest'
import { playerFor } from '../src/areas/channels/media/videos'
import { directions } from '../src/platform/directions'
import { position } from '../src/platform/position'
import { push } from '../src/platform/push'
import { speech } from '../src/platform/speech'
import { currentWeather } from '../src/services/outside'
import { answerDialogs } from './town'

vi.mock(import('../src/platform/native'), () => ({ onPhone: true, onIos: true }))
afterEach(() => vi.useRealTimers())

/** The phone's questions about permissions. While one is open, Android refuses every other. */
const questions = vi.hoisted(() => {
  const asked: string[] = []
  let open = false
  const ask = async (name: string) => {
    if (open) return 'denied'
    open = true
    asked.push(name)
    await new Promise((resolve) => setTimeout(resolve, 5))
    open = false
    return 'granted'
  }
  return { asked, ask }
})

type Answer = (place?: object, error?: object) => void
/**
 * The position plug-in as it behaves on iOS: a call that takes too long fails for all callers, and ends every watch.
 */
const receiver = vi.hoisted(() => {
  const watches = new Map<string, Answer>()
  let once: Answer[] = []
  let given = 'prompt'
  let count = 0
  const tell = (...answer: Parameters<Answer>) => {
    const waiting = [...once, ...watches.values()]
    once = []
    for (const call of waiting) call(...answer)
  }
  return {
    locate: () => tell({ coords: { latitude: 25, longitude: -77, accuracy: 5 } }),
    timeOut() {
      const ended = [...watches.keys()]
      tell(undefined, { code: 'OS-PLUG-GLOC-0010', message: 'no position in time' })
      for (const id of ended) watches.delete(id)
    },
    checkPermissions: async () => ({ location: given, coarseLocation: given }),
    async requestPermissions() {
      given = await questions.ask('position')
      return { location: given, coarseLocation: given }
    },
    getCurrentPosition: () =>
      new Promise((resolve, reject) => once.push((place, error) => (place ? resolve(place) : reject(error)))),
    async watchPosition(_: object, answer: Answer) {
      watches.set(String(++count), answer)
      return String(count)
    },
    clearWatch: async ({ id }: { id: string }) => void watches.delete(id),
  }
})
vi.mock('@capacitor/geolocation', () => ({ Geolocation: receiver }))
vi.mock('@capacitor/push-notifications', () => ({
  PushNotifications: {
    // the phone answers after the call, in the order in which it was asked
    addListener: async (name: string, listener: (event: object) => void) => {
      if (name === 'pushNotificationActionPerformed')
        setTimeout(() => listener({ notification: { data: { type: 'CS', message: 'Play' } } }))
    },
    checkPermissions: () => new Promise((resolve) => setTimeout(resolve)),
    requestPermissions: async () => ({ receive: await questions.ask('push messages') }),
    register: async () => {},
  },
}))

test('at a first start the phone asks one thing after the other, and about the position first', async () => {
  const started = push.register({ registered() {}, failed() {} })
  const located = position.current()
  await vi.waitFor(() => expect(questions.asked).toHaveLength(1), { interval: 1 })
  await Promise.all([started, speech.askPermission()])
  expect(questions.asked).toEqual(['position', 'speech', 'push messages'])
  receiver.locate()
  expect(await located).toMatchObject({ latitude: 25 })
})

test('the message that was tapped to start the app is there before the first screen opens', async () => {
  const received = vi.fn()
  await push.listen(received)
  expect(received).toHaveBeenCalledWith({ message: 'Play', additionalData: expect.objectContaining({ type: 'CS' }) })
})

test('whoever follows the position of an iPhone goes on after one that took too long', async () => {
  const found = vi.fn()
  const missed = vi.fn()
  const stop = position.watch({ timeout: 15_000 }, found, missed)
  const settle = () => new Promise((resolve) => setTimeout(resolve))
  await settle()
  receiver.timeOut()
  await settle()
  expect(missed).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ code: 3 }))
  receiver.locate()
  expect(found).toHaveBeenCalledOnce()
  stop()
  await settle()
  receiver.locate()
  expect(found).toHaveBeenCalledOnce()
})

test('an outside service without an address is not looked for on the phone itself', async () => {
  const asked = vi.fn()
  vi.stubGlobal('fetch', asked)
  vi.stubGlobal('open', asked)
  const told = answerDialogs()
  await expect(currentWeather(25, -77)).rejects.toMatchObject({ status: 0 })
  directions.navigate([25, -77], [0, 0])
  expect([told, playerFor('https://vimeo.com/76979871')]).toEqual([['Maps are not available.'], undefined])
  expect(asked).not.toHaveBeenCalled()
})

type Listener = (event: object) => void
const plugin = vi.hoisted(() => {
  const listeners: Record<string, Listener> = {}
  return {
    listeners,
    addListener: async (name: string, listener: Listener) => void (listeners[name] = listener),
    removeAllListeners: async () => {},
    requestPermissions: async () => ({ speechRecognition: await questions.ask('speech') }),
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
  // the permission comes first
  await vi.dynamicImportSettled()
  await vi.advanceTimersByTimeAsync(5)
  await vi.dynamicImportSettled()
  for (const word of words) {
    await vi.advanceTimersByTimeAsync(1000)
    plugin.listeners.partialResults!({ matches: [word] })
  }
  await vi.advanceTimersByTimeAsync(8000)
  expect(await heard).toEqual(understood)
})

test('a microphone that was refused says why nothing happens', async () => {
  const told = answerDialogs()
  vi.spyOn(plugin, 'requestPermissions').mockResolvedValueOnce({ speechRecognition: 'denied' })
  expect(await speech.listen('en-US', 'Say a name')).toBeUndefined()
  expect(told).toEqual([expect.stringContaining('may not use the microphone')])
})
