/*
 * Runs the app's API functions on a test phone against the sandbox and checks that a call changes
 * the records once, however its request or response gets lost. A test usually sets up the records
 * and logs in through `resetAndPrepare`, then sets `phone.findFault`, which picks a fault by the
 * path of a request, and then lets the app act. Afterwards it reads the sandbox's records
 * directly. Later tables borrow entries from `cases`. Preparations store the order they pick in
 * the shared variable `order`, from which actions and counts read it, so the tests must run one
 * after another.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { orderStatus } from '@/api/codes/order'
import { HermesType, trialReportStatuses } from '@/api/codes/promotion'
import { merchantEntryStatus } from '@/api/codes/store'
import { app } from './app'
import { useTestPhone, type NetworkFault } from './test-phone'
import {
  encrypted,
  logInMember,
  logInOrRegister,
  newShopper,
  origin,
  proveIdentityBySms,
  verificationCodeFor,
} from './testing'
import {
  activities,
  activityRegistrations,
  addTransaction,
  addMemberDiscountCode,
  moneyApplicationsOf,
  balanceOf,
  bargainCuts,
  bargainPricesOf,
  bargains,
  captains,
  cartLinesOf,
  returnCasesOf,
  receiptChannelsOf,
  couponsOf,
  discountCodeByText,
  lotteryDraws,
  offerParticipantsOf,
  giftCards,
  productByName,
  invoicesOf,
  issueInvoice,
  workingStationOf,
  lotteries,
  makerPapersOf,
  memberById,
  memberDiscountCodes,
  members,
  merchantApplications,
  now,
  sharingOffersOf,
  openSharingOffersOf,
  orders,
  parcelsForStation,
  pickingCards,
  pieceCountsOf,
  findOrCreatePickupCodes,
  shopBankAccounts,
  requestInvoices,
  returnCases,
  returnStatus,
  campaignsOfType,
  orderStateOf,
  storeIdsWithoutInvoice,
  markParcelAsArrived,
  timeText,
  trialReports,
  invoiceTitlesOf,
  type Order,
  type OrderLine,
} from './world'

const phone = useTestPhone()
// The `void` keeps the hook from returning the spy. Vitest takes a function returned by
// `beforeEach` for a cleanup and would call it after the test.
beforeEach(() => void vi.spyOn(console, 'error').mockImplementation(() => {}))

/**
 * One call to test. The main test runs `prepare`, passes its result to `act` and compares `count`
 * with the value that an undisturbed call leads to. The result of `prepare` is kept for the second
 * try, so `act` must not change it in a way that alters what is sent.
 */
interface Case {
  /** Mobile number of the member who sends the call. If missing: the demo member. */
  as?: string
  /** Path of the call that must not take effect twice. */
  path: string
  /** Prepares the records and returns the data for `act`. The first and the second try get the same data. */
  prepare?: () => unknown
  act: (given: any) => Promise<any>
  /** Returns a value that shows whether the call has taken effect, such as the number of records. */
  count: () => unknown
  /** Whether the app gives up the call if its requests before the call fail. */
  needsEarlierRequests?: boolean
  /**
   * Message by which the server refuses the second try if the first has taken effect. Members understand it, so the
   * test accepts it.
   */
  refusalMessage?: string
  /** Whether the services send their alternative responses, which they define by `defineAlternatives`. */
  wantsAlternatives?: boolean
}

const demoMemberId = () => members[0].id
const withdrawalAccount = () => ({ type: 1, channelId: receiptChannelsOf(demoMemberId())[0].id })
/** Order on which the current test case acts. */
let order: Order
/**
 * Builds a `prepare` that leaves its result in `order` and returns nothing, so `act` gets no data
 * and reads `order` itself. Any truthy result of `isWanted` counts, such as a length. If no order
 * matches, `order` becomes undefined and the next access to it throws.
 */
const selectOrder = (isWanted: (order: Order) => unknown) => () => {
  order = orders.find((one) => one.memberId === demoMemberId() && isWanted(one))!
}
const selectOrderAllowing = (operation: string) => selectOrder((one) => orderStateOf(one).operations[operation].display)
/**
 * Serves several cases at once. Whichever of the three values a call changes, the array differs
 * from the one before, and `toEqual` compares arrays by content.
 */
const orderState = () => [order.status, order.delayedDays, order.isHidden]

const remitter = {
  remitterBank: '招商银行',
  remitterSubBank: '世纪大道支行',
  remitterName: '林小满',
  remitterNumber: '6225',
}

const captain = '13900000000'
const firstParcel = () => parcelsForStation(workingStationOf(10002)?.id).at(0)!
const skuIdOf = (name: string) => productByName(name).skus[0].id
const shirt = () => productByName('印花纯棉T恤')
/**
 * The import waits until the call, as in the helpers below, so this module doesn't load the app's
 * API functions before `useTestPhone()` has run.
 */
const addNoodlesToCart = async () =>
  (await import('@/api/product')).cardAdd({
    businessType: 1,
    addAddress: { regionCode: 310115 },
    detail: { storeMpId: skuIdOf('手工拉面'), num: 2 },
  })

/**
 * The entry that may be corrected comes first and the prepared record second. This is the order in
 * which the test of corrections calls `send`, so the function fits there as it is.
 */
const sendTrackingNumber = async (courierNumber: string, { id, code: returnCode }: { id: number; code: string }) =>
  (await import('@/api/after-sale')).editLogistics(id, {
    returnCode,
    deliveryCompanyId: 1,
    deliveryCompanyName: '',
    courierNumber,
  })

const registerForEvent = async (applyId: number, applyUser = '小满') =>
  (await import('@/api/activity-registration')).addActivityRegistration({
    applyUser,
    applyUserMobile: '13800000000',
    applyId,
    userId: demoMemberId(),
  })
const applyAsCaptain = async (captainName = '小满') =>
  (await import('@/api/captain')).captainInfoAdd({ id: '', captainName, selfStationType: 3, selfStation: null })
/**
 * The record id 1 must match the draw that the preparation of 'a claimed prize' adds.
 */
