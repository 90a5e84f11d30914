import type { Server } from '../access'
import { categories } from '../town/companies'
import { link } from '../town/links'
import { banner, picture } from '../town/pictures'

type Item = [label: string, linkType: 'internal' | 'external' | 'none', linkValue: string]

/** The home dashboard of a country. */
export function categoriesRoutes({ main }: Server) {
  const section = (sectionType: string, items: Item[], draw = picture) => ({
    sectionType,
    itemsData: items.map(([lableName, linkType, linkValue], place) => ({
      id: `${sectionType}${place + 1}`,
      lableName,
      linkType,
      linkValue,
      havingSubItems: false,
      position: String(place + 1),
      sectionItemImg: { filePath: draw(lableName) },
    })),
  })
  main.get('/mobileApp/dashboardSections/countryCode/:country/registrationType/:type', (c) =>
    c.json([
      section('dashboardHeader', [
        ['Around Me', 'internal', 'around'],
        ['Search', 'internal', 'advancedsearch'],
        ['Weather', 'internal', 'weatherreport'],
      ]),
      section(
        'dasboardSlider',
        ['Weekend deals', 'New in town', 'Rushin Parade'].map((name): Item => [
          name,
          'external',
          'https://example.com',
        ]),
        banner,
      ),
      section(
        'dasboardContent',
        categories.map(({ id, name }): Item => [name, 'internal', link('commcustlist-', { id })]),
      ),
      section('dasboardFooter', [
        ['Home', 'internal', 'categories'],
        ['Wallet', 'internal', 'mainwallet'],
        ['More', 'none', ''],
        ['Coupons', 'internal', 'mycoupons'],
        ['Profile', 'internal', 'profile'],
      ]),
      section('dasboardCircularMenu', [
        ['Scan and Pay', 'internal', 'scanandpay'],
        ['Favourites', 'internal', 'favouritecustomers'],
        ['Surveys', 'internal', 'mysurveys'],
      ]),
    ]),
  )
}
