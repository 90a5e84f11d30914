import type { Id } from '../../rules/ids'
import type { CommCust } from '../../services/customer/company'
import type { PosChannel } from '../../services/customer/pointofsale'
import { customerservice } from '../../services/customerservice'
import { user } from '../../shell/session'
import { write } from '../../shell/write'

declare module '../../shell/context' {
  interface AppContext {
    /** Whether the company's scan and pay gives cash back and takes contributions */
    ScanandpayCashbackstatus: boolean
    ScanandpayContributestatus: boolean
    /** The point of sale of its staff, and the premium one, each with its categories */
    POSID: Id | undefined
    POSprivatecategories: PosChannel['categories'] | undefined
    PrePOSID: Id | undefined
    PremPOSprivatecategories: PosChannel['categories'] | undefined
  }
}

/** Empties all fields, so that nothing of one company is shown or paid under another. */
export function forgetCompany() {
  write({
    context: {
      CURRENT_CUSTOMER: undefined,
      ScanandpayCashbackstatus: false,
      ScanandpayContributestatus: false,
      POSID: undefined,
      POSprivatecategories: undefined,
      PrePOSID: undefined,
      PremPOSprivatecategories: undefined,
      surveydata: [],
      countofchat: undefined,
    },
  })
}

/** The company's record, as the user or a visitor sees it. */
export async function getCompany(ID: Id) {
  const me = user()
  const record = await (me
    ? customerservice.getCustomerWithFavsadvanceNew(ID, me.id)
    : customerservice.getAllCustomersNewindividual(ID))
  return { ...record, id: record.id ?? ID }
}

/** Writes the fields of the company on show that the screens of its channels read. */
export function showCompany(record: CommCust) {
  const first = (kind: string) => record.publicChannels?.find(({ type }) => type === kind)
  const paid = first('prescanAndPay') ?? first('scanAndPay')
  write({
    context: {
      CURRENT_CUSTOMER: record,
      ScanandpayCashbackstatus: paid?.cashBackRequired === true,
      ScanandpayContributestatus: paid?.contributionModule === true,
    },
  })
}
