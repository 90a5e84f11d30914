import { shallowReactive, shallowRef } from 'vue'
import type { Id } from '../../rules/ids'
import { readAmount, rounded } from '../../rules/money'
import { paymentservice, type SandDollarAccount } from '../../services/paymentservice'
import { walletservice } from '../../services/walletservice'
import { listen } from '../../shell/events'
import { log } from '../../shell/log'
import { latest, loaded, whileOpen } from '../../shell/screen'
import { user } from '../../shell/session'
import type { UserWords } from './userwords'

/** A linked account with what it holds. */
export interface AccountBalance extends SandDollarAccount {
  balance: number
}

/** What an account holds; no number where the server names none, as for one that was never used. */
export const balanceOf = async (id: Id) => readAmount((await paymentservice.getsanddollaraccountwalletbal(id)).balance)

/**
 * The user's Sand Dollar accounts, and their balances in the order in which they arrive; one that fails is left out.
 * All are loaded again after a payment.
 */
export function accountsWithBalances() {
  const newest = latest()
  const balances = shallowRef<AccountBalance[]>([])
  let arrived: Promise<unknown> = Promise.resolve()
  const accounts = loaded(async () => {
    const linked = await newest(paymentservice.getsanddollaraccounts())
    const known = shallowReactive<AccountBalance[]>([])
    balances.value = known
    arrived = Promise.all(
      linked.map((account) =>
        balanceOf(account.id).then(
          (balance) => known.push({ ...account, balance }),
          () => log.error('a balance is missing'),
        ),
      ),
    )
    return linked
  })
  listen('settled', accounts.load)

  /** Waits for balances that are loading, and loads missing ones again; for use after a tap. */
  async function ready() {
    await accounts.ready()
    await arrived
    if (balances.value.length === accounts.data.value?.length) return
    await accounts.load()
    await arrived
  }
  return { accounts, balances, ready }
}

/** The number at the start of a text; NaN for an empty one. */
const decimal = (value: unknown) => parseFloat(String(value))

/** The limit on how much Sand Dollar users without approved documents may move. */
export function sandDollarLimit(words: UserWords) {
  const here = whileOpen()
  let limit: number | undefined
  let moved: number | undefined
  const asked = loaded(async () => {
    limit = decimal((await here(walletservice.getsanddollarkycsetting())).limit)
    const { credit, debit } = await here(walletservice.getsanddollarkyclimit(user()!.id))
    moved = decimal(credit) + decimal(debit)
  })
  return {
    /** Resolves when all requests have ended; failed ones are repeated first. */
    ready: () => Promise.all([asked.ready(), words.ready()]),
    /**
     * Whether the user may move `more`, or may go on at all. A limit that could not be loaded stops nobody, but the
     * amount moved so far must be known before money moves.
     */
    allows(more?: number) {
      if (words.approved || limit === undefined) return true
      if (moved === undefined) return more === undefined
      return limit >= rounded(moved + (more ?? 0))
    },
    /** Whether `allows` has refused for lack of documents, and not because a request failed */
    isCertain: () => words.known && !Number.isNaN((limit ?? NaN) + (moved ?? NaN)),
  }
}
