/*
 * Puts a chair in the cart, adds goods that the cart offers along with it, and checks the total
 * after each accepted choice. The first test works on the sandbox's own offers and goes the whole
 * way: choose, be refused, save, and take the goods out again. The second plans the offers itself,
 * so that one step can drop out of the list between two refusals. Both start waiting for the
 * reloaded offers before they tap the button, since a quick response would otherwise be missed.
 */
import { priceOf, products } from '../../sandbox/world'
import { expect, pageNamed, postToServer, test } from '../shopper'

test('add-on goods can be added to the cart and its total, and removed again', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { hasAddresses: true })
  // Goods in a flash sale don't count towards add-ons. So this finds a chair that isn't in a flash sale at this hour.
  const [chair] = products.find((product) => {
    // Only a product's first SKU is judged, and it is also the one that goes into the cart. The
    // region matches the address in the cart request below.
    const { sale, promotion, stock } = priceOf(product, product.skus[0], 310115)
    return product.storeId === 1008 && sale > 99 && sale < 900 && !promotion && stock > 0
  })!.skus
  const detail = { storeMpId: chair.id, num: 1 }
  await postToServer(page, '/frontier-trade-web/frontapi/cart/add/update', {
    addAddress: { regionCode: 310115 },
    detail,
  })
  await page.goto('/#/cart')

  const cart = pageNamed(page, 'Cart')
  const total = cart.locator('.settle-bar__row')
  const addOns = pageNamed(page, 'HermesExchange')
  const sponge = addOns.getByRole('checkbox', { name: /洗碗海绵擦/ })
  const chopsticks = addOns.getByRole('checkbox', { name: /鸡翅木筷子/ })
  const save = addOns.getByRole('button', { name: '确定' })

  await cart.getByRole('button', { name: '去换购' }).tap()
  await sponge.tap()
  await chopsticks.tap()
  await addOns.getByRole('button', { name: '增加' }).first().tap()
  await expect(addOns).toContainText('已换购 3 件')
  // The choice holds three pieces by now, but two kinds. So the refusal of a third kind shows that
  // kinds are counted.
  await addOns.getByRole('checkbox', { name: /香薰蜡烛/ }).tap()
  await expect(page.getByText('最多只可选择2种商品哦~')).toBeVisible()

  // After a refusal, the app loads the current offers, and keeps the shopper's choice.
  const path = '/frontier-trade-web/frontapi/cart/gift/edit/update'
  await sandbox.planResponse({ path, reply: { code: '1', message: '系统繁忙' } })
  const offers = page.waitForResponse('**/cart/exchange/hermes/list*')
  await save.tap()
  await offers
  await expect(addOns).toContainText('已换购 3 件')
  await save.tap()
  // Two pieces at 1.9 and one at 9.9 add 13.70 to the chair's price.
  await expect(total).toContainText((chair.price + 2 * 1.9 + 9.9).toFixed(2))

  await cart.getByRole('button', { name: '去换购' }).tap()
  await expect(sponge).toBeChecked()
  await expect(chopsticks).toBeChecked()
  await expect(addOns).toContainText('已换购 3 件')
  await sponge.tap()
  await chopsticks.tap()
  await save.tap()
  await expect(total).toContainText(chair.price.toFixed(2))
  await expect(cart.locator('.cart-store').getByText('洗碗海绵擦')).toHaveCount(0)
})

test('if the choice of add-on goods is refused, it stays ticked in the updated list', async ({ page, sandbox }) => {
  const path = '/frontier-trade-web/frontapi/cart'
  const addOn = { mpId: 5, mpName: '洗碗海绵擦', changeBuyPrice: 1.9, availableQuantity: 9 }
  const soldOut = { ...addOn, mpId: 6, mpName: '香薰蜡烛', availableQuantity: 0 }
  // Both steps offer the same `mpId`, so only `refId`, 1 or 2, tells the two offers apart.
  const steps = ['满100元', '满200元'].map((tagDesc, index) => ({
    tagDesc,
    exchangeList: [{ ...addOn, refId: index + 1 }, soldOut],
  }))
  // One list for opening the page and one for the reload after each refusal. The last list lacks
  // the first step.
  for (const hermesList of [steps, steps, steps.slice(1)])
    await sandbox.planResponse({ path: `${path}/exchange/hermes/list`, reply: { code: '0', data: { hermesList } } })
  await sandbox.planResponse({ path: `${path}/gift/edit/update`, reply: { code: '1', message: '系统繁忙' }, times: 2 })
  await sandbox.logIn(page)
  await page.goto('/#/hermes/exchange?hermesId=7')
  const boxes = page.getByRole('checkbox', { disabled: false })
  await expect(page.getByText('所在地区暂时无货')).toHaveCount(2)
  await boxes.last().tap()
  for (const left of [2, 1]) {
    const offers = page.waitForResponse('**/exchange/hermes/list*')
    await page.getByRole('button', { name: '确定' }).tap()
    await offers
    await expect(boxes).toHaveCount(left)
    await expect(page.getByText('已换购 1 件')).toBeVisible()
    await expect(boxes.last()).toBeChecked()
  }
})
