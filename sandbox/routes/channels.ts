/*
 * Answers what a company's page asks about its channels: a person's rights there, private
 * channels, chat state and taps. Rights are read from the person's record by company id, and the
 * caller is known by the token. Apart from taps, which are stored in town.taps and read back per
 * person and company, the routes only read.
 */
import type { Context } from 'hono'
import type { PrivateChannel } from '../../src/services/customer/company.ts'
import { routes } from '../../src/services/routes.ts'
import { ownerOf, personOf, refuse, type Server } from '../access.ts'
import type { Person, Right } from '../town/people.ts'
import { picture } from '../town/pictures.ts'

/** What the channels of a company's page ask: who may use them, who is blocked, and how often they were tapped. */
export function channelRoutes({ town, main }: Server) {
  // The result is undefined when the token's owner is no person, for example a device before
  // registration.
  const owner = (c: Context) => town.people.find(({ user }) => user.id === ownerOf(town, c))
  // One of the given rights is enough. A missing person, or a person without an entry for this
  // company, counts as having none.
  const has = (person: Person | undefined, company: string | undefined, ...any: Right[]) =>
    any.some((right) => person?.rights[company!]?.includes(right))

  // administrators, ticket readers and voters
  main.get('/mobileappext/commCustEvents/mobileNum/:number/:commCustId', (c) => {
    const person = owner(c)
    // The number in the path is the one without the dialling code, and it must be the caller's
    // own.
    const own = person?.user.phnNumWithOutCode === c.req.param('number')
    // A caller without the right gets success false with status 200 here, whereas the two routes
    // below refuse with 403.
    return c.json({ success: own && has(person, c.req.param('commCustId'), 'administrator') })
  })
  main.get('/mobileappext/commcusts/:commCustId/eventTicketTraderMember/endUserId/:endUserId', (c) =>
    has(personOf(town, c), c.req.param('commCustId'), 'ticketReader')
      ? c.body(null, 204)
      : refuse(c, 'You do not read tickets here.', 403),
  )
  main.get('/mobileApp/:commCustId/privateChannelMember/endUserId/:endUserId', (c) =>
    has(personOf(town, c), c.req.param('commCustId'), 'voter')
      ? c.json({ data: [{ channelId: `${c.req.param('commCustId')}voters` }] })
      : refuse(c, 'You are no member here.', 403),
  )
  const privateChannel = (commCustId: string, kind: string, channelLabelName: string): PrivateChannel => ({
    id: commCustId + kind,
    commCustId,
    channelLabelName,
    channelImage: { filePath: picture(channelLabelName) },
  })
  main.get('/mobileApp/commcusts/:commCustId/eventTicketTraderChannel', (c) =>
    c.json([privateChannel(c.req.param('commCustId'), 'reader', 'Ticket Reader')]),
  )
  main.get('/mobileApp/:commCustId/privateChannel', (c) =>
    c.json([privateChannel(c.req.param('commCustId'), 'voters', 'Voter Information')]),
  )

  // chat
  main.get(routes.getblockstatusofcommcust, (c) => {
    const person = personOf(town, c)
    if (!person) return refuse(c, 'Not your account.', 403)
    return c.json({ data: { status: person.blockedBy.includes(c.req.param('commCustId')) } })
  })
  main.get(routes.getcommcutchatcountcount, (c) => {
    const person = personOf(town, c)
    if (!person) return refuse(c, 'Not your account.', 403)
    // A company without an entry has nothing unread, so the answer is 0 and not an absent value.
    return c.json({ data: person.unread[c.req.param('commCustId')] ?? 0 })
  })

  // counted taps
  main.get(routes.getAllChannelsCount, (c) => {
    const { endUserId, commCustId } = c.req.param()
    if (!personOf(town, c)) return refuse(c, 'Not your account.', 403)
    return c.json(town.taps.filter((tap) => tap.endUserId === endUserId && tap.commCustId === commCustId))
  })
  main.post('/mobileappext/analytics/functionalComm', async (c) => {
    const tap = await c.req.json<(typeof town.taps)[number]>()
    if (!personOf(town, c, tap.endUserId)) return refuse(c, 'Not your account.', 403)
    // Four ids together make up the key of a tap. An absent id joins as an empty text, so taps
    // without a channel still compare equal.
    const same = ({ endUserId, commCustId, categoryId, publicChannelId }: typeof tap) =>
      [endUserId, commCustId, categoryId, publicChannelId].join()
    // The new tap replaces an earlier one with the same key and moves to the end, so a count
    // inside it is taken as sent and not added up.
    town.taps = [...town.taps.filter((earlier) => same(earlier) !== same(tap)), tap]
    return c.body(null, 204)
  })
}
