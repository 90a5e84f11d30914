/** Puts the keyboard away: the field that it types into loses the focus. */
export function closeKeyboard() {
  const field = document.activeElement
  if (field instanceof HTMLInputElement) field.blur()
}
