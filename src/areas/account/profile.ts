import { computed, reactive, ref, watch } from 'vue'
import { accountWord, reviewWord } from '../../rules/userstatus'
import { isEmail } from '../../rules/texts'
import type { EndUser } from '../../services/records'
import { camera } from '../../platform/camera'
import { position } from '../../platform/position'
import { eventPage, flurryService } from '../../services/flurryservice'
import { context } from '../../shell/context'
import { alert } from '../../shell/dialogs'
import { failureText } from '../../shell/failures'
import { log } from '../../shell/log'
import { homePlace, watchPosition } from '../../shell/position'
import { busyWhile, once, whileOpen } from '../../shell/screen'
import { refreshUser, user } from '../../shell/session'
import { sendHomeSuspended } from '../../shell/suspension'
import { serverText } from '../../shell/texts'
import { fieldErrors } from '../../ui/fielderrors'
import { birthYearProblem } from './registration'
import { saveProfile } from './saveprofile'

const personal = ['endUserName', 'endUserEmailAddr', 'gender', 'selectedMonth', 'year'] as const
const address = ['address', 'state', 'city', 'postalcode'] as const
const home = [...address, 'position'] as const
const fields = [...personal, ...home, 'radius'] as const
type Field = (typeof fields)[number]

/** Users who have handed in no documents get the same words as those whose review is pending. */
const reviewed = (status?: string) => (status === 'fraud' ? 'Fraud' : reviewWord(status) || 'Pending')

/** The user's profile. Changes are taken over only when the server has saved them. */
export function profile() {
  const here = whileOpen()
  const CurrentUser = reactive<EndUser>({ ...user() })

  const taken = (from: EndUser | undefined, form: readonly Field[]): EndUser =>
    Object.fromEntries(form.map((field) => [field, from?.[field]]))
  /** Takes these fields from the last saved record. */
  const restore = (form: readonly Field[]) => Object.assign(CurrentUser, taken(user(), form))

  const isAsIn = (record: EndUser | undefined) => (field: Field) =>
    String(CurrentUser[field] ?? '') === String(record?.[field] ?? '')
  /** Fields that the user has not changed here follow the record when it is loaded or saved elsewhere. */
  watch(user, (_, before) => restore(fields.filter(isAsIn(before))), { flush: 'sync' })
  /** The changed ones of these fields. The others are not sent: another save with newer values may be under way. */
  function changed(form: readonly Field[]) {
    const isOld = isAsIn(user())
    return taken(
      CurrentUser,
      form.filter((field) => !isOld(field)),
    )
  }

  const tellFailure = (error: unknown) => alert(failureText(error, 'Your changes were not saved. Please try again.'))

  // --- name, address for mail, and birthday
  const editing = ref(false)
  const { errors, check, clear } = fieldErrors(() => ({
    endUserName: CurrentUser.endUserName?.trim() ? '' : 'Please enter your name',
    endUserEmailAddr: isEmail(CurrentUser.endUserEmailAddr) ? '' : 'Please enter your e-mail address',
    year: birthYearProblem(CurrentUser.year),
  }))

  function cancelprofile() {
    restore(personal)
    editing.value = false
    clear()
  }

  const saveprofile = once(async () => {
    if (!check()) return errors.value?.year && alert('You entered wrong year please check once')
    try {
      await saveProfile(changed(personal))
      cancelprofile()
    } catch (error) {
      await tellFailure(error)
    }
  })

  // --- radius of interest
  const savingRadius = busyWhile()
  async function update() {
    const told = serverText('MessageforRadiusofInterest').then((text) => (text ? alert(text) : undefined))
    try {
      await savingRadius.during(saveProfile({ radius: CurrentUser.radius }))
    } catch (error) {
      if (!savingRadius.on) restore(['radius'])
      // a phone may drop a dialog that comes while another is open
      await told
      await tellFailure(error)
    }
  }

  // --- home
  const editingHome = ref(false)
  /** The tick that makes the device's position the user's home */
  const livesHere = ref(false)
  const { locating, notice, change } = homePlace()

  function cancelhomelocation() {
    restore(home)
    editingHome.value = false
    livesHere.value = false
  }
  const savehomelocation = once(async () => {
    const edited = Object.keys(changed(home)) as Field[]
    // these fields name one place, and must not mix with those of another one that was saved on another phone
    const changes = edited.length ? taken(CurrentUser, home) : {}
    // a changed address loses the coordinates of the old one; one that was only completed keeps them
    const isOther = address.some((field) => edited.includes(field) && user()?.[field])
    if (isOther && !livesHere.value) changes.position = [0, 0]
    try {
      await saveProfile(changes)
      cancelhomelocation()
    } catch (error) {
      await tellFailure(error)
    }
  })

  /** Changes the home only after the user has agreed; the tick stays as it was until then. */
  const changeTick = once(async (ticked: boolean) => {
    const position = await change(ticked, {
      take: 'Are you sure you want to use Current location as Home location?',
      leave: 'Are you sure you want to add new address for Home location?',
    })
    if (!position) return
    livesHere.value = ticked
    editingHome.value = true
    const noAddress = Object.fromEntries(address.map((field) => [field, '']))
    Object.assign(CurrentUser, noAddress, { position })
    if (ticked) await saveProfile({ position }).catch(tellFailure)
  })

  // --- what the server says of the account
  async function refresh() {
    await refreshUser()
    if (context.Userstatus === 'inActive') await sendHomeSuspended(here)
  }

  flurryService.logEvent('My Profile', eventPage())
  refresh().catch(() => log.error('the user record could not be refreshed'))
  for (const ability of [camera, position])
    ability.askPermission().catch(() => log.warn('the camera or the position is not permitted'))
  void watchPosition()

  return reactive({
    CurrentUser,
    errors,
    Userstatuss: computed(() => accountWord(context.Userstatus)),
    kycstatusval: computed(() => reviewed(context.kycstatus)),
    supstatusval: computed(() => reviewed(context.supstatus)),
    editing,
    editprofile: () => (editing.value = true),
    cancelprofile,
    saveprofile,
    update,
    editingHome,
    livesHere,
    locating,
    notice,
    edithomelocation() {
      editingHome.value = true
      refreshUser().catch(() => log.warn('the address may have been changed on another phone'))
    },
    cancelhomelocation,
    savehomelocation,
    changeTick,
  })
}

export type Profile = ReturnType<typeof profile>
