import { companies } from './customer/companies'
import { company } from './customer/company'
import { payments } from './customer/payments'
import { pointOfSale } from './customer/pointofsale'
import { surveys } from './customer/surveys'

/** Everything about companies: finding them, their pages and channels, paying them, and their staff's point of sale. */
export const customerservice = {
  ...companies,
  ...company,
  ...surveys,
  ...payments,
  ...pointOfSale,
}
