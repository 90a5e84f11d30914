import { openPicker } from '../shell/dialogs'
import PicturePreview from './PicturePreview.vue'

/** Shows a picture large until the user closes it. */
export const previewPicture = (picture: string) => openPicker(PicturePreview, { picture, title: 'Picture' })
