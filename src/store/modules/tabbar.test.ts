/*
 * Loads modules through `getList` with both requests mocked, then reads the state and getters that
 * result. The new Pinia before each test empties the store, whereas `beginRequest` in the store's
 * module outlives it.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { getReleasePage } from '@/api/cms'
import { hotWordList } from '@/api/search'
import { minCache } from '@/utils/min-cache'
import { useTabbarStore } from './tabbar'

vi.mock('@/api/cms', () => ({ getReleasePage: vi.fn() }))
vi.mock('@/api/search', () => ({ hotWordList: vi.fn() }))

/**
 * This answer stays for later loads until another one replaces it, so a single block can serve
 * several loads.
 */
const mockReleasedBlock = (templateCode: string, templateVariable: object) =>
  vi.mocked(getReleasePage).mockResolvedValue({
    code: '0',
    data: { moduleList: [{ id: 1, pageId: 2, templateCode, templateVariable }] },
  } as never)
const loadTabbar = async () => {
  const tabbar = useTabbarStore()
  await tabbar.getList({ type: 22 })
  return tabbar
}

beforeEach(() => setActivePinia(createPinia()))

test.each([
  [true, ['/pages/main/index', '/pages/my-sobot/index']],
  [false, ['/pages/main/index']],
])('the tabbar has a tab for the chat only if `sobotSwitch` is on: %s', async (sobotSwitch, paths) => {
  minCache.set('appInfo', { sobotSwitch })
  const colors = { bgColor: '#FFFFFF', activeColor: '', color: '#123456' }
  // Code 8 becomes "/pages/my-sobot/index", which the getter `list` drops if the switch is off.
  mockReleasedBlock('nav-bottom', { list: [{ pagePath: 1 }, { pagePath: 8 }], ...colors })
  const { list, setting } = await loadTabbar()
  expect(list.map(({ pagePath }) => pagePath)).toEqual(paths)
  // The empty `activeColor` falls back to the default, and `color` arrives as `inactiveColor`.
  expect(setting).toEqual({ bgColor: 'var(--cf)', activeColor: '#ff0000', inactiveColor: '#123456' })
})

test('the search field shows hot words or the retailer’s own words, and otherwise the usual hint', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  mockReleasedBlock('plat-index', { searchWordsType: 2 })
  vi.mocked(hotWordList).mockResolvedValueOnce({
    code: '0',
    data: { searchHotWordList: [{ keyword: '牛奶' }] },
  } as never)
  expect((await loadTabbar()).platIndexData.searchText).toEqual(['牛奶'])

  // The store still holds "牛奶" from the load before, so this also shows that old words don't
  // outlast an empty answer.
  vi.mocked(hotWordList).mockResolvedValueOnce({ code: '0', data: {} } as never)
  expect((await loadTabbar()).platIndexData.searchText).toEqual(['请输入商品名称'])

  // `emitPlatIndexShow` catches and logs this failure, so the load still resolves.
  vi.mocked(hotWordList).mockRejectedValueOnce({ errMsg: 'request:fail' })
  expect((await loadTabbar()).platIndexData.searchText).toEqual(['请输入商品名称'])

  mockReleasedBlock('plat-index', { searchWordsType: 1, searchWords: [{ label: '奶粉' }] })
  expect((await loadTabbar()).platIndexData.searchText).toEqual(['奶粉'])
})

test.each([
  [[], ['请输入商品名称']],
  [['牛奶'], ['牛奶']],
])('while the hot words load, a search field with the words %j shows %j', async (before, searchText) => {
  const tabbar = useTabbarStore()
  tabbar.changePlatIndexData({ templateVariable: {}, searchText: before })
  const templateVariable = { style: 1, searchWordsType: 2 }
  mockReleasedBlock('plat-index', templateVariable)
  // This request never settles, so the load can't be awaited. The test polls for the state that is
  // set before the request.
  vi.mocked(hotWordList).mockReturnValueOnce(new Promise(() => {}))
  void loadTabbar()
  await expect.poll(() => tabbar.platIndexData).toEqual({ templateVariable, searchText })
})

test.each([
  ['counts', 'the same store', 1, '首页'],
  ['is ignored', 'another store', 2, undefined],
])('a response %s if the tab bar was requested again for %s', async (_, __, storeId, text) => {
  minCache.set('store', { storeId: 1 })
  mockReleasedBlock('nav-bottom', { list: [{ pagePath: 1, text: '首页' }] })
  // `getList` runs up to its first request at once, so this load is registered for store 1 before
  // the cache changes.
  const loaded = loadTabbar()
  minCache.set('store', { storeId })
  // Only the second load gets this endless answer, so any item in the list comes from the first.
  vi.mocked(getReleasePage).mockReturnValueOnce(new Promise(() => {}))
  void loadTabbar()
  expect((await loaded).list[0]?.text).toBe(text)
})
