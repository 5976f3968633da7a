/*
 * Plays the wheel game and checks that the prize under the pointer, the dialog, the log and the
 * list of won prizes agree. One helper measures where the disc stands, another compares this with
 * the dialog and closes it, so that the next draw can start. Tests that don't watch the whole turn
 * install the page's clock, ask for reduced motion and move the clock on. Planned responses bring
 * about the rare cases: a prize missing from the wheel, a refused list, a lost response and a
 * shopper who leaves early.
 */
import type { Locator } from '@playwright/test'
import { expect, loseResponse, recordToasts, pageNamed, test } from '../shopper'
import { openGame, logInAndOpenGame } from './game-pages'

/** Returns the name of the prize under the pointer, and its distance from the pointer in px. */
const prizeUnderPointer = (wheel: Locator) =>
  wheel.locator('.wheel__disc').evaluate((disc) => {
    // The boxes are those of the turned disc on the screen. A disc at 20 px with a width of 300
    // has its middle at 170; a picture at 150 with a width of 44 has its middle at 172, so it is 2
    // px off.
    const { left, width } = disc.getBoundingClientRect()
    const prizes = [...disc.children].map((prize) => {
      const box = prize.querySelector('img')!.getBoundingClientRect()
      return {
        name: prize.textContent.trim(),
        top: box.top,
        off: Math.abs(box.left + box.width / 2 - left - width / 2),
      }
    })
    // The pointer is taken to be at the top of the wheel, so the prize whose picture is highest on
    // the screen is the one under it.
    return prizes.toSorted((a, b) => a.top - b.top)[0]
  })

/**
 * Moves the page's clock on until the result is shown. With reduced motion, the wheel jumps to its end at that moment.
 */
const jumpToEnd = (wheel: Locator) =>
  expect(async () => {
    // One jump may come before the draw has been answered, when no timer for the end is set yet.
    // So each attempt moves the clock by four more seconds and looks for the result for half a
    // second. The test must have installed the clock before.
    await wheel.page().clock.fastForward(4000)
    await expect(wheel.getByRole('dialog')).toContainText(/获得|没中奖/, { timeout: 500 })
  }).toPass()

/** Checks that the dialog names the prize under the pointer. Closes the dialog and returns the prize's name. */
async function confirmDrawnPrize(wheel: Locator) {
  const { name, off } = await prizeUnderPointer(wheel)
  expect(off).toBeLessThan(5) // the wheel stops one degree past the middle of the prize
  const dialog = wheel.getByRole('dialog')
  await expect(dialog).toContainText(name)
  await dialog.getByRole('button', { name: '确认' }).tap()
  // The dialog must be gone before the caller taps the start button again or looks for another
  // dialog.
  await expect(dialog).toHaveCount(0)
  return name
}

