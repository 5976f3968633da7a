/*
 * Checks that points and commission are counted exactly once, even when the network fails at a bad
 * moment. The figures on the pages are compared with the lists behind them, and with the number of
 * requests that `sandbox` has recorded. The withdrawal test is one long story: each step relies on
 * the routes and on the unfinished withdrawal that the step before has left, so its steps can't be
 * reordered.
 */
import { expect, holdRequests, loseResponse, pageNamed, test } from '../shopper'

test('received and spent points add up to the balance, and no line appears twice', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { mobile: '13800000000' })
  const flow = pageNamed(page, 'MyIntegralDetail')
  // An empty figure becomes 0, so the check for more than 0 below also waits until the balance has
  // been filled in.
  const readAccountFigure = async () => Number(await flow.locator('.account-head__figure').textContent())
  // Other stories may spend this member's points meanwhile. The page is then read once more.
  await expect(async () => {
    // The address differs only after the `#`, so going straight to it again wouldn't load the
    // document anew. The blank page in between makes each attempt start afresh.
    await page.goto('about:blank')
    await page.goto('/#/my-integral/detail')
    await expect.poll(readAccountFigure).toBeGreaterThan(0)
    const balance = await readAccountFigure()

    const sums: number[] = []
    for (const tab of ['积分收入', '积分支出']) {
      await flow.getByRole('tab', { name: tab }).tap()
      const pane = flow.getByRole('tabpanel', { name: tab })
      // Scrolling to the last line makes the list load more, until 没有更多了 appears. The short
      // timeout lets the loop scroll again soon instead of waiting long for a text that needs
      // another scroll first.
      await expect(async () => {
        await pane.locator('time').last().scrollIntoViewIfNeeded()
        await expect(pane.getByText('没有更多了')).toBeVisible({ timeout: 500 })
      }).toPass({ intervals: [0], timeout: 30_000 })
      const amounts = await pane.locator('.account-row__amount').allTextContents()
      // Spent amounts carry a minus sign, so adding the two sums gives the balance. A line shown
      // twice would upset it.
      sums.push(amounts.reduce((sum, amount) => sum + Number(amount), 0))
    }
    expect(sums[0]).toBeGreaterThan(0)
    expect(sums[1]).toBeLessThan(0)
    expect(sums[0] + sums[1]).toBe(balance)
    // If the figure has changed since it was first read, the lines and the balance may belong to
    // different moments, and the outer loop starts over.
    expect(await readAccountFigure()).toBe(balance)
  }).toPass({ timeout: 50_000 })
})

test('commission is withdrawn only once when requests or responses get lost', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { mobile: '13800000000' })
  await page.goto('/#/my-distribution/cash')
  const cash = pageNamed(page, 'MyDistributionCash')
  // Without a match this gives `NaN`, which is not greater than 2, so the poll goes on until the
  // balance is shown.
  const readBalance = async () => Number(/可提现金额\(元\)：([\d.]+)/.exec(await cash.innerText())?.[1])
  await expect.poll(readBalance).toBeGreaterThan(2)
  const before = await readBalance()

  await cash.getByText('更改').tap()
  await pageNamed(page, 'MyDistributionChannel').getByRole('radio').last().tap()
  await expect(cash.getByText('收款方式：银行卡')).toBeVisible()

  async function withdraw(yuan: string) {
    await cash.getByPlaceholder('0.00').fill(yuan)
    await cash.getByRole('button', { name: '提现', exact: true }).tap()
    // Both clicks happen in one call inside the page, without a pause in which the app could
    // receive a response. Two taps from the test would leave such a gap.
    await confirmButton.evaluate((button: HTMLElement) => (button.click(), button.click()))
    await expect(confirmButton).toBeHidden()
  }
  const confirmButton = page.getByRole('button', { name: '确定提现' })
  const sentWithdrawals = () => sandbox.requests('/fintra-web/frontapi/withdrawal/apply/add')
  const noNetwork = page.getByText('网络不给力')
  const list = '**/withdrawal/apply/list*'
  await page.route(list, (route) => route.abort())
  await withdraw('1.25')
  await expect(noNetwork).toBeVisible()
  expect(await sentWithdrawals()).toEqual([]) // the withdrawal isn't sent: the app can't count the earlier withdrawals, so it couldn't tell later whether this one has arrived

  await page.unroute(list)
  // The withdrawal reaches the server, but the page gets an error instead of the answer. The list
  // is blocked first, so the app can't find out at once that the 1.25 has arrived.
  await page.route('**/withdrawal/apply/add', async (route) => {
    await page.route(list, (route) => route.abort())
    await route.fetch()
    await route.abort()
  })
  await withdraw('1.25')
  await expect(noNetwork).toBeVisible()
  await page.reload()
  // The list is still blocked after the reload, so the app can't settle the fate of the first
  // withdrawal and mustn't send this one.
  await withdraw('1.5')
  await expect(noNetwork).toBeVisible()
  await page.unrouteAll()
  // With the list back, the app finds the 1.25, reports it and empties the field. The 1.5 isn't
  // sent: the balance falls by 1.25 only.
  await withdraw('1.5')
  await expect(page.getByText('您上次的提现申请已提交')).toBeVisible()
  await expect(cash.getByPlaceholder('0.00')).toHaveValue('')
  await expect.poll(readBalance).toBeCloseTo(before - 1.25, 2)

  await withdraw('1.5')
  await page.getByRole('button', { name: '完成' }).tap()
  // Now 1.25 + 1.5 = 2.75 has left the balance, in two requests.
  await expect.poll(readBalance).toBeCloseTo(before - 2.75, 2)
  expect(await sentWithdrawals()).toHaveLength(2)

  await cash.getByText('查看提现记录').tap()
  const latest = pageNamed(page, 'MyDistributionCashRecord').locator('.cell').first()
  await expect(latest).toContainText('银行卡621****0621')
  await expect(latest).toContainText('1.5')
  await expect(latest).toContainText('待审核')
  await page.goBack()

  // Removes the total from the list of withdrawals, so that the app can't tell whether there is a new withdrawal.
  await page.route(list, async (route) => {
    const response = await route.fetch()
    // JSON leaves out properties that are `undefined`, so the page receives a list without any
    // `total`.
    await route.fulfill({ response, json: { ...(await response.json()), total: undefined } })
  })
  await loseResponse(page, '/withdrawal/apply/add')
  await withdraw('1')
  await expect(page.getByText('没有收到结果，请到“提现记录”查看')).toBeVisible()
  expect(await sentWithdrawals()).toHaveLength(3)
})

