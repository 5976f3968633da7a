import { expect, openHome, test } from '../shopper'
import { goodsNamed } from '../../sandbox/world/goods/goods'

const name = '直筒牛仔裤'

test('an order that waits for its payment is cancelled in the list', async ({ page, sandbox }) => {
  await openHome(page)
  await page.waitForFunction(() => '$utils' in window)
  await sandbox.logIn(page, undefined, true)
  const orderCode = await page.evaluate(async (storeMpId) => {
    const { minRequest } = (window as any).$utils
    const checkout = '/frontier-trade-web/frontapi/checkout'
    const purchase = { businessType: 10, mpList: [{ storeMpId, num: 1 }] }
    const { sessionId } = (await minRequest.post(`${checkout}/initorder/post`, purchase)).data
    return (await minRequest.post(`${checkout}/submitorder/post`, { sessionId })).data.orderCode
  }, goodsNamed(name).skus[0].id)

  await page.goto('/#/my-order/list?status=1010')
  const order = page.getByRole('tabpanel', { name: '待付款' }).getByRole('article').filter({ hasText: name })
  await order.getByRole('button', { name: '取消订单' }).tap()
  const question = page.getByRole('dialog', { name: '取消订单' })
  await question.getByRole('button', { name: '确定取消' }).tap()
  await expect(page.getByText('请选择取消原因')).toBeVisible()
  await question.getByText('不想买了').tap()
  await question.getByRole('button', { name: '确定取消' }).tap()
  await expect(order).toHaveCount(0)
  const cancelled = await sandbox.requests('/oms-api/frontapi/myorder/order/cancel/update')
  expect(cancelled.map(({ body }) => body.orderCode)).toEqual([orderCode])

  await page.getByRole('tab', { name: '已取消' }).tap()
  await expect(page.getByRole('tabpanel', { name: '已取消' }).getByText(name).first()).toBeVisible()
})