const claimPrize = async (receiverAddress = '世纪大道100号') =>
  (await import('@/api/lottery')).claimPostedPrize({
    lotteryRecordId: 1,
    receiverName: '小满',
    receiverMobile: '13800000000',
    receiverAddress,
  })
const startBargain = async (addressId = 1) => {
  const { id, productId } = campaignsOfType(2300)[0]
  const { getAddBargainOrder } = await import('@/api/bargain')
  return getAddBargainOrder({ hermesId: id, mpId: productId, userAddress: { id: addressId }, areaCode: 310115 })
}
const becomeMaker = async (makerNum = '800001') => (await import('@/api/maker')).addMakerInfo({ makerNum })
const addAlipayAccount = async (accountNo = '13912380001') =>
  (await import('@/api/receipt-channel')).add({ type: 1, accountNo, accountName: '小桃' })
/**
 * Returns a single piece, whatever the quantity of the line. The order's code comes from the
 * shared `order`, so the line must belong to that order.
 */
const returnOnePieceOf = async ({ id: soItemId }: OrderLine) =>
  (await import('@/api/after-sale')).orderReturnAdd({
    orderCode: order.code,
    soItemId: String(soItemId),
    type: 1,
    goodsReturnType: 0,
    itemList: [
      {
        soItemId,
        id: '',
        returnId: '',
        returnProductItemNum: 1,
        applyUnionReturnAmount: 999,
        goodsStatus: 0,
        goodsReturnType: 0,
        returnReason: 1,
        returnRemark: '',
        picList: [],
        videoList: [],
        unitPrice: 10,
        maxItemNum: 1,
      },
    ],
  })
const addBankCard = async (accountNo: string) => {
  const bank = { bankName: '招商银行', branchName: '世纪大道支行', identityCardNo: '310115199003078888' }
  const place = { provinceCode: '310000', provinceName: '上海市', cityCode: '310100', cityName: '上海市' }
  const area = { areaCode: '310115', areaName: '浦东新区' }
  const card = { type: 3, accountNo, accountName: '林小满', ...bank, ...place, ...area } as const
  return (await import('@/api/receipt-channel')).add(card)
}

const requestInvoice = async (replaces?: boolean, invoiceTitleContent = '小满') =>
  (await import('@/api/invoice')).myinvoiceapplyAdd(
    { orderCode: order.code, invoiceType: 1, invoiceTitleType: 1, invoiceTitleContent, email: 'a@b.cn' } as never,
    replaces,
  )

/**
 * The key names the test and is also how later tests find an entry, so a renamed key must be
 * changed there too. A case has to leave a different `count` after the call than before it, or the
 * test has nothing to measure.
 */
