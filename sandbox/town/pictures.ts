/*
 * Draws SVG pictures from nothing but a name and a shape, and builds the file paths under which
 * they are asked for. drawPicture picks a ground from the letters of the name, looks for an icon
 * in the table of signs, and falls back to initials where there is none. It then composes the
 * parts that the shape needs. No state is kept, so the same name and shape give the same picture
 * again.
 */
import { renderSVG } from 'uqr'

/** One tint with deep-blue signs for all that leads somewhere; a few quiet grounds for companies and posters. */
const deep = '#0b5680'
const tint = '#e4f0f7'
/**
 * Start and end colour of the gradient. The number of pairs is the divisor when a name picks its
 * ground, so adding one changes the colours of many names.
 */
const grounds = [
  ['#0b5680', '#3f86ad'],
  ['#2b6a72', '#6ba3a5'],
  ['#3d5a80', '#7b97b8'],
  ['#51606f', '#8d9dab'],
] as const

/** The sign of a name; a company without one of its own has that of its trade. */
const signs: Record<string, string> = {
  'Around Me': 'MapMarkerRadius',
  Search: 'Magnify',
  Weather: 'WeatherPartlyCloudy',
  Restaurants: 'SilverwareForkKnife',
  Banks: 'Bank',
  Utilities: 'LightningBolt',
  Health: 'MedicalBag',
  Hotels: 'Bed',
  Shops: 'Shopping',
  Charities: 'HandHeart',
  Government: 'TownHall',
  Entertainment: 'DramaMasks',
  Transport: 'Bus',
  Schools: 'School',
  Trades: 'HammerWrench',
  'Pay and Give': 'CashMultiple',
  'Look and Listen': 'PlayBoxMultiple',
  'Island pictures': 'PlayBoxMultiple',
  'Tourist Office': 'PalmTree',
  'My Merchants': 'Storefront',
  Home: 'Home',
  Wallet: 'Wallet',
  Coupons: 'TicketPercent',
  Profile: 'Account',
  Register: 'AccountPlus',
  'Scan and Pay': 'QrcodeScan',
  Favourites: 'Heart',
  Surveys: 'ClipboardText',
  'Weekend deals': 'TicketPercent',
  'New in town': 'Storefront',
  'Rushin Parade': 'PartyPopper',
  'Two for one': 'Silverware',
  'Free fritters': 'Fish',
  'Stay the night': 'Bed',
  'Hot lunch': 'ChiliHot',
  'Catch of the day': 'Fish',
  'Meet the market': 'Umbrella',
  'Find your way': 'MapMarkerRadius',
  'Conch season': 'Waves',
  'Sunset music': 'Music',
  'Front row': 'DramaMasks',
  'Scratch here': 'Gift',
  'Grilled snapper': 'Fish',
  'Cold switcha': 'GlassCocktail',
  'Peas and rice': 'PotSteam',
  'Give a little': 'HandHeart',
  'Shop the market': 'Shopping',
  'Tell us more': 'ClipboardText',
  'About us': 'Information',
  Pictures: 'ImageMultiple',
  Videos: 'PlayCircle',
  Events: 'CalendarStar',
  Shop: 'Cart',
  'Follow us': 'Earth',
  'Tell a friend': 'ShareVariant',
  Donations: 'HandHeart',
  'Pay a bill': 'ReceiptText',
  'Voter Information': 'Vote',
  'Ticket Reader': 'TicketConfirmation',
  'About credits': 'CashMultiple',
  Lunch: 'Silverware',
  'Scan any code': 'QrcodeScan',
  'Getting around Nassau': 'Bus',

  'Raffia tote': 'ShoppingOutline',
  'Beach bag': 'BagPersonalOutline',
  'Palm fan': 'PalmTree',
  'Straw hat with a ribbon in Junkanoo colours': 'HatFedora',
  'Hand-woven mat, made to measure': 'Rug',
  'Conch shell lamp': 'LampOutline',
  'Goatskin drum': 'Music',
  'Batik shirt': 'TshirtCrew',
  'Guava duff': 'Cupcake',
  'Coconut tart': 'CookieOutline',
  'Wedding cake': 'CakeLayered',
  Souvenirs: 'GiftOutline',
  Hats: 'HatFedora',
  Bags: 'BagPersonalOutline',
  Mats: 'Rug',

  'Conch Corner': 'GlassCocktail',
  'Goat Pepper Grill': 'ChiliMild',
  'Johnnycake House': 'Cupcake',
  'Switcha & Co': 'Coffee',
  'Harbour Chowder': 'PotSteam',
  'Guava Duff Bakery': 'BreadSlice',
  'Sky Juice Bar': 'GlassCocktail',
  'Outer Reef Trust': 'Waves',
  'Junkanoo Savings': 'PiggyBank',
  'Clearwater Works': 'Water',
  'Coral Telecom': 'CellphoneWireless',
  'Sunline Cable': 'TelevisionClassic',
  'Trade Wind Gas': 'GasCylinder',
  'Sapodilla Pharmacy': 'Pill',
  'Bright Bay Dental': 'Tooth',
  'Lignum Vitae Labs': 'Microscope',
  'Sea Breeze Optical': 'Glasses',
  'Poinciana Hotel': 'Flower',
  'Casuarina Inn': 'PalmTree',
  'Harbour View Suites': 'SailBoat',
  'Sandpiper Lodge': 'Beach',
  'The Old Lighthouse': 'Lighthouse',
  'Straw Market Online': 'Basket',
  'Androsia Cloth House': 'TshirtCrew',
  'Dilly Tree Books': 'BookOpenPageVariant',
  'Blue Hole Electronics': 'Headphones',
  'Pineapple Hardware': 'FruitPineapple',
  'Flamingo Relief Fund': 'Bird',
  'Reef Keepers': 'Turtle',
  'Hands for Schools': 'School',
  'Animal Haven': 'Paw',
  'Community Kitchen': 'PotMix',
  'Registry Office': 'FileDocument',
  'Road Traffic Office': 'Car',
  'Voter Information Centre': 'Vote',
  'Post House': 'Email',
  'Rushin Parade Company': 'PartyPopper',
  'Fort Charlotte Stage': 'Castle',
  'Galleon Cinema': 'Movie',
  'Goombay Bowling': 'Bowling',
  'Blue Lagoon Tours': 'Dolphin',
  'Mailboat Express': 'Ferry',
  'Paradise Water Taxi': 'Ferry',
  'Family Island Air': 'Airplane',
  'Steelpan School': 'Music',
  'Coral Stone Builders': 'Wall',
  'Cool Breeze Air': 'AirConditioner',
  'Island Time Plumbing': 'Pipe',
  'Fresh Coat Painters': 'FormatPaint',
}

