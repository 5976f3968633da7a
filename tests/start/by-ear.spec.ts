/*
 * Operates the app by keyboard and follows the focus: into each layer that opens, back to the
 * opener when it closes, and to a sensible neighbour when the pressed button vanishes. Locators by
 * role ignore what is hidden from assistive technology, so a count of 0 can mean that an element
 * is still on screen but out of reach for a screen reader.
 */
import { productByName } from '../../sandbox/world/goods/goods'
import { expect, openApp, openHome, openPage, openTab, pageNamed, postToServer, test } from '../shopper'

// `getByRole` finds the same elements as a screen reader. Not all screen readers obey `aria-modal`, so whatever lies
// beneath a layer must be hidden from them.
test('keyboards and screen readers reach only the layer on top, and closing it returns the focus to its button', async ({
  page,
}) => {
  await openApp(page)
  await openPage(page, 'ProductDetail', { mpId: productByName('麦饭石不粘平底锅').id })
  await expect(pageNamed(page, 'ProductDetail')).toBeFocused()
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  // `beneath` is a probe for the page under the layers: it is found only while the page is exposed
  // to screen readers.
  const [beneath, sheet, more] = [button('客服'), page.getByRole('dialog'), button('更多')]
  const buy = button('立即购买').first()

  await buy.press('Enter')
  await expect(sheet).toBeFocused()
  await expect(beneath).toHaveCount(0)
  const addressButton = page.getByRole('button', { name: /^送至/ })
  await addressButton.press('Enter')
  await expect(page.getByRole('dialog', { name: '配送至' })).toBeFocused()
  // Two dialogs are open now, and `sheet` matches any dialog. A count of 1 shows that the lower
  // one is hidden from screen readers.
  await expect(sheet).toHaveCount(1)
  // Each Escape closes only the topmost layer, and the focus retraces the way: first to the
  // address button in the sheet, then to the button on the page.
  await page.keyboard.press('Escape')
  await expect(addressButton).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(buy).toBeFocused()
  await buy.press('Enter') // this time, the sheet isn't rendered again, but only shown
  await expect(sheet).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(buy).toBeFocused()

  await expect(more).toHaveAttribute('aria-expanded', 'false')
  await more.press('Enter')
  await expect(more).toHaveAttribute('aria-expanded', 'true')
  // Unlike the sheet, this menu leaves the page beneath it reachable.
  await expect(beneath).toBeVisible()
  await page.keyboard.press('Tab')
  await expect(button('消息')).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(more).toBeFocused()
  await expect(more).toHaveCSS('outline-style', 'solid')
  await page.locator('.product-media').dispatchEvent('pointerdown') // otherwise, WebKit would keep the outline after a tap
  await expect(more).toHaveCSS('outline-style', 'none')

  await page.locator('.media-swiper__slide').first().tap()
  await expect(page.getByRole('dialog', { name: '商品图片' }).locator(':focus')).toHaveCount(1)
  await expect(beneath).toHaveCount(0)
  await page.keyboard.press('Escape')
  await expect(beneath).toBeVisible()
  // No layer is open any more, so this Escape must do nothing; in particular, it must not leave
  // the page.
  await page.keyboard.press('Escape')
  await expect(pageNamed(page, 'ProductDetail')).toBeVisible()
})

test('choosing a region by keyboard moves the focus to the next level, and closing a menu returns it to the menu’s button', async ({
  page,
}) => {
  await openApp(page)
  await openPage(page, 'Example')
  await expect(pageNamed(page, 'Example')).toBeFocused()
  await page.getByRole('button', { name: '选择器与日历' }).press('Enter')
  const opener = page.getByRole('button', { name: '省市区' })
  await opener.press('Enter')
  for (const name of ['广东省', '深圳市']) {
    // Each choice replaces the list with the next level. The focus has to move into the new panel,
    // or it would be lost along with the pressed button.
    await page.getByRole('button', { name, exact: true }).press('Enter')
    await expect(page.getByRole('tabpanel', { name })).toBeFocused()
  }
  await page.getByRole('button', { name: '南山区' }).press('Enter')
  await expect(opener).toBeFocused()

  await page.goBack()
  await expect(opener).toHaveCount(0) // waits until the page has slid out
  await page.getByRole('button', { name: '下拉菜单' }).press('Enter')
  const title = page.getByRole('button', { name: '综合', exact: true })
  await title.press('Enter')
  // A dispatched click doesn't move the focus by itself, so the focus on the title afterwards is
  // the work of the app.
  await page.getByRole('button', { name: '关闭' }).dispatchEvent('click')
  await expect(title).toBeFocused()
})

