/*
 * Fills carts through the HTTP calls and compares them with checkout, reordering, gifts, coupons
 * and neighbours' purchases. Example products, stock and promotions come from the sandbox's world,
 * and a few tests change them directly, for instance to sell something out or to give a groupon
 * another product. Which cart a call means depends on businessType together with refId or subType.
 * Loading a cart also has an effect: a later count follows the region of the last load, so the
 * order of calls matters in the tests that count.
 */
import { expect, test } from 'vitest'
import type { CartCoupon, CartStore } from '@/api/cart'
import type { CheckoutCoupon } from '@/api/checkout'
import { logInOrRegister, logInMember, newShopper } from '../../testing'
import {
  addMemberCoupon,
  combosOf,
  ingredientGroupsOf,
  productByName,
  productAndSkuById,
  groupons,
  grouponStatusOf,
  nearbyProducts,
  newOrderLine,
  orderByCode,
  ordersOf,
  payOrder,
  priceOf,
  roundYuan,
  currentAndNextSeckills,
  groupsOfProductSet,
  exampleProductIds,
  storeById,
  subtractFromStock,
  totalYuan,
  type Groupon,
  type Product,
} from '../../world'
import { barcodeOf } from '../product/info'

const list = '/frontier-trade-web/frontapi/cart/info/list'
const addition = '/frontier-trade-web/frontapi/cart/add/update'
const community = '/frontier-trade-web/frontapi/cart/community/list'
const count = '/frontier-trade-web/frontapi/cart/count/get'

test('goods in the cart count only in a region where they can be delivered', async () => {
  const shopper = newShopper()
  expect((await shopper.get(list)).data.cartStoreList).toBeNull()

  shopper.useToken((await shopper.post('/sandbox/control/session', { mobile: '13912340011' })).data.ut)
  const [nearby] = nearbyProducts
  const [{ id }] = nearby.skus
  // The store's own city is a region where its goods can be delivered.
  const regionCode = storeById(nearby.storeId)!.place.city.code
  const detail = { storeMpId: id, num: 2 }
  const added = await shopper.post(addition, {
    detail,
    addAddress: { regionCode },
  })
  expect(added.code).toBe('0')

  const here = (await shopper.get(list, { businessType: 1, regionCode })).data
  const [line] = here.cartStoreList[0].cartStoreHermesList[0].itemList
  expect(line).toMatchObject({ storeMpId: id, num: 2, chineseName: nearby.name })
  expect(here.cartSummary).toMatchObject({
    totalNum: 2,
    totalAmount: expect.closeTo(2 * (line.hermesPrice ?? line.price)),
  })
  expect((await shopper.get(count)).data).toBe(2)

  // The whole store moves to the invalid stores, because it is the distance that rules out its
  // goods.
  const farAway = (await shopper.get(list, { businessType: 1, regionCode: 650102 })).data
  expect(farAway).toMatchObject({
    cartStoreList: null,
    cartSummary: { totalNum: 0 },
    invalidCartStoreList: [{ businessStatus: 1, distributionStatus: 1 }],
  })
  // The count call sends no region, yet the result falls from 2 to 0, because it follows the
  // region for which the list was last loaded.
  expect((await shopper.get(count)).data).toBe(0)
})

/**
 * Finds the first SKU that is sold out or not, as asked. A product without such a SKU makes the
 * test throw here instead of passing by accident.
 */
const skuIdOf = (id: number, isSoldOut = false) =>
  productAndSkuById(id)!.product.skus.find((sku) => !!sku.isSoldOut === isSoldOut)!.id
/**
 * Takes the first parts of each group, as many as the count at the same position says: 2 and 0
 * choose two of the first group and none of the second. A group without a count gives all its
 * parts, and a count that is too high does the same.
 */
const chosenPartGroups = (id: number, ...counts: number[]) => {
  const groups = groupsOfProductSet(productAndSkuById(id)!.product)
  return groups.map(({ id, items }, index) => ({
    id,
    combinationList: items.slice(0, counts[index]).map(({ sku }) => ({ storeMpId: sku.id })),
  }))
}
/**
 * Uses the first group of extras alone and takes one piece of each of its first items.
 */
const chosenExtraGroups = (id: number, count: number) => {
  const [{ id: group, items }] = ingredientGroupsOf(productAndSkuById(id)!.product)
  return [{ id: group, materialList: items.slice(0, count).map(({ id }) => ({ storeMpId: id, num: 1 })) }]
}