/**
 * Turns the signs that would break the markup into numeric references, so that "Switcha & Co" is
 * written with &#38;. One pass over the text keeps the new ampersands from being escaped again.
 */
const escape = (text: string) => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)

/**
 * The text is escaped here, but more goes into the tag as it stands and must already be valid
 * attributes. y is the baseline, not the top of the letters.
 */
const write = (text: string, x: number | string, y: number | string, size: number, more = '') =>
  `<text x="${x}" y="${y}" font-family="system-ui, sans-serif" font-weight="600" font-size="${size}" ${more}>${escape(text)}</text>`

/**
 * Width and height in SVG units. The entry for code makes it a valid shape; its numbers are not
 * used in drawing, because codes return before sizes are read.
 */
const sizes = {
  square: [200, 200],
  wide: [600, 230],
  scene: [1280, 300],
  tall: [240, 300],
  glyph: [24, 24],
  tile: [48, 48],
  code: [1, 1],
} as const
export type Shape = keyof typeof sizes
/**
 * The names joined by bars, ready to be an alternation in a regular expression.
 */
export const shapes = Object.keys(sizes).join('|')

/**
 * Takes the first letters of at most two words: "Royal Palm Bank" becomes RP, a single word gives
 * one letter.
 */
const initials = (words: string[]) =>
  words
    .map((word) => word[0])
    .join('')
    .slice(0, 2)
    .toUpperCase()

/** Hills of water at the foot of a picture, and a light ring behind its sign. */
const scenery = (width: number, height: number, x: number) =>
  `<circle cx="${x}" cy="${height / 2}" r="${height * 0.62}" fill="#fff" opacity="0.07"/>` +
  `<circle cx="${x}" cy="${height / 2}" r="${height * 0.42}" fill="#fff" opacity="0.08"/>` +
  `<path d="M0 ${height * 0.82}Q${width / 4} ${height * 0.66} ${width / 2} ${height * 0.84}T${width} ${height * 0.8}V${height}H0z" fill="#fff" opacity="0.12"/>`

