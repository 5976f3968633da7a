/*
 * Holds requests or responses back and acts as an impatient shopper in the meantime: typing,
 * tapping, leaving the page. Each hold is set up before the action and yields a function that lets
 * the call go on, so a test decides what happens first. Where a test must know that the call is
 * under way, it starts waitForRequest before the tap and awaits it afterwards. The outcome is
 * compared with the server's data as well as with the page, because the two drifting apart is the
 * error looked for. Similar cases share one test body and differ in a table of paths, texts and
 * steps.
 */
import type { Locator, Page } from '@playwright/test'
import type { UserAddress } from '@/api/address'
import {
  expect,
  getFromServer,
  holdRequests,
  namesOfOpenPages,
  holdResponse,
  openApp,
  openPage,
  openTab,
  pageNamed,
  postToServer,
  recordToasts,
  test,
  type Sandbox,
} from '../shopper'
import { placeOrder } from '../order/place-order'

/** Form that is ready to be sent, and one of its fields. */
interface FilledForm {
  /**
   * Button that sends the form.
   */
  send: Locator
  field: Locator
  /** Button that changes the field. If missing, the shopper types into the field. */
  changer?: Locator
  /** Returns the field's value on the server. */
  loadStored: () => Promise<unknown>
}
/**
 * Maps the name used in the test's title to the call that saves the form and to a function that
 * opens and fills it. To cover another form, add an entry; the loop below makes a test of it.
 */
const forms: Record<string, [call: string, open: (page: Page, sandbox: Sandbox) => Promise<FilledForm>]> = {
  'an address': [
    '/myaddressset/address/update',
    async (page) => {
      const loadAddresses = (): Promise<UserAddress[]> =>
        getFromServer(page, '/crm-web/frontapi/myaddress/address/list')
      // Needs a member who has an address, which the test provides by logging in with
      // hasAddresses. With an empty list this line throws.
      const [{ id }] = await loadAddresses()
      await page.goto(`/#/my-address/set?id=${id}`)
      const form = pageNamed(page, 'MyAddressSet')
      const field = form.getByLabel('详细地址')
      await field.fill('世纪大道100号1')
      return {
        send: form.getByRole('button', { name: '保存' }),
        field,
        loadStored: async () => (await loadAddresses()).find((address) => address.id === id)!.detailAddress,
      }
    },
  ],
  'an invoice title': [
    '/myinvoicetitle/info/add',
    async (page) => {
      await page.goto('/#/my-invoice/edit')
      const form = pageNamed(page, 'MyInvoiceEdit')
      const field = form.getByRole('textbox', { name: '个人姓名' })
      await field.fill('小周')
      return {
        send: form.getByRole('button', { name: '保存' }),
        field,
        // Until the title is saved, the list may have no entry. The result is then undefined, and
        // the test goes on polling instead of failing.
        loadStored: async () =>
          (await getFromServer(page, '/membra-web/frontapi/myinvoicetitle/query/list'))?.[0]?.invoiceTitleContent,
      }
    },
  ],
  'a size profile': [
    '/mysize/size/update',
    async (page) => {
      const sizes = '/crm-web/frontapi/mysize/size'
      // The profile is created as 小满 and edited to 小满1. As the two differ, the server's value can
      // match the field only once the form has been saved.
      const id = await postToServer(page, `${sizes}/add`, { appellation: '小满', sex: 1, height: 165, weight: 50 })
      await page.goto(`/#/my-size/set?id=${id}`)
      const form = pageNamed(page, 'MySizeSet')
      const field = form.getByPlaceholder('请输入您的称呼')
      await field.fill('小满1')
      return {
        send: form.getByRole('button', { name: '保存' }),
        field,
        loadStored: async () => (await getFromServer(page, `${sizes}/get`, { id })).appellation,
      }
    },
  ],
  'a refund': [
    '/order/return/add',
    async (page, sandbox) => {
      const { orderCode } = await placeOrder(page, { 手工拉面: 3 })
      // Marks the order as paid in the sandbox, so that its product can be found among those
      // available for a refund.
      await sandbox.press('orders', orderCode, '付款')
      const returns = '/oms-api/frontapi/myreverseordercenter'
      const [{ id }] = await getFromServer(page, `${returns}/available/product/list`, { orderCode, type: 1 })
      await page.goto(`/#/my-order/refund-only?orderCode=${orderCode}&soItemId=${id}&type=1`)
      const form = pageNamed(page, 'MyOrderRefundOnly')
      // Each answer is chosen in a dialog that opens from its question, so the two are tapped one
      // after the other.
      for (const [question, answer] of [
        ['货物状态', '未收到货'],
        ['售后原因', '不想要了'],
      ]) {
        await form.getByText(question).first().tap()
        await page.getByRole('dialog').getByText(answer).tap()
      }
      return {
        send: form.getByRole('button', { name: /申请售后/ }),
        field: form.getByLabel('数量'),
        changer: form.getByRole('button', { name: '减少' }),
        loadStored: async () => {
          const records = await getFromServer(page, `${returns}/query/list`, { page: 1, limit: 1 })
          return records?.[0]?.returnProduct[0].returnProductItemNum
        },
      }
    },
  ],
}

