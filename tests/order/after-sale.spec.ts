import {
  getFromServer,
  expect,
  holdRequests,
  recordToasts,
  pageNamed,
  namesOfOpenPages,
  topPageQuery,
  postToServer,
  test,
  topPageName,
} from '../shopper'
import { placeOrder } from './place-order'

const [noodles, pan] = ['手工拉面', '麦饭石不粘平底锅']
const path = '/oms-api/frontapi/myreverseordercenter'

test('a return leaves out goods that were returned on another phone, and both refunds add up to the order’s total', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  const { orderCode, orderAmount } = await placeOrder(page, { [noodles]: 3, [pan]: 1 })
  await sandbox.press('orders', orderCode, '付款')

  await page.goto(`/#/my-order/detail?orderCode=${orderCode}`)
  await page.getByRole('button', { name: '申请售后' }).last().tap()
  await page.getByRole('checkbox', { name: '全选' }).tap()
  await page.getByRole('button', { name: '申请售后' }).last().tap()
  await page.getByRole('button', { name: /仅退款/ }).tap()
  const form = page.locator('.page').last()
  await expect(form.getByText('含运费')).toBeVisible()
  await form.getByText('货物状态').first().tap()
  await page.getByRole('dialog').getByRole('button', { name: '未收到货' }).tap()
  await form.getByText('售后原因').first().tap()
  await page.getByRole('dialog', { name: '申请原因' }).getByText('不想要了').tap()
  for (const change of ['减少', '增加']) await form.getByRole('button', { name: change, exact: true }).first().tap()
  await expect(form.getByText('修改'), 'what isn’t sent is paid back whole').toHaveCount(0)
  await expect(form.getByText('预计退款')).toContainText(orderAmount.toFixed(2))

  const goods = await getFromServer(page, `${path}/available/product/list`, { orderCode, type: 1 })
  const noodleLine = goods.find(({ productCname }: { productCname: string }) => productCname.includes(noodles))
  const itemList = [{ soItemId: noodleLine.id, returnProductItemNum: 3, returnReason: 1 }]
  const [other] = await postToServer(page, `${path}/order/return/add`, { orderCode, type: 1, itemList })

  await form.getByRole('button', { name: /申请售后/ }).tap()
  const change = page.getByRole('dialog', { name: '物流变更' })
  await expect(change).toContainText(noodles)
  await expect(change).not.toContainText(pan)
  await change.getByRole('button', { name: '确定' }).tap()
  await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index', 'MyOrderDetail', 'MyOrderSellDetail'])
  const { id } = await topPageQuery(page)

  for (const one of [id, other]) await sandbox.press('returns', one, '同意', '退款')
  const records = await Promise.all([id, other].map((id) => getFromServer(page, `${path}/order/return/get`, { id })))
  expect(records.map(({ freight }) => freight)).toEqual([0, 8])
  const refunded = records.reduce(
    (sum, { actualUnionReturnAmount, freight }) => sum + actualUnionReturnAmount + freight,
    0,
  )
  expect(refunded).toBeCloseTo(orderAmount)

  await page.getByRole('button', { name: '返回' }).last().tap()
  await expect(page.getByRole('heading', { name: '已取消' })).toBeVisible()
})

test('returning a whole order needs only one reason, and creates a return for each store', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  const { orderCode } = await placeOrder(page, { [noodles]: 1, [pan]: 1, 直筒牛仔裤: 1 })
  await sandbox.press('orders', orderCode, '付款')
  const lines = await getFromServer(page, `${path}/available/product/list`, { orderCode, type: 1 })
  const soItemId = lines.map(({ id }: { id: number }) => id).join()
  await page.goto(`/#/my-order/refund-only?orderCode=${orderCode}&soItemId=${soItemId}&type=1`)
  const form = pageNamed(page, 'MyOrderRefundOnly')
  const chooseOption = async (row: string, option: string, index = 0) => {
    await form.getByText(row).nth(index).tap()
    await page.getByRole('dialog').getByText(option).tap()
  }
  await chooseOption('售后原因', '商品缺货', 1)
  await chooseOption('售后原因', '其他')
  await chooseOption('售后原因', '不想要了')
  await chooseOption('货物状态', '未收到货')
  await form.getByRole('button', { name: /申请售后/ }).tap()
  await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index', 'MyOrderSellCenter'])
  await expect(page.getByRole('article')).toHaveCount(new Set(lines.map(({ storeId }: any) => storeId)).size)
  const [{ body }] = await sandbox.requests(`${path}/order/return/add`)
  expect(body.itemList).toMatchObject([{ returnReason: 1 }, { returnReason: 2 }, { returnReason: 1 }])

  const records = await getFromServer(page, `${path}/query/list`, { page: 1, limit: 3, soReturnStatus: 1 })
  for (const { id, applyUnionReturnAmount: asked, freight } of records) {
    await page.goto(`/#/my-order/sell-detail?id=${id}`)
    await pageNamed(page, 'MyOrderSellDetail').getByRole('button', { name: '修改申请' }).tap()
    await expect(form.getByText('预计退款'), 'each store returns its own freight').toContainText(
      `¥${(asked + freight).toFixed(2)}(${freight ? '含运费8.00元' : '不含运费'})`,
    )
  }
})

