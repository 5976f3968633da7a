import type { Page } from '@playwright/test'
import {
  getFromServer,
  expect,
  holdRequests,
  loseResponse,
  recordToasts,
  openPage,
  pageNamed,
  postToServer,
  test,
  topPageName,
  type Sandbox,
} from '../shopper'
import { productByName } from '../../sandbox/world/goods/goods'
import { placeOrder } from './place-order'

const name = '手工拉面'
const { id: productId } = productByName(name)

async function placeReceivedOrder(
  page: Page,
  sandbox: Sandbox,
  otherGoods: Record<string, number> = {},
): Promise<string> {
  const { orderCode } = await placeOrder(page, { [name]: 1, ...otherGoods })
  await sandbox.press('orders', orderCode, '付款', '发货', '完成')
  return orderCode
}

test.beforeEach(async ({ page, sandbox }) => {
  await sandbox.logIn(page, { hasAddresses: true })
})

test('a buyer can review a product and add to the review later, even if responses get lost', async ({
  page,
  sandbox,
}) => {
  await placeReceivedOrder(page, sandbox)
  await page.goto('/#/my-comment/center')
  const row = page.getByRole('article').filter({ hasText: name })
  await row.getByRole('button', { name: '评价' }).tap()

  const form = page.locator('.page').last()
  await form.getByRole('button', { name: '3星' }).first().tap()
  await expect(form.getByText('一般')).toBeVisible()
  await form.getByRole('textbox').fill('面很筋道，汤料少了点')
  for (const data of [{}, { filePath: '/films/7' }])
    await sandbox.planResponse({ path: '/social-web/frontapi/common/file/add', reply: { code: '0', data } })
  const chooser = page.waitForEvent('filechooser')
  await form.getByText('添加视频').tap()
  await (await chooser).setFiles('sandbox/pictures/outdoors.mp4')
  await form.getByRole('button', { name: '点击重试' }).tap()
  await loseResponse(page, '/mycomment/publish/add')
  await page.getByRole('button', { name: '提交评价' }).tap()
  await expect.poll(() => topPageName(page)).toBe('MyCommentCenter')
  await expect(row).toHaveCount(0)
  const [{ body }] = await sandbox.requests('/social-web/frontapi/mycomment/publish/add')
  expect(body.userMPCommentList).toMatchObject([
    { rate: 3, isHideUserName: 1, mpcPicList: [{ type: 'video', url: '/films/7' }] },
  ])

  await page.getByRole('tab', { name: '已评价/追评' }).tap()
  await row.getByRole('button', { name: '追评' }).tap()
  const toasts = await recordToasts(page)
  await page.getByRole('button', { name: '提交追评' }).tap()
  await expect.poll(toasts).toContain('请填写追评信息')
  await page.getByRole('textbox').fill('又煮了一次，依旧好吃')
  await loseResponse(page, '/mycomment/republish/add')
  await page.getByRole('button', { name: '提交追评' }).tap()
  await expect(row.getByRole('button', { name: '已追评' })).toBeVisible()

  await page.goto(`/#/product/comment-list?mpId=${productId}`)
  const review = page.getByRole('article').filter({ hasText: '面很筋道，汤料少了点' }).first()
  await expect(review).toContainText('又煮了一次，依旧好吃')
})

test('additions to two reviews are both sent, even if the page reloads in between', async ({ page, sandbox }) => {
  const orderCode = await placeReceivedOrder(page, sandbox, { 挂耳咖啡: 1 })
  await page.goto(`/#/my-order/finish-result?orderCode=${orderCode}`)
  await page.getByRole('button', { name: '立即评价' }).tap()
  await expect(page.getByRole('textbox')).toHaveCount(2)
  await page.getByRole('button', { name: '提交评价' }).tap()
  await expect(page.getByRole('button', { name: '提交评价' })).toHaveCount(0)

  await page.goto(`/#/my-comment/republish?type=2&orderCode=${orderCode}`)
  await page.getByRole('textbox').first().fill('面又买了一箱')
  await page.getByRole('textbox').last().fill('咖啡也是')
  // The shopper looks at another app while the additional reviews are being sent. When the shopper is back, the page
  // loads the goods that have no additional review yet.
  await page.route(
    /republish\/add/,
    async (route) => {
      const response = await route.fetch()
      await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
      await expect(page.getByRole('textbox')).toHaveCount(1)
      await route.fulfill({ response })
    },
    { times: 1 },
  )
  await page.getByRole('button', { name: '提交追评' }).tap()
  const sentFollowUpTexts = async () =>
    (await sandbox.requests('/social-web/frontapi/mycomment/republish/add')).map(({ body }) => body.addContent)
  await expect.poll(async () => (await sentFollowUpTexts()).toSorted()).toEqual(['咖啡也是', '面又买了一箱'])
})

