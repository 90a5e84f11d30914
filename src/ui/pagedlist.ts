import type { Virtualizer } from 'virtua/vue'
import { computed, markRaw, reactive, ref, shallowReactive, shallowRef } from 'vue'
import { unique } from '../rules/lists'
import { kept } from '../shell/go'
import { log } from '../shell/log'
import { latest, pause } from '../shell/screen'

export interface PagedListSettings<T, Q> {
  /** Asks for one page, counted from 0; a reply may wrap its records and bring a text for an empty list. */
  request: (query: Q, page: number, limit: number) => Promise<T[] | { data: T[]; message?: string }>
  /** Records on a full page; a list that comes whole has no limit: `Infinity`. */
  limit?: number | ((query: Q) => number)
  /** How many records there are in all, where that is known */
  total?: (query: Q) => number | undefined
  /** Of records with the same value only the first is shown */
  oneOfEach?: keyof T | ((record: T) => unknown)
  /** Chooses and orders what is shown */
  arrange?: (records: T[]) => T[]
  /** Tells several lists of one screen apart */
  name?: string
}

/** How a list was left: its pages, and the heights of its rows. */
interface Place {
  pages: number
  heights?: InstanceType<typeof Virtualizer>['cache']
}
const beginning = (): Place => ({ pages: 1, heights: undefined })

/**
 * A list that the server gives page by page. What is shown belongs to one query: a reply to an older one is dropped,
 * pages come one after the other, and a page that failed is asked for again. After a step back the first query brings
 * as many pages as were there.
 */
export function pagedList<T extends object, Q>(settings: PagedListSettings<T, Q>) {
  const { request, limit = 150, total, oneOfEach, arrange = (all) => all, name = 'list' } = settings
  const newest = latest()
  const place = markRaw(kept(name, beginning))
  let begun = false
  const query = shallowRef<Q>()
  const records = shallowRef<T[]>([])
  const message = ref<string>()
  const page = ref(0)
  const loading = ref(false)
  /** The page with which the latest request begins */
  const from = ref(0)
  const failed = ref(false)
  const lastIsFull = ref(false)

  function begin(next?: Q) {
    if (begun) Object.assign(place, beginning())
    begun = true
    query.value = next
    from.value = page.value = 0
    failed.value = false
  }

  /** For records that come again: one that has not changed keeps its row as it is, unfolded or under a finger. */
  function sameRows() {
    const old = new Map(records.value.map((record) => [JSON.stringify(record), record]))
    return (record: T) => {
      const text = JSON.stringify(record)
      const same = old.get(text)
      // two rows never share a record
      old.delete(text)
      return same ?? shallowReactive(record)
    }
  }

  /** Asks for the next page or, from the first one on, for as many as were there. */
  async function ask(start = page.value) {
    const asked = query.value!
    const size = typeof limit === 'number' ? limit : limit(asked)
    const first = start === 0
    const pages = Array.from({ length: first ? place.pages : 1 }, (_, further) => start + further)
    from.value = start
    loading.value = true
    failed.value = false
    try {
      const replies = await newest(Promise.all(pages.map((number) => request(asked, number, size))))
      const parts = replies.map((reply) => (Array.isArray(reply) ? { data: reply } : (reply ?? { data: [] })))
      const more = parts.flatMap(({ data }) => data ?? []).map(first && page.value ? sameRows() : shallowReactive)
      records.value = first ? more : [...records.value, ...more]
      if (first) message.value = parts[0]!.message
      lastIsFull.value = (parts.at(-1)!.data ?? []).length >= size
      place.pages = page.value = start + pages.length
    } catch (reason) {
      log.failure('a list could not load its records', reason)
      // the records of an earlier query do not answer this one, and older ones may lack what `again` was called for
      if (first) records.value = []
      page.value = start
      failed.value = true
    }
    loading.value = false
  }

  const ended = computed(() => !lastIsFull.value || records.value.length === total?.(query.value!))

  return reactive({
    records,
    shown: computed(() => arrange(oneOfEach ? unique(records.value, oneOfEach) : records.value)),
    /** What the server said with the first page */
    message,
    /** The page that comes next: 0 until the first one of the query is there */
    page,
    loading,
    /** What is loading takes the place of all that is there. */
    renewing: computed(() => loading.value && !from.value),
    /** The page that was asked for last did not come. */
    failed,
    /** Nothing more is to come. */
    ended,
    place,
    /** Replaces the list by the first page of a query, after `wait` milliseconds without a newer query. */
    async open(next: Q, wait = 0) {
      begin(next)
      loading.value = true
      if (wait) await newest(pause(wait))
      await ask()
    },
    /** Asks once more for all pages that are there, which stay until the reply has come, or go if none does. */
    again: () => ask(0),
    /** Asks for the next page if there is one, or once more for the one that failed. */
    async next() {
      if (query.value !== undefined && !loading.value && (failed.value || !ended.value)) await ask()
    },
    /** Shows nothing, and drops what is under way. */
    empty() {
      begin()
      records.value = []
      lastIsFull.value = loading.value = false
      void newest(Promise.resolve())
    },
  })
}

/** What a screen's template needs of a list. */
export type PagedList<T extends object> = Omit<ReturnType<typeof pagedList<T, unknown>>, 'open' | 'again'>
