import { afterEach, expect, test, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { tapWhatWasMeant } from '../src/frame/sametap'
import { openDialogs, openMessage } from '../src/shell/dialogs'
import { openMenu } from '../src/shell/menus'
import { pause } from '../src/shell/screen'

const page = new EventTarget()
const scope = effectScope()
afterEach(() => {
  scope.stop()
  vi.unstubAllGlobals()
})

/** Taps the page and tells whether that counts. */
function tap(clientX = 0, detail = 1) {
  const event = (type: string, more: object) => Object.assign(new Event(type, { cancelable: true }), more)
  if (detail) page.dispatchEvent(event('pointerdown', { clientX, clientY: 0 }))
  return page.dispatchEvent(event('click', { detail }))
}

test('taps that closed a dialog or a menu press nothing beneath it, and the next one counts at once', async () => {
  vi.stubGlobal('addEventListener', page.addEventListener.bind(page))
  scope.run(tapWhatWasMeant)
  const closeByTap = async () => {
    void openMessage({ html: 'Really?' })
    const counts = tap()
    await pause(5)
    openDialogs[0]!.close()
    return counts
  }
  await pause(5)
  expect([await closeByTap(), tap(), tap()]).toEqual([true, false, false])
  await pause(450)
  expect(tap()).toBe(true)

  await closeByTap()
  expect([tap(0, 0), tap(100)]).toEqual([true, true])

  // a menu that a tap beside it closes
  openMenu.value = ref(true)
  await pause(450)
  expect(tap()).toBe(true)
  await pause(5)
  openMenu.value = undefined
  expect(tap()).toBe(false)

  // closed by the back button
  void openMessage({ html: 'Really?' })
  await pause(450)
  openDialogs[0]!.close()
  await pause(5)
  expect(tap()).toBe(true)
})
