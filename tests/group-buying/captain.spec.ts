/*
 * Follows a member who applies to become a captain, is refused or approved, changes the data,
 * withdraws or resigns, and also checks invitations and the payout of commission. Applications
 * come from the form or from a direct request, and a helper then decides on them as the staff
 * would. The member must be logged in and have applied before that decision. Refused, lost and
 * held responses are set up just before the step that they are meant for, and the tests compare
 * the pages with the requests that the sandbox received.
 */
import type { Page } from '@playwright/test'
import {
  getFromServer,
  expect,
  holdRequests,
  loseResponse,
  recordToasts,
  openPage,
  pageNamed,
  namesOfOpenPages,
  topPageQuery,
  postToServer,
  test,
  type Sandbox,
} from '../shopper'

const captain = '/hermes-web/frontapi/communitygrouponcaptain/captain'

/** Approves or refuses the member's application to become a captain, as the retailer's staff does. */
async function decideOnApplication(page: Page, sandbox: Sandbox, decision: string) {
  // The id is read from the server at the moment of the decision, for the member who is logged in
  // on this page. The decision is 通过 or 不通过.
  const { captainInfo } = await getFromServer(page, '/hermes-web/frontapi/mine/captain/get')
  await sandbox.press('captains', captainInfo.id, decision)
}

test('a member whose application is refused can correct it and become a captain', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await page.goto('/#/community-groupon/mine')
  const mine = pageNamed(page, 'CommunityGrouponMine')
  const form = pageNamed(page, 'MyCaptainApply')
  const applicationPage = pageNamed(page, 'CommunityGrouponMyApply')

  await mine.getByRole('button', { name: '申请成为团长' }).tap()
  await form.getByPlaceholder('请输入姓名').fill('小桃')
  await form.getByText('是', { exact: true }).tap()
  await form.getByRole('button', { name: '下一步' }).tap()
  await form.getByPlaceholder('请输入自提点名称').fill('桃源里自提点')
  await form.getByRole('button', { name: '定位' }).tap()
  await pageNamed(page, 'PositionLocation').getByText('浦东新区').first().tap()
  await expect(form.getByText('上海市 上海市 浦东新区')).toBeVisible()
  await page.waitForTimeout(300) // just after the map has closed by itself, no tap counts
  await form.getByRole('checkbox').tap()
  // The application reaches the server, but the app doesn't get the answer. It must still lead the
  // member to the application instead of reporting a failure.
  await loseResponse(page, '/captain/info/add')
  await form.getByRole('button', { name: '提交申请' }).tap()
  await form.getByText('查看我的申请').tap()
  await expect(applicationPage.getByText('审核中，请稍等')).toBeVisible()

  // The decision is made outside the app, so the open page doesn't know of it. The member goes
  // back and opens the application again to see the refusal.
  await decideOnApplication(page, sandbox, '不通过')
  await page.goBack()
  await mine.getByRole('button', { name: '我的团长申请' }).tap()
  await expect(applicationPage.getByText('很遗憾，审核未通过')).toBeVisible()
  await applicationPage.getByRole('button', { name: '修改申请信息' }).tap()
  // Just the name of the station is changed, so the form must have kept the other answers for the
  // correction to be accepted.
  await form.getByPlaceholder('请输入自提点名称').fill('桃源里2号自提点')
  await form.getByRole('button', { name: '提交修改申请' }).tap()
  await form.getByText('查看我的申请').tap()
  await expect(applicationPage.getByText('桃源里2号自提点')).toBeVisible()

  await decideOnApplication(page, sandbox, '通过')
  // Going back must load the member's state again, since the tools of a captain weren't there when
  // this page was left.
  await page.goBack()
  await expect(mine.getByText('自提点管理')).toBeVisible()
})

