/*
 * Lists and deletes notifications, kept in town.notifications under a user id or a device id. A
 * list is created when its owner is first served, and a deletion replaces that owner's list alone.
 * People are recognised by ownerOf and devices by deviceOf; both kinds of deletion end in remove.
 */
import type { Context } from 'hono'
import { deviceOf, ownerOf, refuse, type Server } from '../access.ts'
import { notifications } from '../town/notifications.ts'
import { inSeconds } from '../town/town.ts'

/** The notifications of people and of devices; what one of them deletes stays with the others. */
export function notificationRoutes({ town, main }: Server) {
  const listOf = (owner: string) => {
    // The list is stored as soon as it is built, so later calls work on the same notifications
    // instead of new ones.
    const list = town.notifications.get(owner) ?? notifications(town.companies, inSeconds())
    town.notifications.set(owner, list)
    return list
  }
  const remove = (c: Context, owner: string | undefined) => {
    if (!owner) return refuse(c, 'Not your notifications.', 403)
    const rest = listOf(owner).filter(({ id }) => id !== c.req.param('notificationId'))
    // An unchanged length means that no id matched, as when the same notification is deleted
    // twice.
    if (rest.length === listOf(owner).length) return refuse(c, 'This notification is gone already.', 404)
    town.notifications.set(owner, rest)
    return c.body(null, 204)
  }

  main.get('/mobileappext/notifications/:endUserId', (c) => {
    const owner = c.req.param('endUserId')
    return ownerOf(town, c) === owner ? c.json(listOf(owner)) : refuse(c, 'Not your notifications.', 403)
  })
  main.get('/mobileappext/notifications/:uuid/before', (c) => {
    const device = deviceOf(town, c)
    return device ? c.json(listOf(device.id)) : refuse(c, 'Not your notifications.', 403)
  })
  main.delete('/mobileappext/notifications/:notificationId/:endUserId', (c) => {
    const owner = c.req.param('endUserId')
    return remove(c, ownerOf(town, c) === owner ? owner : undefined)
  })
  main.delete('/mobileappext/notifications/:recordId/:uuid/:notificationId', (c) => remove(c, deviceOf(town, c)?.id))
}
