/*
 * Fills in forms, ends the app as a phone would, opens the form again and checks which input has
 * come back. Browser storage outlives the restart and is what carries a draft from one run to the
 * next, whereas server data may have changed meanwhile and then has to win over the draft. Most
 * stories go through closeHiddenApp, while those with the map use a plain reload. Apart from
 * restoring, they check when a draft must vanish: when the shopper leaves the form, when it has
 * been sent, or when another member logs in.
 */
import type { Page } from '@playwright/test'
import type { UserAddress } from '@/api/address'
import {
  getFromServer,
  expireLogin,
  expect,
  logInByPassword,
  openApp,
  openPage,
  pageNamed,
  namesOfOpenPages,
  postToServer,
  test,
} from '../shopper'
import { uploadDocument } from '../maker/upload-document'
import { placeOrder } from '../order/place-order'

/**
 * Closes the app as a phone does while its camera is open. The app learns only that it is hidden, not that it closes.
 */
async function closeHiddenApp(page: Page) {
  // The document's own property hides the inherited one, so handlers of the event read "hidden".
  // It has to be set before the event is sent, and it disappears with this document, so the next
  // start is visible again.
  await page.evaluate(() => {
    Object.defineProperty(document, 'visibilityState', { value: 'hidden' })
    document.dispatchEvent(new Event('visibilitychange'))
  })
  // Unloads the app. Without this, going to an address that differs only after the # wouldn't load
  // the page anew, and the text would still be there from memory.
  await page.goto('about:blank')
}

// The name finds the page in the document, the address opens it directly, as after a restart.
for (const [name, address] of [
  ['MyAddressSet', '/my-address/set'],
  ['AccountAppealForm', '/account-appeal-form'],
  ['MyInvoiceEdit', '/my-invoice/edit'],
  ['MyCooperateIndex', '/my-cooperate-index'],
  ['ProductConsultPublish', '/product/consult-publish?mpId=1'],
  ['ContactUs', '/contact-us'],
  ['MyDistributionChannelNo', '/my-distribution/channel-no?type=3'],
] as const)
  test(`text typed at ${address} is restored after the phone has closed the app, until the shopper leaves the form`, async ({
    page,
    sandbox,
  }) => {
    await sandbox.logIn(page)
    const field = pageNamed(page, name).getByRole('textbox').first()
    await page.goto(`/#${address}`)
    await field.fill('13712345678')
    // Nothing is typed in the second pass, so it shows that restoring a draft doesn't use it up.
    for (const _ of ['once', 'twice']) {
      await closeHiddenApp(page)
      await page.goto(`/#${address}`)
      await expect(field).toHaveValue('13712345678')
    }
    await page.goBack()
    const dialog = page.getByRole('dialog').getByRole('button').first()
    // Some forms ask before they close and others close at once. This waits for either outcome,
    // because isVisible in the next step doesn't wait.
    await expect(dialog.or(pageNamed(page, 'Index'))).toBeVisible()
    if (await dialog.isVisible()) await page.getByRole('button', { name: /退出|取消|不保存/ }).tap()
    await expect(pageNamed(page, name)).toHaveCount(0)
    // Forces a full start, so an empty field means that the draft is gone from storage, not just
    // from the open page.
    await page.goto('about:blank')
    await page.goto(`/#${address}`)
    await expect(field).toHaveValue('')
  })

test('a maker’s half-filled papers are restored only for the same member, and the bank card number is never stored', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await page.goto('/#/my-maker/edit')
  const papers = pageNamed(page, 'MyMakerEdit')
  await papers.getByLabel('联系人').fill('王小明')
  await papers.getByLabel('银行卡账号').fill('6222020000001234567')
  await closeHiddenApp(page)
  await openApp(page)
  const storedText = await page.evaluate(() => JSON.stringify(localStorage))
  // Finding the name proves that the draft was stored at all. Otherwise the missing card number
  // would prove nothing.
  expect(storedText).toContain('王小明')
  expect(storedText).not.toContain('6222020000001234567')
  await page.goto('/#/my-maker/edit')
  await expect(papers.getByLabel('联系人')).toHaveValue('王小明')
  await closeHiddenApp(page)
  await openApp(page)
  // Relies on a login without a number giving a different member from the one before, since the
  // contact's name must no longer appear.
  await sandbox.logIn(page)
  await page.goto('/#/my-maker/edit')
  await expect(papers.getByLabel('联系人')).toHaveValue('')
})

