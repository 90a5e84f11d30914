import { computed, reactive, shallowRef } from 'vue'
import type { Id } from '../../rules/ids'
import { http, RequestFailed } from '../../services/http'
import { paymentservice, type SandDollarAccount } from '../../services/paymentservice'
import { alert, openMessage } from '../../shell/dialogs'
import { changeText, failureText, isJudged, isRefusal, serverWords } from '../../shell/failures'
import { preferences, storedRecord } from '../../shell/preferences'
import { loaded, once, whileOpen } from '../../shell/screen'
import { user } from '../../shell/session'
import { fieldErrors } from '../../ui/fielderrors'
import { tellNoAccounts, tellQuoted } from './tell'

/** A new account as the server has opened it; it is the user's once its code was used. */
interface Opened {
  readonly label: string
  readonly walletId: string
  readonly code: string
}

declare module '../../shell/preferences' {
  interface Preferences {
    /** The opened accounts as JSON. The server tells a code only once, so it is kept when the app is closed. */
    OpenedSandDollar: string
  }
}

/** What `OpenedSandDollar` holds. */
const openedAccounts = shallowRef<Record<string, Opened | undefined>>({})

function keep(id: Id, opened?: Opened) {
  openedAccounts.value = { ...openedAccounts.value, [id]: opened }
  preferences.OpenedSandDollar = JSON.stringify(openedAccounts.value)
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
 * Opens Sand Dollar accounts for the user, each under a number that is drawn here. `linked` is called when an account's
 * code was used, `another` when the user gives up an account whose code is refused.
 */
export function newaccount(linked: (id: Id) => unknown, another: () => unknown) {
  const me = user()!
  const here = whileOpen()
  openedAccounts.value = storedRecord('OpenedSandDollar') ?? {}
  const opened = computed(() => openedAccounts.value[me.id])
  const choice = reactive({ metadata: undefined as string | undefined, walletlimitid: undefined as Id | undefined })

  const { errors, check } = fieldErrors(() => ({
    metadata: choice.metadata ? '' : 'Please choose a district',
    walletlimitid: choice.walletlimitid ? '' : 'Please choose how much it may hold',
  }))

  async function openNew() {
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
    const perhaps = 'The account may have been opened all the same, but without its code it cannot be used.'
    await here(opening).catch((error: unknown) => alert(changeText(error, perhaps)))
  }

  /** A refused code may never be accepted, so the user can give up its account and open another. */
  async function tellRefused(error: unknown) {
    const giveUp = 'Open another account'
    const message = { html: failureText(error), buttons: [giveUp, 'Keep this one'], danger: true }
    if ((await here(openMessage(message))) !== giveUp) return
    keep(me.id)
    await another()
  }

  async function linkOpened() {
    const { code, walletId, label } = opened.value!
    let id: Id | undefined
    let accounts: SandDollarAccount[] | undefined
    /** The code was refused for a sign-in that had ended, and that came back only with the list of accounts */
    let tooEarly = false
    const linking = inProgress(async () => {
      try {
        const { data } = await paymentservice.sanddollarauthcode(code, walletId, label, 'parent')
        id = data[0]!.id
      } catch (error) {
        const { token } = http
        // a code that was used is refused, also if its answer was lost: then the account is in the list
        accounts = await paymentservice.getsanddollaraccounts().catch(() => undefined)
        id = accounts?.find(({ actNum }) => actNum === label)?.id
        tooEarly = isRefusal(error) && !isJudged(error) && http.token !== token
        if (id === undefined) throw error
      }
      keep(me.id)
    })
    try {
      await here(linking)
    } catch (error) {
      // a server that has too much to do has not looked at the code, nor has one that wanted a new sign-in first
      const isBusy = error instanceof RequestFailed && [429, 503].includes(error.status)
      if (isBusy || tooEarly || (!isRefusal(error) && !serverWords(error))) return tellQuoted(error)
      return accounts ? tellRefused(error) : tellNoAccounts()
    }
    if (id === undefined) return
    // others can then pay to the account's number; if this fails, the next visit tries again
    paymentservice.pairdeviceidentifier1(id, label, undefined).catch(() => {})
    await linked(id)
  }

  return reactive({
    choice,
    errors,
    opened,
    inProgress,
    /** Forgets the account: its code was used, although the reply was lost. */
    used: () => keep(me.id),
    openNew,
    linkOpened,
  })
}
export type NewAccount = ReturnType<typeof newaccount>
