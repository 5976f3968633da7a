/*
 * Checks the lists from which a member picks goods: the favourites, the browsing history, and the
 * goods to choose for a post. Most tests first log in and put goods on the server by direct
 * requests, then tap and swipe in the page. They compare what the page shows with the requests
 * that the sandbox received. Refused or held requests make it possible to see states that would
 * otherwise pass too quickly.
 */
import type { Page } from '@playwright/test'
import { drag, expect, holdRequests, recordToasts, openPage, pageNamed, postToServer, test } from '../shopper'

const addFavorite = (page: Page, entityId: number) =>
  postToServer(page, '/crm-web/frontapi/member/favorite/product/add', { entityId })

/** Swipes a row to the left, which uncovers its buttons. */
async function swipeRow(page: Page, row: ReturnType<Page['locator']>) {
  // A hidden row has no box, so the row must be visible. The swipe goes 240 px to the left at half
  // the row's height, from 300 to 60 px after its left edge, so a row must be wider than 300 px.
  const box = (await row.boundingBox())!
  const y = box.y + box.height / 2
  await drag(page, [box.x + 300, y], [box.x + 60, y])
}

/**
 * The tests of the cart depend on this choice: the shirt asks for a variant, while the noodles go
 * into the cart at once.
 */
const [shirt, apple, pear, noodles] = [1501020300, 1101010100, 1101010300, 1302010301]

test('a new favourite appears in the list at once, and several can be removed together', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await addFavorite(page, apple)
  await addFavorite(page, pear)
  await page.goto('/#/product/collection')
  const list = pageNamed(page, 'ProductCollection')
  const rows = list.locator('.goods-tile')
  await expect(rows).toHaveCount(2)

  // The product opens on top of the list, so going back shows the list that was there before. It
  // has to find the third favourite without a reload of the app.
  await openPage(page, 'ProductDetail', { mpId: shirt })
  await pageNamed(page, 'ProductDetail').getByText('收藏', { exact: true }).first().tap()
  await expect(pageNamed(page, 'ProductDetail').getByText('已收藏')).toBeVisible()
  await page.goBack()
  await expect(rows).toHaveCount(3)
  await expect(rows.first()).toContainText('T恤')

  await list.getByRole('button', { name: '编辑' }).tap()
  // Of the three rows, the first and the last are chosen, so the one between them must remain.
  await rows.nth(0).tap()
  await rows.nth(2).tap()
  await list.getByRole('button', { name: '取消收藏(2)' }).tap()
  await expect(rows).toHaveCount(1)
  await expect(list.getByRole('button', { name: '编辑' })).toBeVisible()
  const sentDeletions = () => sandbox.requests('/crm-web/frontapi/member/favorite/product/delete')
  // The rows may disappear before the request is recorded, hence the polling. Two ids in the first
  // request show that both goods were deleted together, not one by one.
  await expect.poll(async () => (await sentDeletions())[0]?.body.entityIds).toHaveLength(2)

  // The row comes back if the server refuses to delete it.
  await sandbox.planResponse({
    path: '/crm-web/frontapi/member/favorite/product/delete',
    reply: { code: '1', message: '请稍后再试' },
  })
  await swipeRow(page, rows.first())
  await list.getByRole('button', { name: '取消收藏' }).tap()
  await expect(page.getByText('请稍后再试')).toBeVisible()
  await expect(rows).toHaveCount(1)
})

