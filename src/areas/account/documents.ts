/*
 * Runs the form for a user's identity documents, from loading what the server has to sending a new
 * or changed record. The form opens either empty or filled from the stored record, and that mode
 * steers the checks, the camera settings and the request that is sent. Texts, days and new
 * pictures gather in one reactive object, from which the record is built just before sending.
 * After each attempt the list and the user are loaded again, whether or not it succeeded.
 */
import { computed, reactive, ref } from 'vue'
import { camera, type PictureOptions } from '../../platform/camera'
import { registerService, type KycForm } from '../../services/registerservice'
import { walletservice, type KycRecord } from '../../services/walletservice'
import { ImageBaseURL } from '../../settings'
import { alert, confirm } from '../../shell/dialogs'
import { changeText, failureText } from '../../shell/failures'
import { log } from '../../shell/log'
import { busyWhile, inTurn, loaded, once, whileOpen } from '../../shell/screen'
import { refreshUser, user } from '../../shell/session'
import { fieldErrors } from '../../ui/fielderrors'
import { pickDate } from '../../ui/pickdate'
import { previewPicture } from '../../ui/previewpicture'
import { handedIn } from './handedin'

/**
 * Sent as the document image when a new record has no photo; an update sends null instead.
 */
const PLACEHOLDER = 'img/preview_img.png'

/** A day as the form shows it, with the epoch seconds that are sent. */
interface Day {
  text: string
  seconds: number
}
/**
 * The same names are keys of the form's days, of the record that is sent and of the stored one, so
 * their spelling must match in `filed` and `fill`.
 */
export type DateField =
  'documentIssueDate' | 'documentExpirationDate' | 'supcumentIssueDate' | 'supdocumentExpirationDate'
/**
 * Pictures are sent under these names, but a stored record has them as kycImage, kycSelfieImage
 * and supplementalDocumentImg; `fill` translates.
 */
export type PhotoField = 'documentImage' | 'kycSelfieImg' | 'supDocumentImage'

/**
 * Day first, and getMonth counts from 0: 5 March 2024 becomes '5/3/2024', where storedDay writes
 * '3/5/2024'. Only the seconds are sent, so the two forms never mix on the server.
 */
const pickedDay = (day: Date): Day => ({
  text: `${day.getDate()}/${day.getMonth() + 1}/${day.getFullYear()}`,
  seconds: day.getTime() / 1000,
})
/** Days of a record read in the server's order, month first. */
function storedDay(seconds: number): Day | undefined {
  // The text follows the device's time zone: 86400 seconds give '1/2/1970' in UTC. Zero or a
  // missing value gives no day at all, so the field counts as empty.
  const day = new Date(seconds * 1000)
  return seconds ? { text: `${day.getMonth() + 1}/${day.getDate()}/${day.getFullYear()}`, seconds } : undefined
}

/**
 * `fill` copies exactly these keys from a record, but `filed` lists its fields by hand, so a new
 * text has to be added there too.
 */
const emptyTexts = {
  name: '',
  documentType: '',
  documentIdNumber: '',
  country: '',
  supDocname: '',
  supdocumentType: '',
  textdocumenttype: '',
  supdocumentIdNumber: '',
  supcountry: '',
}
/**
 * Makes new nested objects each time, because the form edits them in place; a shared constant
 * would bring old entries back after a reset.
 */
const emptyForm = () => ({
  texts: { ...emptyTexts },
  days: {} as Partial<Record<DateField, Day>>,
  /** Pictures that were taken for this form, as data URLs */
  photos: {} as Partial<Record<PhotoField, string>>,
  /** Addresses of the pictures that the server has */
  stored: {} as Partial<Record<PhotoField, string>>,
})

/** How a picture is taken: small for a first document from the camera, with the front camera for a first selfie. */
function pictureOptions(field: PhotoField, from: 'camera' | 'library', first: boolean): PictureOptions {
  if (!first || from === 'library') return { from, quality: 75 }
  return field === 'kycSelfieImg' ? { from: 'front camera', quality: 75 } : { from, quality: 75, width: 200 }
}

/**
 * Belongs to the module, not to one form, so a form opened while an earlier one is still sending
 * is locked as well.
 */
const handingIn = inTurn()

