/*
 * Checks what the service functions send to the server. Each case of the table puts a visitor, a
 * signed-in user or a position into the shared `context`, calls one function and compares the
 * first request that reached `fetch`: method, path with query, and JSON body. The order is fixed:
 * empty the context, set the state, call, read the recorded request. The tests after the table
 * turn to the way back: what is kept of a reply, when nothing is sent, and how a refusal gets to
 * the caller and the log.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { billerTime, shopTime } from '../src/rules/dates'
import { campaignservice, type AwardedCoupon } from '../src/services/campaignservice'
import { categoriesService } from '../src/services/categoriesservice'
import { couponservice } from '../src/services/couponservice'
import { customerservice } from '../src/services/customerservice'
import { ecommerceService } from '../src/services/ecommerceservice'
import { paymentservice } from '../src/services/paymentservice'
import { registerService } from '../src/services/registerservice'
import { walletservice } from '../src/services/walletservice'
import type { ShopOrder } from '../src/services/shop/records'
import { BaseURL, EcommerceBaseURL } from '../src/settings'
import { context } from '../src/shell/context'

/**
 * Each call gets a new `Response`, since the body of one can be read just once. `vi.fn` keeps the
 * arguments, which the table reads back from `mock.calls`.
 */
const answer = (reply: unknown) =>
  vi.stubGlobal(
    'fetch',
    vi.fn(async () => Response.json(reply)),
  )

beforeEach(() => {
  // The test shares this object with the code that it calls, so it is emptied key by key; a new
  // object would not reach the services.
  for (const key of Object.keys(context)) delete context[key as keyof typeof context]
  answer({})
})

const visitor = {}
/**
 * It is the `id` that makes somebody signed in: the pending registration in the table has a
 * `CURRENT_USER` with a name but no `id`, and its request still ends in `before`.
 */
const user = { CURRENT_USER: { id: 'u1', endUserName: 'Ana', mobileNum: '+1242' } }
/**
 * Spread into the state where a body must carry a position. Without it the new card goes out with
 * `[null, null]`, so a missing position does not hold up the request.
 */
const located = { CurrentLatitude: 25, CurrentLongitude: -77 }

/**
 * Carries both link pairs, so that the cases show which one is picked: from a survey, as type
 * `GC`, it is sent with the graphic pair, while the campaign call turns the type into `SC` and
 * sends the static pair. `coverCouponURL` is in neither body.
 */
const coupon: AwardedCoupon = {
  couponId: 'k1',
  endUserId: 'u1',
  commCustId: 'c1',
  commCustName: 'Bakery',
  couponExpiry: 1900000000,
  couponURL: 'cake.png',
  coverCouponURL: 'cover.png',
  type: 'GC',
  staticNotificationLinkType: 'none',
  staticNotificationLink: '',
  graphicNotificationLinkType: 'external',
  graphicNotificationLink: 'https://bakery.example',
}
/**
 * The part that both coupon calls share. `couponExpiry` goes out as `expiryDtTime`, and
 * `receivedDtTime` is the clock of the test in seconds: 1770000000250 ms / 1000 = 1770000000.25,
 * with the fraction kept.
 */
const sentCoupon = {
  couponId: 'k1',
  endUserId: 'u1',
  commCustId: 'c1',
  commCustName: 'Bakery',
  expiryDtTime: 1900000000,
  receivedDtTime: 1770000000.25,
  couponURL: 'cake.png',
}

