/*
 * Exercises distributor and maker commissions by sending requests as logged-in shoppers and
 * comparing the answers with the sandbox's world, which the tests also read and change directly. A
 * typical run binds a buyer to an inviter by registration, orders in two requests, and then looks
 * at the order's earnings or the earner's account. The world's objects are shared: the lookups
 * with `members.at(-1)` hold only while the shopper in question is the latest to have registered.
 */
import { expect, test } from 'vitest'
import { incompleteMakerStatuses, makerStatuses } from '@/api/codes/earning'
import type { DistributionCustomer } from '@/api/distribution'
import type { PagedResponse } from '@/api/types'
import { commissionOf as estimateOf } from '@/shop/earning/commission'
import { app } from '../app'
import { verificationCodeFor, encrypted, logInOrRegister, logInMember, newShopper, type Shopper } from '../testing'
import {
  accountOf,
  addresses,
  commissionPercentOf,
  finishOrder,
  productByName,
  productAndSkuById,
  makerByNumber,
  members,
  orderByCode,
  payOrder,
  pointsMallProducts,
  pointsPriceOf,
  products,
  sharingRewardOf,
  shopWindowGoods,
  toYuan,
} from '../world'

const api = '/agent-web/api'
const checkout = '/frontier-trade-web/frontapi/checkout'
/**
 * The first test expects the demo member's customer list to grow after an invitation by 10001, so
 * this must be the id of the member that `logInMember()` logs in by default.
 */
const [inviter, friend] = [10001, '13700000001']

/**
 * The `userId` sent here doesn't choose the account. The application test sends the same 1 for a
 * newly registered shopper and still expects that shopper's own account.
 */
const loadCommissionAccount = async (shopper: Shopper) =>
  (await shopper.post('/membra-web/userAccount/getCommissionAccount', { userId: 1 })).data
/**
 * Type 0 asks for all invited customers; other types leave only those who are distributors
 * themselves.
 */
const loadCustomers = (shopper: Shopper, query: object = { filters: { type: 0 } }) =>
  shopper.post(`${api}/agentApi/listCustomerPage`, query) as Promise<PagedResponse<DistributionCustomer>>

/**
 * Registers a new shopper bound to `agentUserId` and returns them logged in. The captcha request
 * has to come first, because the code for the mobile number is read afterwards and sent with the
 * registration.
 */
async function registerInvitedBy(agentUserId: number, mobile: string) {
  const guest = newShopper()
  await guest.post('/membra-web/frontapi/captchas/mobile/add', { mobile: await encrypted(mobile), scene: 8 })
  const fields = { mobile: await encrypted(mobile), captchas: verificationCodeFor(mobile), agentUserId }
  guest.useToken((await guest.post('/membra-web/frontapi/register/captchas/add', fields)).data.ut)
  // The member just registered is the last one in `members`. They get a copy of the first address
  // under their own member id before they place orders. The address id is fixed, so a second call
  // in one test would add another address with the id 999.
  addresses.push({ ...addresses[0], id: 999, memberId: members.at(-1)!.id })
  return guest
}

/**
 * Orders two pieces of each item. The `sharer` fields go only with the submission, not with the
 * preparation of the order, and the returned order is the world's own record, so tests can pay it,
 * finish it and read its earnings.
 */
async function placeOrder(shopper: Shopper, goods: number | number[], sharer: object = {}) {
  const wanted = { businessType: 10, mpList: [goods].flat().map((storeMpId) => ({ storeMpId, num: 2 })) }
  const { sessionId } = (await shopper.post(`${checkout}/initorder/post`, wanted)).data
  return orderByCode((await shopper.post(`${checkout}/submitorder/post`, { sessionId, ...sharer })).data.orderCode)!
}

