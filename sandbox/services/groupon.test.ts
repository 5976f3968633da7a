/*
 * Drives neighbours' purchases through the shop's services as a shopper's app would, then compares
 * the answers with the state of the simulated world. Most tests follow one path: a captain creates
 * an invitation, a neighbour orders through its group code, and the test reads the captain's
 * group, account or the order's earnings. Steps that no shopper can take, such as payment,
 * shipping, arrival and the passing of time, are made by direct calls on the world. Amounts are
 * compared with values loaded just before the purchase, so existing orders and earnings don't
 * disturb the results.
 */
import { expect, test } from 'vitest'
import { logInOrRegister, logInMember, type Shopper } from '../testing'
import {
  accountOf,
  applyAsCaptain,
  captainByMemberId,
  day,
  endGroupon,
  finishOrder,
  productAndSkuById,
  grouponById,
  grouponPeriodOf,
  grouponStatusOf,
  decideOnCaptain,
  moveClock,
  now,
  orderByCode,
  parcelsOf,
  payOrder,
  shipOrdersToStation,
  stationOrgIdOf,
  stationById,
  allStations,
  markParcelAsArrived,
} from '../world'

/**
 * Most tests use this purchase, and `createInvitation` falls back on it. Its first product's first
 * SKU is looked up while the module loads, so if either is absent, the whole file fails and not
 * just one test.
 */
const hermesId = 2900001
const skuId = productAndSkuById(grouponById(hermesId)!.productIds[0])!.product.skus[0].id
const groups = '/hermes-web/frontapi/communitygroupongroup/group'
const checkout = '/frontier-trade-web/frontapi/checkout'

/**
 * Shares a purchase and reads the share code back. The sent value holds just the purchase and a
 * flag, but callers take `groupCode` and `userId` from the returned one, so the service must add
 * both while it stores the code.
 */
async function createInvitation(captain: Shopper, id = hermesId): Promise<Record<string, any>> {
  const bizValue = JSON.stringify({ hermesId: id, isCreateGroup: true })
  const { shareCode } = (await captain.post('/social-web/frontapi/common/share/code/add', { type: 52, bizValue })).data
  return JSON.parse((await captain.get('/social-web/frontapi/common/share/param/get', { shareCode })).data.bizValue)
}

/**
 * Buys the goods of a neighbours' purchase through the cart, one piece through each of these captains' links. Returns
 * the paid order.
 */
async function buyThroughLinks(neighbour: Shopper, ...links: string[]) {
  // The pieces are added one after the other, not in parallel, so the order's lines follow the
  // order of the links. Pieces through the same link end up in one line: the links A, B, B give
  // two lines with 1 and 2 pieces.
  const addition = { businessType: 2, refId: hermesId, addAddress: { regionCode: 310115 } }
  const detail = { storeMpId: skuId, num: 1 }
  for (const hermesOrderCode of links)
    await neighbour.post('/frontier-trade-web/frontapi/cart/add/update', { ...addition, hermesOrderCode, detail })
  // Names the purchase but no goods, so the checkout has to take them from the cart.
  // `buyWithoutCart` sends an `mpList` instead.
  const wanted = { businessType: 2, hermesSubType: 2901, communityGroupHermesId: hermesId }
  const { sessionId } = (await neighbour.post(`${checkout}/initorder/post`, wanted)).data
  const order = orderByCode((await neighbour.post(`${checkout}/submitorder/post`, { sessionId })).data.orderCode)!
  payOrder(order)
  return order
}