test('a refund includes the points and the gift only if it is a full refund', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { hasAddresses: true })
  const { orderCode } = await placeOrder(page, { [noodles]: 1 })
  await sandbox.press('orders', orderCode, '付款', '发货', '完成')
  const alterResponse = (call: string, change: (data: any) => void) =>
    page.route(`**${call}*`, async (route) => {
      const response = await route.fetch()
      const json = await response.json()
      change(json.data)
      await route.fulfill({ response, json })
    })
  await alterResponse('/available/product/list', ([line]) => (line.productPricePoint = 1250))
  await alterResponse('/myorder/detail/get', ({ orders: [{ items }] }) =>
    items.push({ ...items[0], soItemId: 7, productSaleType: 4 }),
  )
  const [{ id }] = await getFromServer(page, `${path}/available/product/list`, { orderCode, type: 2 })
  await page.goto(`/#/my-order/refund-only?orderCode=${orderCode}&soItemId=${id}&type=2`)
  const form = pageNamed(page, 'MyOrderRefundOnly')
  const sum = form.getByText('预计退款')
  const gift = form.getByText('赠品信息')
  for (const [typed, isAll] of [
    ['8', false],
    ['999', true],
  ] as const) {
    await form.getByText('修改', { exact: true }).tap()
    await form.locator('input:focus').fill(typed)
    await form.locator('input:focus').blur()
    await expect(sum).toContainText(isAll ? '1250积分' : '预计退款 :¥8.00')
    await expect(gift).toHaveCount(Number(isAll))
  }
})

test('if the goods are sent while a refund is being filled in, the form asks for a reason that fits sent goods', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  const { orderCode } = await placeOrder(page, { [noodles]: 2 })
  await sandbox.press('orders', orderCode, '付款')
  await page.goto(`/#/my-order/detail?orderCode=${orderCode}`)
  await page.getByRole('button', { name: '申请售后' }).last().tap()
  await page.getByRole('button', { name: /仅退款/ }).tap()
  const form = page.locator('.page').last()
  const chooseOption = async (row: string, option: string) => {
    await form.getByText(row).first().tap()
    await page.getByRole('dialog').getByText(option).tap()
  }
  await chooseOption('货物状态', '未收到货')
  await chooseOption('售后原因', '不想要了')
  await form.getByRole('textbox').last().fill('买错了')
  await expect(form.getByText('含运费8.00元')).toBeVisible()
  await form.getByRole('button', { name: '减少' }).tap()

  await sandbox.press('orders', orderCode, '发货')
  const send = form.getByRole('button', { name: /申请售后/ })
  await send.tap()
  await page.getByRole('dialog').filter({ hasText: '商品已发货' }).getByRole('button', { name: '确认' }).tap()
  await expect(form.getByText('预计退款'), 'for one of them, as before').toContainText(/22\.80.*不含运费/)
  await expect(form.getByText('不想要了')).toHaveCount(0)
  await chooseOption('售后原因', '未收到货或少件')
  await send.tap()
  await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index', 'MyOrderDetail', 'MyOrderSellDetail'])
  const record = await getFromServer(page, `${path}/order/return/get`, { id: (await topPageQuery(page)).id as number })
  expect(record).toMatchObject({ type: 2, returnRemark: '买错了', returnReasonIdStr: '未收到货或少件' })
})

