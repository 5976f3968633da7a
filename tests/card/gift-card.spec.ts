/*
 * Orders two gift cards, pays for them and binds them in two ways. The first is bound in the
 * order's own list of codes, and the second by typing its password into a form. The form is
 * therefore tried with a bound password and then with a free one.
 */
import { ask, expect, pageNamed, pagesOf, test } from '../shopper'
import { placeOrder } from '../order/place-order'

const own = '/membra-web/frontapi'

test('a bought gift card is bound by its password, and only once it is asked for', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  const { orderCode } = await placeOrder(page, { 电子礼品卡: 2 })
  await sandbox.press('orders', orderCode, '付款')
  await page.goto(`/#/my-order/detail?orderCode=${orderCode}`)
  await page.getByRole('button', { name: '获取卡密' }).tap()
  const codes = pageNamed(page, 'MyCamiList')
  const toBind = codes.getByRole('button', { name: '绑定到当前账号' })
  await expect(toBind).toHaveCount(2)
  await toBind.first().tap()
  await page.getByRole('button', { name: '确认绑定' }).tap()
  await expect(toBind).toHaveCount(1)
  await expect(codes.getByText('已绑定')).toBeVisible()
  // The server lists the passwords. The names rely on the card bound above, the first in the list,
  // also being first in the reply.
  const [bound, free] = await ask(page, `${own}/mycami/gift/list`, { orderCode })

  await page.goto('/#/my-gift-card/index')
  const cards = pageNamed(page, 'MyGiftCardIndex')
  await expect(cards.getByText('可用礼品卡(1)', { exact: true })).toBeVisible()
  await cards.getByText('去绑卡').tap()
  const form = pageNamed(page, 'MyGiftCardBind')
  const find = form.getByRole('button', { name: '绑定礼品卡' })
  await expect(find).toBeDisabled()
  await form.getByRole('textbox').fill(bound.cardPwd)
  await find.tap()
  await expect(page.getByText('该卡已被绑定')).toBeVisible()
  await page.getByRole('button', { name: '知道了' }).tap()
  await form.getByRole('textbox').fill(free.cardPwd)
  await find.tap()
  await page.getByRole('button', { name: '确定绑定' }).tap()
  await expect(cards.getByText('可用礼品卡(2)', { exact: true })).toBeVisible()
  await expect(cards.getByText('200.00', { exact: true })).toBeVisible()
  expect((await pagesOf(page)).filter((name) => name === 'MyGiftCardIndex')).toHaveLength(1)
  // Two passwords went through the form, yet one bind request is expected, so the bound password
  // must be turned down before this call.
  expect(await sandbox.requests(`${own}/mygiftcard/bind/add`)).toHaveLength(1)
})
