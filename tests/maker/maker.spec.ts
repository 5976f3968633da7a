/*
 * Accompanies makers from the papers of their application to the shop that visitors buy from. The
 * tests choose a starting point through the maker status given at login or through a planned
 * answer, act in the app, and then compare the pages with the requests that the sandbox has
 * recorded. Several of them disturb the app at a chosen moment, with a lost response, an ended
 * login, delayed member data or a refused request, and expect the task to succeed all the same.
 * Such a disturbance has to be set up before the tap or navigation that it is meant for.
 */
import { makerStatuses } from '@/api/codes/earning'
import {
  getFromServer,
  expect,
  holdRequests,
  logInByCode,
  loseResponse,
  newMobileNumber,
  openApp,
  openPage,
  pageNamed,
  namesOfOpenPages,
  postToServer,
  test,
} from '../shopper'
import { uploadDocument } from './upload-document'

const maker = '/agent-web/api/makerApi'

test('photographed papers fill in a maker’s application, and the maker centre opens after the approval', async ({
  page,
  sandbox,
  context,
}) => {
  // The end of the test reads the clipboard inside the page, which the browser allows only with
  // this permission.
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  const mobile = newMobileNumber()
  await sandbox.logIn(page, { mobile, makerStatus: makerStatuses.papersMissing })
  await page.goto('/#/mine')
  await page.getByRole('button', { name: '创客中心' }).tap()
  await page.getByText('认证', { exact: true }).last().tap()

  const form = pageNamed(page, 'MyMakerEdit')
  const upload = (button: string, card: string) => uploadDocument(page, form, button, card)
  await form.getByText('请选择创客分类').tap()
  await page.getByRole('button', { name: '个人', exact: true }).tap()
  await upload('上传正面', '身份证正面')
  await expect(form.getByText('法人身份证号：310115199605200028')).toBeVisible()
  await upload('上传反面', '身份证反面')
  await upload('扫描银行卡', '银行卡')
  await expect(form.getByPlaceholder('请输入银行卡账号')).toHaveValue('6225880212345678')
  await expect(form.getByText('招商银行')).toBeVisible()
  // The keys are the ends of the placeholders: 联系人 finds the field 请输入联系人. A changed placeholder
  // therefore needs a changed key.
  const texts = { 银行卡户名: '林小满', 银行预留手机号: mobile, 联系人: '林小满', 手机号码: mobile }
  for (const [field, text] of Object.entries(texts)) await form.getByPlaceholder(`请输入${field}`).fill(text)
  await form.getByPlaceholder('请输入详细地址').fill('中山路1号')
  await form.getByText('请选择注册地址').tap()
  // The picker shows province, city and district one after another. Leaving out inert pages makes
  // each tap land on the level that is open at that moment.
  for (const name of ['江苏省', '南京市', '玄武区'])
    await page.locator('.address-picker__page:not([inert])').getByText(name, { exact: true }).tap()

  const send = form.getByRole('button', { name: '提交申请' })
  // Every field is filled by now, so only the unticked checkbox can still block the button.
  await expect(send).toBeDisabled()
  await form.getByRole('checkbox').tap()
  // Two difficulties meet here: the answer is lost and the button is tapped twice. The maker must
  // reach the success page, and the server must have received a single application.
  await loseResponse(page, `${maker}/addMakerApplyInfo`)
  await send.dblclick()
  await pageNamed(page, 'MyMakerSuccess').getByRole('button', { name: '确认' }).tap()
  const requests = await sandbox.requests(`${maker}/addMakerApplyInfo`)
  expect(requests).toHaveLength(1)
  const numbers = { idCardNo: '310115199605200028', bankNo: '6225880212345678', bankPhone: mobile }
  expect(requests[0].body).toMatchObject(numbers)

  const staff = await (await page.request.get('/sandbox/')).text()
  // Splitting at the row tag leaves one table row per piece. The mobile number is new for this
  // test, so together with the link to a maker it picks out this application, whose id is then
  // taken from the link.
  const papers = staff.split('<tr').find((row) => row.includes(mobile) && row.includes('/sandbox/makers/'))!
  const [, id] = /makers\/(\d+)/.exec(papers)!
  await sandbox.press('makers', id, '通过')
  await page.goto('/#/my-maker/index')
  const centre = pageNamed(page, 'MyMakerIndex')
  await expect(centre.getByText('林小满')).toBeVisible()

  // The copy buttons of two lines are close to each other. A tap at the very edge of a button must copy the code beside
  // that button.
  const codes = centre.locator('p', { has: page.getByRole('button', { name: '复制' }) })
  // The first button is tapped at its bottom edge and the second at its top edge, where the two
  // face each other. With a height of 20, edge -1 gives y + 10 + 9 = y + 19, and edge 1 gives y +
  // 10 - 9 = y + 1, so each tap is one pixel inside.
  for (const [index, edge] of [-1, 1].entries()) {
    const { x, y, width, height } = (await codes.nth(index).getByRole('button').boundingBox())!
    await page.touchscreen.tap(x + width / 2, y + height / 2 - (edge * (height - 2)) / 2)
    const code = /\d+/.exec(await codes.nth(index).innerText())![0]
    // Writing to the clipboard is asynchronous, so its text is polled. In the second round it
    // still holds the first code until the new one arrives.
    await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe(code)
  }
})

