/*
 * Manages wishlist folders, the sharing of them and the wishes inside, all held in town.folders.
 * Access rests on two checks: personOf for a user's id in the request, and ownFolder for a single
 * folder, which must belong to the caller. Sharing creates a separate folder for the other user
 * with the status 'pending'. It has to be approved before wishes can be added to it or show up in
 * the list of all wishes.
 */
import type { Context } from 'hono'
import type { LineAttribute, ProductItem, WishlistFolder } from '../../src/services/shop/records.ts'
import { ownerOf, personOf, refuse, type Server } from '../access.ts'
import { newId } from '../town/town.ts'
import { wishesOf, type TownFolder } from '../town/wishlists.ts'

/** The wishlists that people keep in the shops and share. */
export function wishlistRoutes({ town, shop }: Server) {
  const foldersOf = (userId: string, companyId: string) =>
    town.folders.filter((folder) => folder.userId === userId && folder.companyId === companyId)
  // The id comes from the path unless a caller passes one from the body. A folder of somebody else
  // is treated like one that does not exist.
  const ownFolder = (c: Context, id = c.req.param('folderId')) =>
    town.folders.find((folder) => folder.id === id && folder.userId === ownerOf(town, c))
  const notYours = (c: Context) => refuse(c, 'Not your wishlists.', 403)

  // folders
  shop.get('/mobileAppEcommerce/wishlistFolder/companyId/:companyId/endUserId/:endUserId', (c) => {
    if (!personOf(town, c)) return notYours(c)
    const data = foldersOf(c.req.param('endUserId'), c.req.param('companyId')).map((folder): WishlistFolder => ({
      ...folder,
      productsInFolder: wishesOf(town, folder),
    }))
    return c.json({ data })
  })
  shop.post('/mobileAppEcommerce/createWishlistFolder', async (c) => {
    const sent = await c.req.json<Omit<TownFolder, 'id' | 'wishes'>>()
    if (!personOf(town, c, sent.userId)) return notYours(c)
    // Names must be unique per user and shop, so the same name may be used again in another shop.
    if (foldersOf(sent.userId, sent.companyId).some(({ folderName }) => folderName === sent.folderName))
      return refuse(c, 'You have a wishlist of this name already.', 409)
    // The id and the empty list follow the spread, so values of these names in the request have no
    // effect.
    const folder: TownFolder = { ...sent, id: newId('f'), wishes: [] }
    town.folders.push(folder)
    return c.json({ data: folder })
  })
  shop.put('/mobileAppEcommerce/approveWhishlistFolder', async (c) => {
    const { id, status } = await c.req.json<{ id: string; status: string }>()
    const folder = ownFolder(c, id)
    if (!folder) return notYours(c)
    // The status is stored as it was sent. Other handlers compare it with exactly 'approved', so
    // any other text keeps the folder closed to new wishes.
    folder.status = status
    return c.json({ message: 'approved' })
  })
  shop.delete('/mobileAppEcommerce/wishlistFolder/:folderId', (c) => {
    const folder = ownFolder(c)
    if (!folder) return notYours(c)
    // The folder is removed from the existing array. Shared copies are folders of their own and
    // stay with their users.
    town.folders.splice(town.folders.indexOf(folder), 1)
    return c.json({ message: 'deleted' })
  })

  // sharing
  shop.get('/mobileAppEcommerce/verifyMobileNum/:mobileNum', (c) => {
    const found = town.people.find(({ user }) => user.mobileNum === c.req.param('mobileNum'))
    // A caller without an owner gets the same refusal whether or not the number exists.
    if (!ownerOf(town, c)) return notYours(c)
    if (!found) return refuse(c, 'Nobody has this number.', 404)
    return c.json({ data: { id: found.user.id, endUserName: found.user.endUserName } })
  })
  shop.post('/mobileAppEcommerce/shareFolder', async (c) => {
    // The three sharedBy fields are gathered in sharer and later spread into the copy, so the
    // recipient's folder tells who shared it.
    const { userIdToShare, folderIdToShare, companyId, folderName, folderType, ...sharer } = await c.req.json<{
      userIdToShare: string
      folderIdToShare: string
      companyId: string
      folderName: string
      folderType: string
      sharedByUserId: string
      sharedByUserName: string
      sharedByMobileNum: string
    }>()
    const folder = ownFolder(c, folderIdToShare)
    // The caller must own the folder and also be named as the one who shares it, so nobody can
    // share under another's name.
    if (!folder || folder.userId !== sharer.sharedByUserId) return notYours(c)
    if (folder.userId === userIdToShare) return refuse(c, 'This wishlist is yours already.', 409)
    // A folder can be shared with the same user once for as long as the copy exists. When the
    // recipient has deleted the copy, it can be shared again.
    if (town.folders.some(({ copyOf, userId }) => copyOf === folder.id && userId === userIdToShare))
      return refuse(c, 'This wishlist was shared already.', 409)
    // Each wish is copied with a new id, so the two folders go separate ways: raising a quantity
    // from 2 to 5 in the original leaves 2 in the copy. The copying is shallow, so the attributes
    // are still the same objects in both and must not be changed in place.
    town.folders.push({
      ...sharer,
      id: newId('f'),
      userId: userIdToShare,
      companyId,
      folderName,
      folderType,
      createdBy: 'shared',
      status: 'pending',
      copyOf: folder.id,
      wishes: folder.wishes.map((wish) => ({ ...wish, wishListId: newId('w') })),
    })
    return c.json({ message: 'shared' })
  })

  // wishes
  const wishes = '/mobileAppEcommerce/wishlist'
  shop.get(`${wishes}/userId/:endUserId/companyId/:companyId`, (c) => {
    if (!personOf(town, c)) return notYours(c)
    // Folders that are still pending are left out, so shared wishes appear here only after
    // approval.
    const approved = foldersOf(c.req.param('endUserId'), c.req.param('companyId')).filter(
      ({ status }) => status === 'approved',
    )
    return c.json({ data: approved.flatMap((folder) => wishesOf(town, folder)) })
  })
  shop.get(`${wishes}/userId/:endUserId/companyId/:companyId/productId/:productId/folderId/:folderId`, (c) => {
    const folder = personOf(town, c) && ownFolder(c)
    return folder ? c.json({ data: wishesOf(town, folder, c.req.param('productId')) }) : notYours(c)
  })
  shop.post(wishes, async (c) => {
    const { folderId, companyId, wishListId, productIds, wishListProductAttributes } = await c.req.json<{
      folderId: string
      companyId: string
      wishListId: string | 0
      productIds: [ProductItem]
      wishListProductAttributes: LineAttribute[]
    }>()
    // The request holds a list, but only its first product is used.
    const [{ productId, quantity, instructionBox }] = productIds
    const folder = ownFolder(c, folderId)
    // A folder that was not found gives undefined here, so one comparison covers both a missing
    // folder and one of another shop.
    if (folder?.companyId !== companyId) return notYours(c)
    if (folder.status !== 'approved') return refuse(c, 'Please approve this wishlist first.', 409)
    const isSold = town.products.some((one) => one.productId === productId && one.companyId === companyId)
    // Written as a negation so that a missing quantity or NaN is refused along with 0 and negative
    // numbers.
    if (!isSold || !(quantity > 0)) return refuse(c, 'This shop does not sell that.', 404)
    const wish = folder.wishes.find((one) => one.wishListId === wishListId)
    // A wishListId of 0 asks for a new wish and skips this check. Any other id must be in this
    // folder and belong to the same product.
    if (wishListId && wish?.productId !== productId) return refuse(c, 'This is not on your wishlist.', 404)
    // The quantity is added, not replaced: 2 on the list and 3 sent make 5. The instructions and
    // attributes of an existing wish stay as they were.
    if (wish) wish.quantity += quantity
    else
      folder.wishes.push({
        wishListId: newId('w'),
        productId: String(productId),
        quantity,
        instructionBox,
        attributes: wishListProductAttributes,
      })
    return c.json({ message: 'saved' })
  })
  shop.delete('/mobileAppEcommerce/wishList/userId/:endUserId/wishlistId/:wishListId', (c) => {
    const { endUserId, wishListId } = c.req.param()
    // The path names no folder, so it is found through the wish, among the folders of this user
    // only. A caller without a right to the account gets the same 404 as for an unknown wish.
    const folder =
      personOf(town, c) &&
      town.folders.find((one) => one.userId === endUserId && one.wishes.some((wish) => wish.wishListId === wishListId))
    if (!folder) return refuse(c, 'This is not on your wishlist.', 404)
    folder.wishes = folder.wishes.filter((wish) => wish.wishListId !== wishListId)
    return c.json({ message: 'deleted' })
  })
}
