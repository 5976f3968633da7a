/*
 * Follows combos of products from the product's pages into the cart. The first story compares one
 * combo's parts and price at successive stations: popup, stored checkout parameters, the cart's
 * response and the cart's line. The second one delays the server, to show that a pending request
 * doesn't block the popup. Both need a logged-in shopper, and requests have to be held or awaited
 * before the tap that causes them.
 */
import { expect, holdRequests, pageNamed, test } from '../shopper'

/** Id of the frying pan 麦饭石不粘平底锅. In its third combo, the shopper chooses the parts. */
const pan = 1804010100

test('a combo has the same parts and costs the same in the popup, at the checkout and in the cart', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await page.goto(`/#/pages/product/detail?mpId=${pan}`)
  await page.getByRole('button', { name: /^套餐/ }).tap()
  await pageNamed(page, 'ProductCombo').getByRole('button', { name: '加入购物车' }).nth(2).tap()

  const popup = page.getByRole('dialog', { name: '选择搭配品' })
  // As long as the parts aren't chosen, the popup has no price to show.
  await expect(popup).toContainText('套餐价格: - -')
  await popup.getByRole('checkbox').nth(2).tap()
  await popup.getByRole('checkbox').nth(0).tap()
  await popup.getByRole('button', { name: '增加' }).nth(2).tap()
  const total = /套餐价格:\s*¥([\d.]+)/
  await expect(popup).toContainText(total)
  // The amount stays a string, to be found again as text in the popup. The expectation above has
  // already waited for a match, so `exec` can't return null here.
  const amount = total.exec(await popup.innerText())![1]

  await popup.getByRole('button', { name: '立即购买' }).tap()
  const readCheckoutParams = () => page.evaluate(() => window.$utils.minCache.get('OrderConfirmParams'))
  await expect.poll(readCheckoutParams).toMatchObject({ businessType: 10, mpList: [{ num: 1 }] })
  const [{ children = [] }] = (await readCheckoutParams())?.mpList ?? []
  // Two of one part and one of the other: both were ticked, then one was increased.
  expect(children.map(({ num }) => num)).toEqual([2, 1])

  await page.goBack()
  await expect(popup).toContainText(amount)
  await popup.getByRole('button', { name: '加入购物车' }).tap()
  await expect(popup).toBeHidden()

  // Listening begins before the tap, since a fast response would otherwise be missed.
  const response = page.waitForResponse('**/cart/info/list*')
  await page.getByRole('button', { name: '购物车', exact: true }).tap()
  const { data } = await (await response).json()
  expect(data.cartSummary.totalAmount).toBe(Number(amount))
  const [{ itemList }] = data.cartStoreList[0].cartStoreHermesList
  const parts = itemList[0].packageHermes.groupList.flatMap(({ packageList = [] }: any) => packageList)
  const idAndNum = ({ storeMpId, num }: any) => `${num} × ${storeMpId}`
  // Parts are compared as texts such as `2 × 123`, so a wrong number fails like a wrong part.
  // Their order doesn't matter, and the cart may list further entries.
  expect(parts.map(idAndNum)).toEqual(expect.arrayContaining(children.map(idAndNum)))

  const line = page.locator('.cart-line')
  await line.getByRole('button', { name: '更改套餐' }).tap()
  await popup.getByRole('button', { name: '增加' }).nth(2).tap()
  // The popup has to close while the responses are still held. The cart's line is checked after
  // their release.
  const respond = await holdRequests(page, 'cart/(change|info)')
  await popup.getByRole('button', { name: '确定' }).tap()
  await expect(popup).toBeHidden()
  respond()
  await expect(line).toContainText('3件/套')
})

test('while a combo is being added to the cart, the shopper can close its popup and add another one', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await page.goto(`/#/product/combo?storeMpId=${pan}`)
  const combos = pageNamed(page, 'ProductCombo').getByRole('button', { name: '加入购物车' })
  const popup = page.getByRole('dialog', { name: '查看搭配品' })
  const respond = await holdRequests(page, 'cart/add/update')
  await combos.nth(0).tap()
  await popup.getByRole('button', { name: '加入购物车' }).tap()
  await popup.getByRole('button', { name: '关闭' }).tap()
  await expect(popup).toBeHidden()
  await combos.nth(1).tap()
  await popup.getByRole('button', { name: '加入购物车' }).tap()
  respond()
  await expect(popup).toBeHidden()
  // Both additions must reach the server: closing the popup cancels neither, and the pending first
  // one doesn't swallow the second.
  expect(await sandbox.requests('/frontier-trade-web/frontapi/cart/add/update')).toHaveLength(2)
})
