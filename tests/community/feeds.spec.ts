/*
 * Checks the community's feeds, searches and topic pages, mostly for what happens when content
 * arrives late or a finger lands on something that moves. Responses are planned in the sandbox,
 * and some requests are held until the test releases them, so that a layout can be measured before
 * and after the arrival. Plans and holds must be set up before the page is opened. Locators are
 * evaluated anew at each use, so one defined early also finds cards that were rendered again
 * later.
 */
import type { PostInfo } from '@/api/post'
import { filmUrl, posterPictureUrl } from '../../sandbox/pictures/picture-urls'
import { drag, expect, holdRequests, pageNamed, namesOfOpenPages, test } from '../shopper'

test('a post liked in the community tab is still liked after a look at another tab', async ({ page, sandbox }) => {
  await page.goto('/#/community')
  const tab = pageNamed(page, 'Community')
  await tab.getByRole('tab', { name: '关注' }).tap()
  await expect(tab.getByText('登录后即可查看关注动态~')).toBeVisible()

  await sandbox.logIn(page)
  // The tab was opened by a visitor who wasn't logged in, so it is loaded again to take up the
  // login.
  await page.reload()
  await tab.getByRole('button', { name: '#周末去露营#' }).tap()
  const cards = tab.getByRole('article')
  await expect(cards.filter({ hasText: '草莓' })).toHaveCount(0)
  const card = cards.filter({ hasText: '第一次露营带什么' })
  const like = card.getByRole('button', { name: '点赞' })
  await expect(like).toHaveAttribute('aria-pressed', 'false')
  await like.tap()
  await expect(like).toHaveAttribute('aria-pressed', 'true')

  // The like is still there after a look at another tab.
  await tab.getByRole('tab', { name: '关注' }).tap()
  // This text differs from the request to log in seen above: the shopper is known now, but follows
  // nobody.
  await expect(tab.getByText('关注列表还是空的哦~')).toBeVisible()
  await tab.getByRole('tab', { name: '相似' }).tap()
  await expect(like).toHaveAttribute('aria-pressed', 'true')
  await card.getByRole('button', { name: '追风' }).tap()
  await expect(pageNamed(page, 'ProductDetail')).toBeVisible()
})

test('activities can be filtered by theme and state, and keep the filter when sorted by date', async ({
  page,
  sandbox,
}) => {
  await page.goto('/#/community')
  const tab = pageNamed(page, 'Community')
  await tab.getByRole('tab', { name: '活动' }).tap()
  await tab.getByRole('tab', { name: '所用' }).tap()
  await expect(tab.getByText('咖啡品鉴会')).toHaveCount(0)
  for (const [menu, option] of [
    ['报名状态', '报名未开始'],
    ['最热', '最新'],
  ]) {
    await tab.getByRole('button', { name: menu, exact: true }).tap()
    // The option is searched for in the whole page, not just in the tab, so it is found wherever
    // the opened menu is placed.
    await page.getByRole('button', { name: option, exact: true }).tap()
  }
  await expect(tab.getByText('露营好物交换集市')).toBeVisible()
  const requests = await sandbox.requests('/search/frontapi/activity/list')
  // The last request comes after the choice of the order. That it still carries applyStatus shows
  // that sorting hasn't dropped the filter chosen before.
  expect(requests.at(-1)!.body).toMatchObject({ type: 3, sortType: 3, applyStatus: [1], activityStatus: [1, 2] })
})

test('a community search finds posts and members, who can be followed at once', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await page.goto('/#/community/search-result?keyword=露营')
  const results = pageNamed(page, 'CommunitySearchResult')
  await expect(results.getByRole('article').filter({ hasText: '第一次露营带什么' })).toBeVisible()
  await results.getByRole('tab', { name: '用户' }).tap()
  const member = results.getByRole('listitem').filter({ hasText: '露营老周' })
  await expect(member).toContainText(/粉丝· \d+/)
  // Relies on the check above, which waits for the digits. Without them the pattern would find
  // nothing, and reading its first group would throw.
  const fans = Number(/粉丝· (\d+)/.exec(await member.innerText())![1])
  // Without the exact match, the name would also fit the button for a member already followed,
  // since it contains the same characters.
  await member.getByRole('button', { name: '关注', exact: true }).tap()
  await expect(member.getByRole('button', { name: '已关注' })).toBeVisible()
  await expect(member).toContainText(`粉丝· ${fans + 1}`)
})

