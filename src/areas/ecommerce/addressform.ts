import { computed, reactive, shallowRef, watch } from 'vue'
import type { Place } from '../../platform/directions'
import { readAddress } from '../../rules/addresses'
import { shopTime } from '../../rules/dates'
import type { Id } from '../../rules/ids'
import { isEmail } from '../../rules/texts'
import { ecommerceService } from '../../services/ecommerceservice'
import { placeAt } from '../../services/outside'
import type { DeliveryAddress } from '../../services/shop/records'
import { alert } from '../../shell/dialogs'
import { changeText } from '../../shell/failures'
import { locateOnce, notLocated, whereDeviceIs } from '../../shell/position'
import { inTurn, loaded, once, whileOpen } from '../../shell/screen'
import { user } from '../../shell/session'
import { fieldErrors } from '../../ui/fielderrors'
import { followAddress, shipTo } from './checkout'

const within = (text: string, most: number) => !!text.trim() && Math.abs(Number(text)) <= most
/** The whole number at the start of a text, or nothing */
const digits = (text: string | number = '') => String(Number.parseInt(String(text), 10) || '')
/** A mobile number without the signs and blanks that people and phones put into it */
const bare = (phone: string) => phone.replace(/[^\p{L}\p{N}]/gu, '')

/** The fields that a pin fills in */
const placeFields = ['street2', 'city', 'country', 'zip'] as const
type PlaceField = (typeof placeFields)[number]

/** Changes of the user's addresses that are being saved */
export const addressChanges = inTurn()

interface AddressFormSettings {
  /** The shop that delivers there */
  ID: Id
  /** The address to change; without one a new address is made where the device is */
  stored?: DeliveryAddress
  /** Runs after the address was saved, if the screen is still open */
  saved: () => unknown
  /** Runs after it could not be saved */
  failed?: () => unknown
}

