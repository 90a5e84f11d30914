import { afterEach, expect, test, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { tapWhatWasMeant } from '../src/frame/sametap'
import { nativeDialogs } from '../src/platform/dialogs'
import { alert, openDialogs, openMessage } from '../src/shell/dialogs'
import { openMenu } from '../src/shell/menus'

/** What the taps hit: nothing that lies over the screen, or this */
let over: { isConnected: boolean } | null = null
/** The class of what they hit */
let hit = ''
const page = Object.assign(new EventTarget(), {
  closest: (selector: string) => (selector === '[role=dialog]' ? over : selector === hit),
})
const scope = effectScope()
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})
const wait = (milliseconds: number) => vi.advanceTimersByTime(milliseconds)

/** Taps the page and tells whether that counts. */
function tap(clientX = 0, detail = 1) {
  const timeStamp = { value: performance.now() }
  const event = (type: string, more: object) =>
    Object.assign(Object.defineProperty(new Event(type, { cancelable: true }), 'timeStamp', timeStamp), more)
  if (detail) page.dispatchEvent(event('pointerdown', { clientX, clientY: 0 }))
  return page.dispatchEvent(event('click', { detail }))
}

test('taps that closed a dialog or a menu press nothing beneath it, and the next one counts at once', async () => {
  // the clock is the test's, so that a slow machine makes no resting finger of a quick one
  vi.useFakeTimers({ toFake: ['performance'] })
  vi.stubGlobal('addEventListener', page.addEventListener.bind(page))
  scope.run(tapWhatWasMeant)
  const closeByTap = () => {
    void openMessage({ html: 'Really?' })
    const counts = tap()
    wait(5)
    openDialogs[0]!.close()
    return counts
  }
  wait(500)
  expect([closeByTap(), tap(), tap()]).toEqual([true, false, false])
  wait(450)
  expect(tap()).toBe(true)

  closeByTap()
  expect([tap(0, 0), tap(100)]).toEqual([true, true])

  // a menu that a tap beside it closes
  openMenu.value = ref(true)
  wait(450)
  expect(tap()).toBe(true)
  wait(5)
  openMenu.value = undefined
  expect(tap()).toBe(false)

  // an alert, which a browser draws in the page
  let read = () => {}
  nativeDialogs.alert = () => new Promise((resolve) => (read = resolve))
  const told = alert('Sorry')
  wait(450)
  expect(tap()).toBe(true)
  wait(5)
  read()
  await told
  expect(tap()).toBe(false)

  // the scanner, which is none of these dialogs
  wait(450)
  over = { isConnected: true }
  expect(tap()).toBe(true)
  over.isConnected = false
  expect(tap()).toBe(false)
  over = null
  expect(tap(100)).toBe(true)

  // closed by the back button
  void openMessage({ html: 'Really?' })
  wait(450)
  openDialogs[0]!.close()
  wait(5)
  expect(tap()).toBe(true)

  // the result of a payment, over a button that pays: slow taps in a row do not pay again, and after a rest one does
  const tapAfter = (milliseconds: number, target: string) => {
    wait(milliseconds)
    hit = target
    return tap()
  }
  const taps = [450, 1000, 1000, 1250].map((rest, place) => tapAfter(rest, place ? '.van-button.pays' : '.outcome'))
  expect(taps).toEqual([true, false, false, true])
})
