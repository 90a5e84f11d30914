/*
 * Lets a control page, or a test, act on the town and on the apps that are open. Each app holds a
 * stream open at `/sandbox/device`, known by a cookie, and the routes for pushes, going back,
 * position and codes send their events down those streams. The other routes read or change the
 * town and the list of faults, both of which belong to the caller and are changed in place. A
 * pushed coupon does both: it is stored for its receivers first and announced afterwards.
 */
import type { Context, Hono } from 'hono'
import { getCookie, setCookie } from 'hono/cookie'
import { streamSSE } from 'hono/streaming'
import { describeTicket } from './routes/events.ts'
import type { Fault } from './server.ts'
import { merchantsOf, printedCode } from './town/merchants.ts'
import { linkFields, receiveCoupon } from './town/coupons.ts'
import { toPlatformCoupons } from './town/links.ts'
import { poster } from './town/pictures.ts'
import { endSignIns, inSeconds, newId, type Town } from './town/town.ts'
import { codesOf } from './town/sanddollar.ts'

const company = { commCustId: 'k1', commCustName: 'Conch Corner' }

/** The coupon and the advertisement that can be pushed, as the lists show them. */
const coupons = {
  SC: {
    ...company,
    title: 'Catch of the day',
    couponURL: poster('Catch of the day'),
    ...linkFields('SC', 'internal', 'profile'),
  },
  GC: {
    commCustId: 'k43',
    commCustName: 'Rushin Parade Company',
    title: 'Front row',
    couponURL: poster('Front row'),
    ...linkFields('GC', 'internal', toPlatformCoupons),
  },
}
const coverCouponImg = poster('Scratch here')

/** One push message of every type, as the server sends it. */
const pushSamples: Record<string, Record<string, unknown>> = {
  SN: company,
  PN: { commCustId: 'all', commCustName: 'Platform Push Notifications' },
  MN: {},
  SC: { ...coupons.SC, notificationId: 'n1', picture: coupons.SC.couponURL, coverCouponImg, couponExpiry: '' },
  GC: { ...coupons.GC, notId: 'n2', picture: coupons.GC.couponURL, coverCouponImg, couponExpiry: '' },
  CS: {},
  SQ: company,
  GSQ: { commCustId: 'Global', commCustName: 'Platform Surveys' },
}

/** What the control page shows. */
const stateOf = (town: Town, faults: Fault[]) => ({
  codes: town.codes.map(({ mobileNum, otp }) => ({ mobileNum, otp })),
  people: town.people.map(({ user, pin, balance, about }) => ({
    name: user.endUserName,
    number: user.mobileNum,
    pin: pin ?? '',
    balance,
    about,
  })),
  employees: town.employees.map(({ empId, password, empName, role, commCustId, phone }) => ({
    empId,
    password,
    empName,
    role,
    company: town.companies.find(({ id }) => id === commCustId)?.name,
    phone,
  })),
  places: town.companies.slice(0, 60).map(({ name, addresses }) => ({ name, position: addresses[0]!.position })),
  merchants: merchantsOf(town.companies)
    .slice(0, 60)
    .map(({ company, till, code }) => ({ name: company.name, code, printed: printedCode(company, till) })),
  tickets: town.tickets.map((ticket) => {
    const { event, person, text } = describeTicket(town, ticket)
    return { name: `Ticket of ${person.user.endUserName}, ${event.eventName}`, printed: text }
  }),
  billerAccounts: town.billerAccounts,
  sandDollarAccounts: town.accounts.flatMap(({ commCustId, actNum }) =>
    commCustId ? [{ name: town.companies.find(({ id }) => id === commCustId)!.name, actNum }] : [],
  ),
  sandDollarCodes: codesOf(town.accounts),
  faults,
  pushes: Object.keys(pushSamples).map((type) => ({ type, scratch: type in coupons })),
})
/**
 * Taken from the function, so that the control page's type follows whatever the state contains.
 */
export type ControlState = ReturnType<typeof stateOf>

type Send = (event: string, data: unknown) => void

/** The routes of the control page, and the stream that carries push messages and the like to the open app. */
export function controlRoutes(app: Hono, town: Town, faults: Fault[], users: Map<string, string>) {
  // Keyed by the sender and not by the browser, because a browser with two tabs has two streams
  // and both must get the events.
  const devices = new Map<Send, string>()
  /** The app in the browser that asks; for a browser without one it is every open app. */
  const reached = (c: Context) => {
    const own = getCookie(c, 'sandbox')
    // The cookie alone is not enough: a browser keeps it after its app has closed, but then has no
    // stream here and counts as one without an app.
    const known = [...devices.values()].includes(own ?? '')
    return [...devices].filter(([, browser]) => !known || browser === own)
  }
  // Answers 204 even if no app is open, and does not wait until the events are written.
  const tell = (c: Context, event: string, data: unknown) => {
    for (const [send] of reached(c)) send(event, data)
    return c.body(null, 204)
  }

  app.get('/sandbox/device', (c) => {
    // A browser that connects again or opens another tab keeps its name. The cookie has to be set
    // before the stream begins, as headers cannot follow once the body has started.
    const browser = getCookie(c, 'sandbox') ?? crypto.randomUUID()
    setCookie(c, 'sandbox', browser)
    return streamSSE(c, async (stream) => {
      const send: Send = (event, data) => void stream.writeSSE({ event, data: JSON.stringify(data) })
      devices.set(send, browser)
      // The stream closes when this callback returns, so it waits here until the browser leaves.
      // Only then is the sender removed; otherwise events would still go to a dead stream and the
      // browser would still count as open.
      await new Promise<void>((resolve) => stream.onAbort(resolve))
      devices.delete(send)
    })
  })

  app.post('/sandbox/push/:type', (c) => {
    const type = c.req.param('type')
    const { foreground, scratch = 'no' } = c.req.query()
    if (type === 'SC' || type === 'GC') {
      // A set, so that somebody with two tabs or two browsers gets the coupon once. Browsers
      // without a known user add nothing.
      const owners = new Set(reached(c).flatMap(([, browser]) => users.get(browser) ?? []))
      for (const owner of owners)
        receiveCoupon(town, owner, { ...coupons[type], type, couponId: newId('s'), receivedDtTime: inSeconds() })
    }
    // A type without a sample still goes out, with just the fields added here. `type` stands after
    // the sample and so wins over a field of that name in it.
    return tell(c, 'push', {
      message: 'Hello from the sandbox',
      additionalData: { ...pushSamples[type], type, foreground: foreground === 'true', scratch },
    })
  })
  app.post('/sandbox/back', (c) => tell(c, 'back', null))
  app.post('/sandbox/position', async (c) => tell(c, 'position', await c.req.json()))
  app.post('/sandbox/code', async (c) => tell(c, 'code', (await c.req.json<{ text: string }>()).text))
  app.post('/sandbox/signins/end', async (c) => {
    // The body must be JSON even if `seconds` is left out, so an empty object is the least to
    // send.
    endSignIns(town, (await c.req.json<{ seconds?: number }>()).seconds)
    return c.body(null, 204)
  })
  app.post('/sandbox/faults', async (c) => {
    faults.push(await c.req.json<Fault>())
    return c.body(null, 204)
  })
  app.delete('/sandbox/faults', (c) => {
    // Emptied in place: the caller holds the same array, and a new one would leave the old faults
    // in force there.
    faults.length = 0
    return c.body(null, 204)
  })
  // Put together anew for each request, so tests can read a balance right after a transfer.
  app.get('/sandbox/state', (c) => c.json(stateOf(town, faults)))
}
