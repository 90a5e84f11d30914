/**
 * Fills the placeholders of a server text, each at its first occurrence. Longer names go first, since "$AMT" also
 * begins "$AMTLMT"; values are inserted as they are, "$" included.
 */
export function fillText(text: string | undefined, values: Record<string, string | undefined>) {
  return Object.entries(values)
    .sort(([a], [b]) => b.length - a.length)
    .reduce((filled, [name, value]) => filled.replace(name, () => value ?? ''), text ?? '')
}

/** "1 item", "2 items" */
export const itemsText = (count: number) => `${count} ${count === 1 ? 'item' : 'items'}`

/** The first characters of a text, with a tail if it is longer. */
export const shorten = (text: string, length: number) => (text.length > length ? `${text.slice(0, length)}...` : text)

/** A search needs four characters, blanks at its ends not counted; an empty field asks for everything. */
export const tooShort = (text: string) => /^.{1,3}$/.test(text.trim())

export const isEmail = (text = '') => /^[^\s@]+@[^\s@]+\.[^\s@.]{2,}$/.test(text.trim())

/** Corrects the name of a company that speech recognition writes as the word that it sounds like. */
export const respell = (text: string) => (/^[Aa]live$/.test(text) ? 'Aliv' : text)