for (const [name, [call, open]] of Object.entries(forms))
  test(`while ${name} is being sent, nothing in its form can be changed, so the server has what was last shown`, async ({
    page,
    sandbox,
  }) => {
    await sandbox.logIn(page, { hasAddresses: true })
    // Without a changer of its own, the field itself is tapped, which gives it the focus for the
    // key that follows.
    const { send, field, changer = field, loadStored } = await open(page, sandbox)
    const respond = await holdRequests(page, call)
    // The wait begins before the tap and is awaited after it. Begun later, it could miss a request
    // that has already gone out.
    const request = page.waitForRequest(`**${call}`)
    await send.tap()
    await request
    await changer.tap({ force: true }) // forced, since a finger can also touch a field that is locked
    await page.keyboard.type('7')
    // Read while the request is still held, after the attempt to change the field. If the invoice
    // form took the key, it would show 小周7 while the request carries 小周, and the poll below would
    // run out of time.
    const shown = await field.inputValue()
    respond()
    // String makes a number from the server, such as the quantity 3, comparable with the text in
    // the field.
    await expect.poll(async () => String(await loadStored())).toBe(shown)
  })

// The steps at the end of an entry bring the order into the state in which its button is offered:
// cancelling needs none, confirming the receipt needs payment and dispatch.
for (const [question, yes, call, done, ...steps] of [
  ['取消订单', '确定取消', '/myorder/order/cancel/update', '订单已取消'],
  ['确认收货', '确定收货', '/myorder/order/confirm/update', '已确认收货', '付款', '发货'],
])
  test(`after ${yes}, the question is closed, its button is busy until the response, and the page can be left`, async ({
    page,
    sandbox,
  }) => {
    await sandbox.logIn(page, { hasAddresses: true })
    const { orderCode } = await placeOrder(page, { 手工拉面: 1 })
    await sandbox.press('orders', orderCode, ...steps)
    await openApp(page)
    await openPage(page, 'MyOrderDetail', { orderCode })
    const button = pageNamed(page, 'MyOrderDetail').getByRole('button', { name: question })
    const dialog = page.getByRole('dialog', { name: question })
    const toasts = await recordToasts(page)
    async function confirmAndHold() {
      // A new hold is set for each round, before the tap, and the caller gets the function that
      // ends it.
      const respond = await holdRequests(page, call, 1)
      await button.tap()
      // Only the dialog for cancelling asks for a reason. An entry without steps stands for that
      // case, so a new entry without steps would be treated the same way.
      if (!steps.length) await dialog.getByText('不想买了').tap()
      const request = page.waitForRequest(`**${call}`)
      await dialog.getByRole('button', { name: yes }).tap()
      await request
      await expect(dialog).toBeHidden()
      await expect(button).toHaveAttribute('aria-busy', 'true')
      return respond
    }
    // The messages differ because the recorded toasts add up: with equal texts, the second round
    // would pass on the toast of the first.
    for (const message of ['系统繁忙', '请稍后再试']) {
      await sandbox.planResponse({ path: `/oms-api/frontapi${call}`, reply: { code: '1', message } })
      const respond = await confirmAndHold()
      respond()
      await expect.poll(toasts).toContain(message)
      await expect(button).not.toHaveAttribute('aria-busy')
    }
    const respond = await confirmAndHold()
    await page.goBack()
    // The page must have closed before the response is let go, so that the message is shown with
    // nobody left on the page that asked for it.
    await expect.poll(() => namesOfOpenPages(page)).not.toContain('MyOrderDetail')
    respond()
    await expect.poll(toasts).toContain(done)
    // Two refused attempts and the successful one make 3, so no attempt was sent twice.
    expect(await sandbox.requests(`/oms-api/frontapi${call}`)).toHaveLength(3)
  })

