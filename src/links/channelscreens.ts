import type { Id } from '../rules/ids'
import type { PublicChannel } from '../services/records'
import { to, type Destination } from './roads'

interface Company {
  id: Id
  commCustName?: string
}
type Channel = Partial<PublicChannel>

const payment = ({ id: commcustid }: Company, { id: publicchannelid, name }: Channel) => ({
  name,
  commcustid,
  publicchannelid,
})
const scanAndPay =
  (TypeofPOS: '' | 'premium') =>
  ({ id: commcustid }: Company, { name }: Channel) =>
    to('scanandpaypage', { name, commcustid, TypeofPOS })

/**
 * What a company's channel opens, by its type, wherever it was tapped: on the company's page, in a list of one type of
 * channel, or as a link. The caller adds the marks for the way back.
 */
export const channelScreens = {
  scanAndPay: scanAndPay(''),
  prescanAndPay: scanAndPay('premium'),
  Donate: (company, channel) => to('Donate', payment(company, channel)),
  BillPayment: (company, channel) =>
    to(
      channel.thirdPartyPayment === true ? 'BillPaymentthirdpartyAccountverify' : 'BillPayment',
      payment(company, channel),
    ),
  EventReg: ({ id: ID }, { id: publicId, name: EventName, ticketCost = '' }) =>
    to('commcustevents', { ID, EventName, publicId, ticketCost }),
  ecommerce: ({ id: commcustid, commCustName: CommCutname }) => to('mcommercedashboard', { commcustid, CommCutname }),
} satisfies Record<string, (company: Company, channel: Channel) => Destination>
