/*
 * Checks the sandbox's search services by sending them requests as a shopper and reading the
 * replies. A guest shopper is shared by the tests, and `search` adds a fixed position, a region
 * and a large page size to each query. `loadShownPrices` then takes the goods of a result to the
 * separate price service, since shoppers see the prices from there. Many tests compare one search
 * with another, such as a filtered list with the full one, and so depend less on the exact goods
 * of the sandbox.
 */
import { expect, test } from 'vitest'
import { adSpaces } from '@/api/codes/search'
import type { SearchResult } from '@/api/search'
import { logInMember, newShopper, type Shopper } from '../../testing'
import { barcodeOf } from '../product/info'
import { productByName, productAndSkuById, storeById, storeProducts } from '../../world'

const list = '/search/frontapi/search/list'
const here = { longitude: 121.5076, latitude: 31.2347, areaCode: 310115 }

const shopper = newShopper()

/**
 * Spreads `query` last, so that a test can replace the default region, position or page size. A
 * refused search fails here, before a test reads its data.
 */
async function search(query: Record<string, unknown>): Promise<SearchResult> {
  const { code, data } = await shopper.get(list, { ...here, pageSize: 100, ...query } as Record<
    string,
    string | number
  >)
  expect(code).toBe('0')
  return data
}

/** Returns the prices that the list of results shows. */
async function loadShownPrices({ productList = [] }: SearchResult, areaCode = here.areaCode): Promise<number[]> {
  // The price service takes one `ids` parameter for each product. `append` keeps them all, where
  // `set` would leave only the last one.
  const query = new URLSearchParams({ areaCode: String(areaCode), activityPlatform: '3' })
  for (const { mpId } of productList) query.append('ids', String(mpId))
  const { data } = await shopper.call(`/social-web/frontapi/searchresult/mp/pricestock/list?${query}`)
  // A row's `hermesPrice` wins over its normal price. With `??`, a `hermesPrice` of 0 would still
  // count as a price, and only a missing one falls back to `salePriceWithTax`.
  return data.map(({ hermesPrice, salePriceWithTax }: Record<string, number>) => hermesPrice ?? salePriceWithTax)
}

test('every choice that the search filter offers finds goods', async () => {
  const all = await search({ keyword: '鞋' })
  expect(all.totalCount).toBeGreaterThan(5)
  // The two kinds of attributes name their chosen value differently in a query: product attributes
  // by its `code`, sales attributes by its `value`. `field` records which one to send, so that
  // both can share the code below.
  const attributes = all.productAttributeResultList!.map((attribute) => ({ ...attribute, field: 'code' as const }))
  const sales = all.salesAttributeResult!.map((attribute) => ({ ...attribute, field: 'value' as const }))
  const choices: object[] = [
    ...all.distributionModes!.map(({ code }) => ({ distributionCodes: code })),
    ...all.promotionTypeResult!.map(({ code }) => ({ promotionTypes: code })),
    ...all.brandResult!.map(({ id }) => ({ brandIds: id })),
    ...[...attributes, ...sales].flatMap(({ id, field, attributeValues }) =>
      attributeValues!.map((value) => ({
        shoppingGuideJson: JSON.stringify({ attributeJson: [{ attributeId: id, attrValueIds: [value[field]] }] }),
      })),
    ),
  ]
  // Without this check, the loop below would pass without testing anything if the search offered
  // no choices.
  expect(choices.length).toBeGreaterThan(10)
  for (const choice of choices) {
    const { totalCount } = await search({ keyword: '鞋', ...choice })
    // A choice may narrow the results but not empty or extend them. The choice stands on both
    // sides of the comparison, so that a failure prints which one it was.
    expect([choice, totalCount > 0 && totalCount <= all.totalCount]).toEqual([choice, true])
  }
  const [brand] = all.brandResult!
  const ofBrand = await search({ keyword: '鞋', brandIds: brand.id })
  expect(ofBrand.productList!.every(({ mpName }) => mpName?.startsWith(brand.name))).toBe(true)
})

// Runs in two regions, because the order and the limits have to follow the prices of the region in
// the query. A search that sorted by one region's prices would fail in the other wherever they
// differ.
test.each([310115, 440106])('sorting and filtering by price use the prices shown in region %i', async (areaCode) => {
  const cheapFirst = await search({ keyword: '水果', sortType: '13', areaCode })
  const prices = await loadShownPrices(cheapFirst, areaCode)
  expect(prices).toEqual(prices.toSorted((a, b) => a - b))
  // Both ends of a price range belong to it. For prices of 29.9, 30, 50.5 and 51, the range
  // "30,50.5" has to leave 30 and 50.5, in the same order as in the unfiltered list.
  const within = prices.filter((price) => price >= 30 && price <= 50.5)
  const filtered = await search({ keyword: '水果', sortType: '13', areaCode, priceRange: '30,50.5' })
  expect(await loadShownPrices(filtered, areaCode)).toEqual(within)
  const dear = await search({ keyword: '水果', areaCode, priceRange: '50,99999999' })
  // `totalCount` covers every page, but `prices` holds only the first 100 goods. The comparison
  // therefore needs a keyword that finds no more than that.
  expect(dear.totalCount).toBe(prices.filter((price) => price >= 50).length)
})

