import { expect, openHome, test } from '../shopper'

test('the shop of one store begins with the nearest, and all tabs follow the choice of another', async ({
  page,
  sandbox,
}) => {
  await sandbox.answer({
    path: '/membra-web/frontapi/common/appinfo/get',
    reply: { code: '0', data: { domainMode: 2 } },
  })
  await openHome(page)
  const home = page.locator('[data-page=Index]')
  await home.getByRole('button', { name: '店铺: Lumeno自营旗舰店' }).tap()
  await page.getByRole('button', { name: /果园里鲜果旗舰店/ }).tap()
  await expect(home.getByRole('button', { name: '店铺: 果园里鲜果旗舰店' })).toBeVisible()
  await expect(home.getByText(/^果园里 /).first()).toBeVisible()
  await expect(home.getByText(/^花间集 /)).toHaveCount(0)

  await page.getByRole('navigation').getByText('分类').tap()
  const category = page.locator('[data-page=Category]')
  await category
    .getByRole('button', { name: /果园里 / })
    .first()
    .tap()
  await expect(page.locator('[data-page=ProductDetail]')).toBeVisible()
})
