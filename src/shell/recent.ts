/** How long an answer about a place, a country or the start screen is good enough, in milliseconds */
const GOOD_FOR = 10 * 60_000

/**
 * Remembers the latest answer, or the request under way, and returns it when the same is asked again. A failure is not
 * remembered. Places within some 100 m count as the same.
 */
export function recent<T>(ask: (...place: number[]) => Promise<T>) {
  let last: { about: string; since: number; answer: Promise<T> } | undefined
  return (...place: number[]) => {
    const about = place.map((degrees) => degrees.toFixed(3)).join()
    if (last?.about === about && Date.now() - last.since < GOOD_FOR) return last.answer
    const asked = { about, since: Date.now(), answer: ask(...place) }
    last = asked
    asked.answer.catch(() => last === asked && (last = undefined))
    return asked.answer
  }
}
