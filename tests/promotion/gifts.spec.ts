import { expect, openHome, test } from '../shopper'

test('add-on goods are chosen, found again and given up', async ({ page, sandbox }) => {
  await openHome(page)
  await sandbox.logIn(page, undefined, true)
  const open = () =>
    page.evaluate(
      () => void (window as any).$utils.router.push({ name: 'HermesExchange', params: { hermesId: 1600001 } }),
    )
  const addOns = page.locator('[data-page=HermesExchange]')
  const sponge = addOns.getByRole('checkbox', { name: /洗碗海绵擦/ })
  const chopsticks = addOns.getByRole('checkbox', { name: /鸡翅木筷子/ })
  const save = addOns.getByRole('button', { name: '确定' })

  await open()
  await sponge.tap()
  await chopsticks.tap()
  await addOns.getByRole('button', { name: '增加' }).first().tap()
  await expect(addOns).toContainText('已换购 3 件')
  await addOns.getByRole('checkbox', { name: /香薰蜡烛/ }).tap()
  await expect(page.getByText('最多只可选择2种商品哦~')).toBeVisible()
  await save.tap()
  await expect(addOns).toHaveCount(0)

  await open()
  await expect(sponge).toBeChecked()
  await expect(chopsticks).toBeChecked()
  await expect(addOns).toContainText('已换购 3 件')
  await page.waitForTimeout(500)
  await sponge.tap()
  await chopsticks.tap()
  await save.tap()
  await expect(addOns).toHaveCount(0)
  const sent = await sandbox.requests('/frontier-trade-web/frontapi/cart/gift/edit/update')
  expect(sent.at(-1)!.body.exchangeList).toEqual([])
})
