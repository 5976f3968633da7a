/*
 * Plays a shopper who adds, edits, chooses and deletes delivery addresses in a real browser, with
 * a sandbox as the server. The tests plan, hold or lose single responses to bring about failures
 * and races, then check the open pages as well as the requests that the sandbox has recorded. A
 * wait for a request is created before the action that causes it, since Playwright reports only
 * requests that start afterwards. Some fixed pauses come before checks that nothing has happened,
 * which would otherwise pass too early.
 */
import { fillAddress } from '../cart/buying'
import {
  doubleTap,
  expect,
  getFromServer,
  holdResponse,
  loseResponse,
  loseRequest,
  recordToasts,
  openPage,
  pageNamed,
  namesOfOpenPages,
  test,
} from '../shopper'

const form = '/crm-web/frontapi/myaddressset/address/add'
/**
 * Tests spread this into a planned response, so that only the request for the children of 441900
 * (东莞市) gets an empty answer, and other regions load as usual.
 */
const belowDongguan = { path: '/social-web/frontapi/common/location/children/list', query: { parentCode: '441900' } }

test('a place chosen on the map completes the address form, which saves the address only once despite a lost response', async ({
  page,
  context,
  sandbox,
}) => {
  await context.grantPermissions(['geolocation'])
  await context.setGeolocation({ latitude: 31.2303, longitude: 121.4737 })
  await sandbox.logIn(page)
  await page.goto('/#/my-address')
  await page.getByRole('button', { name: '新增收货地址' }).tap()
  await page.getByLabel('收货人').fill('王小明')
  await page.getByLabel('手机号').fill('13812340001')

  // A province alone isn't enough for a delivery address.
  await page.getByRole('button', { name: '所在地区 省、市、区县' }).tap()
  await page.getByRole('button', { name: '浙江省', exact: true }).tap()
  await expect(page.getByRole('tab', { name: '浙江省' })).toBeVisible()
  await page.getByRole('button', { name: '关闭' }).tap()
  // The recorder has to run before the first save. It collects the messages, so `expect.poll`
  // finds one even if it has already left the screen.
  const toasts = await recordToasts(page)
  await page.getByRole('button', { name: '保存' }).tap()
  await expect.poll(toasts).toContain('请选择地区')

  await page.getByRole('button', { name: '定位' }).tap()
  // The map may first list places near an earlier position of the phone, so the place is found by its district.
  const places = pageNamed(page, 'PositionLocation').locator('.position-list')
  const place = places.filter({ hasText: '黄浦区' }).nth(1)
  // The title is read before the tap, because the map page closes with the choice and its rows are
  // gone then.
  const title = await place.locator('.position-list__name').innerText()
  await place.tap()
  await expect(pageNamed(page, 'PositionLocation')).toHaveCount(0)
  await expect(page.getByLabel('收货人')).toHaveValue('王小明')
  // The first attempt never reaches the server, so it must leave the form open for another try and
  // add nothing to the recorded requests.
  await loseRequest(page, form)
  await page.getByRole('button', { name: '保存' }).tap()
  await expect.poll(toasts).toContain('网络不给力')
  // This time the server gets the request, and only its answer is lost. Together with the double
  // click, this gives the app two reasons to send the address again, yet just one row and one
  // recorded request may result.
  await loseResponse(page, form)
  await page.getByRole('button', { name: '保存' }).dblclick()

  await expect(pageNamed(page, 'MyAddressSet')).toHaveCount(0)
  const row = pageNamed(page, 'MyAddress').locator('.position-list')
  await expect(row).toHaveCount(1)
  await expect(row).toContainText(title)
  await expect(row).toContainText('上海市 黄浦区')
  await expect(row).toContainText('王小明 138****0001')
  const saved = await sandbox.requests(form)
  expect(saved).toHaveLength(1)
  // The recorded request must not contain the phone number in plain digits. The list shows it
  // masked, as 138****0001.
  expect(JSON.stringify(saved)).not.toContain('13812340001')
})

test('the address form shows the region of a city without districts, and lets the shopper change it', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { mobile: '13800000000' })
  // The empty `regionCode` and `regionName` stand for a city without districts. The form's button
  // then has to show two names, "广东省 东莞市", without a gap or a repeated city.
  const [province, city] = [
    { provinceCode: '440000', provinceName: '广东省' },
    { cityCode: '441900', cityName: '东莞市', regionCode: '', regionName: '' },
  ]
  const data = { id: 1, userName: '小满', mobile: '13800000000', ...province, ...city, detailAddress: '鸿福路200号' }
  await sandbox.planResponse({ path: '/crm-web/frontapi/myaddress/address/get', reply: { code: '0', data } })
  await sandbox.planResponse({ ...belowDongguan, reply: { code: '0', data: null } })
  await page.goto('/#/my-address/set?id=1')
  await page.getByRole('button', { name: '广东省 东莞市' }).tap()
  await expect(page.getByRole('tab', { name: '东莞市' })).toBeVisible()
  // The sheet opens with the cities of 广东省, so another city can be tapped at once, without
  // choosing the province again.
  for (const area of ['佛山市', '禅城区']) await page.getByRole('button', { name: area, exact: true }).tap()
  await expect(page.getByRole('button', { name: '广东省 佛山市 禅城区' })).toBeVisible()
})

