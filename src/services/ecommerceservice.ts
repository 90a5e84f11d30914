import { cart } from './shop/cart'
import { catalogue } from './shop/catalogue'
import { checkout } from './shop/checkout'
import { orders } from './shop/orders'
import { wishlist } from './shop/wishlist'

/** The shop. */
export const ecommerceService = { ...catalogue, ...cart, ...checkout, ...orders, ...wishlist }
