/*
 * Declares the states that show transactions, each with the type of its parameters, its view and
 * its options. All but one share three views, which serve several states each, so the code behind
 * a view has to go by the current state's name.
 */
import { state } from '../../shell/states'

/**
 * As functions, these import a view when they are called, not when the states are declared.
 */
const counts = () => import('./counts.vue')
const parties = () => import('./parties.vue')
const cards = () => import('./transactioncards.vue')

/**
 * The keys are also used by `go`, `paramsOf` and the `screens` tables, so a name must be changed
 * in all of them together.
 */
export const transactionStates = {
  alltypetransactions: state(counts, { title: 'My Transactions', user: true }),
  myrecevingtransactions: state<{ type: string }>(counts, { user: true }),
  mytransactions: state<{ type: string }>(() => import('./mytransactions.vue'), {
    title: 'My Transactions',
    user: true,
  }),
  custtransactions: state<{ ID: string; custName: string; type: string; LabelName?: string }>(cards, {
    title: 'Transactions',
    user: true,
  }),
  donatecusttransactions: state<{ ID: string; custName?: string; type?: string; LabelName?: string }>(parties, {
    title: 'Donate Transactions',
    user: true,
  }),

  // with one company: a user's own, and everybody's for its administrator
  allcommcusttransactions: state<{ ID: string; Name: string }>(counts, { user: true }),
  commcusttransactiondetails: state<{ type: string; ID: string; Name: string }>(cards, { user: true }),
  allcompanytransactions: state<{ ID: string; Name: string }>(counts, {
    title: 'All Company Transactions',
    user: true,
  }),
  companytransactions: state<{ type: string; ID: string; Name: string }>(parties, { user: true }),
  companytransactionDetails: state<{ EnduserId: string; enduserName: string; type: string; ID: string }>(cards, {
    user: true,
  }),
}
