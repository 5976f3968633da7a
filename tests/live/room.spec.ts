/*
 * Follows viewers through live rooms: chat, likes, playback, buying, reports and sharing. Most
 * tests open a room by its number, as a guest or after a login, and change what the room receives
 * by planned replies, routed requests or a routed chat socket. These have to be in place before
 * the room opens if they concern its first requests. Results are read from the page, from the
 * sandbox's own page or from the requests it recorded. Several tests hold or delay an answer in
 * order to act while it is pending.
 */
import type { Page, WebSocketRoute } from '@playwright/test'
import { fillAddress } from '../cart/buying'
import { composeText, drag, expect, holdRequests, recordToasts, pageNamed, test, type Sandbox } from '../shopper'

/**
 * Logs in a member with addresses and returns the room once its like button shows a number from 1
 * up. That number means the live's figures have arrived, so later readings don't start from an
 * empty count. A live without likes would never get past this wait.
 */
async function enterRoom(page: Page, sandbox: Sandbox, liveId: number) {
  await sandbox.logIn(page, { hasAddresses: true })
  await page.goto(`/#/livestream?liveId=${liveId}`)
  const room = pageNamed(page, 'Livestream')
  await room.getByLabel(/^点赞 [1-9]/).waitFor()
  return room
}

test('messages and likes reach all viewers of a live, and only those who are watching are counted', async ({
  page,
  friend,
  sandbox,
  request,
}) => {
  let chat: WebSocketRoute
  // Messages still pass in both directions, but the kept route lets the test send its own messages
  // to this page. The friend's page isn't routed and doesn't get them.
  await page.routeWebSocket(/live-web\/im/, (route) => {
    chat = route
    route.connectToServer()
  })
  // No other story may use this live room, since its viewers would be counted, too.
  const [mine, theirs] = [await enterRoom(page, sandbox, 8008), await enterRoom(friend, sandbox, 8008)]
  // Finds the live's title on the sandbox's page and takes the first viewer figure after it. The
  // `s` flag lets the search run across line breaks. Without a match the result is undefined, and
  // the poll tries again.
  const countViewers = async () =>
    /通勤跑鞋开箱.*?真实观众">(\d+)</s.exec(await (await request.get('/sandbox/')).text())?.[1]
  await expect.poll(countViewers).toBe('2')

  // Fills in the text, has `composeText` add the open word, and returns the send button without
  // pressing it, so that the caller can choose between a tap and a key.
  async function typeComment(text: string, openWord: string) {
    await mine.getByRole('button', { name: '说点什么吧~' }).tap()
    await mine.getByPlaceholder('说点什么...').fill(text)
    await composeText(page, openWord)
    return mine.getByRole('button', { name: '发送' })
  }
  await (await typeComment('这个草莓<b>甜</b>', '吗')).tap()
  // The tags must appear as typed: if they were taken as markup, they would be missing from the
  // text. A count of 1 also rules out that the sender sees the comment twice, once as sent and
  // once as received.
  for (const room of [theirs, mine]) await expect(room.getByText('这个草莓<b>甜</b>吗')).toHaveCount(1)
  await expect(mine.getByPlaceholder('说点什么...')).toBeHidden()

  const text = '这个草莓是今天早上刚摘的吗？'.repeat(3)
  // Eight long messages, numbered 0 to 7 so that the last one can be told from the rest. Together
  // they are meant to overfill the list, which the drag below needs.
  const crowd = Array.from({ length: 8 }, (_, index) => ({
    type: 'text',
    from: '9',
    payload: { text: `${index} ${text}` },
  }))
  chat!.send(JSON.stringify({ messages: { list: crowd } }))
  const last = mine.getByText(`7 ${text}`)
  await expect(last).toBeInViewport({ ratio: 0.9 })
  const { x, y } = (await last.boundingBox())!
  // Dragging down by 200 pixels moves the list back to older messages, and the newest leaves the
  // view. A new comment of the viewer's own must then bring the list to its end again.
  await drag(page, [x + 50, y], [x + 50, y + 200])
  await expect(last).not.toBeInViewport()
  await page.waitForTimeout(500) // waits until the list has stopped gliding, since a tap would otherwise only stop it
  // Presses the button by a key, so that the focus leaves the field. The list must still show the new comment.
  await (await typeComment('', '我也想知道')).press('Enter')
  await expect(mine.getByText('我也想知道')).toBeInViewport({ ratio: 0.9 })

  // Reads the figure from the button's label: “点赞 12” becomes 12. A label without a figure gives
  // 0, since an empty text converts to 0.
  const readLikeCount = async (room = mine) =>
    Number((await room.getByLabel(/^点赞/).getAttribute('aria-label'))?.replace('点赞', ''))
  const before = await readLikeCount()
  for (let tap = 0; tap < 5; tap++) {
    await mine.getByLabel(/^点赞/).tap()
    await page.waitForTimeout(110) // two taps within 100 ms count as one
  }
  // The viewer's own count is read once, since it must rise without waiting for the server. The
  // friend's count arrives through the chat, so it is polled.
  expect(await readLikeCount()).toBe(before + 5)
  await expect.poll(() => readLikeCount(theirs)).toBe(before + 5)

  await mine.getByRole('button', { name: /^直播商品/ }).tap()
  await page.getByRole('dialog', { name: '直播商品' }).getByRole('article').first().tap()
  await expect(pageNamed(page, 'ProductDetail')).toBeVisible()
  // A look at a product ends the watching, and the step back starts it again. So the count goes
  // from 2 to 1 and back to 2, before the friend's leaving makes it 1 for good.
  await expect.poll(countViewers).toBe('1')
  await page.goBack()
  await expect.poll(countViewers).toBe('2')
  await friend.close()
  await expect.poll(countViewers).toBe('1')
})

