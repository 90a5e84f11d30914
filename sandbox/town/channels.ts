import type { ImageChannelItem } from '../../src/services/customer/company'
import type { PublicChannel } from '../../src/services/records'
import type { Company, Offer } from './companies'
import { banner } from './pictures'

const kinds: [offer: Offer, type: string, name: string, more?: Partial<PublicChannel>][] = [
  ['text', 'Text', 'About us'],
  ['donations', 'Donate', 'Donations'],
  ['bills', 'BillPayment', 'Pay a bill'],
  ['billsElsewhere', 'BillPayment', 'Pay a bill', { thirdPartyPayment: true }],
]

/** A company's channels. Their ids hold no dash, so that links can carry them. */
export const publicChannels = (company: Company): PublicChannel[] =>
  kinds
    .filter(([offer]) => company.offers.includes(offer))
    .map(([offer, type, name, more]) => ({
      id: company.id + offer,
      name,
      type,
      status: 'yes',
      informationText: `<p>Welcome to <b>${company.name}</b>.</p>`,
      ...more,
    }))

export const channelPictures = (company: Company): ImageChannelItem[] =>
  company.offers.includes('images')
    ? ['Welcome', 'Our team', 'This week', 'Find us'].map((title, place) => ({
        id: `${company.id}image${place + 1}`,
        channelId: `${company.id}images`,
        commCustId: company.id,
        commCustName: company.name,
        channelImage: { filePath: banner(title) },
        position: String(place + 1),
      }))
    : []
