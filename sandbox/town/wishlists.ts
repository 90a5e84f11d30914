import type { LineAttribute, WishlistFolder, WishlistLine } from '../../src/services/shop/records.ts'
import { offered } from './shops.ts'
import type { Town } from './town.ts'

interface TownWish {
  wishListId: string
  productId: string
  quantity: number
  attributes: LineAttribute[]
  instructionBox?: string
}

/** A wishlist of one person in one shop. A shared one is its receiver's own copy. */
export interface TownFolder extends Omit<WishlistFolder, 'productsInFolder'> {
  id: string
  userId: string
  companyId: string
  wishes: TownWish[]
  /** The folder of somebody else that it was copied from */
  copyOf?: string
}

export const wishesOf = (town: Town, folder: TownFolder, productId?: string): WishlistLine[] =>
  folder.wishes
    .filter((wish) => !productId || wish.productId === productId)
    .map(({ attributes, ...wish }) => ({
      ...wish,
      ...offered(town, wish.productId),
      wishListProductAttributes: attributes,
    }))
