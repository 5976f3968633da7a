/*
 * Checks that the price a shopper sees for goods agrees with what the checkout asks. Most tests
 * take the same path: load the product page's prices, receive the coupons that the page lists,
 * open a checkout for the same goods and compare the amounts once packaging and delivery are taken
 * out. All requests go through a shopper's session, while the goods and campaigns to test are
 * picked straight from the world's data. Some tests also write to that data, so the order of steps
 * within a test matters.
 */
import { expect, test } from 'vitest'
import type { CheckoutInfo } from '@/api/checkout'
import type { ProductHermesBelt, ProductHermesDetail } from '@/api/product'
import { isInPromotion } from '../search/find'
import { logInOrRegister, logInMember, newShopper, type Shopper } from '../../testing'
import {
  addMemberCoupon,
  addresses,
  campaigns,
  productByName,
  productAndSkuById,
  runningGroupPurchases,
  groupons,
  grouponStatusOf,
  memberCoupons,
  now,
  priceOf,
  products,
  roundYuan,
  groupsOfProductSet,
  exampleProductIds,
} from '../../world'

/**
 * The page queries use this address's region and the checkout uses its id, so both sides work out
 * prices for the same place.
 */
const address = addresses.find(({ memberId }) => memberId === 10001)!

async function loadShownPrices(shopper: Shopper, id: number, more = {}) {
  // `more` is spread last, so a caller can add a campaign or replace a default.
  const query = { id, activityPlatform: 1, areaCode: address.regionCode!, ...more }
  const path = '/hermes-web/frontapi/productdetail/mp'
  const [belt, detail] = await Promise.all(
    ['hermesbelt', 'hermesdetail'].map(async (part) => (await shopper.get(`${path}/${part}/get`, query)).data),
  )
  // The belt can be missing, so callers need a fallback such as the detail's own price.
  return { belt: belt as ProductHermesBelt | undefined, detail: detail as ProductHermesDetail }
}
/**
 * Without a belt or coupon ids, this does nothing.
 */
async function receiveCouponsOf(shopper: Shopper, belt?: ProductHermesBelt) {
  for (const id of belt?.couponIds ?? [])
    await shopper.post('/hermes-web/frontapi/common/user/coupon/receive', { id, activityPlatform: 1 })
}
/**
 * `fields` is spread last and can replace the whole `mpList`; `skuId` then has no effect.
 */
const openCheckout = async (shopper: Shopper, skuId: number, fields: object = {}) =>
  (
    await shopper.post('/frontier-trade-web/frontapi/checkout/initorder/post', {
      businessType: 10,
      userAddressId: address.id,
      mpList: [{ storeMpId: skuId, num: 1 }],
      ...fields,
    })
  ).data as CheckoutInfo
/** Returns the price of the goods alone in yuan, without packaging, delivery fee and delivery coupon. */
function goodsPriceOf({ finalAmount = 0, freight = 0, packageAmount = 0, couponShareList = [] }: CheckoutInfo) {
  const coupons = couponShareList as { title: string; amount: number }[]
  // The final amount is already lowered by the delivery coupon, so its value is added back. With
  // goods at 50, packaging at 1, a fee of 8 and a delivery coupon of 8, the final amount is 51,
  // and 51 - 1 - 8 + 8 gives 50.
  const offFreight = coupons.find(({ title }) => title === '免运费券')?.amount ?? 0
  return roundYuan(finalAmount - packageAmount - freight + offFreight)
}

test('the checkout charges the final price that the product page shows, once its coupons are received', async () => {
  const shopper = await logInMember()
  const sold = products.filter((product) => {
    const { stock, canDeliver, promotion } = priceOf(product, product.skus[0], address.regionCode)
    // Goods with an announced promotion already show its price, but the checkout doesn't charge it yet.
    const isApart = product.set || promotion?.subType === 1901 || promotion?.type === 2100 || promotion?.status === 2
    return stock && canDeliver && !product.isOffSale && !isApart && product.kind !== 35
  })
  let lowered = 0
  // Takes the goods at indexes 0, 9, 18 and so on, because each pass makes several requests.
  for (const { skus, name } of sold.filter((_, index) => index % 9 === 0)) {
    const before = await loadShownPrices(shopper, skus[0].id)
    await receiveCouponsOf(shopper, before.belt)
    const { belt, detail } = await loadShownPrices(shopper, skus[0].id)
    // The expected price comes from before the coupons were received: the page must already count
    // coupons that the member can still get.
    const { finalPrice } = before.detail
    // The checkout must be opened after the coupons are received. The request names none, so this
    // also relies on the checkout choosing them itself.
    const checkoutPrice = goodsPriceOf(await openCheckout(shopper, skus[0].id))
    // The name is on both sides only so that a failure shows which goods differ. Without a belt,
    // `band` falls back to the expected price and can't fail.
    expect({ name, band: belt?.finalPrice ?? finalPrice, popup: detail.finalPrice, asked: checkoutPrice }).toEqual({
      name,
      band: finalPrice,
      popup: finalPrice,
      asked: finalPrice,
    })
    expect(belt?.couponIds).toBeUndefined()
    lowered += Number(detail.finalPrice! < detail.productSalePrice!)
  }
  // Without this check, the loop could pass on goods that have no discount at all. At least 11 of
  // the sampled goods must be cheaper than their sale price.
  expect(lowered).toBeGreaterThan(10)

  const [card] = productByName('电子礼品卡').skus
  const { belt, detail } = await loadShownPrices(shopper, card.id)
  expect([belt?.couponIds, detail.finalPrice]).toEqual([undefined, card.price])
})

