/** The kinds of links that carry values, and how many of them each reads. */
const reads = {
  'imagefull-': 6,
  'imagechannel-': 4,
  'textpublicchannel-': 4,
  'sevicechannel-': 3,
  'commcustevents-': 4,
  'AppPagechannels-': 1,
  'TabItems-': 1,
  'commcustlist-': 1,
  'mcommercedashboard-': 1,
  'products-': 3,
  'productdetails-': 2,
  'scanandpaypos-': 2,
  'scanandpaypage-': 2,
  'prescanandpaypage-': 2,
  'Donate-': 3,
  'BillPayment-': 4,
  'custgraphiccoupons-': 1,
  'custcoupons-': 1,
  'custnotifications-': 2,
  'IndividualAllsurvey-': 2,
} as const

export type LinkKind = keyof typeof reads

/** A kind with its values, or the name of a state, which may get an `ID`. */
export type ParsedLink = { kind: LinkKind; values: string[] } | { state: string; ID?: string }

const isKind = (head: string): head is LinkKind => Object.hasOwn(reads, head)
const unquoted = (text: string) => text.replace("'", '').replace("'", '')

/**
 * Reads a link of server data: a name, or a name with values, as in `Donate-({'id':'k7','channel':'3','name':'Relief'})`.
 * Values are known by their place, and a dash, comma or colon ends them. A link that lacks a value is undefined.
 */
export function parseLink(link: string): ParsedLink | undefined {
  const [head = '', inside] = link.split('(')
  if (isKind(head)) {
    const object = ['(', ')', '{', '}'].reduce((text, sign) => text.replace(sign, ''), link.split('-')[1] ?? '')
    const values = object.split(',').map((pair) => pair.split(':')[1])
    const read = values.slice(0, reads[head]).filter((value) => value !== undefined)
    return read.length === reads[head] ? { kind: head, values: read.map(unquoted) } : undefined
  }
  if (inside === undefined) return { state: head }
  const value = inside.split(')')[0]!.split(':')[1]?.split('}')[0]
  return value === undefined ? undefined : { state: head, ID: unquoted(value).replaceAll('"', '') }
}
