/*
 * Steps back among the transaction screens: the list of all kinds leads home unless a followed
 * link opened it, while the others go back one step.
 */
import { followedLink } from '../../links/wayback'
import { oneStep, unlessLinked } from '../../shell/back'
import { goHome } from '../../shell/home'

export const transactionBack = [
  ...unlessLinked([{ on: ['alltypetransactions'], unless: followedLink, act: goHome }]),
  oneStep(
    'myrecevingtransactions',
    'mytransactions',
    'custtransactions',
    'donatecusttransactions',
    'allcommcusttransactions',
    'commcusttransactiondetails',
    'allcompanytransactions',
    'companytransactions',
    'companytransactionDetails',
  ),
]
