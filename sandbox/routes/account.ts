import { ownerOf, refuse, type Server } from '../access'
import { banner } from '../town/pictures'
import { newId, tokenFor } from '../town/town'

const menu = (entries: [label: string, link: string][]) =>
  entries.map(([lableName, redirectionLink], place) => ({
    id: `m${place + 1}`,
    lableName,
    redirectionLink,
    position: String(place + 1),
  }))

/** Who talks to the server: devices, tokens, people, and the menus that they see. */
export function accountRoutes({ town, main }: Server) {
  main.get('/mobileappext/endUser/tokenValidation/:id/:before?', (c) => c.json({ data: [{ status: 'Yes' }] }))

  main.post('/mobileappext/endUser/registerKVTrailerVersion', async (c) => {
    const body = await c.req.json<{ uuid: string; gcmRegToken: string | null; platform: string }>()
    let device = town.devices.find(({ uuid }) => uuid === body.uuid)
    if (!device) {
      device = {
        id: newId('d'),
        uuid: body.uuid,
        gcmRegToken: null,
        platform: body.platform,
        mostPopularCategoriesFlag: true,
        platformNotificationsFlag: true,
        endUser_channel_view_type: 'default',
      }
      town.devices.push(device)
    }
    device.gcmRegToken = body.gcmRegToken ?? device.gcmRegToken
    return c.json(device)
  })

  // a token is handed out again only to whoever holds one of the same owner, also one that has run out
  main.post('/mobileappext/checkTokenStatus', async (c) => {
    const { endUserId, regType, xAuthToken } = await c.req.json<Record<string, string>>()
    const owner = String(endUserId)
    const held = town.tokens.some((token) => token.token === xAuthToken && token.owner === owner)
    const firstOfDevice = regType === 'before' && town.devices.some(({ id }) => id === owner)
    if (!held && !firstOfDevice) return refuse(c, 'This token is not known.', 401)
    return c.json({ data: [tokenFor(town, owner)] })
  })
  main.post('/mobileappext/generateToken', async (c) => {
    const { id, endUserMobileNum, xAuthToken } = await c.req.json<Record<string, string>>()
    const person = town.people.find(({ user }) => user.id === id && user.mobileNum === endUserMobileNum)
    const proof = town.tokens.some(({ token, owner }) => token === xAuthToken && owner === id)
    return person && proof ? c.json({ data: [tokenFor(town, person.user.id, true)] }) : refuse(c, 'Not known.', 401)
  })
  main.post('/mobileappext/generateBefRegToken', async (c) => {
    const { id, uuid } = await c.req.json<Record<string, string>>()
    const device = town.devices.find((known) => known.id === id && known.uuid === uuid)
    return device ? c.json({ data: [tokenFor(town, device.id, true)] }) : refuse(c, 'Not known.', 401)
  })

  // reports and jobs: the town has nothing to do for them
  for (const path of [
    '/mobileappext/commcustext/tokenAndVersion/endUserId',
    '/mobileappext/commcusts/:id',
    '/mobileappext/commcusts/:id/:kind',
    '/mobileApp/:id/instantSurveys',
    '/mobileApp/:id/instantSurveys/beforeReg',
  ])
    main.post(path, (c) => c.body(null, 204))
  for (const path of [
    '/mobileApp/:id/instantCommCustSurveys',
    '/mobileApp/endUserId/:id/instantGroupNotifcations',
    '/mobileApp/:id/instantAdvancedNotifications',
  ])
    main.get(path, (c) => c.body(null, 204))
  for (const path of ['updateUUIdDetails', 'updateUUIdPlatFormDetails'])
    main.put(`/mobileappext/endUser/:id/${path}`, (c) =>
      ownerOf(town, c) === c.req.param('id') ? c.body(null, 204) : refuse(c, 'Not your account.', 403),
    )

  main.get('/mobileApp/sliders', (c) =>
    c.json(
      ['Find it near you', 'Pay with your phone', 'Hear from your favourites'].map((name) => ({
        filePath: banner(name),
      })),
    ),
  )
  main.get('/mobileApp/mobileSideBar/mobile', (c) =>
    c.json(
      menu([
        ['Home', 'categories'],
        ['My Profile', 'profile'],
        ['My Wallet', 'mainwallet'],
        ['My Favourites', 'favouritecustomers'],
        ['My Coupons', 'mycoupons'],
        ['My Notifications', 'mynotifications'],
        ['My Transactions', 'alltypetransactions'],
        ['Settings', 'settings'],
      ]),
    ),
  )
  main.get('/mobileApp/mobileSideBarBeforeReg/mobile', (c) =>
    c.json(
      menu([
        ['Home', 'categories'],
        ['Register', 'termsconditions'],
        ['Settings', 'settings'],
      ]),
    ),
  )
  main.get('/mobileappext/alerts/alertType/:key', (c) => {
    const alertMsg = town.texts[c.req.param('key')]
    return alertMsg === undefined ? refuse(c, 'There is no such text.', 404) : c.json({ alertMsg })
  })
  main.get('/mobileappext/appSharedMessages/messageType/:type', (c) =>
    c.json({
      alertMsg: 'Share Kelvora',
      subject: 'Have a look at Kelvora',
      messageBody: 'I use Kelvora to find and pay companies nearby.',
      messageText: 'I use Kelvora to find and pay companies nearby.',
    }),
  )
}
