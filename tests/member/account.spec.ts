/*
 * Covers the member's account pages: closing the account, the login log, birthday, nickname,
 * avatar, linked accounts and size profiles. A test logs in, then prepares trouble through
 * `planResponse`, `holdRequests` or `loseResponse`, and only then acts on the page, because a
 * reply must be planned before the request that it answers. A planned reply without `times` is
 * spent on one request, so a second try reaches the server. Results are read from the page, from
 * the requests that `sandbox` has recorded, or from the server.
 */
import type { Page } from '@playwright/test'
import type { PageName } from '@/kit/pages'
import {
  getFromServer,
  composeText,
  drag,
  expect,
  holdRequests,
  loseResponse,
  newMobileNumber,
  recordToasts,
  openApp,
  openPage,
  pageNamed,
  namesOfOpenPages,
  topPageQuery,
  tapBeforeResponse,
  postToServer,
  test,
  type Sandbox,
} from '../shopper'

const memberInfo = '/crm-web/frontapi/member/info/get'

/** Accepts the conditions for closing the account, and confirms the member's identity with an SMS code. */
async function closeAccount(page: Page, sandbox: Sandbox, mobile: string) {
  await page.getByRole('checkbox').tap()
  await page.getByRole('button', { name: '申请注销' }).tap()
  await page.getByText('手机短信认证').tap()
  await page.getByRole('button', { name: '获取验证码' }).tap()
  // The code is asked for only after the tap that requests it, so the order of these two steps
  // matters.
  await page.getByPlaceholder('请输入短信验证码').fill(await sandbox.codeFor(mobile))
  await page.getByRole('button', { name: '确定' }).tap()
}

test('an account with open orders isn’t closed, and the page says why', async ({ page, sandbox }) => {
  const mobile = newMobileNumber()
  await sandbox.logIn(page, { mobile })
  const root = '/membra-web/frontapi/logoff'
  // The refusal is in `data.errorCode`, while the outer `code` is '0' as in a success. An app that
  // looks only at `code` would go on and close the account.
  await sandbox.planResponse({ path: `${root}/apply/add`, reply: { code: '0', data: { errorCode: 2 } } })
  await page.goto('/#/my-destory/account?logoffReason=1')
  await closeAccount(page, sandbox, mobile)
  await expect(page.getByRole('button', { name: '存在未完成的订单' })).toBeVisible()
  expect(await sandbox.requests(`${root}/account/update`)).toEqual([])
})

test('a closed account leaves nothing of the member on the phone', async ({ page, sandbox }) => {
  const mobile = newMobileNumber()
  // The value that `logIn` returns is kept because the end of the test searches the phone's
  // storage for it.
  const ut = await sandbox.logIn(page, { mobile })
  await page.goto('/#/my-security')
  await page.getByText('注销账户').tap()
  // Stores a position as if the phone had found it. It isn't a saved address, but must be deleted, too.
  const place = { regionCode: '310115', detailAddress: '丁香路 8 号 502 室' }
  await page.evaluate((place) => {
    for (const key of ['position', 'location'] as const) window.$utils.minCache.set(key, place)
  }, place)
  await page.getByText('其他原因').tap()
  // The percent sign is a trap for text that travels in a URL: "% " is no valid escape sequence,
  // so `decodeURIComponent` throws if the text is decoded without having been encoded, or is
  // decoded twice.
  await page.getByLabel('请输入其他原因').fill('100% 换号了')
  await page.getByRole('button', { name: '下一步' }).tap()
  // Must come before `closeAccount`, whose last tap leads to this request. The page has to report
  // success and clean up although the answer to the request never reaches it.
  await loseResponse(page, '/logoff/account/update')
  await closeAccount(page, sandbox, mobile)

  await expect(page.getByText('账户注销成功')).toBeVisible()
  expect(await namesOfOpenPages(page)).toEqual(['Index', 'UserSetSuccess'])
  const [request] = await sandbox.requests('/membra-web/frontapi/logoff/account/update')
  expect(request.body.logoffReason).toBe('100% 换号了')
  // Joins both storages and the cookies into one string, so that each check below covers the three
  // places at once.
  const storedData = await page.evaluate(() => JSON.stringify([localStorage, sessionStorage]) + document.cookie)
  expect(storedData).not.toContain(ut)
  expect(storedData).not.toContain(mobile)
  expect(storedData).not.toContain('丁香路')
})