/** For delivery, without a coupon or a convenience fee. */
const order: ShopOrder = {
  user: { userId: 'u1', userName: 'Ana', email: 'ana@example.com', phone: '+1242', fax: 'NA' },
  paymentType: 'endusercredits',
  grandTotal: 1200,
  companyName: 'Bakery',
  items_quantity: 1,
  productList: [{ productId: 'p1', quantity: 2, cartId: 'l1', salePrice: 600 }],
  userOrderProductAttrs: [],
  couponCode: null,
  coupon_discountUnit: null,
  coupon_discountValue: 0,
  baseGrandTotal: '$1,234.50',
  checkOutFrom: 'cart',
  productNetAmount: 1200,
  createdDateTime: shopTime(new Date(2021, 0, 1, 0, 5, 3)),
  shippingType: 'standard',
  shippingCharge: 0,
  pickUpStoreId: 0,
  vatTaxCharged: 0,
  subtotal: 1200,
}

/**
 * The sums belong together: 20 + 0.55 + 0.04 = 20.59. The case adds a `netAmount` of 0 and
 * `kwFees` of 3, and expects the 3 to go out as 0: without a purchase that fee falls away.
 */
const cashBackOnly = {
  endUserId: 'u1',
  commCustId: 'k1',
  publicChannelId: 'ch1',
  description: 'Lunch',
  cashBackPayment: true,
  cashBackAmt: 20,
  cashBackKWFees: 0.55,
  cashBackVatAmt: 0.04,
  paymentAmtWithCashBack: 20.59,
  contributionModule: false,
  contributes: [],
}
/**
 * `epayDtTime` is built from local date parts, so its text does not depend on the time zone of the
 * machine; the case spells it out as `2024-3-7 9:05:7`, where just the minutes are padded. The
 * amounts are added there as texts and must arrive as numbers, '102.50' as 102.5.
 */
const billAtOutsideBiller = {
  paymentType: 'kvCredits' as const,
  receiverDeviceNo: 'sand1',
  paymentDate: '2024-03-07',
  paymentTime: '09:05:07',
  userId: 'u1',
  commCustId: 'k1',
  publicChannelId: 'ch1',
  labelName: 'Cable',
  epayActNum: '12345678',
  epayPayActName: 'Ana',
  epayLocation: 'Nassau',
  epayDtTime: billerTime(new Date(2024, 2, 7, 9, 5, 7)),
}

const sandDollarTransfer = {
  senderCardId: 'c1',
  receiverCardId: 'c2',
  senderDeviceNo: 'd1',
  receiverDeviceNo: 'd2',
  senderId: 'u1',
  receiverId: 'm1',
  amt: 5,
}
/**
 * `refundedAmount` stays the text '11.50' on its way, unlike the amounts of a bill. `endUserId` is
 * the other user, u2, while name and number of the clerk are taken from whoever is signed in.
 */
