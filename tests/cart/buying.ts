import type { Page } from '@playwright/test'
import { pageNamed } from '../shopper'

/** From a product's page to its checkout. */
export async function buyNow(page: Page, mpId: number) {
  await page.goto(`/#/product/detail?mpId=${mpId}`)
  await pageNamed(page, 'ProductDetail').getByRole('button', { name: '立即购买' }).tap()
  await page.getByRole('dialog').getByRole('button', { name: '立即购买' }).tap()
}

/** The checkout of these goods, as a product's page opens it. */
export const buyAtOnce = (page: Page, ...goods: { skus: { id: number }[] }[]) =>
  page.evaluate(
    (mpList) => {
      const { minCache, router } = window.$utils
      minCache.set('OrderConfirmParams', { mpList })
      minCache.delete('keptCheckout')
      void router.push({ name: 'OrderConfirm' })
    },
    goods.map(({ skus: [{ id }] }) => ({ storeMpId: id, num: 1 })),
  )
