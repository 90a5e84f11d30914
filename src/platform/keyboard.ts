/** Puts the keyboard away: the field that it types into loses the focus. */
export const closeKeyboard = () => globalThis.document?.querySelector<HTMLElement>('input:focus')?.blur()

/** Makes the keys that press a button press rows, ticks and switches too, which are no real buttons. */
export function pressByKey() {
  document.addEventListener('keydown', (event) => {
    const row = event.target as HTMLElement
    if (!['Enter', ' '].includes(event.key) || !row.matches('div[role][tabindex="0"]:not([role=dialog])')) return
    event.preventDefault()
    row.click()
  })
  // Enter closes the keyboard, which would cover what comes next. Where Enter does not send the form, it does only that
  document.addEventListener('keypress', ({ key }) => key === 'Enter' && closeKeyboard())
}
