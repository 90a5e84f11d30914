/*
 * Keeps the identities of the sandbox server in the shared town object: devices, tokens, people
 * and the codes sent at registration. A caller first registers a device and gets a token for it,
 * then asks for a code with a mobile number, and the code turns that number into a signed-in
 * person with a token of their own. The later routes compare the owner of the caller's token with
 * the id in the path or body before they change a record. The remaining routes answer with fixed
 * lists, texts and menus, or accept a report and answer 204 without storing it.
 */
import { countrySourcelist } from '../../src/rules/countries.ts'
import type { EndUser } from '../../src/services/records.ts'
import { ownerOf, personOf, refuse, type Server } from '../access.ts'
import { person } from '../town/people.ts'
import { sideMenu } from '../town/menus.ts'
import { banner } from '../town/pictures.ts'
import { newId, tokenFor } from '../town/town.ts'

/** A mobile number as the server writes it: digits behind the dialling code. */
function readNumber(typed: string, countryCode: string) {
  // A country that is not in the list gives an empty code, and then the digits stay as they were
  // typed, apart from leading zeros.
  const code = countrySourcelist.find((country) => country.code === countryCode)?.dial_code ?? ''
  const digits = typed.replace(/\D/g, '').replace(/^0+/, '')
  // The dialling code is cut off only from more than nine digits, so that a short local number
  // which happens to begin with the same digits stays whole. With a code of 1242, "1 (242)
  // 555-1234" has eleven digits and leaves 5551234; "555-1234" has seven and is left alone. Both
  // end as mobileNum 12425551234, which is what makes the lookups by number work.
  const own = digits.length > 9 && digits.startsWith(code) ? digits.slice(code.length) : digits
  return { mobileNum: code + own, phnNumWithOutCode: own }
}

/** What people may choose for a device, and for themselves; the rest of a record is not theirs to change. */
const deviceChoices = ['platformNotificationsFlag', 'mostPopularCategoriesFlag', 'endUser_channel_view_type']
/**
 * The device choices are spread in because a person's record holds them as well. A new choice for
 * both belongs in deviceChoices, one for people alone belongs here.
 */
const userChoices = [
  ...deviceChoices,
  'endUserCampaignOptFlag',
  'endUserSurveyOptFlag',
  'endUserSoundnotifyOptFlag',
  'myHomeScreenFlag',
]
/**
 * Names outside the list are dropped without an error, and names that were not sent are absent
 * from the result, so assigning it to a record leaves those settings as they are.
 */
const choicesIn = (sent: object, names: string[]) =>
  Object.fromEntries(Object.entries(sent).filter(([name]) => names.includes(name)))

