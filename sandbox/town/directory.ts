import type { Category } from '../../src/services/records.ts'
import type { categories, Company } from './companies.ts'
import { link, toPowerBill } from './links.ts'
import { banner, picture } from './pictures.ts'

/** Banners of categories that do not lead to the page of a company there */
const banners: Record<string, [title: string, type: string, link: string]> = {
  Utilities: ['Pay your bill', 'internal', toPowerBill],
  Shops: ['Shop the market', 'internal', link('mcommercedashboard-', { c: 'k28' })],
  Entertainment: ['What is on', 'external', 'https://example.com'],
}

/** A category with the company that advertises in it. */
export function categoryRecord({ id, name }: (typeof categories)[number], companies: Company[]): Category {
  const advertiser = companies.find(({ categoryId }) => categoryId === id)!
  const [title, type, bannerLink] = banners[name] ?? [
    `Meet ${advertiser.name}`,
    'internal',
    `customerdetails({'ID':'${advertiser.id}'})`,
  ]
  return {
    id,
    categoryName: name,
    categoryDesc: `${name} in The Bahamas`,
    filePath: picture(name),
    type,
    bannerLink,
    bannerImagePath: banner(title),
  }
}
