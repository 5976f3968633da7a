/*
 * Follows trials of goods from the application to the report, and checks what the app does when
 * the trial's price is late or the trial is over. The tests take real trials from the sandbox
 * where they need an order, and plan or rewrite single responses to bring about the special case.
 * Where prices are rewritten, the route has to be set before the product page opens, as the page
 * may load them at once.
 */
import { getFromServer, expect, loseResponse, openPage, pageNamed, test } from '../shopper'

test('a member can apply for a trial, win it and send a report about the goods', async ({ page, sandbox }) => {
  test.setTimeout(120_000)
  const goods = await getFromServer(page, '/hermes-web/frontapi/trial/mp/list', { subType: 2501 })
  await sandbox.logIn(page, { hasAddresses: true })
  const { mpId, hermesId } = goods[2]
  // The trial is for one colour, which only the response with the prices names. This response is delayed.
  const prices = '/social-web/frontapi/searchresult/mp/pricestock/list'
  // Only the price request for these goods is slowed down, by 1.5 seconds, so the taps below can
  // come before the colour is known.
  await sandbox.planResponse({ path: prices, query: { ids: String(mpId) }, delay: 1500 })
  await page.goto(`/#/product/trial?mpId=${mpId}&hermesId=${hermesId}`)
  await page.getByRole('button', { name: '申请试用' }).tap()
  await page.getByRole('dialog').getByRole('button', { name: '申请试用' }).tap()
  await page.getByRole('button', { name: '提交订单' }).tap()
  await expect(pageNamed(page, 'OrderConfirmPaySuccess')).toBeVisible()
  expect(await sandbox.requests('/hermes-web/frontapi/common/user/coupon/receive'), 'no trial uses them').toEqual([])

  await openPage(page, 'HermesMyTrial')
  const ownTrials = pageNamed(page, 'HermesMyTrial')
  await expect(ownTrials.getByText(/开奖/)).toBeVisible()
  const [{ orderCode }] = await getFromServer(page, '/hermes-web/frontapi/trial/user/list')
  // The order of these two lines matters: the member wins first, and then the order is sent and
  // completed. After that, writing the report is the one button left on the trial.
  await sandbox.press('trials', orderCode, '中选')
  await sandbox.press('orders', orderCode, '发货', '完成')
  await ownTrials.getByRole('tab', { name: '申请成功' }).tap()
  await expect(ownTrials.getByRole('article').locator('.button')).toHaveText(['去写试用报告'])
  await ownTrials.getByRole('button', { name: '去写试用报告' }).tap()

  const form = pageNamed(page, 'HermesTrialReportEdit')
  // The sentence has 19 characters, so three of them make 57. The first 49 are one too few for the
  // limit of 50, and the whole text fits.
  const text = '用了一个星期，质量很好，家里人都喜欢。'.repeat(3)
  await form.getByRole('textbox').fill(text.slice(0, 49))
  await form.getByRole('button', { name: '提交' }).tap()
  await expect(page.getByText('输入字数限制50-500字哦')).toBeVisible()
  await form.getByRole('textbox').fill(text)
  // The server refuses the picture. When the report is sent, the app uploads the picture again.
  await sandbox.planResponse({
    path: '/social-web/frontapi/common/file/add',
    reply: { code: '1', message: '图片服务繁忙' },
  })
  // The wait has to begin before the tap, or the event could pass unnoticed.
  const picked = page.waitForEvent('filechooser')
  await form.getByText('添加图片').tap()
  // A screenshot is a real PNG, so the test needs no picture file of its own.
  const picture = await page.screenshot()
  await (await picked).setFiles({ name: 'trial.png', mimeType: 'image/png', buffer: picture })
  await expect(form.getByRole('button', { name: '点击重试' })).toBeVisible()
  // The report is sent with a single tap. Although its response gets lost, the form must close and
  // the trial must count as under review.
  await loseResponse(page, '/trial/report/add')
  await form.getByRole('button', { name: '提交' }).tap()
  await ownTrials.getByRole('tab', { name: '申请成功' }).tap()
  await expect(ownTrials.getByText('审核中')).toBeVisible()
})