test('a bank card can be scanned again if the login has expired during the first upload', async ({ page, sandbox }) => {
  const mobile = newMobileNumber()
  await sandbox.logIn(page, { mobile, makerStatus: makerStatuses.papersMissing })
  await page.goto('/#/my-maker/edit')
  const form = pageNamed(page, 'MyMakerEdit')
  await form.getByRole('button', { name: '扫描银行卡' }).waitFor()
  // The login is spoilt only after the form has appeared. Done earlier, it would hit the loading
  // of the page instead of the upload.
  await page.evaluate(() => window.$utils.minCache.set('ut', 'ended'))
  await uploadDocument(page, form, '扫描银行卡', '银行卡')
  await logInByCode(page, sandbox, mobile)
  await uploadDocument(page, form, '扫描银行卡', '银行卡')
  await expect(form.getByPlaceholder('请输入银行卡账号')).toHaveValue('6225880212345678')
})

test('the goods that a maker has chosen load even if their page opens before the member’s data', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { mobile: '13900000011' })
  // The member's data stay held back until the tab is chosen and the search text typed. This
  // forces the order of events that the test is about.
  const respond = await holdRequests(page, '/crm-web/frontapi/member/info/get')
  await openApp(page)
  await openPage(page, 'MyMakerHome')
  const home = pageNamed(page, 'MyMakerHome')
  await home.getByRole('tab', { name: '已选商品' }).tap()
  await home.getByPlaceholder('请输入商品名称').fill('滑板')
  respond()
  // Requests without unOwn yield an empty array and vanish from the list. A request sent before
  // the member is known would appear as the text undefined, so the comparison with a single id
  // also rules out a premature one.
  const requestedMemberIds = async () =>
    (await sandbox.requests(`${maker}/makerProductQuery`)).flatMap(({ body }) =>
      body.unOwn ? String(body.userId) : [],
    )
  await expect.poll(requestedMemberIds).toEqual(['10012'])
  // The arrival of the member's data mustn't reset what was typed in the meantime.
  await expect(home.getByPlaceholder('请输入商品名称')).toHaveValue('滑板')
})

test('goods that a visitor puts into the cart in a maker’s shop are credited to the maker', async ({
  page,
  friend: visitor,
  sandbox,
}) => {
  await sandbox.logIn(page, { makerStatus: makerStatuses.active })
  const { id, makerNum } = await getFromServer(page, `${maker}/getMakerInfoByUserId`)
  await page.goto('/#/my-maker/home')
  const home = pageNamed(page, 'MyMakerHome')
  const row = (name: string) => home.locator('article', { hasText: name })
  await home.getByPlaceholder('请输入商品名称').fill('枫木双翘滑板')
  await home.getByRole('button', { name: '搜索' }).tap()
  await loseResponse(page, `${maker}/makerProductAdd`)
  await row('枫木双翘滑板').getByRole('button', { name: '添加' }).tap()
  await expect(row('枫木双翘滑板').getByText('已添加')).toBeVisible()
  // The goods that the maker has added last come first, until others are pinned to the top.
  await postToServer(page, `${maker}/makerProductAdd`, { mpId: 1101010300 })
  await home.getByRole('tab', { name: '已选商品' }).tap()
  // The product added last would otherwise stand first. The visitor's part below relies on this
  // pin, because it works with the first article in the shop.
  await row('枫木双翘滑板').getByRole('button', { name: '置顶' }).tap()
  await expect(row('枫木双翘滑板').getByText('取消置顶')).toBeVisible()
  await home.getByRole('button', { name: '更多' }).tap()
  await home.getByRole('button', { name: '购物车' }).tap()
  await expect.poll(() => namesOfOpenPages(page)).toEqual(['Cart'])

  await sandbox.logIn(visitor)
  // The server refuses the request that tells which maker owns this shop. The app repeats the request before something
  // is bought.
  await sandbox.planResponse({ path: `${maker}/getMakerByUserId`, reply: { code: '1', message: '稍后再试' } })
  await visitor.goto(`/#/my-maker/member?id=${id}`)
  const shop = pageNamed(visitor, 'MyMakerMember')
  const first = shop.locator('article').first()
  await expect(first).toContainText('枫木双翘滑板')
  // Recording the visit fails too, yet the product page has to open.
  await sandbox.planResponse({ path: `${maker}/makerFootStepAdd`, reply: { code: '1', message: '稍后再试' } })
  await first.getByRole('heading').tap()
  await expect.poll(() => namesOfOpenPages(visitor)).toEqual(expect.arrayContaining(['MyMakerMember', 'ProductDetail']))
  await visitor.goBack()
  await first.getByRole('button', { name: '加入购物车' }).tap()
  const sheet = visitor.getByRole('dialog', { name: '选择商品规格' })
  await sheet.getByRole('checkbox').first().tap()
  await sheet.getByRole('button', { name: '加入购物车' }).tap()
  await expect(sheet).toBeHidden()
  const [added] = (await sandbox.requests('/frontier-trade-web/frontapi/cart/add/update')) as { body: any }[]
  // The credit is kept in the visitor's cache rather than read from the cart request. Without an
  // entry, the empty array leaves sharer undefined and the expectation below fails.
  const [sharer] = await visitor.evaluate(() => window.$utils.minCache.get('sharers') ?? [])
  expect(sharer).toMatchObject({ extField1: makerNum })
  expect(sharer.goods).toContain(String(added.body.detail.storeMpId))
})

test('a member with a maker status that the app doesn’t know counts as a maker', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  const path = `${maker}/getMakerInfoByUserId`
  // The answer is planned nine times, so that repeated lookups of the maker while the app starts
  // all see the status 6.
  await sandbox.planResponse({ path, times: 9, reply: { code: '0', data: { id: 7, makerStatus: 6 } } })
  await page.goto('/#/my-maker/apply')
  await expect(page.getByRole('button', { name: '您已是创客' })).toBeVisible()
})