test('a guest sees when the host of a live pauses and returns, but no button to follow the host', async ({
  page,
  sandbox,
}) => {
  await page.goto('/#/livestream?liveId=8009')
  const room = pageNamed(page, 'Livestream')
  await expect(room.getByRole('heading', { name: /店/ })).toBeVisible()
  await sandbox.press('lives', 8009, '暂停')
  await expect(room.getByText('主播暂时离开啦')).toBeVisible()
  await sandbox.press('lives', 8009, '继续')
  await expect(room.getByText('主播暂时离开啦')).toBeHidden()
  await expect(room.getByRole('button', { name: '关注' })).toHaveCount(0)
  await room.getByRole('button', { name: '说点什么吧~' }).tap()
  await expect(pageNamed(page, 'UserLogin')).toBeVisible()
})

test('the first like in a live counts, even if the server has no figures yet', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await sandbox.planResponse({
    path: '/live-web/frontapi/livestream/livedata/info/get',
    times: 99,
    reply: { code: '0', data: null },
  })
  // Drops the live's figures, which the chat server sends every few seconds, and the hearts of other viewers, so that
  // only the shopper's own heart counts.
  await page.routeWebSocket(/live-web\/im/, (route) => {
    // With this handler, messages from the server reach the page only if they are sent on here, so
    // leaving one out drops it. Messages from the page to the server still pass by themselves.
    route.connectToServer().onMessage((message) => {
      if (!String(message).includes('"type":"custom"')) route.send(message)
    })
  })
  await page.goto('/#/livestream?liveId=8010')
  await page.getByRole('button', { name: '点赞 0' }).tap()
  await expect(page.getByRole('button', { name: '点赞 1' })).toBeVisible()
  await expect(page.getByText(/[1-9]\d*人观看/)).toBeVisible()
})

test('a live starts even if its first picture takes seconds to load', async ({ page }) => {
  // Holds each media segment for four seconds and then passes it on, so the start is slow but
  // nothing fails.
  await page.route(/\.m4s$/, async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 4000))
    await route.fallback()
  })
  await page.goto('/#/livestream?liveId=8010')
  await expect(page.getByText('直播加载中…')).toBeVisible()
  const playedSeconds = () => page.locator('video').evaluate((video: HTMLVideoElement) => video.currentTime)
  await expect.poll(playedSeconds, { timeout: 30_000 }).toBeGreaterThan(0)
  await expect(page.getByText('直播加载中…')).toBeHidden()
})