const cases: Record<string, Case> = {
  'a withdrawal of commission': {
    needsEarlierRequests: true,
    path: '/fintra-web/frontapi/withdrawal/apply/add',
    act: async () =>
      (await import('@/api/withdrawal')).add({ ...withdrawalAccount(), amount: 1, userId: demoMemberId() }),
    count: () => moneyApplicationsOf(demoMemberId(), 'commission').length,
  },
  'a withdrawal of share income': {
    needsEarlierRequests: true,
    path: '/fintra-web/frontapi/withdrawal/apply/add',
    act: async () => (await import('@/api/withdrawal')).add({ ...withdrawalAccount(), amount: 10, accountType: 9 }),
    count: () => moneyApplicationsOf(demoMemberId(), 'share').length,
  },
  'a withdrawal of a maker’s income': {
    needsEarlierRequests: true,
    path: '/agent-web/api/makerApi/cashOut',
    act: async () => (await import('@/api/maker')).cashOut({ cashOutAmount: 1 }),
    count: () => moneyApplicationsOf(demoMemberId(), 'maker').length,
  },
  'a coupon for points': {
    path: '/hermes-web/frontapi/common/user/coupon/receive',
    act: async () => (await import('@/api/coupon')).receiveCoupon({ id: 3500018 }),
    // Watches the coupons and the points together, so a repeat that only took points again would
    // show as well.
    count: () => [couponsOf(demoMemberId()).length, balanceOf(demoMemberId(), 'points')],
  },
  'a sign-in': {
    path: '/membra-web/frontapi/mysign/record/add',
    act: async () => (await import('@/api/points')).signWrite(),
    count: () => balanceOf(demoMemberId(), 'points'),
  },
  'a discount code': {
    path: '/hermes-web/frontapi/mydiscountcode/bind/add',
    act: async () => (await import('@/api/referral')).bindAdd({ referralCode: 'LUMENO95' }),
    count: () => memberDiscountCodes.length,
  },
  'a gift card': {
    path: '/membra-web/frontapi/mygiftcard/bind/add',
    prepare: () => giftCards.find(({ holderId }) => !holderId)!.password,
    act: async (cardPwd) => (await import('@/api/gift-card')).bindGiftCard({ cardPwd }),
    count: () => giftCards.filter(({ holderId }) => holderId).length,
  },
  'a bought card': {
    path: '/membra-web/frontapi/mycami/bind/add',
    prepare() {
      // Calls the selecting function at once, since the code of `order` is needed in the next
      // statement. `Object.assign` changes the stored card itself, which ties it to this order in
      // the sandbox's records too.
      selectOrder(() => true)()
      return Object.assign(
        giftCards.find(({ holderId }) => !holderId)!,
        { orderCode: order.code },
      ).password
    },
    act: async (cardPwd) => (await import('@/api/cami')).bindCard({ cardPwd, orderCode: order.code }),
    count: () => giftCards.filter(({ holderId }) => holderId).length,
  },
  'a card for one product': {
    path: '/membra-web/frontapi/mypickingcard/bind/add',
    prepare: () => pickingCards.find(({ holderId }) => !holderId)!.password,
    act: async (cardPwd) => (await import('@/api/picking-card')).bindPickingCard({ cardPwd }),
    count: () => pickingCards.filter(({ holderId }) => holderId).length,
  },
  'a recharge': {
    path: '/membra-web/frontapi/myindividual/apply/add',
    // Uploads the voucher through a separate shopper and before the test sets a fault, so the
    // upload can't get lost. `act` then needs just the URL.
    prepare: async () => {
      const body = new FormData()
      body.append('file', new File(['a voucher'], 'voucher.png', { type: 'image/png' }))
      const shopper = await logInMember()
      return (await shopper.call('/social-web/frontapi/common/file/add', { method: 'POST', body })).data.url
    },
    act: async (payUrl) =>
      (await import('@/api/recharge')).addWallet({
        changeAmount: '80',
        processDetail: { ...shopBankAccounts[0], ...remitter, payTime: timeText().slice(0, 16), payUrl },
      }),
    count: () => moneyApplicationsOf(demoMemberId(), 'wallet').length,
  },
  'a new maker': {
    as: captain,
    path: '/agent-web/api/makerApi/addMakerInfo',
    act: () => becomeMaker(),
    count: () => members.filter(({ makerNum }) => makerNum).length,
  },
  'an account for withdrawals': {
    as: '13912380001',
    path: '/fintra-web/frontapi/receiptchannel/add',
    act: () => addAlipayAccount(),
    // Relies on the login having added the member with this number as the last of `members`.
    count: () => receiptChannelsOf(members.at(-1)!.id).length,
  },
  'an account for withdrawals that goes': {
    path: '/fintra-web/frontapi/receiptchannel/delete',
    prepare: () => receiptChannelsOf(demoMemberId())[0].id,
    act: async (id) => (await import('@/api/receipt-channel')).del({ id }),
    count: () => receiptChannelsOf(demoMemberId()).length,
  },

  'goods in the cart': {
    path: '/frontier-trade-web/frontapi/cart/add/update',
    act: addNoodlesToCart,
    // Lists quantities instead of counting lines. If a repeat raised a line from 2 to 4, the
    // number of lines would stay the same.
    count: () => cartLinesOf(demoMemberId(), 1).map(({ num }) => num),
  },
  'more of what is in the cart': {
    path: '/frontier-trade-web/frontapi/cart/add/update',
    prepare: addNoodlesToCart,
    act: addNoodlesToCart,
    count: () => cartLinesOf(demoMemberId(), 1).map(({ num }) => num),
  },
  'a line that becomes one with another': {
    path: '/frontier-trade-web/frontapi/cart/change/sku/update',
    // Puts two variants of the shirt in the cart, 2 pieces of each, so that changing the first to
    // the second makes two lines one. The returned `contentBefore` is from before the change. The
    // second try gets it too, so the app can compare it with what `loadContent` finds.
    async prepare() {
      const { cardAdd } = await import('@/api/product')
      for (const { id } of shirt().skus.slice(0, 2))
        await cardAdd({
          businessType: 1,
          addAddress: { regionCode: 310115 },
          detail: { storeMpId: id, num: 2 },
        })
      const { getCartInfoList } = await import('@/api/cart')
      const loadCartContents = async () => {
        const { data } = await getCartInfoList({ businessType: 1, regionCode: 310115 })
        return JSON.stringify(data?.cartStoreList)
      }
      return { contentBefore: await loadCartContents(), loadContent: loadCartContents }
    },
    act: async (contents) => {
      const [line] = cartLinesOf(demoMemberId(), 1)
      const detail = { storeMpId: shirt().skus[1].id, num: 2 }
      return (await import('@/api/cart')).getCartChangeSkuUpdate({ businessType: 1, itemId: line.id, detail }, contents)
    },
    count: () => cartLinesOf(demoMemberId(), 1).map(({ num }) => num),
  },
  'an order’s goods in the cart': {
    path: '/frontier-trade-web/frontapi/cart/again/update',
    prepare: selectOrderAllowing('canRecart'),
    act: async () =>
      (await import('@/api/cart')).getCartAgainUpdate({
        businessType: 1,
        orderCode: order.code,
        processType: 2,
        addAddress: { regionCode: 310115 },
      }),
    count: () => cartLinesOf(demoMemberId(), 1).map(({ num }) => num),
  },

  'a receipt': {
    path: '/oms-api/frontapi/myorder/order/confirm/update',
    prepare: selectOrderAllowing('canConfirmReceive'),
    act: async () => (await import('@/api/my-order')).updateOrderConfirm({ orderCode: order.code }),
    count: orderState,
  },
  'a longer time to receive': {
    path: '/oms-api/frontapi/myorder/delayReceiveDays/update',
    prepare: selectOrderAllowing('canDelayReceive'),
    act: async () => (await import('@/api/my-order')).getDelayReceive({ orderCode: order.code, delayReceiveDays: 7 }),
    count: orderState,
  },
  'a cancelled order': {
    path: '/oms-api/frontapi/myorder/order/cancel/update',
    prepare: selectOrderAllowing('canCancel'),
    act: async () =>
      (await import('@/api/my-order')).updateOrderCancel({
        orderCode: order.code,
        orderCancelReasonId: 1,
        orderCsCancelReason: '',
      }),
    count: orderState,
  },
  'a deleted order': {
    path: '/oms-api/frontapi/myorder/order/delete',
    prepare: selectOrderAllowing('canDelete'),
    act: async () => (await import('@/api/my-order')).postDeleteOrder({ orderCode: order.code }),
    count: orderState,
  },
  'a return of one piece of two': {
    path: '/oms-api/frontapi/myreverseordercenter/order/return/add',
    prepare: selectOrder((one) => one.status === 1050 && !one.isAfterSale && one.lines.some(({ num }) => num > 1)),
    // Picks a line with more than one piece. After the first return a piece is left, so a repeat
    // could be accepted and would then show as a second case.
    act: () => returnOnePieceOf(order.lines.find(({ num }) => num > 1)!),
    count: () => returnCasesOf(order).length,
  },
  'goods on their way back': {
    path: '/oms-api/frontapi/myreverseordercenter/edit/logistics/update',
    prepare: () => returnCases.find(({ status, isSent }) => status === returnStatus.sending && !isSent)!,
    act: (one) => sendTrackingNumber('SF12345', one),
    count: () => returnCases.filter(({ isSent }) => isSent).length,
  },
  'a deleted return': {
    path: '/oms-api/frontapi/myreverseordercenter/order/return/delete',
    prepare: () => returnCases.find(({ status }) => status === returnStatus.refunded)!,
    act: async ({ id }) => (await import('@/api/after-sale')).orderReturnDelete({ id }),
    count: () => returnCases.filter(({ isHidden }) => isHidden).length,
  },
  'an invoice': {
    path: '/oms-api/frontapi/myinvoice/apply/add',
    prepare: selectOrder((one) => storeIdsWithoutInvoice(one).length),
    act: () => requestInvoice(),
    count: () => invoicesOf(order).length,
  },
  'an invoice in place of another': {
    path: '/oms-api/frontapi/myinvoice/apply/add',
    prepare: selectOrderAllowing('canReorderInvoice'),
    act: () => requestInvoice(true),
    count: () => invoicesOf(order).length,
  },
  'an invoice title': {
    path: '/membra-web/frontapi/myinvoicetitle/info/add',
    act: async () =>
      (await import('@/api/invoice-title')).myinvoiceapplyAdd({
        id: 0,
        invoiceType: 1,
        invoiceTitleType: 1,
        invoiceTitleContent: '小满',
      } as never),
    count: () => invoiceTitlesOf(demoMemberId()).length,
  },
  'an invoice title that goes': {
    path: '/membra-web/frontapi/myinvoicetitle/info/delete',
    prepare: () => invoiceTitlesOf(demoMemberId())[0].id,
    act: async (id) => (await import('@/api/invoice-title')).infoDelete({ id }),
    count: () => invoiceTitlesOf(demoMemberId()).length,
  },

  'a free draw': {
    path: '/hermes-web/frontapi/lottery/post',
    act: async () => (await import('@/api/lottery')).lotteryPost({ hermesId: lotteries[0].id, isPointExchange: 0 }),
    count: () => lotteryDraws.length,
  },
  'a draw for points': {
    path: '/hermes-web/frontapi/lottery/post',
    async prepare() {
      // The draw wins nothing, so the app can see only by the spent points that it took place. A later payment of
      // points for something else mustn't confuse the app.
      for (const award of lotteries[0].awards) award.chance = award.type === 4 ? 100 : 0
      const other = { amount: 1, reason: '兑换', time: now() + 60_000 }
      addTransaction({ memberId: demoMemberId(), account: 'points', move: 'spend', ...other })
      // Takes a free draw first. The records therefore hold one more draw before the call, and the
      // app has to tell the new draw from this one.
      return (await import('@/api/lottery')).lotteryPost({ hermesId: lotteries[0].id, isPointExchange: 0 })
    },
    act: async () => (await import('@/api/lottery')).lotteryPost({ hermesId: lotteries[0].id, isPointExchange: 1 }),
    count: () => lotteryDraws.length,
  },
  'a claimed prize': {
    path: '/hermes-web/frontapi/lottery/user/post',
    prepare() {
      const [{ id, awards }] = lotteries
      const award = awards.find(({ type }) => type === 3)!
      lotteryDraws.push({
        id: 1,
        lotteryId: id,
        memberId: demoMemberId(),
        awardId: award.id,
        drawnAt: now(),
        isFree: true,
      })
    },
    act: () => claimPrize(),
    count: () => lotteryDraws.filter(({ claimedAt }) => claimedAt).length,
  },
  'a bargain': {
    path: '/hermes-web/frontapi/bargain/order/add',
    act: () => startBargain(),
    count: () => bargains.length,
  },
  'a cut for a friend': {
    as: '13912380002',
    path: '/hermes-web/frontapi/bargain/order/record/add',
    act: async () => (await import('@/api/bargain')).addBargainCut({ bargainOrderId: 1 }),
    count: () => bargainCuts.length,
    refusalMessage: '您已经帮好友砍过啦~',
  },
  'help with a friend’s order': {
    as: '13912380003',
    path: '/hermes-web/frontapi/orderhelping/record/add',
    prepare: selectOrder((one) => openSharingOffersOf(one).some(({ type }) => type === 3200)),
    act: async () =>
      (await import('@/api/order-promotion')).orderHelpingRecord(
        openSharingOffersOf(order).find(({ type }) => type === 3200)!,
      ),
    // Searches all offers and not only the open ones, so the offer is still found if the help
    // closes it.
    count: () =>
      offerParticipantsOf(
        order,
        sharingOffersOf(order).find(({ type }) => type === 3200)!,
      ).length,
  },

  'a registration for an event': {
    as: '13912380005',
    path: '/api/frontapi/activityregistration/activity/user/apply/add',
    // The member has an earlier registration that was cancelled. The app must not mistake it for the new one.
    prepare() {
      const { id } = activities.find(({ registration: [from, to] }) => from <= now() && now() < to)!
      const earlier = { id: 900, activityId: id, memberId: members.at(-1)!.id, appliedAt: now(), isCancelled: true }
      activityRegistrations.push(earlier)
      return id
    },
    act: (id) => registerForEvent(id),
    count: () => activityRegistrations.length,
  },
  'a captain’s first application': {
    as: '13912380006',
    path: '/hermes-web/frontapi/communitygrouponcaptain/captain/info/add',
    act: () => applyAsCaptain(),
    count: () => captains.length,
  },

  'a parcel at a station': {
    as: captain,
    path: '/hermes-web/frontapi/mysopackage/receive/update',
    act: async () =>
      (await import('@/api/sopackage')).postSopackageReceive({
        soPackageDTOList: [{ packageCode: firstParcel().code }],
      }),
    count: () => !!firstParcel().receivedAt,
  },
  'goods that are handed out': {
    as: captain,
    path: '/hermes-web/frontapi/communitygrouponverification/code/update',
    // Three pieces leave room for a repeat to show: the call hands out 1, and a second one would
    // make it 2 without exceeding the 3 ordered. The list to verify is loaded here, before the
    // test sets a fault, and both tries send the same data.
    prepare: async () => {
      markParcelAsArrived(firstParcel())
      order = firstParcel().orders[0]
      order.lines[0].num = 3
      const verificationCode = findOrCreatePickupCodes(order)[0].code
      const { data } = await (await import('@/api/verification')).getVerification({ verificationCode })
      // A real service may leave out `verifiedNum` as long as no goods were handed out.
      const line = { ...data!.canVerificationList![0], verifiedNum: undefined, verifyNum: 1 }
      return { verificationCode, verificationCodeList: [line] }
    },
    act: async (pieces) => (await import('@/api/verification')).updateVerification(pieces),
    count: () => pieceCountsOf(order, order.lines[0]).handedOut,
  },
}

