import { expect, openHome, test } from '../shopper'

test('the points that came and went add up to the balance, each line once', async ({ page, sandbox }) => {
  await openHome(page)
  await sandbox.logIn(page, '13800000000')
  await page.goto('/#/my-integral/detail')
  const flow = page.locator('[data-page=MyIntegralDetail]')
  const balance = Number(await flow.locator('.account-head__figure').textContent({ timeout: 15_000 }))
  expect(balance).toBeGreaterThan(0)

  const sums: number[] = []
  for (const tab of ['积分收入', '积分支出']) {
    await flow.getByRole('tab', { name: tab }).tap()
    const pane = flow.getByRole('tabpanel', { name: tab })
    await expect(async () => {
      await pane.locator('time').last().scrollIntoViewIfNeeded()
      await expect(pane.getByText('没有更多了')).toBeVisible({ timeout: 500 })
    }).toPass({ timeout: 30_000 })
    const amounts = await pane.locator('.account-row__amount').allTextContents()
    sums.push(amounts.reduce((sum, amount) => sum + Number(amount), 0))
  }
  expect(sums[0]).toBeGreaterThan(0)
  expect(sums[1]).toBeLessThan(0)
  expect(sums[0] + sums[1]).toBe(balance)
})
