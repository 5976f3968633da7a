/*
 * Registers a member for an activity directly on the server, finds the activity by a search and
 * cancels the registration in the list of activities. The registration is posted after the login
 * and before the search page loads, so that the first results can already contain it.
 */
import { doubleTap, expect, pageNamed, postToServer, test } from '../shopper'

test('a search finds an activity for which the member is registered, and the registration can be cancelled there', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  const registration = { applyId: 7001, applyUser: '王小明', applyUserMobile: '13912345678' }
  await postToServer(page, '/api/frontapi/activityregistration/activity/user/apply/add', registration)
  await page.goto('/#/search/result?keyword=露营')
  const results = pageNamed(page, 'SearchResult')
  await results.getByRole('tab', { name: '社区' }).tap()
  await expect(results.getByText('#周末去露营#')).toBeVisible()

  // The second tap must not take the like back.
  const like = results.getByRole('button', { name: '点赞' }).first()
  await expect(like).toHaveAttribute('aria-pressed', 'false')
  await doubleTap(page, like)
  await expect(like).toHaveAttribute('aria-pressed', 'true')

  await results.getByText('全部').first().tap()
  const activities = pageNamed(page, 'SearchActivityList')
  await activities.getByRole('button', { name: '取消报名' }).tap()
  await page.getByRole('button', { name: '确认' }).tap()
  // Cancelling ends only the registration, so the button goes while the activity stays listed.
  await expect(activities.getByRole('button', { name: '取消报名' })).toHaveCount(0)
  await expect(activities.getByText('周末露营新手课')).toBeVisible()
})
