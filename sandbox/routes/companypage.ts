/*
 * Serves a company's page and its two kinds of channels. The routes share one wrapper that finds
 * the company by the path's commCustId, answers 404 if there is none, and otherwise sends what the
 * given function makes of it.
 */
import type { Context } from 'hono'
import { routes } from '../../src/services/routes.ts'
import { personOf, refuse, type Server } from '../access.ts'
import type { Company } from '../town/companies.ts'
import { companyPage, imageChannels, serviceChannels } from '../town/companypage.ts'

/** A company's page: its record with menu, contacts and channels, for people and for visitors. */
export function companyPageRoutes({ town, main }: Server) {
  // Returns a handler, so it is called once per route at setup and the lookup happens on each
  // request.
  const ofCompany = (answer: (company: Company) => object) => (c: Context) => {
    const company = town.companies.find(({ id }) => id === c.req.param('commCustId'))
    return company ? c.json(answer(company)) : refuse(c, 'There is no such company.', 404)
  }
  main.get(routes.getAllCustomersNewindividual, ofCompany(companyPage))
  main.get(routes.getCustomerWithFavsadvanceNew, (c) => {
    const person = personOf(town, c)
    if (!person) return refuse(c, 'Not your account.', 403)
    // The handler is made inside the request because its answer depends on the person, and it is
    // called at once with the same context.
    return ofCompany((company) => ({
      ...companyPage(company),
      endUserFav: person.favourites.includes(company.id),
    }))(c)
  })
  main.get(routes.getAllCustomerImageChannelData, ofCompany(imageChannels))
  main.get(routes.getAllCustomerserviceChannelData, ofCompany(serviceChannels))
}
