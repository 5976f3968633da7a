/*
 * Checks which page a share code opens, and when it opens none. `shareParam` supplies the server's
 * reply, and the router is a mock whose `push` and `replace` add an entry to `pages`, as
 * `shareJump` compares the top entry before and after. The module under test keeps the last opened
 * link between tests. `openSharedLink` therefore puts a new page on top first, so that the same
 * link counts as new again.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { shareParam } from '@/api/common'
import { PhoneError } from '@/kit/failure'
import { router } from '@/kit/pages'
import { useAppStore } from '@/store/modules/app'
import { minCache } from '@/utils/min-cache'
import { getShareData, shareJump } from './share-codes'

vi.mock('@/api/common', () => ({ shareParam: vi.fn() }))
/**
 * Hoisted because the mock factory below runs during the imports, before an ordinary constant
 * would have its value.
 */
const pages = vi.hoisted(() => [] as { hasUnsavedInput: { value: boolean } }[])
vi.mock('@/kit/pages', () => ({
  router: { push: vi.fn(openPage), replace: vi.fn(openPage), pushTab: vi.fn(), currentRoute: { name: 'Cart' }, pages },
}))
/**
 * A function declaration, so that the mock factory above can already use it.
 */
async function openPage() {
  pages.push({ hasUnsavedInput: { value: false } })
}

/**
 * Strings are stored as they are, other values as JSON. The reply's own code "own" differs from
 * the link's "abc", which shows which of the two a page receives: kind 15 passes on "own", kind 54
 * "abc".
 */
const mockShareCode = (bizType: number, value: unknown = '') => {
  const bizValue = typeof value === 'string' ? value : JSON.stringify(value)
  vi.mocked(shareParam).mockResolvedValue({ code: '0', data: { bizType, bizValue, shareCode: 'own' } })
}
const launch = { shareCode: 'abc', shareName: 'Ann', shareAgentUserId: '9' }

beforeEach(() => {
  setActivePinia(createPinia())
  vi.clearAllMocks()
  // Clearing the calls keeps the router's `openPage` behaviour. This mock is also reset, so that
  // replies queued by one test can't reach the next.
  vi.mocked(shareParam).mockReset()
  // Emptied in place, since the mocked router holds this same array.
  pages.length = 0
  minCache.clear()
  // Without a longitude, `shareJump` would also store the page under `onLocation`.
  minCache.set('position', { longitude: 121 })
})

/** Opens a link. Before that, the shopper has opened another page. */
function openSharedLink(query: Record<string, string>, hasUnsavedInput = false) {
  pages.push({ hasUnsavedInput: { value: hasUnsavedInput } })
  return shareJump({ path: '', query })
}

// Each row has the kind, the stored value, the page and its parameters. A value of digits only,
// such as "77", is the product's id itself, while the other product rows are read as records. In
// the row of kind 53, the stored `redirect` is dropped, because only the order code is taken from
// the record.
test.each([
  [2, { mpId: 9 }, 'ProductDetail', { mpId: 9, shareCode: 'abc', shareName: 'Ann', type: 2 }],
  [50, '8001', 'Livestream', { liveId: '8001' }],
  [
    2,
    { mpId: 9, pageType: 18 },
    'ProductDetail',
    { mpId: 9, pageType: 18, shareCode: 'abc', shareName: 'Ann', type: 2 },
  ],
  [2, '77', 'ProductDetail', { mpId: '77', shareCode: 'abc', shareName: 'Ann', type: 2 }],
  [15, '', 'MyDiscountCodeReceive', { shareCode: 'own' }],
  [53, { orderCode: 'A1', redirect: 'MyPaySet' }, 'MyOrderHelp', { orderCode: 'A1', type: 53 }],
  [54, '', 'MyCouponReceive', { shareCode: 'abc' }],
  [56, '5', 'MyPostDetail', { id: '5' }],
  [57, { groupBuyCode: 'G', hermesId: 3 }, 'HermesCollageDetailShare', { code: 'G', hermesId: 3, share: true }],
  [58, { bargainOrderId: 4, hermesId: 3 }, 'HermesBargainLink', { id: 4, hermesId: 3, share: true }],
  [60, '8', 'TopicDetail', { id: '8' }],
  [67, '8', 'ActivityShakeIt', { hermesId: '8' }],
  [69, { id: 1, type: 12 }, 'ExampleMarketing', { id: 1, type: 12 }],
  [78, { id: 1, mpId: 2 }, 'ProductQaDetail', { id: 1, mpId: 2 }],
])('a code of kind %i with %j opens %s', async (bizType, value, name, params) => {
  mockShareCode(bizType, value)
  expect(await getShareData(launch)).toEqual({ params: { name, params }, jumpType: 'push' })
})