test('a live that can’t be played says so, and starts as soon as it has a playable stream', async ({ page }) => {
  // The route reads this variable at each request, so a new value changes the next reply about the
  // live while the page stays open.
  let change: object | undefined = { status: 4, playAddress: null }
  await page.route(/live\/info\/get/, async (route) => {
    const response = await route.fetch()
    const { data, ...reply } = await response.json()
    // The fields in `change` replace those of the real reply. Once it is undefined, spreading it
    // adds nothing, and the real reply gets through.
    await route.fulfill({ response, json: { ...reply, data: { ...data, ...change } } })
  })
  await page.goto('/#/livestream?liveId=8010')
  const playbackError = page.getByText('直播画面暂时无法播放')
  await expect(playbackError).toBeVisible()
  // Browsers can't play an rtmp address. So a reply that has an address, and the live's real
  // status again, must still leave the error on the page.
  change = { playAddress: 'rtmp://live.example.com/8010' }
  await page.waitForResponse(/live\/info\/get/)
  await expect(playbackError).toBeVisible()
  change = undefined
  await expect(playbackError).toBeHidden()
  const playedSeconds = () => page.locator('video').evaluate((video: HTMLVideoElement) => video.currentTime)
  await expect.poll(playedSeconds).toBeGreaterThan(0)
})

test('a live that the phone has paused can be started by a button, which a long chat doesn’t cover', async ({
  page,
  sandbox,
}) => {
  // Imitates a browser that refuses playback before the first click. The script runs before the
  // app's own, so the app meets the replaced `play`. The listener works in the capture phase and
  // so runs before the button's handler, whose own call of `play` is then allowed.
  await page.addInitScript(() => {
    const { play } = HTMLMediaElement.prototype
    let isTapped = false
    window.addEventListener('click', () => (isTapped = true), true)
    HTMLMediaElement.prototype.play = async function () {
      if (!isTapped) throw new DOMException('', 'NotAllowedError')
      return play.call(this)
    }
  })
  await page.routeWebSocket(/live-web\/im/, (route) => {
    // Twelve short messages, numbered 0 to 11, fill the chat as soon as the socket opens. The text
    // ending in 11 shows that the whole list has arrived.
    const list = Array.from({ length: 12 }, (_, index) => ({
      type: 'text',
      from: '9',
      payload: { text: `草莓甜吗${index}` },
    }))
    route.connectToServer()
    route.send(JSON.stringify({ messages: { list } }))
  })
  const room = await enterRoom(page, sandbox, 8007)
  await expect(room.getByText('草莓甜吗11')).toBeVisible()
  const player = room.locator('video').first()
  const play = room.getByRole('button', { name: '点击播放' })
  // The first round starts a video that was refused. It ends with a pause from outside the app, as
  // a phone call would cause, so the second round needs the button to come back.
  for (const _ of ['at the start', 'after a call']) {
    await play.tap()
    await expect
      .poll(() => player.evaluate((video: HTMLVideoElement) => !video.paused && video.currentTime > 0))
      .toBe(true)
    await expect(play).toBeHidden()
    await player.evaluate((video: HTMLVideoElement) => video.pause())
  }
})

