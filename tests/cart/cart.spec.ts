/*
 * Tests the cart page against the sandbox server. Before each test a new member's cart gets one
 * cake and one piece of fruit, so counts start at 2 and the tests' numbers build on that. The
 * tests then tap, swipe and type in the page, while requests are held, refused or recorded to show
 * what the page does before, during and after a reply. Lookups go through the open cart page, so
 * text on another open page can't match.
 */
import type { Page, Route } from '@playwright/test'
import { productByName, productAndSkuById } from '../../sandbox/world/goods/goods'
import { exampleProductIds } from '../../sandbox/world/goods/example-products'
import {
  drag,
  expect,
  holdRequests,
  recordToasts,
  openTab,
  pageNamed,
  namesOfOpenPages,
  postToServer,
  test,
} from '../shopper'

const calls = '/frontier-trade-web/frontapi/cart'
/**
 * The cake is sold in 310115, the district that addToCart sends, but not in 310104, to which a
 * later test moves the shopper.
 */
const cake = productAndSkuById(exampleProductIds.notSoldEverywhere)!.product
const fruit = productByName('徐闻凤梨')

/**
 * Posts straight to the server, so a cart that is already on screen doesn't show the new line
 * until it loads again.
 */
const addToCart = (page: Page, storeMpId: number) =>
  postToServer(page, `${calls}/add/update`, { addAddress: { regionCode: 310115 }, detail: { storeMpId, num: 1 } })

/** Opens the cart of a new member. It contains fruit, and a cake that isn't delivered everywhere. */
async function openFilledCart(page: Page) {
  for (const { skus } of [cake, fruit]) await addToCart(page, skus[0].id)
  await page.goto('/#/cart')
  await expect(cartLine(page, cake.name)).toBeVisible()
}
const cartPage = (page: Page) => pageNamed(page, 'Cart')
const cartLine = (page: Page, name: string) => cartPage(page).locator('.cart-line').filter({ hasText: name })
/**
 * The label ends with the number of pieces, such as 去结算(2), so the pattern matches its beginning
 * alone.
 */
const checkoutButton = (page: Page) => cartPage(page).getByRole('button', { name: /^去结算/ })
const cartBadge = (page: Page) => cartPage(page).locator('.tabbar__bar .badge__value')

test.beforeEach(async ({ page, sandbox }) => {
  await sandbox.logIn(page, { hasAddresses: true })
  await openFilledCart(page)
})

test('quick taps on plus change the quantity and the total at once, and a refused tap is taken back', async ({
  page,
  sandbox,
}) => {
  // The promise resolves with the first edit request, which then stays unanswered until continue()
  // is called. Because of times: 1, later requests pass through.
  const heldRoute = new Promise<Route>((resolve) => void page.route(`**${calls}/edit/update`, resolve, { times: 1 }))
  const plus = cartLine(page, cake.name).getByRole('button', { name: '增加' })
  for (let taps = 0; taps < 3; taps++) await plus.tap()
  await expect(cartLine(page, cake.name).getByLabel('数量')).toHaveValue('4')
  await (await heldRoute).continue()
  const sentLineChanges = async () => (await sandbox.requests(`${calls}/edit/update`)).map(({ body }) => body.detail)
  // The taps raise the quantity from 1 to 2, 3 and 4. The first request carries 2, and the taps
  // made while it is held are merged into one request with 4, so 3 isn't sent.
  await expect.poll(sentLineChanges).toMatchObject([{ num: 2 }, { num: 4 }])

  // Four cakes and one piece of fruit make the 5 on the button and the badge, which count pieces
  // and not lines.
  const total = 4 * cake.skus[0].price + fruit.skus[0].price
  await expect(checkoutButton(page)).toHaveText('去结算(5)')
  await expect(cartPage(page).locator('.settle-bar__row')).toContainText(total.toFixed(2))
  await expect(cartBadge(page)).toHaveText('5')

  // This tap would make 5 cakes. The refusal has to bring the field back to 4 and the button back
  // to 5 pieces.
  await sandbox.planResponse({ path: `${calls}/edit/update`, reply: { code: '1', message: '库存不足' } })
  await plus.tap()
  await expect(cartLine(page, cake.name).getByLabel('数量')).toHaveValue('4')
  await expect(checkoutButton(page)).toHaveText('去结算(5)')
})