test('the login log shows dates and places, even if the service sends dates as milliseconds', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  const deviceInfo = JSON.stringify({ brand: 'Apple', loginAddress: '' })
  const login = { loginTypeStr: '密码登录', loginAddress: '江苏省苏州市', deviceInfo }
  // Midnight in China is 16:00 UTC on the day before, so this number is 2026-02-28T16:00Z. A page
  // that took the date from the UTC time would show 2026-02-28.
  const day = { loginDate: Date.parse('2026-03-01T00:00+08:00'), memberLoginLogs: [login] }
  const reply = { code: '0', data: { listObj: [day] } }
  // The `query` limits the reply to the first page of the log, so a request for page 2 doesn't get
  // the same day again.
  await sandbox.planResponse({ path: '/membra-web/frontapi/login/log/list', query: { currentPage: '1' }, reply })
  await page.goto('/#/my-log')
  await expect(pageNamed(page, 'MyLog')).toContainText('2026-03-01')
  await expect(pageNamed(page, 'MyLog')).toContainText('江苏省苏州市')
  await page.getByText('密码登录').tap()
  await expect(pageNamed(page, 'MyLogAction')).toContainText(/登录时间\s*2026-03-01/)
})

test('a birthday that was refused isn’t shown, and can be entered again', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await page.goto('/#/my-account/set')
  const row = page.getByRole('button', { name: '生日' })
  const sheet = page.getByRole('dialog', { name: '选择日期' })
  const reply = { code: '1', message: '资料维护中，请稍后再试' }
  await sandbox.planResponse({ path: '/crm-web/frontapi/member/info/update', reply })
  const toasts = await recordToasts(page)
  // The planned refusal is spent in the first pass, so the row still says 未设置. The second pass is
  // saved. The test picks nothing in the sheet, so 1990-01-01 is the date that the sheet itself
  // offers.
  for (const shown of ['未设置', '1990-01-01']) {
    await row.tap()
    await sheet.getByRole('button', { name: '确定' }).tap()
    await expect(sheet).toBeHidden()
    await expect(row).toContainText(shown)
    await expect.poll(toasts).toContain(reply.message)
  }

  // The service sends the birthday as midnight in China, where summer time applied in 1988.
  const member = { id: 3, birthday: Date.parse('1988-06-01T00:00:00+09:00') }
  // The birthday is 1988-05-31T15:00Z. With summer time (+09:00) that is midnight on 1 June, but a
  // fixed offset of +08:00 makes it 23:00 on 31 May, and the row would show the wrong day. `times`
  // is above 1 so that repeated reads of the member get the same reply.
  await sandbox.planResponse({ path: memberInfo, reply: { code: '0', data: member }, times: 9 })
  await page.reload()
  await expect(row).toContainText('1988-06-01')
})

test('a refused nickname is still in its field when the shopper tries again', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await page.goto('/#/my-account/set')
  const row = page.getByRole('button', { name: '昵称' })
  const field = page.getByPlaceholder('请输入昵称')
  const reply = { code: '1', message: '昵称已被使用' }
  await sandbox.planResponse({ path: '/crm-web/frontapi/member/info/update', reply })
  await row.tap()
  await field.fill('山里的小桃')
  await page.getByRole('button', { name: '保存' }).tap()
  await expect(page.getByText(reply.message)).toBeVisible()
  await expect(row).not.toContainText('山里的小桃')
  await row.tap()
  await expect(field).toHaveValue('山里的小桃')
  // The refusal was planned for one request, so this save, with the text left untouched, goes
  // through.
  await page.getByRole('button', { name: '保存' }).tap()
  await expect(row).toContainText('山里的小桃')
})

