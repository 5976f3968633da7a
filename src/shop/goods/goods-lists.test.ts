/*
 * Mounts whole blocks of goods against a request function that answers only when a test says so,
 * and reads the outcome from the text of the rows and from the queries sent. Mounting a block
 * sends a request, which lands in the shared `requests`. A test then answers or fails it, often
 * out of order, and flushes promises so that rendering and follow-up requests can happen before it
 * checks anything. Tests about retries swap in fake timers before mounting, so that they control
 * the pauses.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { rowsBeforeReloadKey } from '@/shop/block/page-data'
import { setMapInfo } from '@/store/shop'
import { events } from '@/utils/events'
import { minCache } from '@/utils/min-cache'
import { minRequest } from '@/utils/request/min-request'
import cmsGoodsMain from './cmsGoodsMain.vue'
import cmsRecommendMain from './cmsRecommendMain.vue'
import cmsRecommendScroll from './cmsRecommendScroll.vue'

// Both helpers resolve at once here, so that flushing promises is enough to get past them.
vi.mock('@/kit/next-task', () => ({ nextTask: async () => {}, nextFrame: async () => {} }))
vi.mock('@/utils/request/min-request', () => ({ minRequest: { get: vi.fn() } }))
// Without this mock, prices that are requested with a delay would be requested during the next test.
vi.mock('@/utils/batch-requests', () => ({ batchRequests: (send: (rows: unknown[]) => unknown) => send }))

/** All requests of the current test. Each one waits until the test calls its `respond` or `fail`. */
let requests: { path: string; query: any; respond: (data: unknown) => void; fail: () => void }[] = []
/**
 * The requests keep the order in which they were sent, so index 1 is the second request to that
 * path, whether or not the first was answered.
 */
const requestsTo = (path: string) => requests.filter((request) => request.path.includes(path))

beforeEach(() => {
  requests = []
  // Places the end of every list near the bottom of the screen, so that the list loads more.
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 390, 800))
  // This region has to come back as `areaCode` in the price requests. Two tests below change it
  // with `setMapInfo`.
  minCache.set('location', { regionCode: 310115, longitude: 121, latitude: 31 })
  vi.mocked(minRequest.get).mockImplementation(
    (path: string, query: any) =>
      new Promise((resolve, reject) =>
        requests.push({
          path,
          query,
          // `data` is wrapped in a response with code "0", so tests pass only the payload. A
          // payload of null is therefore still a successful response, unlike `fail`, which
          // rejects.
          respond: (data) => resolve({ code: '0', data }),
          fail: () => reject({ code: '1' }),
        }),
      ) as never,
  )
})

/**
 * Ids count up from `from`, so `goodsPageData(2, 2, 2)` holds products 2 and 3. Names contain the
 * id, which lets a row's text tell which product it shows. Prices are left out, because they come
 * from a request of their own.
 */
const goodsPageData = (from: number, totalPage = 1, count = 12) => ({
  listObj: Array.from({ length: count }, (_, index) => ({
    mpId: from + index,
    mpName: `商品${from + index}`,
    stockNum: 9,
  })),
  totalPage,
  navCategoryList: [{ categoryId: 31, categoryName: '茶' }],
})

/**
 * Renders the items as plain paragraphs in the order of `value`, so that `rowTexts` can compare
 * whole lists by position.
 */
const stubs = {
  mWaterfall: {
    props: ['value'],
    template: `<div><p v-for="(item, index) in value" class="row"><slot name="item" :item="item" :index /></p></div>`,
  },
}
const templateVariable = { style: 2, showName: true, showPrice: true, showCateNav: true }
/**
 * `props` comes last and replaces whole props. A test that changes one setting must therefore
 * spread `templateVariable` itself.
 */
const mountGoodsBlock = (props = {}) =>
  mount(cmsGoodsMain, { props: { templateVariable, moduleId: 4, pageType: 1, ...props }, global: { stubs } })
const rowTexts = (list: ReturnType<typeof mount>) => list.findAll('.row').map((row) => row.text())

/** Responds to the newest request whose path contains `path`. */
async function respondTo(path: string, data: unknown) {
  // The request may still be waiting behind a promise after a mount or an earlier response.
  // Without this flush, `at(-1)` could find nothing, or pick an older request that is already
  // answered.
  await flushPromises()
  requestsTo(path).at(-1)!.respond(data)
  await flushPromises()
}

