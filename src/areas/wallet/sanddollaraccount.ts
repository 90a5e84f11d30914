/*
 * Drives one screen with four panels: the list of accounts, linking by code, opening a new
 * account, and naming the one just added. `panel` follows the explicit choice in `asked` and
 * otherwise depends on whether there are accounts. Both ways of adding an account end in
 * `tellLinked`, which leads on to the wallet, a conversion or the naming panel. Changes to the
 * accounts go through `showList`, which drops the choice and loads the list again, while balances
 * are fetched one by one and forgotten whenever a payment settles.
 */
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import type { Id } from '../../rules/ids'
import { figure, money } from '../../rules/money'
import { fillText } from '../../rules/texts'
import { paymentservice, type SandDollarAccount } from '../../services/paymentservice'
import { outside } from '../../settings'
import { askForDocuments } from '../../shell/askfordocuments'
import { alert, confirm, openMessage } from '../../shell/dialogs'
import { listen } from '../../shell/events'
import { changeText } from '../../shell/failures'
import { go, goBackTo } from '../../shell/go'
import { busyWhile, loaded, once, whileOpen } from '../../shell/screen'
import { serverTexts } from '../../shell/texts'
import { fieldErrors } from '../../ui/fielderrors'
import { previewPicture } from '../../ui/previewpicture'
import { pictureAddress } from '../../ui/pictures'
import { sandDollarEntrance } from './entrance'
import { newaccount } from './newaccount'
import { balanceOf } from './sanddollar'
import { sandDollarScanner } from './scan'
import { tellQuoted } from './tell'
import { userWords } from './userwords'

/**
 * Stands before the code in a scanned activation text, and is cut off before the code is sent.
 */
const ACTIVATION_CODE = 'nzia:activate/'

/** The accounts, linking one that exists, opening a new one, or giving the account that was just added a name. */
type Panel = 'list' | 'link' | 'create' | 'name'

/**
 * Without an address for pictures the result is falsy, which `showqrcodepreview` checks for. The
 * text is encoded because characters such as "&" would otherwise end the `data` parameter early.
 */
const qrPicture = (text: string, size: string) =>
  outside.qrPictures && `${outside.qrPictures}?data=${encodeURIComponent(text)}&size=${size}`

