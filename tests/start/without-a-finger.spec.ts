/*
 * Checks that the shop works without a finger on the screen: by keyboard, with a screen reader,
 * and on a computer with wheel and keys. The tests press keys on the focused control and read back
 * the focus, accessible names, the top page or the scroll position. Many steps send a key to
 * whatever has the focus, so they depend on where the step before has left it, and their order
 * can't be changed.
 */
import { exampleProductIds } from '../../sandbox/world/goods/example-products'
import { expect, recordToasts, openHome, openPage, pageNamed, test, topPageName } from '../shopper'

test('the home page’s banner can be turned and opened by keyboard, and doesn’t turn by itself meanwhile', async ({
  page,
}) => {
  await openHome(page)
  const banner = page.locator('.swiper').first()
  const next = banner.getByRole('button', { name: '下一页' })
  // The focus comes before the number is read, because the banner stops turning by itself while it
  // is being used; otherwise the number could be outdated at once.
  await next.focus()
  const [, place] = /(\d)\/4/.exec((await next.getAttribute('aria-label'))!)!
  // The number after the last wraps around: 2 gives 3/4, and 4 gives (4 % 4) + 1 = 1/4.
  const following = `${(Number(place) % 4) + 1}/4`
  await next.press('Enter')
  await expect(next).toHaveAccessibleName(`下一页，当前${following}`)
  await page.waitForTimeout(5000) // longer than each picture of the banner is shown
  await expect(next).toHaveAccessibleName(`下一页，当前${following}`)
  await next.press('Tab') // the focus skips the pictures that are off the screen
  await expect(banner.locator('button:focus')).toBeInViewport({ ratio: 0.9 })
  await page.keyboard.press('Enter')
  // The test doesn't fix which page the picture leads to; leaving Index is enough.
  await expect.poll(() => topPageName(page)).not.toBe('Index')
})

test('a product’s pictures can be turned and enlarged by keyboard, and closing them returns the focus', async ({
  page,
}) => {
  await page.goto(`/#/product/detail?mpId=${exampleProductIds.plain}`)
  await expect(pageNamed(page, 'ProductDetail')).toBeFocused() // screen readers begin to read here
  // Pressing a key on a locator focuses the element first, so the Tab below starts from this
  // button.
  await page.getByRole('button', { name: '下一页，当前1/4' }).press('Enter')
  await expect(page.getByText('2/4')).toBeVisible()
  await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('dialog', { name: '商品图片' })).toBeVisible()
  // The focus isn't moved by the test here, so the opened dialog must itself have put it on
  // something that Enter closes.
  await page.keyboard.press('Enter')
  await expect(page.getByRole('dialog', { name: '商品图片' })).toBeHidden()
  await expect(page.locator(':focus')).toHaveAccessibleName('查看大图')
  await page.getByRole('button', { name: '上一页，当前2/4' }).tap() // taps the middle of the button, as a screen reader does
  await expect(page.getByText('1/4')).toBeVisible()
})

test('a scratch card can be uncovered by keyboard, and hides its prize from screen readers until then', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await page.goto('/#/activity/scratch-card')
  await expect(pageNamed(page, 'ActivityScratchCard')).toBeFocused()
  const data = { awardId: 2, awardType: 2, awardName: '10积分', awardNum: 10 }
  // The prize has to be planned before the draw starts, since pressing the button sends the
  // request that it answers.
  await sandbox.planResponse({ path: '/hermes-web/frontapi/lottery/post', reply: { code: '0', data } })
  await page.getByRole('button', { name: '开始抽奖' }).press('Enter')
  await expect(page.locator(':focus')).toHaveAccessibleName('刮开涂层')
  await expect(page.locator(':focus')).toHaveCSS('opacity', '0') // the button is invisible until a keyboard moves the focus
  // The prize is already in the document at this point. Without this check, its absence from the
  // accessibility tree below could just mean that it hasn't arrived.
  await expect(page.getByText('中奖了')).toBeAttached()
  expect(await pageNamed(page, 'ActivityScratchCard').ariaSnapshot()).not.toContain('中奖了')
  await page.keyboard.press('Enter')
  await expect(page.getByText('恭喜您获得10积分')).toBeVisible()
})

test('the puzzle can be solved with a phone’s screen reader', async ({ page, sandbox }) => {
  const path = '/membra-web/frontapi/captchas/puzzle/check'
  await sandbox.planResponse({ path, reply: { code: '0', data: { captchaVerification: 'passed' } } })
  await page.goto('/#/user/password-forget')
  await page.getByPlaceholder('请输入手机号').fill('13800000000')
  await page.getByText('向右拖动滑块').waitFor()
  await page.getByRole('slider').fill('120') // moves the slider as a screen reader does, which doesn't submit it
  // One tap moves the slider back by 3, from 120 to 117, the offset that the request must contain
  // in the end.
  await page.getByRole('button', { name: '左移一点' }).tap()
  // Neither moving the slider nor the small step may submit the puzzle; that is left to the button
  // that confirms.
  expect(await sandbox.requests(path)).toHaveLength(0)
  await page.getByRole('button', { name: '确定' }).tap()
  await expect
    .poll(() => sandbox.requests(path))
    .toEqual([expect.objectContaining({ body: expect.objectContaining({ offset: 117 }) })])
})