test('the wheel stops at the drawn prize, which then stands among the prizes and in the log', async ({
  page,
  sandbox,
}) => {
  // The clock is installed before the app loads, so that the app's timers depend on it. It runs at
  // normal speed until it is moved, so the first turn still takes its real time.
  await page.clock.install()
  const yard = await logInAndOpenGame(page, sandbox, 'Chicken', 4)
  const wheel = await openGame(page, 'zhuanpan')
  await expect(wheel.locator('.wheel__prize')).toHaveCount(8)
  const drawn: string[] = []
  // Only the first turn of the wheel is shown in full, since it takes four seconds.
  for (const isWatched of [true, false, false]) {
    await page.emulateMedia({ reducedMotion: isWatched ? null : 'reduce' })
    // This is the time of the test process, which the page's clock doesn't change.
    const start = Date.now()
    await wheel.getByRole('button', { name: '开始' }).tap()
    if (isWatched) {
      await expect(wheel.getByRole('dialog')).toContainText(/获得|没中奖/)
      expect(Date.now() - start).toBeGreaterThan(4000)
    } else await jumpToEnd(wheel)
    // The newest prize goes to the front, since the log and the list of won prizes are compared in
    // this order.
    drawn.unshift(await confirmDrawnPrize(wheel))
  }

  await openGame(page, 'logs', { type: 1 })
  const log = pageNamed(page, 'logs').locator('.log p')
  // The log also has a line for each draw itself, which is dropped here. Older entries may follow
  // the new ones, so just the first three of the remaining lines are compared.
  const logEntryTexts = async () => (await log.allTextContents()).filter((line) => line !== '拼手气一次')
  await expect.poll(async () => (await logEntryTexts()).slice(0, drawn.length)).toEqual(drawn)
  await page.goBack()

  // These two names stand for a draw without a win, so they are in the log but not expected among
  // the won prizes.
  const won = drawn.filter((name) => !['谢谢参与', '再接再厉'].includes(name))
  await wheel.getByRole('button', { name: '我的奖品' }).tap()
  const list = wheel.getByRole('dialog').filter({ hasText: '我的奖品' })
  await expect(list).toBeVisible()
  for (const [index, name] of won.entries()) await expect(list.locator('b').nth(index)).toHaveText(name)
  // The first step back closes the list, and the second one leaves the wheel for the yard.
  await page.goBack()
  await expect(list).toHaveCount(0)
  await page.goBack()
  expect(await sandbox.requests('/app?r=zhuanpan/playReward')).toHaveLength(3)

  // The remaining eggs are exchanged for points. The shopper sees this although the response gets lost.
  const toasts = await recordToasts(page)
  await loseResponse(page, 'yangji/duihuan')
  await yard.getByRole('button', { name: '去兑换' }).tap()
  await expect.poll(toasts).toContain('兑换成功')
  // Just after a message, a second tap on the same button is ignored, so the tap is repeated.
  await expect(async () => {
    await yard.getByRole('button', { name: '去兑换' }).tap()
    // The answer that there are no eggs left shows that the first exchange did take place on the
    // server.
    await expect.poll(toasts, { timeout: 2000 }).toContain('还没有鸡蛋')
  }).toPass()
})

test('a drawn prize that isn’t on the wheel yet reloads the wheel, and the dialog names the right prize', async ({
  page,
  sandbox,
}) => {
  const prizes = [...'一二三四五六七'].map((numeral, index) => ({
    id: index + 1,
    name: `${numeral}等奖`,
    icon: '',
    type: 'jifen',
  }))
  const path = '/app?r=zhuanpan/zhuanpanConfig'
  await page.clock.install()
  await page.emulateMedia({ reducedMotion: 'reduce' })
  // The wheel first loads with six prizes. The seventh comes with the next response for the same
  // path, which is planned once the wheel is shown.
  await sandbox.planResponse({ path, reply: { code: 200, data: prizes.slice(0, 6) } })
  const wheel = await logInAndOpenGame(page, sandbox, 'zhuanpan')
  await expect(wheel.getByText('六等奖')).toBeVisible()
  await sandbox.planResponse({ path, reply: { code: 200, data: prizes } })
  // The first draw gives prize 7, which the loaded wheel lacks. Prizes 3 and 5 are then drawn on
  // the reloaded wheel. The drawn id is a string, such as '7', while the ids on the wheel are
  // numbers, so the app has to match them across types.
  for (const { id, name } of [prizes[6], prizes[2], prizes[4]]) {
    await sandbox.planResponse({ path: '/app?r=zhuanpan/playReward', reply: { code: 200, data: { id: String(id) } } })
    await wheel.getByRole('button', { name: '开始' }).tap()
    await jumpToEnd(wheel)
    await expect(wheel.getByRole('dialog')).toContainText(`获得${name}`)
    expect(await confirmDrawnPrize(wheel)).toBe(name)
  }
})

