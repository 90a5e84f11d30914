/*
 * Builds the quiz games of the demo town afresh on each call, with ends counted from the `now`
 * that the caller passes. The games are written as short tuples, which a local helper turns into
 * questions with ids, sorted options and a prize. A prize leads to a page in the app, to an
 * outside address or nowhere, and one without a `companyId` is awarded as a platform coupon.
 */
import { toPlatformCoupons, toRelief } from './links.ts'
import { options, type Prize, type TownQuestion } from './questions.ts'

export interface TownCampaign {
  id: string
  name: string
  /** Epoch seconds */
  end: number
  price: number
  questions: (TownQuestion & { right: string })[]
}

/**
 * In seconds, because `end` is in epoch seconds: 0.5 days adds 43,200, and -3 days puts the end
 * 259,200 before `now`.
 */
const DAY = 86_400

type Asked = [text: string, right: string, wrong: string[], prize: Prize]

/**
 * The id is pasted between single quotes into the text of the link, so it must not hold a quote
 * itself.
 */
const page = (id: string) => ({ linkType: 'internal', link: `customerdetails({'ID':'${id}'})` })

/** The games that people can play. One has ended, and its questions with it; one has none left for anybody. */
export function campaigns(now: number): TownCampaign[] {
  // Ids come from the place in the list, so the second question of `t1` is `t1q2`; reordering
  // questions would give their ids to others, and answers are kept by id. Sorting hides which
  // option is right: "Its smell" lands last, after "Its colour". `scratch` stands before the
  // spread so that a prize can override it.
  const campaign = (id: string, name: string, price: number, days: number, asked: Asked[]): TownCampaign => ({
    id,
    name,
    price,
    end: now + days * DAY,
    questions: asked.map(([text, right, wrong, prize], place) => ({
      id: `${id}q${place + 1}`,
      text,
      right,
      options: options([...wrong, right].sort()),
      prize: { scratch: true, ...prize },
    })),
  })
  const grill = { companyId: 'k2' }
  return [
    campaign('t1', 'Taste of the islands', 4.25, 9, [
      [
        'What gives goat pepper its name?',
        'Its smell',
        ['Its colour', 'A farmer, a friend of goats'],
        { ...grill, title: 'Grilled snapper', ...page('k2') },
      ],
      [
        'What is switcha made of?',
        'Limes',
        ['Tamarind', 'Coconuts'],
        { ...grill, title: 'Cold switcha', linkType: 'external', link: 'https://example.com' },
      ],
      [
        'Which bread is baked without yeast?',
        'Johnnycake',
        ['Coconut bread', 'Raisin bread'],
        { ...grill, title: 'Peas and rice', linkType: 'none', link: '' },
      ],
    ]),
    campaign('t2', 'Harbour lights', 90, 0.5, [
      [
        'Which colour has the light on Hog Island?',
        'White',
        ['Red', 'Green'],
        { companyId: 'k1', title: 'Two for one', linkType: 'external', link: 'where you are' },
      ],
      ['How many bridges lead to Paradise Island?', 'Two', ['One', 'Three'], { title: 'New in town', ...page('k23') }],
    ]),
    campaign('t5', 'Giving and sharing', 1, 20, [
      [
        'Which bird is on our coat of arms?',
        'A flamingo',
        ['A parrot', 'A heron'],
        {
          title: 'Give a little',
          linkType: 'internal',
          link: toRelief,
        },
      ],
      [
        'What grows on a dilly tree?',
        'Sapodillas',
        ['Dill', 'Limes'],
        { title: 'Weekend deals', linkType: 'internal', link: toPlatformCoupons },
      ],
    ]),
    campaign('t3', 'Old Nassau', 1, -3, [
      [
        'Which fort is the oldest?',
        'Fort Montagu',
        ['Fort Charlotte', 'Fort Fincastle'],
        { title: 'Weekend deals', linkType: 'none', link: '' },
      ],
    ]),
    campaign('t4', 'Summer quiz', 1, -20, []),
  ]
}