/** An address that a pin on a map fills in as far as the geocoder knows it; all of it can be typed as well. */
export function addressForm({ ID, stored, saved, failed }: AddressFormSettings) {
  const me = user()!
  const here = whileOpen()
  const place = stored?.location?.map(Number)
  const storedAt = place?.length === 2 && place.every(Number.isFinite) ? (place as Place) : undefined
  const pin = shallowRef(storedAt ?? whereDeviceIs())

  /** The pin's coordinates; those of a stored address have four decimals, as the server keeps them. */
  const coordinates = () => {
    const [latitude = '', longitude = ''] = pin.value.map((value) => (stored ? value.toFixed(4) : String(value)))
    return { latitude, longitude }
  }
  const form = reactive({
    street1: stored?.street1 ?? '',
    street2: stored?.street2 ?? '',
    city: stored?.city ?? '',
    zip: digits(stored?.zip),
    country: stored?.country ?? '',
    ...coordinates(),
    userName: stored?.userName ?? me.endUserName ?? '',
    phone: digits(stored?.phone ?? me.mobileNum),
    endUserEmail: stored?.endUserEmail ?? me.endUserEmailAddr ?? '',
  })

  /** What the pin has filled in. Its next place may replace that, but nothing that was typed or stored. */
  const filled: Partial<Record<PlaceField, string>> = {}
  const isFilled = (field: PlaceField) => form[field] === filled[field]

  /** The address at the pin, if there is one that somebody could be sent to */
  const found = loaded(async () => {
    const place = await placeAt(...pin.value)
    const address = place && readAddress(place)
    return { address: address?.street2 && address.city ? address : undefined }
  })
  const atPin = computed(() => found.data.value?.address)
  function fillIn(mayFill: (field: PlaceField, value: string) => boolean) {
    for (const field of placeFields) {
      const value = atPin.value?.[field]
      if (value !== undefined && mayFill(field, value)) form[field] = filled[field] = value
    }
  }
  watch(atPin, () => fillIn((field) => !form[field] || isFilled(field)), { flush: 'sync' })

  function movePin(to: Place) {
    pin.value = to
    Object.assign(form, coordinates())
    void found.load()
  }
  const typedPlace = () => `${form.latitude},${form.longitude}`
  // a device that is located only now: an address at 0,0 would lie in the sea
  if (!stored) watch(whereDeviceIs, (there) => typedPlace() === '0,0' && movePin(there))
  /** Where the pin goes back to: the stored place, or that of the device, unless another one was chosen meanwhile. */
  async function locate() {
    if (storedAt) return storedAt
    const before = typedPlace()
    if (!whereDeviceIs().some(Boolean)) await here(locateOnce({ timeout: 10_000, enableHighAccuracy: true }))
    if (typedPlace() !== before) return undefined
    const there = whereDeviceIs()
    if (there.some(Boolean)) return there
    await alert(notLocated)
    return undefined
  }
  /** The pin goes where a typed latitude and longitude say. */
  function placeTyped() {
    const { latitude, longitude } = coordinates()
    const isNew = form.latitude !== latitude || form.longitude !== longitude
    if (isNew && within(form.latitude, 90) && within(form.longitude, 180))
      movePin([Number(form.latitude), Number(form.longitude)])
  }

  const { errors, check } = fieldErrors(() => ({
    street1: form.street1.trim() ? '' : 'Please enter the number of the flat, house or block',
    street2: form.street2.trim() ? '' : 'Please enter the street',
    city: form.city.trim() ? '' : 'Please enter the city',
    zip: /^\d+$/.test(form.zip.trim()) ? '' : 'Please enter a PO box in digits',
    country: form.country ? '' : 'Please choose a country',
    latitude: within(form.latitude, 90) ? '' : 'Please enter a latitude from -90 to 90',
    longitude: within(form.longitude, 180) ? '' : 'Please enter a longitude from -180 to 180',
    userName: form.userName.trim() ? '' : 'Please enter the full name',
    phone: /^\d{1,13}$/.test(bare(form.phone)) ? '' : 'Please enter a mobile number of up to 13 digits',
    endUserEmail: isEmail(form.endUserEmail) ? '' : 'Please enter an e-mail address',
  }))

  /** Sends the address, and resolves with the server's id of it. */
  async function send(address: Omit<DeliveryAddress, 'id'>) {
    if (!stored) return (await ecommerceService.UseraddressValidation(address)).data.id
    await ecommerceService.puteditaddress(stored.id, { ...address, id: stored.id })
    return stored.id
  }

  const save = once(async () => {
    placeTyped()
    // an address of the user's own needs no look-up, which may take minutes
    if (placeFields.some((field) => !form[field] || isFilled(field))) await here(found.ready())
    if (!check()) return stored ? undefined : alert('all fields are mandatory')
    // street and city still name the place where the pin stood before
    if (found.failed.value && (isFilled('street2') || isFilled('city')))
      return alert('The address at the pin could not be found out. Please check your connection and try again.')
    const { latitude, longitude, ...typed } = form
    const address = {
      ...typed,
      zip: Number(form.zip),
      phone: Number(bare(form.phone)),
      endUserEmail: form.endUserEmail.trim(),
      street2: form.street2.trim(),
      city: form.city.trim(),
      state: '',
      endUserId: me.id,
      commCustId: ID,
      location: stored ? [latitude, longitude] : [latitude, longitude].map(Number),
      status: 'active',
      createdDtTime: shopTime(),
    }
    let id: Id
    try {
      id = await addressChanges.change(() => send(address))
    } catch (reason) {
      void failed?.()
      const perhaps = stored
        ? 'This address may have been changed all the same.'
        : 'This may be among your addresses all the same: please look there before you try again.'
      return alert(changeText(reason, perhaps, 'This address could not be saved.'))
    }
    followAddress(ID, { ...address, id })
    // a user who has left may have chosen another address since
    await here(Promise.resolve())
    shipTo(ID, { ...address, id })
    return saved()
  })

  return reactive({
    form,
    pin,
    /** The address at the pin, if there is one; while it is looked up, that of the place before */
    address: atPin,
    /** Whether the form names another place than the pin's */
    differs: computed(() => form.street2 !== atPin.value?.street2 || form.city !== atPin.value.city),
    takeAddress: () => fillIn((_, value) => !!value),
    looking: found.loading,
    failed: found.failed,
    retry: found.load,
    errors,
    locate,
    movePin,
    placeTyped,
    save,
  })
}
export type AddressForm = ReturnType<typeof addressForm>