test('a photographed business licence is still in the form after the phone has closed the app', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await page.goto('/#/my-cooperate-index')
  const form = pageNamed(page, 'MyCooperateIndex')
  await uploadDocument(page, form, '上传照片', '营业执照')
  // This number is never typed; it appears after the upload. Waiting for it ensures that the
  // picture has been processed before the app is closed.
  const number = form.getByText('统一社会信用代码:91310115MA1K4LUM0N')
  await expect(number).toBeVisible()
  await closeHiddenApp(page)
  await page.goto('/#/my-cooperate-index')
  await expect(number).toBeVisible()
  await expect(form.getByRole('button', { name: '上传照片' })).toHaveCount(1) // only the button for a further document is left
})

test('half-filled forms for a return and a review are restored after the phone has closed the app', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  const { orderCode } = await placeOrder(page, { 手工拉面: 2 })
  await sandbox.press('orders', orderCode, '付款')
  // Some services sign the addresses of pictures again for each response, so the addresses change.
  await page.route(/available\/product\/list/, async (route) => {
    const response = await route.fetch()
    // The pattern stops before the closing quote, and $& puts the match back, so "/a.jpg" becomes
    // "/a.jpg?1700000000000". A draft that recognised its goods by the picture's address would no
    // longer find them.
    const body = (await response.text()).replace(/"productPicPath":"[^"]*/g, `$&?${Date.now()}`)
    await route.fulfill({ response, body })
  })
  await page.goto(`/#/my-order/detail?orderCode=${orderCode}`)
  await page.getByRole('button', { name: '申请售后' }).last().tap()
  await page.getByRole('button', { name: /仅退款/ }).tap()
  const form = pageNamed(page, 'MyOrderRefundOnly')
  // Two were ordered, so one tap leaves 1. The button restored later must show （1）, not the full
  // quantity.
  await form.getByRole('button', { name: '减少' }).tap()
  await form.getByText('售后原因').first().tap()
  await page.getByRole('dialog').getByText('不想要了').tap()
  await form.getByRole('textbox').last().fill('买错了')
  // The form was reached by taps, so its address is read from the browser to return to exactly the
  // same one.
  const address = page.url()
  await closeHiddenApp(page)
  await page.goto(address)
  await expect(form.getByRole('textbox').last()).toHaveValue('买错了')
  await expect(form).toContainText('不想要了')
  await expect(form.getByRole('button', { name: '申请售后（1）' })).toBeVisible()

  // The order must be delivered and completed before it can be reviewed.
  await sandbox.press('orders', orderCode, '发货', '完成')
  await page.goto('about:blank')
  await page.goto(`/#/my-comment/republish?type=1&orderCode=${orderCode}`)
  const review = pageNamed(page, 'MyCommentRepublish')
  await review.getByRole('textbox').first().fill('面很劲道')
  await closeHiddenApp(page)
  await page.goto(`/#/my-comment/republish?type=1&orderCode=${orderCode}`)
  await expect(review.getByRole('textbox').first()).toHaveValue('面很劲道')
})

test('an address that became the default meanwhile stays the default when its half-edited form is restored', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  const loadAddresses = (): Promise<UserAddress[]> => getFromServer(page, '/crm-web/frontapi/myaddress/address/list')
  // Needs an address that isn't the default yet, so that the change made below is a real one.
  const { id } = (await loadAddresses()).find(({ isDefault }) => !isDefault)!
  const form = pageNamed(page, 'MyAddressSet')
  await page.goto(`/#/my-address/set?id=${id}`)
  await form.getByLabel('收货人').fill('王小明')
  await closeHiddenApp(page)
  // Happens while the form is closed, so the draft still dates from the time when this address
  // wasn't the default.
  await postToServer(page, '/crm-web/frontapi/myaddress/address/default/add', { id })
  await page.goto(`/#/my-address/set?id=${id}`)
  await expect(form.getByLabel('收货人')).toHaveValue('王小明')
  await form.getByRole('button', { name: '保存' }).tap()
  await form.waitFor({ state: 'detached' })
  // The name must come from the draft and the default mark from the server. A form that sent back
  // its whole old state would undo the mark.
  expect((await loadAddresses()).find((one) => one.id === id)).toMatchObject({ userName: '王小明', isDefault: 1 })
})

