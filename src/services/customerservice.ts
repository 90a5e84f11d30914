import { companies } from './customer/companies'
import { company } from './customer/company'
import { surveys } from './customer/surveys'

/** Everything about companies: finding them, their pages and channels, paying them, and their staff's point of sale. */
export const customerservice = {
  ...companies,
  ...company,
  ...surveys,
}