test('the cart refuses goods that can’t be bought, and its message says why', async () => {
  const shopper = await logInOrRegister('13912340001')
  const { dish, chosenSet } = exampleProductIds
  // More than 5 must be in stock, since the test orders 6 to break the purchase limit of 5. With
  // less stock the cart would have another reason to refuse.
  const seckill = currentAndNextSeckills()[0]
    .productIds.map((id) => productAndSkuById(id)!.product)
    .find((product) => priceOf(product, product.skus[0], 310104).stock > 5)!
  // The later spread wins, so a case can replace the amount of 1 or add its own businessType and
  // refId.
  const addToCart = (detail: object, fields: object = {}) =>
    shopper.post(addition, { addAddress: { regionCode: 310104 }, detail: { num: 1, ...detail }, ...fields })
  // Building this list already sends all the requests; the loop below merely awaits them. That is
  // harmless because none of them is meant to change the cart.
  const refusals: [string, ReturnType<typeof addToCart>][] = [
    ['请选择商品规格', addToCart({ storeMpId: exampleProductIds.twoOptions })],
    ['请选择购买数量', addToCart({ storeMpId: exampleProductIds.plain, num: 0 })],
    ['库存不足', addToCart({ storeMpId: exampleProductIds.plain, num: 9999 })],
    ['库存不足', addToCart({ storeMpId: skuIdOf(exampleProductIds.threeOptions, true) })],
    ['该商品已下架', addToCart({ storeMpId: exampleProductIds.offSale })],
    ['该商品在当前区域暂不支持配送', addToCart({ storeMpId: skuIdOf(exampleProductIds.notSoldEverywhere) })],
    ['活动还未开始，请耐心等待', addToCart({ storeMpId: skuIdOf(exampleProductIds.announced) })],
    ['该商品每人限购5件', addToCart({ storeMpId: seckill.skus[0].id, num: 6 })],
    ['加份菜最多可以选2件哦～', addToCart({ storeMpId: dish, materialGroupList: chosenExtraGroups(dish, 3) })],
    [
      '请选择甜口（必选1件）~',
      addToCart({ storeMpId: chosenSet, combinationGroupList: chosenPartGroups(chosenSet, 2, 0) }),
    ],
    ['该商品在当前门店不可售', addToCart({ storeMpId: exampleProductIds.plain }, { businessType: 5, refId: 1001 })],
    ['该团购活动已结束', addToCart({ storeMpId: exampleProductIds.plain }, { businessType: 2, refId: 1 })],
  ]
  for (const [message, response] of refusals) expect((await response).message).toBe(message)
  // Confirms that no refused request left something behind.
  expect((await shopper.get(count)).data).toBe(0)
})

test('the cart’s total includes the prices of extras, chosen parts and combos', async () => {
  const shopper = await logInOrRegister('13912340002')
  const { dish, chosenSet, combos } = exampleProductIds
  const regionCode = 310115
  const addToCart = async (detail: object) =>
    expect(await shopper.post(addition, { addAddress: { regionCode }, detail })).toMatchObject({ code: '0' })
  const loadTotalAmount = async () =>
    (await shopper.get(list, { businessType: 1, regionCode })).data.cartSummary.totalAmount

  await addToCart({ storeMpId: dish, num: 2, materialGroupList: chosenExtraGroups(dish, 2) })
  // The first two extras cost 3 and 9, so a dish comes to 38.8 and two of them to 77.6.
  const dishes = 2 * (26.8 + 3 + 9)
  expect(await loadTotalAmount()).toBeCloseTo(dishes)
  await addToCart({ storeMpId: chosenSet, num: 1, combinationGroupList: chosenPartGroups(chosenSet, 2, 1) })
  // The chosen parts add no surcharge here: 77.6 and 69.9 make 147.5.
  expect(await loadTotalAmount()).toBeCloseTo(dishes + 69.9)

  const sku = skuIdOf(combos)
  const { data } = await shopper.get('/hermes-web/frontapi/common/mp/combo/list', {
    storeMpId: sku,
    areaCode: regionCode,
  })
  const [fixed] = data.comboList
  expect(data.comboList).toHaveLength(combosOf(productAndSkuById(combos)!.product).length)
  // The parts of this combo are fixed, so its id is enough and the list of groups stays empty.
  await addToCart({ storeMpId: sku, num: 1, packageHermes: { hermesId: fixed.hermesId, groupList: [] } })
  expect(await loadTotalAmount()).toBeCloseTo(dishes + 69.9 + fixed.totalPrice)
  // Counts pieces, not lines: two dishes, one set and one combo.
  expect((await shopper.get(count)).data).toBe(4)
})