test('if the won prizes can’t be loaded, the wheel shows the server’s message instead of an empty list', async ({
  page,
  sandbox,
}) => {
  const wheel = await logInAndOpenGame(page, sandbox, 'zhuanpan')
  const toasts = await recordToasts(page)
  const prizes = wheel.getByRole('button', { name: '我的奖品' })
  // The refusal is used up by the first tap. The second tap gets the sandbox's own answer, an
  // empty list.
  await sandbox.planResponse({ path: '/app?r=zhuanpan/myPrizelist', reply: { code: 500, msg: '奖品稍后再看' } })
  await prizes.tap()
  await expect.poll(toasts).toContain('奖品稍后再看')
  await expect(wheel.getByRole('dialog')).toHaveCount(0)
  await prizes.tap()
  await expect(wheel.getByText('还没有抽中奖品')).toBeVisible()
})

test('after a lost response, the drawn prize is found in the log without a second draw', async ({ page, sandbox }) => {
  const draw = '/app?r=zhuanpan/playReward'
  const makeLogEntry = (id: number, content: string) => ({ id, content, action: 'zhuanpan' })
  // The newest entry comes first: 4 is the prize of the lost draw, 3 is the draw itself, and 2 is
  // an earlier prize.
  const log = [makeLogEntry(4, '一等奖'), makeLogEntry(3, '拼手气一次'), makeLogEntry(2, '二等奖')]
  const prizes = ['一等奖', '二等奖'].map((name, index) => ({ id: index + 1, name, icon: '', type: 1 }))
  await page.clock.install()
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await sandbox.planResponse({ path: '/app?r=zhuanpan/zhuanpanConfig', reply: { code: 200, data: prizes }, times: 2 })
  await sandbox.planResponse({ path: draw, fails: true })
  // The first reading of the log gets entry 2 alone, and the second one gets all three. The prize
  // of the lost draw is therefore the one that is new, 一等奖, and not the older 二等奖.
  for (const lines of [log.slice(2), log])
    await sandbox.planResponse({ path: '/app?r=yangji/getZujiList', reply: { code: 200, data: lines } })
  const wheel = await logInAndOpenGame(page, sandbox, 'zhuanpan')
  await expect(wheel.getByText('二等奖')).toBeVisible()
  await wheel.getByRole('button', { name: '开始' }).tap()
  // The draw must have been sent before the clock moves. The same count at the end proves that the
  // app didn't draw again.
  await expect.poll(() => sandbox.requests(draw)).toHaveLength(1)
  await jumpToEnd(wheel)
  await expect(wheel.getByRole('dialog')).toContainText('获得一等奖')
  expect(await sandbox.requests(draw)).toHaveLength(1)
})

test('the prize is named on the next page if the shopper leaves the wheel before it stops', async ({
  page,
  sandbox,
}) => {
  const draw = '/app?r=zhuanpan/playReward'
  const yard = await logInAndOpenGame(page, sandbox, 'Chicken', 4)
  const toasts = await recordToasts(page)
  // In the first round the response takes 800 ms, so the shopper can leave before the prize is
  // known. In the second it comes without delay, so the prize may be known while the wheel still
  // turns.
  for (const [id, delay, result] of [
    ['1', 800, '恭喜，获得一等奖'],
    ['2', 0, '很遗憾，没中奖 谢谢参与'],
  ] as const) {
    const prizes = [
      { id: 1, name: '一等奖', icon: '', type: 'jifen' },
      { id: 2, name: '谢谢参与', icon: '', type: '' },
    ]
    await sandbox.planResponse({ path: '/app?r=zhuanpan/zhuanpanConfig', reply: { code: 200, data: prizes } })
    await sandbox.planResponse({ path: draw, reply: { code: 200, data: { id } }, delay })
    const wheel = await openGame(page, 'zhuanpan')
    await expect(wheel.getByText('一等奖')).toBeVisible()
    await wheel.getByRole('button', { name: '开始' }).tap()
    // The sandbox keeps the requests of both rounds, so the second round waits for a total of two.
    await expect.poll(() => sandbox.requests(draw)).toHaveLength(id === '1' ? 1 : 2)
    await page.goBack()
    await expect.poll(toasts).toContain(result)
    await expect(yard).toBeVisible()
  }
})
