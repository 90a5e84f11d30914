/**
 * Rounds half up to hundredths, as a person would from the number's decimal text: 10.275 gives 10.28, although the
 * stored number lies just below it.
 */
export function rounded(value: number): number {
  const [whole = '', fraction = ''] = String(Math.abs(value)).split('.')
  // a number that is written with an exponent is almost 0, or larger than any amount
  if (!/^\d*$/.test(whole + fraction)) return Math.abs(value) < 1 ? 0 : value
  const hundredths = Number(whole + fraction.slice(0, 2).padEnd(2, '0')) + (Number(fraction[2] ?? 0) >= 5 ? 1 : 0)
  return (Math.sign(value) * hundredths) / 100
}

// made only at its first use, because making it takes a slow phone a tenth of a second
let dollars: Intl.NumberFormat | undefined

/** A figure of a reply: servers send some of them as texts, and leave others out. */
export type Figure = number | string | undefined | null

const isMissing = (value: Figure) => value == null || String(value).trim() === ''

/** Reads a price, a total or a balance. One that is missing is unknown, not 0: then it is no number. */
export const readAmount = (value: Figure) => (isMissing(value) ? NaN : Number(String(value)))

/** Reads a fee, a tax or a minimum. Servers leave it out where there is none. */
export const readCharge = (value: Figure) => (isMissing(value) ? 0 : readAmount(value))

/** Reads an amount that a screen cannot do without. */
export function figure(value: Figure) {
  const number = readAmount(value)
  if (Number.isNaN(number)) throw new Error('a figure is missing')
  return number
}

/** "$1,234.50"; nothing where there is no number, whatever the server has sent in its place. */
export function money(value: Figure) {
  const amount = readAmount(value)
  if (!Number.isFinite(amount)) return ''
  dollars ??= new Intl.NumberFormat('en-US', { style: 'currency', currency: 'USD' })
  return dollars.format(rounded(amount))
}

/** An amount to be paid as it is shown; if one of its figures is missing, a text says so in its place. */
export const amountDue = (value: Figure, unit = '') =>
  money(value) ? `${unit} ${money(value)}`.trim() : 'could not be loaded'

/** What a field for amounts holds: its value, or why what was typed does not count. */
export interface TypedAmount {
  value?: number
  problem?: 'digits' | 'length' | 'least' | 'most'
}

/** What an amount must keep to: its bounds, and how many signs it may take to type. */
export interface AmountLimits {
  least?: number
  most?: number
  longest?: number
}

/** Reads a typed amount: up to nine digits and two decimals. Some keypads have a comma in place of the point. */
export function typedAmount(
  text: string,
  { least = 0, most = Infinity, longest = Infinity }: AmountLimits = {},
): TypedAmount {
  if (!text) return {}
  if (text.length > longest || /^\d{10}/.test(text)) return { problem: 'length' }
  if (!/^(\d+([.,]\d{0,2})?|[.,]\d{1,2})$/.test(text)) return { problem: 'digits' }
  const value = Number(text.replace(',', '.'))
  if (value < least) return { problem: 'least' }
  return value > most ? { problem: 'most' } : { value }
}