for (const direction of ['on', 'back'])
  test(`if nothing is left to return, a single dialog says so when the shopper goes ${direction}`, async ({
    page,
    sandbox,
  }) => {
    await sandbox.logIn(page, { hasAddresses: true })
    const { orderCode } = await placeOrder(page, { [noodles]: 1, 徐闻凤梨: 1 })
    await sandbox.press('orders', orderCode, '付款')
    await page.goto(`/#/my-order/detail?orderCode=${orderCode}`)
    await page.getByRole('button', { name: '申请售后' }).last().tap()
    const choice = pageNamed(page, 'MyOrderProductChoose')
    await choice.getByText('全选').tap()
    await choice.getByRole('button', { name: '申请售后' }).tap()
    const refund = page.getByRole('button', { name: /仅退款/ })
    await refund.waitFor()
    if (direction === 'back') {
      await refund.tap()
      await expect(page.getByText('预计退款')).toBeVisible()
    }

    const lines = await getFromServer(page, `${path}/available/product/list`, { orderCode, type: 1 })
    const itemList = lines.map(({ id }: { id: string }) => ({ soItemId: id, returnProductItemNum: 1, returnReason: 1 }))
    await postToServer(page, `${path}/order/return/add`, { orderCode, type: 1, itemList })
    if (direction === 'back') await page.goBack()
    else await refund.tap()
    const dialog = page.getByRole('dialog').filter({ hasText: '暂无售后商品' })
    await dialog.getByRole('button', { name: /确认|确定/ }).tap()
    await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index', 'MyOrderDetail'])
  })

test('a return can be made and revoked, even if the service confirms both without data', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { hasAddresses: true })
  const { orderCode } = await placeOrder(page, { [noodles]: 1 })
  await sandbox.press('orders', orderCode, '付款')
  const respondWithoutData = (call: string) =>
    page.route(`**${path}/order/return/${call}`, async (route) => {
      await route.fetch()
      await route.fulfill({ json: { code: '0' } })
    })
  await Promise.all(['add', 'cancel/update'].map(respondWithoutData))

  await page.goto(`/#/my-order/detail?orderCode=${orderCode}`)
  await page.getByRole('button', { name: '申请售后' }).last().tap()
  await page.getByRole('button', { name: /仅退款/ }).tap()
  const form = page.locator('.page').last()
  await form.getByText('货物状态').tap()
  await page.getByRole('dialog').getByRole('button', { name: '未收到货' }).tap()
  const reasons = page.getByRole('dialog', { name: '申请原因' })
  // Chooses the same reason twice. The second tap on it must also close the sheet.
  for (const _ of ['first', 'again']) {
    await form.getByText('售后原因').tap()
    await reasons.getByText('不想要了').tap()
    await expect(reasons).toBeHidden()
  }
  await form.getByRole('button', { name: /申请售后/ }).tap()
  await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index', 'MyOrderDetail', 'MyOrderSellCenter'])

  const record = page.getByRole('article')
  await expect(record).toContainText('待审核')
  await record.getByRole('button', { name: '撤销申请' }).tap()
  await page.getByRole('button', { name: '确认' }).tap()
  await expect(record).toContainText('已撤销')
})

test('a return that the store has decided on meanwhile can’t be revoked, and shows its new state', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  const { orderCode } = await placeOrder(page, { [noodles]: 1 })
  await sandbox.press('orders', orderCode, '付款')
  const [line] = await getFromServer(page, `${path}/available/product/list`, { orderCode, type: 1 })
  const itemList = [{ soItemId: line.id, returnProductItemNum: 1, returnReason: 1 }]
  const [id] = await postToServer(page, `${path}/order/return/add`, { orderCode, type: 1, itemList })

  await page.goto('/#/my-order/sell-center')
  const record = page.getByRole('article')
  await record.getByRole('button', { name: '撤销申请' }).tap()
  await sandbox.press('returns', id, '同意', '退款')
  await page.getByRole('button', { name: '确认' }).tap()
  await expect(record).toContainText('退款成功')
  await expect(record.getByRole('button', { name: '撤销申请' })).toHaveCount(0)
})

