import { goodsNamed } from '../../sandbox/world/goods/goods'
import { expect, noteToasts, openHome, pagesOf, test } from '../shopper'

const calls = '/frontier-trade-web/frontapi/checkout'
const fruit = goodsNamed('徐闻凤梨')

test('a product is bought from its page: a lost answer and two quick taps make one order', async ({
  page,
  sandbox,
}) => {
  await openHome(page)
  await sandbox.logIn(page, undefined, true)
  await page.evaluate((mpId) => {
    void (window as any).$utils.router.push({ name: 'ProductDetail', params: { mpId } })
  }, fruit.skus[0].id)
  await page.locator('[data-page=ProductDetail]').getByRole('button', { name: '立即购买' }).tap()
  await page.getByRole('dialog').getByRole('button', { name: '立即购买' }).tap()

  const checkout = page.locator('[data-page=OrderConfirm]')
  await checkout.getByText('世纪大道100号12楼').tap()
  await page.locator('[data-page=MyAddress]').getByText('天平路320弄6号502室').tap()
  await expect(checkout).toContainText('天平路320弄6号502室')
  await checkout.getByPlaceholder('给商家留言').fill('放在门口')

  const toasts = await noteToasts(page)
  const submit = checkout.getByRole('button', { name: '提交订单' })
  await sandbox.answer({ path: `${calls}/submitorder/post`, fails: true })
  await submit.tap()
  await expect.poll(toasts).toContain('网络不给力')
  await sandbox.answer({ path: `${calls}/submitorder/post`, delay: 800 })
  await submit.dblclick()

  // Back leads to the product, not to what is bought already.
  await expect.poll(() => pagesOf(page)).toEqual(['Index', 'ProductDetail', 'OrderConfirmCashier'])
  const [note] = await sandbox.requests(`${calls}/user/remark/update`)
  expect(note.body.note).toBe('放在门口')
  const sent = await sandbox.requests(`${calls}/submitorder/post`)
  expect(sent).toHaveLength(2)
  expect(new Set(sent.map(({ body }) => body.sessionId)).size).toBe(1)
})
