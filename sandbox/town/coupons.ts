/*
 * Gives each owner a list of coupons and advertisements, kept in town.coupons under the id of the
 * owner's record. The list is built from the two offer tables the first time somebody asks for it,
 * and later arrivals go in front of it. couponsOf is the way in for reading and for receiveCoupon,
 * so the opening set is in place before anything is added.
 */
import type { GraphicCoupon, StaticCoupon } from '../../src/services/couponservice.ts'
import type { Company } from './companies.ts'
import { link, toPicture, toPlatformCoupons, toTill } from './links.ts'
import { poster } from './pictures.ts'
import { inSeconds, newId, type Town } from './town.ts'

/** A coupon (SC) or an advertisement (GC); each kind has link fields of its own. */
export type TownCoupon = StaticCoupon & GraphicCoupon

/**
 * The target is the name of the company that the offer points to, looked up among the companies
 * when the list is built.
 */
type Offer = [title: string, linkType: string, link: string, target?: string]

const coupons: Record<string, Offer[]> = {
  all: [
    ['Weekend deals', 'internal', link('commcustlist-', { id: 'c1' }), 'Conch Corner'],
    ['New in town', 'external', 'where you are'],
  ],
  'Conch Corner': [
    ['Two for one', 'external', 'https://example.com'],
    ['Free fritters', 'none', ''],
    ['Stay the night', 'internal', "customerdetails({'ID':'k23'})"],
  ],
  'Goat Pepper Grill': [
    ['Hot lunch', 'internal', toPlatformCoupons],
    ['Cold switcha', 'internal', toTill('k4')],
    ['Catch of the day', 'internal', toPicture],
  ],
}
const advertisements: Record<string, Offer[]> = {
  all: [
    [
      'Meet the market',
      'internal',
      link('imagechannel-', { c: 'k1', t: 'default', l: 'Pictures', i: 'k1images' }),
      'Mangrove Market',
    ],
    ['Find your way', 'external', 'where you are'],
  ],
  'Rushin Parade Company': [
    ['Rushin Parade', 'internal', link('commcustevents-', { c: 'k43', ch: 'k43events', n: 'Events', t: '' })],
    ['Catch of the day', 'internal', toPicture],
  ],
  'Conch Corner': [
    ['Conch season', 'external', 'https://example.com'],
    ['Sunset music', 'none', ''],
  ],
}

/** The fields in which a kind of coupon holds its link. */
export const linkFields = (type: TownCoupon['type'], linkType: string, value: string) =>
  type === 'SC'
    ? { staticNotificationLinkType: linkType, staticNotificationLink: value }
    : { graphicNotificationLinkType: linkType, graphicNotificationLink: value }

/** What everybody has received when they look for the first time. */
function first(companies: Company[]): TownCoupon[] {
  // An offer without a target passes undefined here, finds no company and so leaves paCommCustId
  // undefined.
  const named = (name: string | undefined) => companies.find((company) => company.name === name)
  // A sender that is no company's name, such as all, falls back to the id all and the platform's
  // name. The place counts within one sender, so the first offer of each gets the offset -86,000
  // seconds and the second -172,000.
  const listed = (type: TownCoupon['type'], sent: Record<string, Offer[]>, platform: string) =>
    Object.entries(sent).flatMap(([sender, offers]) =>
      offers.map(([title, linkType, value, target], place) => ({
        id: newId('g'),
        couponId: newId('s'),
        type,
        commCustId: named(sender)?.id ?? 'all',
        commCustName: named(sender)?.name ?? platform,
        title,
        couponURL: poster(title),
        receivedDtTime: inSeconds(-(place + 1) * 86_000),
        paCommCustId: named(target)?.id,
        paCommCustName: target,
        ...linkFields(type, linkType, value),
      })),
    )
  return [...listed('SC', coupons, 'Platform Coupons'), ...listed('GC', advertisements, 'Platform Advertisements')]
}

/** The coupons and advertisements of a person or a device, by the id of its record. */
export function couponsOf(town: Town, owner: string) {
  const list = town.coupons.get(owner) ?? first(town.companies)
  // Storing the list keeps the new ids the same at the next look. Callers get the stored array
  // itself, so what they change in it stays changed.
  town.coupons.set(owner, list)
  return list
}

/** Whatever somebody is sent or wins goes into their lists. */
export function receiveCoupon(
  town: Town,
  owner: string,
  coupon: Omit<TownCoupon, 'id' | 'title'> & { title?: string },
) {
  // The order of the spread matters: a title in the coupon replaces the default one, while the new
  // id comes last and wins over anything passed in.
  couponsOf(town, owner).unshift({ title: `From ${coupon.commCustName}`, ...coupon, id: newId('g') })
}