// A space, a comma and a full-width comma all separate words. The expected name has other
// characters between the two words, so a search for them as one piece of text wouldn't find it.
test.each(['儿童 铅笔', '儿童,铅笔', '儿童，铅笔'])('%j is searched as two separate words', async (keyword) => {
  const { productList } = await search({ keyword })
  expect(productList!.map(({ mpName }) => mpName)).toEqual([expect.stringContaining('儿童无毒铅笔')])
})

// The colour in the first row isn't part of the expected name, so the match has to come from other
// data of the product. The second row types full-width letters for a name that is written with
// ordinary ones.
test.each([
  ['T恤 黑色', '云织 印花纯棉T恤'],
  ['ＮＦＣ', '草原牧歌 NFC橙汁'],
])('searching for %s finds %s', async (keyword, name) => {
  expect((await search({ keyword })).productList!.map(({ mpName }) => mpName)).toContain(name)
})

test('dishes of a nearby store are found only where the store delivers', async () => {
  const coffee = { keyword: '鲜煮拿铁' }
  expect((await search(coffee)).totalCount).toBe(1)
  expect((await search({ ...coffee, channelCode: '110003' })).totalCount).toBe(1)
  expect((await search({ ...coffee, channelCode: '110001' })).totalCount).toBe(0)
  // The same dish is searched from a position and a region in another city, outside the store's
  // reach. All three values are replaced together, so that they still describe one place.
  expect((await search({ ...coffee, longitude: 113.36, latitude: 23.12, areaCode: 440106 })).totalCount).toBe(0)
  // A search by barcode alone, without a keyword, finds the dish as well.
  expect((await search({ eanNos: [barcodeOf(productByName('鲜煮拿铁'))] })).totalCount).toBe(1)
})

test('the search recommends other goods only if it has found none', async () => {
  expect(await search({ keyword: '草莓' })).not.toHaveProperty('zeroRecommendResult')
  const nothing = await search({ keyword: '霸王莓' })
  expect(nothing.productList).toEqual([])
  expect(nothing.zeroRecommendWord).toBe('草莓')
  expect(nothing.zeroRecommendResult![0].mpName).toContain('草莓')
  // The asterisks aren't looked up as text, which would find next to nothing. The count exceeds
  // the page size of 100, so it has to come from `totalCount` and not from the length of the list.
  expect((await search({ keyword: '*****' })).totalCount).toBeGreaterThan(200)
})

test('the search history is separate for each phone, kind of search and store', async () => {
  const loadHistory = async (query: object) =>
    (await shopper.get('/search/frontapi/history/list', { count: 20, historyType: 0, ...query })).data.map(
      ({ keyword }: { keyword: string }) => keyword,
    )
  const mine = { guid: 'a1', historyType: 0 }
  // Searching a word again moves it to the front instead of listing it twice: strawberry, milk,
  // strawberry is read back as strawberry, milk.
  for (const keyword of ['草莓', '牛奶', '草莓']) await search({ ...mine, keyword })
  await search({ guid: 'a1', historyType: 3, storeId: 1001, keyword: '口红' })
  // A `guid` of 0 counts as no id, so this search gets no history key and isn't saved. Otherwise
  // all phones without an id would see each other's words.
  await search({ guid: 0, keyword: '秘密' })
  const inCommunity = { guid: 'a1', historyType: 4 }
  // The community search is another service, but it saves its words in the same history under its
  // own `historyType`.
  await shopper.get('/api/frontapi/communitysearch/post/list', { ...inCommunity, pageNo: 1, keyword: '露营' })
  expect(await loadHistory(inCommunity)).toEqual(['露营'])
  expect(await loadHistory(mine)).toEqual(['草莓', '牛奶'])
  expect(await loadHistory({ guid: 'b2' })).toEqual([])
  expect(await loadHistory({ guid: 0 })).toEqual([])
  expect(await loadHistory({})).toEqual([])
  // Deletes the history of one key only. The store's history of the same phone has another type
  // and store, and the last check makes sure that it's still there.
  await shopper.get('/search/frontapi/history/delete', { count: 20, ...mine })
  expect(await loadHistory(mine)).toEqual([])
  expect(await loadHistory({ guid: 'a1', historyType: 3, storeId: 1001 })).toEqual(['口红'])
})

