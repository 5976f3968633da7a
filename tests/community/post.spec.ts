/*
 * Drives the community's post page in a browser: liking, commenting, replying, deleting, and
 * showing long lists of comments. The first two tests reach a post through its card in the search
 * results, while the other three open post 5001 by its address. Failures and refusals are planned
 * in the sandbox. The third and fourth tests instead answer the comment requests with
 * `page.route`, from arrays that stand for the server's data and change during the test. Plans and
 * routes have to be in place before the tap or navigation that causes the request.
 */
import type { Route } from '@playwright/test'
import { expect, holdRequests, loseResponse, recordToasts, openPage, pageNamed, test } from '../shopper'

test('a post can be liked and commented on, and its card in the search results then shows the like', async ({
  page,
  context,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await page.goto('/#/search/result?keyword=露营')
  const results = pageNamed(page, 'SearchResult')
  await results.getByRole('tab', { name: '社区' }).tap()
  // A locator is resolved anew at each use, so `card` serves again after the return from the post.
  // The filter demands a like button inside the card, because the last check reads that button's
  // state.
  const card = results
    .getByRole('article')
    .filter({ has: page.getByRole('button', { name: '点赞' }) })
    .first()
  await card.locator('.post-card__open').tap()

  const post = pageNamed(page, 'MyPostDetail')
  const like = post.locator('.comment-top').getByRole('button', { name: '点赞' })
  await like.tap()
  await expect(like).toHaveAttribute('aria-pressed', 'true')

  const add = '/postdetail/post/comment/add'
  // The second of delay keeps the first comment under way while the next text is typed. The
  // response must then not clear 还有 from the field.
  await sandbox.planResponse({ path: `/api/frontapi${add}`, delay: 1000 })
  const line = post.getByRole('textbox')
  await line.fill('周末就去试试')
  await line.press('Enter')
  await line.fill('还有') // typed while the first comment is being sent
  const comment = post.getByText('周末就去试试')
  await expect(comment).toBeVisible()
  await expect(line).toHaveValue('还有')
  await comment.tap()
  const replyField = page.getByPlaceholder('回复@')
  await replyField.fill('带上天幕')
  await replyField.press('Enter')
  const sentReply = post.getByText('带上天幕')
  await expect(sentReply).toBeVisible()
  await expect(replyField).toBeHidden()

  // The shopper answers their own reply with the same text. This counts as another reply, even if responses get lost.
  const toasts = await recordToasts(page)
  await sentReply.tap()
  await expect(replyField).toBeFocused()
  await replyField.fill('带上天幕')
  // The failed attempt has to leave the text in the field, so that Enter can send it again.
  await sandbox.planResponse({ path: `/api/frontapi${add}`, fails: true })
  await replyField.press('Enter')
  await expect.poll(toasts).toContain('网络不给力')
  await expect(replyField).toHaveValue('带上天幕')
  await loseResponse(page, add)
  await replyField.press('Enter')
  await expect(replyField).toBeHidden()
  // One match would mean that the second reply was taken for a repetition of the first, three that
  // the retry after the lost response was stored twice.
  await expect(sentReply).toHaveCount(2)

  // A long press on one's own comment offers to delete it, together with its replies.
  const { x, y } = (await comment.boundingBox())!
  // Playwright's `tap` can't hold the finger down, so the touch is sent through the DevTools
  // protocol, which is available in Chromium browsers only.
  const finger = await context.newCDPSession(page)
  await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: x + 5, y: y + 5 }] })
  // The finger rests for 400 ms between start and end, which makes this a long press. A touch end
  // must carry no touch points.
  await page.waitForTimeout(400)
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await page.getByText('删除').tap()
  const refusal = { code: '1', message: '系统繁忙' }
  // If the page asks for the comment list after the deletion, it gets this refusal. The comment
  // and its replies have to vanish all the same.
  await sandbox.planResponse({ path: '/api/frontapi/postdetail/post/comment/list', reply: refusal })
  await page.getByRole('button', { name: '确认' }).tap()
  await expect(comment).toHaveCount(0)
  await expect(sentReply).toHaveCount(0)

  await page.goBack()
  await expect(post).toHaveCount(0)
  await expect(card.getByRole('button', { name: '点赞' })).toHaveAttribute('aria-pressed', 'true')
})

