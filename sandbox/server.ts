import { Hono } from 'hono'
import { getCookie } from 'hono/cookie'
import { ownerOf, type Server } from './access.ts'
import { accountRoutes } from './routes/account.ts'
import { campaignRoutes } from './routes/campaigns.ts'
import { categoriesRoutes } from './routes/categories.ts'
import { channelRoutes } from './routes/channels.ts'
import { checkoutRoutes } from './routes/checkout.ts'
import { companyRoutes } from './routes/companies.ts'
import { companyPageRoutes } from './routes/companypage.ts'
import { couponRoutes } from './routes/coupons.ts'
import { creditRoutes } from './routes/credits.ts'
import { documentRoutes } from './routes/documents.ts'
import { eventRoutes } from './routes/events.ts'
import { findingRoutes } from './routes/finding.ts'
import { historyRoutes } from './routes/history.ts'
import { homeScreenRoutes } from './routes/homescreen.ts'
import { linkRoutes } from './routes/links.ts'
import { notificationRoutes } from './routes/notifications.ts'
import { orderRoutes } from './routes/orders.ts'
import { paymentRoutes } from './routes/payments.ts'
import { pointOfSaleRoutes } from './routes/pointofsale.ts'
import { sandDollarRoutes } from './routes/sanddollar.ts'
import { scanAndPayRoutes } from './routes/scanandpay.ts'
import { shopRoutes } from './routes/shop.ts'
import { surveyRoutes } from './routes/surveys.ts'
import { voterRoutes } from './routes/voters.ts'
import { walletRoutes } from './routes/wallet.ts'
import { wishlistRoutes } from './routes/wishlists.ts'
import { controlRoutes } from './control.ts'
import { outsideRoutes } from './outside.ts'
import { drawPicture, shapes, type Shape } from './town/pictures.ts'
import { createTown } from './town/town.ts'

/** One file of routes for each area, in the order in which they are tried. */
const areas = [
  accountRoutes,
  campaignRoutes,
  categoriesRoutes,
  channelRoutes,
  checkoutRoutes,
  companyRoutes,
  companyPageRoutes,
  couponRoutes,
  creditRoutes,
  documentRoutes,
  eventRoutes,
  findingRoutes,
  historyRoutes,
  homeScreenRoutes,
  linkRoutes,
  notificationRoutes,
  orderRoutes,
  paymentRoutes,
  pointOfSaleRoutes,
  sandDollarRoutes,
  scanAndPayRoutes,
  shopRoutes,
  surveyRoutes,
  voterRoutes,
  walletRoutes,
  wishlistRoutes,
]

/** A call that is to answer late or to fail: matched by a piece of "METHOD path". */
export interface Fault {
  match: string
  /** Milliseconds before the answer */
  delay?: number
  /** Answer with this status, or "offline" for no answer at all */
  fail?: number | 'offline'
  /** The call does its work before it fails */
  done?: true
  /** How many calls it lasts for; without it until it is taken away */
  times?: number
}

/** The status for a dropped connection: the server around the sandbox then ends the call without an answer. */
export const NO_ANSWER = 599

export function createSandbox(town = createTown()) {
  const faults: Fault[] = []
  const calls: string[] = []
  /** Who used the app last in each browser, by the browser's cookie */
  const users = new Map<string, string>()

  const api = () => {
    const routes = new Hono()
    routes.use(async (c, next) => {
      const call = `${c.req.method} ${decodeURI(new URL(c.req.url).pathname)}`
      calls.push(call)
      const [browser, owner] = [getCookie(c, 'sandbox'), ownerOf(town, c)]
      if (browser && owner) users.set(browser, owner)
      const fault = faults.find(({ match, times }) => call.includes(match) && times !== 0)
      if (fault?.times) fault.times -= 1
      if (fault?.delay) await new Promise((resolve) => setTimeout(resolve, fault.delay))
      if (!fault?.fail || fault.done) await next()
      if (fault?.fail === 'offline') throw new Error('offline')
      if (fault?.fail) c.res = c.json({ message: 'The server has a problem. Please try again.' }, fault.fail as 500)
    })
    return routes
  }
  const server: Server = { town, main: api(), voter: api(), shop: api() }
  for (const addRoutes of areas) addRoutes(server)
  for (const routes of [server.main, server.shop, server.voter])
    routes.all('*', (c) => c.json({ message: `the sandbox has no route ${c.req.method} ${c.req.path}` }, 501))

  const app = new Hono()
  app.route('/kelvora/api/v1.0', server.main)
  app.route('/kelvora-ecommerce/api/v1', server.shop)
  app.route('/kelvora', server.voter)
  app.on('GET', ['/pictures/:name', `/pictures/:shape{${shapes}}/:name`], async (c) => {
    const drawn = await drawPicture(c.req.param('name').replace(/\.svg$/, ''), c.req.param('shape') as Shape)
    return c.body(drawn, 200, { 'Content-Type': 'image/svg+xml' })
  })
  app.get('/pictures/uploads/:id', (c) => {
    const base64 = town.uploads.get(c.req.param('id'))
    return base64 ? c.body(Buffer.from(base64, 'base64'), 200, { 'Content-Type': 'image/jpeg' }) : c.notFound()
  })
  outsideRoutes(app)
  controlRoutes(app, town, faults, users)
  app.onError((error, c) => {
    if (error.message === 'offline') return new Response(null, { status: NO_ANSWER })
    console.error(error)
    return c.json({ message: 'the sandbox failed' }, 500)
  })
  return { app, town, faults, calls }
}

export type Sandbox = ReturnType<typeof createSandbox>
