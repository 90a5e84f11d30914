/*
 * Makes one passport record for each person whose status is approved, with the number taken from
 * the phone number and an image drawn from the name. Dates are in seconds and set to noon UTC, so
 * nearly all time zones show the same day.
 */
import type { KycRecord } from '../../src/services/walletservice.ts'
import type { Person } from './people.ts'
import { banner } from './pictures.ts'

/** The identity documents of one person. */
export type Documents = KycRecord & { endUserId: string }

/**
 * One object shared by several fields of all records, so it must not be changed in place.
 */
export const none = { filePath: '' }
export const noSupplement = {
  supdocumentType: '',
  supDocname: '',
  supdocumentIdNumber: '',
  textdocumenttype: 'null',
  supcumentIssueDate: 0,
  supdocumentExpirationDate: 0,
  supcountry: '',
}

/** The documents of all approved people: a passport each. */
export const documentsOf = (people: Person[]): Documents[] =>
  people
    .filter(({ user }) => user.kycStatus === 'approved')
    .map(({ user }) => ({
      id: `i-${user.id}`,
      endUserId: user.id,
      name: user.endUserName!,
      documentType: 'Passport',
      documentIdNumber: `BS${user.phnNumWithOutCode}`,
      documentIssueDate: Date.UTC(2021, 2, 7, 12) / 1000,
      documentExpirationDate: Date.UTC(2031, 2, 6, 12) / 1000,
      country: 'Bahamas',
      kycImage: { filePath: banner(`Passport ${user.endUserName}`) },
      kycSelfieImage: none,
      supplementalDocumentImg: none,
      ...noSupplement,
    }))
