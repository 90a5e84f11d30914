/*
 * Joins four tables of states into one; on equal keys the later spread wins.
 */
import { eventStates } from './events/states'
import { mediaStates } from './media/states'
import { paymentStates } from './payments/states'
import { voterStates } from './voters/states'

export const channelStates = {
  ...paymentStates,
  ...eventStates,
  ...mediaStates,
  ...voterStates,
}
