/*
 * Drives the ways in which goods of an earlier order get back into the cart: the whole order, a
 * single product, and a set whose parts are chosen anew. The tests place an order, move it on with
 * sandbox.press and then tap through the page. Where timing matters, holdRequests keeps the app
 * waiting for a reply until the returned function is called, so that a second tap or another
 * dialog falls into that gap. Results are read both from the page and from the requests that the
 * sandbox recorded.
 */
import { productByName } from '../../sandbox/world/goods/goods'
import { expect, holdRequests, recordToasts, openPage, namesOfOpenPages, test, topPageName } from '../shopper'
import { placeOrder, placePurchase } from './place-order'

const [noodles, chopsticks] = ['手工拉面', '鸡翅木筷子']
const againPath = '/frontier-trade-web/frontapi/cart/again/update'

test('buying an order again leaves out goods that are no longer sold, and adds the others to the cart once', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  const { orderCode } = await placeOrder(page, { [noodles]: 1, [chopsticks]: 1 })
  await sandbox.press('orders', orderCode, '付款')
  await page.goto('/#/my-order/list?status=1050')
  await expect(page.getByRole('article')).toContainText('待发货')
  const left = { storeMpId: 1, picUrl: '', num: 2 }
  const invalidItemList = [
    { ...left, status: 1, chineseName: '旧茶壶' },
    { ...left, status: 2, chineseName: '限量茶杯' },
  ]
  // This reply makes the app ask before it goes on. The dialog lists the item of status 1 under
  // 失效商品 and that of status 2 under 限购商品. The order's real goods aren't among them, so they are
  // the ones expected in the cart later.
  await sandbox.planResponse({ path: againPath, reply: { code: '0', data: { invalidType: 1, invalidItemList } } })

  // Opens the order's page twice above the list. Only the tapped button may have an effect.
  const top = page.locator('.page').last()
  const countDetailPages = async () => (await namesOfOpenPages(page)).filter((name) => name === 'MyOrderDetail').length
  // Waiting for each copy matters because the locator `top` is evaluated anew at each use: until
  // the second copy is open, it would point to the first.
  for (const depth of [1, 2]) {
    await openPage(page, 'MyOrderDetail', { orderCode })
    await expect.poll(countDetailPages).toBe(depth)
    await expect(top.getByRole('heading', { name: '待发货' })).toBeVisible()
  }
  await top.getByRole('button', { name: '再次购买' }).tap()
  const dialog = page.getByRole('dialog', { name: '以下商品暂时无法购买，将加车其余商品' })
  await expect(dialog).toContainText(/失效商品:\s*旧茶壶\s*x2\s*限购商品:\s*限量茶杯/)
  // Held only after the first reply has opened the dialog. The confirmed request then stays
  // pending, which leaves time to tap the busy button again.
  const respond = await holdRequests(page, againPath)
  await dialog.getByRole('button', { name: '确认' }).tap()
  await expect(dialog).toBeHidden()
  await expect(top.getByRole('button', { name: '再次购买' })).toHaveAttribute('aria-busy')
  await top.getByRole('button', { name: '再次购买' }).tap()
  respond()

  await expect.poll(() => topPageName(page)).toBe('Cart')
  for (const name of [noodles, chopsticks])
    await expect(page.getByText(name).filter({ visible: true }).first()).toBeVisible()
  // The first request has no processType, the confirmed one has 2. A third entry would mean that
  // the tap on the busy button or the other copy of the page had sent a request, too.
  const requests = await sandbox.requests(againPath)
  expect(requests.map(({ body }) => [body.orderCode, body.processType])).toEqual([
    [orderCode, undefined],
    [orderCode, 2],
  ])
})

test('while an order is being added to the cart, its other buttons work, and their dialogs stay open', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  const { orderCode } = await placeOrder(page, { [noodles]: 1 })
  await sandbox.press('orders', orderCode, '付款', '发货', '完成')
  await page.goto('/#/my-order/list')
  const order = page.getByRole('article', { includeHidden: true })
  // The busy state is read again while the delete dialog is open, and the list behind it may then
  // be hidden from role queries. Without includeHidden, the button might not be found.
  const again = order.getByRole('button', { name: '再次购买', includeHidden: true })
  const dialog = page.getByRole('dialog', { name: '确认删除此订单' })
  const toasts = await recordToasts(page)
  const respond = await holdRequests(page, againPath)
  await again.tap()
  await order.getByRole('button', { name: '更多' }).tap()
  await page.getByText('删除订单').tap()
  await expect(dialog).toBeVisible()
  // The reply arrives only now that the delete dialog is open, so the later check proves that a
  // finished purchase doesn't close it.
  respond()
  await expect.poll(toasts).toContain('商品已加入购物车')
  await expect(again).not.toHaveAttribute('aria-busy')
  await expect(dialog).toBeVisible()
  expect(await sandbox.requests(againPath)).toMatchObject([{ body: { orderCode } }])
})

test('a product of an order goes into the cart by one tap, and its button shows that this is under way', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  const { orderCode } = await placeOrder(page, { [noodles]: 1 })
  await sandbox.press('orders', orderCode, '付款')
  await page.goto(`/#/my-order/detail?orderCode=${orderCode}`)
  const button = page.getByRole('button', { name: '加入购物车' }).first()
  const respond = await holdRequests(page, 'cart/add/update')
  await button.tap()
  await expect(button).toHaveAttribute('aria-busy')
  // Falls into the time when the first request is held. The single recorded request at the end
  // shows that this tap had no effect.
  await button.tap()
  respond()
  await expect(page.getByText('添加成功~')).toBeVisible()
  await expect(button).not.toHaveAttribute('aria-busy')
  expect(await sandbox.requests('/frontier-trade-web/frontapi/cart/add/update')).toHaveLength(1)
})

test('adding a set from an order to the cart lets the shopper choose its parts again', async ({ page, sandbox }) => {
  const [set, ...parts] = ['自选零食大礼包', '蒜香花生米', '海苔仙贝', '缤纷棒棒糖']
  const onePieceOf = (name: string) => ({ storeMpId: productByName(name).skus[0].id, num: 1 })
  await sandbox.logIn(page, { hasAddresses: true })
  const mpList = [{ ...onePieceOf(set), children: parts.map(onePieceOf) }]
  const { orderCode } = await placePurchase(page, { businessType: 10, mpList })
  await sandbox.press('orders', orderCode, '付款')
  await page.goto(`/#/my-order/detail?orderCode=${orderCode}`)

  await page.getByRole('button', { name: '加入购物车' }).tap()
  const sheet = page.getByRole('dialog', { name: '选择商品规格' })
  // The parts bought before aren't ticked in advance: a tap on a ticked box would clear it.
  for (const part of parts) await sheet.getByRole('checkbox', { name: part }).tap()
  await sheet.getByRole('button', { name: '加入购物车' }).tap()
  await expect(sheet).toBeHidden()
  await page.goto('/#/cart')
  for (const name of [set, ...parts]) await expect(page.getByText(name).first()).toBeVisible()
})
