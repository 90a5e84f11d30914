/*
 * Builds the home menu of a point of sale by filtering a fixed table of entries by what the worker
 * may use. Loading starts at once and asks for the company, the staff rights and the channel side
 * by side. The menu stays empty until enough is known to show it whole, and `problem` gives the
 * reason if the channel fails. A choice opens a screen, leads to the password form or signs the
 * employee out.
 */
import { computed, reactive, ref, shallowRef } from 'vue'
import { sameId } from '../../rules/ids'
import { context } from '../../shell/context'
import { alert, confirm } from '../../shell/dialogs'
import { setEmployee } from '../../shell/employee'
import { failureText } from '../../shell/failures'
import { current, go, setTitle } from '../../shell/go'
import { log } from '../../shell/log'
import { preferences } from '../../shell/preferences'
import { once, whileOpen } from '../../shell/screen'
import { leaveTill } from './back'
import { staffRights, takeCompany, tillScreen } from './screen'
import { signOut } from './signout'
import type { Screen } from './states'

interface Entry {
  label: string
  icon: string
  opens: Screen | 'newPassword' | 'logOut'
  /**
   * Names a key of `has` in hub(); an entry without it is shown to everyone.
   */
  for?: 'managers' | 'cashBack' | 'contributions' | 'employees'
}
const entries: Entry[] = [
  { label: 'Show My QR Code', icon: 'qr', opens: 'posqrcodepreview' },
  { label: 'Transaction Details', icon: 'orders-o', opens: 'pos' },
  { label: 'Refunds', icon: 'revoke', opens: 'posrefundlist' },
  { label: 'Batch Reports', icon: 'chart-trending-o', opens: 'posbatchreport' },
  { label: 'Reports', icon: 'description-o', opens: 'posreport' },
  { label: 'Manager Refunds', icon: 'manager-o', opens: 'myrefundsfilter', for: 'managers' },
  { label: 'CASH Back Reports', icon: 'exchange', opens: 'poscashbackfilter', for: 'cashBack' },
  { label: 'Revenue Reports', icon: 'bar-chart-o', opens: 'posrevenuefilter', for: 'cashBack' },
  { label: 'Contribution Reports', icon: 'like-o', opens: 'poscontributemodule', for: 'contributions' },
  { label: 'Cancelled Reports', icon: 'close', opens: 'poscancelledfilter', for: 'managers' },
  { label: 'Reset Password', icon: 'lock', opens: 'newPassword', for: 'employees' },
  { label: 'LogOut', icon: 'cross', opens: 'logOut', for: 'employees' },
]

/** The home screen of a company's point of sale, for its staff. */
export function hub() {
  const { till, company, channel, open } = tillScreen()
  const here = whileOpen()
  // Staff with a sign-in need not wait for the channel, and its failure is not shown to them.
  const accepted = ref(till.hasSignIn)
  // Turns true even when the company fails to load, so that failure cannot hold the menu back.
  const knowsCompany = ref(sameId(context.CURRENT_CUSTOMER?.id, company))
  // Shallow, because a deep ref would unwrap `manager` and break the `.value` read below.
  const rights = shallowRef<ReturnType<typeof staffRights>>()
  /** Why there are no entries */
  const problem = ref('')

  async function load() {
    problem.value = ''
    takeCompany(company, here, true)
      .catch(() => log.error('no company at the point of sale'))
      .finally(() => (knowsCompany.value = true))
    rights.value = staffRights(till, company, here)
    // Not awaited: the channel is asked for meanwhile, and a negative answer leaves for the
    // sign-in whenever it comes.
    void rights.value.named.then((isSignedIn) => isSignedIn || signInAgain())
    try {
      const { posId, categories } = await rights.value.channel
      till.hold(posId, categories)
      accepted.value = true
    } catch (error) {
      problem.value = failureText(error)
    }
  }

  /** The employee has signed in on another phone meanwhile. */
  function signInAgain() {
    setEmployee()
    // Replaces this screen, so that a step back from the sign-in does not return to the menu.
    return go('scanandpayloginpremium', { commcustid: company, publicchannelid: channel }, { replace: true })
  }

  const logOut = once(async () => {
    if (!(await here(confirm('Are you sure you want to LogOut?')))) return
    try {
      await signOut(company, preferences.EMPIDVALUE!)
    } catch (error) {
      return alert(failureText(error))
    }
    // signOut runs without `here`, so it finishes even if the screen is left; this line then keeps
    // leaveTill from moving a user who is already elsewhere.
    await here(Promise.resolve())
    leaveTill()
  })

  const { name } = till.worker()
  if (name) setTitle(`${current.title} - ${name}`)
  void load()

  return reactive({
    entries: computed(() => {
      // An undefined `managers` means not answered yet and holds back the whole menu, while false
      // hides just the manager entries. With all four false, the five entries without `for`
      // remain; a sign-in adds two.
      const has = {
        managers: rights.value?.manager.value,
        cashBack: context.ScanandpayCashbackstatus === true,
        contributions: context.ScanandpayContributestatus === true,
        employees: till.hasSignIn,
      }
      // all at once, so that none moves under the finger
      const isWhole = accepted.value && knowsCompany.value && has.managers !== undefined
      return isWhole ? entries.filter((entry) => !entry.for || has[entry.for]) : []
    }),
    problem: computed(() => (accepted.value ? '' : problem.value)),
    load,
    logOut,
    // The two special values are handled first, which leaves a plain Screen for `open`.
    choose({ opens }: Entry) {
      if (opens === 'logOut') return logOut()
      if (opens === 'newPassword')
        return go('scanandpayresetpinpremium', { commcustid: company, publicchannelid: channel })
      return open(opens)
    },
  })
}
