import type { ScanPayCode } from '../../services/customer/payments'

/** Reads a deciphered code; only one that names a merchant can be paid. */
export function paymentCode(data: string) {
  const code = JSON.parse(data) as Partial<ScanPayCode> | null
  if (!code?.merchentCode || code.commCustId == null) throw new Error('not a payment code')
  return code as ScanPayCode
}

/** Whether a typed code is that of a merchant with a premium point of sale. */
export const isPremiumCode = (code: string) => code.startsWith('PSP')