test('a scroll or swipe that begins on the plus button doesn’t change the quantity', async ({ page, sandbox }) => {
  // The button is measured anew at each call, because its place changes as the list scrolls.
  const pointOnPlusButton = async () => {
    const { x, y } = (await cartLine(page, fruit.name).getByRole('button', { name: '增加' }).boundingBox())!
    return [x + 10, y + 10] as const
  }
  const [x, y] = await pointOnPlusButton()
  await drag(page, [x, y], [x, y - 150])
  // The finger moves up by 150 pixels. A shift of more than 50 is enough to prove that the list
  // scrolled and that the drag wasn't ignored.
  await expect.poll(async () => (await pointOnPlusButton())[1]).toBeLessThan(y - 50)
  await page.waitForTimeout(500) // waits until the list has stopped gliding, since a touch would otherwise only stop it
  const [, now] = await pointOnPlusButton()
  // The second drag goes sideways from the button's new position and has to uncover the delete
  // button, so it too is known to have worked as a swipe.
  await drag(page, [x, now], [x - 200, now])
  await expect(cartLine(page, fruit.name).getByRole('button', { name: '删除' })).toBeInViewport()
  await expect(cartLine(page, fruit.name).getByLabel('数量')).toHaveValue('1')
  // The field could show 1 again after a change that was taken back, so the test also checks that
  // no edit was sent.
  expect(await sandbox.requests(`${calls}/edit/update`)).toEqual([])
})

async function deleteBySwipe(page: Page, name: string) {
  const box = (await cartLine(page, name).boundingBox())!
  // Drags 240 pixels to the left, starting 30 pixels below the line's upper edge, which uncovers
  // the delete button.
  await drag(page, [300, box.y + 30], [60, box.y + 30])
  await cartLine(page, name).getByRole('button', { name: '删除' }).tap()
}

test('deleting a cart line by a swipe lowers the counts on the checkout button and the cart’s badge', async ({
  page,
}) => {
  await deleteBySwipe(page, cake.name)
  await expect(cartLine(page, cake.name)).toBeHidden()
  await expect(checkoutButton(page)).toHaveText('去结算(1)')
  await expect(cartBadge(page)).toHaveText('1')
})

// Each entry holds a word for the title, the response planned for the deletion and the beginning
// of the expected toast. A refusal shows the server's own message, a lost request the app's.
for (const [how, plan, reason] of [
  ['refused', { reply: { code: '1', message: '系统繁忙' } }, '系统繁忙'],
  ['lost', { fails: true, times: 9 }, '购物车没有更新成功'],
] as const)
  test(`if deleting a cart line is ${how}, the cart shows the line again instead of opening the checkout`, async ({
    page,
    sandbox,
  }) => {
    const toasts = await recordToasts(page)
    await sandbox.planResponse({ path: `${calls}/delete/update`, ...plan })
    // The deletion is held so that the tap on the checkout button falls before its outcome is
    // known.
    const respond = await holdRequests(page, `${calls}/delete/update`)
    await deleteBySwipe(page, cake.name)
    // The count falls from 2 to 1 before the server has answered, and returns to 2 after the
    // failure.
    await expect(checkoutButton(page)).toHaveText('去结算(1)')
    await checkoutButton(page).tap()
    respond()
    await expect.poll(toasts).toContain(`${reason}，请确认商品后再结算`)
    await expect(checkoutButton(page)).toHaveText('去结算(2)')
    expect(await namesOfOpenPages(page)).not.toContain('OrderConfirm')
    // The first tap was dropped and not merely postponed. A new one, made after the shopper has
    // seen the restored line, opens the checkout.
    await checkoutButton(page).tap()
    await expect.poll(() => namesOfOpenPages(page)).toContain('OrderConfirm')
  })

