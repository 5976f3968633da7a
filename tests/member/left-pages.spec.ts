import {
  askAnything,
  expect,
  holdAnswers,
  logInByPassword,
  openApp,
  openPage,
  pageNamed,
  test,
  type Sandbox,
} from '../shopper'
import type { Page } from '@playwright/test'
import { showcase } from '../../sandbox/world/goods/showcase'
import { buyNow } from '../cart/buying'

const profile = '/crm-web/frontapi/member/info'

async function changeMembers(page: Page, sandbox: Sandbox) {
  await openPage(page, 'UserSetting')
  await page.getByRole('button', { name: '退出登录' }).tap()
  await expect(pageNamed(page, 'UserSetting')).toHaveCount(0)
  await sandbox.logIn(page)
}

test('what a member has begun to change of their profile changes nothing of the next one’s', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await openApp(page)
  await openPage(page, 'MyAccountSet')
  const own = pageNamed(page, 'MyAccountSet')
  const answer = await holdAnswers(page, `${profile}/update`)
  const asked = page.waitForRequest(`**${profile}/update`)
  for (const sex of ['男', '女']) {
    await own.getByText('性别').tap()
    await page.getByRole('dialog').getByText(sex, { exact: true }).tap()
  }
  await asked
  await changeMembers(page, sandbox)
  const first = page.waitForResponse(`**${profile}/update`)
  answer()
  await first
  await page.waitForTimeout(1000) // for the second, which waits behind it
  expect(await sandbox.requests(`${profile}/update`)).toHaveLength(1)
})

test('an order that was left while its note was on its way is not made', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { hasAddresses: true })
  await buyNow(page, showcase.plain)
  const checkout = pageNamed(page, 'OrderConfirm')
  await checkout.getByPlaceholder('给商家留言').fill('放在门口')
  const answer = await holdAnswers(page, 'user/remark/update')
  const asked = page.waitForRequest('**/user/remark/update')
  await checkout.getByRole('button', { name: '提交订单' }).tap()
  await asked
  await page.goBack()
  await expect(checkout).toHaveCount(0)
  const saved = page.waitForResponse('**/user/remark/update')
  answer()
  await saved
  await askAnything(page)
  expect(await sandbox.requests('/frontier-trade-web/frontapi/checkout/submitorder/post')).toEqual([])
})

test('a product page that was left before it knew its goods asks for no groups', async ({ page, sandbox }) => {
  await openApp(page)
  const answer = await holdAnswers(page, 'pricestock')
  const asked = page.waitForRequest(/pricestock/)
  await openPage(page, 'ProductDetail', { mpId: showcase.groupBuying() })
  await asked
  await openPage(page, 'ContactUs')
  const price = page.waitForResponse(/pricestock/)
  answer()
  await price
  await askAnything(page)
  await page.waitForTimeout(500) // the feed begins when the price is known
  expect(await sandbox.requests('/hermes-web/frontapi/collage/canjoin/list')).toEqual([])
})

test('after a login that a favourite has asked for, the product page counts the member’s cart', async ({
  page,
  sandbox,
}) => {
  await page.goto(`/#/product/detail?mpId=${showcase.plain}`)
  const product = pageNamed(page, 'ProductDetail')
  await product.getByText('收藏', { exact: true }).first().tap()
  await sandbox.answer({ path: '/frontier-trade-web/frontapi/cart/count/get', times: 9, reply: { code: '0', data: 7 } })
  await logInByPassword(page, '13800000000')
  await expect(pageNamed(page, 'UserLogin')).toHaveCount(0)
  await expect(product.getByRole('button', { name: /^7 购物车/ })).toBeVisible()
})
