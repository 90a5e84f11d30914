/** A plain text, such as a name, made safe to stand inside markup. */
export const plain = (text: unknown) => String(text ?? '').replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`)