test('goods show before their prices, which appear on the right rows in whatever order they load', async () => {
  const list = mountGoodsBlock({ isLast: true })
  await respondTo('product/list', goodsPageData(1, 2, 2))
  expect(rowTexts(list)).toEqual(['商品1', '商品2'])
  // Product 2 is on both pages, so the list has two rows with the same id.
  await respondTo('product/list', goodsPageData(2, 2, 2))

  const [first, second] = requestsTo('pricestock')
  expect(first.query).toMatchObject({ areaCode: 310115, ids: [1, 2], priceType: 7, pricingMethod: 1 })
  // The later request is answered first, with ids as strings and in reverse order. Prices must
  // therefore be matched by id, not by position or type. The price of product 2 arrives only here,
  // yet has to reach its row on the first page too.
  second.respond([
    { mpId: '3', salePriceWithTax: 30 },
    { mpId: '2', salePriceWithTax: 20 },
  ])
  await flushPromises()
  first.respond([{ mpId: 1, salePriceWithTax: 10 }])
  await flushPromises()
  expect(rowTexts(list)).toEqual(['商品1¥10.00', '商品2¥20.00', '商品2¥20.00', '商品3¥30.00'])
})

test('prices that fail to load are requested again, and no goods are marked as sold out meanwhile', async () => {
  // The timers must be fake before the block mounts, so that the pause before the repeated request
  // can be skipped.
  vi.useFakeTimers()
  const list = mountGoodsBlock({ templateVariable: { ...templateVariable, style: 1, lineNum: 3, showSellOut: true } })
  await respondTo('product/list', goodsPageData(1, 1, 2))
  requestsTo('pricestock')[0].fail()
  await vi.advanceTimersByTimeAsync(2000)
  // Neither price request has succeeded yet, so nothing may be stamped as sold out, although
  // `showSellOut` is on.
  expect(list.find('[aria-label=已售罄]').exists()).toBe(false)
  const [, repeatedRequest] = requestsTo('pricestock')
  repeatedRequest.respond([
    { mpId: 1, salePriceWithTax: 10, stockNum: 0 },
    { mpId: 2, salePriceWithTax: 20, stockNum: 5 },
  ])
  // Ten minutes pass to show that a successful response ends the repetition: the count below stays
  // at two, the failed request and its repeat.
  await vi.advanceTimersByTimeAsync(600_000)
  expect(list.findAll('[aria-label=已售罄]')).toHaveLength(1)
  expect(list.text()).toContain('¥20.00')
  expect(requestsTo('pricestock')).toHaveLength(2)
  vi.useRealTimers()
})

// After the name, each case gives the props, the overrides for the first response, the number of
// list requests and whether the link to all goods shows. The first page has 12 goods, so a total
// of 13 calls for a second request and a total of 12 doesn't.
test.each([
  ['at the end of a page loads more of them', { isLast: true }, {}, 2, false],
  [
    'at the end of a page loads more of them, even if the service counts goods instead of pages',
    { isLast: true },
    { totalPage: undefined, total: 13 },
    2,
    false,
  ],
  [
    'at the end of a page loads nothing more once all goods are there',
    { isLast: true },
    { totalPage: undefined, total: 12 },
    1,
    false,
  ],
  ['elsewhere on a page links to all goods', {}, {}, 1, true],
  ['in a stack of tabs links to all goods', { isLast: true, loadMoreFlag: false }, {}, 1, true],
])('a block of goods %s', async (_, props, count, pages, hasMore) => {
  const list = mountGoodsBlock(props)
  // `count` is spread last, so its undefined `totalPage` replaces the 9 and leaves only `total` to
  // go by.
  await respondTo('product/list', { ...goodsPageData(1, 9), ...count })
  expect(requestsTo('product/list')).toHaveLength(pages)
  expect(list.text().includes('查看更多')).toBe(hasMore)
})

test('a page of goods that failed to load is loaded again by a tap', async () => {
  const list = mountGoodsBlock({ isLast: true })
  await respondTo('product/list', goodsPageData(1, 3))
  // The first response has already triggered the request for page 2, because the end of the list
  // counts as visible.
  requestsTo('product/list')[1].fail()
  await flushPromises()
  expect(rowTexts(list)).toHaveLength(12)
  await list.get('.list-end').trigger('click')
  // The tap asks for page 2 again. A failure must not advance the page number, or 12 goods would
  // be skipped.
  expect(requestsTo('product/list').map(({ query }) => query.currentPage)).toEqual([1, 2, 2])
})

