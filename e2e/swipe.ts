import type { Locator } from '@playwright/test'

/** Draws a finger over an element, from its one end almost to the other; one that `glides` on lets a wheel roll. */
export async function swipe(over: Locator, to: 'left' | 'up' | 'down', glides = false) {
  const { x, y, width, height } = (await over.boundingBox())!
  const devtools = await over.page().context().newCDPSession(over.page())
  const at = (part: number) =>
    to === 'left'
      ? { x: x + width * part, y: y + height / 2 }
      : { x: x + width / 2, y: y + height * (to === 'up' ? part : 1 - part) }
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', part?: number) =>
    devtools.send('Input.dispatchTouchEvent', { type, touchPoints: part === undefined ? [] : [at(part)] })
  await touch('touchStart', 0.9)
  for (let part = 0.8; part > 0.1; part -= 0.1) await touch('touchMove', part)
  // a finger that rests before it lifts leaves the page still: one that glides on takes the next tap for its stop
  if (!glides) await over.page().waitForTimeout(150)
  await touch('touchMove', 0.09)
  await touch('touchEnd')
}
