import { ShopOrderStatus } from '../../services/shop/records'
import type { StateName } from '../../shell/states'

const { pending, confirmed, shipped, delivered, cancelled, readyForPickup } = ShopOrderStatus

const captions: Record<number, string> = {
  [pending]: 'Pending',
  [confirmed]: 'Confirmed',
  [shipped]: 'Shipped',
  [delivered]: 'Delivered',
  [cancelled]: 'Cancelled',
  [readyForPickup]: 'Ready for In-store pickup',
}
export const statusText = (status: number) => captions[status] ?? ''

/** The progress of an order; a status that does not belong to its way has no text. */
export function progressOf(status: number, isPickup: boolean) {
  const steps = [pending, confirmed, isPickup ? readyForPickup : shipped, delivered]
  const reached = steps.findIndex((step) => step === status) + 1
  return {
    caption: reached || status === cancelled ? statusText(status) : '',
    steps: reached ? steps.map(statusText) : [],
    reached,
  }
}

export const isFinal = (status: number) => status === delivered || status === cancelled

/** The screens for orders: one pair opened from a shop's account, one from the list of all shops. */
const roads = [
  { list: 'mcommorderlist', order: 'mcommorderdetails', inShop: true },
  { list: 'orderbycomapnypage', order: 'orderdetailspage', inShop: false },
] as const satisfies { list: StateName; order: StateName; inShop: boolean }[]
export const roadOf = (state: string) => roads.find(({ list, order }) => list === state || order === state) ?? roads[0]
