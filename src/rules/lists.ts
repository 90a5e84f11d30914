/** The first item of each value of a field, in their order. */
export function unique<T>(items: T[], field: keyof T) {
  const seen = new Set<unknown>()
  return items.filter((item) => !seen.has(item[field]) && seen.add(item[field]))
}

/** Orders what the server has numbered: numbers as numbers, and texts as texts, so that "10" comes before "9". */
export const byPosition = <T extends { position: string | number }>(a: T, b: T) =>
  a.position > b.position ? 1 : a.position < b.position ? -1 : 0