test('goods of a live can be added to the cart in quick succession, and bought without leaving the live', async ({
  page,
  sandbox,
}) => {
  const sheetScript = /exampleSku.*js$/
  // Without its script the sheet can't open, so the first tap must end in a message instead of
  // doing nothing.
  await page.route(sheetScript, (route) => route.abort())
  const room = await enterRoom(page, sandbox, 8010)
  await room.getByRole('button', { name: /^直播商品/ }).tap()
  const bag = page.getByRole('dialog', { name: '直播商品' })
  const apple = bag.getByRole('article').filter({ hasText: '青王林苹果' })
  await apple.getByRole('button', { name: '加入购物车' }).tap()
  await expect(page.getByText('网络不给力，请稍后再试')).toBeVisible()

  await page.unroute(sheetScript)
  await page.waitForTimeout(300) // without this pause, the next tap would make a double tap
  // The late answer leaves time to choose the second product while the first is still being added.
  await sandbox.planResponse({ path: '/frontier-trade-web/frontapi/cart/add/update', delay: 1000 })
  await apple.getByRole('button', { name: '加入购物车' }).tap()
  await bag.getByRole('article').filter({ hasText: '丹东99草莓' }).getByRole('button', { name: '加入购物车' }).tap()
  const sheet = page.getByRole('dialog', { name: '选择商品规格' })
  await sheet.getByText('3斤装').tap()
  await sheet.getByRole('button', { name: '加入购物车' }).tap()
  await expect(sheet).toBeHidden()
  const sentCartRequests = () => sandbox.requests('/frontier-trade-web/frontapi/cart/add/update')
  // Exactly two requests may have been sent, both with the live's number. The attempt without the
  // script must not have sent one. `Number` accepts the id as text or as a number.
  await expect
    .poll(async () => (await sentCartRequests()).map(({ body }: any) => Number(body.detail.liveId)))
    .toEqual([8010, 8010])

  await page.waitForTimeout(500) // the app ignores taps right after a sheet has closed by itself
  // The price is read before the tap and must turn up again in the checkout.
  const price = /¥[\d.]+/.exec(await apple.innerText())![0]
  await apple.getByRole('button', { name: '去抢购' }).tap()
  await expect(pageNamed(page, 'OrderConfirm').getByText(price).first()).toBeVisible()
  await page.goBack()
  await expect(bag).toBeVisible()
})

test('a live shows why the viewer can’t write messages, and why the list of goods is empty', async ({
  page,
  sandbox,
}) => {
  const refuseCall = (path: string, message: string) =>
    sandbox.planResponse({ path: `/live-web/frontapi/${path}`, times: 100, reply: { code: '1', message } })
  await refuseCall('living/im/sig/get', '您已被禁言')
  await refuseCall('livestream/liveproduct/info/list', '本场商品已下架')
  await sandbox.logIn(page)
  await page.goto('/#/livestream?liveId=8002')
  await page.getByRole('button', { name: '您已被禁言' }).tap()
  // Recording starts before the message is sent, so that a toast that soon disappears is still
  // found.
  const toasts = await recordToasts(page)
  await page.getByPlaceholder('说点什么...').fill('你好')
  await page.getByRole('button', { name: '发送' }).tap()
  await expect.poll(toasts).toContain('您已被禁言')
  await page.getByRole('button', { name: /^直播商品/ }).tap()
  await expect(page.getByRole('dialog', { name: '直播商品' }).getByText('本场商品已下架')).toBeVisible()
})

test('a live that doesn’t exist says so once, with a way back', async ({ page }) => {
  await page.goto('/#/livestream?liveId=1')
  const room = pageNamed(page, 'Livestream')
  await expect(page.getByText('直播间不存在')).toHaveCount(1)
  await expect(room.getByLabel(/^点赞/)).toHaveCount(0)
  await room.getByRole('button', { name: '返回' }).tap()
  await expect(pageNamed(page, 'Index')).toBeVisible()
})

