import { link, toPlatformCoupons, toRelief } from './links.ts'
import { options, type Prize, type TownQuestion } from './questions.ts'
import type { Company } from './companies.ts'

export interface TownSurvey {
  id: string
  name: string
  /** The company that asks; without one it is the platform */
  companyId?: string
  /** Epoch seconds */
  start: number
  end: number
  /** What an answer costs people; devices pay nothing */
  price: number
  needsRegistration: boolean
  questions: TownQuestion[]
  /** Ids of the users and devices for whom it is over */
  answeredBy: string[]
}

type Asked = [text: string, options: TownQuestion['options'], prize?: Prize]

const DAY = 86_400

const short: Asked[] = [
  ['How do you get around?', options(['On foot', 'By jitney', 'By car, taxi or boat'])],
  ['Would you tell a friend?', options(['Yes', 'No'])],
]

/** A survey about a visit. People who do not eat there skip the question about the food. */
const visit = (id: string): Asked[] => [
  ['How often do you come?', options(['Every week', 'Now and then'])],
  ['How do you hear of us?', options(['From friends', 'On the road'])],
  [
    'Do you eat here?',
    options(['Yes', 'No, never'], { 'No, never': `${id}surveyq6` }),
    { companyId: id, title: 'Free fritters', linkType: 'none', link: '', scratch: true },
  ],
  ['How do you like the food?', options(['Very much', 'Not yet'])],
  ['Is there enough of it?', options(['Yes', 'No'])],
  ['Would you tell a friend?', options(['Yes', 'No'], { No: 'End' })],
]

/** Coupons and advertisements, as cards and plain, with every type of link. */
const around: Asked[] = [
  [
    'How do you get around?',
    options(['On foot', 'By jitney', 'I stay at home'], { 'I stay at home': 'End' }),
    { companyId: 'k1', title: 'Two for one', linkType: 'external', link: 'https://example.com', scratch: true },
  ],
  [
    'Where do you go most?',
    options(['Downtown', 'Cable Beach']),
    { companyId: 'k1', title: 'Conch season', linkType: 'internal', link: "customerdetails({'ID':'k1'})", type: 'GC' },
  ],
  [
    'Would you tell a friend?',
    options(['Yes', 'No']),
    {
      title: 'Give a little',
      linkType: 'internal',
      link: toRelief,
    },
  ],
]

/** Coupons that lead out, to a payment, and to a list */
const reef: Asked[] = [
  [
    'Do you dive?',
    options(['Yes', 'No']),
    { companyId: 'k35', title: 'Find your way', linkType: 'external', link: 'where you are' },
  ],
  [
    'Have you seen our turtles?',
    options(['Yes', 'Not yet']),
    {
      companyId: 'k35',
      title: 'Give a little',
      linkType: 'internal',
      link: link('Donate-', { c: 'k35', ch: 'k35donations', n: 'Donations' }),
    },
  ],
  [
    'Would you tell a friend?',
    options(['Yes', 'No']),
    { companyId: 'k35', title: 'Weekend deals', linkType: 'internal', link: toPlatformCoupons },
  ],
]

/** The surveys of the platform and of the companies that hold some, from the time at which the town is made. */
export function surveys(companies: Company[], now: number): TownSurvey[] {
  const survey = (
    id: string,
    name: string,
    { asked = short, ...more }: Partial<TownSurvey> & { asked?: Asked[] } = {},
  ): TownSurvey => ({
    id,
    name,
    start: now - DAY,
    end: now + 30 * DAY,
    price: 0,
    needsRegistration: false,
    questions: asked.map(([text, choices, prize], place) => ({
      id: `${id}q${place + 1}`,
      text,
      options: choices,
      prize,
    })),
    answeredBy: [],
    ...more,
  })
  return [
    survey('15', 'Getting around Nassau', { asked: around, price: 0.5 }),
    survey('5', 'How you pay', { needsRegistration: true }),
    survey('21', 'Regatta plans', { start: now + 7 * DAY }),
    survey('22', 'Carnival memories', { start: now - 60 * DAY, end: now - 7 * DAY }),
    ...companies
      .filter(({ offers }) => offers.includes('survey'))
      .map(({ id, name }) =>
        survey(`${id}survey`, `Your visit to ${name}`, {
          companyId: id,
          needsRegistration: true,
          ...(id === 'k1' && { asked: visit(id), price: 0.75 }),
          ...(id === 'k35' && { asked: reef }),
        }),
      ),
    survey('k1menu', 'Dishes for the summer', { companyId: 'k1', start: now + 7 * DAY, needsRegistration: true }),
  ]
}
