/** A label of at most so many characters; `wordwise` ends it with a word. What was cut off leaves a tail. */
export function cut(value: string | undefined, wordwise: boolean, max: number | string, tail = '') {
  const length = parseInt(String(max), 10)
  if (!value || !length || value.length <= length) return value ?? ''
  const kept = value.slice(0, length)
  const blank = wordwise ? kept.lastIndexOf(' ') : -1
  return (blank < 0 ? kept : kept.slice(0, blank).replace(/[.,]$/, '')) + (tail || ' …')
}

/** Seconds as "01:02:03"; a hundred hours take three digits. */
export function hhmmss(seconds: number | string) {
  const whole = parseInt(String(seconds), 10)
  return [whole / 3600, (whole / 60) % 60, whole % 60]
    .map((part) => String(Math.floor(part)).padStart(2, '0'))
    .join(':')
}
export const timeFilter = hhmmss
