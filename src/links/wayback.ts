import { backToImageChannel } from '../areas/channels/media/wayback'
import type { Marks } from '../shell/back'
import { companyPages, goToCompanyPage, type CompanyPage } from '../shell/companypages'
import { current, stepBack } from '../shell/go'
import { preferences } from '../shell/preferences'

declare module '../shell/preferences' {
  interface Preferences {
    /** "entered" on a screen that a link of a coupon, of an advertisement or of a notification opened */
    FullCouponPage: string
    FullGraphiPage: string
    FullNotificationsPage: string
  }
}

/** On screens that such a link opened, their own ways back do not hold, because back leads to the link. */
export const followedLink: Marks = {
  FullCouponPage: 'entered',
  FullNotificationsPage: 'entered',
  FullGraphiPage: 'entered',
}

/**
 * The way back from a screen that a link opened: one step from a payment; else to the image channel or the company's
 * page if one lies on the way; else, and from that page itself, to the list with the link.
 */
export const backToLink = (list: () => unknown) => () => {
  if (current.pays) return stepBack()
  if (current.name === 'customerdetails') return list()
  if (preferences.ImageChannelFullPage === 'entered') {
    preferences.ImageChannelFullPage = 'exit'
    return backToImageChannel()
  }
  const passesCompany =
    preferences.IndivudualCommcustId &&
    preferences.ImageChannelFullPage === 'exit' &&
    !companyPages.includes(current.name as CompanyPage)
  return passesCompany ? goToCompanyPage(preferences.IndivudualCommcustId, 'customerdetails') : list()
}
