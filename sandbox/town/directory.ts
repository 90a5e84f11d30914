import type { Category } from '../../src/services/records'
import type { categories, Company } from './companies'
import { banner, picture } from './pictures'

/** A category with the company that advertises in it. */
export function categoryRecord({ id, name }: (typeof categories)[number], companies: Company[]): Category {
  const advertiser = companies.find(({ categoryId }) => categoryId === id)!
  return {
    id,
    categoryName: name,
    categoryDesc: `${name} in The Bahamas`,
    filePath: picture(name),
    type: 'internal',
    bannerLink: `customerdetails({'ID':'${advertiser.id}'})`,
    bannerImagePath: banner(`Meet ${advertiser.name}`),
  }
}
