import type { LinkKind } from '../../src/links/parse'

/** A link as the server writes it into its records. Only the order of the values counts; none may hold "-", "," or ":". */
export const link = (kind: LinkKind, values: Record<string, string>) =>
  `${kind}({${Object.entries(values)
    .map(([key, value]) => `'${key}':'${value}'`)
    .join()}})`

// where links of many places lead
export const toTill = (c: string) => link('scanandpaypage-', { n: 'Scan and Pay', c })
export const toRelief = link('Donate-', { c: 'k34', ch: 'k34donations', n: 'Donations' })
export const toPowerBill = link('BillPayment-', { c: 'k13', ch: 'k13bills', n: 'Pay a bill', t: '' })
export const toPlatformCoupons = link('custcoupons-', { c: 'all' })
export const toPicture = link('imagefull-', {
  c: 'k1',
  p: 'k1image2',
  t: 'default',
  i: '1',
  l: 'Pictures',
  ch: 'k1images',
})
