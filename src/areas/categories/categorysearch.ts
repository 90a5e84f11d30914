import { reactive, ref, toRef } from 'vue'
import { eventPage, flurryService } from '../../services/flurryservice'
import { go, kept } from '../../shell/go'
import { spokenSearch } from '../../ui/spokensearch'

/** The events under which a screen's searches are counted. */
export interface SearchEvents {
  typed: string
  spoken: string
}

/** The search for categories and companies that home and directory offer; its results have a screen of their own. */
export function categorysearch({ typed, spoken }: SearchEvents) {
  const text = toRef(reactive(kept('search', () => ({ text: '' }))), 'text')
  const searched = ref(false)

  const search = (event: string, term: string) => {
    flurryService.logEvent(event, eventPage(term))
    return go('Voicesearch', {}, { context: { vcommCustName: term } })
  }
  const speech = spokenSearch({
    prompt: 'Try saying Category / Company name',
    async heard(term) {
      text.value = term
      // what was said does not stay: after a step back the microphone stands beside an empty field
      if (await search(spoken, term)) text.value = ''
    },
    failed: () => (text.value = ''),
  })
  return reactive({
    text,
    speech,
    /** True once a search was spoken on this screen */
    searched,
    searchforboth: () => search(typed, text.value),
    startSpeech() {
      searched.value = true
      return speech.startSpeech()
    },
  })
}
export type CategorySearch = ReturnType<typeof categorysearch>
