import { personOf, refuse, type Server } from '../access'

/** The wallet and the person's record that every payment checks. */
export function walletRoutes({ town, main }: Server) {
  main.get('/mobileappext/endUser/:endUserId/mobile', (c) => {
    const person = personOf(town, c)
    return person ? c.json(person.user) : refuse(c, 'Not your account.', 403)
  })
}
