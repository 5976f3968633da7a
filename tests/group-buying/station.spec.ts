/*
 * Plays both sides of a pickup: a buyer whose order is sent to a captain's station, and the
 * captain who receives the parcel, hands out its goods and shares groups. Both use the same
 * browser page, and `logIn` with another number changes who is acting. `sendParcel` prepares an
 * order through the server and not through the app, so it needs a member who is logged in and an
 * opened app. Lost, refused and planned responses then test whether the pages keep the captain's
 * input and end up in the state that the server has.
 */
import type { Page } from '@playwright/test'
import { productByName } from '../../sandbox/world/goods/goods'
import { placePurchase } from '../order/place-order'
import {
  getFromServer,
  expect,
  loseResponse,
  openApp,
  openPage,
  pageNamed,
  namesOfOpenPages,
  postToServer,
  test,
  type Sandbox,
} from '../shopper'

/**
 * Serves as the planned reply and also as the source of the expected text, so the two can't drift
 * apart. Successful replies have the code '0'.
 */
const refusal = { code: '1', message: '系统维护中，请稍后再试' }

/**
 * Orders goods as a neighbour, and sends them to the station of the demo captain. `num` must differ between stories,
 * since they find their parcels by the number of pieces.
 */
async function sendParcel(page: Page, sandbox: Sandbox, num: number) {
  const hermesId = 2900005
  // The station is set before the purchase, because the order below doesn't name one itself.
  await postToServer(page, '/hermes-web/frontapi/mystation/station/update', { selfStationId: 3001 })
  // The cart line and the purchase must name the same activity: `hermesId` is `refId` here and
  // `communityGroupHermesId` below.
  await postToServer(page, '/frontier-trade-web/frontapi/cart/add/update', {
    businessType: 2,
    refId: hermesId,
    addAddress: { regionCode: 310115 },
    detail: { storeMpId: productByName('云南红皮黄心土豆').skus[0].id, num },
  })
  const wanted = { businessType: 2, hermesSubType: 2901, communityGroupHermesId: hermesId }
  const { orderCode } = await placePurchase(page, wanted)
  // The order has to be paid before it is sent, and both before the captain can find it among the
  // parcels to receive.
  await sandbox.press('orders', orderCode, '付款', '发货')
  return orderCode
}