test('a fixed set stays on one cart line, whether or not a request names its parts', async () => {
  const shopper = await logInOrRegister('13912340012')
  const cartFields = { businessType: 1, addAddress: { regionCode: 310115 } }
  const set = { storeMpId: skuIdOf(exampleProductIds.fixedSet), num: 1 }
  // The count of 9 is meant to be more than the group holds, so that the request names all of its
  // parts.
  const combinationGroupList = chosenPartGroups(exampleProductIds.fixedSet, 9)
  // The requests run one after the other, so the second finds the line of the first and must
  // recognise it as the same choice.
  for (const detail of [set, { ...set, combinationGroupList }]) await shopper.post(addition, { ...cartFields, detail })
  const { data } = await shopper.get(list, { businessType: 1, regionCode: 310115 })
  expect(data.cartStoreList[0].cartStoreHermesList[0].itemList).toMatchObject([{ num: 2 }])
})

test('only checked cart lines count towards a promotion, and other members can’t delete them', async () => {
  const shopper = await logInOrRegister('13912340003')
  const regionCode = 310115
  const loadCart = async () => (await shopper.get(list, { businessType: 1, regionCode })).data
  const changeCart = (call: string, body: object) =>
    shopper.post(`/frontier-trade-web/frontapi/cart/${call}/update`, body)
  const detail = { storeMpId: skuIdOf(exampleProductIds.threeOptions), num: 1 }
  await changeCart('add', { addAddress: { regionCode }, detail })
  const loadFirstLine = async () => (await loadCart()).cartStoreList[0].cartStoreHermesList[0].itemList[0]
  const { itemId, price } = await loadFirstLine()
  const itemIdList = [{ itemId }]

  // The promotion takes 40 off from 299 on, and this is the smallest amount that gets there: at a
  // price of 100 it is 3 pieces, which cost 300 and come down to 260.
  const num = Math.ceil(299 / price)
  expect(await changeCart('edit', { detail: { itemId, num } })).toMatchObject({ code: '0' })
  // A refused change must leave the amount alone; the summary below still shows the earlier
  // number.
  expect(await changeCart('edit', { detail: { itemId, num: 9999 } })).toMatchObject({ message: '库存不足' })
  expect((await loadCart()).cartSummary).toMatchObject({
    totalNum: num,
    storeDiscountAmount: 40,
    totalAmount: expect.closeTo(num * price - 40),
  })

  const other = await logInOrRegister('13912340004')
  await other.post('/frontier-trade-web/frontapi/cart/delete/update', { itemIdList })
  await changeCart('change/checked', { checked: 0, itemIdList })
  // An unchecked line stops counting towards the condition, so the discount goes together with the
  // price.
  expect((await loadCart()).cartSummary).toMatchObject({ totalNum: 0, totalAmount: 0, storeDiscountAmount: 0 })
  await changeCart('delete', { itemIdList })
  expect((await loadCart()).cartStoreList).toBeNull()
  // Puts the same goods in again after the line was deleted, which must give a line with a new id.
  await changeCart('add', { addAddress: { regionCode }, detail })
  expect((await loadFirstLine()).itemId, 'a phone may still know the old line').not.toBe(itemId)
})

