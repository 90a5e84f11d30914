import { REST } from '../shell/resting'

/** Taps no further apart than so many points, with less than `REST` between them, are one series. */
const NEAR = 40

/**
 * Ignores taps on buttons that appeared during a series of taps. Somebody who taps "Proceed" ten times must not press
 * "Place your order", which the next screen shows at the same place. The CSS animation "rest", which every button starts
 * with, tells when a button has appeared.
 */
export function tapWhatWasMeant() {
  const appeared = new WeakMap<EventTarget, number>()
  let first = 0
  let last = { timeStamp: 0, clientX: 0, clientY: 0 }

  addEventListener('animationstart', ({ animationName, target, timeStamp }) => {
    if (animationName === 'rest') appeared.set(target!, timeStamp)
  })
  addEventListener(
    'pointerdown',
    (tap) => {
      const away = Math.hypot(tap.clientX - last.clientX, tap.clientY - last.clientY)
      if (tap.timeStamp - last.timeStamp > REST || away > NEAR) first = tap.timeStamp
      last = tap
    },
    true,
  )
  addEventListener(
    'click',
    (click) => {
      // the keyboard, and the app itself, press without a tap
      if (!click.detail || !click.composedPath().some((target) => appeared.get(target)! > first)) return
      click.preventDefault()
      click.stopPropagation()
    },
    true,
  )
}
