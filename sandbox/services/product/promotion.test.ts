/*
 * Compares what different routes say about the same product, as a guest without login. The first
 * test checks promotions across the price, variant, belt and breakdown routes, the second checks
 * options against variants, and the third checks review counts. They compare the responses with
 * each other more than with fixed values, so example data may change as long as the routes agree.
 */
import { expect, it } from 'vitest'
import type { MpPriceStock } from '@/api/price'
import { newShopper } from '../../testing'
import { exampleProductIds } from '../../world'

const guest = newShopper()

/**
 * Three of the examples are functions, so they are called here once and their ids replace them.
 */
const productIds = {
  ...exampleProductIds,
  groupBuying: exampleProductIds.groupBuying(),
  discount: exampleProductIds.discount(),
  seckill: exampleProductIds.seckill(),
}
it.each([
  ['discount', 1400],
  ['seckill', 1500],
  ['deposit', 1900],
  ['paidInAdvance', 1900],
  ['groupBuying', 2100],
] as const)('a promotion (%s) has one id and one price wherever it is shown', async (kind, type) => {
  const id = productIds[kind]
  // The routes read the product under different names, some as `ids` and others as `id`, so one
  // query carries both.
  const ids = { ids: id, id, activityPlatform: 1 }
  const [rows, skus, belt, breakdown] = (
    await Promise.all([
      guest.get('/social-web/frontapi/searchresult/mp/pricestock/list', ids),
      guest.get('/social-web/frontapi/searchresult/mp/polymerization', ids),
      guest.get('/hermes-web/frontapi/productdetail/mp/hermesbelt/get', ids),
      guest.get('/hermes-web/frontapi/productdetail/mp/hermesdetail/get', ids),
    ])
  ).map(({ data }) => data)
  const [row] = rows as MpPriceStock[]
  // A product without options has no list of variants, so the test compares the product with itself.
  const sku = (skus as MpPriceStock[]).find(({ mpId }) => mpId === row.skuId) ?? row
  expect(row).toMatchObject({ hermesType: type, hermesStatus: 4 })
  expect(row.hermesPrice).toBeLessThan(row.salePriceWithTax!)
  const { hermesId, hermesType, hermesSubType, hermesPrice, salePriceWithTax } = row
  // The variant row must repeat the promotion and prices of the price row, or the price would
  // change when the shopper picks that variant.
  expect(sku).toMatchObject({ hermesId, hermesType, hermesSubType, hermesPrice, salePriceWithTax })
  expect(belt).toMatchObject({
    hermesId,
    singleHermesType: hermesType,
    singleHermesSubType: hermesSubType,
    hermesPrice,
    productSalePrice: salePriceWithTax,
  })
  expect(breakdown).toMatchObject({ hermesPrice, productSalePrice: salePriceWithTax, finalPrice: belt.finalPrice })
  const swell = belt.presell?.depositSwellDiscount ?? 0
  // Coupons and the extra value of a deposit both come off the promotion price: 80 with a coupon
  // of 5 and a swell of 10 must end at 65. `toBeCloseTo` allows for rounding in decimal fractions.
  expect(belt.finalPrice).toBeCloseTo(hermesPrice! - (belt.coupon ?? 0) - swell)
})

it('the options on a product page are exactly those of its variants', async () => {
  const mpId = exampleProductIds.threeOptions
  const { data: info } = await guest.get('/back-product-web2/frontapi/product/get', { mpId, type: '1,2,3' })
  const { data: skus } = await guest.get('/social-web/frontapi/searchresult/mp/polymerization', { ids: mpId })
  // Index 2 holds the options, and each `selectValues` is a JSON string that must be parsed to
  // reach the codes.
  const offered = info.mpAttributes[2].flatMap(({ selectValues }: { selectValues: string }) =>
    JSON.parse(selectValues).map(({ code }: { code: string }) => code),
  )
  const made = skus.flatMap(({ serialProductVO }: any) =>
    serialProductVO.serialAttrList.map(({ attValueVCode }: any) => attValueVCode),
  )
  expect(new Set(offered).size).toBe(offered.length)
  // Sets are compared because several variants share a value. This fails both for an offered value
  // that no variant has and for a variant whose value isn't offered.
  expect(new Set(made)).toEqual(new Set(offered))
  expect(skus.filter(({ serialProductVO }: any) => serialProductVO.typeOfProduct === 3)).toHaveLength(1)
})

it('the statistics, the lists and the rating show the same number of reviews', async () => {
  for (const mainMpId of [exampleProductIds.reviews12, exampleProductIds.reviews0, exampleProductIds.twoOptions]) {
    const path = '/social-web/frontapi/productcommentlist/product/comment'
    const { data: tags } = await guest.get(`${path}/statistic`, { mainMpId })
    const totals = await Promise.all(
      ['', '&isAdd=1', '&hasPic=1'].map((filter) => guest.call(`${path}/list?mainMpId=${mainMpId}${filter}`)),
    )
    // Keys 0, 1 and 2 must follow the order of the filters above: all reviews, those with `isAdd`,
    // those with `hasPic`. The tags have to be present even for the product without reviews, since
    // a missing one would throw here.
    const counts = [0, 1, 2].map((key) => tags.find((tag: { key: number }) => tag.key === key).count)
    expect(totals.map(({ total }: any) => total)).toEqual(counts)
    expect((await guest.get(`${path}/info/get`, { merchantProductId: mainMpId })).data.rate.total).toBe(counts[0])
  }
})
