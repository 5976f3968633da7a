/*
 * Follows parcels from their receipt at a pickup station to the handing out of single pieces,
 * mostly through requests by two members: the station's keeper and a buyer. The keeper receives a
 * parcel, the buyer loads a pickup code, and the keeper looks the code up and confirms how many
 * pieces were handed out. The tests change orders and parcels in the shared world, so each needs
 * the initial demo data: after the first test has received the only waiting parcel, the next would
 * find none.
 */
import { expect, test } from 'vitest'
import { logInOrRegister, logInMember, newShopper, type Shopper } from '../testing'
import { accountOf, handOutPieces, addReturnCase, orderByCode, orders, pieceCountsOf, revokeReturn } from '../world'

const parcelsPath = '/hermes-web/frontapi/mysopackage'
const codesPath = '/hermes-web/frontapi/communitygrouponverification/code'

const loadWaitingParcels = async ({ get }: Shopper) => (await get(`${parcelsPath}/package/list`, { status: 1 })).data
const loadPickupCodes = async (buyer: Shopper, orderCode: string) =>
  (await buyer.get('/oms-api/frontapi/myorder/query/code/info', { orderCode })).data

/** Returns the demo member's order that is on its way to the pickup station, together with the neighbours' goods. */
const findOrderOnTheWay = () =>
  orders.find((order) => order.memberId === 10001 && order.stationId && order.status === 1060)!
/**
 * Only `verifyNum` is replaced. The line otherwise stays as it was loaded, so one from an earlier
 * lookup still carries its old counts.
 */
const lineToHandOut = ({ canVerificationList: [line] }: any, verifyNum: number) => ({ ...line, verifyNum })

/**
 * Needs at least one waiting parcel, since taking `packageCode` from an empty list throws.
 */
async function receiveFirstParcel(keeper: Shopper) {
  const [{ packageCode }] = await loadWaitingParcels(keeper)
  return keeper.post(`${parcelsPath}/receive/update`, { soPackageDTOList: [{ packageCode }] })
}

test('neighbours who share a parcel get their pickup codes once the station has received it', async () => {
  const [keeper, buyer] = [await logInMember('13900000000'), await logInMember()]
  const { code: orderCode } = findOrderOnTheWay()
  const [parcel, ...others] = await loadWaitingParcels(keeper)
  // Exactly one parcel waits, so `receiveFirstParcel` below is sure to take this one.
  expect(others).toEqual([])
  expect(parcel.relevanceOrderCodes).toContain(orderCode)
  expect(parcel.relevanceOrderCodes.length).toBeGreaterThan(1)
  const { data: items } = await keeper.get(`${parcelsPath}/item/list`, { packageCode: parcel.packageCode })
  expect(items.reduce((sum: number, item: any) => sum + item.productItemOutNum, 0)).toBe(parcel.productItemNum)
  // Before the receipt, the reason is '1': nothing can be handed out yet. It changes to '0' once
  // pieces are at the station.
  expect(await loadPickupCodes(buyer, orderCode)).toMatchObject({ reasonType: '1' })

  const stranger = await logInOrRegister('13700000001')
  const soPackageDTOList = [{ packageCode: parcel.packageCode }]
  // The refusal must also leave the parcel waiting, or the keeper's own receipt on the next line
  // would find nothing.
  expect(await stranger.post(`${parcelsPath}/receive/update`, { soPackageDTOList })).toMatchObject({ code: '1' })
  await receiveFirstParcel(keeper)
  expect(await loadWaitingParcels(keeper)).toEqual([])
  expect(await loadPickupCodes(buyer, orderCode)).toMatchObject({ reasonType: '0', list: [{ count: 2 }] })
})

test('two phones with the same pickup code can’t hand out a piece twice', async () => {
  const [keeper, buyer] = [await logInMember('13900000000'), await logInMember()]
  const order = findOrderOnTheWay()
  // Three pieces allow a partial hand-out: two go first and one remains for the later steps.
  order.lines[0].num = 3
  await receiveFirstParcel(keeper)
  const [{ verificationCode }] = (await loadPickupCodes(buyer, order.code)).list
  const loadVerification = async () => (await keeper.get(`${codesPath}/get`, { verificationCode })).data
  const handOutLine = (line: object) =>
    keeper.post(`${codesPath}/update`, { verificationCode, verificationCodeList: [line] })
  // Both lookups happen before anything is handed out, so `second` stands for a phone that still
  // shows three pieces.
  const [first, second] = [await loadVerification(), await loadVerification()]
  expect(first.goodReceiverMobile).toContain('****')

  // Of three pieces, two are now handed out and 3 - 2 = 1 is left.
  expect(await handOutLine(lineToHandOut(first, 2))).toMatchObject({
    data: { canVerificationList: [{ canVerifyNum: 1, verifiedNum: 2 }], verificationedList: [{ verifiedNum: 2 }] },
  })
  // This line was loaded when three pieces were left, but now there is one, so the request is
  // refused as outdated.
  expect(await handOutLine(lineToHandOut(second, 3))).toMatchObject({ message: '商品数量已变化，请核对后重试' })
  // The response was lost and the app sends the request again. The goods aren't handed out twice.
  expect(await handOutLine(lineToHandOut(first, 1))).toMatchObject({ message: '商品数量已变化，请核对后重试' })
  // Neither refused request has taken a piece, so the buyer still has one to collect.
  expect(await loadPickupCodes(buyer, order.code)).toMatchObject({ reasonType: '0', list: [{ count: 1 }] })

  // The last piece needs a newly loaded line. Handing it out completes the order, which moves to
  // status 1999 and raises the captain's free balance. From then on the reason is '2', and the
  // same code is refused.
  const before = accountOf(10002, 'captain')
  await handOutLine(lineToHandOut(await loadVerification(), 1))
  expect(orderByCode(order.code)!.status).toBe(1999)
  expect(accountOf(10002, 'captain').free).toBeGreaterThan(before.free)
  expect(await loadPickupCodes(buyer, order.code)).toMatchObject({ reasonType: '2' })
  expect(await handOutLine(lineToHandOut(second, 1))).toMatchObject({ code: '1' })
})