test('the daily sign-in earns its points once, even if the first try fails', async ({ page, sandbox }) => {
  const signing = '/membra-web/frontapi/mysign/record/add'
  await sandbox.logIn(page)
  await page.goto('/#/my-sign')
  const marks = page.locator('.calendar-item__day--marked')
  const button = page.getByRole('button', { name: '签到领奖励' })
  // Waits for the button for today's sign-in, since the marks of earlier days are missing on the first day of a month.
  await expect(page.getByRole('button', { pressed: true })).toBeVisible()
  const before = await marks.count()

  await sandbox.planResponse({ path: signing, reply: { code: '1', message: '系统繁忙' } })
  await button.tap()
  await expect(page.getByText('系统繁忙')).toBeVisible()
  await loseResponse(page, signing)
  // The double click must send one request. Together with the refused one that makes two, as
  // counted below.
  await button.evaluate((button: HTMLElement) => (button.click(), button.click()))
  await expect(page.getByRole('dialog').getByText(/恭喜你获得[1-9]\d*积分/)).toBeVisible()
  await page.getByRole('button', { name: '我知道了' }).tap()
  await expect(page.getByRole('button', { name: '今日已签到' })).toBeDisabled()
  await expect(marks).toHaveCount(before + 1)
  expect(await sandbox.requests(signing)).toHaveLength(2)

  await page.goto('/#/my-integral/detail')
  await expect(pageNamed(page, 'MyIntegralDetail').locator('.cell').first()).toContainText('每日签到')
})

/** Responses by which a new member can afford a coupon for 200 points. */
const exchangeResponses = {
  '/membra-web/frontapi/myintegral/account/get': { balanceAmount: 200 },
  '/hermes-web/frontapi/common/user/coupon/receive': { isReceive: 1, canReceive: 1 },
}
const exchangePage = 'my-integral/exchange-detail?hermesId=3500018'
for (const [what, url, name, reload, message] of [
  ['a sign-in', 'my-sign', '签到领奖励', 'mysign/record/get', '恭喜你获得'],
  ['an exchange of points', exchangePage, '200积分兑换', 'myintegral/account/get', '兑换成功'],
])
  test(`${what} shows its result, and no spinner any more, while the page still loads its new data`, async ({
    page,
    sandbox,
  }) => {
    await sandbox.logIn(page)
    for (const [path, data] of Object.entries(exchangeResponses))
      await sandbox.planResponse({ path, reply: { code: '0', data } })
    await page.goto(`/#/${url}`)
    const button = page.getByRole('button', { name })
    await expect(button).toBeEnabled()
    // Lets the page's first requests finish, so that the one held from here on is the reload after
    // the tap. The same path may be used for both.
    await page.waitForLoadState('networkidle')
    await holdRequests(page, reload)
    const request = page.waitForRequest(new RegExp(reload))
    await button.tap()
    await expect(page.getByText(message)).toBeVisible()
    await request
    await expect(page.locator('[aria-busy=true]')).toHaveCount(0)
  })