test('a restored review leaves out goods that were reviewed elsewhere meanwhile', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { hasAddresses: true })
  const { orderCode } = await placeOrder(page, { 手工拉面: 1, 麦饭石不粘平底锅: 1 })
  await sandbox.press('orders', orderCode, '付款', '发货', '完成')
  const address = `/#/my-comment/republish?orderCode=${orderCode}`
  await page.goto(address)
  const texts = pageNamed(page, 'MyCommentRepublish').locator('textarea')
  await texts.first().fill('很好用')
  await texts.last().fill('面很劲道')
  await closeHiddenApp(page)
  // Takes the first of the two goods and publishes its review past the form, so the stored draft
  // knows nothing of it.
  const [goods] = await getFromServer(page, '/social-web/frontapi/mycomment/publish/goods/list', { orderCode })
  const review = { ...goods, rate: 5, content: '很好用', mpcPicList: [] }
  await postToServer(page, '/social-web/frontapi/mycomment/publish/add', { orderCode, userMPCommentList: [review] })
  await page.goto(address)
  await expect(texts).toHaveCount(1)
  // Text and product have to stay together: with the first product gone, the remaining field must
  // hold what was written for the last one.
  await expect(texts).toHaveValue('面很劲道')
})

test('a review begun for a whole order can be finished for one product, and the others keep their texts', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  const { orderCode } = await placeOrder(page, { 手工拉面: 1, 麦饭石不粘平底锅: 1 })
  await sandbox.press('orders', orderCode, '付款', '发货', '完成')
  const form = pageNamed(page, 'MyCommentRepublish')
  // Finds a field by the product's name instead of its position, because the form shows two
  // products when opened from the order and fewer when opened from the review centre.
  const reviewFieldOf = (goods: string) =>
    form.locator('.republish__card').filter({ hasText: goods }).locator('textarea')
  const [noodles, pan] = [reviewFieldOf('手工拉面'), reviewFieldOf('平底锅')]
  async function openReviewFormFromOrder() {
    await page.goto(`/#/my-order/detail?orderCode=${orderCode}`)
    await page.getByRole('button', { name: /^(去|立即)评价$/ }).tap()
  }
  // Opens the form for the noodles alone, whereas the way through the order shows all goods that
  // still lack a review.
  async function openReviewFormFromCenter() {
    await page.goto('/#/my-comment/center')
    const row = pageNamed(page, 'MyCommentCenter').getByRole('article').filter({ hasText: '手工拉面' })
    await row.getByRole('button', { name: '评价' }).tap()
  }
  await openReviewFormFromOrder()
  await noodles.fill('面很劲道')
  await pan.fill('很好用')
  await closeHiddenApp(page)

  await openReviewFormFromCenter()
  await expect(noodles).toHaveValue('面很劲道')
  // Changes the text in the form for one product, where the pan isn't shown. The form for the
  // whole order must then have the new text for the noodles and the old one for the pan.
  await noodles.fill('面很劲道，汤也好')
  await closeHiddenApp(page)
  await openReviewFormFromOrder()
  await expect(noodles).toHaveValue('面很劲道，汤也好')
  await expect(pan).toHaveValue('很好用')
  await closeHiddenApp(page)

  await openReviewFormFromCenter()
  await form.getByRole('button', { name: '提交评价' }).tap()
  // The form closes after the review has been sent. Opening the order earlier could still show the
  // noodles as unreviewed.
  await expect(form).toHaveCount(0)
  await openReviewFormFromOrder()
  await expect(pan).toHaveValue('很好用')
  await expect(noodles).toHaveCount(0)
})

