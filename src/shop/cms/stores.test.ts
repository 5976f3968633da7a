/*
 * Mounts store cards, blocks of stores and the sort bar, and checks the text they show, the events
 * they emit and the routes they push. Requests go to fakes that answer by url, and a test can hold
 * back one answer to look at the state in between. Each test starts from a cache with nothing but
 * a location, and from a router that only records its calls. Since responses arrive as promises,
 * the DOM is read after `flushPromises` or an awaited trigger.
 */
import { flushPromises, mount, type VueWrapper } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import type { Component } from 'vue'
import type { CmsStoreCard } from '@/api/cms'
import { router } from '@/kit/pages'
import { globalStore } from '@/store'
import { minCache } from '@/utils/min-cache'
import { minRequest } from '@/utils/request/min-request'
import exampleTemplateStore from './exampleTemplateStore.vue'
import exampleTemplateStoreRecommend from './exampleTemplateStoreRecommend.vue'
import { rowsBeforeReloadKey } from '@/shop/block/page-data'
import cmsStoreR1c1DeliveryItem from '@/shop/store/cmsStoreR1c1DeliveryItem.vue'
import cmsStoreRecommendTabs from '@/shop/store/cmsStoreRecommendTabs.vue'
import { getNum, storeFactTexts, type StoreFact } from '@/shop/store/store-texts'

vi.mock('@/utils/request/min-request', () => ({ minRequest: { get: vi.fn(), post: vi.fn() } }))

beforeEach(() => {
  // Clearing comes first, or it would remove the location again. It also drops the `appInfo` that
  // one test below stores, which would otherwise turn later tests into those of a single-store
  // app.
  minCache.clear()
  minCache.set('location', { longitude: 121, latitude: 31, regionCode: 310115 })
  // Spying twice yields the same spy, so the reset is needed to forget the calls of earlier tests.
  // The resolved value replaces real navigation.
  vi.spyOn(router, 'push').mockReset().mockResolvedValue()
})

/**
 * A product's id is ten times its store's id, so store 1 sells product 10. The tests of prices and
 * taps rely on this.
 */
const makeStore = (storeId: number, fields: Partial<CmsStoreCard> = {}): CmsStoreCard => ({
  storeId,
  storeName: `店${storeId}`,
  productList: [{ mpId: storeId * 10, mpName: `货${storeId}`, picUrl: '' }],
  ...fields,
})

// A numeric distance counts as kilometres, so 0.5 becomes 500m, while a string stays as it is. An
// age of 2.3 is rounded up to 3, but exactly 2 shows nothing. An empty `minPrice` reads as 0 and
// only a missing one as "--", whereas an empty `distributionPrice` is already "--".
test.each<[StoreFact, Partial<CmsStoreCard>, string | undefined]>([
  ['distance', { awayFrom: '350m' }, '350m'],
  ['distance', { awayFrom: '1.2km' }, '1.2km'],
  ['distance', { awayFrom: 1.2 }, '1.2km'],
  ['distance', { awayFrom: 0.5 }, '500m'],
  ['distance', { awayFrom: '约600m' }, '约600m'],
  ['distance', {}, undefined],
  ['shopAge', { seniority: 2.3 }, '3年老店'],
  ['shopAge', { seniority: 2 }, undefined],
  ['distributionPrice', { distributionPriceType: 1, distributionPrice: 5 }, '配送费 ￥5元起'],
  ['distributionPrice', { distributionPriceType: 1, distributionPrice: '' }, '配送费：--'],
  ['distributionPrice', { distributionPriceType: 2 }, '免配送费'],
  ['distributionPrice', {}, '配送费：--'],
  ['startPrice', { minPrice: '' }, '起送价￥0'],
  ['startPrice', {}, '起送价￥--'],
  ['distributionTime', {}, '--分钟'],
  ['distributionTime', { deliveryTime: 30 }, '30分钟'],
  ['follow', { favoriteNum: 12345 }, '1.23万人关注'],
])('a store’s card shows %s of %o as %s', (name, fields, text) => {
  expect(storeFactTexts(makeStore(1, fields), { [name]: true }, [name])).toEqual(text ? [text] : [])
  // Without its setting switched on, a fact stays hidden even if the store has data for it.
  expect(storeFactTexts(makeStore(1, fields), {}, [name])).toEqual([])
})

test('numbers from 10000 on are shown in units of 万', () => {
  // A missing number counts as 0. 123456 / 10000 = 12.3456, which is rounded to two decimals.
  expect([undefined, 9999, 10000, 123456].map(getNum)).toEqual([0, 9999, '1.00万', '12.35万'])
})

