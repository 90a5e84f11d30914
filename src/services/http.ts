import { BaseURL, EcommerceBaseURL, VoterBaseURL } from '../settings'

/** A finished address; without a `url` if one of its values cannot stand in an address. */
export interface Address {
  readonly url?: string
  /** The address without its values, which all calls of one kind share */
  readonly kind?: string
}

/** Why a request failed: the reply's status and parsed body, or status 0 where no answer arrived. */
export class RequestFailed extends Error {
  constructor(
    readonly status: number,
    readonly data?: { message?: string; type?: string } & Record<string, unknown>,
  ) {
    super(status ? `the server answered ${status}` : 'no answer from the server')
  }
}

type Value = string | number | boolean | null | undefined

/** One path segment: letters, digits, "-._~", sub-delimiters, ":" and "@" stay as they are. */
const segment = (text: string) =>
  encodeURIComponent(text).replace(/%(24|26|2B|2C|3A|3B|3D|40)/g, (code) => decodeURIComponent(code))

const addressUnder =
  (base: string) =>
  (pieces: TemplateStringsArray, ...values: Value[]): Address => {
    let url = base + pieces[0]
    let inQuery = pieces[0]!.includes('?')
    for (const [index, value] of values.entries()) {
      const text = value == null ? '' : String(value)
      // a browser resolves dot segments even when they are encoded, and a missing id would name another record
      if (!inQuery && (value == null || text === '.' || text === '..')) return {}
      const next = pieces[index + 1]!
      url += (inQuery ? encodeURIComponent(text) : segment(text)) + next
      inQuery ||= next.includes('?')
    }
    return { url, kind: base + pieces.join(':') }
  }

/** Addresses on the three servers: a value is encoded as one path segment, or behind "?" as one query value. */
export const main = addressUnder(BaseURL)
export const voter = addressUnder(VoterBaseURL)
export const shop = addressUnder(EcommerceBaseURL)

type Names<Route extends string> = Route extends `${string}:${infer Name}/${infer Rest}`
  ? Name | Names<Rest>
  : Route extends `${string}:${infer Name}`
    ? Name
    : never

/** A route of `routes.ts` with its names filled in; values that it does not name follow as the query. */
export function fill<Route extends string>(
  route: Route,
  values: Record<Names<Route>, string | number> & Record<string, string | number>,
): Address {
  const query = Object.keys(values).filter((name) => !route.split('/').includes(`:${name}`))
  const whole = route.slice(1) + query.map((name, place) => `${place ? '&' : '?'}${name}=:${name}`).join('')
  // fixed pieces and names take turns
  const parts = whole.split(/:(\w+)/)
  const pieces = parts.filter((_, place) => place % 2 === 0)
  const names = parts.filter((_, place) => place % 2)
  return main(pieces as unknown as TemplateStringsArray, ...names.map((name) => values[name]))
}

/** The session's part in every request. */
export const http = {
  /** Sent as `AuthRegToken`: empty until the first token reply. */
  token: '',
  /** Goes up with each token that is taken over, also where the server has only confirmed the old one. */
  tokensTaken: 0,
  /** What calls wait for before they go out: a token request that is under way, or one that has yet to be made. */
  awaitToken: undefined as (() => Promise<unknown>) | undefined,
  /** Asks for another token after a refused call that reads, whose kind it gets; else has the next call wait for one. */
  renewToken: undefined as ((kind?: string) => Promise<unknown>) | undefined,
}

export interface CallOptions {
  /** The reply is not read, so an empty or plain one is a success too. */
  unread?: boolean
  /** Part of obtaining a token, so it must not wait for one. */
  forToken?: boolean
  /** Changes nothing, so that it may be sent twice */
  reads?: true
  /** What counts where the reply is null */
  otherwise?: unknown
}
export const unread = { unread: true } as const
export const forToken = { forToken: true } as const

/** Milliseconds after which a call counts as unanswered; fewer for a token, because all other calls wait for it. */
const REPLY_WAIT = 90_000
const TOKEN_WAIT = 20_000

async function request(method: string, address: Address, body: unknown, options: CallOptions) {
  if (!address.url) throw new RequestFailed(0)
  if (!options.forToken) await http.awaitToken?.().catch(() => {})
  const { token, tokensTaken } = http
  let reply = await sendOnce(method, address.url, body, options)
  if ([401, 403].includes(reply.answer.status) && !options.forToken) {
    const mayRepeat = method === 'GET' || options.reads
    if (http.tokensTaken === tokensTaken) await http.renewToken?.(mayRepeat ? address.kind : undefined)
    if (mayRepeat && http.token !== token) reply = await sendOnce(method, address.url, body, options)
  }
  const data = readReply(reply.answer, reply.text, options.unread) ?? options.otherwise
  // null tells no more than an empty reply; but what was sent may have been done all the same
  if (data === undefined && method === 'GET' && !options.unread) throw new RequestFailed(reply.answer.status)
  return data
}

