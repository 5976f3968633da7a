/*
 * Plays the chicken game against the sandbox and disturbs it in ways that a phone or a network
 * would: a wrong clock, sleep, quick taps, expired logins, error pages and lost responses. The
 * screen is compared with the requests sent for each action, because a game that looks right may
 * still have fed or claimed twice. Two tests also run on the orchard game, which shares the way of
 * logging in and reporting failures. Planned replies are set before the page that needs them is
 * opened.
 */
import {
  expect,
  holdRequests,
  loseResponse,
  recordToasts,
  openApp,
  pageNamed,
  namesOfOpenPages,
  topPageQuery,
  test,
} from '../shopper'
import { openGame, logInAndOpenGame } from './game-pages'

const minute = 60_000
const actionPath = (name: string) => `/app?r=yangji/${name}`

/** Returns the time on the clock beside the chicken, in seconds. */
const secondsOf = (text: string | null) => {
  // Reads 2 分 30 秒 as 150. Any other text throws, which is fine inside toPass, since that tries
  // again.
  const [, minutes, seconds] = /(\d+) 分 (\d+) 秒/.exec(text ?? '')!
  return Number(minutes) * 60 + Number(seconds)
}

test('the chicken’s meal ends by the server’s clock, even if the phone’s clock is fast or the phone has slept', async ({
  page,
  sandbox,
}) => {
  // Only the page gets this false clock, ten minutes ahead. Date.now() in the test itself keeps
  // running in real time, like the server's clock.
  await page.clock.install({ time: Date.now() + 10 * minute })
  const yard = await logInAndOpenGame(page, sandbox, 'Chicken')
  await yard.getByRole('button', { name: '喂小鸡' }).tap()
  const start = Date.now()
  const clock = yard.getByRole('timer')
  // A meal lasts 180 seconds, counted in real time from the moment of feeding.
  const secondsLeft = () => 3 * 60 - (Date.now() - start) / 1000
  // The difference may be almost four seconds, for delays between tap and server. The parameter is
  // the time that has passed on the phone alone: with 170 seconds really left and 60 slept, the
  // clock shows 110, and 110 - 170 + 60 is 0.
  const expectClockToMatch = async (slept = 0) =>
    expect(async () =>
      expect(Math.abs(secondsOf(await clock.textContent()) - secondsLeft() + slept)).toBeLessThan(4),
    ).toPass()
  await expect(clock).toBeVisible()
  await expectClockToMatch()

  // The phone sleeps for a minute, and no timer runs. The clock must be right as soon as the phone wakes up, before any
  // response arrives.
  await page.context().setOffline(true)
  await page.clock.fastForward(minute)
  await expectClockToMatch(60)
  await page.context().setOffline(false)

  await page.goBack()
  await expect(yard).toHaveCount(0)
  // Opening the game anew brings the server's time back, so the slept minute no longer counts.
  await openGame(page, 'Chicken')
  await expectClockToMatch()
  // The chicken is still eating, so nothing is sent.
  await yard.getByRole('button', { name: '喂小鸡' }).tap()
  expect(await sandbox.requests(actionPath('weiyang'))).toHaveLength(1)

  // By the phone's clock the meal is over, but the server's clock counts.
  await page.clock.fastForward(3 * minute)
  await expectClockToMatch()
})

test('several taps on a feed bubble claim it once, and a refused bubble stays', async ({ page, sandbox }) => {
  const yard = await logInAndOpenGame(page, sandbox, 'Chicken')
  const bubbles = yard.getByRole('button', { name: '粮食10g' })
  // Waits for all nine bubbles, so that the later counts of eight mean one bubble claimed.
  await expect(bubbles).toHaveCount(9)
  // The delay keeps the first request unanswered while the other taps arrive.
  await sandbox.planResponse({ path: actionPath('adsiliao'), reply: { code: 200 }, delay: 300 })
  // Clicks three times within one call in the page, with no pause in which the app could redraw or
  // remove the bubble. Separate taps would be too slow for this.
  await bubbles.first().evaluate((bubble: HTMLElement) => {
    for (let tap = 0; tap < 3; tap++) bubble.click()
  })
  await expect(bubbles).toHaveCount(8)
  await expect(yard.getByRole('button', { name: '喂小鸡' })).toHaveText('110g')
  // One claim takes two requests, first a check and then one without a type. Three claims would
  // have sent more.
  expect((await sandbox.requests(actionPath('adsiliao'))).map(({ body }) => body.type)).toEqual(['check', undefined])

  const toasts = await recordToasts(page)
  await sandbox.planResponse({ path: actionPath('adsiliao'), reply: { code: 1, msg: '粮仓正在盘点' } })
  await bubbles.first().tap()
  await expect.poll(toasts).toContain('粮仓正在盘点')
  // The refused bubble is still there, so the member can try it again.
  await expect(bubbles).toHaveCount(8)
})