test('the cart’s estimated price includes a coupon only after the member has received it', async () => {
  const mobile = '13912341235'
  const shopper = await logInOrRegister(mobile)
  await shopper.post('/sandbox/control/session', { mobile, hasAddresses: true })
  // The session request has just given this member addresses, so the last one in the list is taken
  // as theirs. It must be read before anything else adds an address.
  const userAddressId = addresses.at(-1)!.id
  const sofa = productByName('云朵布艺沙发').skus[0].id
  const cart = '/frontier-trade-web/frontapi/cart'
  await shopper.post(`${cart}/add/update`, {
    detail: { storeMpId: sofa, num: 1 },
    addAddress: { regionCode: address.regionCode },
  })
  const loadCartPrice = async () => {
    const { data } = await shopper.get(`${cart}/info/list`, { businessType: 1, regionCode: address.regionCode! })
    return data.cartStoreList[0].cartStoreHermesList[0].itemList[0].estimatePrice
  }
  const loadCheckoutPrice = async () => goodsPriceOf(await openCheckout(shopper, sofa, { userAddressId }))
  const before = await loadCartPrice()
  // Neither side may count the coupon yet, although the page's final price does.
  expect(before).toBe(await loadCheckoutPrice())

  const { belt } = await loadShownPrices(shopper, sofa)
  await receiveCouponsOf(shopper, belt)
  expect(await loadCartPrice()).toBeLessThan(before)
  expect(await loadCartPrice()).toBe(await loadCheckoutPrice())
  expect(await loadCartPrice()).toBe(belt!.finalPrice)
})

test('pre-sales, group purchases, neighbours’ purchases and sets cost the price that the product page shows', async () => {
  const shopper = await logInMember()
  const deposit = productAndSkuById(exampleProductIds.deposit)!.product.skus[0].id
  const { belt: preSale } = await loadShownPrices(shopper, deposit)
  expect((await openCheckout(shopper, deposit, { businessType: 13 })).finalAmount).toBe(preSale!.presell!.deposit)
  // Adding two decimal amounts can leave a tiny binary remainder, so this comparison allows for
  // one.
  expect(preSale!.presell!.deposit + preSale!.presell!.balanceDue!).toBeCloseTo(preSale!.finalPrice!)

  const group = campaigns.find(({ type }) => type === 2100)!
  for (const { id, productId, businessType } of [
    { ...group, businessType: 20 },
    { id: groupons[0].id, productId: groupons[0].productIds[0], businessType: 2 },
  ]) {
    const [sku] = products.find((product) => product.id === productId)!.skus
    const { belt, detail } = await loadShownPrices(shopper, sku.id, {
      hermesId: id,
      sceneType: Number(businessType === 2),
    })
    expect(detail.finalPrice).toBe(belt!.finalPrice)
    // The campaign's id goes both into the line and, below, into the order itself.
    const mpList = [{ storeMpId: sku.id, num: 1, mainHermesId: id }]
    const checkout = await openCheckout(shopper, sku.id, { businessType, communityGroupHermesId: id, mpList })
    expect(goodsPriceOf(checkout)).toBe(belt!.finalPrice)
  }

  const set = productByName('自选零食大礼包')
  // Takes the last `pick` items in stock from each group: with five in stock and a pick of 2, the
  // fourth and fifth. A pick of 0 would take them all, since `slice(-0)` starts at the beginning.
  const parts = groupsOfProductSet(set, address.regionCode).flatMap(({ items, pick }) =>
    items.filter(({ stock }) => stock > 0).slice(-pick),
  )
  const chosenIds = parts.map(({ sku }) => sku.id)
  const { belt, detail } = await loadShownPrices(shopper, set.skus[0].id, { chosenIds: chosenIds.join() })
  await receiveCouponsOf(shopper, belt)
  const children = chosenIds.map((storeMpId) => ({ storeMpId, num: 1 }))
  const checkout = await openCheckout(shopper, 0, { mpList: [{ storeMpId: set.skus[0].id, num: 1, children }] })
  // Makes sure that at least one chosen part costs extra, so the comparison below covers
  // surcharges too.
  expect(parts.some(({ extra }) => extra > 0)).toBe(true)
  expect(goodsPriceOf(checkout)).toBe(detail.finalPrice)
})

