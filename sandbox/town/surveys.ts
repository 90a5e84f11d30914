import type { Company } from './companies'

export interface TownSurvey {
  id: string
  name: string
  /** The company that asks; without one it is the platform */
  companyId?: string
  /** Epoch seconds */
  start: number
  end: number
  needsRegistration: boolean
  questions: { text: string; options: { option: string; value: string }[] }[]
  /** Ids of the users and devices that have answered it */
  answeredBy: string[]
}

const DAY = 86_400

/** The surveys of the platform and of the companies that hold some, from the time at which the town is made. */
export function surveys(companies: Company[], now: number): TownSurvey[] {
  const next = (...options: string[]) => options.map((option) => ({ option, value: 'Next' }))
  const survey = (id: string, name: string, more: Partial<TownSurvey> = {}): TownSurvey => ({
    id,
    name,
    start: now - DAY,
    end: now + 30 * DAY,
    needsRegistration: false,
    questions: [
      { text: 'How do you get around?', options: next('On foot', 'By jitney', 'By car, taxi or boat') },
      { text: 'Would you tell a friend?', options: next('Yes', 'No') },
    ],
    answeredBy: [],
    ...more,
  })
  return [
    survey('15', 'Getting around Nassau'),
    survey('5', 'How you pay', { needsRegistration: true }),
    survey('21', 'Regatta plans', { start: now + 7 * DAY }),
    survey('22', 'Carnival memories', { start: now - 60 * DAY, end: now - 7 * DAY }),
    ...companies
      .filter(({ offers }) => offers.includes('survey'))
      .map(({ id, name }) =>
        survey(`${id}survey`, `Your visit to ${name}`, { companyId: id, needsRegistration: true }),
      ),
    survey('k1menu', 'Dishes for the summer', { companyId: 'k1', start: now + 7 * DAY, needsRegistration: true }),
  ]
}
