import { context } from './context'
import { preferences } from './preferences'
import type { HandOver } from './states'

/** Values whose names and types all belong to `Known`, also where they were put together elsewhere. */
type Only<Known, Values> = Values & { [K in keyof Values]: K extends keyof Known ? Known[K] : never }

/** Writes several preferences and fields of the app context at once. */
export function write<Keys, Fields>(values: {
  preferences?: Only<NonNullable<HandOver['preferences']>, Keys>
  context?: Only<NonNullable<HandOver['context']>, Fields>
}) {
  Object.assign(preferences, values.preferences)
  Object.assign(context, values.context)
}
