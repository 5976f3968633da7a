/*
 * Checks what the shopper sees when the server refuses, breaks off or answers with unusual data.
 * The first tests send a request of their own through the app's `minRequest`, and the later ones
 * open pages that send theirs. In both cases the answer is planned in the sandbox beforehand,
 * since a plan has to exist when the request arrives. Outcomes are read from the recorded toasts,
 * the stack of open pages and the texts on the page.
 */
import type { Page } from '@playwright/test'
import type { PageName } from '@/kit/pages'
import { sendAnyRequest, expect, recordToasts, openApp, openPage, pageNamed, namesOfOpenPages, test } from '../shopper'

const path = '/hermes-web/frontapi/seckill/time/list'
/**
 * Returns without waiting for the answer, and swallows a failure so that it doesn't become an
 * unhandled rejection.
 */
const sendRequest = (page: Page) =>
  page.evaluate((path) => void window.$utils.minRequest.get(path).catch(() => {}), path)
/**
 * Turns both endings into a word, because a rejected promise would make `evaluate` throw and end
 * the test.
 */
const sendAndGetOutcome = (page: Page) =>
  page.evaluate(
    (path) =>
      window.$utils.minRequest.get(path).then(
        () => 'answered',
        () => 'failed',
      ),
    path,
  )

test('a broken connection fails one request, and the next one succeeds', async ({ page, sandbox }) => {
  await openApp(page)
  await sandbox.planResponse({ path, fails: true })
  // The two calls run one after the other. The plan covers a single request, so the first call
  // fails and the second gets the usual answer.
  expect([await sendAndGetOutcome(page), await sendAndGetOutcome(page)]).toEqual(['failed', 'answered'])
})

test('a refused request shows the service’s message, unless its code is one that pages handle', async ({
  page,
  sandbox,
}) => {
  await openApp(page)
  // Plans for one path are used up in order: the first request gets code 599 and the second gets
  // code 1.
  await sandbox.planResponse({ path, reply: { code: '599', message: '库存不足' } })
  await sandbox.planResponse({ path, reply: { code: '1', message: '活动太火爆' } })
  const toasts = await recordToasts(page)
  await sendAndGetOutcome(page)
  await sendAndGetOutcome(page)
  // Waits for the message of the second request first. By then, a message for the first one would
  // have been recorded too, so its absence means something.
  await expect.poll(toasts).toContain('活动太火爆')
  expect(await toasts()).not.toContain('库存不足')
  expect(await namesOfOpenPages(page)).toEqual(['Index', 'AboutUs'])
})

test('a page whose activity has ended says so and closes', async ({ page, sandbox }) => {
  // The clock has to be replaced before the app starts, so that the app's timers run on it.
  await page.clock.install()
  await openApp(page)
  await sandbox.planResponse({ path, reply: { code: '050483', message: '活动已结束' } })
  // Stops time before the request is sent. The page can't close by a timer until `resume`, which
  // leaves room to check that the message appears while the page is still open.
  await page.clock.pauseAt(Date.now() + 60_000)
  await sendRequest(page)
  await expect(page.getByText('活动已结束')).toBeVisible()
  expect(await namesOfOpenPages(page)).toEqual(['Index', 'AboutUs'])
  await page.clock.resume()
  await expect(pageNamed(page, 'Index')).toBeVisible()
  expect(await namesOfOpenPages(page)).toEqual(['Index'])
})

test('a list shows a retry button for a malformed response, and says when there are no rows', async ({
  page,
  sandbox,
}) => {
  await openApp(page)
  await sandbox.logIn(page)
  const list = '/crm-web/frontapi/myvipcenter/level/list'
  // A record with the key 0 resembles a list when read by index but isn't one. The plan holds for
  // one request, so the retry gets the real levels.
  await sandbox.planResponse({ path: list, reply: { code: '0', data: { 0: { id: 1 } } } })
  await openPage(page, 'MyVipCenter')
  const levels = pageNamed(page, 'MyVipCenter')
  await expect(levels).toContainText('没有加载成功，请稍后再试')
  await levels.getByRole('button', { name: '重试' }).tap()
  await expect(levels).toContainText('当前等级')

  await page.goBack()
  // Waits until the old page is gone, or its content could be mistaken for that of the new one.
  await expect(levels).toHaveCount(0)
  // Unlike the malformed record above, null counts as an empty list and must not bring up the
  // retry button.
  await sandbox.planResponse({ path: list, reply: { code: '0', data: null } })
  await openPage(page, 'MyVipCenter')
  await expect(levels).toContainText('暂无会员等级')
})