test('the Enter that ends a pinyin word saves no nickname', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await page.goto('/#/my-account/set')
  const row = page.getByRole('button', { name: '昵称' })
  await row.tap()
  const field = page.getByPlaceholder('请输入昵称')
  await field.fill('小')
  const keyboard = await composeText(page, 'li')
  // Browsers report key code 229 for a key that the input method handles. A handler that looks
  // only at `key` sees an ordinary Enter here and would save the unfinished name.
  await keyboard.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', key: 'Enter', windowsVirtualKeyCode: 229 })
  // Ends the composition with the plain letters. The field must still be there with "小li" in it,
  // which shows that the Enter has neither saved nor closed anything.
  await keyboard.send('Input.insertText', { text: 'li' })
  await expect(field).toHaveValue('小li')
  // This character is in the CJK Extension A block, below U+4E00, where the common range for
  // Chinese characters starts. A name check limited to that range would refuse it. The Enter that
  // follows belongs to no composition, so it must save.
  await field.fill('㛃')
  await field.press('Enter')
  await expect(row).toContainText('㛃')
})

test('a nickname that was being saved when the app closed doesn’t replace a newer one from another phone', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await page.goto('/#/my-account/set')
  const row = page.getByRole('button', { name: '昵称' })
  const update = '/crm-web/frontapi/member/info/update'
  await row.tap()
  await page.getByPlaceholder('请输入昵称').fill('山里的小桃')
  // Starts to wait before the tap on 保存. Once the request has been seen, the save is known to be
  // under way, and leaving the app interrupts it rather than preventing it.
  const request = page.waitForRequest(`**${update}`)
  await holdRequests(page, update)
  await page.getByRole('button', { name: '保存' }).tap()
  await request
  await page.goto('about:blank')
  // Removes the handler that holds the update, so that it can't catch later requests to the same
  // path. `ignoreErrors` is needed because the held request belongs to a document that has gone,
  // and its handler may fail.
  await page.unrouteAll({ behavior: 'ignoreErrors' })

  // Plays the part of the other phone. If the app kept the interrupted save and repeated it at the
  // next start, 山里的小桃 would replace this name.
  await postToServer(page, update, { nickname: '城里的小桃' })
  await page.goto('/#/my-account/set')
  await expect(row).toContainText('城里的小桃')
})

test('linked accounts are shown even if the login methods fail to load', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await sandbox.planResponse({
    path: '/membra-web/frontapi/login/type/list',
    reply: { code: '1', message: '系统繁忙' },
  })
  await page.goto('/#/my-bind')
  await expect(page.getByRole('button', { name: '微信' })).toContainText('未绑定')
})

test('a linked account can be unlinked even if its login method is no longer offered', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  // The two lists have no number in common, so the row with 解绑 can only stem from the list of
  // linked accounts.
  const replies = { 'login/type/list': [{ type: 6 }], 'bind/account/list': [{ oauthSourceSystem: 7 }] }
  for (const [path, data] of Object.entries(replies))
    await sandbox.planResponse({ path: `/membra-web/frontapi/${path}`, reply: { code: '0', data }, times: 9 })
  await page.goto('/#/my-bind')
  await expect(page.getByRole('button', { name: 'QQ' })).toContainText('解绑')
  await expect(page.getByText('微博')).toHaveCount(0)
})

