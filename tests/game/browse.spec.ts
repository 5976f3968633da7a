import { expect, recordToasts, pageNamed, test, topPageName } from '../shopper'
import { openGame, logInAndOpenGame } from './game-pages'

const reward = '/membra-web/frontapi/game/reward/add'

for (const [game, visitedPage, total] of [
  ['Chicken', 'Index', '120g'],
  ['OrchardGame', 'ExampleMarketing', '50g'],
] as const)
  test(`the games reward ten seconds of browsing on ${visitedPage} once, and an interrupted visit never`, async ({
    page,
    sandbox,
  }) => {
    await page.clock.install()
    const yard = await logInAndOpenGame(page, sandbox, game)
    const badge = pageNamed(page, visitedPage).getByText(/^\d+s$/)
    await yard.getByRole('button', { name: '任务' }).tap()
    await yard.getByRole('button', { name: '去浏览' }).tap()
    await expect(badge).toBeVisible()
    await page.clock.runFor(4000)
    await openGame(page, 'Search')
    await page.clock.runFor(7000)
    await page.goBack()
    await expect.poll(() => topPageName(page)).toBe(visitedPage)
    await page.clock.runFor(2000)
    await expect(badge).toHaveCount(0)
    expect(await sandbox.requests(reward)).toEqual([])

    // The page of the orchard game is still open beneath, and shows its tasks. The page of the chicken game was
    // replaced by the home page.
    if (game === 'OrchardGame') await page.goBack()
    else {
      await openGame(page, game)
      await yard.getByRole('button', { name: '任务' }).tap()
    }
    const toasts = await recordToasts(page)
    await yard.getByRole('button', { name: '去浏览' }).tap()
    await expect.poll(toasts, { timeout: 30_000 }).toContain('已获得奖励') // waits for real time, since the server measures the ten seconds by its own clock
    await page.clock.runFor(2000)
    expect(await sandbox.requests(reward)).toHaveLength(1)
    if (game === 'OrchardGame') await page.goBack()
    else await openGame(page, game)
    await expect(yard.getByText(total)).toBeVisible()
  })