/** Who talks to the server: devices, tokens, people, and the menus that they see. */
export function accountRoutes({ town, main }: Server) {
  main.post('/mobileappext/endUser/registerKVTrailerVersion', async (c) => {
    const body = await c.req.json<{ uuid: string; gcmRegToken: string | null; platform: string }>()
    // The uuid decides whether a device is known, so registering again returns the same record
    // with the same id instead of adding a second one. Its platform and choices are not touched by
    // a repeat.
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
    // A null or absent token keeps the one stored before; a call without a token therefore does
    // not erase it.
    device.gcmRegToken = body.gcmRegToken ?? device.gcmRegToken
    return c.json(device)
  })

  // a new token is given only to a caller who has one of the same owner, even if it has run out
  main.post('/mobileappext/checkTokenStatus', async (c) => {
    const { endUserId, regType, xAuthToken } = await c.req.json<Record<string, string>>()
    // Tokens and devices are compared with strict equality against strings, so an id that arrives
    // as a number has to be converted first.
    const owner = String(endUserId)
    const held = town.tokens.some((token) => token.token === xAuthToken && token.owner === owner)
    // A device that has just been registered holds no token yet, so before registration its id
    // alone is accepted as the owner.
    const firstOfDevice = regType === 'before' && town.devices.some(({ id }) => id === owner)
    if (!held && !firstOfDevice) return refuse(c, 'This token is not known.', 401)
    return c.json({ data: [tokenFor(town, owner)] })
  })
  main.post('/mobileappext/generateToken', async (c) => {
    const { id, endUserMobileNum, xAuthToken } = await c.req.json<Record<string, string>>()
    // The id and the number must belong to the same person, and the token below must be owned by
    // that id. A failure of either gives the same answer, which does not tell the caller which one
    // was wrong.
    const person = town.people.find(({ user }) => user.id === id && user.mobileNum === endUserMobileNum)
    const proof = town.tokens.some(({ token, owner }) => token === xAuthToken && owner === id)
    return person && proof ? c.json({ data: [tokenFor(town, person.user.id, true)] }) : refuse(c, 'Not known.', 401)
  })
  main.post('/mobileappext/generateBefRegToken', async (c) => {
    const { id, uuid } = await c.req.json<Record<string, string>>()
    // No token is asked for here: the pair of id and uuid, as registerKVTrailerVersion returned
    // it, identifies the device.
    const device = town.devices.find((known) => known.id === id && known.uuid === uuid)
    return device ? c.json({ data: [tokenFor(town, device.id, true)] }) : refuse(c, 'Not known.', 401)
  })

  // registration: a code is sent to the number, and with it the caller is signed in as the person of that number, or as
  // a new one
  main.post('/mobileappext/endUser', async (c) => {
    const { mobileNum, countryCode, endUserEmailAddr, endUserName } = await c.req.json<Record<string, string>>()
    if (!mobileNum || !countryCode || !endUserEmailAddr || !endUserName) return refuse(c, 'Something is missing.')
    const number = readNumber(mobileNum, countryCode)
    // The length is measured without the dialling code, because a long code would otherwise let a
    // short number pass. With 1242 in front, 555123 would have ten digits, but its own six are too
    // few.
    if (number.phnNumWithOutCode.length < 7) return refuse(c, 'This mobile number is not valid.')
    // The same address with the same number is allowed, since that is a person who registers again
    // on another phone. Only an address held under a different number is a conflict.
    const sameAddress = town.people.find(({ user }) => user.endUserEmailAddr === endUserEmailAddr)
    if (sameAddress && sameAddress.user.mobileNum !== number.mobileNum)
      return refuse(c, 'This e-mail address belongs to another account.', 409)
    // These details wait beside the code and reach a person's record only when validateOtp accepts
    // it.
    const user = { ...number, countryCode, endUserEmailAddr, endUserName }
    // phones that register the same number side by side get the same code
    const held = town.codes.find(({ mobileNum }) => mobileNum === number.mobileNum)
    // The random part runs from 0 to 8999, so a code lies between 1000 and 9999 and has four
    // digits without a leading zero.
    const otp = held?.otp ?? String(1000 + Math.floor(Math.random() * 9000))
    // The new entry takes the place of the held one. Its code stays the same, but the name and
    // address of the latest request win.
    town.codes = [{ ...number, otp, user }, ...town.codes.filter((code) => code !== held)]
    return c.json({ data: [user] })
  })
  main.put('/mobileappext/endUser/validateOtp', async (c) => {
    // The code and the uuid are taken out first, so that sent holds only profile fields.
    const { otpNum, uuid, ...sent } = await c.req.json<EndUser>()
    // The number has to be the full mobileNum that the registration route returned, with the
    // dialling code in front, because it is not passed through readNumber again.
    const code = town.codes.find(({ mobileNum }) => mobileNum === sent.mobileNum)
    if (!code || code.otp !== otpNum) return refuse(c, 'This code is not correct.')
    const platform = town.devices.find((device) => device.uuid === uuid)?.platform ?? 'browser'
    // A person who already has this number is signed in with the record as it stands; the name and
    // address typed at registration are used only for a new person.
    let known = town.people.find(({ user }) => user.mobileNum === code.mobileNum)
    if (!known) {
      const { radius, selectedMonth, year, gender } = sent
      const { mostPopularCategoriesFlag, platformNotificationsFlag, endUser_channel_view_type } = sent
      const choices = { mostPopularCategoriesFlag, platformNotificationsFlag, endUser_channel_view_type }
      known = person(newId('u'), code.user.endUserName!, '', {
        about: 'registered here',
        pin: undefined,
        questions: [],
      })
      const documents = { kycStatus: 'pending', supplementalStatus: 'pending' }
      // Later sources win, so both document states start as pending whatever was sent. Name,
      // address and number come from the details stored with the code, not from this request.
      Object.assign(known.user, code.user, { radius, selectedMonth, year, gender }, choices, documents)
      town.people.push(known)
    }
    // This runs for known and new people alike, so the record names the device that was last used
    // to sign in.
    Object.assign(known.user, { uuid, platform })
    // The token and otpRequired are added to a copy for the answer and do not become part of the
    // stored record.
    return c.json({ data: [{ ...known.user, otpRequired: false, authToken: tokenFor(town, known.user.id, true) }] })
  })
  main.post('/mobileappext/illegalOTPAtempt', async (c) => {
    town.codeLocks.push(await c.req.json())
    return c.body(null, 204)
  })
  main.post('/mobileappext/pushGCMToken/endUserId/:id', (c) =>
    ownerOf(town, c) === c.req.param('id') ? c.body(null, 204) : refuse(c, 'Not your account.', 403),
  )

  // settings of a person and of a device
  main.put('/mobileappext/endUser/campaignOptFlag', async (c) => {
    const sent = await c.req.json<EndUser & { endUserId: string }>()
    // This path carries no id, so the one in the body is handed to personOf.
    const owner = personOf(town, c, sent.endUserId)
    if (!owner) return refuse(c, 'Not your account.', 403)
    // The body also holds endUserId and may hold anything else. If it brings endUserSurveyOptFlag
    // and mobileNum, only the flag reaches the record.
    Object.assign(owner.user, choicesIn(sent, userChoices))
    return c.body(null, 204)
  })
  main.put('/mobileappext/endUser/registerKVTrailerVersion/:id', async (c) => {
    // The device must have the id of the path and also own the caller's token; a person's token
    // does not open a device's settings here.
    const device = town.devices.find(({ id }) => id === c.req.param('id') && id === ownerOf(town, c))
    if (!device) return refuse(c, 'Not your device.', 403)
    Object.assign(device, choicesIn(await c.req.json(), deviceChoices))
    return c.body(null, 204)
  })
  main.post('/mobileApp/endUserOptedFlag', async (c) => {
    const change = await c.req.json<(typeof town.settingChanges)[number]>()
    if (ownerOf(town, c) !== String(change.endUserId)) return refuse(c, 'Not your account.', 403)
    // The change is only appended to a list, and neither the person nor the device is altered by
    // it.
    town.settingChanges.push(change)
    return c.body(null, 204)
  })

  // a user's own record; after the two routes above, because its path matches theirs too
  main.put('/mobileappext/endUser/:endUserId', async (c) => {
    const owner = personOf(town, c)
    if (!owner) return refuse(c, 'Not your account.', 403)
    const profile = await c.req.json<EndUser>()
    if (!profile.endUserName) return refuse(c, 'Please enter your name.')
    // The owner is left out of the search, since saving a profile with an unchanged address must
    // not count as a conflict.
    const sameAddress = town.people.some(
      (other) => other !== owner && other.user.endUserEmailAddr === profile.endUserEmailAddr,
    )
    if (sameAddress) return refuse(c, 'This e-mail address belongs to another account.', 409)
    const { id, mobileNum, kycStatus, supplementalStatus, endUserstatus } = owner.user
    // The whole profile is copied, then the fields that are not the user's to change are put back
    // from the values read above. A sent kycStatus of "approved" leaves a pending record pending.
    // A new field of this sort must be added to both lines.
    Object.assign(owner.user, profile, { id, mobileNum, kycStatus, supplementalStatus, endUserstatus })
    return c.json(owner.user)
  })
  main.get('/mobileApp/mobileDashboardSettings', (c) => c.json([{ type: 'Most Popular' }]))

  main.get('/mobileApp/endUserKVTransactionsSettings', (c) =>
    c.json(
      ['endUserRedemption', 'scanAndPay', 'promotionalCoupon', 'sandDollarAccount', 'KYCStatus'].map((type) => ({
        type,
        status: 'active',
      })),
    ),
  )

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
  // These two check the owner, unlike the jobs above, but they store nothing either.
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
  main.get('/mobileApp/mobileSideBar/mobile', (c) => c.json(sideMenu.registered))
  main.get('/mobileApp/mobileSideBarBeforeReg/mobile', (c) => c.json(sideMenu.visitor))
  main.get('/mobileappext/alerts/alertType/:key', (c) => {
    const alertMsg = town.texts[c.req.param('key')]
    // Only a missing key is refused; a text that exists but is empty is still answered.
    return alertMsg === undefined ? refuse(c, 'There is no such text.', 404) : c.json({ alertMsg })
  })
  main.get('/mobileappext/appSharedMessages/messageType/:type', (c) =>
    c.json({
      alertMsg: 'Share Kelvora',
      subject: 'Have a look at Kelvora',
      messageBody: 'I use Kelvora to find companies nearby, to pay them and to hear from them.',
      messageText: `I use Kelvora to find and pay companies nearby. (${c.req.param('type')})`,
    }),
  )
}
