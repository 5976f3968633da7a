import type { Locator, Page } from '@playwright/test'
import { showcase } from '../../sandbox/world/goods/showcase'
import { expect, noteToasts, pagesOf, test } from '../shopper'

const adding = '/frontier-trade-web/frontapi/cart/add/update'

const tapBar = (page: Page, button: string) =>
  page.locator('[data-page=ProductDetail] .goods-action').getByRole('button', { name: button }).first().tap()

const openProduct = (page: Page, mpId: number) => page.goto(`/#/product/detail?mpId=${mpId}`)
const sheetOf = (page: Page) => page.getByRole('dialog', { name: '选择商品规格' })

/** The sheet, as the bar of the product's page opens it. */
async function openSheet(page: Page, mpId: number, button = '加入购物车'): Promise<Locator> {
  await openProduct(page, mpId)
  await tapBar(page, button)
  return sheetOf(page)
}
const value = (sheet: Locator, group: string, name: string | RegExp) =>
  sheet.getByRole('group', { name: group }).getByRole('checkbox', { name })
/** The page may have chosen it already: a second tap would take it back. */
async function choose(sheet: Locator, group: string, name: string | RegExp) {
  const wanted = value(sheet, group, name)
  if ((await wanted.getAttribute('aria-checked')) === 'false') await wanted.tap()
}
const handedOver = (page: Page) => page.evaluate(() => window.$utils.minCache.get('OrderConfirmParams'))

test('a shirt goes into the cart when all that makes it is chosen', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  const sheet = await openSheet(page, showcase.threeOptions)
  const toasts = await noteToasts(page)
  const add = sheet.getByRole('button', { name: '加入购物车' })
  await choose(sheet, '颜色', '白色')
  await choose(sheet, '尺码', /^L/)
  await choose(sheet, '版型', '常规')
  await value(sheet, '版型', '常规').tap()
  await add.tap()
  expect(await toasts()).toContain('请选择版型~')

  await value(sheet, '版型', '常规').tap()
  await expect(sheet).toContainText('已选：白色 常规 L')
  await sheet.getByRole('button', { name: '增加' }).tap()
  await add.tap()
  await expect(sheet).toBeHidden()
  expect(await toasts()).toContain('添加成功~')
  const [{ body }] = (await sandbox.requests(adding)) as { body: any }[]
  expect(body).toMatchObject({ businessType: 1, detail: { num: 2 } })
  expect(body.detail.storeMpId).not.toBe(showcase.threeOptions)
})

test('what a guest puts into the cart lies there after the login', async ({ page, sandbox }) => {
  const sheet = await openSheet(page, showcase.threeOptions)
  const add = sheet.getByRole('button', { name: '加入购物车' })
  await choose(sheet, '颜色', '白色')
  await choose(sheet, '尺码', /^L/)
  await choose(sheet, '版型', '常规')
  const toasts = await noteToasts(page)
  await add.tap()

  const login = page.locator('[data-page=UserLogin]')
  await login.getByPlaceholder('请输入手机号').fill('13800000000')
  await login.getByPlaceholder('请输入密码').fill('Lumeno123')
  await login.getByRole('checkbox').tap()
  await login.getByRole('button', { name: '登录', exact: true }).tap()
  await expect(login).toHaveCount(0)
  expect(await pagesOf(page)).toEqual(['Index', 'ProductDetail'])
  await expect(sheet).toBeHidden()
  expect(await sandbox.requests(adding)).toHaveLength(1)
  expect(await toasts()).toContain('添加成功~')
})

test('the extras of a dish raise its price, up to what a group allows', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  const sheet = await openSheet(page, showcase.dish)
  const toasts = await noteToasts(page)
  await expect(sheet).toContainText('¥26.80')
  await value(sheet, '加份菜', '溏心蛋').tap()
  await value(sheet, '加份菜', '卤鸡腿').tap()
  await value(sheet, '加份菜', '烫青菜').tap()
  expect(await toasts()).toContain('最多可以选2件哦～')
  await expect(sheet).toContainText('¥38.80')
  await sheet.getByRole('button', { name: '立即购买' }).tap()
  await expect.poll(() => pagesOf(page)).toContain('OrderConfirm')
  expect((await handedOver(page))?.mpList?.[0].ingredientList).toHaveLength(2)
})

test('who wants what is sold out can be told when it is back', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  const sheet = await openSheet(page, showcase.threeOptions)
  await choose(sheet, '颜色', '黑色')
  await expect(value(sheet, '尺码', /^M/)).toContainText('缺货')
  await choose(sheet, '尺码', /^M/)
  await choose(sheet, '版型', /^常规/)
  await sheet.getByRole('button', { name: '到货通知' }).tap()
  await expect.poll(() => pagesOf(page)).toContain('ProductArrivalNotice')
})

test('buying hands the variant, its quantity and its promotion over to the checkout', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  const sheet = await openSheet(page, showcase.deposit, '立即付定金')
  await choose(sheet, '规格', /公4两/)
  await sheet.getByRole('button', { name: /立即付定金/ }).tap()
  await expect.poll(() => pagesOf(page)).toEqual(['Index', 'ProductDetail', 'OrderConfirm'])
  expect(await handedOver(page)).toEqual({
    businessType: 13,
    mpList: [{ storeMpId: showcase.deposit + 1, num: 1, mainHermesId: expect.anything() }],
  })
  await page.goBack()
  await expect(sheet).toBeHidden()
})

test('a sheet that found no answer opens again at the next tap', async ({ page }) => {
  await openProduct(page, showcase.threeOptions)
  const toasts = await noteToasts(page)
  // The page asks for the variants, too, but not for their stock.
  await page.route(/mp\/polymerization\?.*stockType/, (route) => route.abort(), { times: 1 })
  await tapBar(page, '加入购物车')
  await expect.poll(toasts).toContain('网络不给力')
  const sheet = sheetOf(page)
  await expect(sheet).toBeHidden()
  await tapBar(page, '加入购物车')
  await expect(value(sheet, '颜色', '白色')).toBeVisible()
})
