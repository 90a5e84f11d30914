import { context, type AppContext } from './context'
import { preferences, type Preferences } from './preferences'
import type { HandOver } from './states'

/** Values whose names all belong to `Known`, also where they were put together elsewhere. */
type Only<Known, Values> = Values & Record<Exclude<keyof Values, keyof Known>, never>

/** Writes several preferences and fields of the app context at once. */
export function write<
  Keys extends NonNullable<HandOver['preferences']>,
  Fields extends NonNullable<HandOver['context']>,
>(values: { preferences?: Only<Preferences, Keys>; context?: Only<AppContext, Fields> }) {
  Object.assign(preferences, values.preferences)
  Object.assign(context, values.context)
}
