/*
 * Answers lookups about companies, categories and channels, and tells whether a company is among a
 * user's favourites. Nothing here changes the town. Company routes find their company through
 * companyOf and answer 404 if there is none, while questions about favourites need a person from
 * personOf as well.
 */
import { routes } from '../../src/services/routes.ts'
import { personOf, refuse, type Server } from '../access.ts'
import { channelPictures, channelVideos, publicChannels } from '../town/channels.ts'
import { categories, type Offer } from '../town/companies.ts'
import { categoryRecord } from '../town/directory.ts'
import { scene } from '../town/pictures.ts'

/** What the app looks up before it follows a link: names, channels, and whether the user may go there. */
export function linkRoutes({ town, main }: Server) {
  const companyOf = (id: string) => town.companies.find((company) => company.id === id)

  main.get('/mobileApp/commCustId/:id', (c) => {
    const company = companyOf(c.req.param('id'))
    return company ? c.json({ message: company.name }) : refuse(c, 'There is no such company.', 404)
  })
  main.get('/mobileappext/categories/mobile/:id', (c) => {
    const category = categories.find(({ id }) => id === c.req.param('id'))
    if (!category) return refuse(c, 'There is no such category.', 404)
    return c.json(categoryRecord(category, town.companies))
  })

  // a company that sends something wants to be a favourite first
  const sends: Record<string, Offer> = {
    graphicCoupon: 'advertisements',
    staticCoupon: 'coupons',
    pushNotifications: 'notifications',
  }
  // The pattern admits just the three keys of sends, which is why the lookup below can assert a
  // value. A new kind of list has to be added in both places.
  main.get('/mobileappext/notifications/:list{graphicCoupon|staticCoupon|pushNotifications}/:endUserId/:id', (c) => {
    const person = personOf(town, c)
    const company = companyOf(c.req.param('id'))
    if (!person) return refuse(c, 'Not your account.', 403)
    if (!company) return refuse(c, 'There is no such company.', 404)
    // Being a favourite settles the answer before offers are looked at. Otherwise staticCoupon,
    // for example, gives pleasemakeFAV if the company offers coupons, else UNFAV.
    if (person.favourites.includes(company.id)) return c.json({ message: 'FAV' })
    return c.json({ message: company.offers.includes(sends[c.req.param('list')]!) ? 'pleasemakeFAV' : 'UNFAV' })
  })
  main.get(routes.getcommcustfavstatus, (c) => {
    const person = personOf(town, c)
    // The company itself is not looked up, so an id outside the favourites gives false, known or
    // not.
    return person ? c.json(person.favourites.includes(c.req.param('commCustId'))) : refuse(c, 'Not your account.', 403)
  })

  for (const [route, items] of [
    [routes.getAllCustomerIndividualImageChannelData, channelPictures],
    [routes.getAllCustomerserviceChannelDataWithchannel, channelVideos],
  ] as const)
    main.get(route, (c) => {
      const company = companyOf(c.req.param('commCustId'))
      return company ? c.json(items(company)) : refuse(c, 'There is no such company.', 404)
    })
  main.get(routes.GETPublichChanneldata, (c) => {
    // Searches the channels of all companies, since the request is read for a channel id alone.
    const channel = town.companies.flatMap(publicChannels).find(({ id }) => id === c.req.param('publicChannelId'))
    return channel ? c.json(channel) : refuse(c, 'There is no such channel.', 404)
  })
  const payable = [routes.commcustdetailsbyidforscanndpay, routes.commcustdetailsbyidforscanndpaypremium]
  main.on('GET', payable, (c) => {
    // Without a type in the path the channel for scanAndPay is meant.
    const wanted = c.req.param('type') ?? 'scanAndPay'
    const company = companyOf(c.req.param('commCustId'))
    if (!company) return refuse(c, 'There is no such company.', 404)
    // A company without an account leaves sandDollarIdentifier undefined, and JSON drops that key;
    // a missing channel is sent as null instead.
    return c.json({
      commCustName: company.name,
      commCustImage: { filePath: scene(company.name) },
      sandDollarIdentifier: town.accounts.find(({ commCustId }) => commCustId === company.id)?.identifier,
      publicChannel: publicChannels(company).find(({ type }) => type === wanted) ?? null,
    })
  })
}
