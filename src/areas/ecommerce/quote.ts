import type { Id } from '../../rules/ids'
import { eventPage, flurryService } from '../../services/flurryservice'
import { shop, goOn } from './shop'

/** A product without a price; its shop is the one on show, if none is named. */
interface Asked {
  productId: Id
  name: string
  companyId?: Id
}

/** Opens the form that asks a shop for the price of a product; a visitor registers first. `from` is where, for the event. */
export function askForQuote({ productId, name, companyId = shop.ID }: Asked, from: string) {
  flurryService.logEvent(`${name}Request Form - ${from}`, eventPage())
  return goOn('mcommenquireyform', { companyid: companyId, productid: productId, Prodctname: name })
}
