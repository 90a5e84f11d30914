import { computed, reactive } from 'vue'
import { accountWord, reviewWord } from '../../rules/userstatus'
import { context } from '../../shell/context'
import { loaded } from '../../shell/screen'
import { refreshUser } from '../../shell/session'

/**
 * The states of the user's account and documents in words, empty until the server has answered. Limits apply unless the
 * documents are approved.
 */
export function userWords() {
  const refreshed = loaded(async () => {
    await refreshUser()
    return true
  })
  const fresh = (word: string) => (refreshed.data.value ? word : '')
  return reactive({
    /** Whether the server has answered; the words may be empty even then, as some states have none */
    known: computed(() => !!refreshed.data.value),
    Userstatuss: computed(() => fresh(accountWord(context.Userstatus))),
    kycstatusval: computed(() => fresh(reviewWord(context.kycstatus))),
    supstatusval: computed(() => fresh(reviewWord(context.supstatus))),
    approved: computed(() => fresh(reviewWord(context.kycstatus)) === 'Approved'),
    failed: refreshed.failed,
    ready: refreshed.ready,
  })
}
export type UserWords = ReturnType<typeof userWords>