test('a product that was reviewed on another phone doesn’t keep the order’s other goods from being reviewed', async ({
  page,
  sandbox,
}) => {
  const orderCode = await placeReceivedOrder(page, sandbox, { 挂耳咖啡: 1 })
  for (const [type, call, button] of [
    [1, 'publish', '提交评价'],
    [2, 'republish', '提交追评'],
  ] as const) {
    await page.goto(`/#/my-comment/republish?type=${type}&orderCode=${orderCode}`)
    const texts = page.getByRole('textbox')
    await expect(texts).toHaveCount(2)
    for (const text of await texts.all()) await text.fill('值得再买')
    const path = '/social-web/frontapi/mycomment'
    const [{ soItemId, id }] = await getFromServer(page, `${path}/${call}/goods/list`, { orderCode })
    const review = { orderCode, userMPCommentList: [{ soItemId, rate: 5 }], mpCommentId: id, addContent: '好' }
    await postToServer(page, `${path}/${call}/add`, review)
    await page.getByRole('button', { name: button }).tap()
    await expect(texts).toHaveCount(1)
    await expect(texts).toHaveValue('值得再买')
    await page.getByRole('button', { name: button }).tap()
    await expect(page.getByRole('button', { name: button })).toHaveCount(0)
  }
})

test('leaving a review half-way asks first', async ({ page, sandbox }) => {
  const orderCode = await placeReceivedOrder(page, sandbox)
  await page.goto(`/#/my-comment/republish?orderCode=${orderCode}`)
  await page.getByRole('textbox').fill('写到一半')
  await page.getByRole('button', { name: '返回' }).tap()
  const dialog = page.getByRole('dialog').filter({ hasText: '确认退出评价？' })
  await dialog.getByRole('button', { name: '取消' }).tap()
  await expect(page.getByRole('textbox')).toHaveValue('写到一半')
})

test('a buyer asks for an invoice and opens it when it is issued', async ({ page, sandbox }) => {
  const orderCode = await placeReceivedOrder(page, sandbox)
  await page.goto(`/#/my-invoice/apply?orderCode=${orderCode}`)
  const toasts = await recordToasts(page)
  await page.getByRole('radio', { name: '单位' }).tap()
  await page.getByRole('textbox', { name: '单位名称' }).fill('杭州小舟科技有限公司')
  await page.getByRole('textbox', { name: '收票人邮箱' }).fill('a@b.cn')
  await page.getByRole('textbox', { name: '纳税人识别码' }).fill('123')
  const send = page.getByRole('button', { name: '提交申请' })
  await page.setViewportSize({ width: 390, height: 420 }) // only as high as the area that the keyboard of a small phone leaves free
  await expect.poll(async () => (await send.boundingBox())!.y).toBeLessThan(420)
  const rules = (await page.getByRole('button', { name: '发票规则' }).boundingBox())!
  expect(rules.y + rules.height, 'the rules leave the button free').toBeLessThanOrEqual((await send.boundingBox())!.y)
  await page.setViewportSize({ width: 390, height: 844 })
  await send.tap()
  await expect.poll(toasts).toContain('纳税人识别号格式不正确')
  await page.getByRole('textbox', { name: '纳税人识别码' }).fill('91330106MA2H1R3K8T')
  await page.getByRole('button', { name: '提交申请' }).tap()
  await page.getByRole('dialog').filter({ hasText: '开票申请提交成功' }).getByRole('button', { name: '确认' }).tap()
  expect(await sandbox.requests('/oms-api/frontapi/myinvoice/apply/add')).toHaveLength(1)

  await page.goto('/#/my-invoice')
  const invoice = page.getByRole('button').filter({ hasText: '杭州小舟科技有限公司' })
  await expect(invoice).toContainText('已提交')
  await sandbox.press('invoices', orderCode, '开票')
  await invoice.tap()
  await expect(pageNamed(page, 'MyInvoiceDetail')).toContainText(/申请时间\s*20\d\d-.*开票时间\s*20\d\d-/s)
  const file = page.context().waitForEvent('response', async (response) => {
    return (await response.headerValue('content-type')) === 'application/pdf'
  })
  await page.getByText('点击预览发票').tap()
  expect((await file).ok()).toBe(true)
})

