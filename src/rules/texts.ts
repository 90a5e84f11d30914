/**
 * Fills the placeholders of a server text, each at its first occurrence. Longer names go first, since "$AMT" also
 * begins "$AMTLMT"; values are inserted as they are, "$" included.
 */
export function fillText(text: string, values: Record<string, string>) {
  return Object.entries(values)
    .sort(([a], [b]) => b.length - a.length)
    .reduce((filled, [name, value]) => filled.replace(name, () => value), text)
}
