/**
 * Routes that the app and its server both take from here, by the name of the call that uses them.
 * The call fills one in:       get<boolean>(fill(routes.getcommcustfavstatus, { commCustId, endUserId }))
 * the sandbox listens to it:   main.get(routes.getcommcustfavstatus, (c) => c.json(… c.req.param('endUserId') …))
 * All are GET, but for those marked otherwise. The file imports nothing, since the sandbox runs without the app.
 */
export const routes = {
  // company records and channels
  getCustomerWithFavsadvanceNew: '/mobileappext/commcusts/:commCustId/endUserId/:endUserId',
  getAllCustomersNewindividual: '/mobileApp/beforeReg/commcusts/:commCustId',
  getAllCustomerPublicChannelData: '/mobileApp/commcusts/:commCustId/publicChannels',
  GETPublichChanneldata: '/mobileApp/publicChannels/:publicChannelId',
  getAllCustomerImageChannelData: '/mobileApp/commcusts/:commCustId/imageChannels',
  getAllCustomerIndividualImageChannelData: '/mobileApp/commcusts/:commCustId/imageChannels/:channelId',
  getAllCustomerserviceChannelData: '/mobileApp/commcusts/:commCustId/serviceChannels',
  getAllCustomerserviceChannelDataWithchannel: '/mobileApp/commcusts/:commCustId/serviceChannels/:channelId',
  getcommcustfavstatus: '/mobileappext/endUserFavoirtes/:commCustId/endUserId/:endUserId',
  commcustdetailsbyidforscanndpay: '/mobileApp/commcusts/:commCustId/paymentChannel',
  commcustdetailsbyidforscanndpaypremium: '/mobileApp/commcusts/:commCustId/paymentChannel/:type',
  getmcommstorestatus: '/mobileApp/commcusts/:commCustId/storeStatus/:type',

  // lists and counts
  /** POST with `commCustName` and `order`; `page` and `limit` in the query */
  getAllCustomersallafterreg:
    '/mobileApp/afterReg/categoryId/:categoryId/:latitude/:longitude/country/:countryCode/:radius/endUserId/:endUserId',
  getAllFavarouteCustomersNew: '/mobileappext/endUserFavoirtes/enduserId/:endUserId/mobile',
  getAllCustomersCount: '/mobileApp/commcusts/count',
  getWeatherBannerImages: '/mobileApp/weatherBanner/country/:country/:place',
  getAllCount: '/mobileappext/analytics/clicks/:endUserId/:categoryId/:commCustId',
  getAllChannelsCount: '/mobileappext/analytics/functionalComm/:endUserId/:categoryId/:commCustId',

  // surveys
  getSuverydataforLinks: '/mobileApp/surveys/links/endUserId/:endUserId',
  getSurveydetailswithid: '/mobileApp/surveys/:surveyId/details/endUserId/:endUserId',
  getSurveycampaigndata: '/mobileApp/surveys/endUserId/:endUserId',
  getSurveychaneeldata: '/mobileApp/commcusts/:commCustId/surveyChannels',
  getNewsurveyinfo: '/mobileApp/commcusts/:commCustId/surveys/new',
  getenduseransweredsurveyinfo: '/mobileApp/commcusts/:commCustId/surveys/answered/endUserId/:endUserId',
  getsurveywithendusrcommcustid: '/mobileApp/commcusts/:commCustId/surveys/endUserId/:endUserId',

  // scan and pay
  /** POST with `code` */
  scanandpaydecypition: '/mobileApp/merchantCode/decode',
  merchantcodevalidation: '/mobileApp/merchantCode/:merchantCode/validate',
  getcashbackmetadata: '/mobileApp/commcusts/:commCustId/contributionItems',
  totalcashbacklimit: '/mobileApp/cashBackLimit',
  toatlcashackrestrictionamt: '/mobileappext/cashBackTaken/endUserId/:endUserId/:kind',

  // accounts at an outside biller
  Allbillpaymentsaccounts: '/mobileappext/billerAccounts/endUserId/:endUserId',
  epaycablebahamasverify: '/mobileappext/billerAccounts/verify/:commCustId/:accountNumber',
  /** DELETE */
  epaycablebahamasaccountdelete: '/mobileappext/billerAccounts/:id',

  // point of sale
  postransactiongetbyid: '/mobileApp/scannedPayments/commCustId/:commCustId',
  postransactiongetbyidpremium: '/mobileApp/premiumPayments/commCustId/:commCustId',
  scanandpayrefundlist: '/mobileApp/scannedPaymentRefunds/commCustId/:commCustId',
  scanandpayrefundlistpremium: '/mobileApp/premiumPaymentRefunds/commCustId/:commCustId',
  getallposmemberslist: '/mobileApp/posMembers/:commCustId/:posId',
  getallposmemberslistpremium: '/mobileApp/premiumPOSMembers/:commCustId/:posId',
  loginuserdetailspremium: '/mobileApp/premiumPOSMem/loggedIn/:mobileNum/:commCustId',
  getpremiumempidget: '/mobileApp/premiumPOSMem/:empId/commCustId/:commCustId',

  // chat
  getblockstatusofcommcust: '/mobileappext/chat/blockStatus/:commCustId/:endUserId',
  getcommcutchatcountcount: '/mobileappext/chat/unreadCount/:endUserId/:commCustId',
} as const
