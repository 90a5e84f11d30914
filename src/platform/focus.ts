/** Remembers what has the focus. The returned function gives it back, so that a screen reader goes on from there. */
export function keepFocus() {
  const place = document.activeElement
  return () => place instanceof HTMLElement && place.focus({ preventScroll: true })
}
