/*
 * Going back from `alltypetransactions` leads home, unless `followedLink` applies.
 */
import { followedLink, unlessLinked } from '../shell/back'
import { goHome } from '../shell/home'

export const transactionBack = unlessLinked([{ on: ['alltypetransactions'], unless: followedLink, act: goHome }])
