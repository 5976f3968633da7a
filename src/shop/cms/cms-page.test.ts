/*
 * Mounts the page component and its module template with stub blocks and a mocked request, and
 * checks what a page asks for, shows and keeps. Each stub block records itself in `createdBlocks`,
 * so a test can tell which blocks were created, which props they got and which were removed. A
 * test first sets the response with `respondWith`, then mounts, and then flushes promises before
 * it looks at the result. `beforeEach` empties the records and resets the request mock, so the
 * order of the tests doesn't matter for them.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { inject, onScopeDispose, type Component } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import type { CmsModule } from '@/api/cms'
import { PhoneError } from '@/kit/failure'
import { createPage, type PageRecord, type Route } from '@/kit/pages/page'
import { pageKey } from '@/kit/pages/hooks'
import { useCmsData } from '@/shop/block/use-cms-data'
import { setMapInfo } from '@/store/shop'
import { events } from '@/utils/events'
import { minCache } from '@/utils/min-cache'
import { minRequest } from '@/utils/request/min-request'
import exampleCmsModules from './exampleCmsModules.vue'
import exampleCmsTemplate from './exampleCmsTemplate.vue'

// Both helpers resolve at once here, so `flushPromises` is enough to get through code that awaits
// them.
vi.mock('@/kit/next-task', () => ({ nextTask: async () => {}, nextFrame: async () => {} }))
vi.mock('@/utils/request/min-request', () => ({ minRequest: { get: vi.fn() } }))

/**
 * In order of creation. Removed blocks stay in the list with `isRemoved` set, so an index keeps
 * pointing to the same block.
 */
let createdBlocks: { name: string; given: any; storeId: unknown; isRemoved: boolean }[] = []
/**
 * Each prop is declared with `null`, which lets Vue accept a value of any type without a warning.
 */
const makeBlock = (name: string, ...props: string[]): Component => ({
  props: Object.fromEntries(['templateVariable', ...props].map((prop) => [prop, null])),
  setup(given) {
    // `given` is the reactive props object, not a copy, so a test reads the props as they are at
    // that moment.
    const block = { name, given, storeId: inject('getParamsStoreId', ''), isRemoved: false }
    createdBlocks.push(block)
    // The scope of a component is disposed when it is unmounted, which makes this a record of
    // removal.
    onScopeDispose(() => (block.isRemoved = true))
    return () => `[${name} ${(given as any).templateVariable.text ?? ''}]`
  },
})
const blocks: Record<string, Component> = {
  title: makeBlock('title', 'itemObject'),
  goods: makeBlock('goods', 'moduleId', 'pageType', 'isLast'),
  suspension: makeBlock('suspension'),
  tabs: makeBlock('tabs', 'headTop', 'isLast', 'refresh', 'pageType'),
  text: {
    props: { templateVariable: null },
    setup(given: any) {
      // Throws for modules from `makeModule`, as their settings have no `list`. That is how the
      // tests get a block that breaks in its setup.
      const count = given.templateVariable.list.length
      return () => count
    },
    render: () => null,
  },
}
// Vitest moves this call above the declaration of `blocks`. The factory may therefore read
// `blocks` only inside functions that run later.
vi.mock('./blocks', () => ({
  findBlock: (code: string) => blocks[code],
  isDrawable: ({ templateCode }: CmsModule) => templateCode in blocks,
  fetchBlock: async () => {},
  fetchBlocks: async () => {},
}))

const makeModule = (id: number, templateCode: string, text = ''): CmsModule => ({
  id,
  pageId: 1,
  templateCode,
  templateVariable: { text },
})
const get = vi.mocked(minRequest.get)
/**
 * Answers all further requests with this data until a test sets another response.
 */
const respondWith = (data: unknown) => get.mockResolvedValue({ code: '0', data })
const shownBlockNames = () => createdBlocks.filter(({ isRemoved }) => !isRemoved).map(({ name }) => name)

beforeEach(() => {
  createdBlocks = []
  // Also drops responses set by the test before, which `mockClear` would keep.
  get.mockReset()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  minCache.set('location', { cityCode: 310100 })
})

