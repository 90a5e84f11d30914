export const monthNames = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'June', 'July', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec']
/** Month names for the dates of payments at tills, where July is "Jul". */
export const shortMonths = monthNames.with(6, 'Jul')
export const dayNames = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday']
/** English month names as forms and user records write them. */
export const Month = [
  'January',
  'February',
  'March',
  'April',
  'May',
  'June',
  'July',
  'August',
  'September',
  'October',
  'November',
  'December',
]

const two = (value: number) => String(value).padStart(2, '0')

/** Wraps a function that writes a date, so that an unknown time gives an empty text. */
export const whenKnown =
  <More extends unknown[]>(write: (date: Date, ...more: More) => string) =>
  (date: Date, ...more: More) =>
    Number.isNaN(date.getTime()) ? '' : write(date, ...more)

/** "3:07 PM"; midnight and noon are 12. */
export const clockTime = whenKnown(
  (date) => `${date.getHours() % 12 || 12}:${two(date.getMinutes())} ${date.getHours() < 12 ? 'AM' : 'PM'}`,
)

const dated = (date: Date, gap: string, comma: string, months = monthNames) =>
  date.getDate() + gap + months[date.getMonth()] + comma + date.getFullYear()

/** "5 Mar, 2019 | 2:07 PM"; lists and receipts differ in the blanks around the comma, and in how they write July. */
export const timeText = whenKnown(
  (date, comma: string = ', ', months: string[] = monthNames) =>
    `${dated(date, ' ', comma, months)} | ${clockTime(date)}`,
)

/** "5-June-2026", and "5-June-2026 | 2:07 PM": the ends of a period. */
export const dayText = (date: Date) => dated(date, '-', '-')
export const momentText = (date: Date) => `${dayText(date)} | ${clockTime(date)}`

/** "March 7, 2016" */
export const longDay = whenKnown((date) => `${Month[date.getMonth()]} ${date.getDate()}, ${date.getFullYear()}`)

/** "05-3-2026": the day in two digits, the month without a leading zero. */
export const dayKey = (date: Date) => `${two(date.getDate())}-${date.getMonth() + 1}-${date.getFullYear()}`

/** The end of a period that goes up to now. It lies a day ahead, so that a phone whose clock is slow misses nothing. */
export const afterNow = () => new Date(Date.now() + 86_400_000)

const dayOfYear = (date: Date) => date.getMonth() * 100 + date.getDate()

/** Completed years since a day; below zero for days to come. */
export const yearsSince = (day: Date, today = new Date()) =>
  today.getFullYear() - day.getFullYear() - (dayOfYear(today) < dayOfYear(day) ? 1 : 0)

/** Completed years since the first day of a birth month; 0 when year or month is unknown. */
export function ageInYears(year: number | string | undefined, month: string | undefined, today = new Date()) {
  const birthMonth = Month.indexOf(month ?? '')
  return Number(year) && birthMonth >= 0 ? yearsSince(new Date(Number(year), birthMonth), today) : 0
}

/** "20260305": the day in eight digits, with a sign between its parts if one is given. */
export const dayDigits = (date: Date, sign = '') =>
  [date.getFullYear(), two(date.getMonth() + 1), two(date.getDate())].join(sign)

/** "140709": the time in six digits, like the day. */
export const timeDigits = (date: Date, sign = '') =>
  [date.getHours(), date.getMinutes(), date.getSeconds()].map(two).join(sign)

/** "2026-3-5 2:07:9": as outside billers read it, with twelve hours and neither AM nor PM. */
export const billerTime = (date: Date) =>
  `${date.getFullYear()}-${date.getMonth() + 1}-${date.getDate()} ` +
  `${date.getHours() % 12 || 12}:${two(date.getMinutes())}:${date.getSeconds()}`

const shopMonths = ['Jan', 'Feb', 'March', 'April', 'May', 'June', 'July', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec']

/** "5-March-2026 24:07:9": local time as the shop server reads it, where the first hour of a day is its 24th. */
export const shopTime = (date = new Date()) =>
  `${date.getDate()}-${shopMonths[date.getMonth()]}-${date.getFullYear()} ` +
  `${date.getHours() || 24}:${two(date.getMinutes())}:${date.getSeconds()}`

const ofSeconds = (write: (date: Date) => string) => (seconds: number | undefined) =>
  whenKnown(write)(new Date(Number(seconds) * 1000))

const dayReceived = (date: Date) => `${Month[date.getMonth()]!.slice(0, 3)} ${date.getDate()}, ${date.getFullYear()}`
/** "Mar 5, 2019": the day on which something reached the user, from epoch seconds. */
export const receivedDay = ofSeconds(dayReceived)
/** "Mar 5, 2019 2:07:09 PM": the same with its time. */
export const receivedTime = ofSeconds(
  (date) => `${dayReceived(date)} ${clockTime(date).replace(' ', `:${two(date.getSeconds())} `)}`,
)
