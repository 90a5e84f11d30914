import { computed, reactive } from 'vue'
import type { Id } from '../../rules/ids'
import { paymentservice } from '../../services/paymentservice'
import { context } from '../../shell/context'
import { alert, openMessage } from '../../shell/dialogs'
import { failureText, isRefusal } from '../../shell/failures'
import { preferences, storedRecord } from '../../shell/preferences'
import { loaded, once, whileOpen } from '../../shell/screen'
import { user } from '../../shell/session'
import { fieldErrors } from '../../ui/fielderrors'
import { tellQuoted } from './tell'

/** A new account as the server has opened it; it is the user's once its code was used. */
interface Opened {
  readonly label: string
  readonly walletId: string
  readonly code: string
}

declare module '../../shell/context' {
  interface AppContext {
    /** The accounts that wait for their codes to be used, by the ids of the users who opened them */
    openedAccounts: Record<string, Opened | undefined>
  }
}
declare module '../../shell/preferences' {
  interface Preferences {
    /** The opened accounts as JSON. The server tells a code only once, so it is kept when the app is closed. */
    OpenedSandDollar: string
  }
}

function keep(id: Id, opened?: Opened) {
  context.openedAccounts = { ...context.openedAccounts, [id]: opened }
  preferences.OpenedSandDollar = JSON.stringify(context.openedAccounts)
}

/** Opens one account at a time, also if the user leaves the screen and comes back meanwhile. */
const inProgress = once((request: () => Promise<unknown>) => request())

/** The kinds of accounts that can be opened. */
export function accountchoices() {
  const tiers = loaded(paymentservice.getwalletlimit)
  const districts = loaded(async () => (await paymentservice.getmetadata()).districts)
  return reactive({ tiers, districts })
}

/**
 * Opens Sand Dollar accounts for the user, each under a number that is drawn here. `linked` gets an account whose code
 * was used; `another` is for whoever gives up one whose code is refused.
 */
export function newaccount(linked: (id: Id) => unknown, another: () => unknown) {
  const me = user()!
  const here = whileOpen()
  context.openedAccounts ??= storedRecord('OpenedSandDollar') ?? {}
  const opened = computed(() => context.openedAccounts?.[me.id])
  const choice = reactive({ metadata: undefined as string | undefined, walletlimitid: undefined as Id | undefined })

  const { errors, check } = fieldErrors(() => ({
    metadata: choice.metadata ? '' : 'Please choose a district',
    walletlimitid: choice.walletlimitid ? '' : 'Please choose how much it may hold',
  }))

  async function pairnewaccount() {
    if (!check()) return
    const label = `KVZ${Math.floor(100_000 + Math.random() * 900_000)}`
    const opening = inProgress(async () => {
      const { walletId, activationCode } = await paymentservice.pairaccount(
        label,
        choice.metadata,
        choice.walletlimitid,
      )
      keep(me.id, { label, walletId, code: activationCode.activationCode })
    })
    await here(opening).catch((error: unknown) => alert(failureText(error)))
  }

  /** A code that the server does not take may never be taken: then it must not stand in the way of another account. */
  async function tellRefused(error: unknown) {
    const giveUp = 'Open another account'
    const message = { html: failureText(error), buttons: [giveUp, 'Keep this one'], danger: true }
    if ((await here(openMessage(message))) !== giveUp) return
    keep(me.id)
    await another()
  }

  async function createidentifer1() {
    const { code, walletId, label } = opened.value!
    let id: Id | undefined
    const linking = inProgress(async () => {
      const { data } = await paymentservice.sanddollarauthcode(code, walletId, label, 'parent')
      id = data[0]!.id
      keep(me.id)
    })
    try {
      await here(linking)
    } catch (error) {
      return isRefusal(error) ? tellRefused(error) : tellQuoted(error)
    }
    if (id === undefined) return
    // others can pay it by its number from now on; if that fails, the next visit does it
    paymentservice.pairdeviceidentifier1(id, label, undefined).catch(() => {})
    await linked(id)
  }

  return reactive({
    choice,
    errors,
    opened,
    inProgress,
    /** The code was used, though no answer said so. */
    used: () => keep(me.id),
    pairnewaccount,
    createidentifer1,
  })
}
export type NewAccount = ReturnType<typeof newaccount>
