import { askForDocuments } from '../../shell/askfordocuments'
import { go } from '../../shell/go'
import { busyWhile, loaded } from '../../shell/screen'
import { user } from '../../shell/session'
import { serverTexts } from '../../shell/texts'
import { walletservice } from '../../services/walletservice'
import { sandDollarScanner } from './scan'
import { sandDollarLimit } from './sanddollar'
import { tell } from './tell'
import type { UserWords } from './userwords'

declare module '../../shell/context' {
  interface AppContext {
    /** The code that was scanned to pair a device; empty after a cancelled scan */
    SQR: string
  }
}

/** Whether credits can be spent at certain merchants only. They count as restricted unless the server denies it. */
export function restriction() {
  const asked = loaded(async () => {
    const { data, message } = await walletservice.getrestrictedwalletstatus(user()!.id)
    const [isRestricted] = data
    return { isRestricted, message }
  })
  return {
    asked,
    /** Waits for the server's answer, for use after a tap; undefined if there is none */
    async isFree() {
      await asked.ready()
      return asked.data.value && asked.data.value.isRestricted === false
    },
  }
}

/** The checks before credits are exchanged for Sand Dollar or accounts are opened, and the way to pair a device. */
export function sandDollarEntrance(words: UserWords, waiting = busyWhile()) {
  const restricted = restriction()
  const limit = sandDollarLimit(words)
  const texts = serverTexts({
    kvttosdrestictedmessage: 'Your wallet is restricted and cannot convert credits.',
    sanddollarkycstatus: 'Sand Dollar needs approved identity documents.',
  })
  const scan = sandDollarScanner()

  return {
    restricted,
    /** Shows that a tap waits for what it needs to know */
    waiting,
    async creditsAreFree() {
      const free = await waiting.during(restricted.isFree())
      if (free === undefined) await tell('Your wallet could not be loaded. Please try again.')
      else if (!free) await tell(texts.kvttosdrestictedmessage)
      return !!free
    },
    async isWithinLimit() {
      await waiting.during(limit.ready())
      const within = limit.allows()
      if (!within) await askForDocuments(texts.sanddollarkycstatus)
      return within
    },
    /** A scan that was cancelled leads on too: the code can be typed there. */
    async regisersanddollarcard() {
      const SQR = await scan()
      if (SQR !== undefined) await go('devicepair', {}, { context: { SQR } })
    },
  }
}
