import type { ImageChannelItem } from '../../src/services/customer/company'
import type { PublicChannel } from '../../src/services/records'
import type { Company, Offer } from './companies'
import { termsOf } from './merchants'
import { chargesOf } from './payables'
import { link } from './links'
import { banner, picture } from './pictures'
import { shopStatus } from './shops'

const kinds: [offer: Offer, type: string, name: string, more?: Partial<PublicChannel>][] = [
  ['text', 'Text', 'About us'],
  ['donations', 'Donate', 'Donations'],
  ['bills', 'BillPayment', 'Pay a bill'],
  ['billsElsewhere', 'BillPayment', 'Pay a bill', { thirdPartyPayment: true }],
  ['scanAndPay', 'scanAndPay', 'Scan and Pay'],
  ['premiumScanAndPay', 'prescanAndPay', 'Scan and Pay'],
  ['events', 'EventReg', 'Events', { ticketCost: 15 }],
  ['shop', 'ecommerce', 'Shop'],
  ['coupons', 'shareChannel', 'Tell a friend'],
  ['chat', 'Social', 'Follow us', { channelType: 'default', channelPosition: '1', link: 'https://example.com' }],
  [
    'appPage',
    'appPageGlobalLink',
    'Stay the night',
    {
      linkType: 'internal',
      linkValue: link('imagechannel-', { c: 'k24', t: 'default', l: 'Pictures', i: 'k24images' }),
    },
  ],
  [
    'restrictedCredits',
    'appPageGlobalLink',
    'About credits',
    { linkType: 'external', linkValue: 'https://example.com' },
  ],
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
      channelImage: { filePath: picture(name) },
      informationText: `<p>Welcome to <b>${company.name}</b>.</p>`,
      ...(name === 'Scan and Pay' && termsOf(company)),
      ...chargesOf(company, type),
      ...(type === 'ecommerce' && shopStatus(company.id)),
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
