import { computed, reactive, ref } from 'vue'
import { sameId, type Id } from '../rules/ids'
import { loaded } from '../shell/screen'
import { fieldErrors } from './fielderrors'
import { newCard } from './newcard'

export interface SavedCard {
  id: Id
  last4: string
  holder?: string
}

/** The card that pays, as `CardChoice` shows it: one that was saved before, or a new one. */
export function payingCard(ask: () => Promise<SavedCard[]>) {
  const cards = loaded(ask)
  const fresh = newCard()
  const withNew = ref(false)
  const isNew = computed(() => withNew.value || !cards.data.value?.length)
  const tapped = ref<Id>()
  /** The saved card that pays; a single one needs no tap, unless it is left after another was chosen. */
  const chosen = computed(() => {
    const saved = cards.data.value ?? []
    return saved.length === 1 && tapped.value === undefined
      ? saved[0]
      : saved.find(({ id }) => sameId(id, tapped.value))
  })
  const { errors, check } = fieldErrors(() => ({ chosen: chosen.value ? '' : 'Please choose a card' }))
  function checkNew() {
    const isWhole = fresh.check()
    // no saved card takes its place when the list arrives after all
    if (isWhole && (cards.loading.on || cards.failed.value)) withNew.value = true
    return isWhole
  }
  return reactive({
    ...cards,
    fresh,
    withNew,
    isNew,
    chosen,
    choose: (id: Id) => (tapped.value = id),
    errors,
    /** Whether there is a card to pay with */
    check: () => (isNew.value ? checkNew() : check()),
  })
}
export type PayingCard = ReturnType<typeof payingCard>