test('a game logs the member in again after a reload, an expired login, or a link with an old token', async ({
  page,
  sandbox,
}) => {
  const feed = (await logInAndOpenGame(page, sandbox, 'Chicken')).getByRole('button', { name: '喂小鸡' })
  await expect(feed).toHaveText('100g')
  await page.reload()
  await expect(feed).toHaveText('100g')

  // Replaces the stored login with one that the server doesn't know, as if it had expired while
  // the page was open.
  await page.evaluate(() => window.$utils.minCache.set('taobaoke_userinfo', 'ended'))
  await feed.tap()
  await expect(page.getByRole('timer')).toBeVisible()
  // The first request fails because of the login. The app logs in again and repeats it, so one tap
  // feeds the chicken.
  expect(await sandbox.requests(actionPath('weiyang'))).toHaveLength(2)

  await page.goto('/#/chicken/game?token=used')
  await expect(page.getByRole('timer')).toBeVisible()
  // The old token must disappear from the address and from the page's query, or a reload would
  // bring it back.
  expect(page.url()).not.toContain('token')
  expect(await topPageQuery(page)).toEqual({})
})

test('a game that can’t log the member in says so and closes', async ({ page, sandbox }) => {
  await sandbox.planResponse({ path: '/membra-web/frontapi/game/getTokenByUserId', reply: { code: '0', data: '' } })
  await sandbox.logIn(page)
  await openApp(page)
  const toasts = await recordToasts(page)
  await openGame(page, 'OrchardGame')
  await expect.poll(toasts).toContain('登录信息为空')
  // The game has closed itself, and the two pages that were open before it remain.
  await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index', 'AboutUs'])
  expect(await sandbox.requests('/app?r=orchard/getGameinfo')).toEqual([])
})

// If the reply has a message, that message is shown. An empty reply leads to the general words
// about the network.
for (const [name, action, reply, words] of [
  ['Chicken', 'yangji', { code: 1, msg: '鸡舍打扫中' }, '鸡舍打扫中'],
  ['OrchardGame', 'orchard', {}, '网络不给力'],
] as const)
  test(`${name} shows a message if the state of the game can’t be loaded`, async ({ page, sandbox }) => {
    // Nine failures are planned because the app repeats this request, and a repeat that succeeded
    // would hide the message.
    await sandbox.planResponse({ path: `/app?r=${action}/getGameinfo`, reply, status: 500, times: 9 })
    await sandbox.logIn(page)
    await openApp(page)
    const toasts = await recordToasts(page)
    await openGame(page, name)
    await expect.poll(toasts).toContain(words)
  })

test('signing in to the chicken game earns feed once a day, even if the response gets lost', async ({
  page,
  sandbox,
}) => {
  // If a gateway sends its error page at the start, or a request gets lost, the member can still play. If the server
  // refuses the request for the game's state, the app repeats the request without a message.
  await sandbox.planResponse({ path: '/app?r=api/h5apilogin', reply: '<h1>Bad Gateway</h1>', status: 502 })
  await sandbox.planResponse({ path: '/app?r=ucenter/getUserinfo', fails: true })
  await sandbox.planResponse({ path: actionPath('getGameinfo'), reply: { code: 1, msg: '稍等' }, times: 2 })
  const yard = await logInAndOpenGame(page, sandbox, 'Chicken')
  const bag = yard.getByRole('button', { name: '喂小鸡' })
  await expect(bag).toHaveText('100g')
  await expect(page.getByText('稍等')).toHaveCount(0)

  await yard.getByRole('button', { name: '任务' }).tap()
  const sign = yard.getByRole('button', { name: '签到' })
  await loseResponse(page, 'yangji/sign')
  await sign.tap()
  await expect(sign).toBeHidden()
  // The 20g for signing in are added once to the 100g, though the response never arrived.
  await expect(bag).toHaveText('120g')
  await yard.getByRole('button', { name: '任务' }).tap()
  await expect(sign).toBeDisabled()
})

test('a notice opens scrolled past its banner, with its first line at the top', async ({ page, sandbox }) => {
  const notices = await logInAndOpenGame(page, sandbox, 'gonggao')
  await notices.getByText('转盘上新').tap()
  const article = pageNamed(page, 'infordetail')
  await expect(article.getByText('怎么参加')).toBeVisible()
  // Measures the scrolling element around the banner, not the window. The value is polled because
  // the page scrolls after its content has appeared.
  const articleScrollTop = () =>
    article.locator('.help__banner').evaluate((el) => el.closest('.page__scroller')!.scrollTop)
  await expect.poll(articleScrollTop).toBe(100)
})

test('while all gifts for invitations are being claimed, the player can visit a friend', async ({ page, sandbox }) => {
  const friends = [{ id: 5, fid: 9, nickname: '小满', is_yaoqing: 1, is_jiangli: 0, siliao_num: 20 }]
  await sandbox.planResponse({ path: actionPath('friendList'), reply: { code: 200, data: friends }, times: 9 })
  const yard = await logInAndOpenGame(page, sandbox, 'Chicken')
  await yard.getByRole('button', { name: '好友' }).tap()
  // The function that would release the request is dropped, so the claim stays unfinished until
  // the test ends.
  await holdRequests(page, 'yangji/yjYaoqingJl')
  const claim = yard.getByRole('button', { name: '一键领取' })
  await claim.tap()
  // Proves that the claim is still running when the visit begins.
  await expect(claim).toHaveAttribute('aria-busy', 'true')
  await yard.getByRole('button', { name: '串门' }).tap()
  await expect(pageNamed(page, 'other')).toBeVisible()
})
