import type { CmsStoreCard } from '@/api/cms'
import { distributionPriceTypes, storeTypes } from '@/api/store'
import { displayFilters } from '@/utils/filters'

/** Shortens numbers from 10,000 on, such as 12,500 to "1.25万". */
export function getNum(count: number | string | null | undefined): number | string {
  const number = Number(count ?? 0)
  if (Number.isNaN(number)) return count!
  return number < 10000 ? number : `${(number / 10000).toFixed(2)}万`
}

const storeKinds: Record<string, string> = { [storeTypes.franchise]: '加盟', [storeTypes.own]: '直营' }

/**
 * Returns the kind of a store as text. Some services send a code, others the text itself. For unknown codes, the result
 * is empty.
 */
export function storeKindText(type?: number | string | null): string {
  const text = String(type ?? '')
  return storeKinds[text] ?? text.replace(/^\d+$/, '')
}

/** Returns a rating with one decimal. Stores without a rating get 4.5. */
export function formatRating(rate: number | string | null | undefined): string {
  const number = Number(rate || 4.5)
  return Number.isNaN(number) ? String(rate) : number.toFixed(1)
}

/** Texts for the facts about a store. Each fact has the name of the setting that shows it. */
const factTexts = {
  monthlySales: ({ monthSalesOrderNum }) => `月销${monthSalesOrderNum ?? 0}`,
  follow: ({ favoriteNum }) => `${getNum(favoriteNum)}人关注`,
  fansNum: ({ favoriteNum }) => `${favoriteNum ?? 0}个粉丝`,
  distributionTime: ({ distributionTime, deliveryTime }) => `${distributionTime ?? deliveryTime ?? '--'}分钟`,
  distance({ awayFrom }) {
    if (!awayFrom && awayFrom !== 0) return ''
    // Distances such as "350m" are in metres, "1.2km" and "1.2" in kilometres. Other texts stay as they are.
    const [, number, unit = 'km'] = /^([\d.]+) *(k?m)?$/.exec(String(awayFrom)) ?? []
    return displayFilters.distance(number ?? awayFrom, unit as 'm' | 'km')
  },
  shopAge({ seniority }) {
    const years = Math.ceil(seniority ?? 0)
    return years >= 3 ? `${years}年老店` : ''
  },
  startPrice: ({ minPrice }) => `起送价￥${minPrice === undefined ? '--' : Number(minPrice)}`,
  distributionPrice({ distributionPriceType, distributionPrice }) {
    if (distributionPriceType === distributionPriceTypes.free) return '免配送费'
    const isPaid = distributionPriceType === distributionPriceTypes.paid
    return isPaid && distributionPrice != null && distributionPrice !== ''
      ? `配送费 ￥${distributionPrice}元起`
      : '配送费：--'
  },
} satisfies Record<string, (store: CmsStoreCard) => string>

export type StoreFact = keyof typeof factTexts

/**
 * Returns the texts of those facts in `names` that the settings show. Facts without a text, such as an unknown
 * distance, are left out.
 */
export const storeFactTexts = (
  store: CmsStoreCard,
  settings: Partial<Record<StoreFact, unknown>>,
  names: StoreFact[],
): string[] => names.map((name) => (settings[name] ? factTexts[name](store) : '')).filter(Boolean)
