/*
 * Runs `cmsLinkJump` on links of each tested `type` and checks which page it opens or which toast
 * it shows. The router, the toast and the request module are mocked, so the tests see only the
 * calls that reach them. Links resolve asynchronously, so a test waits for the expected call
 * before it looks at anything else. Another test compares the page paths written in the sources
 * with the two page lists.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import '@/api/game' // loaded in advance, since this takes long on a busy machine
import { PhoneError } from '@/kit/failure'
import { showToast } from '@/kit/feedback'
import { router } from '@/kit/pages'
import { storage } from '@/kit/storage'
import { minCache } from '@/utils/min-cache'
import { minRequest } from '@/utils/request/min-request'
import { apiBaseUrl } from '@/utils/settings'
import { cmsLinkJump } from './cms-link'
import { morePages } from './more-pages'
import { mainPages } from './pages'

vi.mock('@/kit/pages', () => ({ router: { push: vi.fn(), pushTab: vi.fn() } }))
vi.mock('@/kit/feedback', () => ({ showToast: vi.fn() }))
// The reply's `data` is the token that game pages are expected to receive in `given`.
vi.mock('@/utils/request/min-request', () => ({ minRequest: { get: vi.fn(async () => ({ data: 'secret' })) } }))

// Call records must be cleared, since some tests assert that `push` was called once or not at all.
// The cached settings are set anew because one test replaces `appInfo`.
beforeEach(() => {
  vi.clearAllMocks()
  minCache.clear()
  minCache.set('appInfo', { domainMode: 1, h5Config: { gameDomain: 'game.shop.example' } })
  minCache.set('ut', 'login')
  storage.set('storeId', '6')
})

/**
 * The address is encoded once as a whole, so an address that already contains `%25` is expected
 * with `%2525`.
 */
const webViewTarget = (address: string, given = {}) => ({
  path: '/pages/web-view/index',
  params: { url: encodeURIComponent(address) },
  given,
})
const underConstruction = '页面正在开发中...'

// Only a link whose host is the game domain gets the token: `other.example` merely names that
// domain in its query and gets none. Activity links keep `hermesId` and drop other params such as
// `a=1`; without an id, an empty string is passed.
test.each([
  [
    { type: 1, data: 'https://h5.example/activity/golden-eggs?a=1&hermesId=5' },
    { path: '/pages/activity/golden-eggs', params: { hermesId: '5' } },
  ],
  [
    { type: 1, data: 'https://h5.example/?from=app#/activity/scratch-card?hermesId=5' },
    { path: '/pages/activity/scratch-card', params: { hermesId: '5' } },
  ],
  [
    { type: 1, data: 'https://h5.example/#/activity/shake-it' },
    { path: '/pages/activity/shake-it', params: { hermesId: '' } },
  ],
  [
    { type: 1, data: '/pages/orchard/game' },
    { path: '/pages/orchard/game', given: { token: 'secret' } },
  ],
  [
    { type: 1, data: 'https://game.shop.example/play?level=2' },
    webViewTarget('https://game.shop.example/play?level=2', { token: 'secret' }),
  ],
  [
    { type: 1, data: 'https://other.example/?go=game.shop.example' },
    webViewTarget('https://other.example/?go=game.shop.example'),
  ],
  [{ type: 1, data: ' //a.example/sale ' }, webViewTarget('https://a.example/sale')],
  [{ type: 1, data: 'https://a.example/?q=50%25&b=x=y#end' }, webViewTarget('https://a.example/?q=50%25&b=x=y#end')],
  [
    { type: 1, data: `${apiBaseUrl}?shareCode=a1` },
    { name: 'WxSharePage', params: { scene: 'a1' } },
  ],
  [{ type: 1, data: `${apiBaseUrl}#/product/detail?mpId=7` }, { path: '/product/detail?mpId=7' }],
  [{ type: 1, data: `${apiBaseUrl}help.html` }, webViewTarget(`${apiBaseUrl}help.html`)],
  [
    { type: 2, ref: [{ mpId: 7 }] },
    { path: '/pages/product/detail', params: { mpId: 7 } },
  ],
  [
    { type: 2, pageType: 3, ref: [{ mpId: 7 }] },
    { path: '/pages/product/detail', params: { mpId: 7, pageType: 18 } },
  ],
  [
    { type: 3, data: '牛奶' },
    { path: '/pages/search/result', params: { keyword: '牛奶' } },
  ],
  [
    { type: 5, ref: [{ id: 4 }] },
    { path: '/pages/search/result', params: { navCategoryIds: 4, pageType: 8 } },
  ],
  [
    { type: 5, pageType: 3, ref: [{ id: 4 }] },
    { path: '/pages/search/result', params: { navCategoryIds: 4, pageType: 18 } },
  ],
  [
    { type: 4, data: '客服' },
    { path: '/pages/my-sobot/index', params: {} },
  ],
  [
    { type: 6, ref: [{ id: 3, type: 8 }] },
    { path: '/pages/community/message-detail', params: { id: 3 } },
  ],
  [
    { type: 6, ref: [{ id: 3, type: 12 }] },
    { path: '/pages/example/marketing', params: { id: 3, type: 12 } },
  ],
])('%j opens its page', async (link, target) => {
  cmsLinkJump(link as never)
  await vi.waitFor(() => expect(router.push).toHaveBeenCalledWith(target))
})