test('a retailer-made page is requested by its type and city, and the parameters of the surrounding page win', async () => {
  respondWith({ moduleList: [makeModule(1, 'title', '上新')], bgColor: '#ffe0d0' })
  const page = mount(exampleCmsModules, { props: { type: 11, pageId: 9, params: { storeId: 5, cityCode: '' } } })
  await flushPromises()
  // The empty `cityCode` from `params` replaces 310100 from the cache, and `pageId` is sent as
  // `id`.
  expect(get.mock.lastCall?.[1]).toEqual({ type: 11, terminal: 2, cityCode: '', storeId: 5, id: 9, preview: 1 })
  expect(page.text()).toBe('[title 上新]')
  expect(page.emitted('loaded')).toEqual([[expect.objectContaining({ bgColor: '#ffe0d0' })]])
  expect(createdBlocks[0].storeId).toBe(5)
})

test('reloading a page replaces only its blocks with data, and a failed reload replaces none', async () => {
  respondWith({ moduleList: [makeModule(1, 'title'), makeModule(2, 'goods'), makeModule(3, 'goods')] })
  const page = mount(exampleCmsModules)
  await flushPromises()
  events.emit('reloadData')
  await flushPromises()
  // Three blocks come from the first load and two from the second. The title is kept, while both
  // blocks of goods are created anew.
  expect(createdBlocks.map(({ name, isRemoved }) => name + (isRemoved ? ' gone' : ''))).toEqual([
    'title',
    'goods gone',
    'goods gone',
    'goods',
    'goods',
  ])
  expect(createdBlocks.slice(3).map(({ given }) => given.isLast)).toEqual([false, true])

  const before = [...createdBlocks]
  get.mockRejectedValue({ code: '999' })
  events.emit('reloadData')
  await flushPromises()
  // `before` holds the same objects as `createdBlocks`, so this only proves that no block was
  // added. The next check covers removal.
  expect(createdBlocks).toEqual(before)
  expect(shownBlockNames()).toEqual(['title', 'goods', 'goods'])
  expect(page.vm.state).toBe('ready') // the old blocks are still shown
})

test('closing a long page while it reloads causes no error', async () => {
  const hostPage = createPage({ name: 'Hermes' } as PageRecord, {} as Route)
  respondWith({ moduleList: [makeModule(1, 'title')] })
  const page = mount(exampleCmsModules, { global: { provide: { [pageKey as symbol]: hostPage } } })
  await flushPromises()
  hostPage.emit('scroll', { scrollTop: 5000 })
  // The order matters: the reload has to be under way when the page is unmounted, so that its
  // response arrives for a closed page.
  events.emit('reloadData')
  page.unmount()
  await flushPromises()
  expect(console.error).not.toHaveBeenCalled()
})

test('a floating button at the end of a long page is rendered at once', async () => {
  const titles = Array.from({ length: 9 }, (_, index) => makeModule(index + 1, 'title'))
  respondWith({ moduleList: [...titles, makeModule(10, 'suspension')] })
  mount(exampleCmsModules)
  await flushPromises()
  expect(shownBlockNames()).toContain('suspension')
  // Fewer than ten blocks exist at this point, so the button didn't just appear because the whole
  // page was rendered.
  expect(shownBlockNames().length).toBeLessThan(10)
})

test('if a page is loaded twice at once, only the newest response is shown', async () => {
  const respond: ((response: unknown) => void)[] = []
  // Keeps the resolvers in the order of the requests: index 0 belongs to the mount, index 1 to the
  // call of `init`.
  get.mockImplementation(() => new Promise((resolve) => respond.push(resolve as never)))
  const page = mount(exampleCmsModules)
  const again = page.vm.init()
  await flushPromises()
  respond[1]({ data: { moduleList: [makeModule(1, 'title', '新')] } })
  await again
  // The older request is answered last. Its title must not replace the newer one.
  respond[0]({ data: { moduleList: [makeModule(1, 'title', '旧')] } })
  await flushPromises()
  expect(page.text()).toBe('[title 新]')
})

