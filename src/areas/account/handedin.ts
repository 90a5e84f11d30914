import type { Id } from '../../rules/ids'
import { walletservice } from '../../services/walletservice'

/** Which documents the server has of a user. */
export async function handedIn(id: Id) {
  const [identity, supplement] = await Promise.all([walletservice.KYCRecords(id), walletservice.SupRecords(id)])
  return { hasRecord: identity.data?.length > 0, hasSupplement: supplement.data?.length > 0 }
}

/**
 * The state of documents in words. They may be approved without a record of them, so "Not handed in" is said only while
 * the review is pending. Nothing is said while it is not known whether there is a record.
 */
export function documentsWord(review: string, hasRecord: boolean | undefined) {
  if (hasRecord || review !== 'Pending') return review
  return hasRecord === false ? 'Not handed in' : ''
}
