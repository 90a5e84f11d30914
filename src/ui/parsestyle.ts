import type { ObjectDirective } from 'vue'
import { plain } from './plain'

type Values = Record<string, unknown>

/** Fills in "{{ name }}" and "{{ name.of.a.field }}"; what is unset is empty, and no value becomes markup. */
export const fillMarkup = (template: string, values: Values) =>
  template.replace(/\{\{\s*([\w.]+)\s*\}\}/g, (_, path: string) =>
    plain(path.split('.').reduce<unknown>((value, name) => (value as Values | undefined)?.[name], values)),
  )

const templates = new WeakMap<HTMLElement, { template: string; shown?: string }>()

function fill(element: HTMLElement, values: Values) {
  const held = templates.get(element)!
  const markup = fillMarkup(held.template, values)
  if (markup !== held.shown) element.innerHTML = held.shown = markup
}

/** `v-parse-style="values"`: the markup that an element was made with is a template for them. */
export const parseStyle: ObjectDirective<HTMLElement, Values> = {
  mounted(element, { value }) {
    templates.set(element, { template: element.innerHTML })
    fill(element, value)
  },
  updated: (element, { value }) => fill(element, value),
}
