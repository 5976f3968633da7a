/*
 * Takes makers through payouts of their two kinds of income and checks each payout both on the
 * pages and in the requests that the sandbox has recorded. The recorded requests settle what the
 * pages can't show: how often money was asked for, and with which amount. Each test starts with
 * its own login and leaves at least one withdrawal behind, so amounts are looked up with first()
 * or compared with a balance read beforehand.
 */
import { expect, holdRequests, openApp, openPage, pageNamed, namesOfOpenPages, test } from '../shopper'

test('a maker’s income shows the order behind it, and a double tap withdraws money only once', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { mobile: '13800000000' })
  await page.goto('/#/my-income/index')
  const income = pageNamed(page, 'MyIncome')
  await income.getByRole('button', { name: '全部时间' }).tap()
  await income.getByRole('button', { name: '全部', exact: true }).tap()
  await income.getByText('订单收入（冻结）').first().tap()
  await expect(pageNamed(page, 'incomeDetail').getByText('实付金额(元)').first()).toBeVisible()
  await page.goBack()

  await income.getByRole('button', { name: '提现', exact: true }).tap()
  const form = pageNamed(page, 'incomeWithdrawal')
  await expect(form.getByText('622****5678')).toBeVisible()
  await expect(form.getByRole('button', { name: '全部提现' })).toBeEnabled()
  await form.getByPlaceholder('0.00').fill('1.5')
  // The second click comes before the success page is awaited. The count of recorded requests at
  // the end shows whether it caused another payout.
  await form.getByRole('button', { name: '提现', exact: true }).dblclick()
  await pageNamed(page, 'withdrawalSuccess').getByRole('button', { name: '完成' }).tap()
  await expect(income.getByText('- 1.5').first()).toBeVisible()
  expect(await sandbox.requests('/agent-web/api/makerApi/cashOut')).toHaveLength(1)
})

test('a maker can leave a payout that hangs, and then sees the balance only as it is after the payout', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { mobile: '13800000000' })
  await openApp(page)
  await openPage(page, 'incomeWithdrawal')
  const form = pageNamed(page, 'incomeWithdrawal')
  // If no balance is displayed, exec returns null, the optional chain gives undefined and Number
  // turns that into NaN. A displayed 12.50 gives 12.5.
  const readBalance = async () => Number(/可提现金额\(元\)：([\d.]+)/.exec(await form.innerText())?.[1])
  // NaN fails this comparison, so the poll also waits for the balance to load. More than 2 leaves
  // enough for the payout of 1.25.
  await expect.poll(readBalance).toBeGreaterThan(2)
  const before = await readBalance()
  const respond = await holdRequests(page, '/makerApi/cashOut')
  // The wait has to start before the tap, because waitForRequest doesn't notice requests that were
  // sent earlier.
  const request = page.waitForRequest('**/makerApi/cashOut')
  await form.getByPlaceholder('0.00').fill('1.25')
  await form.getByRole('button', { name: '提现', exact: true }).tap()
  await request
  await form.getByRole('button', { name: '返回' }).tap()
  await expect(form).toHaveCount(0)

  await openPage(page, 'incomeWithdrawal')
  await expect(form.getByText('622****5678')).toBeVisible()
  // The card is already visible here, so a missing balance isn't just a page that hasn't loaded.
  // The old amount mustn't show while the payout is unanswered.
  expect(await readBalance()).toBeNaN()
  respond()
  await expect.poll(readBalance).toBeLessThan(before)
  expect(await sandbox.requests('/agent-web/api/makerApi/cashOut')).toHaveLength(1)
})

test('a withdrawal of share income appears in the income and in the list of withdrawals', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { mobile: '13800000000' })
  await page.goto('/#/my-income-share/withdrawal')
  const form = pageNamed(page, 'incomeWithdrawalShare')
  await expect(form.getByText('单笔最低提现金额为10元')).toBeVisible()
  await form.getByPlaceholder('0.00').fill('10')
  await form.getByRole('button', { name: '提现', exact: true }).tap()
  await page.getByRole('button', { name: '确定提现' }).tap()
  await pageNamed(page, 'withdrawalSuccessShare').getByRole('button', { name: '去首页' }).tap()
  const income = pageNamed(page, 'MyIncomeShare')
  await expect(income.getByText('申请提现').first()).toBeVisible()
  // A second copy of the income page, opened on top of an earlier one, would make this list longer
  // than one.
  expect((await namesOfOpenPages(page)).filter((name) => name === 'MyIncomeShare')).toHaveLength(1)
  const [{ body }] = await sandbox.requests('/fintra-web/frontapi/withdrawal/apply/add')
  expect(body).toMatchObject({ accountType: 9, amount: 10 })

  await income.getByRole('button', { name: '提现', exact: true }).tap()
  await form.getByRole('button', { name: '查看提现记录' }).tap()
  await expect(pageNamed(page, 'crashRecordShare').getByText('¥10.00').first()).toBeVisible()
})
