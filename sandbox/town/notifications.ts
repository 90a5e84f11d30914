/*
 * Builds the list of notifications that a user of the demo town starts with. Two notes from the
 * platform come first, then three from each of up to six companies that offer notifications. The
 * notes begin as text and link alone; sender, ids and times are added once the lists are joined.
 */
import type { NotificationItem } from '../../src/services/couponservice.ts'
import type { Company } from './companies.ts'
import { link, toTill } from './links.ts'

type Note = Pick<NotificationItem, 'message' | 'notificationLinkType' | 'notificationLink'>

/** Messages of companies that do not write about their coupons */
const ownWords: Record<string, [message: string, link: string]> = {
  'Switcha & Co': ['Lunch is ready. Pay at the till.', toTill('k4')],
  'Royal Palm Bank': ['Pay with your phone, wherever you are.', 'scanandpay'],
}

function ofCompany({ id, name }: Company): Note[] {
  // A name that is not a key of the table gets the coupon text, with a link that carries the
  // company's id and name.
  const [message, notificationLink] = ownWords[name] ?? [
    'Have a look at our coupons.',
    link('custcoupons-', { ID: id, custName: name }),
  ]
  return [
    {
      message: 'This week: <b>two for one</b> on Friday.',
      notificationLinkType: 'external',
      notificationLink: 'https://example.com',
    },
    { message, notificationLinkType: 'internal', notificationLink },
    { message: 'We are closed on Discovery Day.', notificationLinkType: 'none', notificationLink: '' },
  ]
}
const ofPlatform: Note[] = [
  { message: 'Welcome to Kelvora!', notificationLinkType: 'none', notificationLink: '' },
  { message: 'Is your profile up to date?', notificationLinkType: 'internal', notificationLink: 'profile' },
]

/** What everybody has received when they look for the first time, the latest first. */
export function notifications(companies: Company[], now: number): NotificationItem[] {
  // Filtering before the cut keeps companies without notifications from using up the six places.
  const senders = companies.filter(({ offers }) => offers.includes('notifications')).slice(0, 6)
  const notes = [
    ...ofPlatform.map((note) => ({ ...note, type: 'PN' as const, commCustId: 'all', commCustName: 'Kelvora' })),
    ...senders.flatMap((company) =>
      ofCompany(company).map((note) => ({
        ...note,
        type: 'SN' as const,
        commCustId: company.id,
        commCustName: company.name,
      })),
    ),
  ]
  // The position sets both id and age: place 3 becomes n4, created at now - 21600. A note inserted
  // further up shifts the ids and times of those below it.
  return notes.map((note, place) => ({
    ...note,
    id: `n${place + 1}`,
    deviceNotificationId: `r${place + 1}`,
    createdDateTime: now - place * 7200,
  }))
}