test('liking a post that was deleted meanwhile shows the reason, and keeps the half-written comment', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await page.goto('/#/search/result?keyword=露营')
  const results = pageNamed(page, 'SearchResult')
  await results.getByRole('tab', { name: '社区' }).tap()
  await results.locator('.post-card__open').first().tap()
  const post = pageNamed(page, 'MyPostDetail')
  const like = post.locator('.comment-top').getByRole('button', { name: '点赞' })
  // Opening the post has to be finished before the refusals are planned, otherwise they could hit
  // the first load of the post.
  await expect(like).toBeVisible()

  const reply = { code: '1', message: '帖子不存在或已删除' }
  // Both the like and the request for the post itself are refused. The high count covers repeated
  // requests too.
  for (const call of ['like/add', 'info/get'])
    await sandbox.planResponse({ path: `/api/frontapi/postdetail/post/${call}`, reply, times: 20 })
  const comment = post.getByRole('textbox')
  await comment.fill('我家也是这么')
  const toasts = await recordToasts(page)
  // The wait starts before the tap, since a response that came earlier would be missed. Once the
  // post's own request is refused as well, the page has had its chance to drop the half-written
  // text.
  const response = page.waitForResponse('**/post/info/get*')
  await like.tap()
  await response
  await expect.poll(toasts).toContain(reply.message)
  await expect(like).toHaveAttribute('aria-pressed', 'false')
  await expect(comment).toHaveValue('我家也是这么')
})

test('a new comment is scrolled into view, and the focus moves to the comments', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  const makeReply = (id: number, content: string) => ({ id, userId: 2, nickname: '小满', content })
  // The replies grow with `nth`: 5 characters plus 60, 120 or 180, so 65, 125 and 185 in total.
  const replies = [1, 2, 3].map((nth) => makeReply(100 + nth, `说来话长，${'真的，'.repeat(20 * nth)}`))
  // The list carries just the first reply of each comment. The full three come from the other
  // route 100 ms later, so comments can grow after the page has been laid out, and push a new
  // comment out of view.
  const comments = [1, 2, 3, 4, 5, 6].map((id) => ({ ...makeReply(id, `第${id}条`), subList: replies.slice(0, 1) }))
  await page.route('**/comment/list*', (route) => route.fulfill({ json: { code: '0', data: comments } }))
  await page.route('**/comment/sub/list*', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 100))
    await route.fulfill({ json: { code: '0', data: replies } })
  })
  await page.route('**/comment/add', (route) => {
    // With six comments the new one gets id 7, and the next one 8. Putting it at the front of
    // `comments` means that a reloaded list contains it as well, newest first.
    const data = { ...makeReply(comments.length + 1, route.request().postDataJSON().content), subList: [] }
    comments.unshift(data)
    return route.fulfill({ json: { code: '0', data } })
  })
  await page.goto('/#/post/detail?id=5001')
  const post = pageNamed(page, 'MyPostDetail')
  const scroller = post.locator('.page__scroller')
  // The browser limits a scroll position to the end of the content, so 99,999 means the bottom.
  // `as const` keeps each pair a tuple, so that `text` stays a string and `top` a number.
  for (const [text, top] of [
    ['从上面说的', 0],
    ['从下面说的', 99_999],
  ] as const) {
    // Inside the callback, `page` is the scrolling element. The callback runs in the browser and
    // can't see the test's variables, hence `top` is handed over as an argument.
    await scroller.evaluate((page, top) => page.scrollTo(0, top), top)
    await post.getByRole('textbox').fill(text)
    // `press` focuses the button before it sends the key, so the focus is on the button when the
    // comment is sent, and has to move from there to the comments.
    await post.getByRole('button', { name: '发送' }).press('Enter')
    await expect(post.getByText(text)).toBeInViewport()
    await page.waitForTimeout(500) // enough time for the page to scroll away, as it would if the focus were lost
    await expect(post.getByText(text)).toBeInViewport()
    await expect(post.getByRole('region', { name: '评论' })).toBeFocused()
  }
})