test('a half-written follow-up can be given up without changing the store’s stars in a half-written review', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  const { orderCode } = await placeOrder(page, { 手工拉面: 1, 麦饭石不粘平底锅: 1 })
  await sandbox.press('orders', orderCode, '付款', '发货', '完成')
  const [goods] = await getFromServer(page, '/social-web/frontapi/mycomment/publish/goods/list', { orderCode })
  const review = { ...goods, rate: 5, content: '很好用', mpcPicList: [] }
  // One product is now reviewed and the other isn't, so the same order allows both a follow-up
  // (type=2) and a first review.
  await postToServer(page, '/social-web/frontapi/mycomment/publish/add', { orderCode, userMPCommentList: [review] })

  const form = pageNamed(page, 'MyCommentRepublish')
  const stars = form.locator('.republish__row').filter({ hasText: '服务态度' })
  await page.goto(`/#/my-comment/republish?orderCode=${orderCode}`)
  await stars.getByRole('button', { name: '2星' }).tap()
  // Each pass begins a follow-up, gives it up and looks at the stars of the review. The second
  // pass shows that the draft with 2 stars also survives being restored and closed again.
  for (const _ of ['once', 'twice']) {
    await closeHiddenApp(page)
    await page.goto(`/#/my-comment/republish?type=2&orderCode=${orderCode}`)
    await form.getByRole('textbox').fill('用了一个月')
    await page.goBack()
    const question = page.getByRole('dialog').filter({ hasText: '退出后编辑过的内容将不会保存' })
    await question.getByRole('button', { name: '确认' }).tap()
    await expect(form).toHaveCount(0)
    await page.goto(`/#/my-comment/republish?orderCode=${orderCode}`)
    await expect(stars.getByLabel('2星，共5星')).toBeVisible()
  }
})

test('giving up a form on the login page deletes its text, but not that of other forms', async ({ page, sandbox }) => {
  const mobile = '13800000000'
  await sandbox.logIn(page, { mobile })
  await page.goto('/#/my-invoice/edit')
  const title = pageNamed(page, 'MyInvoiceEdit').getByRole('textbox').first()
  await title.fill('王小明')
  // The invoice form is closed without being left, so its draft stays and can be compared with the
  // one that is given up.
  await closeHiddenApp(page)
  await openApp(page)
  await openPage(page, 'MyAddressSet')
  const name = pageNamed(page, 'MyAddressSet').getByLabel('收货人')
  await name.fill('李小红')
  // The login page now lies over the address form, so a step back from there also means leaving
  // the form, and the app asks first.
  await expireLogin(page)
  await pageNamed(page, 'UserLogin').getByLabel('返回').tap()
  await page.getByRole('button', { name: '退出' }).tap()
  // Only the address form has gone together with the login page; the pages that were open before
  // it remain.
  await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index', 'AboutUs'])
  await openPage(page, 'UserLogin')
  await logInByPassword(page, mobile)
  await pageNamed(page, 'UserLogin').waitFor({ state: 'detached' })
  await openPage(page, 'MyAddressSet')
  await expect(name).toHaveValue('')
  await openPage(page, 'MyInvoiceEdit')
  // The same member is back, so the invoice draft has to be there again, while the address form
  // above starts empty.
  await expect(title).toHaveValue('王小明')
})

test('a changed post that can’t be published since the login has expired is restored after the next login', async ({
  page,
  sandbox,
}) => {
  const mobile = '13800000000'
  await sandbox.logIn(page, { mobile })
  const attachs = [{ url: '/sandbox-img/upload/0123456789ab.jpg', type: 1 }]
  const written = { title: '上周写的', content: '周末带孩子去露营。'.repeat(7), attachs, topicIds: [2] }
  const id = await postToServer(page, '/api/frontapi/postedit/post/add', written)
  await openApp(page)
  await openPage(page, 'MyPostEdit', { id })
  const form = pageNamed(page, 'MyPostEdit')
  const title = form.getByPlaceholder('请输入标题')
  await title.fill('上周写的，改过')
  const update = '/api/frontapi/postedit/post/update'
  const another = { url: '/sandbox-img/upload/ba9876543210.jpg', type: 1 }
  // Adds a second picture on the server while the form is open with one. It must come before the
  // planned response, which is for the same path and would otherwise answer this request.
  await postToServer(page, update, { ...written, id, attachs: [...attachs, another] })
  // The delay of two seconds leaves time to go back before the refusal arrives, so the app learns
  // of the failure after the form has been left.
  await sandbox.planResponse({ path: update, delay: 2000, reply: { code: '99', statusCode: 401, message: '请先登录' } })
  // Starts listening before the tap, or a quick request could be missed. It is awaited before the
  // step back, so the post has really been sent by then.
  const request = page.waitForRequest(`**${update}`)
  await form.getByRole('button', { name: '发布' }).tap()
  await request
  await page.goBack()
  await logInByPassword(page, mobile)
  await pageNamed(page, 'UserLogin').waitFor({ state: 'detached' })
  await openPage(page, 'MyPostEdit', { id })
  await expect(title).toHaveValue('上周写的，改过')
  await expect(form.getByText('周末去露营')).toBeVisible()
  // The pictures weren't touched in the form, so the server's state counts: the first one and the
  // one added elsewhere make 2. The title was edited, so there the draft counts.
  await expect(form.getByRole('button', { name: '查看大图' }), 'as changed elsewhere').toHaveCount(2)
})