test('the cart stays in edit mode while it reloads', async ({ page }) => {
  // Leaving for another tab and coming back makes the cart load again, and edit mode is switched
  // on during that load.
  await openTab(page, 'Mine')
  await expect(pageNamed(page, 'Mine')).toBeVisible()
  await openTab(page, 'Cart')
  await cartPage(page).getByRole('button', { name: '编辑' }).tap()
  await page.waitForTimeout(1000) // waits until the cart has loaded again
  // This button belongs to edit mode, so the tap would find nothing if the reload had ended that
  // mode.
  await cartPage(page).getByRole('button', { name: '完成' }).tap()
  await expect(checkoutButton(page)).toBeVisible()
})

test('while cart lines are being deleted or added to the favourites, the others can be ticked', async ({ page }) => {
  await cartPage(page).getByRole('button', { name: '编辑' }).tap()
  const [cakeBox, fruitBox] = [cake, fruit].map(({ name }) => cartLine(page, name).getByRole('checkbox'))
  await cakeBox.check()
  const toasts = await recordToasts(page)
  for (const [button, call, message] of [
    ['收藏', 'product/batchAdd', '收藏成功'],
    ['删除', 'cart/delete', '删除成功'],
  ]) {
    // In each round the cake alone is ticked when the button is tapped. The fruit is ticked while
    // the request is held, and that tick must survive the reply.
    await fruitBox.uncheck()
    const respond = await holdRequests(page, call)
    await cartPage(page).locator('.settle-bar__row').getByRole('button', { name: button }).tap()
    await fruitBox.tap()
    respond()
    await expect.poll(toasts).toContain(message)
    await expect(fruitBox).toBeChecked()
  }
  // The fruit was ticked after the deletion began, so it must not be deleted along with the cake:
  // one of the two lines stays.
  await expect(cartPage(page).locator('.cart-line')).toHaveCount(1)
})

test('in a district where a line isn’t sold, it moves to the invalid goods and can be cleared', async ({ page }) => {
  await page.evaluate(() => {
    const { minCache } = window.$utils
    // The rest of the location is kept and the district alone is replaced. The change is made
    // behind the cart's back, so the test visits another tab to make the cart load for the new
    // district.
    minCache.set('location', { ...minCache.get('location'), regionCode: 310104 })
  })
  await openTab(page, 'Index')
  await openTab(page, 'Cart')
  await expect(cartLine(page, cake.name)).toContainText('不在销售区域内')
  await expect(cartPage(page)).toContainText('失效商品(1)')
  // The invalid cake no longer counts, so the button and the badge fall from 2 to 1 although its
  // line is still visible.
  await expect(checkoutButton(page)).toHaveText('去结算(1)')
  await expect(cartBadge(page)).toHaveText('1')

  await cartPage(page).getByRole('button', { name: '清空失效商品' }).tap()
  await expect(cartLine(page, cake.name)).toBeHidden()
})

test('another delivery address reloads the cart’s recommendations, even if the first request is refused', async ({
  page,
  sandbox,
}) => {
  const path = '/search/frontapi/recommend/mp/list'
  // Waits for the first recommendations, because otherwise their request could use up the refusal
  // planned below.
  await expect(cartPage(page).locator('.goods-tile').first()).toContainText('¥')
  await sandbox.planResponse({ path, reply: { code: '1', message: '推荐正在更新' } })
  await cartPage(page)
    .getByRole('button', { name: /^配送至/ })
    .tap()
  await page.getByText('文二路391号西湖花园').tap()
  const countRequestsForNewAddress = async () =>
    (await sandbox.requests(path)).filter(({ query }) => query.areaCode === '330106').length
  // The first request for 330106 is refused, so more than one shows that the app asked again for
  // the same district.
  await expect.poll(countRequestsForNewAddress).toBeGreaterThan(1)
})

