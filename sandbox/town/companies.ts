/** What a company offers in the app; each area's routes make their records from it. */
export type Offer =
  | 'text'
  | 'images'
  | 'videos'
  | 'survey'
  | 'events'
  | 'bills'
  | 'billsElsewhere'
  | 'donations'
  | 'scanAndPay'
  | 'premiumScanAndPay'
  | 'topup'
  | 'voters'
  | 'chat'
  | 'shop'
  | 'coupons'
  | 'advertisements'
  | 'notifications'
  | 'tickets'
  | 'restrictedCredits'

/**
 * A company as the rest of the town sees it. `company` fills each field from a row of the table
 * and from the smaller tables beside it, with defaults where those have no entry, so readers need
 * not deal with missing fields.
 */
export interface Company {
  /**
   * The letter k and a number in the table, or `extra` and a number for the added restaurants. Its
   * digits become `line`, so an id needs some; with none, the line would be 0. Channels put their
   * own suffix behind it, as in `k24images`, and links carry the result.
   */
  id: string
  /**
   * More than a label: `branches`, `abroad` and `tags` are keyed by it, as are the menu links of
   * the channels. A rename that misses one of them raises no error but falls back to defaults;
   * Grace Bay Divers under another name would turn into a company in Nassau without tags. The
   * email is made from it as well.
   */
  name: string
  /**
   * The key under which the company stands in the table. It must be one of the ids in
   * `categories`, but as a plain string it isn't checked by the compiler.
   */
  categoryId: string
  /**
   * A two-letter country code, `BS` unless `abroad` names another.
   */
  country: string
  /**
   * Decided by name: Closed Shutters is the only inactive one, so there is a single company to try
   * that case with.
   */
  status: 'Active' | 'Inactive'
  /**
   * Holds at least the main address, and the first is the one that the company's page marks as its
   * base. The text begins with the street and a comma, which the page relies on to name each
   * telephone line. A position is latitude, then longitude.
   */
  addresses: { text: string; position: [number, number] }[]
  /** The first of its telephone lines; each address has the next one */
  line: number
  /**
   * Built from the letters of the name alone, in lower case, so "Switcha & Co" gives `switchaco`.
   * Digits drop out too, which means that all added restaurants share one: "Kitchen 1" and
   * "Kitchen 2" both give `kitchen`. Don't use it as a key.
   */
  email: string
  /**
   * The very array of the table's row, not a copy, so every list that `companies` returns shares
   * it. Adding or removing an offer in place would also change the companies of later calls;
   * replace the array instead.
   */
  offers: Offer[]
  /** Words by which people look for it, besides its name */
  tags: string[]
}

/**
 * `as const` keeps the ids and names as literal types and makes the list read-only. The ids double
 * as the keys of the table below. Their order is this list's, since as text `c10` would sort
 * before `c2`.
 */
export const categories = [
  { id: 'c1', name: 'Restaurants' },
  { id: 'c2', name: 'Banks' },
  { id: 'c3', name: 'Utilities' },
  { id: 'c4', name: 'Health' },
  { id: 'c5', name: 'Hotels' },
  { id: 'c6', name: 'Shops' },
  { id: 'c7', name: 'Charities' },
  { id: 'c8', name: 'Government' },
  { id: 'c9', name: 'Entertainment' },
  { id: 'c10', name: 'Transport' },
  { id: 'c11', name: 'Schools' },
  { id: 'c12', name: 'Trades' },
] as const

/**
 * Offers that go together, spread into the rows of Conch Corner and Poinciana Hotel; a change here
 * changes both.
 */
const media: Offer[] = ['text', 'images', 'videos', 'chat']
/**
 * Shared in the same way by four companies: `k1`, `k15`, `k23` and `k43`. Each spread copies the
 * entries when the table is built, so the rows don't share an array with each other.
 */
const reach: Offer[] = ['coupons', 'advertisements', 'notifications', 'survey']

/** Id, name, street, position and offers, by category. The ids stay: tests, links and other records name them. */
const town: Record<
  string,
  [id: string, name: string, street: string, latitude: number, longitude: number, offers: Offer[]][]