test('a choice in a menu covers the page until it is saved', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { mobile: '13800000000' })
  await page.goto('/#/my-distribution/channel')
  const call = '/receiptchannel/default/add'
  const respond = await holdRequests(page, call)
  // The refusal is planned while the request is held. The cover has to be seen first and must go
  // away even though nothing was saved.
  await sandbox.planResponse({ path: `/fintra-web/frontapi${call}`, reply: { code: '1', message: '系统繁忙' } })
  await page.getByRole('button', { name: '管理' }).last().tap()
  await page.getByRole('button', { name: '设置为默认收款方式' }).tap()
  await expect(page.getByText('加载中...')).toBeVisible()
  respond()
  await expect(page.getByText('系统繁忙')).toBeVisible()
  await expect(page.getByText('加载中...')).toBeHidden()
})

test('after a refusal, the field in which the shopper has pressed Enter has its text and the focus again', async ({
  page,
  sandbox,
}) => {
  await openApp(page)
  await openPage(page, 'UserLogin')
  const login = pageNamed(page, 'UserLogin')
  await expect(login).toBeFocused() // the page has opened completely
  await login.getByPlaceholder('请输入手机号').fill('13800000000')
  const field = login.getByPlaceholder('请输入密码')
  await field.fill('Lumeno123')
  await login.getByRole('checkbox').tap()
  const path = '/membra-web/frontapi/login/password/update'
  const toasts = await recordToasts(page)
  for (const message of ['系统繁忙', '请稍后再试']) {
    const respond = await holdRequests(page, path, 1)
    await sandbox.planResponse({ path, reply: { code: '1', message } })
    const request = page.waitForRequest(`**${path}`)
    await field.press('Enter')
    await request
    // Touches the field while the login is being sent. The touch is forced, as Playwright would
    // otherwise wait until the field can be used.
    await field.tap({ force: true })
    respond()
    await expect.poll(toasts).toContain(message)
    await expect(field).toBeFocused()
  }
  await expect(field).toHaveValue('Lumeno123')
})

