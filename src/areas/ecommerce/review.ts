/*
 * Collects stars, text and photos for a product in one form and sends them together as a review.
 * Photos are taken one at a time and held in the form as data URLs until then. Sending needs at
 * least one field to be filled in, and ends in a message whether it worked or not.
 */
import { reactive } from 'vue'
import { camera, type PictureOptions } from '../../platform/camera'
import { ecommerceService } from '../../services/ecommerceservice'
import { alert } from '../../shell/dialogs'
import { changeText } from '../../shell/failures'
import { paramsOf } from '../../shell/go'
import { once } from '../../shell/screen'
import { serverText } from '../../shell/texts'
import { fieldErrors } from '../../ui/fielderrors'

/** The user's review of a product, with photos. It stays in the form after it was sent. */
export function review() {
  const { companyid = '', productid = '' } = paramsOf('mcommproreviewrating')
  const form = reactive({ rating: 0, title: '', text: '', photos: [] as string[] })

  // One filled field is enough: a rating of 4 alone passes, as does a single photo. The list of
  // photos is judged by its length, because even an empty array counts as true.
  const { errors, check } = fieldErrors(() => ({
    form: Object.values(form).some((given) => (Array.isArray(given) ? given.length : given))
      ? ''
      : 'Please choose the stars, or write something',
  }))

  async function addPhoto(from: PictureOptions['from']) {
    const picture = await camera.takePicture({ from, quality: 75 })
    // Without a picture nothing is added. The prefix turns the bare base64 text into an address
    // that an image can show.
    if (picture) form.photos.push(`data:image/jpeg;base64,${picture}`)
  }
  const reviewsubmit = once(async () => {
    if (!check()) return
    const { rating, title, text, photos } = form
    try {
      // An empty title or text is sent as undefined, but the rating goes out even if it is still
      // 0.
      await ecommerceService.productreview({
        companyId: companyid,
        productId: productid,
        rating,
        reviewTitle: title || undefined,
        reviewContent: text || undefined,
        reviewImgBytes: photos,
      })
    } catch (reason) {
      // The form keeps its content, so the user can try again without writing the review a second
      // time.
      return alert(changeText(reason, 'Your review may have been sent all the same.', 'Your review could not be sent.'))
    }
    await alert(await serverText('productReviewSuccMsg', 'Thank you for your review.'))
  })

  return reactive({
    form,
    errors,
    takephoto: () => addPhoto('camera'),
    choosephoto: () => addPhoto('library'),
    // Removes by position, so `place` must be the photo's current index; the photos after it move
    // up by one.
    dropPhoto: (place: number) => form.photos.splice(place, 1),
    reviewsubmit,
  })
}
