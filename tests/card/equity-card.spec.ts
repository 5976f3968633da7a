/*
 * Buys an equity card from the offer to the receipt, while the notice of payment arrives late.
 * Until the notice is there, the card still counts as unpaid and can be tapped again. Afterwards,
 * the card's page, the offers and the records must all show the purchase.
 */
import { expect, pageNamed, test, topPage } from '../shopper'

test('an equity card is bought, and then it is there with its coupons and can’t be bought again', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await page.goto('/#/my-equity-card/center')
  const centre = pageNamed(page, 'MyEquityCardCenter')
  const offer = centre.locator('article', { hasText: '悦享终身卡' })
  await offer.getByText('悦享终身卡').tap()
  await offer.getByText('卡详情').tap()
  const card = pageNamed(page, 'MyEquityCardDetail')
  const buy = card.getByRole('button', { name: '立即开通' })
  await buy.tap()

  const cashier = pageNamed(page, 'OrderConfirmCashier')
  await expect(cashier.getByRole('button', { name: '微信支付 ¥299.00' })).toBeVisible()
  // Leaving the cashier without paying must lead back to the card, where buying can start again.
  await page.goBack()
  await page.getByRole('button', { name: '确认离开' }).tap()
  await expect.poll(() => topPage(page)).toBe('MyEquityCardDetail')
  await buy.tap()
  await cashier.getByRole('button', { name: '微信支付 ¥299.00' }).tap()

  // The provider's notice to the back end is held back. A second tap on "buy" must lead to the same payment, not to a
  // new one.
  const notice = page.waitForRequest('**/payment-web/notice')
  // Only the first notice is answered here, without reaching the back end.
  await page.route('**/payment-web/notice', (route) => route.fulfill(), { times: 1 })
  await page.getByRole('button', { name: '支付成功' }).tap()
  await expect(cashier.getByText('支付结果确认中')).toBeVisible()
  await page.goBack()
  await expect(buy).toBeInViewport()
  // Delivers the same notice later. Requests through `page.request` don't pass the page's routes.
  await page.request.post('/payment-web/notice', { form: (await notice).postDataJSON() })
  await buy.tap()
  await expect.poll(() => topPage(page)).toBe('OrderConfirmPaySuccess')
  await expect(pageNamed(page, 'OrderConfirmPaySuccess').getByText('支付成功')).toBeVisible()
  await page.goBack()
  await expect(card.getByText('永久有效', { exact: true })).toBeVisible()
  await expect(buy).toBeHidden()
  await card.getByRole('button', { name: '立即领取' }).first().tap()
  await expect(card.getByRole('button', { name: '已领取' })).toBeVisible()

  await page.goBack()
  await expect(centre.getByText('消费达人卡')).toBeVisible()
  // A card that the member owns is no longer offered, while others still are.
  await expect(offer).toBeHidden()
  await centre.getByText('领卡记录').tap()
  await expect(pageNamed(page, 'MyEquityCardRecord').getByText('支付金额 299.00元')).toBeVisible()
})
