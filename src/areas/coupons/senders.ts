import { computed, reactive } from 'vue'
import { sendersOf, type Sender } from '../../rules/lists'
import { eventPage, flurryService } from '../../services/flurryservice'
import { go } from '../../shell/go'
import { loaded } from '../../shell/screen'
import { signedIn } from '../../shell/session'
import { kindOnShow, received } from './kinds'

/** The senders of coupons or advertisements: the platform and companies. */
export function senders() {
  const kind = kindOnShow()
  const registered = signedIn()

  const { data, again, ...list } = loaded(() => received(kind))
  // asks again later, since the server may not know a new device yet
  if (!registered) void again(1000)

  async function open({ id, name }: Sender) {
    await go(kind.grid, { ID: id, custName: name })
    flurryService.logEvent(kind.chosen, registered ? eventPage(name) : eventPage())
  }

  flurryService.logEvent(kind.opened, eventPage())
  return reactive({
    ...list,
    senders: computed(() =>
      sendersOf(data.value ?? [], ({ commCustId, commCustName }) => ({ id: commCustId, name: commCustName })),
    ),
    none: computed(() => data.value?.length === 0 && kind.none),
    open,
  })
}