test('goods that fail to load are requested again after longer and longer pauses, but not after an empty response', async () => {
  vi.useFakeTimers()
  const list = mountGoodsBlock()
  const requestCountAfter = async (seconds: number) => {
    await vi.advanceTimersByTimeAsync(seconds * 1000)
    return requestsTo('product/list').length
  }
  expect(await requestCountAfter(0)).toBe(1)
  requestsTo('product/list')[0].fail()
  // The first pause is longer than one second and at most two. The next one is longer than three
  // seconds and at most four.
  expect([await requestCountAfter(1), await requestCountAfter(1)]).toEqual([1, 2])
  requestsTo('product/list')[1].fail()
  expect([await requestCountAfter(3), await requestCountAfter(1)]).toEqual([2, 3])
  // An empty response is still an answer, so a minute later there is no fourth request.
  requestsTo('product/list')[2].respond(null)
  expect(await requestCountAfter(60)).toBe(3)
  expect(rowTexts(list)).toEqual([])
  vi.useRealTimers()
})

test('a chosen category shows its own goods, even if an older response arrives later', async () => {
  const list = mountGoodsBlock({ isLast: true, pageType: 3 })
  await respondTo('product/list', goodsPageData(1, 3, 1))
  await list.get('[role=tab]').trigger('click')
  await flushPromises()
  // The skipped request is page 1. The second asks for page 2 of all goods and is still open when
  // the tap on the category sends the third.
  const [, earlierRequest, categoryRequest] = requestsTo('product/list')
  expect(categoryRequest.query).toMatchObject({ categoryId: 31, currentPage: 1 })
  categoryRequest.respond(goodsPageData(7, 1, 1))
  await flushPromises()
  // This page belongs to the list before the tap. If it were accepted, product 2 would appear
  // among the goods of the category.
  earlierRequest.respond(goodsPageData(2, 3, 1))
  await flushPromises()
  expect(rowTexts(list)).toEqual(['商品7'])
  expect(requestsTo('pricestock')[0].query).toMatchObject({ priceType: 1, pricingMethod: 2 })
})

// The third page starts at product 25 but is empty, or repeats products 13 to 24. Either way the
// list must stop at 24 rows, although `totalCount` claims 90.
test.each([
  ['an empty page', 25, 0],
  ['the last page again', 13, 12],
])(
  'more recommended goods load only after their page has reported its scrolling, and end with %s',
  async (_, from, count) => {
    const list = mount(cmsRecommendMain, {
      props: { templateVariable, sceneNo: 2, mpIds: '7,8', loadMoreFlag: true },
      global: { stubs },
    })
    await flushPromises()
    const recommendedPageData = (from: number, count = 12) => ({
      dataList: goodsPageData(from, 1, count).listObj,
      totalCount: 90,
    })
    await respondTo('recommend', recommendedPageData(1))
    // The end of the list is in view and more goods exist, yet there is only one request until the
    // page reports its scrolling. The ids are passed on as a single string inside an array, not
    // split.
    expect(requestsTo('recommend').map(({ query }) => query)).toMatchObject([{ pageNo: 1, sceneNo: 2, mpIds: ['7,8'] }])

    events.emit('onRecommendPageScroll', { scrollTop: 9 })
    await flushPromises()
    document.dispatchEvent(new Event('scroll'))
    await respondTo('recommend', recommendedPageData(13))
    await respondTo('recommend', recommendedPageData(from, count))
    document.dispatchEvent(new Event('scroll'))
    expect(requestsTo('recommend')).toHaveLength(3)
    expect(rowTexts(list)).toHaveLength(24)
  },
)

