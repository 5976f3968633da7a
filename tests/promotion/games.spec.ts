/*
 * Plays the lottery games with planned results, so that the prize is known before the draw. The
 * tests compare what a game shows with the planned prize, count the requests for draws, and change
 * the state behind an open page as a second phone would. The last group leaves each game early and
 * expects the result as a toast on the page below.
 */
import { drag, expect, openApp, openPage, pageNamed, postToServer, recordToasts, test } from '../shopper'

const draw = '/hermes-web/frontapi/lottery/post'

test('the wheel stops with the drawn prize at the top, three times in a row', async ({ page, sandbox }) => {
  // Installed before the app opens, as the later rounds skip the wheel's turning by moving this
  // clock.
  await page.clock.install()
  await sandbox.logIn(page)
  await openApp(page)
  for (const hermesId of [1700001, 1700005, 1700006]) {
    await openPage(page, 'ActivityLuckyTurntable', { hermesId })
    const game = pageNamed(page, 'ActivityLuckyTurntable')
    await expect(game.getByText('主动降噪耳机').first()).toBeVisible()
    const data = { awardId: 3, awardType: 3, awardName: '香薰蜡烛' }
    // Planned anew in each round, right before the tap that draws.
    await sandbox.planResponse({ path: draw, reply: { code: '0', data } })
    await game.getByRole('button', { name: '立即抽奖' }).tap()
    // The wheel's first turn is shown in full. Later, motion is reduced, so that the wheel jumps to its end together
    // with the page's clock.
    await expect(async () => {
      // The first round has to wait for the real animation, so its clock isn't moved. The short
      // timeout of the check lets the other rounds move the clock again soon.
      if (hermesId !== 1700001) await page.clock.fastForward(4000)
      await expect(game.getByText('恭喜您获得香薰蜡烛')).toBeVisible({ timeout: 500 })
    }).toPass()
    await page.emulateMedia({ reducedMotion: 'reduce' })
    const top = await game.locator('.wheel__disc').evaluate((disc) => {
      const centre = disc.getBoundingClientRect()
      // Measures the pictures as they lie on the screen after the turn. The one with the smallest
      // top is the prize that the wheel points out, and its distance from the disc's vertical axis
      // shows whether it stopped in the middle.
      const prizes = [...disc.children].map((prize) => {
        const box = prize.querySelector('img')!.getBoundingClientRect()
        return {
          name: prize.textContent,
          top: box.top,
          off: Math.abs(box.left + box.width / 2 - centre.left - centre.width / 2),
        }
      })
      return prizes.toSorted((a, b) => a.top - b.top)[0]
    })
    expect(top.name?.trim()).toBe('香薰蜡烛')
    expect(top.off).toBeLessThan(2)
    const upright = page.viewportSize()!
    // Closes the popup on a low, wide screen, where its button must still be within reach. The
    // upright size is restored for the next round.
    await page.setViewportSize({ width: 844, height: 390 })
    await page.getByRole('button', { name: '关闭' }).last().tap()
    await page.setViewportSize(upright)
    await page.goBack()
    await expect(game).toHaveCount(0)
  }
})

test('a free draw that another phone has taken isn’t offered any longer', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await page.goto('/#/activity/lucky-turntable')
  const offered = page.getByText('今天还有1次抽奖机会')
  await expect(offered).toBeVisible()
  // Takes the free draw by a direct request, while the open page still offers it.
  await postToServer(page, draw, { isPointExchange: 0 })
  await page.getByRole('button', { name: '立即抽奖' }).tap()
  await expect(offered).toHaveCount(0)
})

test('a prize that another phone has claimed is shown as claimed', async ({ page, sandbox }) => {
  const list = '/hermes-web/frontapi/lottery/user/list'
  const prize = { lotteryRecordId: 5, awardName: '香薰蜡烛', awardType: 3, winningTime: '', endTime: '' }
  // Builds the list with the same prize in a chosen state, so two plans differ in nothing but that
  // state.
  const planPrize = (useStatus: number, times = 1) =>
    sandbox.planResponse({ path: list, times, reply: { code: '0', data: [{ ...prize, useStatus }], total: 1 } })
  await sandbox.logIn(page)
  await openApp(page)
  // The order of the plans matters: the first list shows the prize as open, and the lists after it
  // show it as claimed.
  await planPrize(0)
  await planPrize(1, 9)
  await page.goto('/#/activity/my-prize')
  await page.getByRole('button', { name: '立即领取' }).tap()
  await page.getByPlaceholder('请输入收货人姓名').fill('小满')
  await page.getByPlaceholder('请输入收货人手机号码').fill('13800000000')
  await page.locator('textarea').fill('世纪大道100号')
  await page.getByRole('button', { name: '提交' }).tap()
  await page.getByRole('button', { name: '确认提交' }).tap()
  await expect(page.getByText('已领取', { exact: true })).toBeVisible()
})