test('an order through a captain’s link counts for the captain’s group, and pays the commission once it is done', async () => {
  const captain = await logInMember('13900000000')
  const { groupCode, userId } = await createInvitation(captain)
  // A second invitation to the same purchase must reuse the captain's group. With a new code,
  // orders of one captain would be spread over several groups.
  expect((await createInvitation(captain)).groupCode).toBe(groupCode)
  const loadRunningGroups = async () =>
    (await captain.get(`${groups}/info/list`, { page: 1, limit: 10, status: 0 })).data
  // The service lists the group that was added last first, so the first row should be the group of
  // this invitation. The next line makes sure of it, as the later comparisons depend on it.
  const [groupBefore] = await loadRunningGroups()
  expect(groupBefore.groupCode).toBe(groupCode)

  // Must be read before the purchase, because the commission is frozen as a result of it and is
  // measured below as the difference.
  const before = accountOf(userId, 'captain')
  const order = await buyThroughLinks(await logInMember(), groupCode)
  const [{ orderNumber, orderAmount, id }] = await loadRunningGroups()
  expect(orderNumber).toBe(groupBefore.orderNumber + 1)
  // The order has one line with one piece, so its price is the whole increase. The comparison
  // allows for rounding, as these are decimal amounts in yuan.
  expect(orderAmount).toBeCloseTo(groupBefore.orderAmount + order.lines[0].price)
  // The page holds 10 rows, so this comparison works while the group has at most 10 orders.
  expect((await captain.get(`${groups}/order/list`, { id, page: 1, limit: 10 })).data).toHaveLength(orderNumber)
  const frozen = accountOf(userId, 'captain').frozen - before.frozen
  expect(frozen).toBeGreaterThan(0)
  finishOrder(order)
  // Finishing the order moves the commission from frozen to free. If 30 was frozen by this order,
  // `frozen` falls back to its earlier value and `free` grows by 30.
  expect(accountOf(userId, 'captain')).toMatchObject({ frozen: before.frozen, free: before.free + frozen })
})

test('an order through two captains’ links pays each captain for their own part of the goods', async () => {
  const second = await logInOrRegister('13912340072')
  // The invitation comes first since it reveals the member's ID, which the application needs. The
  // member can thus share a purchase before becoming a captain.
  const { userId: secondId } = await createInvitation(second)
  applyAsCaptain(secondId, '小禾')
  decideOnCaptain(captainByMemberId(secondId)!, true)
  const captains = [await logInMember('13900000000'), second]
  const links = [await createInvitation(captains[0]), await createInvitation(second)]
  // Returns the amounts in the order of `captains`. Each group is found by its code, because a
  // captain may have several running groups.
  const loadGroupAmounts = () =>
    Promise.all(
      captains.map(async (captain, index) => {
        const { data } = await captain.get(`${groups}/info/list`, { page: 1, limit: 10, status: 0 })
        const { orderAmount } = data.find(({ groupCode }: any) => groupCode === links[index].groupCode)
        return { orderAmount, frozen: accountOf(links[index].userId, 'captain').frozen }
      }),
    )
  const { data: shared } = await second.post(`${groups}/share/get`, links[1])
  expect(shared.captainName).toBe('小禾')
  const before = await loadGroupAmounts()
  const [first, other] = links.map(({ groupCode }) => groupCode)
  const { lines, earnings } = await buyThroughLinks(await logInMember(), first, other, other)
  expect(lines.map(({ num }) => num)).toEqual([1, 2])
  // The first line has a single piece, so its share is the commission per piece. If that is 30,
  // the first captain's frozen money must grow by 30 and the second's by 60.
  const share = earnings![0].shares[0]
  expect(await loadGroupAmounts()).toEqual(
    before.map(({ orderAmount, frozen }, index) => ({
      orderAmount: expect.closeTo(orderAmount + lines[index].price * lines[index].num),
      frozen: frozen + share * lines[index].num,
    })),
  )
})

test('a neighbours’ purchase shared before its start appears among the captain’s groups once it starts', async () => {
  const announced = 2900007
  const groupon = grouponById(announced)!
  const captain = await logInMember('13900000000')
  // Creates the group while the purchase hasn't started. The group exists from now on, but the
  // list leaves it out until its `openedAt` is reached.
  const { groupCode } = await createInvitation(captain, announced)
  const isListed = async () => {
    const { data } = await captain.get(`${groups}/info/list`, { page: 1, limit: 10, status: 0 })
    return data.some((group: any) => group.groupCode === groupCode)
  }
  expect([grouponStatusOf(groupon), await isListed()]).toEqual([2, false])
  // Both times are read before the clock moves, so that the last step goes to the end of this same
  // period.
  const { startTime, endTime } = grouponPeriodOf(groupon)
  // `moveClock` takes a distance, not a point in time. This lands exactly on the start, which must
  // already count as running, while the exact end below must not.
  moveClock(startTime - now())
  expect([grouponStatusOf(groupon), await isListed()]).toEqual([4, true])
  // The order isn't paid here. Its earnings for the captain are expected as soon as it has been
  // submitted.
  const { orderCode } = await buyWithoutCart(await logInMember(), announced, 1, groupCode)
  expect(orderByCode(orderCode)!.earnings).toMatchObject([{ account: 'captain', memberId: 10002 }])
  moveClock(endTime - now())
  // After the end, the status is 2 again, as before the start, and not 6, which the invitation
  // service treats as expired.
  expect(grouponStatusOf(groupon)).toBe(2)
})

