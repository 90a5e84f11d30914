/** One text for a list of texts. A "," or "\" inside one of them is escaped, so that it comes back whole. */
export const joinOptions = (texts: string[]) => texts.map((text) => text.replace(/[\\,]/g, '\\$&')).join(',')

/** The texts of a stored list. An empty list comes back as one empty text. */
export function MakeOptions(stored: string): string[] {
  const texts: string[] = []
  let text = ''
  for (const [piece] of stored.matchAll(/\\[\\,]|[^]/g))
    if (piece === ',') {
      texts.push(text)
      text = ''
    } else text += piece.at(-1)
  return [...texts, text]
}
