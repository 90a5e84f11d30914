/** Remembers what has the focus. The returned function gives it back, so that a screen reader goes on from there. */
export function keepFocus() {
  const place = document.activeElement
  return () => {
    if (!(place instanceof HTMLElement)) return
    // has the page laid out: until then WebKit focuses nothing that was `inert` a moment ago
    place.getBoundingClientRect()
    place.focus({ preventScroll: true })
  }
}
