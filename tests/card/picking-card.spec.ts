/*
 * Buys a picking card, binds it to the account and exchanges it in the checkout while the reply to
 * the order is lost. After a reload the app must find its way to the success page without a second
 * tap, and the card must have moved to the used ones.
 */
import { expect, loseResponse, pageNamed, test, topPageName } from '../shopper'
import { placeOrder } from '../order/place-order'

test('a picking card is exchanged for its goods once despite a lost response, and is then listed as used', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  const { orderCode } = await placeOrder(page, { 黄油曲奇提货卡: 1 })
  await sandbox.press('orders', orderCode, '付款')
  await page.goto(`/#/my-cami/list?orderCode=${orderCode}&isPicking=1`)
  await page.getByRole('button', { name: '绑定到当前账号' }).tap()
  await page.getByRole('button', { name: '确认绑定' }).tap()
  await expect(page.getByText('已绑定')).toBeVisible()

  await page.goto('/#/my-picking-card/index')
  const cards = pageNamed(page, 'MyPickingCardIndex')
  await cards.getByRole('button', { name: '提货' }).tap()
  const checkout = pageNamed(page, 'OrderConfirm')
  await expect(checkout.getByText('黄油曲奇礼盒')).toBeVisible()
  const submission = /checkout\/submitorder/
  await loseResponse(page, submission)
  // The wait starts before the tap, since a failure that came earlier would be missed. The reload
  // must come after it, or it would interrupt the submission itself.
  const failedRequest = page.waitForEvent('requestfailed', (request) => submission.test(request.url()))
  await checkout.getByRole('button', { name: '提交订单' }).tap()
  await failedRequest
  await page.reload()
  await expect.poll(() => topPageName(page)).toBe('OrderConfirmPaySuccess')
  await page.goto('/#/my-picking-card/index')
  await expect(cards.getByText('可用提货卡(0)', { exact: true })).toBeVisible()
  await cards.getByText('不可用提货卡(1)').tap()
  await expect(cards.getByText('黄油曲奇礼盒')).toBeVisible()
  await expect(cards.getByRole('button', { name: '提货' })).toHaveCount(0)
})
