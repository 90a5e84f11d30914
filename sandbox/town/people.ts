import type { EndUser } from '../../src/services/records'

/** What somebody may do at a company that its customers may not. */
export type Right = 'administrator' | 'manager' | 'clerk' | 'premium' | 'ticketReader' | 'voter'

/** A registered user with what the server knows beyond the record that it hands out. */
export interface Person {
  /** What the town has this person for; the control page says it */
  about: string
  user: EndUser & { id: string; mobileNum: string }
  /** The wallet's PIN; none yet for a new wallet */
  pin?: string
  questions: { question: string; answer: string }[]
  /** The questions that were answered on the way to a new PIN */
  answered?: string[]
  /** Credits */
  balance: number
  /** What the switch that closes the wallet has sent last */
  walletPinStatus?: boolean
  /** Promotional codes */
  usedCodes?: string[]
  /** Sand Dollar moved so far, with its fees */
  sandDollarMoved?: { credit: number; debit: number }
  /** Cash taken along from merchants so far, with its charges */
  cashBackTaken?: number
  /** May pay only merchants that accept restricted credits */
  restricted?: boolean
  /** Ids of companies */
  favourites: string[]
  /** By company, as are the chat messages that are still unread */
  rights: Record<string, Right[]>
  unread: Record<string, number>
  /** Companies that no longer chat with this person */
  blockedBy: string[]
}

const questions = [
  { question: 'What was the name of your first school?', answer: 'Sandilands' },
  { question: 'In which town were you born?', answer: 'Nassau' },
]

type More = Partial<Omit<Person, 'user'>> & { user?: Partial<Omit<EndUser, 'id' | 'mobileNum'>> }

export const person = (id: string, endUserName: string, number: string, more: More = {}): Person => ({
  about: 'a customer',
  pin: '1234',
  questions,
  balance: 250,
  favourites: [],
  rights: {},
  unread: {},
  blockedBy: [],
  ...more,
  user: {
    id,
    endUserName,
    mobileNum: `1242${number}`,
    phnNumWithOutCode: number,
    countryCode: 'BS',
    endUserEmailAddr: `${endUserName.split(' ')[0]!.toLowerCase()}@example.com`,
    gender: 'Female',
    selectedMonth: 'May',
    year: 1988,
    radius: '100.00 Miles',
    position: [0, 0],
    platform: 'browser',
    mostPopularCategoriesFlag: true,
    platformNotificationsFlag: true,
    endUser_channel_view_type: 'default',
    endUserCampaignOptFlag: true,
    endUserSurveyOptFlag: true,
    endUserSoundnotifyOptFlag: true,
    myHomeScreenFlag: false,
    walletPwdReq: !('pin' in more) || !!more.pin ? false : true,
    kycStatus: 'approved',
    supplementalStatus: 'approved',
    endUserstatus: 'active',
    ...more.user,
  },
})

/** The people of the demo town. Their numbers and PINs stand on the control page. */
export const people = (): Person[] => [
  person('u1', 'Alma Rolle', '5550101', {
    about: 'a customer who has paid in every way, and asks voters at two companies',
    favourites: ['k1', 'k13', 'k24'],
    rights: { k39: ['voter'], k41: ['voter'] },
    unread: { k1: 2 },
  }),
  person('u2', 'Basil Knowles', '5550102', {
    about: 'few credits, and a company that no longer chats',
    balance: 12.5,
    blockedBy: ['k20'],
  }),
  person('u3', 'Celia Ferguson', '5550103', { about: 'a wallet without a PIN', pin: undefined }),
  person('u4', 'Dario Moss', '5550104', {
    about: 'restricted credits, and a clerk of Conch Corner',
    restricted: true,
    rights: { k1: ['clerk'] },
  }),
  person('u5', 'Esther Pinder', '5550105', {
    about: 'an administrator, with every kind of point of sale and a ticket reader',
    rights: {
      k1: ['administrator', 'manager'],
      k3: ['premium'],
      k30: ['premium', 'ticketReader'],
      k43: ['administrator', 'ticketReader'],
    },
  }),
  person('u6', 'Franklin Bethel', '5550106', {
    about: 'documents that are still to be reviewed, and much cash taken along',
    cashBackTaken: 80,
    user: { kycStatus: 'pending' },
  }),
  person('u33', 'Gloria Sands', '5550133'),
  person('u41', 'Nadia Cartwright', '5550141', { about: 'asks voters', rights: { k41: ['voter'] } }),
  person('u42', 'Odette Strachan', '5550142', { about: 'asks voters', rights: { k41: ['voter'] } }),
  person('u8', 'Hilda Sawyer', '5550108', {
    about: 'many orders in shops',
    favourites: ['k1', 'k13', 'k24'],
  }),
  person('u21', 'Humphrey Storr', '5550121'),
  person('u22', 'Iris Kemp', '5550122'),
  person('u23', 'Janelle Cox', '5550123', { about: 'a manager of Conch Corner', rights: { k1: ['manager'] } }),
  person('u24', 'Kirk Miller', '5550124', {
    about: 'the phone of a premium point of sale',
    rights: { k3: ['premium'] },
  }),
  person('u26', 'Rhoda Thompson', '5550126'),
  person('u30', 'Nestor Saunders', '5550130', { about: 'a suspended account', user: { endUserstatus: 'inActive' } }),
  person('u31', 'Ophelia Stubbs', '5550131'),
  person('u32', 'Perry Dean', '5550132', { about: 'few credits', balance: 12.5 }),
  person('u40', 'Quincy Albury', '5550140', { about: 'cards that are saved, one of them expired' }),
]