/** The identity document and its supplement, which travel together for review. */
export function documents() {
  const here = whileOpen()
  const asking = busyWhile()
  const form = reactive(emptyForm())
  const open = ref<'none' | 'create' | 'update'>('none')
  const KYC = ref('')
  /** The documents that the server has. An empty form is offered only once it is known that there are none. */
  const { data, load, ...list } = loaded(async () => {
    const { id } = user()!
    // Promise.all fails as soon as one request does, so the loader yields all three answers or
    // none.
    const [records, types, supplementTypes] = await Promise.all([
      handedIn(id),
      registerService.KYCDropdown(),
      registerService.SUPDropdown(),
    ])
    return { ...records, types, supplementTypes }
  }, handingIn)

  const { errors, check, clear } = fieldErrors(() => {
    // a photo alone is enough to start with
    const photographed = open.value === 'create' && !!form.photos.documentImage
    // In an update a new photo excuses nothing. The selfie and the supplement are not checked in
    // either mode.
    const missing = (value: unknown) => (value || photographed ? '' : 'Please fill this in')
    return {
      name: missing(form.texts.name.trim()),
      documentType: missing(form.texts.documentType),
      documentIdNumber: missing(form.texts.documentIdNumber.trim()),
      country: missing(form.texts.country),
      documentIssueDate: missing(form.days.documentIssueDate),
      documentExpirationDate: missing(form.days.documentExpirationDate),
    }
  })

  function Reset() {
    Object.assign(form, emptyForm())
    clear()
  }

  async function takePhoto(field: PhotoField, from: 'camera' | 'library') {
    const picture = await here(camera.takePicture(pictureOptions(field, from, open.value === 'create')))
    if (picture) form.photos[field] = `data:image/jpeg;base64,${picture}`
  }

  async function calender(field: DateField, title: string) {
    const now = new Date()
    const past = field === 'documentIssueDate' || field === 'supcumentIssueDate'
    // Issue dates run from 1970 to now, expiry dates from now to 31 December fifty years on (month
    // 11 is December): in 2025 that is 31/12/2075.
    const day = past
      ? await pickDate(title, new Date(1970, 0, 1), now)
      : await pickDate(title, now, new Date(now.getFullYear() + 50, 11, 31))
    if (day) form.days[field] = pickedDay(day)
  }

  const pictureOf = (field: PhotoField) => form.photos[field] ?? form.stored[field]
  async function preview(field: PhotoField) {
    const picture = pictureOf(field)
    if (picture) await previewPicture(picture)
  }

  /** The record in the order in which it is filed; `none` stands for what was not given. */
  function filed(id: KycForm['endUserId'], none: null | undefined, documentImage: string | null): KycForm {
    const { texts, days, photos } = form
    // Text typed for 'others' stays in the form when another type is chosen, but is not sent then.
    const kind = texts.supdocumentType === 'others' ? texts.textdocumenttype : ''
    return {
      name: texts.name.trim(),
      documentType: texts.documentType,
      documentIdNumber: texts.documentIdNumber,
      documentIssueDate: days.documentIssueDate?.seconds ?? none,
      documentExpirationDate: days.documentExpirationDate?.seconds ?? none,
      country: texts.country,
      documentImage,
      kycSelfieImg: photos.kycSelfieImg ?? none,
      endUserId: id,
      ...(open.value === 'update' && { kycStatus: 'pending' }),
      supDocname: texts.supDocname.trim(),
      supdocumentType: texts.supdocumentType,
      supdocumentIdNumber: texts.supdocumentIdNumber,
      supcumentIssueDate: days.supcumentIssueDate?.seconds ?? none,
      supdocumentExpirationDate: days.supdocumentExpirationDate?.seconds ?? none,
      textdocumenttype: kind,
      supcountry: texts.supcountry,
      supDocumentImage: photos.supDocumentImage ?? none,
      supSelfieImg: null,
    }
  }

  // Entries stay in the form; `kycformaa` and `fill` reset it before it opens again.
  function close() {
    open.value = 'none'
    void load()
  }

  /** Sends the documents. The form keeps its content until the server has accepted them. */
  async function send(request: () => Promise<{ message: string }>, refusal: string) {
    let told: string
    try {
      told = (await handingIn.change(request)).message
      open.value = 'none'
    } catch (error) {
      told = changeText(error, 'Your documents may have arrived all the same.', refusal)
    }
    // Runs after a failure too, since the documents may have arrived. The alert comes last, so
    // neither request waits until the user has closed it.
    void load()
    refreshUser().catch(() => log.error('the state of the documents is not known'))
    await alert(told)
  }

  async function RegisterUserKYCNEW() {
    if (!check()) return alert('please enter all mandatory fields')
    const record = filed(user()!.id, undefined, form.photos.documentImage ?? PLACEHOLDER)
    await send(() => registerService.KYCform(record), 'Please attach the proper the Document Image')
  }

  async function UpdatedRegisterUser() {
    if (!check()) return
    const { id } = user()!
    // Must be built before `send`, which sets `open` to 'none': kycStatus is added only while it
    // is 'update'. A null image means that no new picture was taken.
    const record = filed(id, null, form.photos.documentImage ?? null)
    await send(() => registerService.KYCformupdate(id, record), 'Please try again')
  }

  function kycformaa() {
    Reset()
    open.value = 'create'
  }

  function fill(record: KycRecord) {
    Reset()
    for (const key of Object.keys(emptyTexts) as (keyof typeof emptyTexts)[]) form.texts[key] = record[key] || ''
    if (form.texts.textdocumenttype === 'null') form.texts.textdocumenttype = ''
    form.days = {
      documentIssueDate: storedDay(record.documentIssueDate),
      documentExpirationDate: storedDay(record.documentExpirationDate),
      supcumentIssueDate: storedDay(record.supcumentIssueDate),
      supdocumentExpirationDate: storedDay(record.supdocumentExpirationDate),
    }
    const address = (picture?: { filePath: string }) =>
      picture?.filePath ? ImageBaseURL + picture.filePath : undefined
    // Kept apart from `photos`, so these addresses are shown but never sent back as pictures.
    form.stored = {
      documentImage: address(record.kycImage),
      kycSelfieImg: address(record.kycSelfieImage),
      supDocumentImage: address(record.supplementalDocumentImg),
    }
  }

  /** Tells users whose documents were reviewed already, before the form opens again. */
  const kycformupdatessservice = once(async () => {
    let record: KycRecord | undefined
    try {
      // Comes first so that the status asked about below is the current one, not that of the last
      // sign-in or refresh.
      await asking.during(refreshUser())
      const { id, kycStatus } = user()!
      const notice = await here(asking.during(walletservice.KYCstatusapproved(id, kycStatus ?? 'pending')))
      const judged = ['approved', 'onhold', 'fraud'].includes(notice.type)
      if (notice.message && judged && !(await confirm(notice.message))) return
      record = (await here(asking.during(walletservice.KYCRecords(id)))).data?.[0]
    } catch (error) {
      return alert(failureText(error))
    }
    // Without a record there is nothing to update, so the list is loaded again and the form stays
    // shut.
    if (!record) return load()
    fill(record)
    open.value = 'update'
  })

  // The last entry of type KYCStatus wins. Until the answer comes, or if it fails, KYC stays ''
  // and the form is offered.
  registerService.getTransactionEnduser().then(
    (features) => (KYC.value = features.findLast(({ type }) => type === 'KYCStatus')?.status ?? ''),
    () => log.error('no feature switches'),
  )

  return reactive({
    form,
    open,
    /** True while documents are being sent, also from an earlier visit: the form is locked until then. */
    busy: computed(() => asking.on || handingIn.busy),
    ...list,
    load,
    /** Unless the server has switched the feature off */
    offered: computed(() => KYC.value !== 'inactive'),
    hasRecord: computed(() => !!data.value?.hasRecord),
    hasSupplement: computed(() => !!data.value?.hasSupplement),
    chooseprooftype: computed(() => data.value?.types ?? []),
    supchooseprooftype: computed(() => data.value?.supplementTypes ?? []),
    errors,
    kycformaa,
    kycformupdatessservice,
    close,
    takePhoto,
    calender,
    pictureOf,
    preview,
    Reset,
    submit: once(() => (open.value === 'create' ? RegisterUserKYCNEW() : UpdatedRegisterUser())),
  })
}

export type DocumentsForm = ReturnType<typeof documents>
