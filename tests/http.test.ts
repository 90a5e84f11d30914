/*
 * Pins down how the `main` tag builds addresses and how a reply becomes a value or a
 * `RequestFailed`. No server is involved: `answer` replaces the global `fetch` with one fixed
 * reply, and the calls then run through the real service. The `http` object is shared by the
 * tests, so its token is emptied before each one.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { get, getList, http, main, post, postList, RequestFailed, unread, type Address } from '../src/services/http'
import { BaseURL } from '../src/settings'

/**
 * An address that could not be built has no `url`, which comes out here as `undefined`.
 */
const path = ({ url }: Address) => url?.slice(BaseURL.length)
/**
 * A new `Response` is made for each call, because a body can be read only once and some tests send
 * several requests.
 */
const answer = (body: string, status = 200, type = 'application/json') =>
  vi.stubGlobal(
    'fetch',
    vi.fn(async () => new Response(body, { status, headers: { 'Content-Type': type } })),
  )

beforeEach(() => {
  http.token = ''
})

// Values are encoded by where they stand. In a path, signs such as ":" and "@" stay while "/"
// becomes %2F; after the "?" of the template "&" and "+" are encoded too. A ".." is refused
// because URL resolution would turn a/../b into b.
test.each([
  ['a value is one segment', main`a/${'x/y?z#%'}/b`, 'a/x%2Fy%3Fz%23%25/b'],
  ['signs that a path may hold stay', main`a/${"12:30@$&'()*+,;="}`, "a/12:30@$&'()*+,;="],
  ['a query value is encoded whole', main`a?key=${'fish & chips+'}&page=${0}`, 'a?key=fish%20%26%20chips%2B&page=0'],
  ['a "?" inside a value opens no query', main`a/${'?'}/${'&'}`, 'a/%3F/&'],
  ['a missing query value is empty', main`a?key=${undefined}`, 'a?key='],
  ['a dot segment would name another path', main`a/${'..'}/b`, undefined],
  ['so would a missing id', main`a/${undefined}`, undefined],
])('%s', (_, address, expected) => expect(path(address)).toBe(expected))

test('an address that cannot be built sends nothing and fails like a call without an answer', async () => {
  answer('true')
  await expect(get(main`wallet/${'.'}`)).rejects.toMatchObject({ status: 0 })
  expect(fetch).not.toHaveBeenCalled()
})

test('the token header is empty, not absent, and read when the request goes out', async () => {
  answer('{}')
  await get(main`a`)
  // Changed between the two calls, so the second header shows that the token is not fixed at the
  // first use.
  http.token = 'abc'
  await post(main`a`, { left: undefined, none: null })
  const [first, second] = vi.mocked(fetch).mock.calls.map(([, init]) => init!)
  expect(first!.headers).toEqual({ AuthRegToken: '' })
  expect(second!.headers).toMatchObject({ AuthRegToken: 'abc' })
  // JSON drops a field that is `undefined` but keeps `null`, so only `null` can tell the server to
  // empty something.
  expect(second!.body).toBe('{"none":null}')
})

test('calls wait for a token request that is under way, whether it succeeds or not', async () => {
  answer('1')
  let fail = () => {}
  const asked = new Promise((_, reject) => (fail = () => reject(new Error())))
  http.awaitToken = () => asked
  const reply = get(main`a`)
  // Gives pending promise callbacks a turn, so that a `get` which did not wait would have had the
  // chance to call `fetch`.
  await Promise.resolve()
  expect(fetch).not.toHaveBeenCalled()
  fail()
  await expect(reply).resolves.toBe(1)
  // The hook before each test resets only the token; this function would otherwise stay on the
  // shared object.
  http.awaitToken = undefined
})

// Three of these fail with status 200, so a caller cannot take a 200 in the failure as a sign of
// success. `unread` excuses a body that is not JSON, but not a page of HTML.
test.each([
  ['a refusal brings its words', '{"message":"No"}', 409, {}, { status: 409, data: { message: 'No' } }],
  ['a page of HTML is no answer', '<html>Sign in</html>', 200, {}, { status: 200 }],
  ['not even where the reply is not read', '<html>Sign in</html>', 200, unread, { status: 200 }],
  ['an empty reply is none where it is read', '', 200, {}, { status: 200 }],
])('%s', async (_, body, status, options, failure) => {
  answer(body, status)
  await expect(get(main`a`, options)).rejects.toMatchObject(failure)
})

// Nulls vanish from records and from lists of records, but in a list with figures the slot is kept
// as `undefined`: without it, 25.1 would move from the second place to the first.
test.each([
  ['a field', '{"a":null,"b":{"c":null,"d":0}}', { b: { d: 0 } }],
  ['a record of a list', '[null,{"a":[null]}]', [{ a: [] }]],
  ['a figure, which keeps its place', '{"position":[null,25.1]}', { position: [undefined, 25.1] }],
])('null counts as missing: %s', async (_, body, read) => {
  answer(body)
  // The strict comparison tells a missing field from one that is `undefined`, which `toEqual`
  // would let pass.
  await expect(get(main`a`)).resolves.toStrictEqual(read)
})

test('where all of a reply is null, a list is empty, and a record could not be read', async () => {
  answer('null')
  await expect(getList(main`a`)).resolves.toEqual([])
  await expect(postList(main`a`, {})).resolves.toEqual([])
  await expect(get(main`a`)).rejects.toEqual(new RequestFailed(200))
  // a request that changes something may have succeeded, so it does not fail without a readable reply
  await expect(post(main`a`, {})).resolves.toBeUndefined()
})

test('an empty or plain reply is fine where nobody reads it, and no answer is status 0', async () => {
  answer('done')
  await expect(get(main`a`, unread)).resolves.toBeUndefined()
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError()))
  await expect(get(main`a`)).rejects.toEqual(new RequestFailed(0))
})

test('a call that is never answered ends, also where a phone takes no notice of its signal', async () => {
  // The argument is evaluated before the one-time value is set, so the inner call still reaches
  // the real `timeout` and gives a signal that aborts after 5 ms.
  vi.spyOn(AbortSignal, 'timeout').mockReturnValueOnce(AbortSignal.timeout(5))
  // This promise never settles and ignores the signal, so `get` has to end the wait by itself.
  vi.stubGlobal('fetch', () => new Promise(() => {}))
  await expect(get(main`a`)).rejects.toEqual(new RequestFailed(0))
})