test('coupons aren’t advertised beside prices that exclude them, nor after they are used up', async () => {
  const shopper = await logInMember()
  const loadCouponTags = async (id: number, hermesId = 0) => {
    const { data } = await shopper.get('/hermes-web/frontapi/common/mp/tag/list', { ids: id, hermesId })
    return data[0].couponTagList.map(({ tagDesc }: { tagDesc: string }) => tagDesc)
  }
  const running = groupons.find((groupon) => grouponStatusOf(groupon) === 4)!
  const announced = groupons.find((groupon) => grouponStatusOf(groupon) === 2)!
  for (const { id, productIds } of [running, announced]) {
    expect(await loadCouponTags(productIds[0], id)).toEqual([])
    const { detail } = await loadShownPrices(shopper, productIds[0], { hermesId: id, sceneType: 1 })
    // With no coupon counted, the final price must be exactly the campaign's price.
    expect([detail.coupon, detail.finalPrice]).toEqual([0, detail.hermesPrice])
  }
  expect(await loadCouponTags(exampleProductIds.deposit)).toEqual([])

  const detail = { storeMpId: productAndSkuById(running.productIds[0])!.product.skus[0].id, num: 9 }
  const cart = '/frontier-trade-web/frontapi/cart'
  await shopper.post(`${cart}/add/update`, { businessType: 2, refId: running.id, detail })
  const { data } = await shopper.get(`${cart}/community/list`, { businessType: 2, subType: running.subType })
  const [{ storeId, hasCoupon, cartStoreHermesList }] = data.cartViewList[0].cartStoreList
  expect([hasCoupon, cartStoreHermesList[0].itemList[0].estimatePrice]).toEqual([false, null])
  const coupons = await shopper.get(`${cart}/coupon/list`, { businessType: 2, storeId })
  expect(coupons.data).toEqual({ canReceiveCoupons: [], receivedCoupons: [] })

  const candy = productByName('缤纷棒棒糖').id
  // The tag must be there first; otherwise its absence after the coupon is used would prove
  // nothing.
  expect(await loadCouponTags(candy)).toContain('满99减15')
  // Marks the coupon as used directly in the world's data, without placing an order.
  memberCoupons.find(({ offerId }) => offerId === 3500001)!.usedAt = now()
  expect(await loadCouponTags(candy)).not.toContain('满99减15')

  const loadStoreCouponTags = async () =>
    (await shopper.get('/hermes-web/frontapi/common/store/tag/list', { ids: 1002 })).data[0].optionTagList
  expect(await loadStoreCouponTags()).toEqual([{ tagName: '满59减10' }])
  // Here the member gets a coupon that is already used, which must remove the store's tag just as
  // using it would.
  addMemberCoupon(10001, 3500006, { usedAt: now() })
  expect(await loadStoreCouponTags()).toEqual([])
})

test('goods of a group purchase show the coupons for buying alone', async () => {
  const shopper = await logInMember()
  // The dearest goods are the likeliest to reach a coupon's minimum, such as the 99 in the tag
  // below.
  const dearest = runningGroupPurchases()
    .map(({ productId }) => productAndSkuById(productId)!.product)
    .toSorted((a, b) => b.skus[0].price - a.skus[0].price)[0]
  const { data } = await shopper.get('/hermes-web/frontapi/common/mp/tag/list', { ids: dearest.id })
  expect(data[0].couponTagList).toContainEqual({ tagDesc: '单买满99减15' })
  const coupons = await shopper.get('/hermes-web/frontapi/productdetail/coupon/get', { id: dearest.id })
  const { couponShareList } = await openCheckout(shopper, dearest.skus[0].id)
  // The delivery coupon is left out because it doesn't lower the price of the goods.
  const used = (couponShareList as { title: string }[]).filter(({ title }) => title !== '免运费券')
  expect(used.length).toBeGreaterThan(0)
  for (const { title } of used) {
    // Coupons are matched by title. If the page doesn't list a coupon that the checkout used,
    // reading `hermesId` throws and the test fails.
    const coupon = coupons.data.couponUserList.find((coupon: { title: string }) => coupon.title === title)
    expect(isInPromotion(dearest, coupon.hermesId)).toBe(true)
  }
})

test('a member price is shown to members who get it, and to guests', async () => {
  const [{ id }] = productByName('徐闻凤梨').skus
  const loadMemberPrice = async (shopper: Shopper) => {
    const query = { ids: id, areaCode: address.regionCode! }
    const { data } = await shopper.get('/social-web/frontapi/searchresult/mp/pricestock/list', query)
    return data[0].memberPrice
  }
  const demo = await logInMember()
  expect(await loadMemberPrice(demo)).toBe((await openCheckout(demo, id)).mpList[0].vipPrice)
  expect(await loadMemberPrice(newShopper())).toBe(await loadMemberPrice(demo))
  // A newly registered member doesn't get the member price, so the field must be absent, unlike
  // for guests.
  expect(await loadMemberPrice(await logInOrRegister('13912341234'))).toBeUndefined()
})
