import { computed, reactive, ref } from 'vue'
import { camera, type PictureOptions } from '../../platform/camera'
import { registerService, type KycForm } from '../../services/registerservice'
import { walletservice, type KycRecord } from '../../services/walletservice'
import { ImageBaseURL } from '../../settings'
import { alert, confirm } from '../../shell/dialogs'
import { failureText, noConnection, unanswered } from '../../shell/failures'
import { log } from '../../shell/log'
import { busyWhile, once, whileOpen } from '../../shell/screen'
import { refreshUser, user } from '../../shell/session'
import { pickDate } from '../../ui/pickdate'
import { previewPicture } from '../../ui/previewpicture'

const PLACEHOLDER = 'img/preview_img.png'

/** A day as the form shows it, with the epoch seconds that are sent. */
interface Day {
  text: string
  seconds: number
}
export type DateField =
  'documentIssueDate' | 'documentExpirationDate' | 'supcumentIssueDate' | 'supdocumentExpirationDate'
export type PhotoField = 'documentImage' | 'kycSelfieImg' | 'supDocumentImage'

const pickedDay = (day: Date): Day => ({
  text: `${day.getDate()}/${day.getMonth() + 1}/${day.getFullYear()}`,
  seconds: day.getTime() / 1000,
})
/** Days of a record read in the server's order, month first. */
function storedDay(seconds: number): Day | undefined {
  const day = new Date(seconds * 1000)
  return seconds ? { text: `${day.getMonth() + 1}/${day.getDate()}/${day.getFullYear()}`, seconds } : undefined
}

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

/** The identity document and its supplement, which travel together for review. */
export function documents() {
  const here = whileOpen()
  const loading = busyWhile()
  const form = reactive(emptyForm())
  const open = ref<'none' | 'create' | 'update'>('none')
  const submitted = ref(false)
  const records = ref<KycRecord[]>([])
  const hasSupplement = ref(false)
  const failed = ref(false)
  const KYC = ref('')
  const chooseprooftype = ref<string[]>([])
  const supchooseprooftype = ref<string[]>([])

  const errors = computed(() => {
    const missing = (value: unknown) => (value ? '' : 'Please fill this in')
    return {
      name: missing(form.texts.name.trim()),
      documentType: missing(form.texts.documentType),
      documentIdNumber: missing(form.texts.documentIdNumber.trim()),
      country: missing(form.texts.country),
      documentIssueDate: missing(form.days.documentIssueDate),
      documentExpirationDate: missing(form.days.documentExpirationDate),
    }
  })
  const isValid = () => !Object.values(errors.value).some(Boolean)

  function Reset() {
    Object.assign(form, emptyForm())
    submitted.value = false
  }

  async function takePhoto(field: PhotoField, from: 'camera' | 'library') {
    const picture = await here(camera.takePicture(pictureOptions(field, from, open.value === 'create')))
    if (picture) form.photos[field] = `data:image/jpeg;base64,${picture}`
  }

  async function calender(field: DateField, title: string) {
    const now = new Date()
    const past = field === 'documentIssueDate' || field === 'supcumentIssueDate'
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

  /** The form stays as it is until the server has taken it. */
  async function send(reply: Promise<{ message: string }>, refusal: string) {
    try {
      const { message } = await loading.during(reply)
      open.value = 'none'
      void load()
      refreshUser().catch(() => log.error('the state of the documents is not known'))
      await alert(message)
    } catch (error) {
      await alert(unanswered(error) ? noConnection : refusal)
    }
  }

  const RegisterUserKYCNEW = once(async () => {
    submitted.value = true
    // a photo alone is enough to start with
    if (!isValid() && !form.photos.documentImage) return alert('please enter all manditory  fields')
    const record = filed(user()!.id, undefined, form.photos.documentImage ?? PLACEHOLDER)
    await send(registerService.KYCform(record), 'Please attach the proper the Document Image')
  })

  const UpdatedRegisterUser = once(async () => {
    submitted.value = true
    if (!isValid()) return
    const { id } = user()!
    const record = filed(id, null, form.photos.documentImage ?? null)
    await send(registerService.KYCformupdate(id, record), 'Please try again')
  })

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
    form.stored = {
      documentImage: address(record.kycImage),
      kycSelfieImg: address(record.kycSelfieImage),
      supDocumentImage: address(record.supplementalDocumentImg),
    }
  }

  /** Only who is known to have handed in nothing is offered an empty form. */
  async function load() {
    failed.value = false
    const { id } = user()!
    const all = Promise.all([
      walletservice.KYCRecords(id),
      walletservice.SupRecords(id),
      registerService.KYCDropdown(),
      registerService.SUPDropdown(),
    ])
    try {
      const [identity, supplement, types, supplementTypes] = await here(loading.during(all))
      records.value = identity.data ?? []
      hasSupplement.value = supplement.data?.length > 0
      chooseprooftype.value = types
      supchooseprooftype.value = supplementTypes
    } catch {
      log.error('no documents of the user')
      failed.value = true
    }
  }

  /** Whoever has been judged already hears of it before the documents are opened again. */
  const kycformupdatessservice = once(async () => {
    try {
      await loading.during(refreshUser())
      const { id, kycStatus } = user()!
      const notice = await here(loading.during(walletservice.KYCstatusapproved(id, kycStatus ?? 'pending')))
      const judged = ['approved', 'onhold', 'fraud'].includes(notice.type)
      if (notice.message && judged && !(await confirm(notice.message))) return
      records.value = (await here(loading.during(walletservice.KYCRecords(id)))).data ?? []
    } catch (error) {
      return alert(failureText(error))
    }
    if (!records.value[0]) return
    fill(records.value[0])
    open.value = 'update'
  })

  void load()
  registerService.getTransactionEnduser().then(
    (features) => (KYC.value = features.findLast(({ type }) => type === 'KYCStatus')?.status ?? ''),
    () => log.error('no feature switches'),
  )

  return reactive({
    form,
    open,
    loading,
    /** Unless the server has switched the feature off */
    offered: computed(() => KYC.value !== 'inactive'),
    hasRecord: computed(() => records.value.length > 0),
    hasSupplement,
    failed,
    load,
    chooseprooftype,
    supchooseprooftype,
    errors: computed(() => (submitted.value ? errors.value : undefined)),
    kycformaa,
    kycformupdatessservice,
    close: () => (open.value = 'none'),
    takePhoto,
    calender,
    pictureOf,
    preview,
    Reset,
    submit: () => (open.value === 'create' ? RegisterUserKYCNEW() : UpdatedRegisterUser()),
  })
}

export type DocumentsForm = ReturnType<typeof documents>