test('a page reloads when the shopper’s city changes, or as soon as the phone is online again', async () => {
  const hostPage = createPage({ name: 'Index' } as PageRecord, {} as Route)
  hostPage.stage.value = 'top'
  respondWith({ moduleList: [makeModule(1, 'title', '上海')] })
  const page = mount(exampleCmsModules, { global: { provide: { [pageKey as symbol]: hostPage } } })
  await flushPromises()
  // Only the request after the change of city fails. The page keeps its old content and has to try
  // again by itself once `online` is emitted.
  get.mockRejectedValueOnce(new PhoneError('request:fail'))
  setMapInfo({ cityCode: 330100 })
  await flushPromises()
  expect(page.text()).toBe('[title 上海]')
  respondWith({ moduleList: [makeModule(1, 'title', '杭州')] })
  hostPage.emit('online')
  await flushPromises()
  expect(page.text()).toBe('[title 杭州]')
  expect(get.mock.lastCall?.[1]).toMatchObject({ cityCode: 330100 })
})

test.each([
  ['fails', () => get.mockRejectedValueOnce({ code: '999' })],
  ["isn't released", () => get.mockResolvedValueOnce({ code: '0', data: null })],
  [
    'holds nothing that can be rendered',
    () => get.mockResolvedValueOnce({ code: '0', data: { moduleList: [makeModule(1, 'unknown')] } }),
  ],
])('a page that %s at first can be loaded again', async (_, mockBadResponse) => {
  // Has to come before mounting, which sends the first request. It affects that request only, so
  // the retry gets the good response below.
  mockBadResponse()
  const page = mount(exampleCmsModules, {
    global: { stubs: { mEmpty: { template: '<button @click="$emit(`click`)">again</button>' } } },
  })
  await flushPromises()
  respondWith({ moduleList: [makeModule(1, 'title', '上新')] })
  await page.get('button').trigger('click')
  await flushPromises()
  expect(page.text()).toBe('[title 上新]')
})

test('blocks of goods always show promotion and member prices, without changing the page’s own settings', async () => {
  const item = makeModule(4, 'goods')
  mount(exampleCmsTemplate, { props: { item, type: 3 } })
  expect(createdBlocks[0].given).toMatchObject({
    templateVariable: { hermesPrice: true, hermesTag: true },
    moduleId: 4,
    pageType: 3,
  })
  // The block was given `hermesPrice` and `hermesTag`, but the module's own settings must still be
  // as `makeModule` created them.
  expect(item.templateVariable).toEqual({ text: '' })
})

test.each([
  ['a kind that no block renders', makeModule(1, 'share-income')],
  ['tabs, which the page renders itself', makeModule(1, 'tabs')],
  ['a block that breaks over its settings', makeModule(1, 'text')],
  ['a block without settings that breaks', { ...makeModule(1, 'text'), templateVariable: null as never }],
])('a page renders nothing for %s', async (_, item) => {
  const template = mount(exampleCmsTemplate, { props: { item } })
  expect(template.text()).toBe('')
  // Says nothing about the `text` block, which never records itself. For that one, the empty text
  // is the real check.
  expect(createdBlocks).toEqual([])
})

test.each([
  { codes: ['wallet', 'my-order', 'title', 'my-order'], place: 1 },
  { codes: ['wallet', 'title'], place: 2 },
])('the app adds its own blocks to the Mine page at index $place among $codes', async ({ codes, place }) => {
  respondWith({ moduleList: codes.map((code, index) => makeModule(index + 1, code)), bgColor: '#fff' })
  const { list, detail } = await useCmsData({ type: 26 })
  // With `my-order` in the list, the two blocks go before its first occurrence (index 1). Without
  // it, they go to the end (index 2). `toSpliced` leaves `codes` unchanged.
  expect(list.map(({ templateCode }) => templateCode)).toEqual(
    codes.toSpliced(place, 0, 'share-income', 'maker-center'),
  )
  // The added blocks need ids that differ from each other and from those of the retailer's
  // modules.
  expect(new Set(list.map(({ id }) => id)).size).toBe(list.length)
  expect(detail).toEqual({ bgColor: '#fff' })
})