> = {
  c1: [
    ['k1', 'Conch Corner', 'Arawak Cay', 25.0795, -77.3592, [...media, ...reach, 'scanAndPay', 'restrictedCredits']],
    ['k2', 'Goat Pepper Grill', 'West Bay Street', 25.0776, -77.3485, ['scanAndPay', 'coupons', 'images']],
    ['k3', 'Johnnycake House', 'East Street', 25.0731, -77.3382, ['premiumScanAndPay', 'text', 'coupons']],
    ['k4', 'Switcha & Co', 'Bay Street', 25.0785, -77.3401, ['scanAndPay', 'notifications']],
    ['k5', 'Harbour Chowder', 'Potters Cay', 25.0746, -77.3243, ['text', 'images']],
    ['k6', 'Guava Duff Bakery', 'Wulff Road', 25.0605, -77.3342, ['scanAndPay', 'shop', 'coupons']],
    ['k7', 'Sky Juice Bar', 'Cable Beach', 25.0742, -77.4011, []],
  ],
  c2: [
    ['k8', 'Royal Palm Bank', 'Bay Street', 25.0779, -77.3412, ['text', 'notifications', 'bills']],
    ['k9', 'Turquoise Credit Union', 'Village Road', 25.0682, -77.3155, ['bills', 'survey']],
    ['k10', 'Junkanoo Savings', 'Thompson Boulevard', 25.0614, -77.3594, ['text']],
    ['k11', 'Outer Reef Trust', 'Shirley Street', 25.0761, -77.3318, []],
    ['k12', 'Lantern Loans', 'Carmichael Road', 25.0197, -77.4012, ['bills']],
  ],
  c3: [
    ['k13', 'Island Light & Power', 'Blue Hill Road', 25.0577, -77.3517, ['bills', 'notifications', 'text', 'survey']],
    ['k14', 'Clearwater Works', 'Thompson Boulevard', 25.0627, -77.3578, ['billsElsewhere', 'notifications']],
    [
      'k15',
      'Coral Telecom',
      'John F. Kennedy Drive',
      25.0561,
      -77.3866,
      ['topup', 'bills', 'premiumScanAndPay', ...reach],
    ],
    ['k16', 'Sunline Cable', 'Robinson Road', 25.0523, -77.3366, ['bills', 'videos']],
    ['k17', 'Trade Wind Gas', 'Soldier Road', 25.0427, -77.3172, ['scanAndPay']],
  ],
  c4: [
    ['k18', 'Hibiscus Clinic', 'Collins Avenue', 25.0687, -77.3338, ['text', 'bills', 'survey']],
    [
      'k19',
      'Sapodilla Pharmacy',
      'Rosetta Street',
      25.0672,
      -77.3322,
      ['scanAndPay', 'shop', 'coupons', 'restrictedCredits'],
    ],
    ['k20', 'Bright Bay Dental', 'Mackey Street', 25.0711, -77.3233, ['text', 'chat']],
    ['k21', 'Lignum Vitae Labs', 'Shirley Street', 25.0759, -77.3301, []],
    ['k22', 'Sea Breeze Optical', 'Sea Breeze Lane', 25.0393, -77.2874, ['images']],
  ],
  c5: [
    [
      'k23',
      'Poinciana Hotel',
      'Cable Beach',
      25.0748,
      -77.4038,
      [...media, ...reach, 'events', 'tickets', 'scanAndPay'],
    ],
    ['k24', 'Casuarina Inn', 'West Bay Street', 25.0769, -77.3671, ['images', 'videos']],
    ['k25', 'Harbour View Suites', 'Paradise Island', 25.0843, -77.3211, ['events', 'images']],
    ['k26', 'Sandpiper Lodge', 'Love Beach', 25.0622, -77.4955, []],
    ['k27', 'The Old Lighthouse', 'East Bay Street', 25.0751, -77.3137, ['text']],
  ],
  c6: [
    [
      'k28',
      'Straw Market Online',
      'Bay Street',
      25.0789,
      -77.3427,
      ['shop', 'scanAndPay', 'coupons', 'images', 'restrictedCredits'],
    ],
    ['k29', 'Androsia Cloth House', 'Prince Charles Drive', 25.0389, -77.2952, ['shop', 'images']],
    [
      'k30',
      'Dilly Tree Books',
      'Rosetta Street',
      25.0664,
      -77.3351,
      ['shop', 'premiumScanAndPay', 'events', 'tickets'],
    ],
    ['k31', 'Blue Hole Electronics', 'Harbour Bay', 25.0731, -77.3078, ['shop', 'bills']],
    ['k32', 'Pineapple Hardware', 'Wulff Road', 25.0598, -77.3298, ['scanAndPay', 'advertisements']],
    ['k33', 'Mangrove Market', 'Fox Hill Road', 25.0489, -77.2862, ['scanAndPay', 'coupons', 'restrictedCredits']],
  ],
  c7: [
    ['k34', 'Flamingo Relief Fund', 'Bank Lane', 25.0772, -77.3422, ['donations', 'text', 'notifications', 'events']],
    ['k35', 'Reef Keepers', 'Clifton', 25.0108, -77.5449, ['donations', 'videos', 'survey']],
    ['k36', 'Hands for Schools', 'Market Street', 25.0677, -77.3437, ['donations']],
    ['k37', 'Animal Haven', 'Chesapeake Road', 25.0634, -77.3061, ['donations', 'images', 'shop']],
    ['k38', 'Community Kitchen', 'Balfour Avenue', 25.0553, -77.3412, ['donations', 'scanAndPay']],
  ],
  c8: [
    ['k39', 'Registry Office', 'Rodney Street', 25.0764, -77.3436, ['text', 'bills', 'voters']],
    ['k40', 'Road Traffic Office', 'Thompson Boulevard', 25.0609, -77.3601, ['bills']],
    ['k41', 'Voter Information Centre', 'Farrington Road', 25.0644, -77.3655, ['voters', 'survey', 'notifications']],
    ['k42', 'Post House', 'East Hill Street', 25.0755, -77.3434, ['text']],
  ],
  c9: [
    [
      'k43',
      'Rushin Parade Company',
      'Bay Street',
      25.0783,
      -77.3443,
      ['events', 'tickets', 'images', 'videos', ...reach],
    ],
    ['k44', 'Fort Charlotte Stage', 'Marcus Bethel Way', 25.0783, -77.3551, ['events', 'tickets', 'donations']],
    ['k45', 'Galleon Cinema', 'John F. Kennedy Drive', 25.0565, -77.3883, ['events', 'premiumScanAndPay', 'coupons']],
    ['k46', 'Goombay Bowling', 'Summer Winds Plaza', 25.0471, -77.3694, ['scanAndPay']],
    ['k47', 'Blue Lagoon Tours', 'Paradise Island', 25.0829, -77.3178, ['images', 'shop']],
    ['k61', 'Grace Bay Divers', 'Grace Bay Road', 21.7979, -72.1722, ['images', 'videos']],
    ['k62', 'Biscayne Ferries', 'Port Boulevard', 25.7742, -80.1709, ['text', 'events']],
  ],
  c10: [
    ['k48', 'Jitney Line 10', 'Frederick Street', 25.0778, -77.3441, ['scanAndPay', 'notifications']],
    ['k49', 'Mailboat Express', 'Potters Cay', 25.0741, -77.3251, ['bills', 'text']],
    ['k50', 'Paradise Water Taxi', "Prince George's Wharf", 25.0797, -77.3407, ['scanAndPay', 'events']],
    ['k51', 'Family Island Air', 'Windsor Field', 25.0401, -77.4663, ['text', 'advertisements']],
  ],
  c11: [
    ['k52', 'Sea Grape Academy', 'Blake Road', 25.0555, -77.4423, ['bills', 'donations', 'notifications', 'events']],
    ['k53', 'Cascarilla College', 'Poinciana Drive', 25.0622, -77.3551, ['bills', 'survey', 'shop']],
    ['k54', 'Little Conchs Preschool', 'Yamacraw Hill Road', 25.0333, -77.2733, ['bills']],
    ['k55', 'Steelpan School', 'Nassau Street', 25.0734, -77.3521, ['events', 'videos']],
  ],
  c12: [
    ['k56', 'Coral Stone Builders', 'Gladstone Road', 25.0285, -77.4155, ['text', 'images']],
    ['k57', 'Cool Breeze Air', 'Soldier Road', 25.0431, -77.3214, ['bills']],
    ['k58', 'Island Time Plumbing', 'East Street South', 25.0291, -77.3392, ['scanAndPay', 'chat']],
    ['k59', 'Fresh Coat Painters', 'Marathon Road', 25.0479, -77.3222, []],
    ['k60', 'Closed Shutters', 'Bay Street', 25.0781, -77.3395, ['text']],
  ],
}

