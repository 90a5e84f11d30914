/** A plain text, such as a name, made safe to stand inside markup. */
export const plain = (text: unknown) => String(text ?? '').replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`)

/** The text of markup, read where nothing in it loads or runs. */
export const textOf = (html: string) => new DOMParser().parseFromString(html, 'text/html').body.textContent ?? ''
