import { lifecycle } from '../platform/lifecycle'
import { backOnDialog, pickerOnTop } from './dialogs'
import { current, goBackTo, stepBack } from './go'
import { openMenu } from './menus'
import { preferences, type Preferences } from './preferences'
import { closeScanner } from './scanner'
import type { Received, Sent, StateName } from './states'

declare module './preferences' {
  interface Preferences {
    /** "Clicked" on a screen that a link of a company's page opened */
    EnteringtoAppPageLinks: string
    /** "entered" on a screen that the side menu opened */
    ClcikingthroughSide: string
  }
}

export type Marks = Partial<Record<keyof Preferences, string>>

/** One rule of the way back: on these states, with these marks, a press does this. */
export interface BackRule {
  on?: StateName[]
  when?: Marks
  unless?: Marks
  test?: () => unknown
  act: () => unknown
}

/** From these screens back is one step, whatever marks an earlier visit elsewhere has left. */
export const oneStep = (...on: StateName[]): BackRule => ({ on, act: () => stepBack() })

/** Rules that do not hold where a link of a company's page opened the screen: from there back is one step. */
export const unlessLinked = (rules: BackRule[]): BackRule[] =>
  rules.map((rule) => ({ ...rule, unless: { EnteringtoAppPageLinks: 'Clicked', ...rule.unless } }))

type Parameter = { [K in StateName]: keyof Received<K> }[StateName]
type Sources<K extends StateName> = { [N in keyof Received<K>]?: Parameter | keyof Preferences }

const held = (sources: object = {}) =>
  Object.fromEntries(
    Object.entries(sources).map(([name, source]) => [
      name,
      current.params[source as string] ?? preferences[source as keyof Preferences] ?? '',
    ]),
  )

/**
 * A way back to a state. `sources` names for each of its parameters the one of the current screen, or the mark, that
 * holds the value. `besides` does so for parameters that do not tell one place from another, such as names.
 */
export const backTo =
  <K extends StateName>(name: K, sources?: Sources<K>, besides?: Sources<K>) =>
  () =>
    goBackTo(name, held(sources) as Sent<K>, held(besides) as never)

// --- the rules -------------------------------------------------------------------------------------------------

const homes: StateName[] = ['categories', 'Homecategories', 'home']
/** On these screens a press closes the open dialog; elsewhere it marks the dialog and leaves it open. */
const closesDialogs = [
  ...homes,
  'profile',
  'tabitemslistpage',
  'businessdirectory',
  'favouritecustomers',
  'scanandpaypayment',
]

const onDialog = () => backOnDialog(closesDialogs.includes(current.name))

/** Rules for what is open over a screen; they come before all others. */
const overlays: BackRule[] = [
  // "Scan and Pay" is nothing but a scanner, and is left like any other screen
  { test: () => current.name !== 'scanandpay' && closeScanner(), act: () => closeScanner()!() },
  { test: () => openMenu.value, act: () => (openMenu.value!.value = false) },
  { test: pickerOnTop, act: () => pickerOnTop()!.close() },
  { when: { ChannelEmail: 'Clicking' }, act: onDialog },
  { when: { Nocredits: 'Clicking' }, act: onDialog },
  { on: homes, act: () => lifecycle.exit() },
]

/** The ways back from the areas' screens, which come after what is open over a screen. */
let rulesOfAreas: BackRule[] = []
export function installBackRules(rules: BackRule[]) {
  rulesOfAreas = rules
}

const marked = ([key, value]: [string, string]) => preferences[key as keyof Marks] === value
const holds = ({ on, when = {}, unless = {}, test }: BackRule) =>
  (!on || on.includes(current.name as StateName)) &&
  Object.entries(when).every(marked) &&
  !Object.entries(unless).some(marked) &&
  (!test || !!test())

/** One press of the back button, on the device or in the title bar: the first rule that holds acts, else it is a step. */
export function pressBack() {
  const rule = [...overlays, ...rulesOfAreas].find(holds)
  return rule ? rule.act() : stepBack()
}