/**
 * Clears the faults before the login, because a fault left from an earlier step could hit the
 * login or the preparation. The login precedes `prepare`, which may call the app's functions or
 * look for the new member at the end of `members`. `wantsAlternatives` is set back to false for
 * cases that don't ask for it.
 */
async function logInAndPrepare({ as = '13800000000', prepare, wantsAlternatives = false }: Case) {
  Object.assign(phone, { findFault: () => undefined, wantsAlternatives })
  await phone.logIn(as)
  return prepare?.()
}
/**
 * Sends the reset straight to the server and not through the phone, so `phone.findFault` doesn't
 * apply to it. It must come first, since the login and `prepare` work on the records that it
 * leaves.
 */
async function resetAndPrepare(one: Case) {
  await app.request(`${origin}/sandbox/control/reset`, { method: 'POST' })
  return logInAndPrepare(one)
}
const succeeds = (act: Promise<unknown>) =>
  act.then(
    () => true,
    () => false,
  )

const serviceVariants = [
  ['', false],
  [' with alternative responses', true],
] as const
/**
 * Yields two tests per case, such as 'a sign-in' and 'a sign-in with alternative responses'.
 */
const casesForAllVariants = Object.entries(cases).flatMap(([name, one]) =>
  serviceVariants.map(([suffix, wantsAlternatives]): [string, Case] => [name + suffix, { ...one, wantsAlternatives }]),
)
test.each(casesForAllVariants)(
  '%s: takes effect exactly once, even if a request or response gets lost',
  async (_, one) => {
    const { path, act, count, refusalMessage, needsEarlierRequests } = one
    // Runs once without faults to learn the right count. No reset precedes it, so the records at
    // the start of a test must give the same count as those after a reset.
    await act(await logInAndPrepare(one))
    const wanted = count()
    // Three faults, each short or long, make six rounds. A short one hits a single request; a long
    // one also cuts off what the app sends afterwards.
    const losses = (['out', 'back', 'twice'] as const).flatMap((way) =>
      [false, true].map((isLong) => ({ way, isLong })),
    )
    for (const { way, isLong } of losses) {
      const given = await resetAndPrepare(one)
      // Makes sure that the preparation alone doesn't reach the wanted count, or the round could
      // pass without the call.
      expect(count()).not.toEqual(wanted)
      let isSent = false
      // Lets requests pass until the tested path comes up, and gives that request the fault `way`.
      // Later requests pass if the loss is short. If it is long they get 'out', so the app can't
      // ask the server what became of the call.
      phone.findFault = (requestedPath): NetworkFault | undefined => {
        if (isSent || requestedPath !== path) return isSent && isLong ? 'out' : undefined
        isSent = true
        return way
      }
      const hasSucceeded = await succeeds(act(given))
      phone.findFault = () => undefined
      // Tries again after a failure, as a member would.
      const refusal = hasSucceeded ? undefined : await act(given).catch((error) => error)
      // `way` and `isLong` are part of the outcome so that a failed comparison names the round.
      // After a short 'back' or 'twice', the app must find out by itself that the call took
      // effect. After 'out' or a long loss it may fail, but the count must be right after the
      // second try.
      const outcome = {
        way,
        isLong,
        isFoundOut: hasSucceeded || way === 'out' || isLong,
        isUnderstood: [undefined, '0', 'earlier'].includes(refusal?.code) || refusal.message === refusalMessage,
        count: count(),
      }
      expect(outcome).toEqual({ way, isLong, isFoundOut: true, isUnderstood: true, count: wanted })
    }

    // In this second test, the app's earlier requests get lost. The app must send the call all the same, unless the
    // case has `needsEarlierRequests`.
    for (const ways of [['out', 'back'], [undefined]] as const) {
      const given = await resetAndPrepare(one)
      const unchanged = count()
      for (const way of ways) {
        let [hasEarlierRequests, isSent] = [false, false]
        // Loses whatever the app sends before the call and lets through what it sends after it.
        // `hasEarlierRequests` notes only requests from before the call.
        phone.findFault = (requestedPath): NetworkFault | undefined => {
          if (requestedPath !== path) {
            hasEarlierRequests ||= !isSent
            return isSent ? undefined : 'out'
          }
          isSent = true
          return way
        }
        const hasSucceeded = await succeeds(act(given))
        const hasArrived = !needsEarlierRequests && way !== 'out'
        // A case with `needsEarlierRequests` must not send the call at all. For the others, only
        // 'out' keeps it from taking effect.
        expect({ way, isSent, count: count() }).toEqual({
          way,
          isSent: !needsEarlierRequests,
          count: hasArrived ? wanted : unchanged,
        })
        if (!hasEarlierRequests) return // the app sends no requests before this call
        // The app lacks the state from before the call, so it can't tell that a call without a
        // response took effect. It may report success only if the call itself had no fault.
        expect({ way, hasSucceeded }).toEqual({ way, hasSucceeded: !needsEarlierRequests && !way })
      }
    }
  },
)