test('a captain keeps the tools while a new name awaits approval, and can resign despite a lost response', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  // A direct request replaces the steps of the form, which another test goes through. The approval
  // has to follow it, as it looks up this application.
  await postToServer(page, `${captain}/info/add`, {
    captainName: '小桃',
    selfStationType: 2,
    selfStation: { orgName: '桃源里自提点', regionCode: 310115, detailAddress: '桃源里1号', lat: 31.2, lng: 121.5 },
  })
  await decideOnApplication(page, sandbox, '通过')
  await page.goto('/#/community-groupon/mine')
  const mine = pageNamed(page, 'CommunityGrouponMine')
  const form = pageNamed(page, 'MyCaptainApply')
  const applicationPage = pageNamed(page, 'CommunityGrouponMyApply')

  await mine.getByRole('button', { name: '团长信息' }).tap()
  await applicationPage.getByRole('button', { name: '修改信息' }).tap()
  await form.getByPlaceholder('请输入姓名').fill('小桃子')
  await form.getByRole('button', { name: '提交修改申请' }).tap()
  await form.getByText('查看我的申请').tap()
  // The new name puts the application under review again, but the member has been approved before,
  // so the tools must still be there after going back.
  await expect(applicationPage.getByText('审核中，请稍等')).toBeVisible()
  await page.goBack()
  await expect(mine.getByRole('button', { name: '收货管理' })).toBeVisible()
  await decideOnApplication(page, sandbox, '通过')
  await mine.getByRole('button', { name: '团长信息' }).tap()
  // The server carries out the resignation, but its answer is lost, so the app must find out by
  // itself that the member has resigned.
  await loseResponse(page, '/captain/exiting/delete')
  // The next request for the captain's state gets this refusal. The page must still end up
  // offering a new application, and not get stuck on the error.
  await sandbox.planResponse({
    path: '/hermes-web/frontapi/mine/captain/get',
    reply: { code: '1', message: '您不是团长' },
  })
  await applicationPage.getByRole('button', { name: '团长清退' }).tap()
  await page.getByRole('button', { name: '确认清退' }).tap()
  await expect(mine.getByRole('button', { name: '申请成为团长' })).toBeVisible()
})

test('an application to become a captain is still shown after a failed request, and withdrawing it closes no other page', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await postToServer(page, `${captain}/info/add`, {
    captainName: '小桃',
    selfStationType: 3,
  })
  await page.goto('/#/community-groupon/mine')
  const mine = pageNamed(page, 'CommunityGrouponMine')
  const applicationPage = pageNamed(page, 'CommunityGrouponMyApply')
  await expect(mine.getByRole('button', { name: '我的团长申请' })).toBeVisible()
  // The page is left, so that it has to load its data from scratch when it opens again and meets
  // the failure.
  await page.goBack()
  const path = '/hermes-web/frontapi/mine/captain/get'
  await sandbox.planResponse({ path, reply: { code: '1', message: '系统繁忙' } })
  await openPage(page, 'CommunityGrouponMine')
  await expect(mine.getByText('系统繁忙')).toBeVisible()
  await mine.getByRole('button', { name: '重试' }).tap()
  await expect(mine.getByRole('button', { name: '我的团长申请' })).toBeVisible()

  // The server answers once that there is no captain's data, although the application still
  // exists.
  await sandbox.planResponse({ path, reply: { code: '0', data: null } })
  // Each round leaves the page and comes back, which loads the state again. The first return gets
  // the planned empty answer and offers an application; the second gets the real state and shows
  // the existing one.
  for (const menuItem of ['申请成为团长', '我的团长申请']) {
    await openPage(page, 'MyStation')
    await page.goBack()
    await expect(mine.getByRole('button', { name: menuItem })).toBeVisible()
  }
  await mine.getByRole('button', { name: '我的团长申请' }).tap()

  await applicationPage.getByRole('button', { name: '取消申请' }).tap()
  // The clock is installed before the confirmation, so that timers which this starts can be run at
  // will below.
  await page.clock.install()
  await page.getByRole('button', { name: '确认' }).tap()
  await expect(page.getByText('操作成功')).toBeVisible()
  // The member leaves by hand while the message of success is still shown, before any timer could
  // close the page.
  await page.goBack()
  await expect(mine.getByRole('button', { name: '申请成为团长' })).toBeVisible()
  await openPage(page, 'MyStation')
  const opened = await namesOfOpenPages(page)
  // Three seconds of timers run at once. A late step back would close a page that the member has
  // opened since, and the names would differ.
  await page.clock.runFor(3000)
  expect(await namesOfOpenPages(page)).toEqual(opened)
})