test('if the pressed button disappears, the focus moves to something beside it, but to no field or delete button', async ({
  page,
  sandbox,
}) => {
  await openApp(page)
  await openPage(page, 'UserLogin')
  await expect(pageNamed(page, 'UserLogin')).toBeFocused()
  const linkButton = (name: string) => page.getByRole('button', { name, exact: true })
  // The two buttons replace each other. The third round repeats the first to show that the focus
  // also follows after a full cycle.
  for (const name of ['验证码登录', '账号密码登录', '验证码登录']) {
    await linkButton(name).press('Enter')
    await expect(linkButton(name === '验证码登录' ? '账号密码登录' : '验证码登录')).toBeFocused()
  }

  await sandbox.logIn(page)
  // Puts the first variant of three different products into the cart, which gives the three lines
  // expected below.
  for (const { skus } of ['徐闻凤梨', '麦饭石不粘平底锅', '手工拉面'].map(productByName))
    await postToServer(page, '/frontier-trade-web/frontapi/cart/add/update', {
      detail: { storeMpId: skus[0].id, num: 1 },
    })
  await openTab(page, 'Cart')
  const lines = page.locator('.cart-line')
  await expect(lines).toHaveCount(3)
  // Screen readers read this text aloud when it changes.
  await expect(page.locator('[aria-live=polite]', { hasText: '小计' })).toHaveText(/去结算/)
  await lines.last().getByRole('button', { name: '删除' }).press('Enter')
  await expect(lines).toHaveCount(2)
  // The focus must not be on a delete button, where the next press of the key would delete something else.
  const focused = pageNamed(page, 'Cart').locator(':focus')
  await expect(focused).toHaveCount(1)
  // The check goes by the accessible name, so it holds wherever else the focus lands.
  await expect(focused).not.toHaveAccessibleName('删除')
  await lines.first().getByRole('button', { name: '删除' }).press('Enter')
  await expect(lines).toHaveCount(1)
  // The focus is on the next line, or on the store above it.
  await expect(pageNamed(page, 'Cart').getByRole('listitem').filter({ has: lines }).locator(':focus')).toHaveCount(1)
})

test('changing back to an earlier tab by keyboard keeps the focus in the tab bar', async ({ page }) => {
  await openHome(page)
  await expect(pageNamed(page, 'Index')).toBeFocused()
  const tab = (name: string) => page.getByRole('navigation').getByRole('button', { name, exact: true })
  await tab('我的').press('Enter')
  // On its first opening, a tab's page takes the focus. On the way back to 首页, which is already
  // open, the focus stays on the pressed tab button instead.
  await expect(pageNamed(page, 'Mine')).toBeFocused()
  await tab('首页').press('Enter')
  await expect(tab('首页')).toBeFocused()
})

test.describe('the advert', () => {
  // Applies only to this group; the tests above run without the option.
  test.use({ hasAdvert: true })
  test('opens its page by keyboard, and after a step back the focus is on the home page', async ({ page }) => {
    await openHome(page)
    await page.getByRole('dialog').getByRole('button', { name: '查看活动' }).press('Enter')
    await expect(pageNamed(page, 'CouponCenter')).toBeFocused()
    await page.getByRole('button', { name: '返回' }).press('Enter')
    await expect(page.getByRole('dialog')).toHaveCount(0)
    // The advert held the pressed button and is gone by now, so the focus goes to the page itself.
    await expect(pageNamed(page, 'Index')).toBeFocused()
  })
})