test('leaving the return form stops a return whose picture is still being uploaded, but not one that was already sent', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  const { orderCode } = await placeOrder(page, { [noodles]: 1 })
  await sandbox.press('orders', orderCode, '付款')
  await page.goto(`/#/my-order/detail?orderCode=${orderCode}`)
  const form = pageNamed(page, 'MyOrderRefundOnly')
  const openAndFillForm = async () => {
    await pageNamed(page, 'MyOrderDetail').getByRole('button', { name: '申请售后' }).last().tap()
    await page.getByRole('button', { name: /仅退款/ }).tap()
    for (const [question, answer] of [
      ['货物状态', '未收到货'],
      ['售后原因', '不想要了'],
    ]) {
      await form.getByText(question).first().tap()
      await page.getByRole('dialog').getByText(answer).tap()
    }
  }
  const send = form.getByRole('button', { name: /申请售后/ })
  const sentReturnRequests = () => sandbox.requests(`${path}/order/return/add`)

  await openAndFillForm()
  await sandbox.planResponse({ path: '/social-web/frontapi/common/file/add', reply: { code: '1' } })
  const chooser = page.waitForEvent('filechooser')
  await form.getByText('添加图片').tap()
  const buffer = await page.screenshot()
  await (await chooser).setFiles({ name: 'a.png', mimeType: 'image/png', buffer })
  await expect(form.getByRole('button', { name: '点击重试' })).toBeVisible()
  const store = await holdRequests(page, '/common/file/add')
  const request = page.waitForRequest('**/common/file/add')
  await send.tap()
  await request
  await page.goBack()
  await page.getByRole('button', { name: '确认', exact: true }).tap()
  const stored = page.waitForResponse('**/common/file/add')
  store()
  await stored
  await expect(form).toHaveCount(0)
  expect(await sentReturnRequests()).toEqual([])

  while ((await namesOfOpenPages(page)).length > 2) await page.goBack()
  await openAndFillForm()
  const respond = await holdRequests(page, 'order/return/add')
  const toasts = await recordToasts(page)
  const sentRequest = page.waitForRequest('**/order/return/add')
  await send.tap()
  await sentRequest
  await page.goBack()
  // The pages for choosing the goods are skipped, since they would soon say that nothing is left to return.
  await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index', 'MyOrderDetail'])
  respond()
  await expect.poll(toasts).toContain('提交成功')
  expect(await sentReturnRequests()).toHaveLength(1)
})

test('a typed refund above the maximum is lowered first, and requested only by the next tap', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  const { orderCode } = await placeOrder(page, { [noodles]: 1 })
  await sandbox.press('orders', orderCode, '付款', '发货')
  await page.goto(`/#/my-order/detail?orderCode=${orderCode}`)
  await page.getByRole('button', { name: '申请售后' }).last().tap()
  await page.getByRole('button', { name: /仅退款/ }).tap()
  const form = pageNamed(page, 'MyOrderRefundOnly')
  for (const [question, answer] of [
    ['货物状态', '未收到货'],
    ['售后原因', '未收到货或少件'],
  ]) {
    await form.getByText(question).first().tap()
    await page.getByRole('dialog').getByText(answer).tap()
  }
  const most = (await form.getByText('最大金额为').textContent())!.split('¥')[1]
  const send = form.getByRole('button', { name: /^申请售后/ })
  const edit = form.getByRole('button', { name: '修改', exact: true })
  const toasts = await recordToasts(page)
  for (const typed of ['4163', 'Backspace']) {
    await edit.tap()
    await expect(form.getByPlaceholder('0.00')).toBeFocused()
    await (typed === '4163' ? page.keyboard.type(typed) : page.keyboard.press(typed)) // replaces the old sum, which is selected
    await send.tap()
    await expect(form.getByText('预计退款')).toContainText(most)
  }
  expect(await toasts()).toContain(`售后金额为¥${most}，请确认`)

  await edit.tap()
  await page.keyboard.type('4,5')
  await expect(form.getByText('预计退款'), 'as it is typed').toContainText('4.50')
  await page.waitForTimeout(700)
  expect(await sandbox.requests(`${path}/order/return/add`)).toEqual([])
  await send.tap()
  await expect.poll(() => topPageName(page)).toBe('MyOrderSellDetail')
  const [{ body }] = await sandbox.requests(`${path}/order/return/add`)
  expect(body.itemList).toMatchObject([{ applyUnionReturnAmount: 4.5 }])
})