test('a cart line is marked until it shows the chosen variant, even if its quantity changes meanwhile', async ({
  page,
}) => {
  const shirt = productByName('印花纯棉T恤')
  await addToCart(page, shirt.skus[0].id)
  // The shirt was added on the server, so the open page has to load again to show it.
  await page.reload()
  const line = cartLine(page, shirt.name)
  const variant = line.locator('.cart-goods__attr')
  await variant.tap()
  const sheet = page.getByRole('dialog')
  await sheet.getByRole('group', { name: '尺码' }).getByRole('checkbox', { name: 'L', exact: true }).tap()
  // Two holds split the change into two phases: saving the variant, and loading the cart
  // afterwards. The variant must stay disabled through both, since the line shows the old size
  // until the new list arrives.
  const respond = await holdRequests(page, 'cart/change/sku/update')
  const reload = await holdRequests(page, 'cart/info/list')
  await sheet.getByRole('button', { name: '确定' }).tap()
  await expect(sheet).toBeHidden()
  // Raises the quantity from 1 to 2 while the variant is still being saved. The final check for 2
  // shows that the reload didn't undo it.
  await line.getByRole('button', { name: '增加' }).tap()
  await expect(variant).toBeDisabled()
  // The wait is set up before the held reply is released, so the reload that follows can't be
  // missed.
  const reloadRequest = page.waitForRequest(`**${calls}/info/list*`)
  respond()
  await reloadRequest
  await expect(variant).toBeDisabled()
  reload()
  await expect(variant).toHaveText(/ L$/)
  await expect(variant).toBeEnabled()
  await expect(line.getByLabel('数量')).toHaveValue('2')
})

test('the checkout opens with the ticked cart lines only, and not if none is ticked', async ({ page, sandbox }) => {
  const toasts = await recordToasts(page)
  // Both lines are ticked at first, so this tap unticks them.
  await cartPage(page).getByRole('checkbox', { name: '全选' }).tap()
  await checkoutButton(page).tap()
  expect(await toasts()).toContain('请选择要购买的商品')

  // The request that unticks the lines has to be recorded first. Otherwise it could receive the
  // refusal meant for the next one.
  await expect.poll(() => sandbox.requests(`${calls}/change/checked/update`)).toHaveLength(1)
  await sandbox.planResponse({ path: `${calls}/change/checked/update`, reply: { code: '1', message: '系统繁忙' } })
  await cartPage(page).getByRole('checkbox', { name: '全选' }).tap()
  await expect(cartPage(page).getByRole('checkbox', { name: '全选' })).not.toBeChecked()

  await cartLine(page, fruit.name).getByRole('checkbox').tap()
  await expect(checkoutButton(page)).toHaveText('去结算(1)')
  await checkoutButton(page).tap()
  await expect.poll(() => namesOfOpenPages(page)).toContain('OrderConfirm')
  const purchase = await page.evaluate(() => window.$utils.minCache.get('OrderConfirmParams'))
  // The checkout gets the ids of cart lines, here one for the fruit. It must not get mpList, which
  // is how goods are passed when they are bought without the cart.
  expect(purchase).toMatchObject({ businessType: 1, cartLines: [expect.any(String)] })
  expect(purchase).not.toHaveProperty('mpList')

  // Goods on presale can't be chosen for the checkout. A tap on them leads to the page on which the deposit is paid.
  const { name, skus } = productAndSkuById(exampleProductIds.deposit)!.product
  await addToCart(page, skus[0].id)
  await openTab(page, 'Cart')
  await cartLine(page, name).getByRole('button', { name: '点击前往商品详情付定金' }).tap()
  await expect.poll(() => namesOfOpenPages(page)).toContain('ProductDetail')
})

test('a quantity typed in the cart replaces the old one, and is ordered even if the field still has the focus', async ({
  page,
}) => {
  const field = cartLine(page, fruit.name).getByLabel('数量')
  await field.tap({ position: { x: 2, y: 12 } }) // a tap on the field's edge must not hit the button beside it
  await expect(field).toBeFocused()
  // The lower window imitates an open keyboard, which leaves less room for the field and the bar
  // below it.
  await page.setViewportSize({ width: 390, height: 360 })
  const bar = cartPage(page).locator('.settle-bar__row')
  const gapAboveKeyboard = async () => {
    const { y, height } = (await field.boundingBox())!
    // The distance from the field's lower edge to the bar's upper edge. It would be negative if
    // the bar covered part of the field.
    return (await bar.boundingBox())!.y - y - height
  }
  await expect.poll(gapAboveKeyboard).toBeGreaterThan(0)

  await page.keyboard.type('4')
  await checkoutButton(page).dispatchEvent('click') // like a tap on an iPhone, which leaves the focus in the field
  // Four pieces of fruit and one cake make 5. Had the 4 been added to the old 1, the quantity
  // would be 14 or 41.
  await expect(pageNamed(page, 'OrderConfirm')).toContainText('共5件')
})

