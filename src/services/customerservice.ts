import { companies } from './customer/companies'

/** Everything about companies: finding them, their pages and channels, paying them, and their staff's point of sale. */
export const customerservice = {
  ...companies,
}