test('a scratch card shows its prize only when a fifth of it is scratched off', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await page.goto('/#/activity/scratch-card')
  const data = { awardId: 2, awardType: 2, awardName: '10积分', awardNum: 10 }
  await sandbox.planResponse({ path: draw, reply: { code: '0', data } })
  await page.getByRole('button', { name: '开始抽奖' }).tap()
  const cover = page.locator('canvas')
  const box = (await cover.boundingBox())!
  // Draws a level stroke across the cover, 10 pixels short of both sides, at the given height from
  // its top.
  const scratch = (height: number) => drag(page, [box.x + 10, box.y + height], [box.x + box.width - 10, box.y + height])
  const won = page.getByText('恭喜您获得10积分')
  await scratch(40)
  // One stroke must stay below a fifth of the area. The two further strokes, at other heights,
  // take off enough.
  await expect(won).toHaveCount(0)
  await scratch(75)
  await scratch(110)
  await expect(won).toBeVisible()
})

test('one shake draws once, and none counts while another page lies above', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await page.goto('/#/activity/shake-it')
  await expect(page.getByText('次摇一摇机会')).toBeVisible()
  const data = { awardId: 2, awardType: 2, awardName: '10积分', awardNum: 10 }
  // The delay keeps the draw unanswered while the second movement arrives, which must not start
  // another one.
  await sandbox.planResponse({ path: draw, reply: { code: '0', data }, delay: 300 })
  // Sends five equal readings in a row, with the whole acceleration on the vertical axis. Its sign
  // gives the direction of the movement.
  const shake = (y: number) =>
    page.evaluate((y) => {
      for (let reading = 0; reading < 5; reading++)
        window.dispatchEvent(new DeviceMotionEvent('devicemotion', { accelerationIncludingGravity: { x: 0, y, z: 0 } }))
    }, y)
  await shake(-40)
  await shake(34)
  await expect(page.getByText('恭喜您获得10积分')).toBeVisible()
  await shake(34)
  await page.getByRole('button', { name: '马上看看' }).tap()
  await expect(pageNamed(page, 'ActivityShakeIt')).toBeHidden()
  await shake(34)
  // Gives a wrongly started draw the time to send its request before the requests are counted.
  await page.waitForTimeout(500)
  expect(await sandbox.requests(draw)).toHaveLength(1)
})

for (const [name, button] of [
  ['ActivityLuckyTurntable', '立即抽奖'],
  ['ActivityScratchCard', '开始抽奖'],
  ['ActivityGoldenEggs', '砸金蛋'],
  ['ActivityShakeIt', '摇一摇'],
] as const)
  test(`the result of a draw is shown on the next page if the shopper leaves ${name} before it`, async ({
    page,
    sandbox,
  }) => {
    await sandbox.logIn(page)
    await openApp(page)
    // Recording starts before the draws, since a toast may be gone again by the time it is looked
    // for.
    const toasts = await recordToasts(page)
    for (const [data, result, delay] of [
      [{ awardId: 2, awardType: 2, awardNum: 10 }, '恭喜您获得10积分，已存入账户，可在[我的积分]中查看', 800],
      [{ awardId: 1, awardType: 4, rewardPoint: 5 }, '很遗憾您未中奖，奖励您5积分', 800],
      [{ awardId: 3, awardType: 3, awardName: '香薰蜡烛' }, '恭喜您获得香薰蜡烛，已添加至[我的奖品]', 0],
    ] as const) {
      // In the third case, the result has already arrived when the shopper leaves the page, but the animation hasn't
      // ended yet.
      if (!delay && name === 'ActivityGoldenEggs') continue // this game has no animation
      await openPage(page, name)
      await sandbox.planResponse({ path: draw, reply: { code: '0', data }, delay })
      // Only the case without a delay waits for the response. Otherwise this is undefined,
      // awaiting it takes no time, and the shopper leaves within the 800 ms before the result.
      // Both waits begin before the tap, so that neither event is missed.
      const response = delay ? undefined : page.waitForResponse(`**${draw}`)
      const request = page.waitForRequest(`**${draw}`)
      await pageNamed(page, name).getByRole('button', { name: button }).first().tap()
      await request
      await response
      await page.goBack()
      await expect.poll(toasts).toContain(result)
    }
  })