test('a viewer’s report about a live reaches the retailer with its reason and picture', async ({
  page,
  sandbox,
  request,
}) => {
  const room = await enterRoom(page, sandbox, 8002)
  await room.getByRole('button', { name: '更多' }).tap()
  await page.getByRole('button', { name: '举报' }).tap()
  await page.getByRole('button', { name: '售卖假货' }).tap()
  await page.getByRole('dialog').getByRole('textbox').fill('羊绒含量不对')
  // The wait for the file dialog must begin before the tap that opens it.
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('dialog').getByText('选择图片').tap()
  await (await chooser).setFiles({ name: 'a.png', mimeType: 'image/png', buffer: await page.screenshot() })
  await page.getByRole('button', { name: '提交' }).tap()
  await expect(page.getByText('举报成功')).toBeVisible()
  await expect(page.getByRole('button', { name: '提交' })).toBeHidden()
  expect(await (await request.get('/sandbox/')).text()).toContain('售卖假货：羊绒含量不对')
  const [{ body }] = await sandbox.requests('/live-web/frontapi/livestream/livereport/info/add')
  // The picture is uploaded on its own, and the report carries just its address.
  expect(body).toMatchObject({ liveId: '8002', pics: [expect.stringMatching(/\/upload\//)] })
})

test('sharing a live copies a clean link without a request, and draws a poster with a code', async ({
  page,
  sandbox,
  context,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await sandbox.logIn(page)
  // The address has chat text stuck to the number, as happens when a link is copied out of a
  // message. The room must still open, and the copied link must end in 8010 without that text.
  await page.goto('/#/livestream?liveId=8010，快来看')
  await page.getByRole('button', { name: '分享', exact: true }).tap()
  await page.getByRole('button', { name: '复制链接' }).tap()
  const link = new URL('/#/livestream?liveId=8010', page.url()).href
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe(link)
  await page.getByRole('button', { name: '海报' }).tap()
  await expect(page.getByRole('img', { name: '海报' })).toBeVisible()
  const [{ body }] = await sandbox.requests('/social-web/weixin/getQrImgBase64')
  expect(body).toMatchObject({ bizType: 50, liveId: '8010', page: 'pages/main/wx-share-page' })
  expect(await sandbox.requests('/social-web/frontapi/common/share/code/add')).toEqual([])
})

test('a member without an address can add one while buying in a live', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await page.goto('/#/livestream?liveId=8010')
  await page.getByRole('button', { name: /^直播商品/ }).tap()
  const bag = page.getByRole('dialog', { name: '直播商品' })
  await bag.getByRole('article').filter({ hasText: '丹东99草莓' }).getByRole('button', { name: '去抢购' }).tap()
  await page.getByRole('button', { name: /^送至/ }).tap()
  const addressSheet = page.getByRole('dialog', { name: '配送至' })
  await addressSheet.getByRole('button', { name: '新增收货地址' }).tap()

  await fillAddress(page)
  await page.getByRole('button', { name: '保存' }).tap()
  // The button must show the new address without another choice, and the purchase stays open
  // meanwhile.
  await expect(page.getByRole('button', { name: /^送至：浙江省杭州市西湖区/ })).toBeVisible()
})

test('of two goods tapped one after the other, the first is bought, and none if the viewer closes the list', async ({
  page,
  sandbox,
}) => {
  const room = await enterRoom(page, sandbox, 8010)
  const bag = page.getByRole('dialog', { name: '直播商品' })
  const checkout = pageNamed(page, 'OrderConfirm')
  const buy = (name: string) =>
    bag.getByRole('article').filter({ hasText: name }).getByRole('button', { name: '去抢购' }).tap()

  await room.getByRole('button', { name: /^直播商品/ }).tap()
  // Holds the request for the product until `respond` is called, so that the list can be closed in
  // between.
  let respond = await holdRequests(page, '/frontapi/product/get', 1)
  await buy('青王林苹果')
  await page.goBack()
  await expect(bag).toBeHidden()
  respond()
  // An answer that comes after the list was closed must not open the checkout. The pause gives it
  // time to do so, as a count of 0 would otherwise pass at once.
  await page.waitForTimeout(1000)
  await expect(checkout).toHaveCount(0)

  await room.getByRole('button', { name: /^直播商品/ }).tap()
  respond = await holdRequests(page, '/frontapi/product/get', 1)
  await buy('青王林苹果')
  await page.waitForTimeout(500)
  // The second tap comes while the first product is still pending. It must have no effect, neither
  // replacing the first purchase nor opening a sheet for its own product, which the last check
  // confirms after the step back.
  await buy('丹东99草莓')
  respond()
  await expect(checkout.getByText('青王林苹果')).toBeVisible()
  await page.goBack()
  await expect(bag).toBeVisible()
  await expect(page.getByRole('dialog', { name: '选择商品规格' })).toHaveCount(0)
})