test('a captain can receive a parcel at the station, and hand out its goods by the buyer’s pickup code', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { mobile: '13800000000' })
  await openApp(page)
  // The number of pieces is the mark by which the parcel is found later: 3 here, '共3件' in the
  // captain's list. The other story that sends a parcel uses 1.
  const orderCode = await sendParcel(page, sandbox, 3)
  await sandbox.logIn(page, { mobile: '13900000000' })
  await page.reload() // as if the captain used another phone
  await page.goto('/#/community-groupon/mine')
  const mine = pageNamed(page, 'CommunityGrouponMine')
  const parcels = pageNamed(page, 'CommunityGrouponMySo')
  const parcel = pageNamed(page, 'CommunityGrouponMySoDetail')

  await mine.getByRole('button', { name: '收货管理' }).tap()
  await parcels.getByText('待收货', { exact: true }).first().tap()
  await parcels.getByRole('button', { name: '共3件' }).first().tap()
  // Makes sure that the right parcel is open before it is confirmed.
  await expect(parcel.getByText(orderCode)).toBeVisible()
  await parcel.getByRole('button', { name: '确定收货' }).tap()
  // Prepared between the two taps, since the request is sent after the second one. The parcel
  // counts as received on the server although the app gets no answer, and the page still has to
  // show the time.
  await loseResponse(page, '/mysopackage/receive/update')
  // `exact` is needed, as '确定' is also the beginning of '确定收货', the button on the page below.
  await page.getByRole('button', { name: '确定', exact: true }).tap()
  await expect(parcel.getByText('收货时间')).toBeVisible()

  // The pickup code is asked for as the buyer, whose order it is. The captain then types it in.
  await sandbox.logIn(page, { mobile: '13800000000' })
  const { list } = await getFromServer(page, '/oms-api/frontapi/myorder/query/code/info', { orderCode })
  const { verificationCode } = list[0]

  await sandbox.logIn(page, { mobile: '13900000000' })
  const input = pageNamed(page, 'CommunityGrouponVerificationInput')
  const detail = pageNamed(page, 'CommunityGrouponVerificationDetail')
  await page.goto('/#/community-groupon/verification')
  await page.getByText('点击手工输入核销码').tap()
  await input.getByPlaceholder('点击输入条行码').fill(verificationCode)
  await input.getByPlaceholder('点击输入条行码').press('Enter')
  const [num, all, confirm] = [
    detail.getByRole('textbox', { name: '数量' }),
    detail.getByText('全选'),
    detail.getByRole('button', { name: '确认核销' }),
  ]
  // The field starts with the full number that can be handed out, here the 3 pieces of the parcel.
  await expect(num).toHaveValue('3')

  // If the server refuses, the numbers and ticks stay as the captain has chosen them.
  await sandbox.planResponse({ path: '/hermes-web/frontapi/communitygrouponverification/code/update', reply: refusal })
  // One less makes 2. Together with the tick, this is the input that has to outlast the refusal.
  await detail.getByRole('button', { name: '减少' }).tap()
  await all.tap()
  await confirm.tap()
  await expect(page.getByText(refusal.message)).toBeVisible()
  await expect(num).toHaveValue('2')
  await expect(detail.getByRole('checkbox').first()).toBeChecked()

  // Hands out one of the pieces without the app, as if the captain did it on another phone.
  const path = '/hermes-web/frontapi/communitygrouponverification/code'
  const [line] = (await getFromServer(page, `${path}/get`, { verificationCode })).canVerificationList
  // Of the 3 pieces, 2 are left on the server now, while the page still reckons with 3.
  await postToServer(page, `${path}/update`, { verificationCode, verificationCodeList: [{ ...line, verifyNum: 1 }] })
  await confirm.tap()
  await expect(page.getByText('商品数量已变化，请核对后重试')).toBeVisible()
  // The field shows 2, which is also what is left. The tick is taken away, so the captain has to
  // confirm the line anew before anything is handed out.
  await expect(num).toHaveValue('2')
  await expect(detail.getByRole('checkbox').first()).not.toBeChecked()

  // Goes from 2 to 1, so that one piece remains for the last round.
  await detail.getByRole('button', { name: '减少' }).tap()
  await all.tap()
  // The server hands the piece out, but its answer is lost. The page must report success without
  // handing out another one.
  await loseResponse(page, '/communitygrouponverification/code/update')
  await confirm.tap()
  await expect(page.getByText('核销成功')).toBeVisible()
  await detail.getByText('已核销', { exact: true }).tap()
  // One piece went out without the app and one through it, which makes 2. If the lost answer had
  // led to a second hand-out, this would be 3.
  await expect(detail.getByText('已核销x2')).toBeVisible()
  await detail.getByText('待核销', { exact: true }).tap()
  // Lets the request reach the server but answers with a bare code, without data. The page then
  // has to find out by itself that nothing is left after the last piece.
  await page.route(/code\/update/, async (route) => (await route.fetch(), await route.fulfill({ json: { code: '0' } })))
  await all.tap()
  await confirm.tap()
  await expect(detail.getByText('暂无待核销信息')).toBeVisible()
  await page.goBack()
  await expect.poll(() => namesOfOpenPages(page)).toContain('CommunityGrouponVerification')
  // The page for typing the code isn't among the open pages any more, so a step back from the
  // result doesn't lead to it.
  expect(await namesOfOpenPages(page)).not.toContain('CommunityGrouponVerificationInput')
})

test('handing out 300 order lines keeps the numbers and ticks of lines that aren’t rendered', async ({
  page,
  sandbox,
}) => {
  const makeParcelLine = (id: number) => ({
    id,
    businessId: 1,
    productName: `第${id}号`,
    productPriceSale: 5,
    canVerifyNum: 3,
  })
  // The ids run from 1 to 300, and the name holds the id, so the last line is '第300号'.
  const canVerificationList = Array.from({ length: 300 }, (_, index) => makeParcelLine(index + 1))
  const path = '/hermes-web/frontapi/communitygrouponverification/code'
  await sandbox.planResponse({
    path: `${path}/get`,
    reply: { code: '0', data: { orderCode: '1', canVerificationList } },
  })
  await sandbox.logIn(page, { mobile: '13900000000' })
  await page.goto('/#/community-groupon/verification-detail?code=1')
  const detail = pageNamed(page, 'CommunityGrouponVerificationDetail')
  // `aria-posinset` counts from 1 and tells a line's place in the whole list, even when few lines
  // are rendered.
  const [first, last] = [1, 300].map((position) => detail.locator(`[role=listitem][aria-posinset="${position}"]`))
  // Gives the first line three things to remember: a tick, the number 2 in place of 3, and opened
  // details.
  await first.getByRole('checkbox').tap()
  await first.getByRole('button', { name: '减少' }).tap()
  await first.getByText('展开明细').tap()

  // The inner function runs in the browser and can't see the variables of the test, so `top` is
  // handed over as an argument.
  const scrollTo = (top: number) =>
    detail.locator('.page__scroller').evaluate((scroller, top) => scroller.scrollTo(0, top), top)
  // Far more than the height of the list. The browser stops at the end by itself.
  await scrollTo(1e6)
  await expect(last).toContainText('第300号')
  // Proves that the first line has really left the page, without which the checks after the way
  // back would be worthless.
  await expect(first).toHaveCount(0)
  await scrollTo(0)
  await expect(first.getByRole('checkbox')).toBeChecked()
  await expect(first.getByRole('textbox', { name: '数量' })).toHaveValue('2')
  await expect(first.getByText('待核销数量')).toBeVisible()

  await detail.getByText('全选').tap()
  await detail.getByRole('button', { name: '确认核销' }).tap()
  await expect.poll(() => sandbox.requests(`${path}/update`)).toHaveLength(1)
  const [{ body }] = await sandbox.requests(`${path}/update`)
  const pieces = (body.verificationCodeList as { verifyNum: number }[]).map(({ verifyNum }) => verifyNum)
  // The first line goes out with 2 pieces and the other 299 with 3 each, 899 in all, in the order
  // of the list. Lines that were never rendered must be among them with their full number.
  expect(pieces).toEqual(canVerificationList.map((_, itemIndex) => (itemIndex ? 3 : 2)))
})

