import { getFromServer, expect, openApp, openPage, pageNamed, test } from '../shopper'

const wallet = '/membra-web/frontapi/myindividual'
const picture = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

test('a double tap sends one application to top up the wallet, and the approved amount appears in the balance', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  const last = { remitterBank: '招商银行', remitterSubBank: '南京路', remitterName: '林小满', remitterNumber: 622588 }
  await sandbox.planResponse({ path: `${wallet}/remitter/get`, reply: { code: '0', data: last } })
  await page.goto('/#/my-individual-wallet')
  const walletPage = pageNamed(page, 'MyIndividualWallet')
  await expect(walletPage.getByText('暂无记录')).toBeVisible()
  await walletPage.getByText('申请充值').click()

  const form = pageNamed(page, 'MyIndividualApply')
  const send = form.getByRole('button', { name: '提交申请' })
  await form.getByText('请选择收款卡开户行').click()
  await page.getByText('**** 0888').click()
  await form.getByPlaceholder('请输入金额').fill('0')
  await form.getByText('请选择', { exact: true }).click()
  await page.getByText('确定', { exact: true }).click()
  await expect(send).toBeDisabled()
  for (const field of ['汇款人开户银行', '汇款人支行名', '汇款人开户姓名'])
    await form.getByPlaceholder(`请输入${field}`).fill('招商银行')
  await form.getByPlaceholder('请输入汇款人银行账号').fill('0062 2588')
  const chooser = page.waitForEvent('filechooser')
  await form.getByText('上传照片').click()
  await (await chooser).setFiles({ name: 'voucher.png', mimeType: 'image/png', buffer: picture })
  await send.click()
  await expect(page.getByText('金额输入错误')).toBeVisible()
  expect(await sandbox.requests(`${wallet}/apply/add`)).toEqual([])

  await form.getByPlaceholder('请输入金额').fill('88.8')
  await send.dblclick()
  await expect(walletPage.getByText('待审核')).toHaveCount(1)
  expect(await sandbox.requests(`${wallet}/apply/add`)).toHaveLength(1)
  const [{ id }] = await getFromServer(page, `${wallet}/apply/list`)
  await sandbox.press('applications', id, '通过')
  await walletPage.getByText('账户明细记录').click()
  await expect(walletPage.getByText('+¥88.80')).toBeVisible()
  await page.goto('/#/my-wallet')
  await page.goBack()
  await expect(walletPage.getByText('88.80', { exact: true })).toBeVisible()
})

test('accounts that don’t exist yet show 0 and an empty list, not an error', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await openApp(page)
  const accounts = [
    ['MyIntegralDetail', '/membra-web/frontapi/myintegraldetail/flow/list', '当前积分0积分收入', '暂无积分流水'],
    ['MyGiftCardIndex', '/membra-web/frontapi/mygiftcard/card/list', '余额(元)0.00', '暂无礼品卡'],
    ['MyPickingCardIndex', '/membra-web/frontapi/mypickingcard/card/list', '不可用提货卡', '暂无提货卡'],
    ['MyIndividualWallet', '/membra-web/frontapi/myindividual/account/get', '可用余额0.00', '暂无记录'],
    ['MySign', '/membra-web/frontapi/mysign/record/get', '已连续签到0天', '签到领奖励'],
    ['MyEquityCardCenter', '/membra-web/frontapi/myequitycard/center/list', '权益中心', '暂无权益卡'],
    ['MyCoupon', '/hermes-web/frontapi/mycoupon/count/get', '全部(0)', '暂无优惠券'],
    ['MyVipCenter', '/crm-web/frontapi/myvipcenter/interests/get', '当前成长值', '成长记录'],
    ['Hermes', '/hermes-web/frontapi/common/activity/info/get', '小计', '综合'],
  ] as const
  for (const [name, path, figure, nothing] of accounts) {
    await sandbox.planResponse({ path, reply: { code: '0', data: null }, times: 2 })
    const response = page.waitForResponse(`**${path}*`)
    await openPage(page, name, { hermesId: 3500001 })
    const accountPage = pageNamed(page, name)
    await response
    await expect(accountPage).toContainText(nothing)
    await expect(accountPage).toContainText(figure)
    await expect(accountPage).not.toContainText('不存在')
  }
})
