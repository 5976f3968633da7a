/*
 * Follows members, favourites and notices through several community pages, and checks that a
 * change made on one page shows on the others. Pages left by a step forward can remain in the
 * document, so locators are bound to a page by its name, and where two pages share a name the last
 * one is the newest. Changes are made by taps or by posting to the server, while failures and long
 * lists come from planned or routed responses. Many checks depend on the steps before them,
 * including the order of steps back.
 */
import { failedResponse, drag, expect, openPage, pageNamed, postToServer, test } from '../shopper'

test('following or unfollowing a member updates all open pages', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await page.goto('/#/community/account?id=10016')
  const account = pageNamed(page, 'MyCommunityAccount')
  const fans = account.getByText(/^\d+粉丝$/)
  // parseInt stops at the first character that isn't a digit, so the label's ending doesn't
  // disturb the number. The value is the baseline for both later checks, one higher after
  // following and equal again after unfollowing.
  const before = Number.parseInt(await fans.innerText())
  await expect(account.getByRole('tab')).toHaveText([/^帖子\(\d+\)$/, /^喜欢\(\d+\)$/])
  await account.getByRole('button', { name: '+关注' }).tap()
  await expect(account.getByRole('button', { name: '已关注', exact: true })).toBeVisible()
  await expect(fans).toHaveText(`${before + 1}粉丝`)
  await account.getByRole('article').first().getByRole('button', { name: '点赞' }).tap()

  await page.goto('/#/community/account')
  // The first member's page is still open beneath, under the same page name, so account now
  // matches two pages until the step back reduces it to one.
  const own = account.last()
  await expect(own.getByRole('tab')).toHaveText(['帖子(0)', '喜欢(1)', '收藏(0)'])
  await own.getByRole('tab', { name: '喜欢' }).tap()
  await expect(own.getByRole('article')).toHaveCount(1)
  // The 1 in the button's name comes from the member followed above, as the 1 in the second tab
  // comes from the post liked there.
  await own.getByRole('button', { name: '1 关注' }).tap()
  const follows = pageNamed(page, 'CommunityFollow')
  await follows.getByRole('button', { name: '已关注' }).tap()
  await expect(follows.getByText('关注列表还是空的哦~')).toBeVisible()
  await page.goBack()
  await expect(own.getByRole('button', { name: '0 关注' })).toBeVisible()
  await page.goBack()
  await expect(account).toHaveCount(1)
  // Nothing reloads this page after the unfollowing, which took place two pages further on. The
  // button and the number of fans must have changed through what the pages share.
  await expect(account.getByRole('button', { name: '+关注' })).toBeVisible()
  await expect(fans).toHaveText(`${before}粉丝`)
})

test('members are shown without a follow button if the service can’t tell whom the shopper follows', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  const path = '/membra-web/frontapi/common/follow/batch/is/list'
  // The high number of times makes repeated requests fail too, on the account page as well as in
  // the search results.
  await sandbox.planResponse({ path, reply: failedResponse, times: 99 })
  await page.goto('/#/community/account?id=10013')
  const account = pageNamed(page, 'MyCommunityAccount')
  const name = await account.locator('h2').innerText()
  await expect(account.getByText(/^\d+粉丝$/)).toBeVisible()
  await page.goto(`/#/community/search-result?keyword=${encodeURIComponent(name)}`)
  const found = pageNamed(page, 'CommunitySearchResult')
  await found.getByRole('tab', { name: '用户' }).tap()
  // Waits for the member to be listed before the buttons are counted. On a list still empty, a
  // count of zero would pass at once and prove nothing.
  await expect(found.getByRole('button', { name })).toContainText(/粉丝· \d/)
  await expect(page.getByRole('button', { name: /关注$/ })).toHaveCount(0)
})

test('the list of members that a search has found loads more after a step back, even without numbers of fans', async ({
  page,
  sandbox,
}) => {
  const members = Array.from({ length: 35 }, (_, index) => ({ userId: 500 + index, nickname: `露营${index + 1}号` }))
  // Serves the slice that the request asks for. With 10 items per page, page 2 gives the members
  // at index 10 to 19, and a page past the end gives an empty list.
  await page.route('**/communitysearch/user/list*', (route) => {
    const { searchParams } = new URL(route.request().url())
    const [page, size] = ['currentPage', 'itemsPerPage'].map((name) => Number(searchParams.get(name)))
    const userList = members.slice((page - 1) * size, page * size)
    return route.fulfill({ json: { code: '0', data: { userList } } })
  })
  await sandbox.planResponse({ path: '/membra-web/frontapi/common/follow/count/get', reply: failedResponse, times: 99 })
  await page.goto('/#/community/search-result?keyword=露营')
  const found = pageNamed(page, 'CommunitySearchResult')
  await found.getByRole('tab', { name: '用户' }).tap()
  // Scrolls 300 pixels per attempt, since further members may be loaded only as the list moves.
  // The short timeout ends a failed attempt quickly, so that the next scroll follows soon.
  const scrollToMember = async (number: number) => {
    await expect(async () => {
      await found.locator('.page__scroller').evaluate((scroller) => scroller.scrollBy(0, 300))
      await expect(found.getByText(`露营${number}号`, { exact: true })).toBeInViewport({ timeout: 100 })
    }).toPass({ intervals: [50] })
  }
  await scrollToMember(18)
  await openPage(page, 'AboutUs')
  await page.goBack()
  // Number 35 is the last member, so the list must go on loading to its very end after the return.
  await scrollToMember(35)
})

test('a post disappears from the list of favourites, whether it is removed there or on the post’s page', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  // Both posts are added on the server before the list is opened, so its first load already
  // contains them.
  for (const postId of [5002, 5005])
    await postToServer(page, '/api/frontapi/postdetail/post/collection/add', { postId })
  await page.goto('/#/post/collection')
  const favoritePosts = pageNamed(page, 'PostCollection')
  const rows = favoritePosts.getByRole('listitem')
  await expect(rows).toHaveCount(2)
  const { x, y } = (await rows.first().boundingBox())!
  // A swipe of 240 pixels to the left at constant height, which has to come before the tap on the
  // row's button for removal.
  await drag(page, [x + 300, y + 40], [x + 60, y + 40])
  await rows.first().getByRole('button', { name: '取消收藏' }).tap()
  await expect(rows).toHaveCount(1)

  await rows.getByText('第一次露营带什么').tap()
  const post = pageNamed(page, 'MyPostDetail')
  await post.getByRole('button', { name: /^收藏/ }).tap()
  // Waits until the post's page shows the removal. An immediate step back could reach the list
  // before the change has taken effect.
  await expect(post.getByRole('button', { name: /^收藏/ })).toHaveAttribute('aria-pressed', 'false')
  await page.goBack()
  await favoritePosts.getByRole('button', { name: '去逛逛' }).tap()
  await expect(pageNamed(page, 'Community')).toBeVisible()
})

test('the notices among the community’s messages open as pages', async ({ page }) => {
  await page.goto('/#/community')
  const tab = pageNamed(page, 'Community')
  await tab.getByRole('tab', { name: '消息' }).tap()
  await tab.getByRole('button', { name: '活动公告' }).tap()
  const subject = pageNamed(page, 'CommunityMessageSpecial')
  await expect(subject.getByRole('listitem')).toHaveCount(2)
  await subject.getByText('第一次去露营，这份清单就够了').tap()
  await expect(pageNamed(page, 'CommunityMessageDetail').getByText('看天气')).toBeVisible()
})
