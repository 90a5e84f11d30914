import { afterEach, describe, expect, test, vi } from 'vitest'
import { playerFor } from '../src/areas/channels/media/videos'
import { camera } from '../src/platform/camera'
import { directions } from '../src/platform/directions'
import { askInTurn } from '../src/platform/permission'
import { position } from '../src/platform/position'
import { push } from '../src/platform/push'
import { speech } from '../src/platform/speech'
import { currentWeather } from '../src/services/outside'
import { spokenSearch } from '../src/ui/spokensearch'
import { answerDialogs, openScreen } from './town'

/**
 * Hoisted because the mock factories run before ordinary constants of the file exist. The mock
 * hands out this very object, so a test switches the platform by assigning to it, and `afterEach`
 * switches it back.
 */
const phone = vi.hoisted(() => ({ onPhone: true, onIos: true }))
vi.mock(import('../src/platform/native'), () => phone)
afterEach(() => {
  Object.assign(phone, { onPhone: true, onIos: true })
  vi.useRealTimers()
})

/** The phone's questions about permissions. While one is open, Android refuses every other. */
const questions = vi.hoisted(() => {
  const asked: string[] = []
  let open = false
  const ask = async (name: string) => {
    // A question that comes too early is refused and not noted in `asked`, so code that fails to
    // wait shows up as a missing entry.
    if (open) return 'denied'
    open = true
    asked.push(name)
    await new Promise((resolve) => setTimeout(resolve, 5))
    open = false
    return 'granted'
  }
  return { asked, ask }
})

const settle = () => new Promise((resolve) => setTimeout(resolve))

type Answer = (place?: object, error?: object) => void
/**
 * The position plug-in. On iOS a position that takes too long fails for all callers, and ends every watch. On Android it
 * ends the watch for the app alone, until that is cleared; and while location is off, each call for a position opens the
 * system's own question.
 */