test('the browsing history is ordered by day, and its goods can be moved to the favourites', async ({
  page,
  sandbox,
}) => {
  // This test adds no visits itself, so it needs a member whose history covers at least two days.
  await sandbox.logIn(page, { mobile: '13800000000' })
  await page.goto('/#/my-footprint')
  const list = pageNamed(page, 'MyFootprint')
  await expect(list.getByRole('heading', { level: 2 }).nth(1)).toBeVisible()
  const days = await list.getByRole('heading', { level: 2 }).allInnerTexts()
  // The set drops repeated days, and the rest is sorted as text with the latest first. Headings
  // such as 05-03, 05-02, 05-02 would fail, as would 05-02, 05-03.
  expect(days).toEqual([...new Set(days)].toSorted().toReversed())

  // Reads the total from the text of the page, for example 12 from 共12条足迹.
  const countFootprints = async () => Number(/共(\d+)条足迹/.exec(await list.innerText())?.[1])
  const before = await countFootprints()
  const row = list.locator('.goods-card').first()
  const name = await row.locator('.goods-card__title').innerText()
  const visits = list.getByText(name, { exact: true }) // the list may also have the same goods on other days
  const visitsBefore = await visits.count()
  await swipeRow(page, row)
  await list.getByRole('button', { name: '收藏', exact: true }).first().tap()
  // One visit goes away, both from the total and from the rows with this name. Visits to the same
  // goods on other days stay.
  await expect.poll(countFootprints).toBe(before - 1)
  await expect(visits).toHaveCount(visitsBefore - 1)
  await openPage(page, 'ProductCollection')
  await expect(pageNamed(page, 'ProductCollection').locator('.goods-tile').first()).toContainText(name)
})

test('adding a product with variants from the browsing history to the cart asks for the variant first', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await postToServer(page, '/crm-web/frontapi/myfootprint/browse/add', { mpId: shirt })
  await page.goto('/#/my-footprint')
  await pageNamed(page, 'MyFootprint').getByRole('button', { name: '加入购物车' }).tap()
  await expect(page.getByRole('dialog', { name: '选择商品规格' })).toBeVisible()
  // Nothing may be sent before the shopper has chosen a variant.
  expect(await sandbox.requests('/frontier-trade-web/frontapi/cart/add/update')).toEqual([])
})

test('while a product from the browsing history goes into the cart, its button shows this, and ignores taps', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await postToServer(page, '/crm-web/frontapi/myfootprint/browse/add', { mpId: noodles })
  await page.goto('/#/my-footprint')
  const button = pageNamed(page, 'MyFootprint').getByRole('button', { name: '加入购物车' })
  // The request is held from before the tap until respond is called. This keeps the button busy
  // long enough for the second tap.
  const respond = await holdRequests(page, 'cart/add/update')
  await button.tap()
  await expect(button).toHaveAttribute('aria-busy')
  await button.tap()
  respond()
  await expect(page.getByText('添加成功~')).toBeVisible()
  await expect(button).not.toHaveAttribute('aria-busy')
  // The second tap came while the first request was held, so a single request means that it was
  // ignored.
  expect(await sandbox.requests('/frontier-trade-web/frontapi/cart/add/update')).toHaveLength(1)
})

test('only one product can be chosen for a post, from the purchases or from a search', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { mobile: '13800000000' })
  await page.goto('/#/product/choose')
  const bought = pageNamed(page, 'ProductChoose')
  await bought.getByRole('checkbox').first().tap()
  await expect(bought.getByText('已选 1/1')).toBeVisible()
  const toasts = await recordToasts(page)
  // A second choice is refused with a message and doesn't replace the first. The test then unticks
  // the first product, which makes room for one from the search.
  await bought.getByRole('checkbox').nth(1).tap()
  await expect.poll(toasts).toContain('最多只可选择一件商品哦~')
  await bought.getByRole('checkbox').first().tap()
  await expect(bought.getByText('已选 0/1')).toBeVisible()

  await bought.getByText('请输入商品名称').tap()
  const search = pageNamed(page, 'ProductChooseSearchResult')
  await search.getByPlaceholder('搜索商品名称').fill('安岳黄柠檬')
  await search.getByPlaceholder('搜索商品名称').press('Enter')
  await expect(search.locator('.goods-tile').first()).toContainText('安岳黄柠檬')
  await search.getByRole('checkbox').first().tap()
  await search.getByRole('button', { name: '选好了' }).tap()
  // The choice made in the search comes back to the list of purchases, where it must be the single
  // ticked product.
  await expect(bought.getByText('已选 1/1')).toBeVisible()
  await expect(bought.getByRole('checkbox', { checked: true })).toHaveCount(1)
})
