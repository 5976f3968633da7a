import { expect, test } from '../shopper'
import { startGame } from './game-pages'

for (const [game, button] of [
  ['Chicken', '喂小鸡'],
  ['OrchardGame', '浇水'],
] as const)
  test(`on a slow phone the processor rests while ${game} moves`, async ({ page, sandbox }) => {
    test.setTimeout(120_000)
    const yard = await startGame(page, sandbox, game)
    const start = yard.getByRole('button', { name: button, exact: true })
    await expect(start).toBeVisible()
    await page.waitForTimeout(2000)

    const phone = await page.context().newCDPSession(page)
    await phone.send('Emulation.setCPUThrottlingRate', { rate: 4 })
    await phone.send('Performance.enable')
    const countStyles = async () => {
      const { metrics } = await phone.send('Performance.getMetrics')
      return metrics.find(({ name }) => name === 'RecalcStyleCount')!.value
    }
    // A busy machine has hiccups of its own: a fault would be there each time.
    await expect(async () => {
      await start.tap()
      await page.waitForTimeout(800)
      const before = await countStyles()
      const longTasks = await page.evaluate(
        () =>
          new Promise<number>((resolve) => {
            let count = 0
            new PerformanceObserver((list) => (count += list.getEntries().length)).observe({ type: 'longtask' })
            setTimeout(() => resolve(count), 3500)
          }),
      )
      const styles = (await countStyles()) - before
      await page.waitForTimeout(1500)
      expect({ longTasks, isDrawnByProcessor: styles > 20 }).toEqual({ longTasks: 0, isDrawnByProcessor: false })
    }).toPass({ timeout: 40_000 })
  })