// The type `'8'` is a string here, while the number 8 opens the message page in the table above,
// so types are compared strictly.
test.each([
  [{ type: 4, data: '邀请送礼' }, underConstruction],
  [{ type: 4, data: '没有的页面' }, underConstruction],
  [{ type: 6, ref: [{ id: 3, type: '8' }] }, underConstruction],
  [{ type: 9 }, '系统开小差了'],
])('%j says that there is no page', async (link, title) => {
  cmsLinkJump(link as never)
  await vi.waitFor(() => expect(showToast).toHaveBeenCalledWith({ title, icon: 'none' }))
})

test('a link to a game shows a toast if the login to the game fails', async () => {
  // The rejection applies to the next request only; later requests get the normal reply again.
  vi.mocked(minRequest.get).mockRejectedValueOnce(new PhoneError('request:fail'))
  cmsLinkJump({ type: 1, data: '/pages/chicken/game' })
  await vi.waitFor(() => expect(showToast).toHaveBeenCalledWith({ title: '网络不给力，请稍后再试' }))
})

test('a link to a javascript: URL opens nothing', async () => {
  cmsLinkJump({ type: 1, data: 'javascript:alert(1)' })
  // Waiting for the toast first makes the next check meaningful, since `push` could otherwise
  // still be called later.
  await vi.waitFor(() => expect(showToast).toHaveBeenCalled())
  expect(router.push).not.toHaveBeenCalled()
})

test('every page path in the source code belongs to a page', () => {
  const paths = new Set([...mainPages, ...morePages].flatMap(({ path, aliasPath }) => [path, aliasPath]))
  const sources = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter((file) =>
    /(?<!test)\.(ts|vue)$/.test(file),
  )
  // The match covers two segments after `/pages/` and stops at a `?`, so
  // `'/pages/product/detail?mpId=7'` counts as `/pages/product/detail`. Paths in double quotes
  // aren't found.
  const named = sources.flatMap(
    (file) => readFileSync(`src/${file}`, 'utf8').match(/(?<=['`])\/pages\/[\w-]+\/[\w-]+/g) ?? [],
  )
  // Without this known path, the next check would also pass if the search found nothing.
  expect(named).toContain('/pages/orchard/game')
  expect(named.filter((path) => !paths.has(path))).toEqual([])
})

test('a link to a tab page switches to its tab', async () => {
  cmsLinkJump({ type: 4, data: '个人中心' })
  await vi.waitFor(() => expect(router.pushTab).toHaveBeenCalledWith({ path: '/pages/main/mine' }))
})

test('links to store pages open the last visited store, but nothing if the app shows a single store', async () => {
  cmsLinkJump({ type: 4, data: '店铺首页' })
  await vi.waitFor(() => expect(router.push).toHaveBeenCalled())
  expect(vi.mocked(router.push).mock.calls[0][0]).toMatchObject({
    path: '/pages/store/index',
    params: { storeId: '6' },
  })

  minCache.set('appInfo', { domainMode: 2 })
  cmsLinkJump({ type: 4, data: '店铺分类' })
  // No call is expected, so there is nothing to wait for; pending promises are flushed instead.
  // The count of 1 is the push from the first link.
  await flushPromises()
  expect(router.push).toHaveBeenCalledTimes(1)
})
