/*
 * Covers how a maker's referral reaches a newcomer's application and orders, and how the forms
 * behave when records are absent, fail to load or are refused. The long first test carries one
 * member from an invitation link through a completed order to an application, then lets the same
 * member buy through their own link on a second phone. Its helpers turn empty answers into errors
 * and bring an order to completion. The two shorter tests plan the server's answers before the
 * page that needs them opens.
 */
import type { Page } from '@playwright/test'
import { productByName } from '../../sandbox/world/goods/goods'
import { openCheckoutOf, openCheckoutFromProduct } from '../cart/buying'
import {
  getFromServer,
  expect,
  loseResponse,
  loseRequest,
  newMobileNumber,
  openApp,
  openPage,
  pageNamed,
  topPageQuery,
  test,
  topPageName,
  type Sandbox,
} from '../shopper'

const makerInfo = '/agent-web/api/makerApi/getMakerInfoByUserId'

/**
 * Requests for records that only some members have, such as those of a captain. Services may refuse these requests to
 * other members. Each path stands with the name of a field that an existing record contains.
 */
const ownRecords = {
  [makerInfo]: 'makerStatus',
  '/agent-web/api/makerApi/getMakerApplyInfoByUserId': 'id',
  '/membra-web/frontapi/mycooperate/apply/get': 'id',
  '/hermes-web/frontapi/mine/captain/get': 'captain',
}
/**
 * Each request still goes to the server, and the answer decides: if the named field holds a truthy
 * value, the response passes unchanged, otherwise the page gets a 500. Because this is decided
 * anew each time, a record that is created during the test gets through from then on. With data
 * null, for example, the optional chain gives undefined and the request is refused.
 */
async function refuseMissingRecords(page: Page) {
  for (const [path, field] of Object.entries(ownRecords))
    await page.route(`**${path}*`, async (route) => {
      const response = await route.fetch()
      const { data } = await response.json()
      if (data?.[field]) await route.fulfill({ response })
      else await route.fulfill({ status: 500, json: { code: '1', message: '没有查到记录' } })
    })
}

async function submitAndReceive(page: Page, sandbox: Sandbox) {
  await page.getByRole('button', { name: '提交订单' }).tap()
  // The order code is read from the query of the cashier page, so that page has to be on top
  // first. Reading earlier would take the query of the checkout.
  await expect.poll(() => topPageName(page)).toBe('OrderConfirmCashier')
  await sandbox.press('orders', (await topPageQuery(page)).orderCode, '付款', '发货', '完成')
}

test('a member invited by a maker’s link can become a maker, even if services refuse records that don’t exist yet', async ({
  page,
  friend: otherPhone,
  sandbox,
}) => {
  // Two orders on two phones need more time than a usual test: 180,000 ms are three minutes.
  test.setTimeout(180_000)
  // A route catches only requests that start after it is registered, so this comes before the
  // first navigation. The friend's phone isn't covered.
  await refuseMissingRecords(page)
  // The link is opened before any login. The code 800002 must therefore outlast both the login and
  // the opening of the app to appear in the application below.
  await page.goto('/#/mine?makerNum=800002')
  await expect(pageNamed(page, 'Mine').getByText('您还不是创客')).toBeVisible()
  const mobile = newMobileNumber()
  await sandbox.logIn(page, { mobile, hasAddresses: true })
  await openApp(page)
  await openCheckoutOf(page, productByName('家用照片打印机'), productByName('头层牛皮德比鞋'))
  await submitAndReceive(page, sandbox)

  const apply = pageNamed(page, 'MyMakerApply')
  const papers = pageNamed(page, 'MyMakerEdit')
  await openPage(page, 'MyMakerApply')
  await expect(apply.getByText('推荐码：800002')).toBeVisible()
  // Two taps follow, but the sandbox may record only one request. The first attempt ends with the
  // network message and can be repeated; the second reaches the server, and the member must get to
  // the papers although the answer is lost.
  await loseRequest(page, 'addMakerInfo')
  await apply.getByRole('button', { name: '申请成为创客' }).tap()
  await expect(page.getByText('网络不给力，请稍后再试')).toBeVisible()
  await loseResponse(page, 'addMakerInfo')
  await apply.getByRole('button', { name: '申请成为创客' }).tap()
  await papers.getByPlaceholder('请输入联系人').fill('小桃')
  expect(await sandbox.requests('/agent-web/api/makerApi/addMakerInfo')).toHaveLength(1)

  // This member has neither a company application nor a captain's record, so both lookups are
  // answered with a 500. The pages must still offer their empty forms.
  await openPage(page, 'MyCooperateIndex')
  await pageNamed(page, 'MyCooperateIndex').getByPlaceholder('请输入企业名称').fill('桃源里')
  await openPage(page, 'CommunityGrouponMine')
  await pageNamed(page, 'CommunityGrouponMine').getByRole('button', { name: '申请成为团长' }).tap()
  await expect(pageNamed(page, 'MyCaptainApply').getByPlaceholder('请输入姓名')).toBeVisible()

  // The maker opens their own link on another phone.
  const { makerNum, id } = await getFromServer(page, makerInfo)
  await sandbox.logIn(otherPhone, { mobile })
  const goods = productByName('智能护眼台灯')
  await otherPhone.goto(`/#/product/detail?mpId=${goods.id}&makerNum=${makerNum}&shareUserId=${id}&shareCode=own`)
  await pageNamed(otherPhone, 'ProductDetail').getByRole('button', { name: '立即购买' }).waitFor()
  await openCheckoutFromProduct(otherPhone, goods.id)
  await submitAndReceive(otherPhone, sandbox)
  const orders = await sandbox.requests('/frontier-trade-web/frontapi/checkout/submitorder/post')
  const sharers = orders.map(({ body: { agentShareCode, extField1, extField3 } }) => ({
    agentShareCode,
    extField1,
    extField3,
  }))
  // toEqual ignores properties that are undefined. The first order thus carries just the inviting
  // maker's number, and the second none of the three fields, since nobody earns from their own
  // link.
  expect(sharers).toEqual([{ extField1: '800002' }, {}])
})

