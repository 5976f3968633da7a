/*
 * Drives the shop in a browser while chosen requests or responses are dropped, and checks that the
 * shopper still sees the true outcome. The first three tests arm loseResponse or loseRequest with
 * a piece of the address just before the tap that sends the call, so the steps before it run
 * undisturbed. The last test lets each action succeed and refuses the query that would reload the
 * data afterwards. Results are read from what the pages show, and in the last test also from the
 * recorded toasts and the sandbox's list of requests.
 */
import {
  expect,
  loseResponse,
  loseRequest,
  newMobileNumber,
  recordToasts,
  pageNamed,
  test,
  topPageName,
} from '../shopper'
import { placeOrder } from '../order/place-order'

test('a bank card is bound even if the response gets lost', async ({ page, sandbox }) => {
  // The clock supplies fresh digits: 6 fixed ones and the 13 of the timestamp are cut to 16, so
  // 1700000000123 gives 6225881700000000. The cut drops the milliseconds, so two runs within the
  // same second share a card number.
  const number = `622588${Date.now()}`.slice(0, 16)
  const mobile = `139${String(Date.now()).slice(-8)}`
  await sandbox.logIn(page)
  await sandbox.planResponse({
    path: '/membra-web/frontapi/mybankcard/card/list',
    reply: { code: '1', message: '暂无银行卡' },
  })
  await page.goto('/#/my-bank-card')
  await page.getByRole('button', { name: '添加银行卡' }).tap()
  await page.getByPlaceholder('请输入银行卡号').fill(number)
  // With no data for the number, the page says that it found no bank, and the next tap on 下一步 goes
  // on to the form all the same. Both taps are needed to get there.
  await sandbox.planResponse({ path: '/membra-web/frontapi/mybankcard/number/get', reply: { code: '0', data: null } })
  await page.getByRole('button', { name: '下一步' }).tap()
  await expect(page.getByText('没有找到这张卡的银行')).toBeVisible()
  await page.getByRole('button', { name: '下一步' }).tap()
  const form = pageNamed(page, 'MyBankCardSet')
  await form.getByPlaceholder('银行卡预留手机号').fill(mobile)
  await form.getByRole('checkbox').tap()
  await form.getByRole('button', { name: '下一步' }).tap()

  const proof = pageNamed(page, 'UserAuthSms')
  await proof.getByRole('button', { name: /验证码/ }).tap()
  await proof.getByPlaceholder(/验证码/).fill(await sandbox.codeFor(mobile))
  await loseResponse(page, '/mybankcard/card/add')
  await proof.getByRole('button', { name: /下一步|确/ }).tap()
  await expect(page.getByText('银行卡绑定成功')).toBeVisible()
})

test('a received membership card and a new payout account appear even if the responses get lost', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await page.goto('/#/my-equity-card/detail?id=1')
  await loseResponse(page, '/myequitycard/bind/update')
  // A locator is looked up again at each use. The same constant therefore finds the button to tap
  // and later proves, by a count of 0, that it has gone.
  const receiveButton = page.locator('.equity-card').getByRole('button', { name: '立即领取' })
  await receiveButton.tap()
  await expect(page.getByText('领取成功')).toBeVisible()
  await expect(receiveButton).toHaveCount(0)

  await page.goto('/#/my-distribution/channel')
  const channels = pageNamed(page, 'MyDistributionChannel')
  await channels.getByRole('button', { name: '添加账号' }).first().tap()
  const form = pageNamed(page, 'MyDistributionChannelNo')
  await form.getByPlaceholder('请输入支付宝账号').fill('13912345678')
  await form.getByPlaceholder('请输入真实姓名').fill('小桃')
  await loseResponse(page, '/receiptchannel/add')
  await form.getByRole('button', { name: '保存' }).tap()
  await expect.poll(() => topPageName(page)).toBe('MyDistributionChannel')
  // The list masks the account: 13912345678 keeps its first three and last four digits.
  await expect(channels.getByText('139****5678')).toBeVisible()
})

