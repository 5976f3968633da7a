import { HermesType } from '@/api/codes/promotion'
import type { ProductHermesDetail } from '@/api/product'

interface PriceTerm {
  title: string
  amount?: number
  /** Descriptions of the discounts, such as "商家:店庆券". "商家" is a discount by the store, "平台" one by the platform. */
  notes: string[]
}

const preSaleTypes: unknown[] = [HermesType.preSale, HermesType.plainPreSale]

type DiscountItems = { description?: string }[]
const discountNotesOf = (platform: DiscountItems = [], merchant: DiscountItems = []) =>
  Object.entries({ 平台: platform[0]?.description, 商家: merchant[0]?.description }).flatMap(([who, description]) =>
    description ? `${who}:${description}` : [],
  )

/**
 * Returns how the best price of one piece is calculated: (price × pieces − deductions) ÷ pieces. `swell` is the extra
 * value of a pre-sale's deposit: 30 if a deposit of ¥50 counts as ¥80.
 */
export function explainBestPrice(detail: ProductHermesDetail, swell?: number | null) {
  const { hermesPrice, productSalePrice, singleHermesType, useVipPrice, bestHermesNum = 1 } = detail
  const isPreSale = preSaleTypes.includes(singleHermesType)
  const reducedPriceTitle = useVipPrice ? '会员价' : '促销价'
  const title = isPreSale ? '预售价' : hermesPrice ? reducedPriceTitle : '零售价'
  const price: PriceTerm = { title, amount: hermesPrice || productSalePrice, notes: [] }
  const deductions: PriceTerm[] = [
    { title: '定金膨胀优惠', amount: swell ?? 0, notes: [] },
    {
      title: '促销优惠',
      amount: detail.discountPrice ?? 0,
      notes: discountNotesOf(detail.platformDiscountItems, detail.merchantDiscountItems),
    },
    {
      title: '优惠券',
      amount: detail.coupon ?? 0,
      notes: discountNotesOf(detail.platformCouponItems, detail.merchantCouponItems),
    },
  ].filter(({ amount }) => amount)
  return { price, deductions, pieces: bestHermesNum > 1 && deductions.length ? bestHermesNum : undefined }
}
