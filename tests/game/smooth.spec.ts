/*
 * Taps the main button of each game on a CPU slowed down four times, and counts through the
 * DevTools protocol how often the browser recalculates styles while the animation runs. Both games
 * go through the same steps.
 */
import { expect, test } from '../shopper'
import { logInAndOpenGame } from './game-pages'

for (const [game, button] of [
  ['Chicken', /^喂小鸡/],
  ['OrchardGame', /^浇水/],
] as const)
  test(`the animation of ${game} doesn’t calculate styles in every frame`, async ({ page, sandbox }) => {
    const yard = await logInAndOpenGame(page, sandbox, game)
    const start = yard.getByRole('button', { name: button })
    await expect(start).toBeVisible()
    await page.waitForTimeout(2000)

    const phone = await page.context().newCDPSession(page)
    await phone.send('Emulation.setCPUThrottlingRate', { rate: 4 })
    await phone.send('Performance.enable')
    const countStyleCalculations = async () => {
      const { metrics } = await phone.send('Performance.getMetrics')
      return metrics.find(({ name }) => name === 'RecalcStyleCount')!.value
    }
    await start.tap()
    await page.waitForTimeout(1000)
    // The counter only grows, so the test compares two readings. The first second after the tap is
    // left out, as starting an animation may change styles too.
    const before = await countStyleCalculations()
    await page.waitForTimeout(3000)
    // An animation that the browser can't run by itself would update the styles 60 times a second, and slow down
    // everything else.
    expect((await countStyleCalculations()) - before).toBeLessThan(20)
  })