/** Further addresses of companies that have more than one; the first is the main one. */
const branches: Record<string, [street: string, city: string, latitude: number, longitude: number][]> = {
  'Conch Corner': [['Port Lucaya', 'Freeport, Grand Bahama', 26.5136, -78.6362]],
  'Guava Duff Bakery': [['Village Road', 'Nassau, New Providence', 25.0693, -77.3161]],
  'Royal Palm Bank': [
    ['The Mall', 'Freeport, Grand Bahama', 26.5285, -78.6967],
    ['Don MacKay Boulevard', 'Marsh Harbour, Abaco', 26.5412, -77.0636],
  ],
  'Sapodilla Pharmacy': [['Queens Highway', 'George Town, Exuma', 23.5163, -75.7866]],
}

/** Companies in other countries. */
const abroad: Record<string, { country: string; city: string }> = {
  'Grace Bay Divers': { country: 'TC', city: 'Providenciales, Turks and Caicos Islands' },
  'Biscayne Ferries': { country: 'US', city: 'Miami, Florida, United States' },
}

/**
 * Keyed by the exact name of the company; those without an entry get an empty list. Two companies
 * share "Diving", so a tag need not lead to a single one.
 */
const tags: Record<string, string[]> = {
  'Conch Corner': ['Seafood', 'Fritters'],
  'Casuarina Inn': ['Rooms', 'Beach'],
  'Island Light & Power': ['Electricity'],
  'Reef Keepers': ['Diving', 'Nature'],
  'Grace Bay Divers': ['Diving'],
}

