/*
 * Stands in for weather, country lookup, geocoding, maps, video players, QR codes and card
 * payments under `/outside`. The answers are computed from the request, the clock and a few fixed
 * tables, and nothing is stored between requests. Weather now and in the forecast comes from one
 * function, so the two agree for the same day. Pictures are drawn as SVG on the spot.
 */
import type { Hono } from 'hono'
import { renderSVG } from 'uqr'

/**
 * Read together with the words below by the same index, so both lists need the same length and
 * order.
 */
const icons = ['01d', '02d', '10d', '03d', '01d', '04d']
const words = ['clear sky', 'few clouds', 'light rain', 'scattered clouds', 'clear sky', 'broken clouds']
/** A new record for each answer, because the server adds the answer's length to it. */
const svg = () => ({ 'Content-Type': 'image/svg+xml' })

const weatherAt = (seconds: number) => {
  // Changes once per UTC day and repeats after six. Day 20000 gives 20000 % 6 = 2: light rain,
  // icon 10d, temperature 302 and humidity 70.
  const kind = Math.floor(seconds / 86_400) % icons.length
  return {
    dt: seconds,
    main: { temp: 300 + (kind % 3), humidity: 68 + kind },
    weather: [{ description: words[kind], icon: icons[kind] }],
  }
}

/** Addresses by where they are, with their postal code */
const known: [latitude: number, longitude: number, address: string, postal?: string][] = [
  [25.0782, -77.3431, '12 Bay Street, Downtown, Nassau, New Providence, Bahamas'],
  [25.0716, -77.4006, '3 West Bay Street, Cable Beach, Nassau, New Providence, The Bahamas', 'CB-12345'],
  [25.0489, -77.2862, '40 Fox Hill Road, Fox Hill, Nassau, New Providence, The Bahamas', '8174 N'],
  [25.3927, -76.5586, 'Gregory Town Road, Gregory Town, Eleuthera, The Bahamas', '25081'],
  [26.5333, -78.7, 'Freeport, Grand Bahama, The Bahamas'],
  [25.7742, -80.1709, 'Pier 5, 401 Port Boulevard, Port of Miami, Miami, Florida, United States', '33132'],
]
/** Degrees beyond which there is only the sea */
const REACH = 0.5

/**
 * Finds the nearest known address, measured in plain degrees. 25.08, -77.35 is about 0.007 away
 * from Bay Street and gets that address, without a postal code; 24, -70 is over 6 degrees from the
 * nearest and gets nothing.
 */
function geocoded(latitude: number, longitude: number) {
  const away = ([lat, lon]: (typeof known)[number]) => Math.hypot(lat - latitude, lon - longitude)
  const [nearest] = known.toSorted((a, b) => away(a) - away(b))
  // Written as a negation because a comparison with NaN is false: coordinates that are not numbers
  // end here as well.
  if (!(away(nearest!) < REACH)) return undefined
  const [, , formatted_address, postal] = nearest!
  const address_components = postal ? [{ types: ['postal_code'], long_name: postal }] : []
  return { formatted_address, address_components }
}