const shirt = 1501020300
/** Requests for minor parts of pages, such as search words, listed by page. */
const backgroundRequests: [name: PageName, paths: string[], params?: object][] = [
  ['Index', ['/search/ad/search', '/search/frontapi/hotWord/list', '/search/frontapi/store/list']],
  ['Cart', ['/search/frontapi/recommend/mp/list']],
  ['Search', ['/search/frontapi/history/list', '/search/rest/searchHotWord', '/search/frontapi/hotRank/list']],
  ['SearchResult', ['/hermes-web/frontapi/common/store/tag/list', '/live-web/frontapi/common/product/living/list']],
  [
    'ProductDetail',
    ['/membra-web/frontapi/store/home/info/get', '/crm-web/frontapi/member/favorite/product/get'],
    { mpId: shirt },
  ],
  ['MyOrderList', ['/oms-api/frontapi/myorder/filtercondtion/list']],
  ['Mine', ['/crm-web/frontapi/myvipcenter/level/list', '/oms-api/frontapi/myorder/count/get']],
  ['ProductQaList', ['/back-product-web2/frontapi/product/get'], { mpId: shirt }],
]
test('requests that pages send by themselves show no message when they are refused', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await openApp(page)
  const toasts = await recordToasts(page)
  for (const [name, paths, params] of backgroundRequests) {
    // The refusal is planned before the page opens and so many times that repeated requests meet
    // it as well.
    for (const path of paths)
      await sandbox.planResponse({ path, times: 1000, reply: { code: '1', message: '服务繁忙' } })
    await openPage(page, name, params)
    const scroller = pageNamed(page, name).locator('.page__scroller').last()
    for (const path of paths)
      await expect(async () => {
        // Scrolls 600 px further in each try, so that parts that load only when they come near the
        // window send their requests too.
        await scroller.evaluate((scroller) => scroller.scrollBy(0, 600))
        expect(await sandbox.requests(path), path).not.toEqual([])
      }).toPass()
  }
  await sendAnyRequest(page)
  // The recorded text must be empty, not just free of the planned message, so any other toast
  // fails the test as well.
  expect(await toasts()).toBe('')
})

const awaited: [name: PageName, path: string, params?: object][] = [
  ['MyStoreGuide', '/crm-web/frontapi/member/guide/get'],
  ['MyCooperateIndex', '/membra-web/frontapi/mycooperate/apply/get'],
  ['MyCouponReceive', '/social-web/frontapi/common/share/param/get', { shareCode: 'gone' }],
]
test('a page that opens without its main data shows the service’s message', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await openApp(page)
  const toasts = await recordToasts(page)
  for (const [name, path, params] of awaited) {
    // The page's name is part of the message, so a toast left over from the page before can't
    // satisfy the check.
    await sandbox.planResponse({ path, times: 9, reply: { code: '1', message: `${name}服务繁忙` } })
    await openPage(page, name, params)
    await expect.poll(toasts).toContain(`${name}服务繁忙`)
  }
})

for (const [address, path, shown] of [
  ['/#/my-pay/set', '/crm-web/frontapi/member/password/pay/get', '未设置'],
  ['/#/community-groupon/mine', '/hermes-web/frontapi/mine/captain/get', '申请成为团长'],
  [
    '/#/topic/detail?id=2&topicName=周末去哪儿',
    '/api/frontapi/topicchoose/topic/list',
    /周末去哪儿\s*话题不存在或已删除.*最热/,
  ],
] as const)
  test(`if ${path} returns no data, the page opens and shows a text for this case`, async ({ page, sandbox }) => {
    await sandbox.logIn(page)
    // The reply has a code for success but no `data` at all, so the page receives undefined where
    // it expects a record or a list.
    await sandbox.planResponse({ path, reply: { code: '0' }, times: 9 })
    await page.goto(address)
    // A page opened by its address lies above the home page, so the last one is the page in
    // question.
    await expect(page.locator('.page').last()).toContainText(shown)
  })