test('a chosen gift stays in the cart only as long as its promotion’s condition is met', async () => {
  const shopper = await logInOrRegister('13912340005')
  const regionCode = 310115
  const gift = '/frontier-trade-web/frontapi/cart/gift'
  const chosenSet = exampleProductIds.chosenSet
  const detail = { storeMpId: chosenSet, num: 1, combinationGroupList: chosenPartGroups(chosenSet, 2, 1) }
  await shopper.post(addition, { addAddress: { regionCode }, detail })
  const loadFirstDealGroup = async () =>
    (await shopper.get(list, { businessType: 1, regionCode })).data.cartStoreList[0].cartStoreHermesList[0]
  // The chosen set meets the condition of a promotion of type 1800, which offers a gift.
  const { hermesList, itemList } = await loadFirstDealGroup()
  expect(hermesList).toMatchObject([{ type: 1800, hasGift: 1 }])

  const { hermesId } = hermesList[0]
  const [offer] = (await shopper.get(`${gift}/hermes/list`, { hermesId })).data.hermesList
  // Takes the second gift on offer, so that a choice made by default from the first would show up.
  const giftList = [{ storeMpId: offer.giftList[1].mpId, num: 1 }]
  await shopper.post(`${gift}/edit/update`, { hermesId, giftList })
  // Three choices that must fail: too many pieces, goods that aren't among the gifts, and all
  // gifts at once.
  for (const lines of [
    [{ ...giftList[0], num: 9 }],
    [{ storeMpId: itemList[0].storeMpId, num: 1 }],
    offer.giftList.map(({ mpId }: { mpId: number }) => ({ storeMpId: mpId, num: 1 })),
  ])
    expect((await shopper.post(`${gift}/edit/update`, { hermesId, giftList: lines })).code).toBe('1')
  // The refused choices have not replaced the valid one, and the gift costs nothing.
  expect((await loadFirstDealGroup()).giftList).toMatchObject([{ storeMpId: giftList[0].storeMpId, price: 0 }])

  const itemIdList = [{ itemId: itemList[0].itemId }]
  // Unchecking the only line takes away what the promotion's condition rested on.
  await shopper.post('/frontier-trade-web/frontapi/cart/change/checked/update', { checked: 0, itemIdList })
  expect((await loadFirstDealGroup()).giftList).toEqual([])
  // The gift is gone, nothing is on offer any more, and the same choice that was accepted before
  // is now refused.
  expect((await shopper.get(`${gift}/hermes/list`, { hermesId })).data).toMatchObject({ overLimit: 1, hermesList: [] })
  expect((await shopper.post(`${gift}/edit/update`, { hermesId, giftList })).code).toBe('1')
})

test('goods scanned in a store are bought there, even if the delivery address is far away', async () => {
  const shopper = await logInOrRegister('13912340006')
  const [nearby] = nearbyProducts
  const { id } = storeById(nearby.storeId)!
  // Sent both when adding and when loading, to show that the address plays no part in a purchase
  // inside the store.
  const far = { regionCode: 650102, latitude: 43.8, longitude: 87.6 }
  const addScannedGoods = (barcode: string) =>
    shopper.post(addition, { businessType: 3, refId: id, addAddress: far, detail: { barcode, storeId: id } })
  // A cart for scanned goods belongs to one store, so each call has to name it with refId.
  const cart = { businessType: 3, refId: id }
  // The store is right and the barcode unknown, so the message is about the goods.
  expect(await addScannedGoods('6900000000000')).toMatchObject({ message: '未找到该商品' })
  expect(await addScannedGoods(barcodeOf(nearby.skus[0]))).toMatchObject({ code: '0' })

  const { cartStoreList, cartSummary } = (await shopper.get(list, { ...cart, ...far })).data
  expect(cartStoreList).toMatchObject([{ storeId: id, cartStoreHermesList: [{ itemList: [{ num: 1 }] }] }])
  expect((await shopper.get(count, cart)).data).toBe(1)
  // The goods count neither in another store's cart nor in the ordinary one below.
  expect((await shopper.get(count, { ...cart, refId: 2002 })).data).toBe(0)
  expect((await shopper.get(count)).data).toBe(0)

  const checkout = '/frontier-trade-web/frontapi/checkout'
  const { sessionId, finalAmount } = (
    await shopper.post(`${checkout}/initorder/post`, { businessType: 3, storeId: id, ...far })
  ).data
  // Checkout works the amount out again, and it has to agree with what the cart showed.
  expect(finalAmount).toBeCloseTo(cartSummary.totalAmount)
  const { orderCode } = (await shopper.post(`${checkout}/submitorder/post`, { sessionId })).data
  expect(orderByCode(orderCode)).toMatchObject({ source: 7, storeId: id })
  // Submitting the order takes the goods out of the cart of that store.
  expect((await shopper.get(count, cart)).data).toBe(0)
})

