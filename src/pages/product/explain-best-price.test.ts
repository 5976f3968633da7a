/*
 * Checks how `explainBestPrice` breaks a price down. Most cases turn its result into one line of
 * arithmetic, so that titles, amounts, order and number of pieces are compared at once.
 */
import { expect, test } from 'vitest'
import type { ProductHermesDetail } from '@/api/product'
import { explainBestPrice } from './explain-best-price'

const calculationText = (detail: ProductHermesDetail, swell?: number) => {
  const { price, deductions, pieces } = explainBestPrice(detail, swell)
  const terms = deductions.map(({ title, amount }) => ` - ${title}${amount}`).join('')
  return pieces
    ? `(${price.title}${price.amount} x ${pieces}${terms}) / ${pieces}`
    : `${price.title}${price.amount}${terms}`
}

// A `hermesPrice` of 0 counts as missing, so the sale price is used. Two pieces without a
// deduction stay a plain 零售价100, since multiplying and dividing by 2 would cancel out.
test.each<[ProductHermesDetail, string, swell?: number]>([
  [{ hermesPrice: 0, productSalePrice: 100 }, '零售价100'],
  [{ hermesPrice: 90, productSalePrice: 100, coupon: 15 }, '促销价90 - 优惠券15'],
  [{ hermesPrice: 95, productSalePrice: 100, useVipPrice: true }, '会员价95'],
  [{ hermesPrice: 90, singleHermesType: 1900 }, '预售价90'],
  [{ hermesPrice: 90, singleHermesType: 1900, coupon: 5 }, '预售价90 - 定金膨胀优惠20 - 优惠券5', 20],
  [
    { productSalePrice: 100, discountPrice: 20, coupon: 30, bestHermesNum: 2 },
    '(零售价100 x 2 - 促销优惠20 - 优惠券30) / 2',
  ],
  [{ productSalePrice: 100, bestHermesNum: 2 }, '零售价100'],
])('the price details for %o read %s', (detail, sum, swell) => expect(calculationText(detail, swell)).toBe(sum))

test('the price details say whether a coupon is from the store or the platform', () => {
  const detail = {
    productSalePrice: 9,
    coupon: 1,
    merchantCouponItems: [{ description: '店庆券' }],
    platformCouponItems: [],
  }
  // Deductions of 0 are filtered out, which makes the coupon the first. The empty platform list
  // adds no note.
  expect(explainBestPrice(detail).deductions[0].notes).toEqual(['商家:店庆券'])
})
