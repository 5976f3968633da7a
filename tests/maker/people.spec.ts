/*
 * Exercises the pages under `/#/my-maker` in the browser: the invitation poster, the customer
 * list, the application and the customers' orders. Each test logs in through `sandbox` before it
 * opens a page. The tests that rely on a maker's data log in with a fixed mobile number, while the
 * one about applying gives none. What the pages have sent and stored is checked along with what
 * they show.
 */
import { expect, holdRequests, pageNamed, postToServer, test } from '../shopper'

test('a maker’s invitation fills in the referral code at the login, and the maker’s customers can be found by their numbers', async ({
  page,
  friend,
  sandbox,
}) => {
  await sandbox.logIn(page, { mobile: '13800000000' })
  await page.goto('/#/my-maker/poster?tab=1')
  await expect(page.getByRole('img', { name: '邀请海报' })).toBeVisible()
  await page.getByRole('button', { name: '下载' }).tap()
  await expect(page.getByText('海报图已保存至相册')).toBeVisible()
  // Takes the body that the page itself has sent, so that the next line asks for a link with the
  // same parameters.
  const [{ body }] = await sandbox.requests('/social-web/frontapi/weixin/generate/shareUrlLink')
  const link = await postToServer(page, '/social-web/frontapi/weixin/generate/shareUrlLink', body)

  await friend.goto(link)
  const login = pageNamed(friend, 'UserLogin')
  await expect(login.getByRole('heading', { name: '验证码登录' })).toBeVisible()
  await expect(login.getByPlaceholder('请输入推荐码')).toHaveValue('800000')
  await expect.poll(() => friend.evaluate(() => window.$utils.minCache.get('makerNum'))).toBe('800000')
  await friend.close()

  await page.goto('/#/my-maker/custom?tab=0')
  const customers = pageNamed(page, 'MyMakerCustom')
  await customers.getByPlaceholder('请输入会员手机号').fill('0013')
  await customers.getByRole('button', { name: '搜索' }).tap()
  await expect(customers.getByText('139****0013')).toBeVisible()
  await expect(customers.getByText('139****0012')).toBeHidden()
  // The text in the search field has no effect on the list until the search button is tapped.
  const field = customers.getByRole('searchbox')
  await field.fill('0012')
  // The wait starts before the tap, or a quick response could be missed. The lookahead skips URLs
  // in which `Count` follows, so that a request for the number of customers doesn't end the wait.
  await Promise.all([
    page.waitForResponse(/cumulativeCustomer(?!Count)/),
    customers.getByText('成交额', { exact: true }).tap(),
  ])
  await expect(customers.getByText('139****0013')).toBeVisible()
  await customers.getByRole('tab', { name: '入驻商家列表' }).tap()
  await expect(customers.getByText('上海周末露营用品有限公司')).toBeVisible()
  await expect(field).toHaveValue('')
})

test('a member who is no maker yet can apply on the page with the invitation poster', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  await page.goto('/#/my-maker/poster?tab=1')
  await page.getByRole('button', { name: '立即申请' }).tap()
  await expect(pageNamed(page, 'MyMakerApply')).toBeVisible()
})

test('of two customers’ orders tapped one after the other, the goods that have opened stay, even if the others arrive later', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { mobile: '13800000000' })
  await page.goto('/#/my-maker/buy')
  const buttons = page.getByRole('button', { name: '查看购买商品' })
  await expect(buttons.nth(1)).toBeVisible()
  const path = '/makerApi/queryCustomerList'
  const respond = await holdRequests(page, path, 1)
  await buttons.first().tap()
  await buttons.nth(1).tap()
  const goods = page.getByRole('dialog', { name: '订单商品信息' }).getByRole('article')
  // Goods appear before `respond()` is called, so they can't come from the response that is held
  // back.
  await expect(goods.first()).toBeVisible()
  const shown = await goods.allInnerTexts()
  const response = page.waitForResponse(`**${path}`)
  respond()
  await response
  await page.waitForTimeout(300) // enough time to show the other order's goods
  expect(await goods.allInnerTexts()).toEqual(shown)
})
