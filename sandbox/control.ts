import type { Context, Hono } from 'hono'
import { getCookie, setCookie } from 'hono/cookie'
import { streamSSE } from 'hono/streaming'
import { describeTicket } from './routes/events'
import type { Fault } from './server'
import { merchantsOf, printedCode } from './town/merchants'
import { linkFields, receiveCoupon } from './town/coupons'
import { toPlatformCoupons } from './town/links'
import { poster } from './town/pictures'
import { inSeconds, newId, type Town } from './town/town'
import { codesOf } from './town/sanddollar'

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
export const pushSamples: Record<string, Record<string, unknown>> = {
  SN: company,
  PN: { commCustId: 'all', commCustName: 'Platform Push Notifications' },
  MN: {},
  SC: { ...coupons.SC, notificationId: 'n1', picture: coupons.SC.couponURL, coverCouponImg, couponExpiry: '' },
  GC: { ...coupons.GC, notId: 'n2', picture: coupons.GC.couponURL, coverCouponImg, couponExpiry: '' },
  CS: {},
  SQ: company,
  GSQ: { commCustId: 'Global', commCustName: 'Platform Surveys' },
}

type Send = (event: string, data: unknown) => void

/** The control page: what a person needs to play the town, and the stream that carries it to the open app. */
export function controlRoutes(app: Hono, town: Town, faults: Fault[], users: Map<string, string>) {
  const devices = new Map<Send, string>()
  /** The app in the browser that asks; for a browser without one it is every open app. */
  const reached = (c: Context) => {
    const own = getCookie(c, 'sandbox')
    const known = [...devices.values()].includes(own ?? '')
    return [...devices].filter(([, browser]) => !known || browser === own)
  }
  const tell = (c: Context, event: string, data: unknown) => {
    for (const [send] of reached(c)) send(event, data)
    return c.body(null, 204)
  }

  app.get('/sandbox/device', (c) => {
    const browser = getCookie(c, 'sandbox') ?? crypto.randomUUID()
    setCookie(c, 'sandbox', browser)
    return streamSSE(c, async (stream) => {
      const send: Send = (event, data) => void stream.writeSSE({ event, data: JSON.stringify(data) })
      devices.set(send, browser)
      await new Promise<void>((resolve) => stream.onAbort(resolve))
      devices.delete(send)
    })
  })

  app.post('/sandbox/push/:type', (c) => {
    const type = c.req.param('type')
    const { foreground, scratch = 'no' } = c.req.query()
    if (type === 'SC' || type === 'GC') {
      const owners = new Set(reached(c).flatMap(([, browser]) => users.get(browser) ?? []))
      for (const owner of owners)
        receiveCoupon(town, owner, { ...coupons[type], type, couponId: newId('s'), receivedDtTime: inSeconds() })
    }
    return tell(c, 'push', {
      message: 'Hello from the sandbox',
      additionalData: { ...pushSamples[type], type, foreground: foreground === 'true', scratch },
    })
  })
  app.post('/sandbox/back', (c) => tell(c, 'back', null))
  app.post('/sandbox/position', async (c) => tell(c, 'position', await c.req.json()))
  app.post('/sandbox/code', async (c) => tell(c, 'code', (await c.req.json<{ text: string }>()).text))
  app.post('/sandbox/faults', async (c) => {
    faults.push(await c.req.json<Fault>())
    return c.body(null, 204)
  })
  app.delete('/sandbox/faults', (c) => {
    faults.length = 0
    return c.body(null, 204)
  })
  app.get('/sandbox/state', (c) =>
    c.json({
      codes: town.codes.map(({ mobileNum, otp }) => ({ mobileNum, otp })),
      people: town.people.map(({ user, pin, balance }) => ({
        name: user.endUserName,
        number: user.mobileNum,
        pin,
        balance,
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
    }),
  )
  app.get('/sandbox', (c) => c.html(page))
}

const pushButtons = Object.keys(pushSamples)
  .flatMap((type) => [
    [type, type],
    [`${type}?foreground=true`, `${type} in front`],
    ...(type in coupons ? [[`${type}?scratch=yes`, `${type} as a scratch card`]] : []),
  ])
  .map(([push, label]) => `<button data-push="${push}">${label}</button>`)
  .join(' ')

const page = `<!doctype html><meta name="viewport" content="width=device-width"><title>Kelvora sandbox</title>
<style>body{font:16px/1.5 system-ui;max-width:52rem;margin:2rem auto;padding:0 1rem}button,input,select{font:inherit;min-height:40px;margin:2px}td,th{text-align:left;padding:2px 12px 2px 0}</style>
<h1>Kelvora sandbox</h1>
<h2>Codes that were sent</h2><table id="codes"></table>
<h2>People</h2><table id="people"></table>
<h2>Accounts at the biller of Clearwater Works</h2><table id="accounts"></table>
<h2>Employees of premium points of sale</h2><table id="employees"></table>
<h2>Sand Dollar accounts of companies</h2><table id="sanddollar"></table>
<h2>Push messages</h2>${pushButtons}
<h2>Device</h2><button data-back>Press the back button</button>
<button data-new>Open the app on a new device</button>
<label>Move to <select id="place"></select></label>
<p><label>Code of <select id="merchant"></select></label> <button data-scan>Hold before the scanner</button></p>
<h2>Faults</h2>
<form id="fault"><input name="match" placeholder="piece of the call, such as sliders" size="34" required>
<input name="delay" type="number" placeholder="delay in ms"><input name="fail" placeholder="status, or offline"><input name="times" type="number" placeholder="times"><button>Add</button></form>
<button data-clear>No faults</button><pre id="faults"></pre>
<script type="module">
const call=(path,method='POST',body)=>fetch('/sandbox/'+path,{method,headers:{'Content-Type':'application/json'},body:body&&JSON.stringify(body)}).then(show)
const rows=(id,list)=>{const t=document.getElementById(id);t.replaceChildren(...list.map(r=>{const tr=t.ownerDocument.createElement('tr');for(const v of Object.values(r)){const td=document.createElement('td');td.textContent=v??'';tr.append(td)}return tr}))}
async function show(){const s=await(await fetch('/sandbox/state')).json();rows('codes',s.codes);rows('people',s.people);rows('accounts',s.billerAccounts);rows('employees',s.employees);rows('sanddollar',s.sandDollarAccounts);faults.textContent=JSON.stringify(s.faults,null,1)
const codes=[...s.merchants.map(m=>[m.name+' ('+m.code+')',m.printed]),...[...s.tickets,...s.sandDollarCodes].map(t=>[t.name,t.printed])]
if(merchant.dataset.codes!==String(codes)){merchant.dataset.codes=String(codes);merchant.replaceChildren(...codes.map(c=>new Option(...c)))}
if(!place.options.length)place.append(...s.places.map(p=>new Option(p.name,p.position)))}
document.addEventListener('click',({target:{dataset:d}})=>{if(d.push)call('push/'+d.push);if('back'in d)call('back');if('new'in d){localStorage.clear();open('/')};if('scan'in d)call('code','POST',{text:merchant.value});if('clear'in d)call('faults','DELETE')})
place.onchange=()=>{const[latitude,longitude]=place.value.split(',').map(Number);call('position','POST',{latitude,longitude,accuracy:8})}
fault.onsubmit=e=>{e.preventDefault();const f=Object.fromEntries(new FormData(fault));call('faults','POST',{match:f.match,delay:+f.delay||undefined,fail:f.fail==='offline'?'offline':+f.fail||undefined,times:+f.times||undefined})}
show();setInterval(show,3000)
</script>`