test('of 120 comments only those near the screen are rendered, and the unfolded ones stay unfolded', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  // Ids stay unique across comments: reply 2 of comment 3 gets 3002.
  const makeReply = (top: number, nth: number) => ({ id: 1000 * top + nth, userId: 2, content: `回复${nth}` })
  const makeComment = (id: number) => {
    const content = `第${id}条，${'说来话长，'.repeat(40)}`
    return { id, userId: 2, content, subList: [makeReply(id, 1)] }
  }
  const all = Array.from({ length: 120 }, (_, index) => makeComment(index + 1))
  // Answers a request with the rows that `rowsFor` picks by the numbers in the query. A missing
  // parameter counts as 0, since `Number(null)` is 0.
  const respondWithRows = (route: Route, rowsFor: (param: (name: string) => number) => object[]) => {
    const { searchParams } = new URL(route.request().url())
    return route.fulfill({ json: { code: '0', data: rowsFor((name) => Number(searchParams.get(name))) } })
  }
  // Pages count from 1: page 2 with a limit of 20 gives `slice(20, 40)`, which is comments 21 to
  // 40.
  await page.route('**/comment/list*', (route) =>
    respondWithRows(route, (param) => all.slice((param('page') - 1) * param('limit'), param('page') * param('limit'))),
  )
  // These numbers are shared by all comments. With `filterFirst=1` the first is skipped, and the
  // answer is reply 2 alone.
  const replies = [1, 2]
  await page.route('**/comment/sub/list*', (route) =>
    respondWithRows(route, (param) =>
      replies.slice(param('filterFirst')).map((nth) => makeReply(param('parentCommentId'), nth)),
    ),
  )
  // The executor of a promise runs at once, so `respond` is set before anyone can call it.
  // TypeScript can't tell, hence the `!`.
  let respond!: () => void
  const released = new Promise<void>((resolve) => (respond = resolve))
  await page.route('**/comment/add', async (route) => {
    // The third reply doesn't exist on the server until `respond` is called, and the response
    // doesn't contain it either.
    await released
    replies.push(3)
    await route.fulfill({ json: { code: '0', data: { point: 0 } } })
  })
  await page.goto('/#/post/detail?id=5001')

  const post = pageNamed(page, 'MyPostDetail')
  const rows = post.locator('.comment-item')
  // 第1条 doesn't match 第10条 or 第101条, because 条 has to follow the 1 directly.
  const first = rows.filter({ hasText: '第1条' })
  await first.getByRole('button', { name: '全部' }).tap()
  await first.getByRole('button', { name: '展开剩余1条评论' }).tap()
  const unfolded = first.getByRole('button', { name: '收起' })
  // Two things were unfolded, the long text and the remaining reply, and each now has its own
  // button 收起.
  await expect(unfolded).toHaveCount(2)
  await first.getByRole('button', { name: '第1条' }).tap()
  const popup = page.getByRole('dialog', { name: '评论' })
  await popup.getByRole('textbox').fill('回复3')
  await popup.getByRole('button', { name: '发送' }).tap()
  await page.goBack()
  await expect(popup).toBeHidden()

  const scroller = post.locator('.page__scroller')
  const last = rows.filter({ hasText: '第120条' })
  const scrollDown = () => scroller.evaluate((page) => page.scrollTo(0, page.scrollHeight))
  // The list gets longer as further pages load, so one jump to the bottom isn't enough. The poll
  // scrolls again every 100 ms until comment 120 is visible.
  const scrollToEnd = () =>
    expect.poll(() => scrollDown().then(() => last.isVisible()), { intervals: [100] }).toBe(true)
  const scrollToTop = () => scroller.evaluate((page) => page.scrollTo(0, 0))
  await scrollToEnd()
  await expect(first).toHaveCount(0)
  // The reply's response arrives while its comment isn't rendered at all. The new reply must still
  // be there when the comment is rendered again.
  const response = page.waitForResponse('**/comment/add')
  respond()
  await response
  await scrollToTop()
  await expect(first).toContainText('回复3')

  await scrollToEnd()
  await openPage(page, 'AboutUs')
  // The list is requested again on the return. The fresh rows must neither move the page away from
  // the last comment nor, as checked below, fold the first one.
  const returned = page.waitForResponse('**/comment/list*')
  await page.goBack()
  await returned
  await expect(last).toBeInViewport()
  await expect(first).toHaveCount(0)

  await scrollToTop()
  await expect(unfolded).toHaveCount(2)
})

test('a comment stays in its field until it is sent, and then only what was typed since', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await page.goto('/#/post/detail?id=5001')
  const post = pageNamed(page, 'MyPostDetail')
  const field = post.getByRole('textbox')
  // The time makes the text unique, so `getByText` can't find a comment from an earlier run.
  const comment = `学到了${Date.now()}`
  const respond = await holdRequests(page, 'comment/add')
  await field.fill(comment)
  await field.press('Enter')
  await expect(post.getByRole('button', { name: '发送' })).toHaveAttribute('aria-busy', 'true')
  await expect(field).toHaveValue(comment)
  // `pressSequentially` adds to the text, where `fill` would replace it. The field holds the
  // comment plus 谢谢, and the response may remove just the part that was sent.
  await field.pressSequentially('谢谢')
  respond()
  await expect(field).toHaveValue('谢谢')
  await expect(post.getByText(comment)).toBeVisible()
})