test('the checkout’s delivery date for a neighbours’ purchase is three days after its shipping starts', async () => {
  const fruit = 2900002
  const shopper = await logInMember()
  const { startTakeOrDeliverTime } = (
    await shopper.get('/hermes-web/frontapi/communitygroupon/info/get', { hermesId: fruit })
  ).data
  const { skus } = productAndSkuById(grouponById(fruit)!.productIds[0])!.product
  const terms = { businessType: 2, communityGroupHermesId: fruit, hermesSubType: 2902, userAddressId: 1 }
  const mpList = [{ storeMpId: skus[0].id, num: 1, mainHermesId: fruit }]
  const { name } = (await shopper.post(`${checkout}/initorder/post`, { ...terms, mpList })).data.deliveryMode
  // The leading comma skips the full match, which becomes `NaN`. For example, "2月5日送达" gives the
  // month 2 and the date 5. A name in another form makes the test fail here, since `match` then
  // returns null.
  const [, month, date] = name.match(/(\d+)月(\d+)日送达/).map(Number)
  // Reads the time as UTC, so the time zone of the computer can't shift the date. A start on 30
  // January gives 2 February, and `getUTCMonth` counts from 0, hence the 1 added below.
  const arrival = new Date(`${startTakeOrDeliverTime.replace(' ', 'T')}Z`).getTime() + 3 * day
  expect([month, date]).toEqual([new Date(arrival).getUTCMonth() + 1, new Date(arrival).getUTCDate()])
})

test('a captain with a pickup station also earns a commission on orders that are picked up there', async () => {
  const captain = await logInMember('13900000000')
  const { groupCode, userId } = await createInvitation(captain)
  const neighbour = await logInMember()
  const { selfStationId } = (await captain.get('/hermes-web/frontapi/mine/captain/get')).data.captainInfo
  // The neighbour chooses the captain's station beforehand, because `buyThroughLinks` names no
  // station and the order takes the chosen one.
  await neighbour.post('/hermes-web/frontapi/mystation/station/update', { selfStationId })
  const { earnings, stationId } = await buyThroughLinks(neighbour, groupCode)
  expect(stationId).toBe(selfStationId)
  // Both earnings go to the same member, one for the group and one for the station.
  // `toMatchObject` also compares the length of an array, so a third earning would fail the test.
  expect(earnings).toMatchObject([
    { memberId: userId, account: 'captain', reason: '团长佣金' },
    { memberId: userId, account: 'captain', reason: '自提点佣金' },
  ])
})

/** Buys the goods of a neighbours' purchase from the product page. */
async function buyWithoutCart(neighbour: Shopper, id: number, num: number, hermesOrderCode?: string) {
  const { skus } = productAndSkuById(grouponById(id)!.productIds[0])!.product
  const mpList = [{ storeMpId: skus[0].id, num, mainHermesId: id }]
  const terms = {
    businessType: 2,
    communityGroupHermesId: id,
    hermesSubType: grouponById(id)!.subType,
    userAddressId: 1,
  }
  // A refused checkout returns everything but its data, so a caller can check the `message`. A
  // successful one goes on to submit the order and returns data with an `orderCode`.
  const { data, ...response } = await neighbour.post(`${checkout}/initorder/post`, {
    ...terms,
    mpList,
    hermesOrderCode,
  })
  if (response.code !== '0') return response
  return (await neighbour.post(`${checkout}/submitorder/post`, { sessionId: data.sessionId })).data
}

test('a neighbours’ purchase that ships each order separately refuses orders below its minimum amount', async () => {
  const flowers = 2900004
  // One piece stays below the minimum of 39 yuan, and two pieces reach it.
  expect(await buyWithoutCart(await logInMember(), flowers, 1)).toMatchObject({ message: '单笔订单满39元起送' })
  expect(await buyWithoutCart(await logInMember(), flowers, 2)).toHaveProperty('orderCode')
})