test('the suggested and the most searched words of a store find goods there', async () => {
  const loadSuggestions = async (keyword: string) =>
    (await shopper.get('/search/frontapi/suggest/list', { keyword })).data
  expect((await loadSuggestions('牛'))[0]).toEqual({ keyword: '牛排' })
  const { data } = await shopper.get('/search/frontapi/suggest/list', { keyword: '牛', storeId: 1005 })
  for (const { keyword } of data) expect((await search({ keyword, storeId: 1005 })).totalCount).toBeGreaterThan(0)
  // Two phones search for the same words in no particular store. The list of store 1005, loaded
  // afterwards, must still consist of words that find something in that store.
  for (const guid of ['a', 'b']) await search({ guid, keyword: '牛角包 酸奶' })
  const { data: ranks } = await shopper.get('/search/frontapi/hotRank/list')
  for (const { items } of ranks) expect(items.length).toBeGreaterThan(3)
  expect(ranks[0].items[0]).toMatchObject({ type: 1, indexs: '草莓', label: 1 })
  const { data: ofStore } = await shopper.get('/search/frontapi/hotRank/list', { storeId: 1005 })
  for (const { indexs } of ofStore[0].items)
    expect((await search({ keyword: indexs, storeId: 1005 })).totalCount).toBeGreaterThan(0)
})

test('a barcode finds its product in every store of the region that sells it', async () => {
  const strawberries = productByName('丹东99草莓')
  const { productList, salesAttributeResult } = await search({ eanNos: [barcodeOf(strawberries)] })
  expect(productList![0].mpId).toBe(strawberries.id)
  const stores = productList!.map(({ storeId }) => storeById(storeId)!)
  // `storeById` is expected to return the same object for the same id, so the set becomes smaller
  // than the list if a store appears twice.
  expect(new Set(stores).size).toBe(productList!.length)
  // The first row is the scanned product itself, whose store may be anywhere. Only the rows after
  // it have to be in the shopper's city.
  expect(stores.slice(1).every(({ place }) => place.city.name === '上海市')).toBe(true)
  expect(salesAttributeResult).toMatchObject([{ name: '规格', attributeValues: [{ value: '2斤装' }] }])
  // The barcode of a single variant leads to that variant: the row has the SKU's id instead of the
  // product's, and the specification shown is the variant's own.
  const variant = strawberries.skus.at(-1)!
  const found = await search({ eanNos: [barcodeOf(variant)] })
  expect(found.productList![0].mpId).toBe(variant.id)
  expect(found.salesAttributeResult).toMatchObject([{ attributeValues: [{ value: variant.values[0] }] }])
})

test('goods that nearby stores deliver are found by the delivery filter and by the nearby channel alike', async () => {
  const keyword = storeProducts(2001)[0].name
  const { distributionModes } = await search({ keyword })
  expect(distributionModes).toContainEqual({ code: '20', name: '门店配送' })
  const findProductIds = async (query: object) =>
    (await search({ keyword, ...query })).productList!.map(({ mpId }) => mpId)
  const delivered = await findProductIds({ distributionCodes: '20' })
  expect(delivered.length).toBeGreaterThan(0)
  // Compares the ids with their order, so both ways of asking have to sort alike as well as find
  // the same goods.
  expect(delivered).toEqual(await findProductIds({ channelCode: '110003' }))
})

test('the goods recommended beside a product are of the same category', async () => {
  const { id, categoryIds } = productByName('印花纯棉T恤')
  // In this request, `merchantId` carries the id of the product beside which the goods are shown.
  const { data } = await shopper.get('/search/frontapi/recommend/mp/list', { merchantId: id, sceneNo: 1, pageSize: 3 })
  for (const { mpId } of data.dataList) expect(productAndSkuById(mpId)!.product.categoryIds[0]).toBe(categoryIds[0])
})

test('a store’s most searched words contain no duplicates', async () => {
  const { storeId } = productByName('徐闻凤梨')
  const ranks = (await shopper.get('/search/frontapi/hotRank/list', { storeId })).data
  // Joins the words of all the lists before the check, so a word that appears in two different
  // lists counts as a duplicate, too.
  const ranked = ranks.flatMap(({ items }: { items: { name: string }[] }) => items.map(({ name }) => name))
  const similar = (await shopper.get('/search/rest/searchHotWord', { storeId })).data
  for (const words of [ranked, similar.map(({ name }: { name: string }) => name)]) {
    expect(words.length).toBeGreaterThan(1)
    expect(words).toEqual([...new Set(words)])
  }
})

test('the home page shows the newcomers’ pack only to guests, but other adverts to members, too', async () => {
  const loadAdverts = async (visitor: Shopper, query: object) =>
    (await visitor.get('/search/ad/search', { space: adSpaces.home, ...query })).data.adInfos
  const visitors = [
    [newShopper(), 1],
    [await logInMember(), 0],
  ] as const
  // A request without an advert's id returns one pack to the guest and none to the member. The
  // advert with id 9001 comes back for both.
  for (const [visitor, packs] of visitors) {
    expect(await loadAdverts(visitor, {})).toHaveLength(packs)
    expect(await loadAdverts(visitor, { id: 9001 })).toHaveLength(1)
  }
})
