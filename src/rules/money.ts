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

/** "$1,234.50"; nothing where there is no number, whatever the server has sent in its place. */
export function money(value: number | undefined) {
  if (!Number.isFinite(value)) return ''
  dollars ??= new Intl.NumberFormat('en-US', { style: 'currency', currency: 'USD' })
  return dollars.format(rounded(value!))
}

/** An amount to be paid as it is shown; if one of its figures is missing, a text says so in its place. */
export const amountDue = (value: number | undefined, unit = '') =>
  Number.isFinite(value) ? `${unit} ${money(value)}`.trim() : 'could not be loaded'

/** Reads a figure that a reply must have, and that may come as text. */
export function figure(value: unknown) {
  const number = parseFloat(String(value))
  if (Number.isNaN(number)) throw new Error('a figure is missing')
  return number
}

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
