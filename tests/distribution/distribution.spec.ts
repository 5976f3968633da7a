import { ask, expect, openHome, pageNamed, pagesOf, test } from '../shopper'

test('an accepted application opens the centre in its own place', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await page.goto('/#/my-distribution/apply')
  const application = pageNamed(page, 'MyDistributionApply')
  await application.getByRole('button', { name: '申请成为分销员' }).tap()
  await expect(application.getByText('申请中')).toBeVisible()

  const { id } = await ask(page, '/crm-web/frontapi/member/info/get')
  await sandbox.press('distributorApplications', id, '通过')
  await openHome(page)
  await page.goto('/#/my-distribution/apply')
  const centre = pageNamed(page, 'MyDistributionCenter')
  await expect(centre.getByText('0.00')).toHaveCount(4)
  await centre.getByRole('button', { name: '返回' }).tap()
  await expect.poll(() => pagesOf(page)).toEqual(['Mine'])

  await page.goto('/#/my-distribution/customer')
  const customers = pageNamed(page, 'MyDistributionCustomer')
  await customers.getByRole('tab', { name: '分销员列表' }).tap()
  await expect(customers.getByText('暂无分销员')).toBeVisible()
})
