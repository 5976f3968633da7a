/*
 * Buys two goods in a store by typing in their barcodes, from choosing the store to paying, and
 * checks that the order is listed as completed. The goods and the store are taken from the
 * sandbox's own data, so the expected names and barcodes follow that data. The steps build on each
 * other: the cart needs the chosen store, and the payment needs the filled cart.
 */
import { barcodeOf } from '../../sandbox/services/product/info'
import { nearbyProducts, priceOf, storeById } from '../../sandbox/world'
import { expect, recordToasts, pageNamed, test, topPageName } from '../shopper'

const [apples, lemons] = nearbyProducts.filter((product) => priceOf(product, product.skus[0]).stock)
const shop = storeById(apples.storeId)!

test('goods whose barcodes are entered in a store are paid in the app, and the order is completed at once', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  await page.goto('/#/scan-shopping/index')

  // The shopper has to choose the store before shopping.
  await page.getByRole('button', { name: shop.name }).tap()
  const home = pageNamed(page, 'MyScanShoppingIndex')
  await expect(home.getByText(shop.name)).toBeVisible()
  await expect(home.getByRole('button', { name: '开始购物' })).toBeHidden()

  await home.getByText('点击手工输入商品条形码').tap()
  const toasts = await recordToasts(page)
  const field = page.getByPlaceholder('请输入商品条形码')
  // Each row holds the code, the message and the text left in the field. Both accepted codes give
  // the same message, so the emptied field is what shows that the second one was taken.
  for (const [code, message, left] of [
    ['6900000000000', '未找到该商品', '6900000000000'],
    [barcodeOf(apples.skus[0]), '商品已成功加入购物车!', ''],
    [barcodeOf(lemons.skus[0]), '商品已成功加入购物车!', ''],
  ]) {
    await field.fill(code)
    await page.getByRole('button', { name: '确认' }).tap()
    await expect.poll(toasts).toContain(message)
    await expect(field).toHaveValue(left)
  }
  await page.goBack()
  await expect(home.locator('.badge__value')).toHaveText('2')

  await home.getByRole('button', { name: '购物车' }).tap()
  const cart = pageNamed(page, 'ScanShoppingCart')
  await expect(cart.locator('.cart-line')).toHaveCount(2)
  // Two lines of one piece each become 2 + 1 = 3 pieces.
  await cart.getByRole('button', { name: '增加' }).first().tap()
  await expect(cart.getByText('去结算(3)')).toBeVisible()
  // Deselects the apples and selects them again, after which the count in the button must be back
  // at 3.
  await cart.getByRole('checkbox', { name: apples.name }).tap()
  await cart.getByRole('checkbox', { name: apples.name }).tap()
  await cart.getByRole('button', { name: '去结算(3)' }).tap()
  await page.waitForTimeout(500) // shoppers don't tap faster than this
  await page.getByText('提交订单').tap()
  await page.getByRole('button', { name: /^微信支付 ¥/ }).tap()
  // Delays the order's details. The shopper must still get to the right list of orders.
  await sandbox.planResponse({ path: '/oms-api/frontapi/myorder/detail/get', delay: 3000, times: 9 })
  await page.getByRole('button', { name: '支付成功' }).tap()
  await page.getByRole('button', { name: '完成' }).tap()
  await expect.poll(() => topPageName(page)).toBe('MyOrderList')
  await expect(pageNamed(page, 'MyOrderList')).toContainText(`${shop.name}已完成`)
})
