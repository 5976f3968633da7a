/*
 * Steps shared by the tests that buy something: two ways into the checkout, and the form for an
 * address. One way taps through the product's page, while the other stores the goods in the app's
 * cache and moves its router directly.
 */
import type { Page } from '@playwright/test'
import { pageNamed } from '../shopper'

export async function openCheckoutFromProduct(page: Page, mpId: number) {
  await page.goto(`/#/product/detail?mpId=${mpId}`)
  await pageNamed(page, 'ProductDetail').getByRole('button', { name: '立即购买' }).tap()
  await page.getByRole('dialog').getByRole('button', { name: '立即购买' }).tap()
}

/** Fills in the form for a new address in 杭州. */
export async function fillAddress(page: Page, street = '文三路1号') {
  await page.getByLabel('收货人').fill('王小明')
  await page.getByLabel('手机号').fill('13812340001')
  await page.getByRole('button', { name: '省、市、区县' }).tap()
  for (const area of ['浙江省', '杭州市', '西湖区']) await page.getByRole('button', { name: area, exact: true }).tap()
  // The button bears the full region once the three choices are taken over, so the street is typed
  // after that.
  await page.getByRole('button', { name: '浙江省 杭州市 西湖区' }).waitFor()
  await page.getByLabel('详细地址').fill(street)
}

/** Opens the checkout of one piece of each product, as a product's page does. */
export const openCheckoutOf = (page: Page, ...goods: { skus: { id: number }[] }[]) =>
  page.evaluate(
    (mpList) => {
      const { minCache, router } = window.$utils
      minCache.set('OrderConfirmParams', { mpList })
      // A checkout kept from earlier is dropped, so that this one begins with the goods just
      // stored.
      minCache.delete('keptCheckout')
      void router.push({ name: 'OrderConfirm' })
    },
    goods.map(({ skus: [{ id }] }) => ({ storeMpId: id, num: 1 })),
  )
