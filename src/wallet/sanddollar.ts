import { shallowReactive } from 'vue'
import { rounded } from '../rules/money'
import { paymentservice, type SandDollarAccount } from '../services/paymentservice'
import { walletservice } from '../services/walletservice'
import { log } from '../shell/log'
import { loaded, whileOpen } from '../shell/screen'
import { user } from '../shell/session'
import type { UserWords } from './userwords'

/** A linked account with what it holds. */
export interface AccountBalance extends SandDollarAccount {
  balance: number
}

/** The user's Sand Dollar accounts, and the balances in the order in which they arrive; one that fails is left out. */
export function accountsWithBalances() {
  const here = whileOpen()
  const balances = shallowReactive<AccountBalance[]>([])
  const accounts = loaded(async () => {
    const linked = await here(paymentservice.getsanddollaraccounts())
    for (const account of linked)
      here(paymentservice.getsanddollaraccountwalletbal(account.id)).then(
        ({ balance }) => balances.push({ ...account, balance: Number(balance) }),
        () => log.error('a balance is missing'),
      )
    return linked
  })
  return { accounts, balances }
}

/** The number that a text begins with; an empty one is none. */
const decimal = (value: unknown) => parseFloat(String(value))

/** How much Sand Dollar people may move whose documents are not approved. */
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
    /** Resolves once all that can be known is known; what failed is asked for again. */
    ready: () => Promise.all([asked.ready(), words.ready()]),
    /**
     * Whether the user may go on, or may move so much more. A limit that cannot be had holds nobody up; what was moved
     * so far must be known where money is to follow.
     */
    allows(more?: number) {
      if (words.approved || limit === undefined) return true
      if (moved === undefined) return more === undefined
      return limit >= rounded(moved + (more ?? 0))
    },
  }
}
