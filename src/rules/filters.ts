/** Seconds as "01:02:03"; a hundred hours take three digits. */
export function hhmmss(seconds: number | string) {
  const whole = parseInt(String(seconds), 10)
  return [whole / 3600, (whole / 60) % 60, whole % 60]
    .map((part) => String(Math.floor(part)).padStart(2, '0'))
    .join(':')
}
export const timeFilter = hhmmss