test('a discount code whose request was lost can be added again, even if another code was added meanwhile', async () => {
  const { bindAdd } = await import('@/api/referral')
  const { path, act, count } = cases['a discount code']
  await resetAndPrepare({ as: '13912380004', path, act, count })
  // Includes the code that the fault function adds. From n codes, `before` is n + 1, and the two
  // that are bound at the end make n + 3.
  const before = memberDiscountCodes.length + 1
  let isLost = false
  phone.findFault = (requestedPath) => {
    if (requestedPath !== path) return
    // Another code turns up while the request is under way. `isLost` makes sure that it's added
    // just once, even if the app sends the request again.
    if (!isLost) addMemberDiscountCode(members.at(-1)!.id, discountCodeByText('LUMENO95')!.id)
    isLost = true
    return 'out'
  }
  await expect(bindAdd({ referralCode: 'HELLO5' })).rejects.toBeTruthy()
  phone.findFault = () => undefined
  await bindAdd({ referralCode: 'BIG50' })
  await bindAdd({ referralCode: 'HELLO5' })
  expect(memberDiscountCodes).toHaveLength(before + 2)
})

test('an invoice that the order already has isn’t mistaken for one whose request was lost', async () => {
  const { path, act, prepare } = cases['an invoice']
  // This test doesn't read `count`, but `Case` requires it.
  await resetAndPrepare({ path, act, prepare, count: () => 0 })
  // The invoice enters the records before the app acts, so it can't be the result of the lost
  // call.
  requestInvoices(order, {})
  phone.findFault = (requestedPath) => (requestedPath === path ? 'out' : undefined)
  await expect(act(undefined)).rejects.toBeInstanceOf(Error)
})