/**
 * Draws the picture of a name. Squares are signs on the tint, or a company's initials; scenes are a company's picture,
 * without words and with its sign in the middle, where every screen shows it; wide and tall ones are posters that say
 * their name; glyphs have no ground; tiles repeat without a seam; codes can be scanned.
 */
export async function drawPicture(name: string, shape: Shape = 'square') {
  // Here the name is the content of the code, so it is encoded unchanged. Returning early also
  // rules out code for the table of drawings below, which has no entry for it.
  if (shape === 'code') return renderSVG(name)
  // Adds up the character codes and takes the remainder by the number of grounds. "Hats" gives 72
  // + 97 + 116 + 115 = 400, and 400 % 4 = 0 picks the first pair. An empty name also gets the
  // first.
  const [dark, light] = grounds[[...name].reduce((sum, sign) => sum + sign.charCodeAt(0), 0) % grounds.length]!
  const [width, height] = sizes[shape]
  const words = name.split(/\s+/)
  // The icon library is loaded only for names with a sign. A sign that the library does not export
  // gives undefined, and initials are drawn instead.
  const icon = signs[name] && (await import('@mdi/js'))[`mdi${signs[name]}` as 'mdiHome']
  // Icons are drawn on a box of 24 units, so a size of 120 scales them by 5. Initials fill the
  // same box: centred, with the baseline at four fifths of its height.
  const sign = (x: number, y: number, size: number, fill = '#fff') =>
    icon
      ? `<path transform="translate(${x} ${y}) scale(${size / 24})" fill="${fill}" d="${icon}"/>`
      : write(initials(words), x + size / 2, y + size * 0.8, size * 0.75, `fill="${fill}" text-anchor="middle"`)
  const ground = (fill = 'url(#g)') => `<rect width="100%" height="100%" fill="${fill}"/>`
  // Long names get smaller letters so that they fit beside the sign, or across more of the poster
  // without one. With an icon, 24 letters give 680 / 24, about 28; up to 15 letters stay at the
  // limit of 44.
  const line = Math.min(44, (icon ? 680 : 940) / name.length)
  // Functions rather than strings, so that just the requested shape is composed.
  const content = {
    glyph: () => sign(0, 0, 24, deep),
    square: () => ground(tint) + sign(40, 40, 120, deep),
    // The dot stays clear of the edges, so neighbouring tiles join without a cut.
    tile: () => `${ground('#f2f7fa')}<circle cx="24" cy="24" r="3" fill="${tint}"/>`,
    scene: () => ground() + scenery(width, height, width / 2) + sign(width / 2 - 65, height / 2 - 65, 130),
    // Without an icon there are no initials either, as the name itself is written out and may use
    // their room.
    wide: () =>
      ground() +
      scenery(width, height, width - 110) +
      (icon ? sign(width - 160, height / 2 - 50, 100) : '') +
      write(name, 36, height / 2 + line / 3, line, 'fill="#fff"'),
    // One word per line, counted up from the foot: three words stand at 196, 236 and 276, so the
    // last line keeps its place however many there are.
    tall: () =>
      ground() +
      scenery(width, height, 70) +
      sign(24, 28, 80) +
      words.map((word, at) => write(word, 24, 276 - (words.length - 1 - at) * 40, 34, 'fill="#fff"')).join(''),
  }
  // The gradient is defined here because the default ground refers to it by its id.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}">
<linearGradient id="g" x2="1" y2="1"><stop stop-color="${dark}"/><stop offset="1" stop-color="${light}"/></linearGradient>
${content[shape]()}</svg>`
}

/** File paths as the server writes them into its records. */
const path = (shape: string) => (name: string) => `pictures/${shape}${encodeURIComponent(name)}.svg`
/**
 * Squares have no folder of their own. Encoding keeps a name within one path segment: "Raffia
 * tote" becomes pictures/Raffia%20tote.svg, and a slash would become %2F.
 */
export const picture = path('')
export const banner = path('wide/')
export const scene = path('scene/')
export const poster = path('tall/')
export const tile = path('tile/')
export const glyph = path('glyph/')
export const codePicture = path('code/')