for (const [way, name, address, label] of [
  ['an address that was begun at the checkout', 'MyAddressSet', '/my-address/set?save=1', '收货人'],
  ['a maker’s papers that were begun after a refusal', 'MyMakerEdit', '/my-maker/edit?makerStatus=4', '联系人'],
  ['an application that was begun by an invitation', 'MyCooperateIndex', '/my-cooperate-index?makerNum=1', '企业名称'],
] as const)
  test(`${way} can be continued if the form is opened in another way`, async ({ page, sandbox }) => {
    await sandbox.logIn(page)
    await page.goto(`/#${address}`)
    const field = pageNamed(page, name).getByLabel(label)
    await field.fill('王小明')
    await closeHiddenApp(page)
    // Cuts off the query, so '/my-address/set?save=1' is opened as '/my-address/set'. The draft
    // mustn't depend on how the form was reached.
    await page.goto(`/#${address.split('?')[0]}`)
    await expect(field).toHaveValue('王小明')
  })

test('a restored merchant application has the referral code that was opened or typed last', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  const form = pageNamed(page, 'MyCooperateIndex')
  const code = form.getByLabel('推荐码')
  const address = '/#/my-cooperate-index'
  const data = { bizValue: JSON.stringify({ makerNum: '800001' }) }
  const path = '/social-web/frontapi/common/share/param/get'
  // Two planned responses match the two openings with the poster's scene in the first call of
  // reopenTwice.
  await sandbox.planResponse({ path, times: 2, reply: { code: '0', data } })
  // Checks the code after two restarts in a row, so a value that wins once but isn't stored as the
  // new state is found out in the second pass.
  async function reopenTwice(query: string, check: () => Promise<void>) {
    for (const _ of ['once', 'twice']) {
      await closeHiddenApp(page)
      await page.goto(address + query)
      await check()
    }
  }
  await page.goto(address)
  await code.fill('800002')
  await reopenTwice('?scene=poster', () => expect(form.getByText('800001')).toBeVisible()) // the code is shown as text, and can't be changed
  // The poster's code was opened after 800002 had been typed, so it stays even when the address no
  // longer names a code.
  await reopenTwice('', () => expect(code).toHaveValue('800001'))
  // A code in the address that differs from the draft is newer and replaces it: 800001 gives way
  // to 800003.
  await reopenTwice('?makerNum=800003', () => expect(code).toHaveValue('800003'))
  await code.fill('800004')
  // The address still says 800003, but that code was already taken over before 800004 was typed.
  // Opening the same link again therefore doesn't count as a newer choice.
  await reopenTwice('?makerNum=800003', () => expect(code).toHaveValue('800004'))
})

test('the form for an invoice is empty after a restart if the request was already sent', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { hasAddresses: true })
  const { orderCode } = await placeOrder(page, { 手工拉面: 1 })
  await sandbox.press('orders', orderCode, '付款', '发货', '完成')
  await page.goto(`/#/my-invoice/apply?orderCode=${orderCode}`)
  const name = page.getByLabel('个人姓名')
  await name.fill('王小明')
  await page.getByLabel('收票人邮箱').fill('a@b.cn')
  await page.getByRole('button', { name: '提交申请' }).tap()
  // The shopper is still in the app and hasn't left the form, so it is the sending that must
  // remove the draft, not the way out.
  await page.getByText('开票申请提交成功').waitFor()
  await closeHiddenApp(page)
  await page.goto(`/#/my-invoice/apply?orderCode=${orderCode}`)
  await expect(name).toHaveValue('')
})