test('an invoice whose response was lost isn’t mistaken for one with another title or for its replacement', async () => {
  const one = cases['an invoice']
  // Leaves the server with an invoice of which the app knows nothing: the response to the call is
  // lost, and so are the requests by which the app could look it up. The reset at the start lets
  // the test use this twice.
  async function loseFirstResponse() {
    await resetAndPrepare(one)
    let isSent = false
    phone.findFault = (requestedPath) => {
      if (requestedPath === one.path) isSent = true
      return isSent ? (requestedPath === one.path ? 'back' : 'out') : undefined
    }
    await expect(requestInvoice()).rejects.toBeInstanceOf(Error)
    phone.findFault = () => undefined
  }
  await loseFirstResponse()
  await expect(requestInvoice(false, '林小满')).rejects.toMatchObject({ message: '该订单已申请过发票' })
  await loseFirstResponse()
  issueInvoice(invoicesOf(order)[0])
  await requestInvoice(true)
  expect(invoicesOf(order)).toHaveLength(2)
})

test('a prize from another lottery isn’t mistaken for the result of a draw whose request was lost', async () => {
  const [{ id }, other] = lotteries
  const { path, act } = cases['a free draw']
  // The prize appears only while the request is being lost. An app that merely looked for a new
  // draw would take it for its own, although it belongs to `other`.
  phone.findFault = (requestedPath) => {
    if (requestedPath !== path) return
    const award = other.awards.find(({ type }) => type === 3)!
    lotteryDraws.push({
      id: 1,
      lotteryId: other.id,
      memberId: demoMemberId(),
      awardId: award.id,
      drawnAt: now(),
      isFree: true,
    })
    return 'out'
  }
  await phone.logIn('13800000000')
  await expect(act(id)).rejects.toBeInstanceOf(Error)
})

test('another friend’s cut of a bargain isn’t mistaken for the member’s cut whose request was lost', async () => {
  const { addBargainCut } = await import('@/api/bargain')
  const { path, act, count } = cases['a cut for a friend']
  await resetAndPrepare({ as: '13912380002', path, act, count })
  const [bargain] = bargains
  let isLost = false
  // Loses just the first request, and at that moment another member brings the price to its
  // lowest. The app can see the bargain changed but must not report a cut of its own. The expected
  // message says that the price is already at its lowest.
  phone.findFault = (requestedPath) => {
    if (isLost || requestedPath !== path) return
    isLost = true
    bargain.cut = bargainPricesOf(bargain).largestCut
    bargainCuts.push({ bargainId: bargain.id, memberId: 90_007, amount: 9, cutAt: now() })
    return 'out'
  }
  await expect(addBargainCut({ bargainOrderId: bargain.id })).rejects.toMatchObject({ message: '已砍到底价啦~' })
})

test('an SMS code logs in at the next tap, even if all responses to the first were lost', async () => {
  const { captchas: logIn } = await import('@/api/login')
  const mobile = '13712345678'
  await newShopper().post('/membra-web/frontapi/captchas/mobile/add', { mobile: await encrypted(mobile), scene: 6 })
  const login = { mobile, captchas: verificationCodeFor(mobile) } as Parameters<typeof logIn>[0]
  // Stays in force for repeated requests too, so the app can't get an answer within the first tap
  // although the server has processed the login.
  phone.findFault = (path) => (path.endsWith('/login/captchas/update') ? 'back' : undefined)
  await expect(logIn(login)).rejects.toBeInstanceOf(Error)
  phone.findFault = () => undefined
  // The first login already created the member, yet the answer must still say `isNew`.
  expect((await logIn(login)).data).toMatchObject({ mobile, isNew: true })
  await expect(logIn(login), 'a new login').rejects.toMatchObject({ message: expect.any(String) })
})

const published = '用了两周还好用'
const textAwaitingApproval = '想知道的加微信'
/**
 * Texts that members write. `send` takes the text first and the prepared target second, which lets
 * the table of corrections reuse entries.
 */
const texts: Record<
  string,
  { path: string; prepare: () => unknown; send: (text: string, given: any) => Promise<any> }