test('in another region, goods keep their old prices until the new ones load, and late old prices are ignored', async () => {
  const list = mount(cmsRecommendMain, {
    props: { templateVariable, sceneNo: 2, loadMoreFlag: true },
    global: { stubs },
  })
  // One product per page and a total of two make the list load exactly two pages.
  const recommendedPageData = (mpId: number) => ({ dataList: [{ mpId, mpName: `商品${mpId}` }], totalCount: 2 })
  const respondWithPrice = async (
    { query, respond }: (typeof requests)[number],
    salePriceWithTax: number,
    ids = query.ids,
  ) => {
    respond(ids.map((mpId: number) => ({ mpId, salePriceWithTax })))
    await flushPromises()
  }
  await respondTo('recommend', recommendedPageData(1))
  events.emit('onRecommendPageScroll', { scrollTop: 9 })
  document.dispatchEvent(new Event('scroll'))
  await respondTo('recommend', recommendedPageData(2))
  const [earlierRequest, latestRequest] = requestsTo('pricestock')
  // This response prices both products, so both rows have a price while `earlierRequest` stays
  // open for the end of the test.
  await respondWithPrice(latestRequest, 10, [1, 2])

  setMapInfo({ regionCode: 330106 })
  await flushPromises()
  // The first two requests belong to the old region. Those sent since the change are answered in
  // order, the first with product 1 and the second with product 2.
  for (const [index, request] of requestsTo('recommend').slice(2).entries())
    request.respond(recommendedPageData(index + 1))
  await flushPromises()
  // Before each new price arrives, both rows must still show some price, so neither may be blanked
  // while it waits.
  for (const id of [1, 2]) {
    expect(rowTexts(list)).toEqual([expect.stringContaining('¥'), expect.stringContaining('¥')])
    await respondWithPrice(
      requestsTo('pricestock').findLast(({ query }) => query.ids[0] === id)!,
      20,
    )
  }
  // The oldest price request is answered last, with the old region's 10. Both rows must stay at
  // 20.
  await respondWithPrice(earlierRequest, 10)
  expect(rowTexts(list)).toEqual(['商品1¥20.00', '商品2¥20.00'])
})

test('goods lose their old price if the price for a new region fails to load', async () => {
  const list = mount(cmsRecommendMain, {
    props: { templateVariable, sceneNo: 2, loadMoreFlag: false },
    global: { stubs },
  })
  const recommendedPageData = { dataList: goodsPageData(1, 1, 1).listObj, totalCount: 1 }
  await respondTo('recommend', recommendedPageData)
  await respondTo('pricestock', [{ mpId: 1, salePriceWithTax: 10 }])
  setMapInfo({ regionCode: 330106 })
  await respondTo('recommend', recommendedPageData)
  // The reloaded goods carry no price, so the old one has to be kept until its replacement
  // succeeds or fails.
  expect(rowTexts(list)).toEqual(['商品1¥10.00'])
  requestsTo('pricestock').at(-1)!.fail()
  await flushPromises()
  expect(rowTexts(list)).toEqual(['商品1¥--'])
})

test.each([
  ['list', cmsRecommendMain, 1],
  ['strip', cmsRecommendScroll, undefined],
])('recommended goods request promotion tags in a list, but not in a strip: %s', async (_, block, tagQuery) => {
  const props = { templateVariable, sceneNo: 1, isPointMp: 1, loadMoreFlag: true }
  // The cast only satisfies the type checker, as the two components have different types. The
  // component that mounts is still `block`.
  mount(block as typeof cmsRecommendMain, { props, global: { stubs } })
  await respondTo('recommend', { dataList: goodsPageData(1, 1, 2).listObj, totalCount: 1 })
  const [{ query }] = requestsTo('pricestock')
  expect([query.priceType, query.queryHermesTag]).toEqual([1, tagQuery])
})

test('reloading a page updates the categories of its goods', async () => {
  // Both mounts share this map and the same `moduleId`, so the second one receives whatever the
  // first has stored there.
  const provide = { [rowsBeforeReloadKey as symbol]: new Map() }
  const textAfterReload = async (categoryName: string) => {
    const list = mount(cmsGoodsMain, {
      props: { templateVariable, moduleId: 4, pageType: 1 },
      global: { stubs: { ...stubs, mTabpane: { props: ['title'], template: '<b>{{ title }}</b>' } }, provide },
    })
    await respondTo('product/list', { ...goodsPageData(1), navCategoryList: [{ categoryId: 31, categoryName }] })
    return list.text()
  }
  expect(await textAfterReload('茶')).toContain('茶')
  // The category keeps its id 31 and only its name changes, so a block that reused the earlier
  // categories would still show the old name.
  expect(await textAfterReload('点心')).toContain('点心')
})
