import type { EndUser } from '../../src/services/records'

/** A registered user with what the server knows beyond the record that it hands out. */
export interface Person {
  user: EndUser & { id: string; mobileNum: string }
  /** The wallet's PIN; none yet for a new wallet */
  pin?: string
  questions: { question: string; answer: string }[]
  /** The questions that were answered on the way to a new PIN */
  answered?: string[]
  /** Credits */
  balance: number
  /** May pay only merchants that accept restricted credits */
  restricted?: boolean
  /** Ids of companies */
  favourites: string[]
}

const questions = [
  { question: 'What was the name of your first school?', answer: 'Sandilands' },
  { question: 'In which town were you born?', answer: 'Nassau' },
]

export const person = (id: string, endUserName: string, number: string, more: Partial<Person> = {}): Person => ({
  pin: '1234',
  questions,
  balance: 250,
  favourites: [],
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
  person('u1', 'Alma Rolle', '5550101', { favourites: ['k1', 'k13', 'k24'] }),
  person('u2', 'Basil Knowles', '5550102', { balance: 12.5 }),
  person('u3', 'Celia Ferguson', '5550103', { pin: undefined }),
  person('u4', 'Dario Moss', '5550104', { restricted: true }),
  person('u5', 'Esther Pinder', '5550105'),
]
