/** Puts the keyboard away: the field that it types into loses the focus. */
export const closeKeyboard = () => globalThis.document?.querySelector<HTMLElement>('input:focus')?.blur()
