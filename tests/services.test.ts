import { beforeEach, expect, test, vi } from 'vitest'
import { categoriesService } from '../src/services/categoriesservice'
import { paymentservice } from '../src/services/paymentservice'
import { registerService } from '../src/services/registerservice'
import { walletservice } from '../src/services/walletservice'
import { BaseURL } from '../src/settings'
import { context } from '../src/shell/context'

const answer = (reply: unknown) =>
  vi.stubGlobal(
    'fetch',
    vi.fn(async () => Response.json(reply)),
  )

beforeEach(() => {
  for (const key of Object.keys(context)) delete context[key as keyof typeof context]
  answer({})
})

const visitor = {}
const user = { CURRENT_USER: { id: 'u1', endUserName: 'Ana', mobileNum: '+1242' } }
const located = { CurrentLatitude: 25, CurrentLongitude: -77 }

/** Calls that choose their variant or compute their body: who calls what, and what the main server gets. */
test.each<[string, object, () => unknown, string, object?]>([
  [
    'the dashboard of a visitor',
    visitor,
    () => categoriesService.NewDashboardLook('BS'),
    'GET mobileApp/dashboardSections/countryCode/BS/registrationType/before',
  ],
  [
    'the dashboard of a user',
    user,
    () => categoriesService.NewDashboardLook('BS'),
    'GET mobileApp/dashboardSections/countryCode/BS/registrationType/after',
  ],
  [
    'a pending registration is nobody',
    { CURRENT_USER: { endUserName: 'Ana' } },
    () => registerService.TokenValidation('phone'),
    'GET mobileappext/endUser/tokenValidation/phone/before',
  ],
  [
    'the token of a device, asked for while a user is signed in',
    user,
    () => registerService.authtokenstatus('device record', ''),
    'POST mobileappext/checkTokenStatus',
    { endUserId: 'device record', regType: 'after', xAuthToken: '' },
  ],
  [
    'surveys for a device go by the device, not by its record',
    visitor,
    () => registerService.BeforeRegBatchJoBFromMobileForSurvey('record', 'android', 'phone'),
    'POST mobileApp/phone/instantSurveys/beforeReg',
    { platform: 'android', uuid: 'phone' },
  ],
  [
    'the tabs of a visitor',
    visitor,
    () => categoriesService.DynamicMobileDashboard('phone', 'BS', true, null),
    'GET mobileApp/tabButtons/afterReg/phone/BS/true',
  ],
  [
    'the tabs of a user',
    user,
    () => categoriesService.DynamicMobileDashboard('phone', 'BS', true, 'u1'),
    'GET mobileApp/tabButtons/afterReg/phone/BS/true?endUserId=u1',
  ],
  [
    'the categories that a visitor looked at',
    visitor,
    () => categoriesService.recentlyviewdcatPOST('phone', [], null),
    'POST mobileappext/WebCategories/endUserRecentlyViewedCatList',
    { uuid: 'phone', recent_categories_List: [] },
  ],
  [
    'companies by channel, always up to 300',
    visitor,
    () => categoriesService.Getcommcustlistbychanneltype('donate', 0, 50, 'asc', 'distance', 25, -77, 'fish & chips'),
    'GET mobileApp/commcustdetails/type/donate?page=0&limit=300&order=asc&orderBy=distance' +
      '&lattitude=25&longitude=-77&searchKey=fish%20%26%20chips',
  ],
  [
    'a new card, before the device was located',
    user,
    () => paymentservice.newcardadding('token', 'Ana', '123'),
    'POST mobileappext/addStripeCard',
    {
      endUserId: 'u1',
      endUserName: 'Ana',
      endUserMobileNum: '+1242',
      stripTokenId: 'token',
      cardHolderName: 'Ana',
      cvc: '123',
      userLocation: [null, null],
    },
  ],
  [
    'Sand Dollar for a merchant',
    { ...user, ...located },
    () => paymentservice.sdtocommercialcusttransferpost('c1', 'c2', 'd1', 'd2', 'u1', 'm1', 5),
    'POST mobileappext/userToMerchantSandDollarPayment',
    {
      senderCardId: 'c1',
      receiverCardId: 'c2',
      senderDeviceNo: 'd1',
      receiverDeviceNo: 'd2',
      senderId: 'u1',
      receiverId: 'm1',
      amt: 5,
      userLocation: [25, -77],
    },
  ],
])('%s', async (_, state, call, request, body) => {
  Object.assign(context, state)
  await call()
  const [url, init] = vi.mocked(fetch).mock.calls[0]!
  expect(`${init!.method} ${String(url).slice(BaseURL.length)}`).toBe(request)
  expect(init!.body && JSON.parse(String(init!.body))).toEqual(body)
})

test('of the security questions only the texts of the last set stay on the phone', async () => {
  answer({ qnsAns: [{ Old: 'secret' }, { 'First pet?': 'secret', 'A street?': 'secret' }], walletPinStatus: true })
  await expect(walletservice.forgotpassword('u1')).resolves.toEqual({
    questions: ['First pet?', 'A street?'],
    walletPinStatus: true,
  })
})