test('buying an order again restores its extras, chosen parts and combos, but no combo with a sold-out part', async () => {
  const shopper = newShopper()
  // The test submits an order, so it asks for a session that already has addresses.
  const { data } = await shopper.post('/sandbox/control/session', { mobile: '13912340009', hasAddresses: true })
  shopper.useToken(data.ut)
  const cartFields = { businessType: 1, addAddress: { regionCode: 310115 } }
  const { dish, chosenSet, combos } = exampleProductIds
  const meal = { storeMpId: dish, num: 2, materialGroupList: chosenExtraGroups(dish, 2) }
  const set = { storeMpId: chosenSet, num: 1, combinationGroupList: chosenPartGroups(chosenSet, 2, 1) }
  const [{ id: hermesId, parts }] = combosOf(productAndSkuById(combos)!.product)
  const combo = { storeMpId: skuIdOf(combos), num: 2, packageHermes: { hermesId, groupList: [] } }
  // Puts in five pieces: two dishes, two combos and one set.
  for (const detail of [meal, combo, set]) await shopper.post(addition, { ...cartFields, detail })
  const loadCartSummary = async () =>
    (await shopper.get(list, { businessType: 1, regionCode: 310115 })).data.cartSummary
  // Kept for comparing amounts as well as the number of pieces after the order is bought again.
  const before = await loadCartSummary()

  const checkout = '/frontier-trade-web/frontapi/checkout'
  const { sessionId } = (await shopper.post(`${checkout}/initorder/post`, { businessType: 1 })).data
  const { orderCode } = (await shopper.post(`${checkout}/submitorder/post`, { sessionId })).data
  // Submitting has emptied the cart, so whatever it holds later comes from buying again.
  expect((await loadCartSummary()).totalNum).toBe(0)
  const addOrderToCart = async (fields?: object) =>
    (await shopper.post('/frontier-trade-web/frontapi/cart/again/update', { ...cartFields, orderCode, ...fields })).data
  expect(await addOrderToCart()).toEqual({ invalidType: 0 })
  // Equal totals mean that extras, parts and combo came back too, since each of them has its price
  // in the sum.
  expect(await loadCartSummary()).toEqual(before)

  // Lists the combo's main goods first and then its parts, so goods[2] is the second part, which
  // is now sold out.
  const goods = [combo.storeMpId, ...parts.map(({ productId }) => productAndSkuById(productId)!.product.skus[0].id)]
  subtractFromStock({ skuId: goods[2], warehouse: 3, num: 1000 })
  // One missing part rules out the combo as a whole, so its main goods and the parts still in
  // stock are reported as well, each with the amount of 2 that was ordered.
  const left = { invalidType: 1, invalidItemList: goods.map((storeMpId) => ({ storeMpId, num: 2 })) }
  expect(await addOrderToCart()).toMatchObject(left)
  // With processType 2 the remaining goods go into the cart without the invalid ones. The request
  // before it, without that field, added nothing.
  expect(await addOrderToCart({ processType: 2 })).toEqual({ invalidType: 0 })
  // Of the 5 pieces, 3 aren't combos. They were in the cart already and are added once more, which
  // makes 6; the old combo line no longer counts.
  expect((await loadCartSummary()).totalNum).toBe(2 * (before.totalNum - combo.num))
})

test('the cart shows pre-sale goods with their paid deposit, but can’t check them out', async () => {
  const shopper = newShopper()
  const session = await shopper.post('/sandbox/control/session', { mobile: '13912340010', hasAddresses: true })
  shopper.useToken(session.data.ut)
  const storeMpId = skuIdOf(exampleProductIds.deposit)
  const cartFields = { businessType: 1, addAddress: { regionCode: 310115 } }
  const checkout = '/frontier-trade-web/frontapi/checkout'
  // Also checks on each load that the total is 0, as pre-sale goods are shown but not charged in
  // the cart.
  const loadCartLines = async () => {
    const { cartStoreList, cartSummary } = (await shopper.get(list, { businessType: 1, regionCode: 310115 })).data
    expect(cartSummary.totalAmount).toBe(0)
    return cartStoreList?.[0].cartStoreHermesList[0].itemList ?? []
  }
  const mpList = [{ storeMpId, num: 2 }]
  // Names the goods in the request itself, so this checkout doesn't go through the cart.
  const { sessionId, finalAmount } = (await shopper.post(`${checkout}/initorder/post`, { businessType: 13, mpList }))
    .data
  const { orderCode } = (await shopper.post(`${checkout}/submitorder/post`, { sessionId })).data
  // The order exists but its deposit is unpaid, so the cart doesn't show it yet.
  expect(await loadCartLines()).toEqual([])
  payOrder(orderByCode(orderCode)!)
  // The line is disabled and has no estimated price, and its deposit is the amount that was just
  // paid.
  const deposit = { storeMpId, num: 2, disable: 1, estimatePrice: null, presell: { deposit: finalAmount, status: 1 } }
  expect(await loadCartLines()).toMatchObject([deposit])

  const again = await shopper.post('/frontier-trade-web/frontapi/cart/again/update', { ...cartFields, orderCode })
  expect(again.data).toEqual({ invalidType: 0 })
  // Buying again adds a line of its own before the one for the paid deposit. It has no deposit to
  // show but is disabled too.
  expect(await loadCartLines()).toMatchObject([{ storeMpId, num: 2, disable: 1, estimatePrice: null }, deposit])
  // The cart holds nothing but disabled lines, so there is nothing to check out.
  expect((await shopper.post(`${checkout}/initorder/post`, { businessType: 1 })).code).not.toBe('0')
})