const receiver = vi.hoisted(() => {
  const watches = new Map<string, Answer>()
  let once: Answer[] = []
  let count = 0
  const tell = (...answer: Parameters<Answer>) => {
    // The list of callers is copied and `once` emptied before anybody is told, so a caller that
    // asks again from its callback waits for the next answer.
    const waiting = [...once, ...watches.values()]
    once = []
    for (const call of waiting) call(...answer)
  }
  const device = {
    on: true,
    given: 'prompt',
    watches,
    locate: () => tell({ coords: { latitude: 25, longitude: -77, accuracy: 5 } }),
    timeOut() {
      // The ids are taken before the callers are told. On Android a watch begun from within a
      // callback therefore keeps working, while the ended ones stay in the map with a callback
      // that does nothing.
      const ended = [...watches.keys()]
      tell(undefined, { code: 'OS-PLUG-GLOC-0010', message: 'no position in time' })
      for (const id of ended) watches.set(id, () => {})
      if (phone.onIos) watches.clear()
    },
    async checkPermissions() {
      // With location off even the check of permissions throws, so the caller can learn that state
      // without asking for a position.
      if (!device.on) throw { code: 'OS-PLUG-GLOC-0007' }
      return { location: device.given, coarseLocation: device.given }
    },
    async requestPermissions() {
      device.given = await questions.ask('position')
      return device.checkPermissions()
    },
    async getCurrentPosition() {
      if (!device.on) await questions.ask('to switch location on')
      // The promise stays open until `locate` or `timeOut` is called by the test, as no position
      // comes by itself.
      return new Promise((resolve, reject) => once.push((place, error) => (place ? resolve(place) : reject(error))))
    },
    async watchPosition(_: object, answer: Answer) {
      if (!device.on) await questions.ask('to switch location on')
      watches.set(String(++count), answer)
      return String(count)
    },
    async clearWatch({ id }: { id: string }) {
      // A watch that a time-out has removed on iOS can't be cleared a second time, so stopping it
      // must cope with this error.
      if (!watches.delete(id)) throw { code: 'OS-PLUG-GLOC-0012' }
    },
  }
  return device
})
vi.mock('@capacitor/geolocation', () => ({ Geolocation: receiver }))
vi.mock('@capacitor/push-notifications', () => ({
  PushNotifications: {
    // the phone answers after the call, in the order in which it was asked
    addListener: async (name: string, listener: (event: object) => void) => {
      // The event comes through a timer, after `addListener` itself has resolved. Awaiting the
      // registration alone would be too early for the message.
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
  const spoken = speech.askPermission()
  const located = position.current()
  await vi.waitFor(() => expect(questions.asked).toHaveLength(1), { interval: 1 })
  await Promise.all([started, spoken])
  // The calls were made as push, speech, position, but the questions come in another order. Had
  // two overlapped, the second would have been refused and be missing here. Speech and push finish
  // before `locate`, so the queue waits for the answer about the position and not for the position
  // itself.
  expect(questions.asked).toEqual(['position', 'speech', 'push messages'])
  receiver.locate()
  expect(await located).toMatchObject({ latitude: 25 })
})

test('a position that is permitted waits for no question', async () => {
  receiver.given = 'granted'
  let answer = () => {}
  void askInTurn({ requestPermissions: () => new Promise<void>((resolve) => (answer = resolve)) })
  const located = position.current()
  // `locate` reaches only callers that are already waiting, so the request needs this moment to
  // get to the plug-in.
  await settle()
  receiver.locate()
  expect(await located).toMatchObject({ latitude: 25 })
  // Closes the question left open above, so that it doesn't hold up the questions of later tests.
  answer()
})

test('while location is off, no call for a position opens a question', async () => {
  receiver.on = false
  // A copy, because `asked` keeps growing over the whole file and would otherwise be compared with
  // itself.
  const asked = [...questions.asked]
  const missed = vi.fn()
  position.watch({}, vi.fn(), missed)
  await expect(position.current()).rejects.toMatchObject({ code: 'OS-PLUG-GLOC-0007' })
  expect([await position.isOn(), missed.mock.calls, questions.asked]).toEqual([
    false,
    [[{ code: 2, message: expect.any(String) }]],
    asked,
  ])
  receiver.on = true
})

test('the message that was tapped to start the app is there before the first screen opens', async () => {
  const received = vi.fn()
  await push.listen(received)
  expect(received).toHaveBeenCalledWith({ message: 'Play', additionalData: expect.objectContaining({ type: 'CS' }) })
})

test.each(['Android', 'iOS'])(
  'on %s, whoever follows the position goes on after one that took too long',
  async (system) => {
    phone.onIos = system === 'iOS'
    const found = vi.fn()
    const missed = vi.fn()
    const stop = position.watch({ timeout: 15_000 }, found, missed)
    await settle()
    receiver.timeOut()
    await settle()
    // The time-out is passed on as code 3, once, and the watch goes on. On Android that takes
    // clearing the dead watch and beginning another, which the size of 1 below proves; on iOS the
    // map was already empty.
    expect(missed).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ code: 3 }))
    receiver.locate()
    expect(found).toHaveBeenCalledOnce()
    expect(receiver.watches.size).toBe(1)
    stop()
    // Clearing a watch is asynchronous, so the map is looked at a moment after `stop`.
    await settle()
    expect(receiver.watches.size).toBe(0)
  },
)

test('an outside service without an address is not looked for on the phone itself', async () => {
  const asked = vi.fn()
  vi.stubGlobal('fetch', asked)
  vi.stubGlobal('open', asked)
  const told = answerDialogs()
  await expect(currentWeather(25, -77)).rejects.toMatchObject({ status: 0 })
  directions.navigate([25, -77], [0, 0])
  expect([told, playerFor('https://vimeo.com/76979871')]).toEqual([['Maps are not available.'], undefined])
  // Both the request and the opening of a window share this mock, so neither the weather nor the
  // directions may have tried an address.
  expect(asked).not.toHaveBeenCalled()
})