function sendOnce(method: string, url: string, body: unknown, options: CallOptions) {
  const headers: Record<string, string> = { AuthRegToken: http.token }
  if (body !== undefined) headers['Content-Type'] = 'application/json'
  return exchange(
    url,
    { method, headers, body: body === undefined ? undefined : JSON.stringify(body) },
    options.forToken ? TOKEN_WAIT : REPLY_WAIT,
  )
}

/** Sends one request and reads the whole text of its reply; fails if that takes longer than `wait` milliseconds. */
async function exchange(url: string, init: RequestInit, wait: number) {
  // a request to a service without an address would go to the phone itself
  if (!url.startsWith('http')) throw new RequestFailed(0)
  const limit = AbortSignal.timeout(wait)
  const call = fetch(url, { ...init, signal: limit }).then(async (answer) => ({ answer, text: await answer.text() }))
  // on a phone, requests do not end at the signal
  const silence = new Promise<never>((_, reject) => limit.addEventListener('abort', reject))
  return Promise.race([call, silence]).catch(() => {
    throw new RequestFailed(0)
  })
}

/**
 * Removes the null fields of a reply, so that defaults take their place. Lists of records lose their null entries too;
 * lists of figures, such as a position, keep every place.
 */
function withoutNulls(value: unknown): unknown {
  if (value === null) return undefined
  if (typeof value !== 'object') return value
  if (Array.isArray(value)) {
    const entries = value.map(withoutNulls)
    return entries.some((entry) => !Number.isNaN(Number(entry)))
      ? entries
      : entries.filter((entry) => entry !== undefined)
  }
  const fields = Object.entries(value).filter(([, field]) => field !== null)
  return Object.fromEntries(fields.map(([name, field]) => [name, withoutNulls(field)]))
}

function readReply(answer: Response, text: string, plainIsFine = false): unknown {
  let data: unknown
  let isJson = true
  try {
    data = withoutNulls(JSON.parse(text))
  } catch {
    isJson = false
  }
  if (!answer.ok) throw new RequestFailed(answer.status, isJson ? (data as RequestFailed['data']) : undefined)
  // a page instead of data comes from something between the app and its server
  const page = /^\s*</.test(text) || answer.headers.get('Content-Type')?.includes('text/html')
  if (!isJson && (page || !plainIsFine)) throw new RequestFailed(answer.status)
  return data
}

function send<T>(method: string, address: Address, body: unknown, options: CallOptions = {}) {
  const reply = request(method, address, body, options) as Promise<T>
  // a caller may ignore the reply; one that reads it still sees the failure
  reply.catch(() => {})
  return reply
}

/** Each sends one request and gives the parsed reply; any status but 2xx and any unreadable reply rejects. */
export const get = <T = unknown>(address: Address, options?: CallOptions) => send<T>('GET', address, undefined, options)
export const del = <T = unknown>(address: Address, options?: CallOptions) =>
  send<T>('DELETE', address, undefined, options)
export const post = <T = unknown>(address: Address, body?: object, options?: CallOptions) =>
  send<T>('POST', address, body, options)
export const put = <T = unknown>(address: Address, body?: object, options?: CallOptions) =>
  send<T>('PUT', address, body, options)

/** A POST that only reads, such as a search: after a new token it is sent again, as a GET is. */
export const ask = <T>(address: Address, body?: object, options?: CallOptions) =>
  post<T>(address, body, { ...options, reads: true })

/** The same for a list, which is empty where the server has none. */
export const getList = <T>(address: Address, options?: CallOptions) => get<T[]>(address, { ...options, otherwise: [] })
export const postList = <T>(address: Address, body?: object) => ask<T[]>(address, body, { otherwise: [] })

/** Asks an outside service for JSON; the token never leaves for it, and nothing it sends is run. */
export async function getOutside<T>(url: string, query: Record<string, string | number> = {}): Promise<T> {
  const question = new URLSearchParams(Object.entries(query).map(([key, value]) => [key, String(value)])).toString()
  const reply = await exchange(question ? `${url}?${question}` : url, {}, REPLY_WAIT)
  return readReply(reply.answer, reply.text) as T
}

/** Sends a form to an outside service, which knows the app by a key of its own. */
export async function postOutside<T>(url: string, form: Record<string, string>, key: string): Promise<T> {
  const headers = { Authorization: `Bearer ${key}` }
  const reply = await exchange(url, { method: 'POST', headers, body: new URLSearchParams(form) }, REPLY_WAIT)
  return readReply(reply.answer, reply.text) as T
}