test('buying an order again distinguishes goods over their purchase limit from goods no longer for sale', async () => {
  const shopper = await logInMember()
  const [ball, fishLamp] = [exampleProductIds.onePerMember, exampleProductIds.soldOut].map(
    (id) => productAndSkuById(id)!.product,
  )
  // Borrows an existing order of the member; its lines are replaced for each case, so its original
  // content doesn't matter.
  const order = ordersOf(10001).at(-1)!
  // Returns the status of the first refused line, or undefined if all goods went into the cart.
  // The fields of the cart come last in the request, so a case can choose a store.
  const refusalStatusOf = async (product: Product, num: number, cartFields: object = { businessType: 1 }) => {
    order.lines = [newOrderLine(1, product, product.skus[0], num)]
    const asked = { orderCode: order.code, addAddress: { regionCode: 310115 }, ...cartFields }
    const { data } = await shopper.post('/frontier-trade-web/frontapi/cart/again/update', asked)
    return data.invalidItemList?.[0].status
  }
  // Two pieces of goods limited to one per member give status 2. Status 1 stands for goods that
  // can't be bought at all.
  expect(await refusalStatusOf(ball, 2)).toBe(2)
  expect(await refusalStatusOf(fishLamp, 1)).toBe(1)
  // The same ball in another store's cart counts as not for sale there, while its own store
  // accepts it.
  expect(await refusalStatusOf(ball, 1, { businessType: 5, refId: ball.storeId + 1 })).toBe(1)
  expect(await refusalStatusOf(ball, 1, { businessType: 5, refId: ball.storeId })).toBeUndefined()
})

test('the cart lists each neighbours’ purchase separately, at its own prices', async () => {
  const shopper = await logInOrRegister('13912340007')
  // Takes two purchases of the same subtype with status 4, so that nothing but their ids keeps
  // them apart in the cart.
  const [pickedUp, other] = groupons.filter((groupon) => groupon.subType === 2901 && grouponStatusOf(groupon) === 4)
  const subType = 2901
  const skuOf = ({ productIds }: Groupon) => productAndSkuById(productIds[0])!.product.skus[0]
  for (const groupon of [pickedUp, other]) {
    const detail = { storeMpId: skuOf(groupon).id, num: 2 }
    const fields = { businessType: 2, refId: groupon.id, addAddress: { regionCode: 310115 }, detail }
    expect(await shopper.post(addition, fields)).toMatchObject({ code: '0' })
  }
  const loadCommunityCart = async (fields: object = {}) =>
    (await shopper.get(community, { businessType: 2, subType, regionCode: 310115, selfLiftingId: 7001, ...fields }))
      .data
  // Rounds the price of one piece before doubling it, as rounding the sum could give another
  // amount.
  const expectedAmount = (groupon: Groupon) => expect.closeTo(2 * roundYuan(skuOf(groupon).price * groupon.factor))
  const { cartViewList } = await loadCommunityCart()
  expect(cartViewList).toMatchObject([
    { refId: pickedUp.id, invalidSelfLifting: false, cartSummary: { totalAmount: expectedAmount(pickedUp) } },
    { refId: other.id, cartSummary: { totalAmount: expectedAmount(other) } },
  ])
  // With an unsuitable pickup station the purchase stays in the list and is merely marked.
  expect((await loadCommunityCart({ selfLiftingId: 9 })).cartViewList[0].invalidSelfLifting).toBe(true)
  expect((await loadCommunityCart({ subType: 2902 })).cartViewList).toEqual([])
  // The ordinary cart reports 2 although four pieces were added, so it counts the kinds of goods
  // and not the pieces.
  expect((await shopper.get(list, { businessType: 1, regionCode: 310115 })).data.communityGrouponMpNums).toBe(2)
})