test('a distributor earns the commission shown in the goods list when an invited customer buys', async () => {
  const demo = await logInMember()
  const { total } = await loadCustomers(demo)
  const newcomer = await registerInvitedBy(inviter, friend)
  const after = await loadCustomers(demo)
  expect(after.total).toBe(total! + 1)
  // Without `sorts`, customers come with the latest bound first, so the newcomer is in row 0.
  expect(after.data[0]).toMatchObject({ userMobile: '137****0001', sumPaidAmount: 0 })

  const name = '烟台红富士苹果'
  const list = await demo.post(`${api}/distributionProductApi/listDistributionProductByParams`, { mpName: name })
  const [goods] = list.data.listObj
  const prices = await newcomer.get('/social-web/frontapi/searchresult/mp/pricestock/list', { ids: goods.mpId })
  // The account may already hold earlier commissions, so the test compares the growth since this
  // moment and not the sum.
  const earned = accountOf(inviter, 'commission').earned
  const order = await placeOrder(newcomer, productByName(name).skus[0].id)
  payOrder(order)
  finishOrder(order)
  // The estimate is in yuan for one piece, and the account counts in cents. Two pieces times 100
  // cents give the factor 200. Rounding removes floating-point noise: 0.29 * 200 is
  // 57.99999999999999, which must count as 58.
  expect(accountOf(inviter, 'commission').earned - earned).toBe(Math.round(estimateOf(goods, prices.data[0])! * 200))
  const [customer] = (await loadCustomers(demo, { filters: { type: 0 }, sorts: [{ field: 'bindTime' }] })).data
  expect(customer.sumPaidAmount).toBe(toYuan(order.bill!.final))
})

// `toBe` allows no difference, so the app and the sandbox must round alike. The lowest price is
// the hardest case: at 0.01 yuan, any rate below 100 percent gives a fraction of a cent.
test.each([0.01, 0.7, 2.75, 19.9])(
  'the commission shown for goods of %s yuan equals the one that is credited',
  (price) => {
    for (const product of products.slice(0, 60)) {
      const primarySaleCom = commissionPercentOf(product)
      expect(toYuan(sharingRewardOf(product, price))).toBe(estimateOf({ primarySaleCom }, { salePriceWithTax: price }))
    }
  },
)

test('the commission on goods for points is calculated from the part paid in money', async () => {
  // Picks goods whose price has a money part besides the points. With points alone, `amount` is
  // falsy and there would be no paid part to calculate from.
  const product = pointsMallProducts().find((product) => pointsPriceOf(product)!.amount)!
  const query = { ids: product.id, pricingMethod: 2 }
  const [row] = (await newShopper().get('/social-web/frontapi/searchresult/mp/pricestock/list', query)).data
  const promised = estimateOf({ primarySaleCom: row.commissionRate }, row)
  // Checks two figures against the same reward: the one that the price service sends and the one
  // that the app works out from the row's rate.
  expect([row.rewardsValue, promised]).toEqual(Array(2).fill(toYuan(sharingRewardOf(product, row.pointPriceVO.amount))))
})

test('the commission of a sale goes to one sharer only, and never to the buyer or an unregistered maker', async () => {
  const other = await logInMember('13900000000')
  const newcomer = await registerInvitedBy(inviter, friend)
  const [{ id }] = productByName('麦饭石不粘平底锅').skus
  const share = { type: 2, bizValue: String(id) }
  const createShareCode = async (shopper: Shopper) =>
    (await shopper.post('/social-web/frontapi/common/share/code/add', share)).data.shareCode
  const maker = makerByNumber('800001')!
  // The newcomer registered last, so this is the buyer of the orders in the loop below.
  const buyer = members.at(-1)!
  // The rows show which sharer wins. A distributor's share code beats a maker's number, and a
  // maker's number beats the plain sharer in `extField3`. Without a registered maker, the sale
  // goes to that plain sharer. A buyer who uses their own code and id earns nothing, and the
  // commission falls to the distributor who invited them.
  const sharers: [sharer: object, account: string, earner: number][] = [
    [
      { agentShareCode: await createShareCode(other), extField1: maker.makerNum, extField3: 10012 },
      'commission',
      10002,
    ],
    [{ extField1: maker.makerNum, extField3: 10012 }, 'maker', maker.id],
    [{ extField1: '', extField3: 10012 }, 'share', 10012],
    [{ extField1: '800003', extField3: 10012 }, 'share', 10012],
    [{ agentShareCode: await createShareCode(newcomer), extField3: buyer.id }, 'commission', inviter],
  ]
  // `toMatchObject` also compares the length of arrays, so each order must have exactly one
  // earner. The orders are placed one after another.
  for (const [sharer, account, memberId] of sharers)
    expect((await placeOrder(newcomer, id, sharer)).earnings).toMatchObject([{ account, memberId }])
  // The order has a product from the maker's shop window and another product. The maker earns only from the first.
  const { skus } = productAndSkuById(shopWindowGoods.find(({ memberId }) => memberId === maker.id)!.productId)!.product
  // The shares follow the order of the items in the request: first the product from the shop
  // window, then the pan.
  const [offered, own] = (await placeOrder(newcomer, [skus[0].id, id], { extField1: maker.makerNum })).earnings![0]
    .shares
  expect([offered > 0, own]).toEqual([true, 0])
  // This buyer was invited by a maker and by no distributor.
  addresses.push({ ...addresses[0], id: 1000, memberId: 10002 })
  // No sharer is sent, so the earner follows from the buyer's invitation alone.
  expect((await placeOrder(other, id)).earnings).toMatchObject([{ account: 'maker', memberId: maker.id }])
})

