import { context } from '../shell/context'

/** True once a user is signed in: a pending or refused registration is nobody. */
export const registered = () => context.CURRENT_USER?.id != null

/** How routes and bodies name the two variants of a call. */
export const regType = () => (registered() ? 'after' : 'before')

/** Where money moves from: latitude, longitude, each null while unknown. */
export const userLocation = () => [context.CurrentLatitude ?? null, context.CurrentLongitude ?? null]
