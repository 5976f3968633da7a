/*
 * Mounts the real blocks with the poorest responses they may get, to find places that rely on an
 * optional field. `respondTo` picks a response by the end of the request's path, and `settings`
 * turns on everything a block can show, so that the code for each missing field really runs. The
 * second test makes one response contain a time shortly ahead and checks that the block asks for
 * its data again when that time has passed.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { minRequest } from '@/utils/request/min-request'
import { formatTime } from '@/utils/server-time'
import { fetchBlocks } from './blocks'
import exampleCmsTemplate from './exampleCmsTemplate.vue'

vi.mock('@/kit/next-task', () => ({ nextTask: async () => {}, nextFrame: async () => {} }))
vi.mock('@/utils/request/min-request', () => ({ minRequest: { get: vi.fn(), post: vi.fn() } }))

/** Smallest possible responses, whose rows lack all optional fields. Each key is the end of a request's path. */
const responses: Record<string, unknown> = {
  'product/list': { listObj: [{ mpId: 1 }], navCategoryList: [{ categoryId: 3 }] },
  'module/store/list': { listObj: [{ storeId: 1, productList: [{ mpId: 5 }] }] },
  'frontapi/store/list': { dataList: [{ storeId: 1 }], sortByList: [{ sortTypeCode: 'new' }] },
  'coupon/list': { listObj: [{ hermesId: 1 }] },
  'live/list': { listObj: [1, 2, 3].map((status) => ({ id: status, status })) },
  'hotWord/list': { searchHotWordList: [{}] },
  'ad/search': { adInfos: [{ adMaterialList: [{ type: 1 }] }] },
}
const respondTo = async (url: string): Promise<any> => {
  // The first key that the URL ends with wins. For other paths, `data` is `undefined`.
  const path = Object.keys(responses).find((path) => url.endsWith(path))
  // Each request gets its own copy, so a block that changes its rows can't fill in fields for the
  // next one.
  return { code: '0', data: path && structuredClone(responses[path]) }
}
/**
 * Stands in for the waterfall list: it renders every row through the `item` slot, with the same
 * `item` and `index` props.
 */
const mWaterfall = {
  props: ['value'],
  template: `<div><p v-for="(item, index) in value" class="row"><slot name="item" :item="item" :index="index" /></p></div>`,
}

/**
 * Names of the settings that are set to `true` below. A part that is switched off would hide its
 * errors.
 */
const everything =
  'showName showPrice showBuyPoint showCorner showShop showHermesLabel showCateNav showGoods ' +
  'score follow monthlySales shopAge distance enterShop filterBar'
const settings = {
  ...Object.fromEntries(everything.split(' ').map((name) => [name, true])),
  lineNum: 2,
  rowCouponNum: 1,
  searchWordsType: 2,
}

test.each([
  ['goods', [1, 2, 3]],
  ['goods-sort', [1, 2, 3]],
  ['store', [1, 2, 3, 4, 5]],
  ['store-recommend', [1, 2, 3, 4, 5]],
  ['coupon', [1]],
  ['live', [1]],
  ['search', [1]],
  ['advertising-swiper', [1]],
])('the block "%s" is rendered without errors even if its rows contain only ids', async (templateCode, styles) => {
  vi.mocked(minRequest.get).mockImplementation(respondTo)
  vi.mocked(minRequest.post).mockImplementation(respondTo)
  const consoleError = vi.spyOn(console, 'error').mockImplementation(() => {})
  for (const style of styles) {
    const item = { id: 7, pageId: 1, templateCode, templateVariable: { ...settings, style } }
    // Loads the real component first, because `findBlock` returns `undefined` until then.
    await fetchBlocks([item])
    const block = mount(exampleCmsTemplate, { props: { item }, global: { stubs: { mWaterfall } } })
    await flushPromises()
    // A missing field that gets into a template's text or a calculation would typically show up as
    // one of these words.
    expect(block.text()).not.toMatch(/undefined|null|NaN/)
    // Comparing the calls instead of their number makes a failure print the messages.
    expect(consoleError.mock.calls).toEqual([])
  }
})

test.each([
  ['live', 'live/list', (expectStartTime: string) => ({ listObj: [{ id: 1, status: 1, expectStartTime }] })],
  ['goods', 'pricestock/list', (hermesEndTime: string) => [{ mpId: 1, hermesPrice: 5, hermesEndTime }]],
])(
  'the block "%s" reloads when a live or a promotion in it starts or ends',
  async (templateCode, path, responseWith) => {
    // Has to come before the time below is calculated, so that it is based on the clock that the
    // test moves.
    vi.useFakeTimers()
    const data = responseWith(formatTime(Date.now() + 5000))
    // Only the path under test gets the time. The other requests still get the smallest responses,
    // such as the product with `mpId` 1 that the price row refers to.
    vi.mocked(minRequest.get).mockImplementation(async (url) =>
      url.endsWith(path) ? { code: '0', data } : respondTo(url),
    )
    const item = { id: 8, pageId: 1, templateCode, templateVariable: { ...settings, style: 2 } }
    await fetchBlocks([item])
    const block = mount(exampleCmsTemplate, { props: { item }, global: { stubs: { mWaterfall } } })
    const requestCount = () => vi.mocked(minRequest.get).mock.calls.filter(([url]) => url.endsWith(path)).length
    await vi.advanceTimersByTimeAsync(3000)
    // Counted after 3 seconds, so that the requests of the first load don't pass for a reload.
    const before = requestCount()
    // 3000 + 2500 = 5500 ms, which is half a second after the event.
    await vi.advanceTimersByTimeAsync(2500)
    expect(requestCount()).toBeGreaterThan(before)
    block.unmount()
    vi.useRealTimers()
  },
)
