/** Remembers where the user is, and leads back there: a screen reader goes on at the focus. */
export function keepFocus() {
  const place = document.activeElement
  return () => place instanceof HTMLElement && place.focus({ preventScroll: true })
}