test('a neighbours’ purchase with pickup is open to all regions, one with delivery only to those where it delivers', async () => {
  const shopper = await logInOrRegister('13912340013')
  const [home, lhasa] = [310115, 540102]
  // The subtypes differ in how the goods reach the buyer: 2901 is picked up and 2902 delivered.
  const [pickupGroupon, deliveryGroupon] = [2901, 2902].map((type) =>
    groupons.find((groupon) => groupon.subType === type && grouponStatusOf(groupon) === 4)!,
  )
  const addGrouponGoodsToCart = ({ id, productIds }: Groupon, regionCode: number) => {
    const detail = { storeMpId: productAndSkuById(productIds[0])!.product.skus[0].id, num: 1 }
    return shopper.post(addition, { businessType: 2, refId: id, addAddress: { regionCode }, detail })
  }
  // The same distant region is refused for delivery but makes no difference for pickup.
  expect((await addGrouponGoodsToCart(pickupGroupon, lhasa)).code).toBe('0')
  expect((await addGrouponGoodsToCart(deliveryGroupon, lhasa)).message).toBe('该商品在当前区域暂不支持配送')
  expect((await addGrouponGoodsToCart(deliveryGroupon, home)).code).toBe('0')

  const loadPieceCount = async () => (await shopper.get(count, { businessType: 2 })).data
  // Loading the ordinary cart for Lhasa must not affect the count of the neighbours' cart, which
  // stays at 2.
  await shopper.get(list, { businessType: 1, regionCode: lhasa })
  expect(await loadPieceCount()).toBe(2)
  // Loading the delivery purchases for Lhasa does affect it: their line can't be delivered there
  // and drops out, leaving the one for pickup.
  await shopper.get(community, { businessType: 2, subType: 2902, regionCode: lhasa })
  expect(await loadPieceCount()).toBe(1)

  const loadPickupCart = async (regionCode: number) =>
    (await shopper.get(community, { businessType: 2, subType: 2901, regionCode })).data
  const [activity] = (await loadPickupCart(lhasa)).cartViewList
  const [{ itemId }] = activity.cartStoreList[0].cartStoreHermesList[0].itemList
  // Changes the amount although the region is out of reach for delivery, which has no bearing on
  // goods to be picked up.
  const edition = { businessType: 2, refId: pickupGroupon.id, detail: { itemId, num: 2 } }
  expect((await shopper.post('/frontier-trade-web/frontapi/cart/edit/update', edition)).code).toBe('0')
  const purchase = { businessType: 2, hermesSubType: 2901, communityGroupHermesId: pickupGroupon.id }
  const { data } = await shopper.post('/frontier-trade-web/frontapi/checkout/initorder/post', purchase)
  // Checkout takes the changed amount, so the edit was saved and the line is still valid.
  expect(data.mpList).toMatchObject([{ num: 2 }])

  // Sells out the goods in Beijing. Without a chosen pickup station, a cart that is loaded for Beijing (110105) uses
  // the nearest station there.
  subtractFromStock({ skuId: data.mpList[0].storeMpId, warehouse: 1, num: 1000 })
  // The line leaves the purchase and appears among the invalid items, still with its id, so the
  // app can refer to it.
  expect(await loadPickupCart(110105)).toMatchObject({ cartViewList: [], invalidItemList: [{ itemId }] })
})

test('goods of a neighbours’ purchase can be deleted from the cart even if their store is too far away', async () => {
  const shopper = await logInOrRegister('13912340014')
  const [nearby] = nearbyProducts
  const { id: refId, subType, productIds } = groupons.find(({ subType }) => subType === 2902)!
  // Changes the sandbox's own groupon: it now offers goods of a store that delivers nearby only,
  // which the distant region below puts out of reach.
  productIds.push(nearby.id)
  const cart = { businessType: 2, subType }
  const detail = { storeMpId: nearby.skus[0].id, num: 1 }
  await shopper.post(addition, { ...cart, refId, addAddress: { regionCode: 310115 }, detail })

  // Loads the cart for a region far from the store, so the goods turn up under the invalid stores.
  const loadStoresTooFar = async () =>
    (await shopper.get(community, { ...cart, regionCode: 650102 })).data.invalidCartStoreList
  const [line] = (await loadStoresTooFar())[0].cartStoreHermesList[0].itemList
  // Lines of a neighbours' purchase are deleted by their own id together with the id of the
  // purchase.
  const itemIdList = [{ itemId: line.itemId, refId: line.refId }]
  await shopper.post('/frontier-trade-web/frontapi/cart/delete/update', { ...cart, itemIdList })
  expect(await loadStoresTooFar()).toEqual([])
})

