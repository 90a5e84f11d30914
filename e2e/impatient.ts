import type { Page } from '@playwright/test'

/**
 * Taps one place twelve times, 70 ms apart. Each tap says when it was made, so that a slow machine does not make a
 * resting finger of an impatient one.
 */
export async function goOnTapping(page: Page, x: number, y: number) {
  const finger = await page.context().newCDPSession(page)
  const began = Date.now() / 1000
  for (let tap = 0; tap < 12; tap++) {
    const timestamp = began + tap * 0.07
    await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y }], timestamp })
    await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp })
    await page.waitForTimeout(70)
  }
}

/** Whether what a tap is about to open takes a second tap at once, and a little later. */
export const takesTaps = (page: Page, selector: string) =>
  page.evaluate(async (opened) => {
    const target = () => document.querySelector(opened)
    while (!target()) await new Promise(requestAnimationFrame)
    const { x, y, width } = target()!.getBoundingClientRect()
    const taken = () => !!document.elementFromPoint(x + width / 2, y + 5)?.closest(opened)
    const atOnce = taken()
    await new Promise((resolve) => setTimeout(resolve, 600))
    return [atOnce, taken()]
  }, selector)