// Both calls are made when the tab opens. Each is delayed in a test of its own, since either could
// bring back old data.
for (const [name, path] of [
  ['wallet', '/mywallet/detail/get'],
  ['profile', '/member/info/get'],
])
  test(`a ${name} that the tab 我的 has requested earlier, but that arrives late, undoes no change of the profile`, async ({
    page,
    sandbox,
  }) => {
    await sandbox.logIn(page)
    await postToServer(page, '/crm-web/frontapi/member/info/update', { nickname: '小林' })
    await page.goto('/#/mine')
    await expect(page.getByText('小林')).toBeVisible()
    // Leaving the tab and coming back makes it ask again, now with the hold in place. The first
    // visit has already shown 小林, so the held answer carries a name that is about to be outdated.
    await openTab(page, 'Index')
    const respond = await holdResponse(page, path)
    // The star at the end also admits a query string after the path.
    const request = page.waitForRequest(`**${path}*`)
    await openTab(page, 'Mine')
    await request
    await openPage(page, 'MyAccountSet')
    const form = pageNamed(page, 'MyAccountSet')
    await form.getByRole('button', { name: '昵称' }).tap()
    await page.getByPlaceholder('请输入昵称').fill('小桃')
    await page.getByRole('button', { name: '保存' }).tap()
    const loadProfile = () => getFromServer(page, '/crm-web/frontapi/member/info/get')
    await expect.poll(loadProfile).toMatchObject({ nickname: '小桃' })
    // Comes after the server has confirmed 小桃, so the old answer is the last to arrive.
    await respond()
    await form.getByRole('button', { name: '性别' }).tap()
    await page.getByRole('dialog').getByText('女', { exact: true }).tap()
    await expect.poll(loadProfile).toMatchObject({ sex: 1 })
    // Saving the gender is the harder test: had the late answer put 小林 back into the app's
    // profile, this second change could have carried the old name to the server.
    expect(await loadProfile()).toMatchObject({ nickname: '小桃' })
    await expect(form.getByRole('button', { name: '昵称' })).toContainText('小桃')
  })

test('the first look at the tab 我的 asks once for the data of each card', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await page.goto('/#/mine')
  const countRequests = async () =>
    Promise.all(
      [
        '/membra-web/userAccount/getCommissionAccount',
        '/agent-web/api/makerApi/getMakerInfoByUserId',
        '/api/weixin/getQrImgBase64',
      ].map(async (path) => (await sandbox.requests(path)).length),
    )
  // This can pass as soon as the first three requests are in, so the counts are read once more
  // after a pause.
  await expect.poll(countRequests).toEqual([1, 1, 1])
  await page.waitForTimeout(1000) // enough time for a second request, which would follow at once
  expect(await countRequests()).toEqual([1, 1, 1])
})

test('a notification that is switched twice on a slow line is as it was tapped last, also after a refusal', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await openApp(page)
  await openPage(page, 'MyPush')
  const settings = '/crm-web/frontapi/member/config/notify'
  // Takes the last switch that can be used, which must belong to the same setting as the last
  // entry in the server's list, read by isOn.
  const notice = pageNamed(page, 'MyPush').locator('[role=switch]:not([inert])').last()
  const isOn = async () => (await getFromServer(page, `${settings}/list`)).at(-1).isOn
  const before = Number(await isOn())
  await expect(notice).toHaveAttribute('aria-checked', String(!!before))
  let sent = 0
  // An even number of taps ends where it began, an odd one at the opposite. If before is 1, two
  // taps leave 1 and three more give 0; the total sent grows from 2 to 5.
  for (const taps of [2, 3]) {
    const respond = await holdRequests(page, `${settings}/update`, 1)
    for (let tap = 0; tap < taps; tap++) await notice.tap()
    // The page is closed and opened again while the first request is held, so the new page must
    // show the last tap and not what the server still has.
    await page.goBack()
    await openPage(page, 'MyPush')
    respond()
    sent += taps
    await expect.poll(async () => (await sandbox.requests(`${settings}/update`)).length).toBe(sent)
    await expect(notice).toHaveAttribute('aria-checked', String(!!before === (taps === 2)))
    await expect.poll(async () => Number(await isOn())).toBe(taps === 2 ? before : 1 - before)
  }
  const toasts = await recordToasts(page)
  await sandbox.planResponse({ path: `${settings}/update`, reply: { code: '1', message: '系统繁忙' } })
  await notice.tap()
  await expect.poll(toasts).toContain('系统繁忙')
  // The five taps before have left the switch at the opposite of before. The refused sixth must
  // fall back to that state, not to the one at the start.
  await expect(notice).toHaveAttribute('aria-checked', String(!before))
})