// Codes work as numbers and as strings, and a type that is already a label is shown unchanged.
test.each([
  [2, '直营'],
  ['1', '加盟'],
  ['自营', '自营'],
])('a store of type %o has the label %s', (storeType, text) => {
  const tile = mount(cmsStoreR1c1DeliveryItem, { props: { item: makeStore(1, { storeType }), templateVariable: {} } })
  expect(tile.text()).toContain(text)
})

test('prices and delivery terms appear on the right stores, in whatever order they load', async () => {
  let respondWithPrices!: (response: object) => void
  vi.mocked(minRequest.get).mockImplementation(async (url): Promise<any> => {
    if (url.includes('module/store')) {
      const listObj = [makeStore(1, { channelCode: '110003' }), makeStore(2)]
      return { data: { listObj, totalPage: 1 } }
    }
    // Keeps the price request open until the test calls `respondWithPrices`, so that the delivery
    // terms arrive first.
    if (url.includes('pricestock')) return new Promise((resolve) => (respondWithPrices = resolve))
    // The id is a string here but a number in the store, and the terms must still reach store 1.
    return { data: [{ id: '1', minPrice: 20, distributionPrice: 3, distributionPriceType: 1 }] }
  })
  const templateVariable = { style: 4, startPrice: true, distributionPrice: true, showPrice: true }
  const block = mount(exampleTemplateStore, { props: { templateVariable, moduleId: 7 } })
  await flushPromises()
  const [first, second] = block.findAll('.store-row')
  expect(first.text()).toContain('起送价￥20配送费 ￥3元起')
  expect(second.text()).toContain('起送价￥0配送费：--')
  // `toMatchObject` compares the length of arrays too, so this also proves that store 2, which has
  // no `channelCode`, wasn't asked about.
  expect(vi.mocked(minRequest.get).mock.calls.find(([url]) => url.includes('search/info'))?.[1]).toMatchObject({
    storeIdList: [1],
  })

  // The prices come in the opposite order of the stores, so matching them by position would swap
  // them.
  respondWithPrices({
    data: [
      { mpId: 20, salePriceWithTax: 9.9 },
      { mpId: 10, salePriceWithTax: 35 },
    ],
  })
  await flushPromises()
  expect(first.text()).toContain('货1¥35.00')
  expect(second.text()).toContain('货2¥9.90')
})

test.each<[string, Component]>([
  ['picked', exampleTemplateStore],
  ['recommended', exampleTemplateStoreRecommend],
])('%s stores keep their prices during a reload until new ones have loaded', async (_, component) => {
  // Each price request overwrites these callbacks, so after a remount they belong to the newest
  // request.
  let pendingPrices!: { resolve(response: object): void; reject(refusal: object): void }
  const respondTo = async (url: string): Promise<any> => {
    if (url.includes('pricestock')) return new Promise((resolve, reject) => (pendingPrices = { resolve, reject }))
    // Has the stores under both `listObj` and `dataList`, so that one fake serves both components.
    return {
      data: url.includes('store/list') ? { listObj: [makeStore(1)], dataList: [makeStore(1)], totalPage: 1 } : [],
    }
  }
  vi.mocked(minRequest.get).mockImplementation(respondTo)
  vi.mocked(minRequest.post).mockImplementation(respondTo)
  const props = { templateVariable: { style: 3, showPrice: true }, moduleId: 7, itemObject: { id: 7 } }
  // This map is created once and given to every mount, so what a block leaves in it outlives the
  // unmounting. A new map for each mount would start empty.
  const global = { provide: { [rowsBeforeReloadKey as symbol]: new Map() } }
  let block: VueWrapper | undefined
  async function remount() {
    block?.unmount()
    block = mount(component, { props, global })
    return shownProduct()
  }
  const shownProduct = () => flushPromises().then(() => block!.get('.store-row__product').text())
  const respondWithPrice = (salePriceWithTax: number) =>
    pendingPrices.resolve({ data: [{ mpId: 10, salePriceWithTax }] })

  expect(await remount()).toBe('货1')
  respondWithPrice(35)
  expect(await shownProduct()).toBe('货1¥35.00')

  // The new price request is still open at this point, so the 35 comes from before the reload. A
  // refusal must not remove it either.
  expect(await remount()).toBe('货1¥35.00')
  pendingPrices.reject({ code: '1' })
  expect(await shownProduct()).toBe('货1¥35.00')

  await remount()
  respondWithPrice(30)
  expect(await shownProduct()).toBe('货1¥30.00')
})

