import { computed, reactive, ref } from 'vue'
import { feeOf, isCharged } from '../../rules/charges'
import { sameId, type Id } from '../../rules/ids'
import { readCharge, rounded, typedAmount } from '../../rules/money'
import type { SandDollarAccount } from '../../services/paymentservice'
import { transferCreditsService, type ExchangeFees } from '../../services/transfercreditsservice'
import { askForDocuments } from '../../shell/askfordocuments'
import { listen } from '../../shell/events'
import { loaded, whileOpen } from '../../shell/screen'
import { payOnce, settle } from '../../shell/settle'
import { serverTexts } from '../../shell/texts'
import { confirmPayment } from '../../ui/confirmpayment'
import { fieldErrors } from '../../ui/fielderrors'
import { tellResult, type ResultOptions } from '../../ui/paymentresult'
import { accountsWithBalances, sandDollarLimit } from './sanddollar'
import { tell, tellNoAccounts } from './tell'
import { userWords } from './userwords'

/** An amount to move with its fee, and the chosen Sand Dollar account. */
export interface Move {
  amount: number
  /** As the server is told: a text, or the number 0 where nothing is charged */
  fee: string | 0
  total: number
  account?: SandDollarAccount
}

/** The values that a test of the form gets, besides the amounts. */
interface Known extends Move {
  accounts: number
  /** Balance of the chosen account, once it is known */
  held?: number
  /** The user's documents are approved */
  approved: boolean
}

/** A condition, and what to say if it does not hold */
type Test = [holds: boolean, words: string]

/** What differs between the kinds of transfer. */
export interface Way<Reply> {
  kind: ExchangeFees['currency']
  /** The conditions, tested in this order before anything is sent */
  tests: (known: Known) => Test[]
  /** What the amounts are counted in */
  unit: 'KVT' | 'SD'
  /** The receiver, as soon as one is chosen */
  to: (account?: SandDollarAccount) => string | undefined
  /** What the amount is exchanged for, in words; without it nothing is moved */
  rate?: () => Promise<string>
  /** Asks the user to confirm the amounts first */
  asks?: true
  send: (move: Move & { account: SandDollarAccount }) => Promise<Reply>
  isDone: (reply: Reply) => boolean | undefined
  /** What the result says after a success */
  words: (reply: Reply) => string
  told: Pick<ResultOptions, 'headings' | 'done'>
}

/** The form that moves Sand Dollar: between an account and the credits, or from one account to another. */
export function moving<Reply>(way: Way<Reply>, chosenFirst?: Id) {
  const here = whileOpen()
  const words = userWords()
  const limit = sandDollarLimit(words)
  const { accounts, balances, ready } = accountsWithBalances()
  async function askTerms() {
    const [all, rate] = await Promise.all([transferCreditsService.excangeSettings(), way.rate?.()])
    const own = all.find(({ currency }) => String(currency).toUpperCase().includes(way.kind))
    return { fees: [readCharge(own?.convCommision), readCharge(own?.convFixedFee)], rate }
  }
  const terms = loaded(askTerms)
  // they may have changed, which a server refuses
  listen('settled', terms.load)
  const texts = serverTexts({
    billPaymentMessage: '',
    sanddollarkycstatus: 'Moving that much Sand Dollar needs approved identity documents.',
  })

  const amount = ref('')
  const typed = computed(() => typedAmount(amount.value))
  const fees = computed(() => (terms.failed.value ? [NaN] : (terms.data.value?.fees ?? [])))
  const charged = computed(() => isCharged(...fees.value))
  const fee = computed(() => (typed.value.value ? rounded(feeOf(typed.value.value, ...fees.value)) : 0))
  /** Undefined while it is not known what is charged, and no number if that could not be loaded */
  const total = computed(() => (terms.loading.on ? undefined : rounded((typed.value.value ?? 0) + fee.value)))

  const tapped = ref<Id>()
  /** A single account needs no tap, unless it is left after another was chosen. */
  const account = computed(() => {
    const linked = accounts.data.value ?? []
    return linked.length === 1 && tapped.value === undefined
      ? linked[0]
      : linked.find(({ id }) => sameId(id, tapped.value ?? chosenFirst))
  })

  const { errors, check } = fieldErrors(() => ({
    amount: typed.value.value ? '' : 'Please enter an amount',
    account: account.value || !accounts.data.value?.length ? '' : 'Please choose an account',
  }))

  const submit = payOnce(async () => {
    await here(Promise.all([ready(), limit.ready()]))
    // what the form shows now is tested and sent: it takes no changes until the outcome is on show
    if (total.value === undefined || Number.isNaN(total.value)) return
    if (!accounts.data.value) return tellNoAccounts()
    const isWhole = check()
    // the field says itself what is wrong with it
    if (typed.value.problem) return
    const move: Move = {
      amount: typed.value.value ?? 0,
      fee: charged.value ? fee.value.toFixed(2) : 0,
      total: total.value,
      account: account.value,
    }
    const failed = way
      .tests({
        ...move,
        accounts: accounts.data.value?.length ?? 0,
        held: balances.value.find(({ id }) => sameId(id, account.value?.id))?.balance,
        approved: words.approved,
      })
      .find(([holds]) => !holds)
    if (failed) return tell(failed[1])
    if (!isWhole) return
    if (!limit.allows(move.total))
      return limit.isCertain()
        ? askForDocuments(texts.sanddollarkycstatus)
        : tell('How much you may move could not be loaded. Please try again.')
    // not every request names the fee or the rate that was on show, and the server goes by those of now
    const now = await here(askTerms().catch(() => undefined))
    if (JSON.stringify(now) !== JSON.stringify(terms.data.value)) {
      void terms.load()
      return tell('What this costs may have changed. Please look at it, then go on.')
    }
    const { unit } = way
    const to = way.to(move.account)!
    const sent = { amount: move.total, unit, whom: `to ${to}` }
    const pay = () =>
      settle(
        () => way.send({ ...move, account: move.account! }),
        (outcome, stayed) => {
          const done = outcome.is === 'done'
          // emptied, so that a second tap cannot send the same payment again
          if (done) amount.value = ''
          const words = done ? way.words(outcome.reply) : undefined
          return tellResult(outcome, stayed, { ...sent, words, ...way.told })
        },
        { sent, isDone: way.isDone },
      )
    if (!way.asks) return pay()
    await confirmPayment({
      title: 'Is this right?',
      unit,
      to,
      lines: [
        ['Total', move.total],
        ['Amount', move.amount],
        ['Fee', Number(move.fee)],
      ],
      buttons: ['Proceed', 'Cancel'],
      pay,
    })
  })

  return reactive({
    unit: way.unit,
    to: computed(() => way.to(account.value)),
    words,
    texts,
    accounts,
    balances,
    account,
    choose: (id: Id) => (tapped.value = id),
    amount,
    typed,
    errors,
    terms,
    rate: computed(() => (terms.failed.value ? undefined : terms.data.value?.rate)),
    fee: computed(() => (charged.value ? fee.value : undefined)),
    total,
    asks: way.asks,
    submit,
  })
}
export type Moving = ReturnType<typeof moving>

/** Tests a balance, to the cent. One that could not be loaded fails too, with its own message. */
export const covers = (balance = NaN, total: number, words: string): Test =>
  Number.isNaN(balance)
    ? [false, 'Your balance could not be loaded. Please try again.']
    : [rounded(balance) >= total, words]