test('a typed quantity above the stock is lowered first, and the checkout opens only at the next tap', async ({
  page,
}) => {
  await page.route(`**${calls}/info/list**`, async (route) => {
    const responseText = await (await route.fetch()).text()
    // Sets each stock in the reply to 8, whether it was sent as a number or as quoted text. The
    // route is in place before the reload, so the page works with the changed stock from the
    // start.
    await route.fulfill({ body: responseText.replace(/"stockNum":("[^"]*"|\d+)/g, '"stockNum":8') })
  })
  await page.reload()
  const toasts = await recordToasts(page)
  const field = cartLine(page, fruit.name).getByLabel('数量')
  await field.fill('600')
  // One tap has to do two things: end the typing, which lowers 600 to 8, and raise the cake from 1
  // to 2.
  await cartLine(page, cake.name).getByRole('button', { name: '增加' }).tap()
  await expect(field).not.toBeFocused()
  await expect(field).toHaveValue('8')
  expect(await toasts()).toContain('最多只能购买8件呦！')
  await expect(cartLine(page, cake.name).getByLabel('数量')).toHaveValue('2')

  await field.fill('600')
  await checkoutButton(page).tap()
  await expect(field).toHaveValue('8')
  // Gives a checkout that was wrongly opened time to appear. Without the pause, the next check
  // could pass too early.
  await page.waitForTimeout(700)
  expect(await namesOfOpenPages(page)).toEqual(['Cart'])
  await checkoutButton(page).tap()
  // Eight pieces of fruit and the two cakes from above make 10.
  await expect(pageNamed(page, 'OrderConfirm')).toContainText('共10件')
})

test('“select all” ticks all 300 cart lines, even those that aren’t rendered', async ({ page }) => {
  // A real reply serves as the pattern for the long cart, so the invented lines have the fields
  // that the page expects.
  const response = page.waitForResponse(`**${calls}/info/list**`)
  await openTab(page, 'Mine')
  await openTab(page, 'Cart')
  const responseBody = await (await response).json()
  const [store] = responseBody.data.cartStoreList
  const [firstItem] = store.cartStoreHermesList[0].itemList
  const lines = Array.from({ length: 300 }, (_, index) => ({
    ...firstItem,
    itemId: 9000 + index,
    chineseName: `第${index}行`,
    num: 1,
  }))
  responseBody.data.cartStoreList = [4, 26, 200, 4, 66].map((length, itemIndex, all) => {
    // Each store's lines start after those of the stores before it. For the third store that is 4
    // + 26 = 30, so its 200 lines are numbers 30 to 229. The five lengths add up to 300.
    const start = all.slice(0, itemIndex).reduce((sum, one) => sum + one, 0)
    const cartStoreHermesList = [{ itemList: lines.slice(start, start + length) }]
    return { ...store, storeId: 9000 + itemIndex, cartStoreHermesList }
  })
  const ticked: unknown[] = []
  await page.route(`**${calls}/**`, (route) => {
    // Requests without a body give null here, hence the empty object. The ids are collected over
    // all requests, so the page may send them in several portions.
    const { itemIdList } = route.request().postDataJSON() ?? {}
    if (itemIdList) ticked.push(...itemIdList)
    return route.fulfill({
      json: route.request().url().includes('/info/list') ? responseBody : { code: '0', data: true },
    })
  })
  // Opens the cart anew, so that it loads the 300 lines from the route above.
  await openTab(page, 'Mine')
  await openTab(page, 'Cart')
  await expect(cartLine(page, '第0行')).toBeVisible()
  await cartPage(page).getByRole('checkbox', { name: '全选' }).tap()
  await expect.poll(() => ticked.length).toBe(300)
})