test('the link that a captain shares for a running group contains the group’s code', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { mobile: '13900000000' })
  await page.goto('/#/community-groupon/my-order')
  const groups = pageNamed(page, 'CommunityGrouponMyOrder')
  const group = pageNamed(page, 'CommunityGrouponMyOrderDetail')
  // Visits the failed groups first, so the running ones are shown by a change of the tab and not
  // just by the first load.
  await groups.getByText('团购失败').tap()
  await expect(groups.getByText('活动已结束')).toBeVisible()
  await groups.getByText('团购中').tap()
  await groups.getByText('还差').last().tap()
  await expect(group.getByText('订单金额').first()).toBeVisible()
  await group.getByRole('button', { name: '分享活动' }).tap()
  await page.getByText('复制链接').tap()
  // Takes the first share request, so a later one with the code wouldn't make up for an earlier
  // one without it.
  await expect
    .poll(async () => (await sandbox.requests('/social-web/frontapi/common/share/code/add')).at(0)?.body.bizValue)
    .toContain('"groupCode":"G202603"')
})

test('a group’s page shows the orders even if its details fail to load, and shares the activity if there is no group code', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { mobile: '13900000000' })
  const path = '/hermes-web/frontapi/communitygroupongroup/group'
  await openApp(page)
  // Takes the last group of the list and drops its code; `_` only receives the value that `group`
  // must not contain.
  const { groupCode: _, ...group } = (
    await getFromServer(page, `${path}/info/list`, { page: 1, limit: 10, status: 0 })
  ).at(-1)
  // Only the request for the details is refused. The orders of the group are loaded separately and
  // have to appear all the same.
  await sandbox.planResponse({ path: `${path}/info/get`, reply: refusal })
  await openPage(page, 'CommunityGrouponMyOrderDetail', { id: group.id })
  const detail = pageNamed(page, 'CommunityGrouponMyOrderDetail')
  await expect(detail.getByText(refusal.message)).toBeVisible()
  await expect(detail.getByText('订单金额').first()).toBeVisible()

  // Planned before the retry is tapped, so that the second attempt gets the details without a
  // code.
  await sandbox.planResponse({ path: `${path}/info/get`, reply: { code: '0', data: group } })
  await detail.getByRole('button', { name: '重试' }).tap()
  await detail.getByRole('button', { name: '分享活动' }).tap()
  await page.getByText('复制链接').tap()
  const firstSharedValue = async () =>
    (await sandbox.requests('/social-web/frontapi/common/share/code/add')).at(0)?.body.bizValue
  // Compares the whole text, including the order of the keys. An additional `groupCode`, even an
  // empty one, would fail.
  await expect.poll(firstSharedValue).toBe(JSON.stringify({ hermesId: group.hermesId, isCreateGroup: false }))
})

test('an order whose goods were handed out shows as completed when its pickup code is closed', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { mobile: '13800000000' })
  await openApp(page)
  const orderCode = await sendParcel(page, sandbox, 1)
  await openPage(page, 'MyOrderDetail', { orderCode })
  const order = pageNamed(page, 'MyOrderDetail')
  await order.getByRole('button', { name: '查看券码' }).tap()
  await expect(page.getByRole('dialog', { name: '核销码' })).toBeVisible()
  // The order is completed on the server while the dialog with the code is still open, so the page
  // behind it is out of date.
  await sandbox.press('orders', orderCode, '完成')
  // The step back closes the dialog and not the page. The order has to be asked for again then, or
  // it would keep its former state.
  await page.goBack()
  await expect(order.getByText('已完成')).toBeVisible()
})