test('if a maker’s papers fail to load, the page shows the error instead of an empty form', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await openApp(page)
  const path = '/agent-web/api/makerApi/getMakerApplyInfoByUserId'
  // The failure is planned before the page opens, because opening it loads the papers. The retry
  // further down must then get a normal answer.
  await sandbox.planResponse({ path, status: 503, reply: { status: 503, message: '服务暂不可用' } })
  await openPage(page, 'MyMakerEdit')
  const papers = pageNamed(page, 'MyMakerEdit')
  await expect(papers.getByText('服务暂不可用')).toBeVisible()
  await expect(papers.getByPlaceholder('请输入联系人')).toBeHidden()
  await papers.getByRole('button', { name: '重试' }).tap()
  await expect(papers.getByPlaceholder('请输入联系人')).toBeVisible()
})

test('a referral code from a link can be corrected if the service refuses it', async ({ page, sandbox }) => {
  await page.goto('/#/mine?makerNum=999999')
  await expect(pageNamed(page, 'Mine').getByText('您还不是创客')).toBeVisible()
  await sandbox.logIn(page)
  const addMaker = '/agent-web/api/makerApi/addMakerInfo'
  const conditions = '/agent-web/api/agentApi/getPersonalApplyInfo'
  await sandbox.planResponse({ path: conditions, times: 9, reply: { code: '0', data: { makerCanApply: true } } })
  // Plans for the same path are used up in order: the code from the link is refused, the corrected
  // one accepted.
  await sandbox.planResponse({ path: addMaker, reply: { code: '1', message: '推荐码不存在' } })
  await sandbox.planResponse({ path: addMaker, reply: { code: '0' } })
  await openPage(page, 'MyMakerApply')
  const apply = pageNamed(page, 'MyMakerApply')
  await apply.getByRole('button', { name: '申请成为创客' }).tap()
  const code = apply.getByPlaceholder('请输入推荐码')
  await expect(code).toHaveValue('999999')
  // Cancelling and applying again must bring the field back without another request. Otherwise
  // 999999 would stand twice in the list that is compared at the end.
  await apply.getByRole('button', { name: '取消' }).tap()
  await apply.getByRole('button', { name: '申请成为创客' }).tap()
  await code.fill('800002')
  await apply.getByRole('button', { name: '确定' }).tap()
  await expect(pageNamed(page, 'MyMakerEdit')).toBeVisible()
  const requests = await sandbox.requests(addMaker)
  expect(requests.map(({ body }) => body.makerNum)).toEqual(['999999', '800002'])
})