test('withdrawing an application that has just been approved doesn’t make the captain resign', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await postToServer(page, `${captain}/info/add`, { captainName: '小桃', selfStationType: 3 })
  await page.goto('/#/community-groupon/my-apply')
  // The question is already open when the approval arrives, so the confirmation rests on a state
  // that is out of date.
  await page.getByRole('button', { name: '取消申请' }).tap()
  await decideOnApplication(page, sandbox, '通过')
  await page.getByRole('button', { name: '确认' }).tap()

  // A captain can resign only after the app has loaded the captain's current state.
  const leave = page.getByRole('button', { name: '团长清退' })
  await expect(leave).toBeVisible()
  // With this refusal the app can't learn the captain's current state, so it must show the message
  // and not send the resignation.
  await sandbox.planResponse({ path: `${captain}/info/get`, reply: { code: '1', message: '系统繁忙' } })
  await leave.tap()
  await page.getByRole('button', { name: '确认清退' }).tap()
  await expect(page.getByText('系统繁忙')).toBeVisible()
  // The empty list covers both confirmations: the withdrawal that came too late, and the
  // resignation without a known state.
  expect(await sandbox.requests(`${captain}/exiting/delete`)).toEqual([])
})

test('if a captain’s data can’t be loaded, the page says so and keeps the tools that it already shows', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await postToServer(page, `${captain}/info/add`, {
    captainName: '小桃',
    selfStationType: 2,
    selfStation: { orgName: '桃源里自提点', regionCode: 310115, detailAddress: '桃源里1号', lat: 31.2, lng: 121.5 },
  })
  await decideOnApplication(page, sandbox, '通过')
  // The first of the two requests about a captain succeeds up to nine times, so any error on the
  // page comes from the second one, which is refused.
  const captainData = { captain: true, captainInfo: { id: 1, status: 1 } }
  await sandbox.planResponse({
    path: '/hermes-web/frontapi/mine/captain/get',
    reply: { code: '0', data: captainData },
    times: 9,
  })
  const refusal = { path: `${captain}/info/get`, reply: { code: '1', message: '系统繁忙' } }
  await sandbox.planResponse(refusal)
  await page.goto('/#/community-groupon/mine')
  await expect(page.getByText('系统繁忙')).toBeVisible()
  await page.getByRole('button', { name: '重试' }).tap()
  const tools = pageNamed(page, 'CommunityGrouponMine').getByText('自提点管理')
  await expect(tools).toBeVisible()

  // The same refusal is planned again for the moment when the member comes back to a page that
  // already shows the tools.
  await sandbox.planResponse(refusal)
  await openPage(page, 'MyStation')
  await page.goBack()
  // The three requests are the refused one, the retry, and the one after going back. Without this
  // wait, the tools might be checked before the page has asked again.
  await expect.poll(async () => (await sandbox.requests(refusal.path)).length).toBe(3)
  await expect(tools).toBeVisible()
})

test('withdrawing an application to become a captain shows an error if the request gets lost', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  const data = { id: 1, captainName: '小桃' }
  // The planned answer stands for an application, so none needs to be on the server.
  await sandbox.planResponse({ path: `${captain}/info/get`, reply: { code: '0', data }, times: 9 })
  await page.goto('/#/community-groupon/my-apply')
  const toasts = await recordToasts(page)
  // Here the request itself fails, so the withdrawal isn't carried out and the member has to be
  // told.
  await sandbox.planResponse({ path: `${captain}/exiting/delete`, fails: true })
  await page.getByRole('button', { name: '取消申请' }).tap()
  await page.getByRole('button', { name: '确认' }).tap()
  await expect.poll(toasts).toContain('网络不给力')
})

