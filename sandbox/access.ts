import type { Context, Hono } from 'hono'
import type { Person } from './town/people.ts'
import { inSeconds, type Town } from './town/town.ts'

/** The town and the helpers that every area's routes get. */
export interface Server {
  town: Town
  main: Hono
  voter: Hono
  shop: Hono
}

/** The user or device record whose token a request carries. */
export function ownerOf(town: Town, c: Context) {
  const token = c.req.header('AuthRegToken')
  return token ? town.tokens.find((held) => held.token === token && held.expiryDtTime > inSeconds())?.owner : undefined
}

/** The record of the device that a request names, if the request comes from there. */
export const deviceOf = (town: Town, c: Context) =>
  town.devices.find(({ id, uuid }) => uuid === c.req.param('uuid') && id === ownerOf(town, c))

/** A refusal as the server words it. */
export const refuse = (c: Context, message: string, status: 400 | 401 | 403 | 404 | 409 = 400) =>
  c.json({ message }, status)

/**
 * The signed-in person of a request that names `id`. Nobody may act for somebody else: the routes answer a missing
 * person with `refuse(c, …, 403)`.
 */
export function personOf(town: Town, c: Context, id = c.req.param('endUserId')): Person | undefined {
  const owner = ownerOf(town, c)
  return owner !== undefined && owner === String(id) ? town.people.find(({ user }) => user.id === owner) : undefined
}