test('a tap on a store’s card opens the store or the product, but never a store in an app of a single store', async () => {
  const mountStore = () =>
    mount(cmsStoreR1c1DeliveryItem, {
      props: { item: makeStore(5), templateVariable: { enterShop: true } },
      global: { plugins: [globalStore] },
    })
  const openedTargets = () => vi.mocked(router.push).mock.calls.map(([target]) => target)

  const tile = mountStore()
  expect(tile.text()).toContain('进店')
  await tile.get('.store-row__product').trigger('click')
  expect(openedTargets()).toMatchObject([{ name: 'ProductDetail', params: { mpId: 50 } }])
  await tile.get('.store-row__head').trigger('click')
  // The empty object matches the earlier call for the product, and the list's length shows that
  // the tap on the head pushed exactly one more route.
  expect(openedTargets()).toMatchObject([{}, { name: 'Store', params: { storeId: 5 } }])

  // Set before the second card is mounted, so that the card finds it from the start.
  minCache.set('appInfo', { domainMode: 2 })
  const single = mountStore()
  expect(single.text()).not.toContain('进店')
  await single.get('.store-row__head').trigger('click')
  expect(openedTargets()).toHaveLength(2)
})

test('the sort bar shows the chosen order, and a second tap on "销量" ends the sorting by sales', async () => {
  const bar = mount(cmsStoreRecommendTabs, {
    props: { sortByList: [{ sortTypeCode: 'rate_desc', sortTypeDesc: '好评优先' }] },
    global: { stubs: { mOverlay: { template: '<div><slot /></div>' } } },
  })
  const [sortMenuButton, sales, best] = bar.findAll('button')
  await sales.trigger('click')
  await sales.trigger('click')
  await best.trigger('click')
  // The second tap on sales emits `interation` instead of repeating the sales order.
  expect(bar.emitted('click')).toEqual([['volume4sale_desc'], ['interation'], ['rate_desc']])
  expect(sortMenuButton.text()).toBe('好评')
})

test('a sort menu that is tapped too early opens once its options have loaded', async () => {
  const bar = mount(cmsStoreRecommendTabs, { attachTo: document.body, global: { stubs: { mOverlay: true } } })
  const sortMenuButton = bar.get('.store-sort__tab')
  const options = [{ sortTypeCode: 'rate_desc', sortTypeDesc: '好评优先' }]
  await sortMenuButton.trigger('click')
  expect(sortMenuButton.attributes('aria-expanded')).toBe('false')
  await bar.setProps({ sortByList: options })
  expect(sortMenuButton.attributes('aria-expanded')).toBe('true')

  // Empties the options while the menu is open. The tap elsewhere must end the wish to open it, or
  // the menu would pop up when the options return.
  await bar.setProps({ sortByList: [] })
  document.body.click() // the shopper taps somewhere else
  await bar.setProps({ sortByList: options })
  expect(sortMenuButton.attributes('aria-expanded')).toBe('false')
})

test.each([
  ['click', '.store-sort__tab:first-child'],
  ['click', '.store-sort__tab:nth-child(2)'],
  ['click', 'a'],
  ['touchmove', '.store-sort__tab'],
])('a %s on %s only closes the sort menu, and triggers nothing on the page behind it', async (type, selector) => {
  const open = vi.fn()
  // Attached to the document, because events on detached elements never reach listeners on the
  // document.
  const page = mount(
    {
      components: { SortBar: cmsStoreRecommendTabs },
      setup: () => ({ open, options: [{ sortTypeCode: 'rate_desc', sortTypeDesc: '好评优先' }] }),
      template: '<div><a @click="open" /><SortBar :sort-by-list="options" /></div>',
    },
    { attachTo: document.body, global: { stubs: { mOverlay: true } } },
  )
  const sortMenuButton = page.get('.store-sort__tab')
  await sortMenuButton.trigger('click')
  expect(sortMenuButton.attributes('aria-expanded')).toBe('true')
  await page.get(selector).trigger(type)
  expect(sortMenuButton.attributes('aria-expanded')).toBe('false')
  expect(open).not.toHaveBeenCalled()
  // With the menu closed, the same link works again. A count of exactly one shows that the earlier
  // tap wasn't delivered late.
  await page.get('a').trigger('click')
  expect(open).toHaveBeenCalledOnce()
})
