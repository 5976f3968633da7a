/*
 * Takes a member through registering for an event, changing the registration and cancelling it,
 * once with success and once with a refusal. The first test works through the pages in sequence,
 * each step building on the registration left by the one before. The second creates its
 * registration by a direct request, since only the cancellation matters there.
 */
import { expect, loseResponse, pageNamed, postToServer, namesOfOpenPages, test, topPageName } from '../shopper'

test('a member can register for an event, edit the registration and cancel it', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { hasAddresses: true })
  await page.goto('/#/activity/detail?id=7006')
  const event = pageNamed(page, 'ActivityDetail')
  const guests = event.locator('p', { hasText: '已报名' })
  // Removes everything but digits, so a text such as "已报名 12 人" gives 12, and 13 is expected after
  // registering.
  const before = Number((await guests.innerText()).replace(/\D/g, ''))
  await event.getByRole('button', { name: '立即报名' }).tap()

  const form = pageNamed(page, 'ActivityRegistration')
  // The space inside the name makes the form refuse it. The same form is then sent again without
  // the space.
  await form.getByPlaceholder('请输入姓名').fill('王 小明')
  await form.getByPlaceholder('请输入手机号').fill('13912345678')
  await form.getByRole('button', { name: '立即报名' }).tap()
  await expect(form.getByText('姓名格式不正确')).toBeVisible()
  await form.getByPlaceholder('请输入姓名').fill('王小明')
  await form.getByRole('button', { name: '立即报名' }).tap()
  await page.getByRole('button', { name: '报名详情' }).tap()
  await expect(guests).toContainText(String(before + 1))

  await event.getByRole('button', { name: '修改报名信息' }).tap()
  await expect(form.getByPlaceholder('请输入姓名')).toHaveValue('王小明')
  await form.getByPlaceholder('请输入报名备注').fill('素食')
  await form.getByRole('button', { name: '提交修改' }).tap()
  await expect(event.getByText('报名备注: 素食')).toBeVisible()

  await event.getByRole('button', { name: '取消报名' }).tap()
  // Set up right before the confirmation, so that the cancellation is the request whose response
  // gets lost.
  await loseResponse(page, '/cancel/apply/update')
  await page.getByRole('dialog').getByRole('button', { name: '确认' }).tap()
  // The whole stack is compared, so neither the event nor its form may remain below the start
  // page.
  await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index'])
})

test('if the cancellation of a registration is refused, the search for it stays open', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  const registration = { applyId: 7001, applyUser: '王小明', applyUserMobile: '13912345678' }
  await postToServer(page, '/api/frontapi/activityregistration/activity/user/apply/add', registration)
  await page.goto('/#/activity/search-result?keyword=露营')
  const path = '/api/frontapi/activitydetail/activity/cancel/apply/update'
  // Planned more than once, so that a repeated request would be refused too.
  await sandbox.planResponse({ path, reply: { code: '1', message: '活动即将开始，不能取消' }, times: 9 })
  await pageNamed(page, 'ActivitySearchResult').getByRole('button', { name: '取消报名' }).tap()
  await page.getByRole('button', { name: '确认' }).tap()
  await expect(page.getByText('活动即将开始，不能取消')).toBeVisible()
  expect(await topPageName(page)).toBe('ActivitySearchResult')
})