test('an invoice title can be added, opened again and deleted', async ({ page }) => {
  await page.goto('/#/my-invoice/title')
  await expect(page.getByText('暂无发票抬头')).toBeVisible()
  await page.getByRole('button', { name: '新增发票抬头' }).tap()
  await page.getByRole('textbox', { name: '个人姓名' }).fill('小周')
  await page.getByRole('button', { name: '保存' }).tap()
  await page.getByRole('button', { name: '修改小周' }).tap()
  await expect(page.getByRole('heading', { name: '修改发票抬头' })).toBeVisible()
  await expect(page.getByRole('textbox', { name: '个人姓名' }).last()).toHaveValue('小周')
  await page.getByRole('button', { name: '删除' }).tap()
  await page.getByRole('button', { name: '确定' }).tap()
  await expect(page.getByText('暂无发票抬头')).toBeVisible()
})

test('the optional fields of an invoice title stay folded when the page reloads its data', async ({ page }) => {
  const titles = '/membra-web/frontapi/myinvoicetitle'
  const company = { invoiceType: 1, invoiceTitleType: 2, invoiceIdentificationCode: '91330106MA2H1R3K8T' }
  const title = { ...company, invoiceTitleContent: '杭州小舟公司', registerPhone: '057112345678' }
  await postToServer(page, `${titles}/info/add`, title)
  const [{ id }] = await getFromServer(page, `${titles}/query/list`)
  await page.goto(`/#/my-invoice/edit?id=${id}`)
  const form = pageNamed(page, 'MyInvoiceEdit')
  const fold = form.getByRole('button', { name: '更多选填项' })
  await expect(fold).toHaveAttribute('aria-expanded', 'true')
  await fold.tap()
  await openPage(page, 'AboutUs')
  await postToServer(page, `${titles}/info/update`, { ...title, id, invoiceTitleContent: '杭州小舟科技公司' })
  await page.goBack()
  await expect(form.getByLabel('单位名称')).toHaveValue('杭州小舟科技公司')
  await expect(fold).toHaveAttribute('aria-expanded', 'false')
})

test('an invoice title that is added or edited while requesting an invoice is filled in there', async ({
  page,
  sandbox,
}) => {
  const orderCode = await placeReceivedOrder(page, sandbox)
  await page.goto(`/#/my-invoice/apply?orderCode=${orderCode}`)
  const form = pageNamed(page, 'MyInvoiceApply')
  const company = form.getByRole('textbox', { name: '单位名称' })
  const title = pageNamed(page, 'MyInvoiceEdit')
  const openTitleForm = async (button: string) => {
    await form.getByRole('button', { name: '选择抬头' }).tap()
    await page.getByRole('dialog').getByRole('button', { name: button }).tap()
  }
  await form.getByRole('radio', { name: '单位' }).tap()

  await openTitleForm('新增抬头')
  await title.getByRole('textbox', { name: '单位名称' }).fill('杭州小舟公司')
  await title.getByRole('textbox', { name: '纳税人识别码' }).fill('91330106MA2H1R3K8T')
  await title.getByRole('button', { name: '保存' }).tap()
  await expect(company).toHaveValue('杭州小舟公司')

  await openTitleForm('新增抬头')
  await title.getByRole('radio', { name: '个人' }).tap()
  await title.getByRole('textbox', { name: '个人姓名' }).fill('小满')
  await title.getByRole('button', { name: '保存' }).tap()
  await expect(title).toHaveCount(0)
  await expect(company).toHaveValue('杭州小舟公司')

  await openTitleForm('修改杭州小舟公司')
  await title.getByRole('textbox', { name: '单位名称' }).fill('杭州小舟科技公司')
  const saved = await holdRequests(page, 'myinvoicetitle/info/update')
  await title.getByRole('button', { name: '保存' }).tap()
  await expect(title.getByRole('button', { name: '保存' })).toHaveAttribute('aria-busy')
  await page.goBack()
  await expect(company).toHaveValue('杭州小舟科技公司')
  saved()

  await openTitleForm('修改杭州小舟科技公司')
  await page.reload() // has the same effect as if the phone had closed the app
  await title.getByRole('textbox', { name: '单位名称' }).fill('杭州小舟科技有限公司')
  await title.getByRole('button', { name: '保存' }).tap()
  await expect(company).toHaveValue('杭州小舟科技有限公司')
  await form.getByRole('textbox', { name: '收票人邮箱' }).fill('a@b.cn')
  await form.getByRole('button', { name: '提交申请' }).tap()
  await page.getByRole('dialog').filter({ hasText: '开票申请提交成功' }).waitFor()
  const [{ body }] = await sandbox.requests('/oms-api/frontapi/myinvoice/apply/add')
  expect(body.invoiceTitleContent).toBe('杭州小舟科技有限公司')
})