/** The user's Sand Dollar accounts: what they hold, and how they are added, named and removed. */
export function sanddollaraccount() {
  const here = whileOpen()
  const busy = busyWhile()
  const entrance = sandDollarEntrance(userWords(), busy)
  const texts = serverTexts({
    sanddollaractcreatesucc: 'Your Sand Dollar account is linked.',
    sdacctcreatelimitmessage: 'You can have up to $LIMIT Sand Dollar accounts.',
  })

  // The first callback gets the id of an account that has been opened. The second starts over, and
  // waits for the list first, because `addNewCard` counts the accounts in it.
  const fresh = newaccount(
    (id) => tellLinked(id, true),
    async () => {
      await showList()
      await addNewCard()
    },
  )
  const accounts = loaded(async () => {
    const linked = await here(paymentservice.getsanddollaraccounts())
    // Once the number of the account opened here turns up in the list, `fresh` is told that it has
    // been used, so the opening is not taken up again.
    if (linked.some(({ actNum }) => actNum === fresh.opened?.label)) fresh.used()
    // accounts that were opened here can be paid by their numbers until they have names
    for (const { id, actNum, actMode, canSetupCustomName } of linked)
      if (actMode === 'parent' && canSetupCustomName === true)
        paymentservice.pairdeviceidentifier1(id, actNum, undefined).catch(() => {})
    return linked
  })
  // Undefined means that the user has chosen nothing, and the number of accounts decides.
  const asked = ref<Panel>()
  // While the accounts are still loading their number is undefined and not 0, so the list is
  // shown. Only a loaded, empty list leads to the link panel.
  const panel = computed<Panel>(() => asked.value ?? (accounts.data.value?.length === 0 ? 'link' : 'list'))
  /** Shows the list of accounts, and loads it again. */
  function showList() {
    // Must be cleared, or the chosen panel would stay in front of the list.
    asked.value = undefined
    return accounts.load()
  }
  // an earlier visit has asked for an activation that is still under way
  if (fresh.opened && fresh.inProgress.busy) watch(() => fresh.opened, showList, { once: true })

  // --- one account
  const opened = ref<Id>()
  // The map as a whole marks a period without payments: comparing its identity tells whether a
  // balance was asked for before or after the last one.
  const balances = shallowRef(reactive(new Map<Id, number>()))
  // Loads the balance of the account that was tapped. If a payment settles during the request, the
  // answer lands in the old map, `known` no longer equals `balances.value`, and the loop asks
  // again for the new map.
  async function getwalletbal({ id }: SandDollarAccount) {
    opened.value = id
    try {
      let known
      do {
        known = balances.value
        known.set(id, figure(await here(busy.during(balanceOf(id)))))
        // once more if money has moved meanwhile
      } while (known !== balances.value)
    } catch (error) {
      await tellQuoted(error)
    }
  }
  // replaced, so that a balance which was asked for before is dropped, too
  listen('settled', () => void (balances.value = reactive(new Map())))
  const deletecard = once(async ({ id, identifier, actNum }: SandDollarAccount) => {
    // Undefined if the balance was never asked for or has been dropped since. In that case, as
    // with 0, the question does not mention a balance.
    const held = balances.value.get(id)
    const question = `Do you want to remove ${identifier || actNum}?${held ? ` It holds ${money(held)}.` : ''} Only its authorisation code brings it back.`
    if (!(await here(confirm(question)))) return
    // A failure is told and goes no further, so the list is loaded in either case and shows
    // whether the account is still there.
    await here(busy.during(paymentservice.getsanddollaraccdel(id))).catch((error: unknown) =>
      tellQuoted(error, 'The account may have been removed all the same.'),
    )
    await showList()
  })

  // --- adding an account
  const added = ref<{ id: Id; isNew: boolean }>()
  // Offers the next steps for an added account. "My Wallet" leaves at once. Any other answer opens
  // the naming panel first, so a user who wanted to add credits but fails one of the two checks
  // ends up there. For a new account `isNew` is true, and `named` then calls this a second time
  // with false; after that, naming leads back to the list.
  async function tellLinked(id: Id, isNew: boolean) {
    const [convert, wallet, name] = ['Add credits', 'My Wallet', 'Give it a name']
    const message = { html: texts.sanddollaractcreatesucc, buttons: [convert, wallet, name] }
    const answer = await here(openMessage(message, { firm: true }))
    if (answer === wallet) return goBackTo('mainwallet')
    added.value = { id, isNew }
    asked.value = 'name'
    // The checks run in this order, and the second is not made if the first fails.
    if (answer !== convert || !(await entrance.creditsAreFree()) || !(await entrance.isWithinLimit())) return
    await go('kvtosdconv', { type: 'kvtosd', id })
  }
  /** After a new account has got its name, asks once more what to do next. */
  const named = () => (added.value?.isNew ? tellLinked(added.value.id, false) : showList())

  const authcode = ref('')
  const { errors, check } = fieldErrors(() => ({ authcode: authcode.value.trim() ? '' : 'Please enter the code' }))
  // Shared by typed and scanned codes. An empty code is dropped silently, as that is what a failed
  // scan amounts to.
  const link = once(async (code: string) => {
    if (!code) return
    try {
      const { data } = await here(busy.during(paymentservice.sanddollarauthcode(code, '', '', 'sub')))
      // Emptied only after success, so that a code which failed can be corrected.
      authcode.value = ''
      await tellLinked(data[0]!.id, false)
    } catch (error) {
      // Not waited for: the list is brought up to date while the message is open, because the
      // account may have been linked.
      void accounts.load()
      await alert(changeText(error, 'The account may be linked all the same: please look at your accounts.'))
    }
  })
  const scan = sandDollarScanner()

  const addNewCard = once(async () => {
    // An account that is already being opened is taken up again before the limit is asked for,
    // since it needs no further place.
    if (fresh.opened) return (asked.value = 'create')
    // A missing limit, or one that could not be loaded, counts as none, so the user is not held up
    // by it.
    const limit = await here(busy.during(paymentservice.SDaccountcreatelimit())).then(
      (reply) => reply.limit ?? Infinity,
      () => Infinity,
    )
    // Accounts without a `walletId` do not count towards the limit. With a limit of 3, two counted
    // accounts open the create panel, and three lead to the request for documents, because 3 > 3
    // is false.
    const withWallet = (accounts.data.value ?? []).filter(({ walletId }) => walletId).length
    if (Number(limit) > withWallet) asked.value = 'create'
    else await askForDocuments(fillText(texts.sdacctcreatelimitmessage, { $LIMIT: String(limit) }))
  })

  return reactive({
    busy,
    accounts,
    panel,
    showList,
    opened,
    balances,
    getwalletbal,
    qrImage: ({ qrCode }: SandDollarAccount) => (qrCode ? qrPicture(qrCode, '50x50') : undefined),
    showqrcodepreview({ qrLink, qrCode }: SandDollarAccount) {
      // A ready picture from the server goes first; otherwise one is made from the code, larger
      // than the 50x50 one in the list.
      const picture = qrLink ? pictureAddress(qrLink) : qrPicture(qrCode!, '400x400')
      return picture ? previewPicture(picture) : alert('Pictures of codes are not available.')
    },
    deletecard,
    added,
    tellLinked,
    named,
    authcode,
    errors,
    CreateAuth: async () => check() && link(authcode.value.trim()),
    // "nzia:activate/AB 12" becomes "AB12". A failed scan gives undefined, then an empty text,
    // which `link` ignores.
    qrcodescanner: async () => link(((await scan()) ?? '').replace(ACTIVATION_CODE, '').replace(/\s/g, '')),
    link,
    fresh,
    addNewCard,
    addNewCard1: () => (asked.value = 'link'),
    regisersanddollarcard: once(entrance.regisersanddollarcard),
    gettransbyid: ({ id: AccId, actNum: AccNo }: SandDollarAccount) => go('sandtransactions', { AccId, AccNo }),
    gotoidentifierpage: ({ id: CardId }: SandDollarAccount) => go('identiferset', { CardId }),
    sdtosd: () => go('sdtosd'),
    gotowallet: () => goBackTo('mainwallet'),
  })
}
