/*
 * Sets up the form that exchanges credits for Sand Dollar or back. The `type` parameter picks a
 * direction, which supplies the texts and the request, and the shared form from `moving` is given
 * the tests, the rate, the request and the way to read its reply. Once the user's words have
 * loaded, a user who is not active is kept from the form.
 */
import { reactive, ref } from 'vue'
import { figure, money, readAmount } from '../../rules/money'
import { fillText } from '../../rules/texts'
import { transferCreditsService, type ConversionResult } from '../../services/transfercreditsservice'
import { walletservice } from '../../services/walletservice'
import { walletBalance } from '../../shell/balance'
import { context } from '../../shell/context'
import { goBackTo, paramsOf } from '../../shell/go'
import { whileOpen } from '../../shell/screen'
import { user } from '../../shell/session'
import { withholdFromSuspended } from '../../shell/suspension'
import { serverText, serverTexts } from '../../shell/texts'
import { covers, moving, type Way } from './moving'

type Send = Way<ConversionResult>['send']
/**
 * What both requests have in common. Each direction adds the account's device number itself,
 * because the account receives in one and sends in the other.
 */
const exchangeOf = ({ amount, fee, account }: Parameters<Send>[0]) => ({
  endUserId: user()!.id,
  amtToExchg: amount,
  kwFees: fee,
  cardId: account.id,
})

/** The two directions: their texts, and what the server is asked to do. */
const directions: Record<'kvtosd' | 'sdtokv', { rate: string; success: string; send: Send }> = {
  kvtosd: {
    rate: 'kvttosdexchangesettingmessage',
    success: 'transfersuccmessage',
    send: (move) =>
      transferCreditsService.kvtosandconv({ ...exchangeOf(move), receiverDeviceNo: move.account.deviceNo }),
  },
  sdtokv: {
    rate: 'sdtokvtexchangesettingmessage',
    success: 'sdtokvtransfersucc',
    send: (move) => transferCreditsService.sdtokv({ ...exchangeOf(move), senderDeviceNo: move.account.deviceNo }),
  },
}

/** What users without approved documents are told before credits are exchanged for Sand Dollar. */
const beforeApproval = {
  amtgreaterthanzero: 'Selected amount should be more than zero',
  atleastselectoneacc: 'Please Select atleast one account to proceed',
  amountlargerformvalid: "Please check the available KVT balance.You don't have enough balance amount to convert",
}

/** Converts between the credits and one of the user's Sand Dollar accounts. */
export function convert() {
  const { type, id } = paramsOf('kvtosdconv')
  const here = whileOpen()
  // Any other `type`, even a missing one, counts as the way from Sand Dollar to credits.
  const toSand = type === 'kvtosd'
  const direction = directions[toSand ? 'kvtosd' : 'sdtokv']
  const Wallet = walletBalance()
  // The key of the success text depends on the direction, so just the one that can be needed is
  // asked for.
  const texts = serverTexts({
    [direction.success]: '$AMT was converted.',
    amtgreaterthanzero: 'Please enter an amount greater than zero.',
    atleastselectoneacc: 'Please select at least one account.',
    amountlargerformvalid: 'The amount is larger than your balance allows.',
  })

  const form = moving<ConversionResult>(
    {
      kind: 'KVTOSAND',
      tests: ({ accounts, total, account, held, approved }) => {
        // Both sets hold the same three keys, so the tests below can read either; a key added to
        // one is needed in the other. The special words apply only on the way to Sand Dollar.
        const said = toSand && !approved ? beforeApproval : texts
        // if the balance is not known, the server has to check it
        const inHand = toSand ? (Wallet.value ?? Infinity) : held
        // Each entry pairs a condition that must hold with the words for when it does not.
        return [
          [accounts > 0, 'You need to add any one card before you transfer'],
          [total > 0, said.amtgreaterthanzero],
          [!!account, said.atleastselectoneacc],
          covers(inHand, total, said.amountlargerformvalid!),
        ]
      },
      // none where a credit and a Sand Dollar are worth the same
      rate: async () => {
        const { kvTokenVal, sandDollorTokenVal } = await walletservice.getexchangesettings('KVTOSAND')
        const [credit, sandDollar] = [figure(kvTokenVal), figure(sandDollorTokenVal)]
        if (credit === sandDollar) return ''
        // Asked for after the comparison, since equal values need no words. With values of 1 and
        // 2, both are written into the text by `money`.
        const words = await serverText(direction.rate, 'A credit is worth $KVT, a Sand Dollar $SD.')
        return fillText(words, { $KVT: money(credit), $SD: money(sandDollar) })
      },
      asks: true,
      unit: toSand ? 'KVT' : 'SD',
      // Names the receiver: the account's identifier, or its number if that is empty. It stays
      // undefined until an account is chosen.
      to: (account) => (toSand ? account && (account.identifier || account.actNum) : 'your Kelvora Wallet'),
      send: direction.send,
      // A reply without a readable amount gives undefined, not false, because it does not prove
      // that nothing was exchanged.
      isDone: (reply) => (Number.isNaN(readAmount(reply?.amtExchanged)) ? undefined : true),
      // The amount told is the one the server reports, not the one that was typed.
      words: ({ amtExchanged }) => fillText(texts[direction.success]!, { $AMT: money(amtExchanged) }),
      told: {
        headings: { done: 'Converted', refused: 'Not Converted' },
        done: { 'My Wallet': () => goBackTo('mainwallet') },
      },
    },
    id,
  )

  const suspended = ref(false)
  void here(form.words.ready()).then(() => {
    // The status is looked at only after the words have loaded. If that failed, the form stays
    // open; otherwise every status but 'active' counts as suspended.
    suspended.value = !form.words.failed && context.Userstatus !== 'active'
    if (suspended.value) return withholdFromSuspended(here)
  })

  return reactive({ toSand, form, Wallet, suspended })
}
