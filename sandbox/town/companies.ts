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
  | 'appPage'
  | 'shop'
  | 'coupons'
  | 'advertisements'
  | 'notifications'
  | 'tickets'
  | 'restrictedCredits'

export interface Company {
  id: string
  name: string
  categoryId: string
  country: string
  status: 'Active' | 'Inactive'
  addresses: { text: string; position: [number, number] }[]
  phone: string
  email: string
  offers: Offer[]
}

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

const media: Offer[] = ['text', 'images', 'videos', 'chat']
const reach: Offer[] = ['coupons', 'advertisements', 'notifications', 'survey']

/** Name, street, position and offers, by category. */
const town: Record<string, [name: string, street: string, latitude: number, longitude: number, offers: Offer[]][]> = {
  c1: [
    [
      'Conch Corner',
      'Arawak Cay',
      25.0795,
      -77.3592,
      [...media, ...reach, 'scanAndPay', 'restrictedCredits', 'appPage'],
    ],
    ['Goat Pepper Grill', 'West Bay Street', 25.0776, -77.3485, ['scanAndPay', 'coupons', 'images']],
    ['Johnnycake House', 'East Street', 25.0731, -77.3382, ['premiumScanAndPay', 'text', 'coupons']],
    ['Switcha & Co', 'Bay Street', 25.0785, -77.3401, ['scanAndPay', 'notifications']],
    ['Harbour Chowder', 'Potters Cay', 25.0746, -77.3243, ['text', 'images']],
    ['Guava Duff Bakery', 'Wulff Road', 25.0605, -77.3342, ['scanAndPay', 'shop', 'coupons']],
    ['Sky Juice Bar', 'Cable Beach', 25.0742, -77.4011, []],
  ],
  c2: [
    ['Royal Palm Bank', 'Bay Street', 25.0779, -77.3412, ['text', 'notifications', 'bills']],
    ['Turquoise Credit Union', 'Village Road', 25.0682, -77.3155, ['bills', 'survey']],
    ['Junkanoo Savings', 'Thompson Boulevard', 25.0614, -77.3594, ['text']],
    ['Outer Reef Trust', 'Shirley Street', 25.0761, -77.3318, []],
    ['Lantern Loans', 'Carmichael Road', 25.0197, -77.4012, ['bills']],
  ],
  c3: [
    ['Island Light & Power', 'Blue Hill Road', 25.0577, -77.3517, ['bills', 'notifications', 'text', 'survey']],
    ['Clearwater Works', 'Thompson Boulevard', 25.0627, -77.3578, ['billsElsewhere', 'notifications']],
    ['Coral Telecom', 'John F. Kennedy Drive', 25.0561, -77.3866, ['topup', 'bills', 'premiumScanAndPay', ...reach]],
    ['Sunline Cable', 'Robinson Road', 25.0523, -77.3366, ['bills', 'videos']],
    ['Trade Wind Gas', 'Soldier Road', 25.0427, -77.3172, ['scanAndPay']],
  ],
  c4: [
    ['Hibiscus Clinic', 'Collins Avenue', 25.0687, -77.3338, ['text', 'bills', 'survey']],
    ['Sapodilla Pharmacy', 'Rosetta Street', 25.0672, -77.3322, ['scanAndPay', 'shop', 'coupons', 'restrictedCredits']],
    ['Bright Bay Dental', 'Mackey Street', 25.0711, -77.3233, ['text', 'chat']],
    ['Lignum Vitae Labs', 'Shirley Street', 25.0759, -77.3301, []],
    ['Sea Breeze Optical', 'Sea Breeze Lane', 25.0393, -77.2874, ['images']],
  ],
  c5: [
    ['Poinciana Hotel', 'Cable Beach', 25.0748, -77.4038, [...media, ...reach, 'events', 'tickets', 'scanAndPay']],
    ['Casuarina Inn', 'West Bay Street', 25.0769, -77.3671, ['images', 'videos']],
    ['Harbour View Suites', 'Paradise Island', 25.0843, -77.3211, ['events', 'images']],
    ['Sandpiper Lodge', 'Love Beach', 25.0622, -77.4955, []],
    ['The Old Lighthouse', 'East Bay Street', 25.0751, -77.3137, ['text']],
  ],
  c6: [
    [
      'Straw Market Online',
      'Bay Street',
      25.0789,
      -77.3427,
      ['shop', 'scanAndPay', 'coupons', 'images', 'restrictedCredits'],
    ],
    ['Androsia Cloth House', 'Prince Charles Drive', 25.0389, -77.2952, ['shop', 'images']],
    ['Dilly Tree Books', 'Rosetta Street', 25.0664, -77.3351, ['shop', 'premiumScanAndPay', 'events', 'tickets']],
    ['Blue Hole Electronics', 'Harbour Bay', 25.0731, -77.3078, ['shop', 'bills']],
    ['Pineapple Hardware', 'Wulff Road', 25.0598, -77.3298, ['scanAndPay', 'advertisements']],
    ['Mangrove Market', 'Fox Hill Road', 25.0489, -77.2862, ['scanAndPay', 'coupons', 'restrictedCredits']],
  ],
  c7: [
    ['Flamingo Relief Fund', 'Bank Lane', 25.0772, -77.3422, ['donations', 'text', 'notifications', 'events']],
    ['Reef Keepers', 'Clifton', 25.0108, -77.5449, ['donations', 'videos', 'survey']],
    ['Hands for Schools', 'Market Street', 25.0677, -77.3437, ['donations']],
    ['Animal Haven', 'Chesapeake Road', 25.0634, -77.3061, ['donations', 'images', 'shop']],
    ['Community Kitchen', 'Balfour Avenue', 25.0553, -77.3412, ['donations', 'scanAndPay']],
  ],
  c8: [
    ['Registry Office', 'Rodney Street', 25.0764, -77.3436, ['text', 'bills', 'voters']],
    ['Road Traffic Office', 'Thompson Boulevard', 25.0609, -77.3601, ['bills']],
    ['Voter Information Centre', 'Farrington Road', 25.0644, -77.3655, ['voters', 'survey', 'notifications']],
    ['Post House', 'East Hill Street', 25.0755, -77.3434, ['text']],
  ],
  c9: [
    ['Rushin Parade Company', 'Bay Street', 25.0783, -77.3443, ['events', 'tickets', 'images', 'videos', ...reach]],
    ['Fort Charlotte Stage', 'Marcus Bethel Way', 25.0783, -77.3551, ['events', 'tickets', 'donations']],
    ['Galleon Cinema', 'John F. Kennedy Drive', 25.0565, -77.3883, ['events', 'premiumScanAndPay', 'coupons']],
    ['Goombay Bowling', 'Summer Winds Plaza', 25.0471, -77.3694, ['scanAndPay']],
    ['Blue Lagoon Tours', 'Paradise Island', 25.0829, -77.3178, ['images', 'shop']],
  ],
  c10: [
    ['Jitney Line 10', 'Frederick Street', 25.0778, -77.3441, ['scanAndPay', 'notifications']],
    ['Mailboat Express', 'Potters Cay', 25.0741, -77.3251, ['bills', 'text']],
    ['Paradise Water Taxi', "Prince George's Wharf", 25.0797, -77.3407, ['scanAndPay', 'events']],
    ['Family Island Air', 'Windsor Field', 25.0401, -77.4663, ['text', 'advertisements']],
  ],
  c11: [
    ['Sea Grape Academy', 'Blake Road', 25.0555, -77.4423, ['bills', 'donations', 'notifications', 'events']],
    ['Cascarilla College', 'Poinciana Drive', 25.0622, -77.3551, ['bills', 'survey', 'shop']],
    ['Little Conchs Preschool', 'Yamacraw Hill Road', 25.0333, -77.2733, ['bills']],
    ['Steelpan School', 'Nassau Street', 25.0734, -77.3521, ['events', 'videos']],
  ],
  c12: [
    ['Coral Stone Builders', 'Gladstone Road', 25.0285, -77.4155, ['text', 'images']],
    ['Cool Breeze Air', 'Soldier Road', 25.0431, -77.3214, ['bills']],
    ['Island Time Plumbing', 'East Street South', 25.0291, -77.3392, ['scanAndPay', 'chat']],
    ['Fresh Coat Painters', 'Marathon Road', 25.0479, -77.3222, []],
    ['Closed Shutters', 'Bay Street', 25.0781, -77.3395, ['text']],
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

/** The companies of the demo town, and as many more restaurants as asked for, for work on speed. */
export function companies(extra = 0): Company[] {
  let count = 0
  const company = (categoryId: string, [name, street, latitude, longitude, offers]: (typeof town)[string][number]) => {
    const number = String(++count).padStart(4, '0')
    return {
      id: `k${count}`,
      name,
      categoryId,
      country: 'BS',
      status: name === 'Closed Shutters' ? 'Inactive' : 'Active',
      addresses: [[street, 'Nassau, New Providence', latitude, longitude] as const, ...(branches[name] ?? [])].map(
        ([road, city, ...position]) => ({ text: `${road}, ${city}, Bahamas`, position }),
      ),
      phone: `1242322${number}`,
      email: `hello@${name.toLowerCase().replace(/[^a-z]+/g, '')}.example`,
      offers,
    } satisfies Company
  }
  const seeded = Object.entries(town).flatMap(([category, list]) => list.map((entry) => company(category, entry)))
  const more = Array.from({ length: extra }, (_, place) =>
    company('c1', [
      `Kitchen ${place + 1}`,
      'Bay Street',
      25.02 + (place % 97) / 1500,
      -77.5 + (place % 89) / 400,
      ['scanAndPay'],
    ]),
  )
  return [...seeded, ...more]
}
