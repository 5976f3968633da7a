import type { CmsModuleGoods } from '@/api/cms'
import type { Tag } from '@/api/types'
import { displayFilters } from '@/utils/filters'
import { pointPriceOf } from '@/utils/goods-price'
import { imageUrl } from '@/utils/image-url'
import type { GoodsSettings } from './goods-settings'
import { pictureWidth } from './goods-style'

/** Returns the name that the retailer has chosen for a product in this block, or else the product's usual name. */
export const goodsNameOf = ({ customName, mpName = '' }: CmsModuleGoods): string => customName || mpName
export const goodsPictureUrlOf = ({ customPic, picUrl, mpPicUrl }: CmsModuleGoods, settings: GoodsSettings): string =>
  imageUrl(customPic || picUrl || mpPicUrl, pictureWidth(settings))

export const getSellingPoints = (points: string[] | null | undefined): string => (points ?? []).slice(0, 3).join(' | ')

export const getTagNameList = (tags: Tag[] | null | undefined): string[] => [
  ...new Set((tags ?? []).flatMap(({ tagName }) => tagName ?? [])),
]

const commentSteps = [5000, 2000, 1000, 500, 200, 100]

/**
 * Returns a number of reviews as text, rounded down, such as "500+" for 730, so that it doesn't change with each visit.
 * Numbers up to 100 stay exact.
 */
export function getNum(count: number): string {
  if (count > 10000) return `${Math.floor(count / 10000)}万+`
  const passed = commentSteps.find((step) => count > step)
  return passed ? `${passed}+` : String(count)
}

export const soldCountText = ({ pointPriceVO, pointVolume4sale, volume4sale }: CmsModuleGoods): string =>
  pointPriceOf({ pointPriceVO }) ? `已兑换${displayFilters.sale(pointVolume4sale)}` : `已售${volume4sale ?? 0}件`

export const reviewSummaryText = ({ commentInfo }: CmsModuleGoods): string =>
  commentInfo?.commentNum
    ? `${getNum(commentInfo.commentNum)}条评价${commentInfo.goodRate == null ? '' : ` ${commentInfo.goodRate}%好评`}`
    : '暂无评价'

/** Returns the text for a delivery fee in yuan. A missing fee counts as free delivery. */
export const deliveryFeeText = (fee?: number | string): string =>
  Number(fee ?? 0) === 0 ? '免配送费' : `配送费 ￥${fee}`

/**
 * Returns the smallest order amount and the delivery fee of a nearby store. Both may load later than the goods, and are
 * shown as "--" until then.
 */
export function deliveryTermTexts({ minPrice, distributionPrice }: CmsModuleGoods, settings: GoodsSettings): string[] {
  const isLoaded = minPrice !== undefined
  const fee = isLoaded || distributionPrice ? deliveryFeeText(distributionPrice) : '配送费 --'
  return [
    settings.startPrice && `起送￥${isLoaded ? Number(minPrice) : '--'}`,
    settings.distributionPrice && fee,
  ].filter((text) => !!text) as string[]
}

/** Returns the delivery time of a nearby store in minutes, and its distance, such as "350m" or "1.2km". */
export const deliveryTimeAndDistanceTexts = (
  { distributionTime, distance }: CmsModuleGoods,
  settings: GoodsSettings,
): string[] =>
  [
    settings.distributionTime && `${distributionTime ?? '--'}分钟`,
    settings.awayFrom && distance != null && displayFilters.distance(distance, 'km'),
  ].filter((text) => !!text) as string[]