test('a captain’s link opens an invitation, which leads to the activity with the captain’s group', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { mobile: '13900000000' })
  // The details of the link are sent as a string of JSON inside the request, so they are encoded
  // before the request is.
  const createShareCode = (hermesId: number) => {
    const bizValue = JSON.stringify({ hermesId, isCreateGroup: true })
    return postToServer(page, '/social-web/frontapi/common/share/code/add', { type: 52, bizValue })
  }
  // The codes are made while the captain is logged in. Afterwards another member logs in, who
  // opens the links.
  const [first, second] = [await createShareCode(2900001), await createShareCode(2900002)]
  await sandbox.logIn(page)
  const invitation = page.getByRole('dialog').filter({ hasText: '给您推荐的社区团购精选活动' })

  // Passing through a blank page makes the app start anew with the link, as it does for somebody
  // who opens it from outside.
  await page.goto('about:blank')
  await page.goto(`/?shareCode=${first.shareCode}`)
  await expect(invitation.getByText('请先选择自提点')).toBeVisible()
  await page.goBack()
  await expect(invitation).toBeHidden()

  await page.goto('about:blank')
  await page.goto(`/?shareCode=${second.shareCode}`)
  await expect(invitation.getByText('更多宝贝')).toBeVisible()
  await invitation.getByRole('button', { name: '去看看' }).tap()
  await expect(pageNamed(page, 'CommunityGrouponDetail')).toBeVisible()
  // The whole query is compared, so a missing or additional value fails. The order code is made
  // during the test, so any text is accepted for it.
  expect(await topPageQuery(page)).toEqual({
    hermesId: '2900002',
    hermesOrderCode: expect.any(String),
    from: 'share',
    userId: '10002',
  })
})

test('a captain who is no distributor can have the commission paid out', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { mobile: '13900000000' })
  await page.goto('/#/community-groupon/commission')
  const commission = pageNamed(page, 'CommunityGrouponCommission')
  // The figures load after the page opens. Without this wait, the balance might be read before it
  // is there.
  await expect(commission.locator('.account-head__figure')).toHaveText(/\d/)
  // Takes the first amount on the page without its sign, for example 12.50 from ¥12.50. The same
  // figure must appear on the page for the payout.
  const [, balance] = /¥([\d.]+)/.exec(await commission.innerText())!
  await commission.getByRole('button', { name: '提现' }).tap()
  await expect(pageNamed(page, 'MyDistributionCash').getByText(balance)).toBeVisible()
})

test('while a captain gives up the pickup station, only its own button shows this', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await postToServer(page, `${captain}/info/add`, {
    captainName: '小桃',
    selfStationType: 2,
    selfStation: { orgName: '桃源里自提点', regionCode: 310115, detailAddress: '桃源里1号', lat: 31.2, lng: 121.5 },
  })
  await decideOnApplication(page, sandbox, '通过')
  await page.goto('/#/community-groupon/my-apply')
  // Holding the request keeps the button in its busy state until respond is called.
  const respond = await holdRequests(page, `${captain}/exiting/delete`)
  await page.getByRole('button', { name: '自提点清退' }).tap()
  await page.getByRole('button', { name: '确认清退' }).tap()
  const busy = page.locator('[aria-busy=true]')
  // This check also fails if more than one element is busy, so it proves that no other button
  // shows the progress.
  await expect(busy).toHaveText('自提点清退')
  respond()
  await expect(page.getByText('自提点信息')).toHaveCount(0)
  // The state must end with the request, or the page would look busy after the station is gone.
  await expect(busy).toHaveCount(0)
})
