import type { Category } from '@/api/category'
import type { AttributeFacet, FilterParams, SearchResult } from '@/api/search'
import type { Id } from '@/api/types'

/** Of one thing to filter by: the labels stand for the ticks, the texts are shown. */
interface FilterSection {
  key: string
  title: string
  choices: { label: Id; text: string }[]
}
/** The ticked labels, by the key of their section. */
export type Ticks = Record<string, Id[] | undefined>

const leavesOf = (categories: Category[] = []): Category[] =>
  categories.flatMap((category) => (category.children?.length ? leavesOf(category.children) : category))

const attributeKey = ({ id }: AttributeFacet) => `attribute ${id}`
const salesKey = ({ id }: AttributeFacet) => `sales ${id}`

/** What the goods that were found can be filtered by. */
export function sectionsOf(found: Partial<SearchResult>): FilterSection[] {
  const byId = ({ id, name = '' }: { id: Id; name?: string }) => ({ label: id, text: name })
  const sections: FilterSection[] = [
    {
      key: 'distributionCodes',
      title: '配送方式',
      choices: (found.distributionModes ?? []).map(({ code, name }) => ({ label: code, text: name })),
    },
    {
      key: 'promotionTypes',
      title: '促销',
      choices: (found.promotionTypeResult ?? []).map(({ code, title }) => ({ label: code, text: title })),
    },
    { key: 'brandIds', title: '品牌', choices: (found.brandResult ?? []).map(byId) },
    { key: 'navCategoryIds', title: '商品分类', choices: leavesOf(found.navCategoryTreeResult).map(byId) },
    ...(found.productAttributeResultList ?? []).map((attribute) => ({
      key: attributeKey(attribute),
      title: attribute.name,
      choices: (attribute.attributeValues ?? []).map(({ code, value }) => ({ label: code, text: value })),
    })),
    ...(found.salesAttributeResult ?? []).map((attribute) => ({
      key: salesKey(attribute),
      title: attribute.name,
      choices: (attribute.attributeValues ?? []).map(({ value }) => ({ label: value, text: value })),
    })),
  ]
  return sections.filter(({ choices }) => choices.length)
}

/** Without what is no longer offered: it could not be taken back. */
export const offeredTicks = (ticks: Ticks, sections: FilterSection[]): Ticks =>
  Object.fromEntries(
    sections.flatMap(({ key, choices }) => {
      const offered = ticks[key]?.filter((tick) => choices.some(({ label }) => String(label) === String(tick)))
      return offered ? [[key, offered]] : []
    }),
  )

/** The search takes two bounds: an open range ends where no price lies. */
const closedRange = (range: string) => range.replace(/^,/, '0,').replace(/,$/, ',99999999')

/** "100,500", the lower one first; a bound that is missing stays empty. */
export function rangeText(low: string, high: string): string {
  const [from, to] = [low, high].map(Number)
  const bounds = from && to ? [from, to].sort((a, b) => a - b) : [from || '', to || '']
  return bounds.some(Boolean) ? bounds.join() : ''
}

export function goodsFilter(
  ticks: Ticks,
  range: string,
  found: Partial<SearchResult>,
  isPoints: boolean,
): FilterParams {
  const joined = (key: string) => (ticks[key] ?? []).join()
  const attributes = (found.productAttributeResultList ?? []).map((attribute) => ({
    attributeId: attribute.id,
    attrValueIds: ticks[attributeKey(attribute)] ?? [],
  }))
  const sales = (found.salesAttributeResult ?? []).flatMap((attribute) => {
    const attrValueIds = ticks[salesKey(attribute)]
    return attrValueIds ? { attributeId: attribute.id, attrValueIds } : []
  })
  return {
    distributionCodes: joined('distributionCodes'),
    promotionTypes: joined('promotionTypes'),
    brandIds: joined('brandIds'),
    navCategoryIds: joined('navCategoryIds'),
    shoppingGuideJson: JSON.stringify({ attributeJson: [...attributes, ...sales] }),
    priceRange: isPoints ? '' : closedRange(range),
    pointRange: isPoints ? closedRange(range) : '',
  }
}

export const storeSections: FilterSection[] = [
  {
    key: 'storeType',
    title: '店铺类型',
    choices: [
      { label: '1', text: '加盟' },
      { label: '2', text: '直营' },
    ],
  },
  {
    key: 'rating',
    title: '好评率',
    choices: [
      { label: '1', text: '100%' },
      { label: '0.95', text: '95%' },
      { label: '0.9', text: '90%' },
      { label: '0.8', text: '80%以上' },
      { label: '5', text: '五星好评' },
      { label: '4', text: '四星以上' },
    ],
  },
  {
    key: 'distributionTime',
    title: '速度',
    choices: [30, 40, 50, 60].map((minutes) => ({ label: minutes, text: `${minutes}分钟内` })),
  },
  {
    key: 'distance',
    title: '距离',
    choices: [1, 2, 3, 5].map((kilometres) => ({ label: kilometres, text: `${kilometres}km内` })),
  },
]

/** Up to 1 a rating is the share of good reviews, above that it counts stars. */
export function storeFilter(chosen: Record<string, Id | null>): FilterParams {
  const { storeType, rating, distributionTime, distance } = chosen
  const isShare = !!rating && Number(rating) <= 1
  return {
    storeType: storeType as string,
    positiveRateRange: isShare ? String(rating) : null,
    storeFlagRange: rating && !isShare ? String(rating) : null,
    distributionTime,
    distance,
  }
}