test.each(['a captain', 'nobody'])(
  'an order in a neighbours’ purchase that misses its target is cancelled, not shipped, if %s has invited the buyer',
  async (inviter) => {
    // Without an inviter, the order belongs to no captain's group. The target must decide its fate
    // in both cases.
    const groupCode =
      inviter === 'nobody' ? undefined : (await createInvitation(await logInMember('13900000000'))).groupCode
    const buyer = await logInMember()
    const order = orderByCode((await buyWithoutCart(buyer, hermesId, 1, groupCode)).orderCode)!
    payOrder(order)
    const shipToStation = () => shipOrdersToStation(stationById(order.stationId)!)
    // The first attempt comes while the purchase still runs, and a paid order must wait then. The
    // second comes after the end, when the single piece has missed the target and the order is
    // cancelled.
    shipToStation()
    expect(order.parts[0].sentAt).toBeUndefined()
    endGroupon(grouponById(hermesId)!)
    shipToStation()
    expect(orderByCode(order.code)).toMatchObject({ cancelReason: '活动结束未成团' })
    expect(order.parts[0].sentAt).toBeUndefined()
  },
)

test('a neighbours’ purchase that reaches its target is shipped, and the buyer gets one message when it arrives', async () => {
  const buyer = await logInMember()
  // Twenty pieces are enough to reach the target that the single piece in the test above misses.
  const order = orderByCode((await buyWithoutCart(buyer, hermesId, 20)).orderCode)!
  payOrder(order)
  endGroupon(grouponById(hermesId)!)
  shipOrdersToStation(stationById(order.stationId)!)
  expect(orderByCode(order.code)!.status).toBe(1060)
  const loadArrivalMessageCount = async () => {
    const { data } = await buyer.get('/social-web/frontapi/news/message/list', { page: 1, limit: 10 })
    return data.data.filter(({ msgContent }: any) => msgContent.includes('已到达')).length
  }
  expect(await loadArrivalMessageCount()).toBe(0)
  markParcelAsArrived(parcelsOf(order)[0])
  // Loads the list twice to show that the message isn't added again by another look at it.
  expect([await loadArrivalMessageCount(), await loadArrivalMessageCount()]).toEqual([1, 1])
})

test('a neighbours’ purchase uses the chosen pickup station, or the nearest other one while that is closed', async () => {
  const shopper = await logInOrRegister('13912340071')
  const loadCurrentStation = async () =>
    (await shopper.get('/hermes-web/frontapi/mystation/station/get')).data.currentStation
  const loadStationForGroupon = async (place = {}) =>
    (await shopper.get('/hermes-web/frontapi/mystation/hermes/get', { hermesId, ...place })).data
  expect(await loadCurrentStation()).toBeUndefined()
  // A member who hasn't chosen a station still gets an open one for the purchase.
  expect(await loadStationForGroupon()).toMatchObject({ businessStatus: 1 })
  const [, , , station] = allStations()
  await shopper.post('/hermes-web/frontapi/mystation/station/update', { selfStationId: station.id })
  expect([(await loadCurrentStation()).selfStationId, (await loadStationForGroupon()).selfStationId]).toEqual([
    station.id,
    station.id,
  ])

  // While the chosen station is closed, the nearest other station replaces it.
  station.isResting = true
  // The shopper stands exactly at this station, so its distance is zero and it must be the
  // nearest.
  const near = allStations().at(-3)!
  const place = { latitude: near.latitude, longitude: near.longitude }
  // The choice itself survives the closure: the member's current station stays the same and is
  // merely reported as closed. Just the station for the purchase changes, and the checkout below
  // must agree with it.
  expect(await loadCurrentStation()).toMatchObject({ selfStationId: station.id, businessStatus: 0 })
  expect((await loadStationForGroupon(place)).selfStationId).toBe(near.id)
  const { skus } = productAndSkuById(grouponById(hermesId)!.productIds[0])!.product
  const terms = { businessType: 2, communityGroupHermesId: hermesId, hermesSubType: 2901, ...place }
  const mpList = [{ storeMpId: skus[0].id, num: 1, mainHermesId: hermesId }]
  const opened = await shopper.post(`${checkout}/initorder/post`, { ...terms, mpList })
  expect(opened.data.deliveryMode.pickupAddressId).toBe(near.id)

  const { stationIds } = (await shopper.get('/hermes-web/frontapi/communitygroupon/info/get', { hermesId })).data
  const found = await shopper.post('/search/frontapi/selfStation/list', { hermesId, pageNo: 1, pageSize: 100 })
  // The search returns station IDs, but the purchase lists organisation IDs, so they are converted
  // first. Both lists are sorted since their order may differ.
  const orgIds = found.data.selfStationList.map(({ id }: any) => stationOrgIdOf(stationById(id)!))
  expect(orgIds.toSorted()).toEqual(stationIds.toSorted())
})