test('a mobile number is changed even if the response gets lost, though its SMS code counts only once', async ({
  page,
  sandbox,
}) => {
  const [old, mobile] = [newMobileNumber(), newMobileNumber()]
  await sandbox.logIn(page, { mobile: old })
  await page.goto('/#/my-mobile')
  await page.getByRole('button', { name: '确认更换' }).tap()
  await page.getByText('手机短信认证').tap()
  const proof = pageNamed(page, 'UserAuthSms')
  await proof.getByRole('button', { name: '获取验证码' }).tap()
  await proof.getByPlaceholder('请输入短信验证码').fill(await sandbox.codeFor(old))
  // The code is confirmed with one tap, and the next page must open although this request is lost.
  // The shopper isn't asked to try again here, unlike with the change of the number below.
  await loseRequest(page, '/verifi/mobile/login/get')
  await proof.getByRole('button', { name: '确定' }).tap()

  const form = pageNamed(page, 'MyMobileSet')
  await form.getByPlaceholder('请输入要绑定的手机号').fill(mobile)
  await form.getByRole('button', { name: '获取验证码' }).tap()
  await form.getByPlaceholder('请输入短信验证码').fill(await sandbox.codeFor(mobile))
  const toasts = await recordToasts(page)
  const change = '/member/modile/update'
  await loseRequest(page, change)
  await form.getByRole('button', { name: '确定' }).tap()
  await expect.poll(toasts).toContain('网络不给力')
  // The form isn't filled in again between the two taps, so the second one sends the same SMS
  // code. That works because the first request was lost before it could use the code up. This time
  // the change is made and only the answer is missing, so success must be shown although the code
  // is spent.
  await loseResponse(page, change)
  await form.getByRole('button', { name: '确定' }).tap()
  await expect(page.getByText('手机号码绑定成功')).toBeVisible()
  // The member has no password and logs in with a code. The login page must show the new number, since a code for the
  // old one would create a new member without orders.
  await page.getByRole('button', { name: '返回', exact: true }).last().tap()
  await expect(pageNamed(page, 'UserLogin').getByPlaceholder('请输入您的手机号')).toHaveValue(mobile)
})

test('changes are shown without an error, even if the request to reload the data is refused', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  await placeOrder(page, { 徐闻凤梨: 1 })
  const { orderCode } = await placeOrder(page, { 手工拉面: 1 })
  // One order has to be cancelled already, since the list must offer 删除订单 for it and 取消订单 for the
  // other. This happens before the routes below exist, so it triggers no planned refusal.
  await page.request.post('/oms-api/frontapi/myorder/order/cancel/update', { data: { orderCode } })
  // Lets the action reach the server, plans the refusal of the query, and only then hands the
  // response to the app. In this order the refusal meets the reload that follows the action.
  // Planned earlier, it could be used up by the query with which the page first loads.
  const refuseQueryAfter = (actionPath: string, queryPath: string) =>
    page.route(`**${actionPath}`, async (route) => {
      const response = await route.fetch()
      await sandbox.planResponse({ path: queryPath, reply: { code: '1', message: '系统繁忙' } })
      await route.fulfill({ response })
    })
  await refuseQueryAfter('/myorder/order/delete', '/oms-api/frontapi/myorder/query/list')
  await refuseQueryAfter('/myorder/order/cancel/update', '/oms-api/frontapi/myorder/detail/get')
  await refuseQueryAfter('/myaddress/address/delete', '/crm-web/frontapi/myaddress/address/list')
  await refuseQueryAfter('/mysign/record/add', '/membra-web/frontapi/mysign/record/get')
  await refuseQueryAfter('/member/info/update', '/crm-web/frontapi/member/info/get')

  await page.goto('/#/my-order/list')
  const orders = pageNamed(page, 'MyOrderList')
  const toasts = await recordToasts(page)
  await orders.getByRole('button', { name: '删除订单' }).tap()
  await page.getByRole('dialog').getByRole('button', { name: '删除' }).tap()
  // An array demands one article for each entry, so this checks both that the noodle order has
  // gone and that the other one is left.
  await expect(orders.getByRole('article')).toHaveText([/徐闻凤梨/])

  await orders.getByRole('button', { name: '取消订单' }).tap()
  const dialog = page.getByRole('dialog', { name: '取消订单' })
  await dialog.getByText('不想买了').tap()
  await dialog.getByRole('button', { name: '确定取消' }).tap()
  await expect(page.getByRole('heading', { name: '订单已取消' })).toBeVisible()

  await page.goto('/#/my-address')
  const addresses = pageNamed(page, 'MyAddress')
  const home = addresses.getByText('世纪大道100号12楼')
  await home.tap()
  await pageNamed(page, 'MyAddressSet').getByRole('button', { name: '删除' }).tap()
  await page.getByRole('button', { name: '确认' }).tap()
  await expect.poll(() => topPageName(page)).toBe('MyAddress')
  await expect(home).toHaveCount(0)

  await page.goto('/#/my-sign')
  await expect(page.getByText('已连续签到0天')).toBeVisible()
  await page.getByRole('button', { name: '签到领奖励' }).tap()
  // The match is exact because the page's own text, 已连续签到…天, contains the same words and would be
  // found as well.
  await expect(page.getByText('连续签到1天', { exact: true })).toBeVisible()
  await page.getByRole('button', { name: '我知道了' }).tap()
  await expect(page.getByRole('button', { name: '今日已签到' })).toBeVisible()

  await page.goto('/#/my-account/set')
  await page.getByRole('button', { name: '生日' }).tap()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await expect(page.getByRole('button', { name: '生日' })).toContainText('1990-01-01')
  // Waiting for the update keeps the check of the toasts from running before the birthday has even
  // been sent. The length of 1 also shows that it was sent once.
  await expect.poll(() => sandbox.requests('/crm-web/frontapi/member/info/update')).toHaveLength(1)
  expect(await toasts()).not.toContain('系统繁忙')
})
