/**
 * Turns lists of label and target into the two side menus, numbering the lines from 1 by their
 * place, with the position as text. The shared groups below are spread into both menus before
 * numbering, so the same line gets a different id in each: Settings is m22 after registration and
 * m11 before. An id therefore identifies a line within one menu, and it shifts when a line is
 * added above.
 */
const menu = (entries: [label: string, link: string][]) =>
  entries.map(([lableName, redirectionLink], place) => ({
    id: `m${place + 1}`,
    lableName,
    redirectionLink,
    position: String(place + 1),
  }))

/**
 * Shown in both menus, so a change here reaches visitors too.
 */
const received: [label: string, link: string][] = [
  ['My Coupons', 'coupons'],
  ['My Advertisements', 'mygraphiccoupons'],
  ['My Polls / Surveys', 'mysurveys'],
]

const directories: [label: string, link: string][] = [
  ['All Entries', 'advancedsearch'],
  ['Around Me', 'around'],
  ['Residential Directory', 'residentialpage'],
  ['Business Directory', 'businessdirectory'],
]

const aboutApp: [label: string, link: string][] = [
  ['Share', 'share'],
  ['About', 'about'],
]

/** The side menu after and before registration: an area that people open from there adds its line. */
export const sideMenu = {
  registered: menu([
    ['Home', 'categories'],
    ['My Home Screen', 'Homecategories'],
    ['My Profile', 'profile'],
    ['My Wallet', 'mainwallet'],
    ['Transfer Credits', 'transfercredits'],
    ['My Favorites', 'favouritecustomers'],
    ...directories,
    ...received,
    ['My Campaigns', 'allcampaigns'],
    ['Campaign Rules', 'campaignrules'],
    ['My Notifications', 'mynotifications'],
    ['My Transactions', 'alltypetransactions'],
    ['My Tickets', 'mytickets'],
    ['My Carts', 'myshoppingcart'],
    ['My Orders', 'orderslistpage'],
    ['Mobile Top-up', 'mobiletopup'],
    ['Settings', 'settings'],
    ...aboutApp,
  ]),
  visitor: menu([
    ['Home', 'categories'],
    ['Register', 'termsconditions'],
    ...directories,
    ...received,
    ['My Notifications', 'mynotifications'],
    ['Settings', 'settings'],
    ...aboutApp,
  ]),
}
