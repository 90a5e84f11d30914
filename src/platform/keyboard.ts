/** Puts the keyboard away: the field that it types into loses the focus. */
export const closeKeyboard = () => globalThis.document?.querySelector<HTMLElement>('input:focus')?.blur()

/** Rows, ticks and switches are no real buttons, but the keys that press a button press them too. */
export function pressByKey() {
  document.addEventListener('keydown', (event) => {
    const row = event.target as HTMLElement
    if (!['Enter', ' '].includes(event.key) || !row.matches('div[role][tabindex="0"]:not([role=dialog])')) return
    event.preventDefault()
    row.click()
  })
  // what Enter brings lies beneath the keyboard; fields of forms that a button alone sends are just left
  document.addEventListener('keypress', ({ key }) => key === 'Enter' && closeKeyboard())
}