/** The outside services, each in its own shape, so that the app works without a network. */
export function outsideRoutes(app: Hono) {
  const now = () => Math.floor(Date.now() / 1000)
  app.get('/outside/weather/data/2.5/weather', (c) =>
    c.json({ ...weatherAt(now()), sys: { country: 'BS' }, wind: { speed: 5 } }),
  )
  app.get('/outside/weather/data/2.5/forecast', (c) => {
    // Rounds up to the next full three hours, so 10:20 UTC starts at 12:00. Forty such steps make
    // five days of eight entries each.
    const first = Math.ceil(now() / 10_800) * 10_800
    return c.json({ list: Array.from({ length: 40 }, (_, place) => weatherAt(first + place * 10_800)) })
  })
  app.get('/outside/weather/img/w/:icon', (c) => {
    // Icons starting with 01 show the bare sun; all others get a cloud in front of it.
    const clear = c.req.param('icon').startsWith('01')
    const cloud = clear ? '' : '<path d="M14 36a8 8 0 0 1 2-16 11 11 0 0 1 20 3 7 7 0 0 1 0 13z" fill="#9fb4c0"/>'
    return c.body(
      `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 50 50"><circle cx="27" cy="20" r="10" fill="#f4b740"/>${cloud}</svg>`,
      200,
      svg(),
    )
  })
  app.get('/outside/country1/json/', (c) => c.json({ country_code: 'BS' }))
  // The same answer as above under another key, since the two services name the field differently.
  app.get('/outside/country2/', (c) => c.json({ country: 'BS' }))
  app.get('/outside/geocode', (c) => {
    const result = geocoded(...((c.req.query('latlng') ?? '').split(',').map(Number) as [number, number]))
    // Finding nothing is an ordinary answer with an empty list, not an HTTP error.
    return c.json(result ? { status: 'OK', results: [result] } : { status: 'ZERO_RESULTS', results: [] })
  })
  app.get('/outside/mappage/*', (c) => {
    const { q, saddr = 'where you are', daddr } = c.req.query()
    // With a destination it describes a route, otherwise a place: `loc:25.07,-77.34` becomes "A
    // map of 25.07,-77.34". Characters that could form a tag turn into spaces before the text
    // enters the page.
    const shown = daddr ? `The way from ${saddr} to ${daddr}` : `A map of ${q?.replace('loc:', '')}`
    return c.html(
      `<!doctype html><title>Map</title><body style="font:18px sans-serif;padding:2em">${shown.replace(/[^\w ,.+-]/g, ' ')}`,
    )
  })
  app.get('/outside/tiles/:z/:x/:y', (c) => {
    // `parseInt` reads "12.png" as 12, where `Number` would give NaN.
    const [x, y] = [Number(c.req.param('x')), parseInt(c.req.param('y'))]
    const ground = (x * 7 + y * 13) % 5 ? '#e9f1e4' : '#dcebf5'
    // Each line leaves a tile where it enters the next, so roads run on across the map. Tile x = 4
    // goes from 212 to 265 % 256 = 9, and tile 5 starts at 9.
    return c.body(
      `<svg xmlns="http://www.w3.org/2000/svg" width="256" height="256"><rect width="256" height="256" fill="${ground}"/>
<path d="M0 ${(x * 53) % 256}L256 ${((x + 1) * 53) % 256}M${(y * 71) % 256} 0L${((y + 1) * 71) % 256} 256" stroke="#fff" stroke-width="9"/></svg>`,
      200,
      svg(),
    )
  })
  /** A player that only says what it would show. Vimeo's tells that it is ready, and takes commands from then on. */
  const player = (name: string, video: string) => `<!doctype html><title>${name}</title>
<body style="font:18px sans-serif;color:#fff;background:#222;display:grid;place-content:center;height:90vh">
<p>${name} ${video.replace(/[^\w-]/g, '')} <span></span></p><script>
onmessage=({data})=>{document.querySelector('span').textContent=JSON.parse(data).method}
setTimeout(()=>parent.postMessage('{"event":"ready"}','*'),300)</script>`
  // Both players share one page, which reports ready after 300 ms and writes the method of each
  // command it receives beside the video's id.
  app.get('/outside/youtube/:id', (c) => c.html(player('YouTube', c.req.param('id'))))
  app.get('/outside/vimeo/video/:id', (c) => c.html(player('Vimeo', c.req.param('id'))))
  app.get('/outside/qr', (c) => c.body(renderSVG(c.req.query('data') ?? ''), 200, svg()))
  app.post('/outside/cards/v1/tokens', async (c) => {
    // The body is form-encoded, with keys such as `card[number]`, and not JSON.
    const card = new URLSearchParams(await c.req.text())
    const number = (card.get('card[number]') ?? '').replace(/\D/g, '')
    // Only the count of digits is checked, after spaces and dashes are dropped; fewer than 12 are
    // refused with 402.
    if (number.length < 12) return c.json({ error: { message: 'Your card number is incorrect.' } }, 402)
    // 4242 4242 4242 4242 yields a token ending in `_4242` and the brand Visa; a number that does
    // not start with 4 is called MasterCard.
    return c.json({
      // the town knows a card by its token alone
      id: `tok_${crypto.randomUUID().slice(0, 12)}_${number.slice(-4)}`,
      card: {
        last4: number.slice(-4),
        brand: number.startsWith('4') ? 'Visa' : 'MasterCard',
        exp_month: Number(card.get('card[exp_month]')),
        exp_year: Number(card.get('card[exp_year]')),
      },
    })
  })
}
