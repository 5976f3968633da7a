/*
 * Checks how a value travels between pages by `usePageResult` and `useReturnResult`, on the router
 * of `@/kit/pages` itself. The router is started once with empty pages, and its stack lasts from
 * test to test, so each test begins with the tab `Index`. Hooks run in small components that get
 * whichever page is on top at that moment, so a test must open a page before it sets up that
 * page's hooks.
 */
import { mount } from '@vue/test-utils'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { router, startRouter, type PageName } from '@/kit/pages'
import { pageKey } from '@/kit/pages/hooks'
import { useReturnResult, usePageResult } from './use-page-result'

const names = ['Index', 'OrderConfirm', 'MyAddress', 'Position', 'PositionLocation', 'MyAccountSet'] as const
beforeAll(() => {
  const records = names.map((name) => {
    const isTab = name === 'Index'
    return { name, path: name, aliasPath: `/${name}`, title: '', isTab, load: async () => ({ default: {} }) }
  })
  return startRouter({
    records,
    moreRecords: async () => [],
    home: 'Index',
    cleanParams: (params) => params,
    guard: () => {},
    mayReturnTo: () => true,
    afterNavigation: () => {},
  })
})
beforeEach(() => router.pushTab('Index'))

/** Runs `setup` in a component of the top page, and returns its result. */
function setUpInTopPage<Result>(setup: () => Result): Result {
  let result!: Result
  const component = { setup: () => void (result = setup()), render: () => null }
  // The component is never unmounted, so the scope of its hooks lives on, and a request keeps
  // waiting while further pages open.
  mount(component, { global: { provide: { [pageKey as symbol]: router.pages.at(-1) } } })
  return result
}
const openPageNames = () => router.pages.map(({ record }) => record.name)

test('a result from two pages above reaches only the page that waits for it, and closes the pages between', async () => {
  const [receiveBelow, receive] = [vi.fn(), vi.fn()]
  await router.push('OrderConfirm')
  await setUpInTopPage(() => usePageResult('selfLifting', receiveBelow))({ name: 'OrderConfirm' })
  await setUpInTopPage(() => usePageResult('selfLifting', receive))({ name: 'MyAddress' })
  await router.push('Position')
  // Both OrderConfirm pages wait for this name. In the stack of five pages, the nearer one has
  // index 2, so 5 - 1 - 2 = 2 pages are closed.
  setUpInTopPage(() => useReturnResult('selfLifting'))({ id: 7 })
  expect(receive).toHaveBeenCalledExactlyOnceWith({ id: 7 })
  expect(receiveBelow).not.toHaveBeenCalled()
  expect(openPageNames()).toEqual(['Index', 'OrderConfirm', 'OrderConfirm'])
})

test('a page can pass on the result that it receives, and closes together with the page above it', async () => {
  const receive = vi.fn()
  const place = { address: '张江路1号' }
  await router.push('OrderConfirm')
  await setUpInTopPage(() => usePageResult('selectAddress', receive))({ name: 'Position' })
  // `passOn` runs while PositionLocation is still on top. It may answer only because the `receive`
  // of its own page is being called.
  const passOn = setUpInTopPage(() => useReturnResult('selectAddress'))
  await setUpInTopPage(() => usePageResult('selectMapAddress', passOn))({ name: 'PositionLocation' })
  setUpInTopPage(() => useReturnResult('selectMapAddress'))(place)
  expect(receive).toHaveBeenCalledExactlyOnceWith(place)
  expect(openPageNames()).toEqual(['Index', 'OrderConfirm'])
})

test('after a reload, the waiting page receives its result once, and a later result is ignored', async () => {
  await router.push('MyAddress')
  const returnNickname = setUpInTopPage(() => useReturnResult('updateNickname', 'MyAccountSet' satisfies PageName))
  returnNickname('小鹿')
  const receive = vi.fn()
  setUpInTopPage(() => usePageResult('updateNickname', receive))
  // The first call has deleted the value from `given`, so this one finds nothing.
  setUpInTopPage(() => usePageResult('updateNickname', receive))
  expect(receive).toHaveBeenCalledExactlyOnceWith('小鹿')
  // MyAccountSet has replaced this page, which is neither on top nor receiving any more.
  returnNickname('小马')
  expect(openPageNames()).toEqual(['Index', 'MyAccountSet'])
})

test('a place that is chosen on the map reaches the waiting page even if the app has restarted meanwhile', async () => {
  router.resetTabs()
  await router.replaceAll('PositionLocation') // the page beneath isn't built, as after a restart of the app
  const place = { address: '张江路1号' }
  // Nobody waits and there is no fallback, so the value goes into `given` of Index, which is on
  // top once this page has closed.
  setUpInTopPage(() => useReturnResult('selectMapAddress'))(place)
  const receive = vi.fn()
  setUpInTopPage(() => usePageResult('selectMapAddress', receive))
  expect(receive).toHaveBeenCalledExactlyOnceWith(place)
  expect(openPageNames()).toEqual(['Index'])
})