test('a captain’s application takes the place from the map even if the phone has restarted the app meanwhile', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  const [form, map] = [pageNamed(page, 'MyCaptainApply'), pageNamed(page, 'PositionLocation')]
  // The row differs between the two calls, 1 and then 2, so the second can't pass with the place
  // left over from the first.
  async function choosePlaceAfterReload(row: number) {
    await form.getByRole('button', { name: '定位' }).tap()
    await map.locator('.position-list').first().waitFor()
    // Restarts while the map is on top, so the form beneath loses its memory and has to receive
    // the place after being restored.
    await page.reload()
    const place = map.locator('.position-list').nth(row)
    // The title must be read before the tap, because choosing a place closes the map.
    const title = await place.locator('.position-list__name').innerText()
    await place.tap()
    const street = form.getByPlaceholder('例：张江小区7号楼7层701室')
    await expect(street).toHaveValue(new RegExp(title))
    // A second reload shows that the chosen place has itself become part of the draft and wasn't
    // just handed over once.
    await page.reload()
    await expect(street).toHaveValue(new RegExp(title))
  }
  await openApp(page)
  await openPage(page, 'MyCaptainApply')
  await form.getByPlaceholder('请输入姓名').fill('小桃')
  await form.getByText('是', { exact: true }).tap()
  await form.getByRole('button', { name: '下一步' }).tap()
  await form.getByPlaceholder('请输入自提点名称').fill('桃源里自提点')
  await choosePlaceAfterReload(1)
  await form.getByRole('checkbox').tap()
  await form.getByRole('button', { name: '提交申请' }).tap()
  await form.getByText('知道了').tap()
  await form.waitFor({ state: 'detached' })

  const { captainInfo } = await getFromServer(page, '/hermes-web/frontapi/mine/captain/get')
  // Opens the application that was just sent, by its id, so the same steps run on saved data and
  // not on an empty form.
  await openPage(page, 'MyCaptainApply', { id: captainInfo.captainUserid })
  await choosePlaceAfterReload(2)
})

for (const addressKind of ['a new address', 'an existing address'])
  test(`the address form keeps its text and takes the place from the map after a restart: ${addressKind}`, async ({
    page,
    context,
    sandbox,
  }) => {
    // Permission and a fixed position keep the list of places independent of the machine that runs
    // the test. Both must be set before the map is opened.
    await context.grantPermissions(['geolocation'])
    await context.setGeolocation({ latitude: 31.2304, longitude: 121.4737 })
    await sandbox.logIn(page, { hasAddresses: true })
    await openApp(page)
    await openPage(page, 'MyAddress')
    const addresses = pageNamed(page, 'MyAddress')
    // Both taps lead to the same form, one with empty fields and one with a saved address.
    await (addressKind === 'a new address'
      ? addresses.getByRole('button', { name: /新增|新建/ }).tap()
      : addresses.locator('.position-list__right').first().tap())
    const form = pageNamed(page, 'MyAddressSet')
    await form.getByLabel('收货人').fill('王小明')
    // Keeps what the form already shows, since the draft must also bring back a number that wasn't
    // typed here.
    const mobile = await form.getByLabel('手机号').inputValue()
    await form.getByRole('button', { name: '定位' }).tap()
    const map = pageNamed(page, 'PositionLocation')
    await map.locator('.position-list').first().waitFor()
    await page.reload()
    const place = map.locator('.position-list').filter({ hasText: '黄浦区' }).nth(1)
    const title = await place.locator('.position-list__name').innerText()
    await place.tap()
    await expect(map).toHaveCount(0)
    await expect(form.getByLabel('收货人')).toHaveValue('王小明')
    await expect(form.getByLabel('手机号')).toHaveValue(mobile)
    // Looks for the title anywhere in the field, since the address may hold more than the name of
    // the place.
    await expect(form.getByLabel('详细地址')).toHaveValue(new RegExp(title))
  })

test('a step back from the question whether to save an address returns to the form', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await openApp(page)
  await openPage(page, 'MyAddressSet')
  const form = pageNamed(page, 'MyAddressSet')
  await form.getByRole('textbox').first().fill('王小明')
  const dialog = page.getByRole('dialog').getByText('是否保存本次编辑？')
  // The second pass shows that the history is whole after the first: if the refused step had been
  // lost, going back again would leave the form without a question.
  for (const _ of ['once', 'twice']) {
    await page.goBack()
    await expect(dialog).toBeVisible()
    await expect(page).toHaveURL(/my-address\/set/) // the refused step back has been undone in the browser's history
    // With the question open, a step back closes just the question. It counts neither as saving
    // nor as giving up, so the text stays.
    await page.goBack()
    await expect(dialog).toBeHidden()
    await expect(form.getByRole('textbox').first()).toHaveValue('王小明')
  }
})
