/*
 * Plans the transaction states, each with `user: true`; two also carry `ID` and `Name`.
 */
import { planned } from '../shell/states'

export const transactionStates = {
  alltypetransactions: planned({ title: 'My Transactions', user: true }),
  allcommcusttransactions: planned<{ ID: string; Name: string }>({ user: true }),
  allcompanytransactions: planned<{ ID: string; Name: string }>({ user: true }),
}
