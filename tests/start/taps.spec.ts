/*
 * Checks which element gets a tap when controls move, vanish or lie close together. The tests tap
 * at a chosen spot, once or twice, and tell from the open pages, the dialogs or the state of a
 * control what was pressed. Fixed waits before the taps let the layout come to rest, because a
 * button that is still moving would be missed; waits after them give an unwanted page time to
 * open.
 */
import {
  getFromServer,
  doubleTap,
  expect,
  openApp,
  openHome,
  openPage,
  openTab,
  pageNamed,
  namesOfOpenPages,
  test,
} from '../shopper'

// Set at the top level, this holds for the whole file; the first test relies on the advert being
// open on the home page.
test.use({ hasAdvert: true })

test('the second tap of a double tap presses nothing on the page that the first tap has uncovered', async ({
  page,
}) => {
  await openHome(page)
  const advert = page.getByRole('dialog').filter({ has: page.getByRole('button', { name: '关闭' }) })
  await expect(advert).toBeVisible()
  await doubleTap(page, advert.getByRole('button', { name: '关闭' }))
  await expect(advert).toBeHidden()
  await page.waitForTimeout(500) // enough time for a page that the second tap might open
  expect(await namesOfOpenPages(page)).toEqual(['Index'])

  // Closing the same page uncovers a different tab each time, so two sets of controls lie under
  // the second tap.
  for (const tab of ['Index', 'Mine'] as const) {
    await openTab(page, tab)
    await openPage(page, 'AboutUs')
    const arrow = pageNamed(page, 'AboutUs').getByRole('button', { name: '返回' })
    await expect(arrow).toBeVisible()
    await page.waitForTimeout(500) // waits until the page has slid in
    await doubleTap(page, arrow)
    await page.waitForTimeout(500)
    expect(await namesOfOpenPages(page)).toEqual([tab])
  }
})

test('a double tap presses no button or row that its first tap has moved under the finger', async ({
  page,
  sandbox,
}) => {
  await openApp(page)
  await openPage(page, 'UserLogin')
  const login = pageNamed(page, 'UserLogin')
  // Each tap replaces the button by the other way to log in. If the second tap pressed the
  // replacement, the form would change back and the tapped button would be visible again.
  for (const name of ['验证码登录', '账号密码登录']) {
    await page.waitForTimeout(500) // waits until the form has stopped moving
    await doubleTap(page, login.getByRole('button', { name }))
    await expect(login.getByRole('button', { name })).toBeHidden()
  }

  await sandbox.logIn(page, { hasAddresses: true })
  const path = '/crm-web/frontapi/myaddress/address/list'
  const [address] = await getFromServer(page, path)
  // Copies one real address six times under the ids 1 to 6, which gives the page a list long
  // enough to be folded. The reply must be planned before the page opens and asks for it.
  const data = [1, 2, 3, 4, 5, 6].map((id) => ({ ...address, id }))
  await sandbox.planResponse({ path, reply: { code: '0', data } })
  await openPage(page, 'Position')
  const position = pageNamed(page, 'Position')
  const more = position.getByRole('button', { name: '展开更多地址' })
  await more.waitFor()
  await page.waitForTimeout(500)
  await doubleTap(page, more)
  await expect(position.getByRole('button', { name: '收起' })).toBeVisible()
  expect((await namesOfOpenPages(page)).at(-1)).toBe('Position')

  await openPage(page, 'MyAddressSet')
  await page.getByRole('button', { name: '所在地区 省、市、区县' }).tap()
  const regions = page.getByRole('dialog', { name: '请选择所在地区' })
  const shanghai = regions.getByRole('button', { name: '上海市' }).last()
  // The name 上海市 occurs on two levels, so a second tap could choose the city right after the
  // province. One double tap may add one tab: first 上海市 and 请选择, then 上海市 twice and 请选择.
  for (const chosen of [['上海市'], ['上海市', '上海市']]) {
    await shanghai.scrollIntoViewIfNeeded()
    await page.waitForTimeout(500)
    await doubleTap(page, shanghai)
    await expect(regions.getByRole('tab')).toHaveText([...chosen, '请选择'])
  }
})

test('a tap just above a link in a checkbox’s text ticks the checkbox', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await openApp(page)
  for (const [name, text, params] of [
    ['UserLogin', '《手机号认证服务条款》'],
    ['MyDestoryAccount', '《账户注销重要提醒》', { logoffReason: 1 }],
  ] as const) {
    await openPage(page, name, params)
    const tick = pageNamed(page, name).getByRole('checkbox')
    const link = pageNamed(page, name).getByRole('button', { name: text })
    await link.waitFor()
    await page.waitForTimeout(500)
    const { x, y } = (await link.boundingBox())!
    // Aims 4 pixels above the link's box, where the tap belongs to the checkbox. Pressing the link
    // instead would open a dialog.
    await page.touchscreen.tap(x + 40, y - 4)
    await expect(tick).toBeChecked()
    await expect(page.getByRole('dialog')).toHaveCount(0)
  }
})

test('a tap on the text of a card opens the card, not a small button just below the text', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await openApp(page)
  await openPage(page, 'MyStationChoose')
  const station = pageNamed(page, 'MyStationChoose').locator('.station').first()
  await station.getByRole('button', { name: '联系门店' }).waitFor()
  await page.waitForTimeout(500)
  const address = (await station.locator('p').boundingBox())!
  // For a text 40 pixels high, the taps land 20 and 34 pixels below its top, the second just 6
  // pixels above its lower edge. The box is measured once, so the dialog has to be closed before
  // the next round.
  for (const share of [0.5, 0.85]) {
    await page.touchscreen.tap(address.x + 30, address.y + address.height * share)
    await expect(page.getByRole('dialog')).toContainText('设为当前自提点吗？')
    await page.getByRole('button', { name: '取消' }).tap()
    await expect(page.getByRole('dialog')).toHaveCount(0)
  }
})

for (const [field, name, box] of [
  ['an input', 'MyAddressSet', '.input'],
  ['a textarea', 'MyAddressSet', '.textarea__box'],
  ['a search field', 'ProductChooseSearchResult', '.u-search__input'],
] as const)
  test(`a double tap at the right end of ${field} focuses it and keeps its text`, async ({ page, sandbox }) => {
    await sandbox.logIn(page)
    await openApp(page)
    await openPage(page, name)
    const target = pageNamed(page, name).locator(box).first()
    // Finds the field inside the box, or takes the box itself where the selector already matches
    // the input.
    const text = target.locator('input, textarea').or(target.and(page.locator('input')))
    await text.fill('世纪大道100号')
    // Without this, the field would still have the focus from being filled, and the check for
    // focus would prove nothing.
    await text.blur()
    await doubleTap(page, target, 0.97)
    await expect(text).toBeFocused()
    await expect(text).toHaveValue('世纪大道100号')
  })
