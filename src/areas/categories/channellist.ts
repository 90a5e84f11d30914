/*
 * Sets up a searchable list of the companies that offer the channel type named in the page's
 * parameters. The type and the device's place are read once on opening, and companySearch then
 * calls the request below with its current term, order and page number. A tapped row goes straight
 * to openChannel.
 */
import { reactive } from 'vue'
import { respell } from '../../rules/texts'
import { categoriesService, type ChannelCompany } from '../../services/categoriesservice'
import { logged } from '../../services/logged'
import { context } from '../../shell/context'
import { paramsOf, setTitle } from '../../shell/go'
import { locateOnce, whereDeviceIs } from '../../shell/position'
import { companySearch } from '../../ui/companysearch'
import { openChannel } from './channelentry'

/** The companies that offer one type of channel; a tap opens that channel, not the company's page. */
export function channellist() {
  const { type = '' } = paramsOf('appapgechannelslistpage')
  const place = whereDeviceIs()
  void locateOnce({ enableHighAccuracy: true })
  if (context.Apppagechannelname) setTitle(context.Apppagechannelname)

  const search = companySearch<ChannelCompany, { layout: 'grid' | 'list'; sought: 'companies' | 'products' }>({
    choices: { layout: 'grid', sought: 'companies' },
    limit: 300,
    emptiedIsAfresh: true,
    respell,
    speech: { prompt: 'Try saying Company Name only', tells: true, anyLength: true },
    // Only 'DistanceOrder' sorts by distance; any other order falls back to the normalized company
    // name. Both run ascending, so the nearest company or the first name leads.
    request: ({ term, order }, page) =>
      logged(
        categoriesService.Getcommcustlistbychanneltype({
          type,
          place,
          page,
          order: 'asc',
          orderBy: order === 'DistanceOrder' ? 'distance' : 'commCustNameNormalized',
          searchKey: term,
        }),
      ),
  })

  return reactive({
    search,
    /** Only lists of shops offer a search for products. */
    hasProducts: type === 'mcommerce',
    clickedonsectionitem: openChannel,
  })
}