/**
 * Taken from the table itself, so that the shape of a row is written down only once and a new
 * column reaches `company` through the type.
 */
type Entry = (typeof town)[string][number]

/** "(242) 322-0001", as people write it there. */
export const phoneOf = (line: number) => `(242) 322-${String(line).padStart(4, '0')}`

const company = (categoryId: string, [id, name, street, latitude, longitude, offers]: Entry): Company => ({
  id,
  name,
  categoryId,
  country: abroad[name]?.country ?? 'BS',
  status: name === 'Closed Shutters' ? 'Inactive' : 'Active',
  addresses: [
    [street, abroad[name]?.city ?? 'Nassau, New Providence, Bahamas', latitude, longitude] as const,
    ...(branches[name] ?? []).map(([road, city, ...position]) => [road, `${city}, Bahamas`, ...position] as const),
  ].map(([road, city, ...position]) => ({ text: `${road}, ${city}`, position })),
  line: Number(id.replace(/\D+/g, '')),
  email: `hello@${name.toLowerCase().replace(/[^a-z]+/g, '')}.example`,
  offers,
  tags: tags[name] ?? [],
})

/** The companies of the demo town, and as many more restaurants as asked for, for work on speed. */
export const companies = (extra = 0): Company[] => [
  ...Object.entries(town).flatMap(([category, list]) => list.map((entry) => company(category, entry))),
  ...Array.from({ length: extra }, (_, place) =>
    company('c1', [
      `extra${place + 1}`,
      `Kitchen ${place + 1}`,
      'Bay Street',
      25.02 + (place % 97) / 1500,
      -77.5 + (place % 89) / 400,
      ['scanAndPay'],
    ]),
  ),
]
