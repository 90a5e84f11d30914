import { computed, getCurrentScope, onScopeDispose, reactive, ref } from 'vue'
import { followItem } from '../../links/items'
import { sameId, type Id } from '../../rules/ids'
import { eventPage, flurryService } from '../../services/flurryservice'
import type { DashboardItem } from '../../services/records'
import { registerService } from '../../services/registerservice'
import { walletservice } from '../../services/walletservice'
import { walletBalance } from '../../shell/balance'
import { context } from '../../shell/context'
import { confirm } from '../../shell/dialogs'
import { go } from '../../shell/go'
import { log } from '../../shell/log'
import { loadFrame } from '../../shell/menus'
import { preferences } from '../../shell/preferences'
import { loaded, once, whileOpen } from '../../shell/screen'
import { user } from '../../shell/session'
import { sendHomeSuspended } from '../../shell/suspension'
import { serverTexts } from '../../shell/texts'
import { documentsWord, handedIn } from '../account/handedin'
import { sandDollarEntrance } from './entrance'
import { accountsWithBalances } from './sanddollar'
import { tell, tellNoAccounts } from './tell'
import { userWords } from './userwords'

/** Which features the server has switched on; of two entries of a kind the later one counts. */
async function featureSwitches(me: Id) {
  const entries = await registerService.getTransactionEnduser()
  const isOn = (type: string) => entries.findLast((entry) => entry.type === type)?.status === 'active'
  const lists = await walletservice.sanddollarenable().catch(() => undefined)
  const forAll = lists && !lists[0]?.endUsers?.length
  const forMe = lists?.some(({ endUsers }) => endUsers?.some(({ id }) => sameId(id, me)))
  return {
    redemption: isOn('endUserRedemption'),
    scanAndPay: isOn('scanAndPay'),
    promotions: isOn('promotionalCoupon'),
    sandDollar: isOn('sandDollarAccount') && !!(forAll || forMe),
  }
}

/** The wallet: what is in it, and the ways to put credits in, take them out and exchange them. */
export function mainwallet() {
  const me = user()!
  const here = whileOpen()
  const Wallet = walletBalance()
  const words = userWords()
  const entrance = sandDollarEntrance(words)
  const { accounts, balances } = accountsWithBalances()
  const switches = loaded(() => featureSwitches(me.id))
  const documents = loaded(() => handedIn(me.id)).data
  const texts = serverTexts({
    Wallet: '',
    walletpagemesage1: '',
    walletredemptionbuttoninfo: '',
    noSandDollarAccountKVTtoSD: 'Please link a Sand Dollar account first.',
    noSandDollarAccountSDtoKVT: 'Please link a Sand Dollar account first.',
  })
  // emptied at once, because the next message may arrive before this screen closes
  const message = context.notificationMessage
  context.notificationMessage = undefined

  async function hasAccount(otherwise: string) {
    await entrance.waiting.during(accounts.ready())
    // the first one may have been linked since, from a form that was left before the answer came
    if (accounts.data.value?.length === 0) await entrance.waiting.during(accounts.load())
    if (accounts.data.value?.length) return true
    await (accounts.failed.value ? tellNoAccounts() : tell(otherwise))
    return false
  }
  /** Opens one screen at a time, since each may have to wait for the server. */
  const enter = once((way: () => Promise<unknown>) => way())

  /** True while the wallet is being closed. The server is told at once, before the user has confirmed. */
  const closed = ref(false)
  let locking: ReturnType<typeof setTimeout>
  if (getCurrentScope()) onScopeDispose(() => clearTimeout(locking))
  const closeWallet = once(async () => {
    if (closed.value) return
    closed.value = true
    walletservice.walletpinstatus(me.id, true).catch(() => log.error('the server did not close the wallet'))
    if (await here(confirm('Are you sure you want to close your wallet?'))) {
      preferences.STATUS = '0'
      locking = setTimeout(() => go('wallet', {}, { replace: true }), 300)
    } else closed.value = false
  })

  flurryService.logEvent('My Wallet', eventPage())
  loadFrame('mainwallet')
  void here(words.ready()).then(() => {
    // a suspension counts only if the server has just confirmed it
    if (!words.failed && context.Userstatus === 'inActive') return sendHomeSuspended(here)
  })

  return reactive({
    Wallet,
    words,
    documents: computed(() => documentsWord(words.kycstatusval, documents.value?.hasRecord)),
    supplement: computed(() => documentsWord(words.supstatusval, documents.value?.hasSupplement)),
    texts,
    message,
    balances,
    accounts,
    offers: computed(() => switches.data.value),
    switches,
    restricted: computed(() => entrance.restricted.asked.data.value),
    closed,
    closeWallet,
    again: () => go('mainwallet'),
    credits: () => go('paymentform'),
    redeemcredits: () => go('redemmprocess'),
    scanandpay: () => go('scanandpay', { name: 'Scan & Pay' }),
    promotionalcoupon: () => go('promotionalCouponCode'),
    waiting: entrance.waiting,
    sanddollaraccount: () => enter(async () => (await entrance.isWithinLimit()) && go('sanddollaraccount')),
    kvtosd: () =>
      enter(
        async () =>
          (await entrance.creditsAreFree()) &&
          (await hasAccount(texts.noSandDollarAccountKVTtoSD)) &&
          (await entrance.isWithinLimit()) &&
          go('kvtosdconv', { type: 'kvtosd' }),
      ),
    sdtokv: () =>
      enter(
        async () =>
          (await hasAccount(texts.noSandDollarAccountSDtoKVT)) &&
          (await entrance.isWithinLimit()) &&
          go('kvtosdconv', { type: 'sdtokv' }),
      ),
    gotoidentifierpage: (CardId: Id) => go('identiferset', { CardId }),
    regisersanddollarcard: once(entrance.regisersanddollarcard),
    header: computed(() =>
      (context.newlookdashboard ?? []).flatMap(({ sectionType, itemsData }) =>
        sectionType === 'dashboardHeader' ? itemsData : [],
      ),
    ),
    followItem: (item: DashboardItem) => followItem(item),
    gotocompanieslist: () => go('restrictedompanieslist'),
  })
}