test('a product id in the link overrides the stored one', async () => {
  // Reading this value as a record would throw, so the test also shows that `paramId` is used
  // first.
  mockShareCode(2, 'no JSON')
  const { params } = await getShareData({ ...launch, paramId: '123' })
  expect(params.params).toMatchObject({ mpId: '123' })
})

test('an invitation to register replaces the current page by the login page, but does nothing for members', async () => {
  mockShareCode(8)
  await openSharedLink(launch)
  expect(router.replace).toHaveBeenCalledWith({
    name: 'UserLogin',
    params: { redirect: 'Index', ...launch, type: 8 },
  })

  // With a login the target has no name, so the count of calls stays at 1.
  minCache.set('ut', 'member')
  await openSharedLink(launch)
  expect(router.replace).toHaveBeenCalledTimes(1)
})

test('the code of a poster passes on the id of the member who made it', async () => {
  mockShareCode(18, { userId: 10002 })
  await openSharedLink({ shareCode: 'poster' })
  const params = { redirect: 'Index', shareCode: 'poster', shareAgentUserId: 10002, type: 18 }
  expect(router.replace).toHaveBeenCalledWith({ name: 'UserLogin', params })
})

test('an invitation with unreadable data still opens the login page', async () => {
  mockShareCode(18, 'no JSON')
  await openSharedLink({ shareCode: 'poster' })
  expect(router.replace).toHaveBeenCalledWith(expect.objectContaining({ name: 'UserLogin' }))
})

// This kind has no entry in the table of pages. Its record goes to the app's store instead, and
// the home tab opens because the current route is `Cart` and no page has unsaved input.
test('an invitation to a group purchase opens on the home page', async () => {
  mockShareCode(52, { hermesId: 1, groupCode: 'G', userId: 2 })
  await openSharedLink(launch)
  expect(useAppStore().$state).toMatchObject({ groupShow: true, groupPopupInfo: { groupCode: 'G' } })
  expect(router.push).not.toHaveBeenCalled()
  expect(router.pushTab).toHaveBeenCalledWith('Index')
})

test('a repeated link doesn’t open its page twice, and an older link doesn’t open over a newer one', async () => {
  mockShareCode(68)
  const link = { shareCode: 'points' }
  await openSharedLink(link)
  // Called directly, without a new page on top, so the page that the link opened is still the top
  // one.
  await shareJump({ path: '', query: link })
  expect(router.push).toHaveBeenCalledTimes(1)

  await shareJump({ path: '', query: { shareCode: 'older' } }, () => false)
  expect(router.push).toHaveBeenCalledTimes(1)
  // Another page now covers the one from the link, so the same link opens again.
  await openSharedLink(link)
  expect(router.push).toHaveBeenCalledTimes(2)
})

test('an invitation opens above a page with unsaved input instead of replacing it', async () => {
  mockShareCode(8)
  await openSharedLink({ shareCode: 'invited' }, true)
  expect(router.push).toHaveBeenCalledWith(expect.objectContaining({ name: 'UserLogin' }))
})

test('if the shopper has no place yet, a link’s page is remembered until they have chosen one', async () => {
  mockShareCode(61)
  await openSharedLink(launch)
  expect(minCache.get('onLocation')).toBeUndefined()

  // The page still opens without a place, but its target is also stored for later.
  minCache.delete('position')
  await openSharedLink(launch)
  expect(minCache.get('onLocation')).toEqual({ query: { name: 'HermesCollage' } })
})

test.each([
  ['its page opens when the network is back', () => {}, 1],
  ['nobody is called away from where they are by then', openPage, 0],
])('a share code that failed to load is loaded again: %s', async (_, goElsewhere, opened) => {
  vi.useFakeTimers()
  mockShareCode(61)
  // The first two requests fail, one without a network and one with a text instead of a reply.
  // Later requests get the mocked reply.
  for (const error of [new PhoneError('request:fail'), '<html>']) vi.mocked(shareParam).mockRejectedValueOnce(error)
  const followed = openSharedLink(launch)
  // Gives the first failure time to be handled, as the page to return to is recorded only then.
  // Going elsewhere earlier would make the new page the recorded one.
  await vi.advanceTimersByTimeAsync(1000)
  await goElsewhere()
  await vi.advanceTimersByTimeAsync(10_000)
  // The promise resolves in both cases, even if the page no longer opens.
  await followed
  vi.useRealTimers()
  expect(router.push).toHaveBeenCalledTimes(opened)
})

test('a broken or unknown code opens nothing', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // Kind 99 has no page, and the other two need a record that their value doesn't contain.
  for (const [kind, value] of [
    [99, ''],
    [57, 'no JSON'],
    [2, 'no JSON'],
  ] as const) {
    mockShareCode(kind, value)
    await openSharedLink(launch)
  }
  await openSharedLink({})
  // Three codes make three requests: the link without a code ends before the server is asked.
  expect(shareParam).toHaveBeenCalledTimes(3)
  expect(router.push).not.toHaveBeenCalled()
})