test('invoices and goods to review all appear in their lists, even if the service gives them the same ids', async ({
  page,
  sandbox,
}) => {
  const planRows = (path: string, data: object[]) => sandbox.planResponse({ path, reply: { code: '0', data } })
  const invoice = { id: 7, orderCode: 'A1', storeId: '', createTime: '2026-03-01 10:00:00' }
  await planRows('/oms-api/frontapi/myinvoice/info/list', [
    { ...invoice, titleName: '旧抬头' },
    { ...invoice, titleName: '新抬头' },
  ])
  await page.goto('/#/my-invoice')
  await expect(page.getByText(/^[新旧]抬头$/)).toHaveCount(2)

  const line = { orderCode: 'A1', soItemId: 0 }
  await planRows('/social-web/frontapi/mycomment/awaiting/list', [
    { ...line, productCname: '拉面' },
    { ...line, productCname: '咖啡' },
  ])
  await page.goto('/#/my-comment/center')
  await expect(page.getByRole('article')).toHaveText([/拉面/, /咖啡/])
})

test('a product to review that has moved to the next page of the list appears only once', async ({ page, sandbox }) => {
  const lines = Array.from({ length: 11 }, (_, index) => ({
    orderCode: 'A1',
    soItemId: index + 1,
    productCname: `第${index + 1}碗`,
  }))
  const path = '/social-web/frontapi/mycomment/awaiting/list'
  await sandbox.planResponse({ path, query: { page: '1' }, reply: { code: '0', data: lines.slice(0, 10) } })
  await sandbox.planResponse({ path, query: { page: '2' }, reply: { code: '0', data: lines.slice(9) } })
  await page.goto('/#/my-comment/center')
  await page.getByText('第1碗').waitFor()
  await page
    .locator('.page__scroller')
    .last()
    .evaluate((scroller) => scroller.scrollTo(0, scroller.scrollHeight))
  await expect(page.getByText('第11碗')).toBeVisible()
  await expect(page.getByText('第10碗')).toHaveCount(1)
})

const forPerson = { invoiceType: 1, invoiceTitleType: 1, invoiceTitleContent: '小满', email: 'xiaoman@example.com' }

test('an order of two stores leads to the invoices of both', async ({ page, sandbox }) => {
  const orderCode = await placeReceivedOrder(page, sandbox, { 直筒牛仔裤: 1 })
  await postToServer(page, '/oms-api/frontapi/myinvoice/apply/add', { ...forPerson, orderCode })
  await page.goto(`/#/my-order/detail?orderCode=${orderCode}`)
  await pageNamed(page, 'MyOrderDetail').getByRole('button', { name: '查看发票' }).tap()
  const invoices = pageNamed(page, 'MyInvoice')
  await expect(invoices).toContainText(name)
  await expect(invoices).toContainText('直筒牛仔裤')
})

test('an invoice with the wrong title can be exchanged only once, even if the response gets lost', async ({
  page,
  sandbox,
}) => {
  const orderCode = await placeReceivedOrder(page, sandbox)
  await postToServer(page, '/oms-api/frontapi/myinvoice/apply/add', { ...forPerson, orderCode })
  await sandbox.press('invoices', orderCode, '开票')
  await page.goto('/#/my-order/list')
  const order = pageNamed(page, 'MyOrderList').getByRole('article')
  await order.getByRole('button', { name: '更多' }).tap()
  await page.getByText('换开发票').tap()

  await page.getByRole('textbox', { name: '个人姓名' }).fill('林小满')
  await page.getByRole('textbox', { name: '收票人邮箱' }).fill('a@b.cn')
  await loseResponse(page, '/myinvoice/apply/add')
  await page.getByRole('button', { name: '提交申请' }).tap()
  await page.getByRole('dialog').filter({ hasText: '开票申请提交成功' }).getByRole('button', { name: '确认' }).tap()
  expect(await sandbox.requests('/oms-api/frontapi/myinvoice/apply/add')).toHaveLength(2)

  await sandbox.press('invoices', orderCode, '开票')
  await order.getByRole('button', { name: '查看发票' }).tap()
  const invoice = pageNamed(page, 'MyInvoiceDetail')
  await expect(invoice).toContainText('发票已开具')
  await expect(invoice).toContainText('林小满')
  await invoice.getByRole('button', { name: '去发票中心' }).tap()
  await page.getByRole('button').filter({ hasText: '已换开' }).tap()
  await expect(invoice).toContainText('本发票作废')
  await expect(invoice).not.toContainText('林小满')

  await page.goto('/#/my-order/list')
  await order.getByRole('button', { name: '更多' }).tap()
  await expect(page.getByText('删除订单')).toBeVisible()
  await expect(page.getByText('换开发票')).toHaveCount(0)
})