test.each([
  ['徐闻凤梨', '静音无线鼠标'],
  ['尖头细跟高跟鞋', '运动智能手表'], // a deal lowers the shoes' price below their coupon's minimum
])('the cart offers the same coupons as the checkout, and its prices add up: %s, %s', async (...names) => {
  const shopper = newShopper()
  await shopper.logIn('13800000000')
  // Gives the member one more coupon, so that the comparison covers it besides those the member
  // already has.
  addMemberCoupon(10001, 3500016)
  const goods = names.map(productByName)
  for (const { skus } of goods)
    await shopper.post(addition, { detail: { storeMpId: skus[0].id, num: 1 }, addAddress: { regionCode: 310115 } })
  // The cart lists coupons for one store, here that of the first product.
  const query = { businessType: 1, storeId: goods[0].storeId }
  const received = (await shopper.get('/frontier-trade-web/frontapi/cart/coupon/list', query)).data.receivedCoupons
  const checkout = await shopper.post('/frontier-trade-web/frontapi/checkout/initorder/post', { businessType: 1 })
  const { couponList } = checkout.data.userCoupon as { couponList: CheckoutCoupon[] }
  // Without this the loop could pass although no coupon was usable, or although there was none.
  expect(received.some(({ canUse }: CartCoupon) => canUse)).toBe(true)
  for (const { id, hermesId, canUse, useTips } of received as CartCoupon[]) {
    // Every coupon that the cart offers must also be known to the checkout; a missing one makes
    // the test throw here.
    const { isAvailable, lackAmount } = couponList.find((one) => one.id === id)!
    const { tips } = (await shopper.get('/frontier-trade-web/frontapi/cart/hermes/amount/get', { ...query, hermesId }))
      .data
    expect(canUse).toBe(isAvailable)
    // If 12.5 yuan are missing, the tip has to contain "再买12.50元可", with two decimals.
    const lack = lackAmount ? `再买${lackAmount.toFixed(2)}元可` : ''
    expect([tips, useTips]).toEqual([expect.stringContaining(lack), expect.stringContaining(lack)])
    // A tip must appear exactly when an amount is missing.
    expect(!tips).toBe(!lack)
  }

  const { cartStoreList, cartSummary } = (await shopper.get(list, { businessType: 1, regionCode: 310115 })).data
  const lines = (cartStoreList as CartStore[])
    .flatMap(({ cartStoreHermesList }) => cartStoreHermesList)
    .flatMap(({ itemList }) => itemList)
  // The lines hold one piece each, so their estimated prices can be added without multiplying.
  // They must meet the total exactly, which leaves no cent lost when the discount is divided.
  expect(totalYuan(lines.map(({ estimatePrice }) => estimatePrice!))).toBe(cartSummary.totalAmount)
})

test('a coupon is spread over a dish and its extras, and the dish’s estimated price leaves out the extras', async () => {
  const shopper = newShopper()
  await shopper.logIn('13800000000')
  const { dish } = exampleProductIds
  const detail = { storeMpId: dish, num: 4, materialGroupList: chosenExtraGroups(dish, 2) }
  await shopper.post(addition, { addAddress: { regionCode: 310115 }, detail })
  const { cartStoreList, cartSummary } = (await shopper.get(list, { businessType: 1, regionCode: 310115 })).data
  const [{ price, estimatePrice }] = cartStoreList[0].cartStoreHermesList[0].itemList
  // The price of one dish with its two extras, which cost 3 and 9.
  const each = price + 3 + 9
  // Shows that a coupon was taken into account; without a discount the next check would hold
  // trivially.
  expect(cartSummary.totalAmount).toBeLessThan(4 * each)
  // The dish bears the discount in proportion to its share of the price. At a price of 26.8 the
  // four come to 155.2; if a coupon took off 10, the estimate would be 26.8 × 145.2 / 155.2, about
  // 25.07, and the rest would fall on the extras.
  expect(estimatePrice).toBeCloseTo((price * cartSummary.totalAmount) / (4 * each))
})
