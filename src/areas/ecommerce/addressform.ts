import { reactive, shallowRef, watch } from 'vue'
import type { Place } from '../../platform/directions'
import { readAddress } from '../../rules/addresses'
import { shopTime } from '../../rules/dates'
import type { Id } from '../../rules/ids'
import { isEmail } from '../../rules/texts'
import { ecommerceService } from '../../services/ecommerceservice'
import { placeAt } from '../../services/outside'
import type { DeliveryAddress } from '../../services/shop/records'
import { alert } from '../../shell/dialogs'
import { failureText } from '../../shell/failures'
import { whereDeviceIs } from '../../shell/position'
import { inTurn, loaded, once, whileOpen } from '../../shell/screen'
import { user } from '../../shell/session'
import { fieldErrors } from '../../ui/fielderrors'
import { followAddress, shipTo } from './checkout'

const within = (text: string, most: number) => !!text.trim() && Math.abs(Number(text)) <= most
/** The whole number with which a text begins, if it does */
const digits = (text: string | number = '') => String(Number.parseInt(String(text), 10) || '')

/** What is on its way to the addresses of the user */
export const addressChanges = inTurn()

interface AddressFormSettings {
  /** The shop that delivers there */
  ID: Id
  /** The address to change; without one a new address is made where the device is */
  stored?: DeliveryAddress
  /** What follows once the server has it, while the screen is open */
  saved: () => unknown
}

/** An address that a pin on a map fills in, but for its number, the recipient, and what the geocoder does not know. */
export function addressForm({ ID, stored, saved }: AddressFormSettings) {
  const me = user()!
  const here = whileOpen()
  const start = (): Place => (stored ? (stored.location.map(Number) as Place) : whereDeviceIs())
  const pin = shallowRef(start())
  let moved = false

  const form = reactive({
    street1: stored?.street1 ?? '',
    zip: digits(stored?.zip),
    country: stored?.country ?? '',
    latitude: '',
    longitude: '',
    userName: stored?.userName ?? me.endUserName ?? '',
    phone: digits(stored?.phone ?? me.mobileNum),
    endUserEmail: stored?.endUserEmail ?? me.endUserEmailAddr ?? '',
  })
  /** What the map alone fills in */
  const place = reactive({
    street2: stored?.street2 ?? '',
    city: stored?.city ?? '',
    area: stored?.street2.split(', ').at(-4) ?? '',
    lines: [] as string[],
  })
  /** The server knows four decimals of an address that was changed. */
  function setCoordinates() {
    const [latitude, longitude] = pin.value.map((value) => (stored ? value.toFixed(4) : String(value)))
    Object.assign(form, { latitude, longitude })
  }
  setCoordinates()

  const found = loaded(async () => readAddress((await placeAt(...pin.value)) ?? { formatted_address: '' }))
  watch(
    found.data,
    (address) => {
      const { zip, country, ...read } = address!
      if (moved || read.street2) Object.assign(place, read)
      // until the pin moves, what is stored or was typed meanwhile stays
      if (zip !== undefined && (moved || !form.zip)) form.zip = zip
      if (country && (moved || !form.country)) form.country = country
    },
    { flush: 'sync' },
  )

  const { errors, check } = fieldErrors(() => ({
    street1: form.street1.trim() ? '' : 'Please enter the number of the flat, house or block',
    zip: /^\d+$/.test(form.zip) ? '' : 'Please enter a PO box in digits',
    country: form.country ? '' : 'Please choose a country',
    latitude: within(form.latitude, 90) ? '' : 'Please enter a latitude from -90 to 90',
    longitude: within(form.longitude, 180) ? '' : 'Please enter a longitude from -180 to 180',
    userName: form.userName.trim() ? '' : 'Please enter the full name',
    phone: /^\d{1,13}$/.test(form.phone) ? '' : 'Please enter a mobile number of up to 13 digits',
    endUserEmail: isEmail(form.endUserEmail) ? '' : 'Please enter an e-mail address',
  }))

  /** Sends the address, and resolves with the server's id of it. */
  async function send(address: Omit<DeliveryAddress, 'id'>) {
    if (!stored) return (await ecommerceService.UseraddressValidation(address)).data.id
    await ecommerceService.puteditaddress(stored.id, { ...address, id: stored.id })
    return stored.id
  }

  const save = once(async () => {
    await here(found.ready())
    if (!check()) return stored ? undefined : alert('all fields are mandatory')
    // what stands there may belong to an earlier place of the pin
    if (found.failed.value && (moved || !stored))
      return alert('The address at the pin could not be found out. Please check your connection and try again.')
    const { latitude, longitude, ...typed } = form
    const address = {
      ...typed,
      zip: Number(form.zip),
      phone: Number(form.phone),
      endUserEmail: form.endUserEmail.trim(),
      street2: place.street2,
      city: place.city,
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
      return alert(failureText(reason, 'This address could not be saved.'))
    }
    followAddress(ID, { ...address, id })
    // whoever has left may have chosen something else since
    await here(Promise.resolve())
    shipTo(ID, { ...address, id })
    return saved()
  })

  return reactive({
    form,
    place,
    pin,
    /** The address at the pin is being looked up, or could not be. */
    looking: found.loading,
    failed: found.failed,
    retry: found.load,
    errors,
    start,
    movePin(to: Place) {
      moved = true
      pin.value = to
      setCoordinates()
      void found.load()
    },
    save,
  })
}
export type AddressForm = ReturnType<typeof addressForm>