test('the list of regions loads again when the network returns, but chooses no region after the shopper has closed it', async ({
  page,
  context,
  sandbox,
}) => {
  await sandbox.logIn(page)
  // With an empty list below it, 东莞市 has no further level to choose from. Loading that list could
  // therefore complete the choice without another tap, which must not happen once the sheet is
  // closed.
  await sandbox.planResponse({ ...belowDongguan, reply: { code: '0', data: [] } })
  await page.goto('/#/my-address/set')
  const place = page.getByRole('button', { name: '省、市、区县' })
  await place.tap()
  const regionButton = (name: string) => page.getByRole('button', { name, exact: true })
  await regionButton('广东省').waitFor()
  await context.setOffline(true)
  await regionButton('广东省').tap()
  const retry = regionButton('加载失败，点击重试')
  await retry.waitFor()
  // Nobody taps the retry button. The cities have to appear just because the connection is back.
  await context.setOffline(false)
  await regionButton('东莞市').waitFor()
  await context.setOffline(true)
  await regionButton('东莞市').tap()
  await retry.waitFor()
  await regionButton('关闭').tap()
  await context.setOffline(false)
  // Gives a reload that still runs after the closing enough time to choose the city. The button
  // must keep its placeholder "省、市、区县" afterwards.
  await page.waitForTimeout(500)
  await expect(place).toBeVisible()
})

// The service can report a missing address in two ways: as a success with an empty object, where
// the app supplies the message, or as an error whose own message is shown.
for (const { says, reply, told } of [
  { says: 'answers with nothing', reply: { code: '0', data: {} }, told: '内容不存在或已被删除' },
  { says: 'refuses to show it', reply: { code: '1', message: '地址不存在' }, told: '地址不存在' },
])
  test(`editing a deleted address shows a message in place of the form if the service ${says}`, async ({
    page,
    sandbox,
  }) => {
    await sandbox.logIn(page, { mobile: '13800000000' })
    await sandbox.planResponse({ path: '/crm-web/frontapi/myaddress/address/get', reply })
    await page.goto('/#/my-address')
    await page.getByText('天平路320弄').last().tap()
    const form = pageNamed(page, 'MyAddressSet')
    await expect(form).toContainText(told)
    await expect(form.getByRole('button', { name: '保存' })).toHaveCount(0)
  })

test('if the address where the shopper shops is deleted, and the next one at once, a third becomes the place', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  await page.goto('/#/my-address')
  const row = (street: string) => pageNamed(page, 'MyAddress').locator('.swipe', { hasText: street })
  // `dispatchEvent` skips Playwright's checks for visibility and position, so the button of a row
  // works without swiping the row open first.
  const press = (street: string, button: string) => row(street).getByText(button).dispatchEvent('click')
  const streetOfPlace = () => page.evaluate(() => window.$utils.minCache.get('location')?.detailAddress)
  await press('天平路', '设为默认')
  await expect.poll(streetOfPlace).toContain('天平路')
  await expect(row('天平路')).not.toContainText('设为默认')

  const list = '/myaddress/address/list'
  // Holds back the list that the app requests after the first deletion to find the next address.
  // Meanwhile, the second address is deleted too, so the app must not settle on that one when the
  // answer is released.
  const respond = await holdResponse(page, list)
  const searchForNextAddress = page.waitForRequest(`**${list}*`)
  await press('天平路', '删除')
  await page.getByRole('button', { name: '确认' }).tap()
  await searchForNextAddress
  await press('世纪大道', '删除')
  await page.getByRole('button', { name: '确认' }).tap()
  // Asks the server itself whether both deletions are done. Only then is the held answer released,
  // so that the outcome doesn't depend on which request was faster.
  await expect.poll(async () => (await getFromServer(page, `/crm-web/frontapi${list}`)).length).toBe(1)
  await respond()
  await expect.poll(streetOfPlace).toContain('文二路')
})

test('a double tap on an address chooses it, and presses nothing on the page beneath', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { mobile: '13800000000' })
  const row = page.getByText('天平路320弄').last()
  // Opens the plain list first and the list for choosing over it, so the same address lies in both
  // pages. A tap in the plain list opens the address form, so a second tap that falls through
  // would add "MyAddressSet" to the open pages.
  for (const address of ['/#/my-address', '/#/my-address?type=select']) {
    await page.goto(address)
    await expect(row).toBeVisible()
  }
  await expect(page.getByText('选择收货地址')).toBeVisible()
  await page.waitForTimeout(500) // waits until the page has slid in
  await doubleTap(page, row)
  await page.waitForTimeout(500)
  expect(await namesOfOpenPages(page)).toEqual(['Index', 'MyAddress'])
})

