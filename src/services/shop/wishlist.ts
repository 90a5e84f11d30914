/*
 * Manages wishlist folders, their sharing between users and the product lines in them. Sharing
 * takes three steps: `wishlistfolderverify` finds the receiver by number,
 * `wishlistfoldersharepost` offers the folder, and the receiver accepts it with
 * `wishlistsharedfolderput` or refuses it by deleting. Adding a line returns no value, unlike
 * adding to the cart, so the id of a new line has to be read from the line lists before it can be
 * changed or deleted.
 */
import type { Id } from '../../rules/ids'
import { del, get, post, put, shop, unread } from '../http'
import { logged } from '../logged'
import type { Envelope } from '../records'
import type { LineAttribute, ProductItem, Single, WishlistFolder, WishlistLine } from './records'

export const wishlist = {
  // folders
  getwishlistfolders: (endUserId: Id, companyId: Id) =>
    get<Envelope<WishlistFolder>>(
      shop`mobileAppEcommerce/wishlistFolder/companyId/${companyId}/endUserId/${endUserId}`,
    ),
  // A folder made here starts as "own" and "approved", so its maker can use it without the
  // approval that a shared one waits for.
  wishlistfolderpost: (userId: Id, companyId: Id, folderName: string, folderType: string) =>
    logged(
      post<Single<WishlistFolder>>(shop`mobileAppEcommerce/createWishlistFolder`, {
        userId,
        companyId,
        folderName,
        folderType,
        createdBy: 'own',
        status: 'approved',
      }),
    ),
  /** Also refuses a folder that another user shared. */
  wishlistfoldersdelete: (folderId: Id) => del<void>(shop`mobileAppEcommerce/wishlistFolder/${folderId}`, unread),

  // sharing
  /** Whose number it is; fails where nobody has it. */
  wishlistfolderverify: (mobileNum: string) =>
    get<Single<{ id: Id; endUserName: string }>>(shop`mobileAppEcommerce/verifyMobileNum/${mobileNum}`),
  wishlistfoldersharepost: (share: {
    companyId: Id
    /**
     * The `id` that `wishlistfolderverify` returned for the receiver's number.
     */
    userIdToShare: Id
    folderIdToShare: Id
    folderName: string
    folderType: string
    /**
     * The three `sharedBy` fields describe the sender; a shared `WishlistFolder` has fields of the
     * same names, which tell the receiver whose it is.
     */
    sharedByUserId: Id
    sharedByUserName: string
    sharedByMobileNum: string
  }) => logged(post<void>(shop`mobileAppEcommerce/shareFolder`, share, unread)),
  // Called for the receiver: `userId` is the user who accepts, not the one who shared, and `id` is
  // the folder's.
  wishlistsharedfolderput: (userId: Id, companyId: Id, id: Id) =>
    put<void>(shop`mobileAppEcommerce/approveWhishlistFolder`, { userId, companyId, status: 'approved', id }, unread),

  // lines
  getwishlistitemslist: (endUserId: Id, companyId: Id) =>
    get<Envelope<WishlistLine>>(shop`mobileAppEcommerce/wishlist/userId/${endUserId}/companyId/${companyId}`),
  // Looks through the user's whole wishlist in this shop, whatever the folder; the next method
  // narrows the same query to one folder.
  getprodetailsbywishlistidid: (endUserId: Id, companyId: Id, productId: Id) =>
    get<Envelope<WishlistLine>>(
      shop`mobileAppEcommerce/wishlist/userId/${endUserId}/companyId/${companyId}/productId/${productId}`,
    ),
  // The folder is the first argument but the last part of the path.
  getprodetailsbywishlistididbyfolderid: (folderId: Id, endUserId: Id, companyId: Id, productId: Id) =>
    get<Envelope<WishlistLine>>(
      shop`mobileAppEcommerce/wishlist/userId/${endUserId}/companyId/${companyId}/productId/${productId}/folderId/${folderId}`,
    ),
  /** Adds to the line `wishListId`, or makes a new one for 0. */
  postproddetailstwishlist: (
    folderId: Id,
    userId: Id,
    companyId: Id,
    productIds: ProductItem[],
    wishListProductAttributes: LineAttribute[],
    wishListId: Id,
  ) =>
    logged(
      post<void>(
        shop`mobileAppEcommerce/wishlist`,
        { folderId, userId, companyId, wishListId, productIds, wishListProductAttributes },
        unread,
      ),
    ),
  // Needs the line's `wishListId`, not a product or folder id.
  deleteformwishlistlist: (endUserId: Id, wishListId: Id) =>
    del<void>(shop`mobileAppEcommerce/wishList/userId/${endUserId}/wishlistId/${wishListId}`, unread),
  // Mirrors the cart's `putforcartlist`: quantity in the path, cost and attributes in the body
  // under the same keys. The caller passes a cost that matches the new quantity.
  putforwishlistlist: (
    endUserId: Id,
    wishListId: Id,
    quantity: number,
    userCartProductAttributes: LineAttribute[],
    companyId: Id,
    purchaseCost: number,
  ) =>
    put<void>(
      shop`mobileAppEcommerce/updateQuantity/userId/${endUserId}/wishlistId/${wishListId}/quantity/${quantity}`,
      { companyId, purchaseCost, userCartProductAttributes },
      unread,
    ),
}
