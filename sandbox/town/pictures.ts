const colours = [
  ['#0b5680', '#1a86bd'],
  ['#0086cf', '#35b6f5'],
  ['#d65f47', '#f2937c'],
  ['#1f8577', '#45b8a5'],
  ['#74498a', '#a678bd'],
  ['#c47a1b', '#efac52'],
  ['#34703d', '#63a86b'],
  ['#a33a61', '#d66c92'],
]

/** What a picture shows instead of initials. */
const icons: Record<string, string> = {
  'Around Me': 'mdiMapMarkerRadius',
  Search: 'mdiMagnify',
  Weather: 'mdiWeatherPartlyCloudy',
  Restaurants: 'mdiSilverwareForkKnife',
  Banks: 'mdiBank',
  Utilities: 'mdiLightningBolt',
  Health: 'mdiMedicalBag',
  Hotels: 'mdiBed',
  Shops: 'mdiShopping',
  Charities: 'mdiHandHeart',
  Government: 'mdiTownHall',
  Entertainment: 'mdiDramaMasks',
  Transport: 'mdiBus',
  Schools: 'mdiSchool',
  Trades: 'mdiHammerWrench',
  'Pay and Give': 'mdiCashMultiple',
  'Look and Listen': 'mdiPlayBoxMultiple',
  'Tourist Office': 'mdiPalmTree',
  'My Merchants': 'mdiStorefront',
  Home: 'mdiHome',
  Wallet: 'mdiWallet',
  Coupons: 'mdiTicketPercent',
  Profile: 'mdiAccount',
  Register: 'mdiAccountPlus',
  'Scan and Pay': 'mdiQrcodeScan',
  Favourites: 'mdiHeart',
  Surveys: 'mdiClipboardText',
  'Weekend deals': 'mdiTicketPercent',
  'New in town': 'mdiStorefront',
  'Rushin Parade': 'mdiPartyPopper',
  'Give a little': 'mdiHandHeart',
  'Shop the market': 'mdiShopping',
  'Tell us more': 'mdiClipboardText',
  'About us': 'mdiInformation',
  Pictures: 'mdiImageMultiple',
  Videos: 'mdiPlayCircle',
  Events: 'mdiCalendarStar',
  Shop: 'mdiCart',
  'Follow us': 'mdiEarth',
  'Tell a friend': 'mdiShareVariant',
  Donations: 'mdiHandHeart',
  'Pay a bill': 'mdiReceiptText',
  'Voter Information': 'mdiVote',
  'Ticket Reader': 'mdiTicketConfirmation',
  'Stay the night': 'mdiBed',
  'About credits': 'mdiCashMultiple',
}

const escape = (text: string) => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)

const write = (text: string, x: number | string, y: number | string, size: number, more = '') =>
  `<text x="${x}" y="${y}" fill="#fff" font-family="system-ui, sans-serif" font-weight="600" font-size="${size}" ${more}>${escape(text)}</text>`

const sizes = { square: [200, 200], wide: [600, 230], tall: [240, 300], glyph: [24, 24], tile: [48, 48] } as const
export type Shape = keyof typeof sizes

/**
 * Draws the picture of a name, on a colour of its own. Tall and wide pictures carry the whole name, glyphs no ground;
 * tiles repeat without a seam.
 */
export async function drawPicture(name: string, shape: Shape = 'square') {
  const [dark, light] = colours[[...name].reduce((sum, sign) => sum + sign.charCodeAt(0), 0) % colours.length]!
  const [width, height] = sizes[shape]
  const words = name.split(/\s+/)
  const icon = icons[name] && (await import('@mdi/js'))[icons[name] as 'mdiHome']
  const symbol = (x: number, y: number, size: number) =>
    icon
      ? `<path transform="translate(${x} ${y}) scale(${size / 24})" fill="#fff" d="${icon}"/>`
      : write(
          words
            .map((word) => word[0])
            .join('')
            .slice(0, 2)
            .toUpperCase(),
          x + size / 2,
          y + size * 0.82,
          size * 0.8,
          'text-anchor="middle"',
        )
  const ground =
    shape === 'glyph'
      ? ''
      : `<rect width="100%" height="100%" rx="${shape === 'square' ? 56 : 0}" fill="${shape === 'tile' ? dark : 'url(#g)'}"/>`
  const content = {
    glyph: () => symbol(0, 0, 24).replace('#fff', '#0b5680'),
    square: () => symbol(52, 52, 96),
    tile: () => `<circle cx="24" cy="24" r="5" fill="${light}" opacity="0.35"/>`,
    wide: () => write(name, '50%', '56%', Math.min(42, 960 / name.length), 'text-anchor="middle"'),
    tall: () =>
      symbol(24, 28, 88) +
      words.map((word, line) => write(word, 24, 280 - (words.length - 1 - line) * 40, 36)).join(''),
  }
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}">
<linearGradient id="g" x2="1" y2="1"><stop stop-color="${light}"/><stop offset="1" stop-color="${dark}"/></linearGradient>
${ground}${content[shape]()}</svg>`
}

/** File paths as the server writes them into its records. */
export const picture = (name: string) => `pictures/${encodeURIComponent(name)}.svg`
export const banner = (name: string) => `pictures/wide/${encodeURIComponent(name)}.svg`
export const poster = (name: string) => `pictures/tall/${encodeURIComponent(name)}.svg`
export const tile = (name: string) => `pictures/tile/${encodeURIComponent(name)}.svg`
export const glyph = (name: string) => `pictures/glyph/${encodeURIComponent(name)}.svg`
