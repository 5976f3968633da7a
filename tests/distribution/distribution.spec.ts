/*
 * Follows a member on the way to becoming a distributor and to the next level. Planned replies
 * cover the awkward shapes in which the service sends its counts, while the application runs
 * through the sandbox: the member applies, an operator's button approves, and the same link then
 * has to lead to the distributor centre.
 */
import { getFromServer, expect, openHome, pageNamed, namesOfOpenPages, test } from '../shopper'

test('the level page offers to invite members only for conditions that aren’t fulfilled yet, even if counts are texts or null', async ({
  page,
  sandbox,
}) => {
  // In each row, the level's name is followed by the count reached and the count needed. Compared
  // as texts, '3' would be greater than '12' and the answers would be reversed, so the page has to
  // compare numbers. Null is shown as 0.
  const counted = [
    ['铜牌', '3', '12'],
    ['银牌', '12', '3'],
    ['金牌', null, null],
  ]
  // Both lists by level arrive as JSON inside a text. The one with the needed counts has no names,
  // so its entries belong to the others by position.
  const data = {
    level: '2',
    type: '1',
    levelName: '银牌',
    inviteCountOn: true,
    totalInviteCount: '3',
    nextInvitedUserNum: '12',
    inviteLevelCountOn: true,
    inviteLevelCount: JSON.stringify(counted.map(([levelName, value]) => ({ levelName, value }))),
    nextInviteLevelCount: JSON.stringify(counted.map(([, , value]) => ({ value }))),
  }
  await sandbox.planResponse({ path: '/agent-web/agent/levelInfo', reply: { code: '0', data } })
  await sandbox.logIn(page)
  await page.goto('/#/my-distribution/level')
  const cards = pageNamed(page, 'MyDistributionLevel').locator('.distribution-card')
  // The patterns cover the whole text of each card, so a button too many on the silver card, where
  // 12 of 3 are reached, would fail.
  await expect(cards).toHaveText([
    /^邀请分销会员数（目标: ≥12个）当前: 3个去邀请$/,
    /^邀请铜牌分销员数（目标: ≥12个）当前: 3个去邀请$/,
    /^邀请银牌分销员数（目标: ≥3个）当前: 12个$/,
    /^邀请金牌分销员数（目标: ≥0个）当前: 0个去邀请$/,
  ])

  // Without any needed counts there is no next level to work for, so no card may remain.
  const { nextInvitedUserNum: _, nextInviteLevelCount: __, ...highest } = data
  await sandbox.planResponse({
    path: '/agent-web/agent/levelInfo',
    reply: { code: '0', data: { ...highest, levelName: '金牌' } },
  })
  await page.reload()
  // Comes first because a page that hasn't loaded yet has no cards either.
  await expect(pageNamed(page, 'MyDistributionLevel')).toContainText('金牌')
  await expect(cards).toHaveCount(0)
})

test('the level page leads to the goods that a distributor has to buy for the next level', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { mobile: '13800000000' })
  await page.goto('/#/my-distribution/level')
  const condition = pageNamed(page, 'MyDistributionLevel').locator('.distribution-card', { hasText: '购买指定商品' })
  await condition.getByRole('button', { name: '去购买' }).tap()
  await expect(pageNamed(page, 'MyDistributionPointGoods').getByText('¥').first()).toBeVisible()
})

test('the distributor centre replaces the application page once the application is approved', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await page.goto('/#/my-distribution/apply')
  const application = pageNamed(page, 'MyDistributionApply')
  await application.getByRole('button', { name: '申请成为分销员' }).tap()
  await expect(application.getByText('申请中')).toBeVisible()

  const { id } = await getFromServer(page, '/crm-web/frontapi/member/info/get')
  await sandbox.press('distributorApplications', id, '通过')
  // Leaves the application page, so that the link below opens it afresh after the approval.
  await openHome(page)
  await page.goto('/#/my-distribution/apply')
  const centre = pageNamed(page, 'MyDistributionCenter')
  await expect(centre.getByText('0.00')).toHaveCount(4)
  await centre.getByRole('button', { name: '返回' }).tap()
  // Only this page may be left: a step back must not return to the application.
  await expect.poll(() => namesOfOpenPages(page)).toEqual(['Mine'])

  await page.goto('/#/my-distribution/customer')
  const customers = pageNamed(page, 'MyDistributionCustomer')
  await customers.getByRole('tab', { name: '分销员列表' }).tap()
  await expect(customers.getByText('暂无分销员')).toBeVisible()
})
