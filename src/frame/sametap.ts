import { REST } from '../shell/resting'

/** Whoever taps again before the finger has rested, and no further off than so many points, goes on tapping. */
const NEAR = 40

/**
 * Whoever goes on tapping one place means what stood there at first. What appears there meanwhile, with the next screen
 * or once this one has loaded, is pressed only after the finger has rested. The animation "rest" tells what has appeared.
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
