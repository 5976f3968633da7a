/*
 * Checks the countdowns of unpaid orders by moving Playwright's fake clock forward, first within
 * the time allowed for payment, then past it.
 */
import { expect, test } from '../shopper'
import { placeOrder } from './place-order'

test('after the phone has slept, unpaid orders show the right time left, and those that expire together reload the list once', async ({
  page,
  sandbox,
}) => {
  // Must come before the app loads, so that its dates and timers run on the fake clock.
  await page.clock.install()
  await sandbox.logIn(page, { hasAddresses: true })
  for (let order = 0; order < 5; order++) await placeOrder(page, { 手工拉面: 1 })

  await page.goto('/#/my-order/list?status=1010')
  const clocks = page.getByRole('tabpanel', { name: '待付款' }).getByRole('timer')
  await expect(clocks).toHaveCount(5)
  const readSecondsLeft = async () =>
    (await clocks.allTextContents()).map((text) => {
      // Takes the last two numbers of the text: 29:45 gives 60 * 29 + 45 = 1785 seconds.
      const [minutes, seconds] = text.match(/\d+/g)!.slice(-2).map(Number)
      return 60 * minutes + seconds
    })
  const before = await readSecondsLeft()
  await page.clock.fastForward('10:00')
  const largestDeviation = async () => {
    const after = await readSecondsLeft()
    // Ten minutes later, 1785 should have become 1185, a deviation of 0.
    return Math.max(...before.map((left, index) => Math.abs(left - 600 - after[index])))
  }
  await expect.poll(largestDeviation).toBeLessThan(8) // allows some seconds, since a slow machine may still be sliding the page in

  const list = '/oms-api/frontapi/myorder/query/list'
  const requestCount = (await sandbox.requests(list)).length
  await page.clock.fastForward('25:00')
  await page.clock.runFor(5000)
  // Five orders have run out, yet one more request is expected, and none after it.
  await expect.poll(async () => (await sandbox.requests(list)).length).toBe(requestCount + 1)
  await page.clock.runFor(5000)
  expect((await sandbox.requests(list)).length).toBe(requestCount + 1)
})
