import { computed, reactive, ref, shallowReactive, shallowRef } from 'vue'
import { unique } from '../rules/lists'
import { latest } from '../shell/screen'

export interface PagedListSettings<T, Q> {
  /** Asks for one page, counted from 0; a reply may wrap its records and bring a text for an empty list. */
  request: (query: Q, page: number, limit: number) => Promise<T[] | { data: T[]; message?: string }>
  /** Records on a full page */
  limit?: number
  /** Of records with the same value in this field only the first is shown */
  oneOfEach?: keyof T
}

/**
 * A list that the server gives page by page. What is shown belongs to one query: a reply to an older one is dropped,
 * pages come one after the other, and a page that failed is asked for again.
 */
export function pagedList<T extends object, Q>({ request, limit = 150, oneOfEach }: PagedListSettings<T, Q>) {
  const newest = latest()
  let query: Q | undefined
  const records = shallowRef<T[]>([])
  const message = ref<string>()
  const page = ref(0)
  const loading = ref(false)
  const failed = ref(false)
  const ended = ref(true)

  async function ask() {
    const first = page.value === 0
    loading.value = true
    failed.value = false
    try {
      const reply = await newest(request(query!, page.value, limit))
      const { data, message: word } = Array.isArray(reply) ? { data: reply } : reply
      const more = (data ?? []).map((record) => shallowReactive(record))
      records.value = first ? more : [...records.value, ...more]
      if (first) message.value = word
      ended.value = more.length < limit
      page.value++
    } catch {
      failed.value = true
    }
    loading.value = false
  }

  return reactive({
    records,
    shown: computed(() => (oneOfEach ? unique(records.value, oneOfEach) : records.value)),
    /** What the server said with the first page */
    message,
    /** The page that comes next: 0 until the first one of the query is there */
    page,
    loading,
    /** The page that was asked for last did not come. */
    failed,
    /** The last page was not full. */
    ended,
    /** Puts the first page of a query in the list's place; it is asked for after a pause in which nothing newer came. */
    async open(next: Q, pause = 0) {
      query = next
      page.value = 0
      loading.value = true
      if (pause) await newest(new Promise((resolve) => setTimeout(resolve, pause)))
      await ask()
    },
    /** Asks for the next page, or once more for the one that failed. */
    async next() {
      if (query !== undefined && !loading.value) await ask()
    },
  })
}

/** What a screen's template needs of a list. */
export type PagedList<T extends object> = Omit<ReturnType<typeof pagedList<T, unknown>>, 'open'>
