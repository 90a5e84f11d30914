import { onPhone } from './native'
import { askInTurn, tellRefused } from './permission'

export interface PictureOptions {
  from: 'camera' | 'front camera' | 'library'
  /** Percent */
  quality: number
  /** Pixels; without it the picture keeps its size */
  width?: number
}

export const camera = {
  async askPermission() {
    if (!onPhone) return
    const { Camera } = await import('@capacitor/camera')
    await askInTurn(Camera)
  },
  /** A picture as base64 text of a JPEG; none when the user gave none. */
  takePicture: (options: PictureOptions): Promise<string | undefined> =>
    onPhone ? pictureOfPhone(options) : pictureOfBrowser(options),
}

async function pictureOfPhone({ from, quality, width }: PictureOptions) {
  const { Camera, CameraDirection, CameraResultType, CameraSource } = await import('@capacitor/camera')
  const picture = await Camera.getPhoto({
    source: from === 'library' ? CameraSource.Photos : CameraSource.Camera,
    direction: from === 'front camera' ? CameraDirection.Front : CameraDirection.Rear,
    resultType: CameraResultType.Base64,
    correctOrientation: true,
    saveToGallery: false,
    quality,
    width,
  }).catch(async () => {
    if (from !== 'library' && (await Camera.checkPermissions()).camera === 'denied') await tellRefused('camera')
    return undefined
  })
  return picture?.base64String
}

/** A browser on a phone offers its camera, any other one its files. */
async function pictureOfBrowser({ from, quality, width }: PictureOptions) {
  const file = await chosenFile(from)
  const picture = file && (await createImageBitmap(file).catch(() => undefined))
  if (!picture) return undefined
  const scale = width ? Math.min(1, width / picture.width) : 1
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(picture.width * scale)
  canvas.height = Math.round(picture.height * scale)
  canvas.getContext('2d')!.drawImage(picture, 0, 0, canvas.width, canvas.height)
  return canvas.toDataURL('image/jpeg', quality / 100).split(',')[1]
}

function chosenFile(from: PictureOptions['from']) {
  const input = document.createElement('input')
  input.type = 'file'
  input.accept = 'image/*'
  if (from !== 'library') input.setAttribute('capture', from === 'camera' ? 'environment' : 'user')
  // WebKit throws away a field that is not in the page, also while the user still chooses; after a double tap it is the
  // first one that gets the picture
  input.hidden = true
  document.body.append(input)
  return new Promise<File | undefined>((resolve) => {
    input.onchange = () => resolve(input.files?.[0])
    input.oncancel = () => resolve(undefined)
    input.click()
  }).finally(() => input.remove())
}
