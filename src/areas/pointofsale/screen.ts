import { ref } from 'vue'
import { forgetCompany, getCompany, showCompany } from '../companypage/onshow'
import { sameId, type Id } from '../../rules/ids'
import { context } from '../../shell/context'
import { current, goByName } from '../../shell/go'
import { log } from '../../shell/log'
import { preferences } from '../../shell/preferences'
import type { whileOpen } from '../../shell/screen'
import type { HandOver, Sent } from '../../shell/states'
import { leaveFor } from './back'
import { stateOf, type Screen } from './states'
import { tills, type Till } from './tills'

type ParamsOf<Name extends Screen> = Omit<Sent<`scanandpay${Name}`>, 'commcustid' | 'publicchannelid'> & {
  publicchannelid?: Id
}

/**
 * The point of sale and the company of the screen on show, and the ways to their other screens. The result of a search
 * stays in the list of payments while one of these is open; every other screen ends it.
 */
export function tillScreen() {
  const kind = current.name.endsWith('premium') ? 'premium' : ''
  const name = current.name.slice('scanandpay'.length, current.name.length - kind.length) as Screen
  const till = tills[kind]
  const { commcustid = '', publicchannelid = '' } = current.params as Record<string, string>
  if (name !== 'pos' && name !== 'posedit') preferences[till.mark] = ''
  return {
    name,
    till,
    company: commcustid,
    channel: publicchannelid,
    open: <Name extends Screen>(
      screen: Name,
      ...[params, handOver]: {} extends ParamsOf<Name>
        ? [params?: ParamsOf<Name>, handOver?: HandOver]
        : [params: ParamsOf<Name>, handOver?: HandOver]
    ) => goByName(stateOf(screen, kind), { commcustid, publicchannelid, ...params }, handOver),
    leaveFor: (screen: Screen) => leaveFor(screen, kind),
  }
}

type Here = ReturnType<typeof whileOpen>

/**
 * Loads the screen's company, and forgets the one before. A record that is there already is enough, unless `afresh`.
 */
export async function takeCompany(company: Id, here: Here, afresh = false) {
  const known = context.CURRENT_CUSTOMER
  if (!sameId(known?.id, company)) forgetCompany()
  // a record from a list of companies has no `commCustStatus`: it is incomplete, so the company is loaded
  else if (!afresh && known && 'commCustStatus' in known) return known
  const record = await here(getCompany(company))
  showCompany(record)
  return record
}

/** Who is a manager, by till, company and person, as the server has said last */
const managers = new Map<string, boolean>()

/**
 * The rights of the person at work: those of their last visit until `named` resolves, which tells whether the server
 * still has them signed in here. On a first visit they are unknown until then, and a clerk's where no answer comes.
 */
export function staffRights(till: Till, company: Id, here: Here) {
  const who = [till.kind, company, till.worker().id].join('/')
  const manager = ref(managers.get(who))
  const asked = till.staff(company)
  const named = here(asked.member)
    // somebody whom the server does not name is no member any more
    .then(({ role, onlineStatus }: Partial<Awaited<typeof asked.member>> = {}) => {
      manager.value = (role ?? 'clerk') !== 'clerk'
      managers.set(who, manager.value)
      return onlineStatus !== false
    })
    .catch(() => {
      log.warn('no role at the point of sale')
      manager.value ??= false
      return true
    })
  return { manager, named, channel: here(asked.channel) }
}

/** The members of the point of sale; the company must be on show. */
export async function membersOf(till: Till, company: Id, here: Here) {
  const posId = till.channel().posId ?? (await staffRights(till, company, here).channel).posId
  return here(till.members(company, posId ?? ''))
}
