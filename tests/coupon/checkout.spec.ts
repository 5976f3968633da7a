/*
 * Checks that the coupon sheet of the checkout survives a detour to another page: on the return it
 * offers a coupon received meanwhile, and keeps the shopper's choice. The coupons are received by
 * direct requests, without a visit to the pages for them.
 */
import { productByName } from '../../sandbox/world/goods/goods'
import { openCheckoutOf } from '../cart/buying'
import { expect, openApp, pageNamed, postToServer, test } from '../shopper'

test('the checkout offers a coupon that was received while the shopper looked for more goods', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  await openApp(page)
  const receiveCoupon = (id: number) => postToServer(page, '/hermes-web/frontapi/common/user/coupon/receive', { id })
  const [freightCoupon, newcomers, fruitCoupon] = [3500005, 3500001, 3500006]
  for (const id of [freightCoupon, newcomers]) await receiveCoupon(id)
  // The goods cost enough for the fruit coupon, even in a flash sale, but too little for the newcomers' coupon.
  await openCheckoutOf(page, productByName('丹东99草莓'), productByName('青王林苹果'))
  await pageNamed(page, 'OrderConfirm').getByText('优惠券', { exact: true }).tap()
  const sheet = page.getByRole('dialog', { name: '选择优惠券' })
  const freight = sheet.getByRole('checkbox', { name: '免运费券' })
  // The checkout may or may not have ticked this coupon by itself. The tap reverses either state,
  // and the end of the test expects the reversed one.
  const wasTicked = await freight.isChecked()
  await freight.tap()
  await sheet.getByRole('tab', { name: /不可用/ }).tap()
  await sheet.getByRole('button', { name: '去凑单' }).first().tap()
  await expect(pageNamed(page, 'Hermes')).toBeVisible()
  await receiveCoupon(fruitCoupon)
  await page.goBack()
  // Without the `^`, the pattern would match the tab 不可用 too.
  await sheet.getByRole('tab', { name: /^可用/ }).tap()
  await expect(sheet.getByRole('checkbox', { name: '鲜果专享券' })).toBeVisible()
  expect(await freight.isChecked()).toBe(!wasTicked)
})