const refund = {
  endUserId: 'u2',
  commCustId: 'k1',
  publicChannelId: 'ch1',
  transactionId: 't1',
  refundedAmount: '11.50',
  cashBackTransId: '',
  cashBackPayment: false,
  description: 'Cold soup',
}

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
    () =>
      categoriesService.Getcommcustlistbychanneltype({
        type: 'donate',
        place: [25, -77],
        page: 0,
        order: 'asc',
        orderBy: 'distance',
        searchKey: 'fish & chips',
      }),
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
    () => paymentservice.sdtocommercialcusttransferpost(sandDollarTransfer),
    'POST mobileappext/userToMerchantSandDollarPayment',
    { ...sandDollarTransfer, userLocation: [25, -77] },
  ],
  [
    'a page of a category, on a route that the server takes from the same table',
    user,
    () =>
      customerservice.getAllCustomersallafterreg({
        categoryId: 'c1',
        countryCode: 'all',
        endUserId: 'u1',
        place: [25, -77],
        radius: '3.00 ',
        page: 2,
        limit: 150,
        commCustName: '',
        order: 'DistanceOrder',
      }),
    'POST mobileApp/afterReg/categoryId/c1/25/-77/country/all/3.00%20/endUserId/u1?page=2&limit=150',
    { commCustName: '', order: 'DistanceOrder' },
  ],
  [
    'cash back without a purchase',
    located,
    () => customerservice.premiumscanandpaypost({ ...cashBackOnly, netAmount: 0, shareAmount: 0, kwFees: 3 }),
    'POST mobileApp/premiumScanPayment',
    { ...cashBackOnly, netAmount: 0, shareAmount: 0, kwFees: 0, premiumPayment: false, userLocation: [25, -77] },
  ],
  [
    'a bill at an outside biller: amounts as numbers, the position of the device',
    located,
    () =>
      customerservice.billpaymentsthirdparty({
        ...billAtOutsideBiller,
        paymentAmount: '102.50',
        actualBillpayment: '100',
        kwFees: '2.50',
      }),
    'POST mobileApp/billpayments',
    {
      ...billAtOutsideBiller,
      paymentAmount: 102.5,
      actualBillpayment: 100,
      kwFees: 2.5,
      epayDtTime: '2024-3-7 9:05:7',
      cableBahamasPay: true,
      userLocation: [25, -77],
    },
  ],
  [
    'a refund by the app user, to another one',
    { ...user, ...located },
    () => customerservice.scanandpaycashbakcrefund({ ...refund, scannedPayment: true }),
    'PUT mobileApp/refundScannedPaymentWithCashback',
    { ...refund, scannedPayment: true, clerkMobileNum: '+1242', clerkName: 'Ana', userLocation: [25, -77] },
  ],
  [
    'a batch report of cancelled payments',
    user,
    () =>
      customerservice.batchreportsearch({
        commCustId: 'k1',
        member: 'all',
        startDate: 1,
        endDate: 2,
        kind: 'cancelled',
        contributionModule: false,
      }),
    'POST mobileApp/scannedPaymentsBatchReport/commCustId/k1/transType/cancelled',
    {
      startDate: 1,
      endDate: 2,
      clerkName: null,
      transactionId: null,
      clerkMobileNum: 'all',
      cashBackPayment: false,
      status: 'cancelled',
    },
  ],
  ...(
    [
      ['transaction', 'transaction', 'updatedDate', { cashBackPayment: false, contributionModule: true }],
      ['refund', 'refund', 'createdDtTime', { cashBackPayment: false }],
      ['cashback', 'transaction', 'updatedDate', { cashBackPayment: true }],
      ['cancelled', 'transaction', 'updatedDate', { cashBackPayment: false, status: 'cancelled' }],
    ] as const
  ).map(([kind, list, orderBy, ofKind]): [string, object, () => unknown, string, object] => [
    `a filtered report of kind ${kind}`,
    user,
    () =>
      customerservice.reportsearchfiltertransactionpremium({
        commCustId: 'k1',
        member: 'e1',
        page: 0,
        limit: 1000,
        transactionId: null,
        endUserName: 'Ana',
        startDate: 1,
        endDate: 2,
        kind,
        contributionModule: true,
      }),
    `POST mobileApp/premiumScanPay/commCustId/k1/transType/${list}?page=0&limit=1000&order=desc&orderBy=${orderBy}`,
    {
      startDate: 1,
      endDate: 2,
      clerkName: null,
      transactionId: null,
      endUserMobileNum: null,
      endUserName: 'Ana',
      clerkId: 'e1',
      ...ofKind,
    },
  ]),
  [
    'coupons, by who is signed in and not by the id',
    user,
    () => couponservice.getAllCouponsData('phone'),
    'GET mobileappext/notifications/staticCoupon/phone',
  ],
  [
    'the notifications of a visitor',
    visitor,
    () => couponservice.getAllNotificationsData('phone'),
    'GET mobileappext/notifications/phone/before',
  ],
  [
    'an advertisement won in a survey channel, which knows no device',
    user,
    () => campaignservice.SurveyCouponservice(coupon),
    'POST mobileApp/survey/endUserSurveyCoupons',
    {
      ...sentCoupon,
      type: 'GC',
      graphicNotificationLinkType: 'external',
      graphicNotificationLink: 'https://bakery.example',
    },
  ],
  [
    'a coupon won in a campaign, always a static one',
    user,
    () => campaignservice.CampaignCouponservice(coupon, 'phone'),
    'POST mobileappext/enduserCampaigns/endUserCampaignCoupons',
    { ...sentCoupon, type: 'SC', staticNotificationLinkType: 'none', staticNotificationLink: '', uuid: 'phone' },
  ],
  [
    'pickup stores, with the position crosswise',
    visitor,
    () => ecommerceService.getstorepicupaddress('c1', -77, 25),
    'GET mobileAppEcommerce/customerpickupaddr/commCustId/c1?lattitude=-77&longitude=25',
  ],
  [
    'an order paid with credits',
    { ...user, ...located },
    () => ecommerceService.purchaceproduct('c1', order),
    'POST mobileAppEcommerce/orders/c1/create',
    {
      ...order,
      stripeDTO: null,
      baseGrandTotal: '1234.50',
      createdDateTime: '1-Jan-2021 24:05:3',
      lattitude: 25,
      longitude: -77,
      timeZone: expect.stringMatching(/^GMT[+-]\d{4}$/),
    },
  ],
])('%s', async (_, state, call, request, body) => {
  // Has to come before the call, since the coupon bodies take the time while they are built.
  // Without fake timers this replaces the date alone, so timeouts go on as usual.
  vi.setSystemTime(1770000000250)
  Object.assign(context, state)
  await call()
  // If nothing was sent there is no first call, and the destructuring throws, which fails the case
  // as well.
  const [url, init] = vi.mocked(fetch).mock.calls[0]!
  // Cuts off whichever base address is there; a `replace` that finds nothing leaves the text
  // alone. The rows can thus name bare paths, but they do not tell which base was used.
  const path = String(url).replace(EcommerceBaseURL, '').replace(BaseURL, '')
  // The query is compared as encoded text, so its order and escaping count too: 'fish & chips' has
  // to become `fish%20%26%20chips`, and the blank at the end of the radius '3.00 ' becomes `%20`.
  expect(`${init!.method} ${path}`).toBe(request)
  // Requests without a body yield undefined on both sides. In the order, '$1,234.50' is reduced to
  // '1234.50', and five past midnight reads `24:05:3`. Its time zone is matched by a pattern, as
  // it depends on the machine.
  expect(init!.body && JSON.parse(String(init!.body))).toEqual(body)
})