test('all goods of the same trial appear in the list', async ({ page, sandbox }) => {
  // Both rows share one `hermesId` and differ in `mpId`. A list that told its rows apart by the
  // trial alone would mix them up.
  const rows = [1, 2].map((mpId) => ({
    mpId,
    hermesId: 7,
    mpName: `试用装${mpId}`,
    trialPrice: 0,
    productSalePrice: 9,
  }))
  await sandbox.planResponse({ path: '/hermes-web/frontapi/trial/mp/list', reply: { code: '0', data: rows, total: 2 } })
  await page.goto('/#/hermes/trial')
  await expect(page.getByRole('heading', { name: /^试用装/ })).toHaveText(['试用装1', '试用装2'])
})

test('applying for a trial waits for the trial’s price instead of using the ordinary one', async ({
  page,
  sandbox,
}) => {
  // The route reads this variable at each response, so setting it to true later lets the price
  // through without a new route.
  let sendsTrialPrice = false
  await page.route(/mp\/(?:pricestock\/list|polymerization)/, async (route) => {
    const response = await route.fetch()
    const responseBody = await response.json()
    if (!sendsTrialPrice) for (const row of responseBody.data) delete row.hermesPrice
    await route.fulfill({ response, json: responseBody })
  })
  await sandbox.logIn(page, { hasAddresses: true })
  const [{ mpId, hermesId }] = await getFromServer(page, '/hermes-web/frontapi/trial/mp/list', { subType: 2502 })
  await page.goto(`/#/product/trial?mpId=${mpId}&hermesId=${hermesId}`)
  await expect(pageNamed(page, 'ProductTrial').getByText('¥--')).toBeVisible()
  await page.getByRole('button', { name: '申请试用' }).tap()
  const sheet = page.getByRole('dialog')
  await expect(sheet).toContainText('¥--')
  sendsTrialPrice = true
  // This tap only brings the price into the sheet, which stays open. The next tap, made with the
  // price in view, goes on to the order.
  await sheet.getByRole('button', { name: '申请试用' }).tap()
  await expect(sheet).toContainText(/¥\d/)
  await sheet.getByRole('button', { name: '申请试用' }).tap()
  await expect(pageNamed(page, 'OrderConfirm')).toBeVisible()
})

test('goods whose trial has ended are bought as ordinary goods', async ({ page, sandbox }) => {
  await page.route(/mp\/(?:pricestock\/list|polymerization)/, async (route) => {
    const response = await route.fetch()
    const responseBody = await response.json()
    // Without any field whose name starts with `hermes`, the goods look as if they belonged to no
    // trial, although the address of the page still names one.
    for (const row of responseBody.data) for (const name in row) if (name.startsWith('hermes')) delete row[name]
    await route.fulfill({ response, json: responseBody })
  })
  await sandbox.logIn(page, { hasAddresses: true })
  const [{ mpId, hermesId }] = await getFromServer(page, '/hermes-web/frontapi/trial/mp/list', { subType: 2501 })
  await page.goto(`/#/product/trial?mpId=${mpId}&hermesId=${hermesId}`)
  await page.getByRole('button', { name: '申请试用' }).tap()
  await page.getByRole('dialog').getByRole('button', { name: '立即购买' }).tap()
  await expect(pageNamed(page, 'OrderConfirm').getByRole('button', { name: '提交订单' })).toBeVisible()
  const [{ body }] = await sandbox.requests('/frontier-trade-web/frontapi/checkout/initorder/post')
  expect(body).toMatchObject({ businessType: 10 })
  // The trial's id from the page's address must not end up in the order as that of its goods.
  expect(body.mpList).not.toEqual([expect.objectContaining({ mainHermesId: hermesId })])
})