test('makers earn nothing by their links until their registration is complete', async () => {
  const buyer = await logInMember('13900000000')
  addresses.push({ ...addresses[0], id: 1000, memberId: 10002 })
  const [maker, inviterOfBuyer] = [makerByNumber('800004')!, makerByNumber('800001')!]
  // Changes the maker in the world itself, so the calls must be awaited one by one; parallel ones
  // would overwrite each other's status. The order names the maker twice, by number and as plain
  // sharer, and neither may bring in a commission while the status is incomplete.
  async function earnerIdsWithMakerStatus(makerStatus: number) {
    maker.makerStatus = makerStatus
    const sharer = { extField1: maker.makerNum, extField3: maker.id }
    return (await placeOrder(buyer, productByName('麦饭石不粘平底锅').skus[0].id, sharer)).earnings!.map(
      ({ memberId }) => memberId,
    )
  }
  for (const status of incompleteMakerStatuses)
    expect(await earnerIdsWithMakerStatus(status)).toEqual([inviterOfBuyer.id])
  expect(await earnerIdsWithMakerStatus(makerStatuses.active)).toEqual([maker.id])
})

test('a refused application as a distributor can be repeated, and its approval opens the commission account', async () => {
  const shopper = await logInOrRegister(friend)
  // Despite its name, `canApply` carries a numeric state and not a yes or no.
  const loadApplicationState = async () => (await shopper.post(`${api}/agentApi/getPersonalApplyInfo`)).data.canApply
  // Plays the operator who decides on the application of the member registered last. The step is
  // Chinese text and has to be encoded for the path.
  const pressOperatorButton = (step: string) =>
    app.request(`http://shop.test/sandbox/distributorApplications/${members.at(-1)!.id}/${encodeURIComponent(step)}`, {
      method: 'POST',
    })
  const applyToBecomeDistributor = () => shopper.get(`${api}/agentApi/applyToBecomeAgent`, { userId: 1 })
  const states = [await loadApplicationState()]
  for (const step of ['不通过', '通过']) {
    await applyToBecomeDistributor()
    // Applying again while the first application is open must change nothing.
    await applyToBecomeDistributor()
    states.push(await loadApplicationState())
    await pressOperatorButton(step)
    states.push(await loadApplicationState())
  }
  await applyToBecomeDistributor()
  // The states in turn: 4 before applying, 0 while open, 1 after the refusal, 0 after the new
  // application and 2 after the approval. The final 2 shows that applying once more doesn't reopen
  // an approved application.
  expect([...states, await loadApplicationState()]).toEqual([4, 0, 1, 0, 2, 2])
  expect((await loadCommissionAccount(shopper)).isCommission).toBe(true)
})

test('the distributor’s level page counts the same customers as the customer list shows', async () => {
  const demo = await logInMember()
  const level = (await demo.post('/agent-web/agent/levelInfo', { userId: 1 })).data
  const all = await loadCustomers(demo)
  // A list of types isn't 0, so the answer holds only customers who are distributors.
  const own = await loadCustomers(demo, { filters: { type: [8, 9], customerLevel: 1 } })
  expect(level).toMatchObject({ level: 2, levelName: '银牌', totalInviteCount: all.total, buyProduct: false })
  const counted: { levelName: string; value: number }[] = JSON.parse(level.inviteLevelCount)
  const shown = counted.map(({ levelName }) =>
    own.data.filter((row: DistributionCustomer) => row.levelName === levelName),
  )
  // The level page sends its counts as JSON text. Each count must equal the number of listed
  // customers with the same level name.
  expect(counted.map(({ value }) => value)).toEqual(shown.map(({ length }) => length))
  // Without this check, the comparison above would also pass if every count were zero.
  expect(shown.flat().length).toBeGreaterThan(0)
  expect(JSON.parse(level.nextInviteLevelCount)).toHaveLength(counted.length)
})