test('the avatar is the part of the picture that the shopper has moved into the square', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await page.goto('/#/my-account/set')

  const picture = await page.evaluate(() => {
    const canvas = document.createElement('canvas')
    Object.assign(canvas, { width: 800, height: 600 })
    const context = canvas.getContext('2d')!
    // Paints four quarters of 400 by 300 pixels: red and green above, blue and yellow below. For
    // index 3 the position is (3 % 2) * 400 = 400 and floor(3 / 2) * 300 = 300, so yellow fills
    // the bottom right quarter.
    for (const [index, colour] of ['#f00', '#0f0', '#00f', '#ff0'].entries()) {
      context.fillStyle = colour
      context.fillRect((index % 2) * 400, Math.floor(index / 2) * 300, 400, 300)
    }
    // Drops the `data:image/png;base64,` prefix, since only the part after the comma can be
    // decoded into the file's bytes.
    return canvas.toDataURL().split(',')[1]
  })
  const chooser = page.waitForEvent('filechooser')
  await page.getByText('头像').tap()
  await (await chooser).setFiles({ name: 'me.png', mimeType: 'image/png', buffer: Buffer.from(picture, 'base64') })
  await pageNamed(page, 'UserAvatarCropper').locator('img').waitFor()

  const phone = await page.context().newCDPSession(page)
  // The index of a point serves as the finger's `id`, so a finger must keep its place in the list
  // between `touchStart` and `touchMove`. Without points, as in `touchEnd`, all fingers are
  // lifted.
  const sendTouch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: [number, number][]) =>
    phone.send('Input.dispatchTouchEvent', { type, touchPoints: points.map(([x, y], id) => ({ x, y, id })) })
  // Two fingers move from 50 to 270 pixels apart, a spread of 5.4 times, which enlarges the
  // picture.
  await sendTouch('touchStart', [170, 400], [220, 400])
  await sendTouch('touchMove', [60, 400], [330, 400])
  await sendTouch('touchEnd')
  // One finger then moves 350 pixels to the left and 600 up. This pulls the bottom right of the
  // picture, the yellow quarter, into the square.
  await sendTouch('touchStart', [360, 700])
  await sendTouch('touchMove', [10, 100])
  await sendTouch('touchEnd')
  await page.getByRole('button', { name: '完成' }).tap()

  const readAvatarColours = () =>
    page.evaluate(async (memberInfo) => {
      const { data } = await window.$utils.minRequest.get(memberInfo)
      const image = await createImageBitmap(await (await fetch(data.headPicUrl)).blob())
      const context = new OffscreenCanvas(image.width, image.height).getContext('2d')!
      context.drawImage(image, 0, 0)
      const colourAt = (x: number, y: number) => context.getImageData(x, y, 1, 1).data.slice(0, 3).join()
      // The samples lie two pixels inside opposite corners of a 350 pixel square, away from the
      // very edge. If both are yellow, the whole crop lies in the yellow quarter, since that is a
      // rectangle, too.
      return { size: [image.width, image.height], corners: [colourAt(2, 2), colourAt(347, 347)] }
    }, memberInfo)
  const yellow = '255,255,0'
  // Polls because the upload may still be running after the tap on 完成, and the member's old
  // picture is returned until then.
  await expect.poll(readAvatarColours).toEqual({ size: [350, 350], corners: [yellow, yellow] })
})

test('leaving the page of a deleted size profile doesn’t ask whether to save it', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await sandbox.planResponse({ path: '/crm-web/frontapi/mysize/size/get', reply: { code: '0', data: {} } })
  await openApp(page)
  await openPage(page, 'MySizeSet', { id: 1 })
  await expect(pageNamed(page, 'MySizeSet')).toContainText('内容不存在或已被删除')
  // A question about saving would keep the page open, and the count below would stay at 1.
  await page.goBack()
  await expect(pageNamed(page, 'MySizeSet')).toHaveCount(0)
})

/** Rows that lead to another page only after a response, which arrives after the tap on a slow network. */
const early: [PageName, question: string, row: string, PageName, query: Record<string, string>][] = [
  ['MyPaySet', '/password/pay/get', '支付密码', 'UserAuthChoose', { name: 'UserPasswordPaySet', hasSet: '0' }],
  ['MyBind', '/bind/account/list', '关联邮箱', 'UserAuthChoose', { name: 'MyMobileSet' }],
  ['MyAccountSet', memberInfo, '昵称', 'MyAccountNameSet', { nickname: '山里的小桃' }],
]