test('activities that load late don’t push down the topics in search results', async ({ page, sandbox }) => {
  for (const address of ['/#/community/search-result?keyword=露营', '/#/search/result?keyword=露营']) {
    // The delay is planned again for each address, because each opens its own page of results.
    await sandbox.planResponse({ path: '/search/frontapi/activity/list', delay: 1500 })
    await page.goto(address)
    const results = page.locator('[data-page$=SearchResult]').last()
    // Only the second address contains /search/ with both slashes; the first has /search-result.
    // The general search needs a tap on its community tab first.
    if (address.includes('/search/')) await results.getByRole('tab', { name: '社区' }).tap()
    await expect(results.getByText('相关话题')).toBeVisible()
    // isVisible answers at once, while an expect on the locator would keep trying until the
    // delayed activities arrive. The heading has to hold its place already when the topics appear.
    expect(await results.getByText('相关活动').isVisible(), address).toBe(true)
  }
})

test('a swipe that begins on the community’s floating buttons scrolls the posts, and the buttons disappear with their tab', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await page.goto('/#/pages/main/community')
  const scroller = pageNamed(page, 'Community').locator('.page__scroller')
  const scrollTop = () => scroller.evaluate((element) => element.scrollTop)
  const write = page.getByRole('button', { name: '写动态' })
  const backTop = page.getByRole('button', { name: '回到顶部' })
  await page.getByRole('tab', { name: '活动' }).tap()
  await expect(write).toBeHidden()
  await page.getByRole('button', { name: '我的活动' }).tap()
  await expect.poll(() => namesOfOpenPages(page)).toEqual(['Community', 'ActivityList'])
  await page.getByRole('button', { name: '返回' }).tap()
  await page.getByRole('tab', { name: '相似' }).tap()
  await expect(page.getByRole('article').first()).toBeVisible()
  // Each button is tested from its own scroll position: the one for writing at the top, the one
  // for going back up at 1200 pixels. The const assertion keeps the pairs typed as a locator and a
  // number.
  for (const [floating, start] of [
    [write, 0],
    [backTop, 1200],
  ] as const) {
    await scroller.evaluate((element, top) => element.scrollTo(0, top), start)
    await expect(floating).toBeVisible()
    const { x, y } = (await floating.boundingBox())!
    // The finger moves up by 170 pixels, from y + 20 to y - 150. The feed must follow by more than
    // 100, which leaves room for a part of the swipe that doesn't scroll.
    await drag(page, [x + 20, y + 20], [x + 20, y - 150])
    await expect.poll(scrollTop).toBeGreaterThan(start + 100)
  }
  // Waits until the feed has stopped gliding, since a tap would otherwise only stop it.
  const hasStopped = async () => (await scrollTop()) === (await page.waitForTimeout(100).then(scrollTop))
  await expect.poll(hasStopped).toBe(true)
  await write.tap()
  await expect(pageNamed(page, 'MyPostEdit')).toBeVisible()
})