// The line has two pieces at the station, so the numbers cover zero, a negative number, a fraction
// and one piece too many. `handedOut` must stay undefined, which shows that a refused request
// writes nothing to the line.
test.each([0, -1, 1.5, 3])('handing out %s pieces of two is refused', async (verifyNum) => {
  const [keeper, buyer] = [await logInMember('13900000000'), await logInMember()]
  await receiveFirstParcel(keeper)
  const [{ verificationCode }] = (await loadPickupCodes(buyer, findOrderOnTheWay().code)).list
  const line = lineToHandOut((await keeper.get(`${codesPath}/get`, { verificationCode })).data, verifyNum)
  expect(await keeper.post(`${codesPath}/update`, { verificationCode, verificationCodeList: [line] })).toMatchObject({
    code: '1',
  })
  expect(findOrderOnTheWay().lines[0].handedOut).toBeUndefined()
})

test('only the station’s keeper can look up a pickup code, until too many wrong codes were entered', async () => {
  const [keeper, buyer] = [await logInMember('13900000000'), await logInMember()]
  // The code already exists before the parcel is received. Looking it up then lists both pieces as
  // unshipped.
  const [{ verificationCode }] = (await loadPickupCodes(buyer, findOrderOnTheWay().code)).list
  const lookUpCode = (user: Shopper, code = verificationCode) =>
    user.get(`${codesPath}/get`, { verificationCode: code })
  expect(await lookUpCode(keeper)).toMatchObject({
    code: '0',
    data: { unshippedVerificationList: [{ unshippedNum: 2 }] },
  })
  // Owning the order isn't enough: the logged-in buyer gets an error code, while a guest gets
  // status 401.
  expect(await lookUpCode(buyer)).toMatchObject({ code: '1' })
  expect(await lookUpCode(newShopper())).toMatchObject({ statusCode: 401 })
  // Enters the ten wrong codes '0' to '9'. After that, even the correct code is refused for the
  // keeper.
  for (let tries = 0; tries < 10; tries++) await lookUpCode(keeper, `${tries}`)
  expect(await lookUpCode(keeper)).toMatchObject({ message: '核销码错误次数过多，请稍后再试' })
})

test('goods from two warehouses arrive in two parcels, but share one pickup code', async () => {
  const [keeper, buyer] = [await logInMember('13900000000'), await logInMember()]
  const order = findOrderOnTheWay()
  const [line] = order.lines
  // Splits the order by adding a second part and a line with one piece, both from store 1001. The
  // line gets its own id, so that the two lines can be told apart.
  order.parts!.push({ ...order.parts![0], storeId: 1001 })
  order.lines.push({ ...line, id: line.id + 1, storeId: 1001, num: 1 })
  const before = await loadWaitingParcels(keeper)
  expect(before).toHaveLength(2)
  await receiveFirstParcel(keeper)
  const { list, reasonType } = await loadPickupCodes(buyer, order.code)
  expect([reasonType, list.length]).toEqual(['0', 1])
  const [{ verificationCode }] = list
  const { data } = await keeper.get(`${codesPath}/get`, { verificationCode })
  // One parcel has arrived and the other hasn't, so the single code shows one line to hand out and
  // one that is unshipped.
  expect([data.canVerificationList.length, data.unshippedVerificationList.length]).toEqual([1, 1])
  // The number is read from the response because the two lines differ in their pieces, and the
  // test doesn't fix which parcel came first.
  const { canVerifyNum } = data.canVerificationList[0]
  const verificationCodeList = [lineToHandOut(data, canVerifyNum)]
  await keeper.post(`${codesPath}/update`, { verificationCode, verificationCodeList })
  // Everything that has arrived is handed out, but the order stays at 1060 and the reason goes
  // back to '1' while the second parcel is missing.
  expect(orderByCode(order.code)!.status).toBe(1060)
  expect(await loadPickupCodes(buyer, order.code)).toMatchObject({ reasonType: '1' })
})

test('a piece in an open return isn’t handed out, and keeps the order open', async () => {
  const keeper = await logInMember('13900000000')
  await receiveFirstParcel(keeper)
  const order = findOrderOnTheWay()
  const [line] = order.lines
  const reason = { goodsStatus: 1, way: 0, reasonId: 1, remark: '', pictures: [], videos: [] }
  const returned = { id: 1, lineId: line.id, num: 1, worth: 100, asked: 100 }
  const returnCase = addReturnCase(order, { type: 3, lines: [returned], ...reason })
  // Of the line's two pieces, one is in the return, so only 2 - 1 = 1 can be handed out.
  expect(pieceCountsOf(order, line)).toMatchObject({ here: 1, refunding: 1 })
  handOutPieces(order, [{ line, num: 1 }])
  // No piece is left to hand out, yet the order can't be completed while the return is open.
  expect(order.status).toBe(1060)
  revokeReturn(returnCase)
  // Revoking the return makes its piece available again. Handing that out accounts for both pieces
  // and completes the order.
  expect(pieceCountsOf(order, line)).toMatchObject({ here: 1, refunding: 0 })
  handOutPieces(order, [{ line, num: 1 }])
  expect(order.status).toBe(1999)
})