// Makes one test for each row of the table. The request is held before the page opens, so the row
// can be tapped while its data is still missing. The query of the next page then shows whether the
// tap has waited for the response.
for (const [name, question, row, next, query] of early)
  test(`a tap on a row of ${name} waits for the data that the next page needs`, async ({ page, sandbox }) => {
    await sandbox.logIn(page)
    // Gives the member the nickname that the last row of the table expects in the query.
    await postToServer(page, '/crm-web/frontapi/member/info/update', { nickname: '山里的小桃' })
    const respond = await holdRequests(page, question)
    await openApp(page)
    await openPage(page, name)
    await tapBeforeResponse(respond, pageNamed(page, name).getByRole('button', { name: row }))
    await expect(pageNamed(page, next)).toBeVisible()
    expect(await topPageQuery(page)).toMatchObject(query)
  })

test('a size profile with only some measures can be opened and saved', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await openApp(page)
  // Has no shoe size or other further measures, so the form must cope with missing values both
  // when it opens and when it saves.
  const size = { appellation: '小满', sex: 1, height: 165, weight: 50 }
  await postToServer(page, '/crm-web/frontapi/mysize/size/add', size)
  await openPage(page, 'MySize')
  await page.getByText('小满').tap()
  const form = pageNamed(page, 'MySizeSet')
  await form.getByRole('button', { name: '保存' }).tap()
  await expect(form).toHaveCount(0)
})

test('half sizes stay as they are when another measure changes', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  const sizes = '/crm-web/frontapi/mysize/size'
  const halves = { weight: 52.5, shoeSize: 37.5 }
  const id = await postToServer(page, `${sizes}/add`, { appellation: '小满', sex: 1, height: 165, ...halves })
  await page.goto(`/#/my-size/set?id=${id}`)
  await page.getByText('鞋码 37.5').tap()
  const rulers = page.getByRole('dialog')
  // One key press raises the height by one step, from 165 to 166. The other rulers aren't touched,
  // so confirming the sheet must hand back 52.5 and 37.5 without rounding them.
  await rulers.getByRole('slider', { name: '身高' }).press('ArrowRight')
  await expect(rulers.getByText('166cm')).toBeVisible()
  await rulers.getByRole('button', { name: '确定' }).tap()
  await page.getByRole('button', { name: '保存' }).tap()
  // Reads the profile from the server, since the page could show the right numbers and still have
  // sent rounded ones. It polls because the save may not have arrived yet.
  await expect.poll(() => getFromServer(page, `${sizes}/get`, { id })).toMatchObject({ height: 166, ...halves })
})

test('a small drag on a size ruler changes the number by little, also when its sheet opens again', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  const id = await postToServer(page, '/crm-web/frontapi/mysize/size/add', {
    appellation: '小满',
    sex: 1,
    height: 163,
    weight: 52,
  })
  await page.goto(`/#/my-size/set?id=${id}`)
  const rulers = page.getByRole('dialog')
  for (const opening of ['first', 'second']) {
    await page.getByText('身高').first().tap()
    const ruler = rulers.getByRole('slider', { name: '身高' })
    await ruler.scrollIntoViewIfNeeded() // waits until the sheet has stopped moving
    const { x, y } = (await ruler.boundingBox())!
    // Drags 40 pixels to the left, which raises the number. From 163, the pattern allows 164 to
    // 179, so a ruler that doesn't move fails as well as one that jumps.
    await drag(page, [x + 200, y + 20], [x + 160, y + 20])
    await expect(rulers.getByText(/^1(6[4-9]|7\d)cm$/), `${opening} opening`).toBeVisible()
    // Leaves the sheet without confirming, so the second opening starts from 163 again and the
    // same pattern fits.
    await page.goBack()
    await expect(rulers).toBeHidden()
  }
})