test('of the security questions only the texts of the last set stay on the phone', async () => {
  // Questions are the keys, answers the values. The first set, with `Old`, is to be dropped, and
  // the answers all read 'secret', so that one slipping through would show up in the comparison.
  answer({ qnsAns: [{ Old: 'secret' }, { 'First pet?': 'secret', 'A street?': 'secret' }], walletPinStatus: true })
  await expect(walletservice.forgotpassword('u1')).resolves.toEqual({
    questions: ['First pet?', 'A street?'],
    walletPinStatus: true,
  })
})

test('a coupon of an unknown kind is not sent, and nobody waits for it', async () => {
  // The type does not allow 'XX', hence the detour over `unknown`.
  const other = { ...coupon, type: 'XX' } as unknown as AwardedCoupon
  await expect(campaignservice.SurveyCouponservice(other)).resolves.toBeUndefined()
  expect(fetch).not.toHaveBeenCalled()
})

test('a failed shop call reaches its caller and the log', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.stubGlobal('fetch', async () => Response.json({ message: 'Sold out' }, { status: 409 }))
  const adding = ecommerceService.postproddetailstocart('u1', 'c1', [], [], 0)
  // The body of the 409 reply arrives under `data` of the error, so a caller can show the words of
  // the server.
  await expect(adding).rejects.toMatchObject({ data: { message: 'Sold out' } })
  // Compares the complete list of calls: one entry with a fixed text and no second argument, so
  // the server's words do not get into the log.
  expect(logged.mock.calls).toEqual([['a request has failed']])
})