test('the address form closes after saving, even if the map was opened over it meanwhile', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await page.goto('/#/my-address')
  await page.getByRole('button', { name: '新增收货地址' }).tap()
  await page.getByLabel('收货人').fill('王小明')
  const mobile = page.getByLabel('手机号')
  await mobile.fill('+86 139-0000-0000')
  // A dispatched paste event inserts no text by itself, so the page's own handler has to read the
  // clipboard data. It must pick 138-1234-0001 out of the text, despite the digits of "1500号"
  // before it, and replace the number typed earlier.
  await mobile.evaluate((field) => {
    const clipboardData = new DataTransfer()
    clipboardData.setData('text', '文三路1500号 王小明 138-1234-0001')
    field.dispatchEvent(new ClipboardEvent('paste', { clipboardData, cancelable: true }))
  })
  await page.getByRole('button', { name: '省、市、区县' }).tap()
  for (const area of ['浙江省', '杭州市', '西湖区']) await page.getByRole('button', { name: area, exact: true }).tap()
  await expect(page.getByRole('button', { name: '浙江省 杭州市 西湖区' })).toBeVisible() // the sheet has closed
  const detail = page.getByLabel('详细地址')
  await detail.fill(`文三路 1 号${'，请放在门口的柜子里，不要按门铃'.repeat(3)}`)
  // The difference is 0 only if the field has grown with its text, so that no line is hidden by
  // scrolling.
  await expect.poll(() => detail.evaluate((field) => field.scrollHeight - field.clientHeight)).toBe(0)
  await page.getByRole('button', { name: '添加标签' }).tap()
  // The label is typed but not confirmed. It must still be part of the request when the next click
  // goes straight to the save button.
  await page.getByPlaceholder('请输入标签名').fill('娘家')
  await sandbox.planResponse({ path: form, delay: 1500 })
  const sentRequest = page.waitForRequest((request) => request.url().endsWith(form))
  await page.getByRole('button', { name: '保存' }).click() // unlike a tap, a mouse click first takes the focus from the text field
  await sentRequest
  await openPage(page, 'PositionLocation')
  await expect.poll(() => sandbox.requests(form)).toMatchObject([{ body: { addressLabel: '娘家' } }])
  // The answer takes 1500 ms, so it arrives while the map still covers the form. Going back from
  // the map must then lead to the list, not to the form that has been saved.
  await page.waitForTimeout(1700)
  await page.goBack()
  await expect(pageNamed(page, 'MyAddress')).toContainText('王小明 138****0001')
  expect(await namesOfOpenPages(page)).toEqual(['Index', 'MyAddress'])
})

test('editing the house number or room keeps an address’s coordinates, and editing the street removes them', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  await page.goto('/#/my-address')
  const addresses = pageNamed(page, 'MyAddress')
  const edited = pageNamed(page, 'MyAddressSet')
  let street = '世纪大道100号12楼'
  // Each row continues from the address that the previous one saved: a new building or floor keeps
  // 31.2356, while another street has to send an explicit null.
  for (const [next, latitude] of [
    [`${street}B座`, 31.2356],
    ['世纪大道100号15楼', 31.2356],
    ['浦东南路500号', null],
  ] as const) {
    await addresses.getByText(street).tap()
    await edited.getByLabel('详细地址').fill(next)
    await edited.getByRole('button', { name: '保存' }).tap()
    await expect(addresses.getByText(next)).toBeVisible()
    await expect(edited).toHaveCount(0)
    // The sandbox keeps the updates of earlier rounds too, so only the last one belongs to this
    // edit.
    const [{ body }] = (await sandbox.requests('/crm-web/frontapi/myaddressset/address/update')).slice(-1)
    expect(body.latitude).toBe(latitude)
    street = next
  }
})

test('saving a new address reloads the list of addresses only once', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await page.goto('/#/my-address')
  await page.getByRole('button', { name: '新增收货地址' }).tap()
  await fillAddress(page)
  const requestedPaths: string[] = []
  // Listening starts after the form is filled in, so the list's first load isn't counted.
  page.on('request', (request) => requestedPaths.push(new URL(request.url()).pathname))
  await page.getByRole('button', { name: '保存' }).tap()
  await expect(pageNamed(page, 'MyAddress')).toContainText('文三路1号')
  // A second, superfluous reload would come a little later than the first, so the count has to
  // wait for it.
  await page.waitForTimeout(500)
  const later = requestedPaths.slice(requestedPaths.indexOf(form) + 1)
  expect(later.filter((path) => path.endsWith('address/list'))).toHaveLength(1)
})