> = {
  'a question': {
    path: '/social-web/frontapi/productconsultpublish/product/consult/header/add',
    prepare: () => shirt().id,
    send: async (content, merchantProductId) =>
      (await import('@/api/product')).addProductConsult({ merchantProductId, headerType: 1, content }),
  },
  'an answer': {
    path: '/social-web/frontapi/myqa/answer/add',
    prepare: async () => (await (await import('@/api/qa')).getList({ headerType: 1, userIsAnsweredFlag: 0 })).data![0],
    send: async (content, { merchantProductConsultHeaderId, id: parentId }) =>
      (await import('@/api/qa')).addAnswer(
        { merchantProductConsultHeaderId, parentId, content, isAnonymity: 0, headerType: 1 },
        async () => demoMemberId(),
      ),
  },
  'a review': {
    path: '/social-web/frontapi/mycomment/publish/add',
    prepare: async () => (await (await import('@/api/comment-center')).order({ page: 1, limit: 1 })).data[0],
    send: async (content, { orderCode, storeId, soItemId, mainMpId }) =>
      (await import('@/api/comment')).commentAdd({
        orderCode,
        storeId,
        userMPCommentList: [
          { rate: 5, content, isHideUserName: 1, mpcPicList: [], orderId: '', orderCode, soItemId, mainMpId },
        ],
        storeComment: { rate: 5, logisticsRate: 5, serviceRate: 5 },
      }),
  },
  'a follow-up': {
    path: '/social-web/frontapi/mycomment/republish/add',
    prepare: async () =>
      (await (await import('@/api/comment-center')).comment({ page: 1, limit: 100 })).data.find(
        ({ hasFollow }) => !hasFollow,
      )!.id,
    send: async (addContent, mpCommentId) =>
      (await import('@/api/comment')).commentUpdate({ mpCommentId, addContent, addShinePicList: [] }),
  },
}

test.each(Object.entries(texts))(
  '%s: the app learns whether the text awaits approval, even if the response is lost',
  async (_, one) => {
    const { path, prepare, send } = one
    for (const text of [published, textAwaitingApproval]) {
      // Starts from a reset at every call, so both results stem from equal records. The tested
      // path keeps its fault while others pass, which leaves the app a way to look up its text.
      // The data must match exactly, so it may not contain values that differ between two runs.
      const resultOfSending = async (fault?: NetworkFault) => {
        const given = await resetAndPrepare({ prepare } as Case)
        phone.findFault = (requestedPath) => (requestedPath === path ? fault : undefined)
        return (await send(text, given)).data
      }
      expect(await resultOfSending('back')).toEqual(await resultOfSending())
    }
  },
)

interface Correction extends Pick<Case, 'as' | 'path' | 'prepare'> {
  /** The member's first entry, and its correction. */
  versions?: [first: any, corrected: any]
  send: (version: any, given: any) => Promise<unknown>
  /** Message for the member if the first version has arrived. If missing, the service saves the correction. */
  refusal?: string
}
const trialReport = (reportValue: string) => ({
  reportValue: reportValue.repeat(9),
  picUrls: JSON.stringify(['/sandbox-img/upload/1.png']),
})
/**
 * Makes a finished order look like a won trial and returns its code, by which the report refers to
 * the trial. It works as a `prepare` and as a step of another one.
 */
const winTrial = () => {
  selectOrder(({ status }) => status === orderStatus.done)()
  Object.assign(order, { campaignId: campaignsOfType(HermesType.trial)[0].id, drawnAt: now() })
  return order.code
}
/**
 * Changes the first application and returns it, so that `send` can use its data or its id. Both
 * cases that use it log in as member 10013.
 */
const merchantWithStatus = (status: number) => () => Object.assign(merchantApplications[0], { status })
const emails: [string, string] = ['xiaotao@lumeno.cn', 'xiao.tao@lumeno.cn']
/**
 * Spreads entries of the earlier tables and overrides what differs; leftover fields such as `act`
 * and `count` go unused here. The mobile numbers from `memberById` are read once as the module
 * loads, so a reset must leave them unchanged.
 */