type Listener = (event: object) => void
/** The speech plug-in as it behaves on iOS: it never stops by itself, and understands the last words only then. */
const plugin = vi.hoisted(() => {
  const listeners: Record<string, Listener> = {}
  const device = {
    listens: false,
    lastWords: [] as string[],
    say: (word: string) => listeners.partialResults?.({ matches: [word] }),
    addListener: async (name: string, listener: Listener) => void (listeners[name] = listener),
    removeAllListeners: async () => ['partialResults', 'listeningState'].forEach((name) => delete listeners[name]),
    requestPermissions: async () => ({ speechRecognition: await questions.ask('speech') }),
    available: async () => ({ available: true }),
    async start() {
      if (device.listens) throw new Error('Ongoing speech recognition')
      device.listens = true
    },
    async stop() {
      if (!device.listens) return
      device.listens = false
      listeners.listeningState?.({ status: 'stopped' })
      // The last words come 300 ms after the first "stopped", and a second "stopped" follows them.
      // Code that finishes at the first one loses the words, and code that acts on both reports
      // them twice. `splice(0)` empties the list, so words are handed out once.
      setTimeout(() => {
        device.lastWords.splice(0).forEach(device.say)
        listeners.listeningState?.({ status: 'stopped' })
      }, 300)
    },
  }
  return device
})
vi.mock('@capacitor-community/speech-recognition', () => ({ SpeechRecognition: plugin }))

describe('the microphone of an iPhone', () => {
  const heard = vi.fn()
  const failed = vi.fn()
  /** Opens a search, and taps its microphone until that listens. */
  async function listening() {
    vi.useFakeTimers()
    heard.mockClear()
    const { screen, close } = openScreen(() => spokenSearch({ prompt: 'Say a name', heard, failed }))
    const until = async (isReady: () => boolean) => {
      while (!isReady()) {
        // Modules that are imported on demand don't depend on the fake clock, so they are awaited
        // separately before the clock moves by 5 ms.
        await vi.dynamicImportSettled()
        await vi.advanceTimersByTimeAsync(5)
      }
    }
    await until(() => !!screen.offered)
    // Not awaited: the test goes on while the microphone listens. The same function is returned as
    // `tap`, since a second call ends the listening.
    void screen.startSpeech()
    await until(() => plugin.listens)
    return { tap: screen.startSpeech, close }
  }

  test('hears what is said until a pause, and nothing in silence', async () => {
    await listening()
    for (const word of ['conch', 'conch salad']) {
      await vi.advanceTimersByTimeAsync(1000)
      plugin.say(word)
    }
    await vi.advanceTimersByTimeAsync(2000)
    // One second between words doesn't end the search, but two seconds after the last do. Partial
    // results replace each other, so the search gets the later text alone.
    expect(heard.mock.calls).toEqual([['conch salad']])
    await listening()
    await vi.advanceTimersByTimeAsync(9000)
    // `failed` isn't cleared between the two rounds, so its single call without arguments also
    // shows that the first round didn't fail.
    expect([heard.mock.calls, failed.mock.calls]).toEqual([[], [[]]])
  })

  test('ends with a second tap, and the last words count, once', async () => {
    const { tap } = await listening()
    plugin.say('conch')
    plugin.lastWords.push('conch salad')
    void tap()
    await vi.advanceTimersByTimeAsync(1000)
    expect(heard.mock.calls).toEqual([['conch salad']])
  })

  test('ends with its screen', async () => {
    const { close } = await listening()
    plugin.say('conch')
    close()
    await vi.advanceTimersByTimeAsync(1000)
    // Closing the screen must stop the plug-in and drop the word already heard, as nobody is left
    // to search for it.
    expect([plugin.listens, heard.mock.calls]).toEqual([false, []])
  })
})

test('a microphone that was refused says why nothing happens', async () => {
  const told = answerDialogs()
  vi.spyOn(plugin, 'requestPermissions').mockResolvedValueOnce({ speechRecognition: 'denied' })
  expect(await speech.listen('en-US', 'Say a name', new AbortController().signal)).toBeUndefined()
  expect(told).toEqual([expect.stringContaining('may not use the microphone')])
})

test('in a browser, a double tap leaves the first field in the page, since that one gets the picture', () => {
  phone.onPhone = false
  const page = new Set<object>()
  class Field {
    click() {}
    remove() {
      page.delete(this)
    }
  }
  const body = { append: (field: Field) => page.add(field) }
  vi.stubGlobal('document', { createElement: () => new Field(), body })
  const choose = () => void camera.takePicture({ from: 'library', quality: 75 })
  choose()
  choose()
  // Both fields are still in the page after the second tap. Had that tap removed the first, a
  // picture chosen there would have no field to arrive in.
  expect(page.size).toBe(2)
  vi.unstubAllGlobals()
})