test('a size profile can be filled in by keyboard, and measures that weren’t set stay empty', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await page.goto('/#/my-size/set')
  await page.getByPlaceholder('请输入您的称呼').fill('小满')
  await page.getByRole('button', { name: '性别' }).press('Enter')
  await page.getByRole('button', { name: '女' }).press('Enter')
  await page.getByRole('button', { name: '身高' }).press('Enter')
  const rulers = page.getByRole('dialog')
  // One step to the right yields 101cm, while the weight below gets its 40kg from a mere tap. The
  // shoe size isn't touched and must remain a dash rather than take a default.
  await rulers.getByRole('slider', { name: '身高' }).press('ArrowRight')
  await rulers.getByRole('slider', { name: '体重' }).tap()
  await expect(rulers.getByText('40kg')).toBeVisible()
  await rulers.getByRole('button', { name: '确定' }).press('Enter')
  await expect(page.getByRole('button', { name: '身高' })).toHaveText(/101cm.*40kg.*鞋码 -/)
  await expect(page.getByRole('button', { name: '保存' })).toBeEnabled()
})

test('a card that contains buttons can be opened by keyboard', async ({ page }) => {
  await page.goto('/#/hermes/seckill')
  const card = page.getByRole('article').first()
  const name = await card.getByRole('heading').innerText()
  // The button that opens the card is found by the text of the card's heading, which sets it apart
  // from the other buttons in the card.
  await card.getByRole('button', { name }).press('Enter')
  await expect.poll(() => topPageName(page)).toBe('ProductDetail')
})

test('the Enter key presses the focused button in a form, and submits the form from a field', async ({ page }) => {
  await page.goto('/#/user/login')
  await page.getByPlaceholder('请输入手机号').fill('13800000000')
  const password = page.getByPlaceholder('请输入密码')
  await password.fill('Lumeno123')
  // Recording starts before the first Enter, so that a form submitted by mistake would leave a
  // message in it.
  const toasts = await recordToasts(page)
  await page.getByRole('button', { name: '显示密码' }).press('Enter')
  await expect(password).toHaveAttribute('type', 'text')
  expect(await toasts()).toBe('')
  await password.press('Enter')
  // The checkbox for the agreement isn't ticked, so this message is the sign that Enter in the
  // field has submitted the form.
  await expect.poll(toasts).toContain('请阅读并勾选页面协议')
})

test.describe('on a computer', () => {
  // These settings apply to this group alone and replace the touch screen by a wide window with a
  // mouse.
  test.use({ viewport: { width: 1440, height: 900 }, isMobile: false, hasTouch: false })

  test('the mouse wheel scrolls a page even beside its column, and keys scroll it before the first click', async ({
    page,
  }) => {
    await page.goto(`/#/product/detail?mpId=${exampleProductIds.twoOptions}`)
    const product = pageNamed(page, 'ProductDetail')
    await expect(product).toBeFocused()
    await expect(product.getByRole('heading', { name: '商品详情' })).toBeAttached()
    // The page scrolls inside an element of its own, so the scroll position of the window would
    // tell nothing.
    const readScrollTop = () => product.locator('.page__scroller').evaluate(({ scrollTop }) => scrollTop)
    const waitUntilStill = () => page.waitForTimeout(1000) // Chromium ignores a key at the moment when a page stops
    // In a window 1440 pixels wide, x = 100 lies far to the left of the column in the middle.
    await page.mouse.move(100, 400)
    await page.mouse.wheel(0, 300)
    await expect.poll(readScrollTop).toBeGreaterThan(0)
    await waitUntilStill()
    await page.keyboard.press('PageDown')
    // The wheel accounts for 300 pixels at most, so a position beyond 500 proves that PageDown
    // worked too, although nothing has been clicked yet.
    await expect.poll(readScrollTop).toBeGreaterThan(500)
    await waitUntilStill()
    await page.keyboard.press('Home')
    await expect.poll(readScrollTop).toBe(0)

    // A sheet over the page keeps the page from scrolling.
    await product.getByText('加入购物车').click()
    await expect(page.getByRole('dialog').getByText('购买数量')).toBeVisible()
    await page.mouse.wheel(0, 300)
    await page.keyboard.press('End')
    // A position of 0 is also what an unfinished scroll would show at first, so the wheel and the
    // key get time to take effect.
    await page.waitForTimeout(500)
    expect(await readScrollTop()).toBe(0)
  })

  test('tabs, bookmarks and the history have the pages’ titles', async ({ page }) => {
    await openHome(page)
    await expect(page).toHaveTitle('首页 - Lumeno')
    await openPage(page, 'ProductDetail', { mpId: exampleProductIds.plain })
    await expect(page).toHaveTitle(/长条紫茄子 - Lumeno$/)
    await openPage(page, 'AboutUs')
    await expect(page).toHaveTitle('关于我们 - Lumeno')
    await page.goBack()
    // Going back opens no new page, so the title of the uncovered page has to be restored.
    await expect(page).toHaveTitle(/长条紫茄子 - Lumeno$/)
  })
})