const corrections: Record<string, Correction> = {
  'a review': { ...texts['a review'], refusal: '您上次的评价已提交' },
  'a follow-up': { ...texts['a follow-up'], refusal: '您上次的追评已提交' },
  'a tracking number': { ...cases['goods on their way back'], send: sendTrackingNumber, refusal: '物流信息已提交' },
  'a registration for an event': {
    ...cases['a registration for an event'],
    // Swaps the arguments, because `registerForEvent` expects the event first.
    send: (applyUser, id) => registerForEvent(id, applyUser),
  },
  'a captain’s first application': { ...cases['a captain’s first application'], send: applyAsCaptain },
  'the code of an inviting maker': {
    ...cases['a new maker'],
    versions: ['800001', '800003'],
    send: becomeMaker,
    refusal: '您已经是创客',
  },
  'a maker’s papers': {
    as: memberById(10015)!.mobile,
    path: '/agent-web/api/makerApi/addMakerApplyInfo',
    prepare: () => makerPapersOf(10015),
    send: async (contactName, papers) => (await import('@/api/maker')).addMakerApplyInfo({ ...papers, contactName }),
    refusal: '您的申请已提交，请勿重复提交',
  },
  'a company’s papers': {
    as: memberById(10013)!.mobile,
    path: '/membra-web/frontapi/mycooperate/apply/update',
    prepare: merchantWithStatus(merchantEntryStatus.refused),
    send: async (orgName, papers) => (await import('@/api/merchant-entry')).update({ ...papers, orgName }),
    refusal: '您的申请已提交，请勿重复提交',
  },
  'the proof of a deposit': {
    as: memberById(10013)!.mobile,
    path: '/membra-web/frontapi/mycooperate/voucher/update',
    prepare: merchantWithStatus(merchantEntryStatus.depositDue),
    versions: ['/private/10013-1.png', '/private/10013-2.png'],
    send: async (registeredDepositVoucher, { id }) =>
      (await import('@/api/merchant-entry')).registeredDepositVoucherUpload({ id, registeredDepositVoucher }),
    refusal: '您上次的凭证已提交',
  },
  'a report about a trial': {
    path: '/hermes-web/frontapi/trial/report/add',
    prepare: winTrial,
    send: async (text, trialApplyRecordId) =>
      (await import('@/api/trial')).addTrialReport({ ...trialReport(text), trialApplyRecordId }),
    refusal: '您已提交过试用报告',
  },
  'a changed report about a trial': {
    path: '/hermes-web/frontapi/trial/report/update',
    prepare() {
      const own = { memberId: demoMemberId(), orderCode: winTrial(), status: trialReportStatuses.refused }
      return Object.assign(trialReports[0], own).id
    },
    send: async (text, id) => (await import('@/api/trial')).updateTrialReport({ ...trialReport(text), id }),
    refusal: '您上次的试用报告已提交',
  },
  'the address for a prize': { ...cases['a claimed prize'], send: claimPrize, refusal: '您上次的领取信息已提交' },
  'the address for a bargain': {
    ...cases['a bargain'],
    versions: [1, 2],
    send: startBargain,
    refusal: '您上次的砍价已发起',
  },
  'an e-mail address': {
    as: '13912380007',
    path: '/membra-web/frontapi/bind/email/update',
    // Requests a code for both addresses and the proof of identity in advance. Both versions are
    // sent with the same proof, and the refusal below says that it's no longer valid once the
    // first has arrived.
    async prepare() {
      const shopper = await logInOrRegister('13912380007')
      for (const email of emails)
        await shopper.post('/membra-web/frontapi/captchas/email/add', { email: await encrypted(email), scene: 7 })
      return proveIdentityBySms(shopper, '13912380007', 7)
    },
    versions: emails,
    send: async (email, identification) =>
      (await import('@/api/bind')).email({ email, captchas: verificationCodeFor(email), identification }),
    refusal: '身份验证已失效，请重新验证',
  },
  'an account for withdrawals': {
    ...cases['an account for withdrawals'],
    versions: emails,
    send: addAlipayAccount,
    refusal: '您上次的账户已添加',
  },
}
test.each(Object.entries(corrections))(
  '%s: a correction isn’t mistaken for the first version, whose request or response was lost',
  async (_, { versions: [first, corrected] = ['SF12345', 'SF54321'], send, refusal = 'sent', ...one }) => {
    // Sends the first version with one fault and the correction with another, and returns what the
    // member learns in the end. Both meet the same records, since only the start of this function
    // resets them.
    const result = async (faultOfFirst: NetworkFault, faultOfCorrection?: NetworkFault) => {
      const given = await resetAndPrepare(one as Case)
      let isSent = false
      // The path keeps its fault if the app repeats the call, and other requests after the call
      // are lost, so the app can't learn what happened and must fail.
      phone.findFault = (requestedPath) => {
        isSent ||= requestedPath === one.path
        return requestedPath === one.path ? faultOfFirst : isSent ? 'out' : undefined
      }
      await expect(send(first, given)).rejects.toBeInstanceOf(Error)
      isSent = false
      phone.findFault = (requestedPath) => {
        isSent ||= requestedPath === one.path
        return requestedPath === one.path ? faultOfCorrection : undefined
      }
      // Separates three outcomes. 'never sent' stands for the mix-up: the app reports success
      // although the correction didn't leave the phone. A rejection gives the error's message.
      const sendCorrection = () =>
        send(corrected, given).then(
          () => (isSent ? 'sent' : 'never sent'),
          ({ message }) => message,
        )
      // The fault is still active after this, so the correction is lost in both tries.
      if (faultOfCorrection) await sendCorrection()
      return sendCorrection()
    }
    expect(await result('out')).toBe('sent')
    expect(await result('back')).toBe(refusal)
    // The pattern matches both 'sent' and 'never sent', so only an error message passes: the first
    // version is on the server, but the correction isn't.
    expect(await result('back', 'out')).not.toMatch(/sent/)
  },
)

interface SeparateEntries extends Pick<Case, 'as' | 'path' | 'prepare' | 'count'> {
  /** Sends one of two entries that don't replace each other. */
  send: (index: 0 | 1) => Promise<unknown>
}
const separateEntries: Record<string, SeparateEntries> = {
  'a bank card for withdrawals': {
    ...cases['an account for withdrawals'],
    send: (index) => addBankCard(['6225880212345678', '6225880287654321'][index]),
  },
  'a return of another product': {
    ...cases['a return of one piece of two'],
    prepare: selectOrder((one) => one.status === 1050 && !one.isAfterSale && one.lines.length > 1),
    send: (index) => returnOnePieceOf(order.lines[index]),
  },
  'a discount code': {
    ...cases['a discount code'],
    as: '13912380008',
    send: async (index) => (await import('@/api/referral')).bindAdd({ referralCode: ['HELLO5', 'BIG50'][index] }),
  },
}
test.each(Object.entries(separateEntries))(
  '%s: counts, even if an earlier one and the response to this one were lost',
  async (_, { path, send, count, ...one }) => {
    // With n records before, 'out' gives n, n + 1 and n + 2 after the three steps. 'back' gives n
    // + 1, n + 2 and again n + 2, because the repeated first entry is already there and mustn't be
    // added again.
    for (const faultOfFirst of ['out', 'back'] as const) {
      await resetAndPrepare(one as Case)
      const before = Number(count())
      let isSent = false
      phone.findFault = (requestedPath) => {
        isSent ||= requestedPath === path
        return requestedPath === path ? faultOfFirst : isSent ? 'out' : undefined
      }
      await expect(send(0)).rejects.toBeInstanceOf(Error)
      phone.findFault = (requestedPath) => (requestedPath === path ? 'back' : undefined)
      // Must resolve: only the response to this call is lost, and the app can look the entry up.
      // It mustn't confuse it with the earlier entry.
      await send(1)
      phone.findFault = () => undefined
      await send(0)
      expect(count()).toBe(before + 2)
    }
  },
)

test('an Alipay account isn’t mistaken for a WeChat account that was added after the first request was lost', async () => {
  const { accountSignAdd } = await import('@/api/receipt-channel')
  await resetAndPrepare(cases['an account for withdrawals'])
  phone.findFault = (path) => (path === cases['an account for withdrawals'].path ? 'out' : undefined)
  await expect(addAlipayAccount()).rejects.toBeInstanceOf(Error)
  const { id: userId } = members.at(-1)!
  await accountSignAdd({ userId, openId: 'o1', type: 2 })
  phone.findFault = () => undefined
  await addAlipayAccount()
  // The order shows that the Alipay account was added after the WeChat one. A mix-up would leave
  // just [2].
  expect(receiptChannelsOf(userId).map(({ type }) => type)).toEqual([2, 1])
})