test('posts don’t move when their pictures load late, and wide pictures keep their proportions after a reload', async ({
  page,
  sandbox,
}) => {
  // %5F is the encoded form of the underscore, so the address is written differently but means the
  // same path.
  const seaPictureUrl = (width: number, height: number) =>
    posterPictureUrl({ title: '海', text: '', look: 'sport', emojis: ['🌊'], width, height }).replaceAll('_', '%5F')
  const path = '/api/frontapi/communitysearch/post/list'
  // Only the first post's picture varies between the calls; its id stays 1, so the app can
  // recognise the post after the reload. Posts 5 to 7 put some distance between the top of the
  // list and the last wide picture.
  const planPostListResponses = (wide: string, times: number) => {
    const postList: Partial<PostInfo>[] = [
      { id: 1, title: '一张宽图', attachDTOList: [{ type: 1, url: wide }] },
      { id: 2, title: '只有文字', attachDTOList: [], auditStatus: 1 },
      { id: 3, title: '一条海岸线', attachDTOList: [{ type: 1, url: seaPictureUrl(1900, 90) }], auditStatus: 3 },
      { id: 4, title: '涨潮的影片', attachDTOList: [{ type: 2, url: filmUrl('outdoors') }], auditStatus: 3 },
      ...[5, 6, 7].map((id) => ({
        id,
        title: `第${id}张`,
        attachDTOList: [{ type: 1, url: seaPictureUrl(600, 400) }],
      })),
      { id: 8, title: '远处的宽图', attachDTOList: [{ type: 1, url: seaPictureUrl(690, 345) }] },
    ]
    return sandbox.planResponse({ path, times, reply: { code: '0', data: { postList, postTopic: [] } } })
  }
  await planPostListResponses(seaPictureUrl(690, 345), 1)
  // Holds back the pictures so that the first title's place can be measured while no cover has
  // loaded yet.
  const sendPictures = await holdRequests(page, '/sandbox-img/')
  await page.goto('/#/community/search-result?keyword=海')
  const card = (title: string) => page.getByRole('article').filter({ hasText: title })
  const coverOf = (title: string) => card(title).getByRole('button', { name: '查看帖子' })
  const coverAspectRatioOf = (title: string) =>
    coverOf(title).evaluate(({ offsetWidth, offsetHeight }: HTMLElement) => offsetWidth / offsetHeight)
  const boxOf = async (title: string, text: string) => (await card(title).getByText(text).boundingBox())!
  await expect(card('远处的宽图')).toBeAttached()
  const before = await boxOf('一张宽图', '一张宽图')
  sendPictures()
  await expect(coverOf('一张宽图').locator('img')).toHaveClass(/image--loaded/)
  // The picture measures 690 by 345, which is a ratio of 2. One decimal of precision allows a
  // deviation of less than 0.05.
  await expect.poll(() => coverAspectRatioOf('远处的宽图')).toBeCloseTo(2, 1)
  expect(await boxOf('一张宽图', '一张宽图')).toEqual(before)

  // The picture has another address after the reload, as from services that sign their addresses each time.
  await planPostListResponses('/sandbox-img/late.jpg', 9)
  await page.reload()
  await expect(coverOf('一张宽图').locator('img')).toHaveAttribute('data-lost')
  // Neither the new address nor a loaded picture can supply the proportions now, so the ratio of 2
  // must come from what was learnt before the reload.
  expect(await coverAspectRatioOf('一张宽图')).toBeCloseTo(2, 1)

  await expect(coverOf('只有文字')).toHaveCount(0)
  await expect(card('只有文字').getByText('·审核中')).toBeInViewport()
  await expect(coverOf('一条海岸线').locator('img')).toHaveClass(/image--loaded/)
  const { y, height } = await boxOf('一条海岸线', '·审核不通过')
  // The lower edge of the state's label may touch the top of the title but not pass it. The
  // picture of 1900 by 90 makes a very flat cover, where the label has little room.
  expect(y + height).toBeLessThanOrEqual((await boxOf('一条海岸线', '一条海岸线')).y)
  const length = await boxOf('涨潮的影片', '8秒')
  // The same check sideways: the film's length must end before the state's label begins.
  expect(length.x + length.width).toBeLessThanOrEqual((await boxOf('涨潮的影片', '·审核不通过')).x)
})

test('a tap on “join the topic” works even if arriving posts have just moved the button away', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  const path = '/api/frontapi/community/post/list'
  const url = posterPictureUrl({ title: '海', text: '', look: 'sport', emojis: ['🌊'], width: 600, height: 860 })
  const data = [1, 2, 3, 4].map((id) => ({
    id,
    title: '一片海',
    likeCount: 1748,
    attachDTOList: [{ type: 1, url }],
  }))
  await sandbox.planResponse({ path, times: 9, reply: { code: '0', data } })
  // The posts are held until the button's position has been measured and the observer is in place.
  // Releasing them earlier could move the button unseen.
  const respond = await holdRequests(page, path)
  await page.goto('/#/topic/detail?id=2')
  const join = page.getByRole('button', { name: '参与话题' })
  await join.waitFor()
  // Recreates a tap that was aimed at the button's old centre but lands after the button has
  // moved. A change of the style attribute is the signal that the move has begun.
  const moved = await join.evaluateHandle((button) => {
    const { left, top, width, height } = button.getBoundingClientRect()
    const [clientX, clientY] = [left + width / 2, top + height / 2]
    const tapped = new Promise<string>((resolve) =>
      new MutationObserver(() => {
        // Ends running animations at once, so that the button is at its final place when the
        // element beneath the old point is looked up.
        for (const move of button.getAnimations()) move.finish()
        const beneath = document.elementFromPoint(clientX, clientY)!
        beneath.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, clientX, clientY }))
        resolve(beneath.className)
      }).observe(button, { attributeFilter: ['style'] }),
    )
    // The promise is wrapped in an object because evaluateHandle waits for a promise returned
    // directly. It would then never get to respond(), which sets off the change that resolves the
    // promise.
    return { tapped }
  })
  respond()
  // Proves that the click hit something other than the button. Otherwise the opened editor below
  // would show no more than an ordinary tap does.
  expect(await moved.evaluate(({ tapped }) => tapped)).not.toContain('topic-join')
  await expect(pageNamed(page, 'MyPostEdit')).toBeVisible()
})
