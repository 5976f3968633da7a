import type { Category } from '@/api/category'
import type { AttributeFacet, FilterParams, SearchResult } from '@/api/search'
import type { Id } from '@/api/types'

/** Group of options in a filter, such as all brands. `label` is the value of an option, and `text` is shown. */
interface FilterSection {
  key: string
  title: string
  choices: { label: Id; text: string }[]
}
/** Values of the selected options, by the `key` of their section. */
export type Ticks = Record<string, Id[] | undefined>

const leafCategoriesOf = (categories: Category[] = []): Category[] =>
  categories.flatMap((category) => (category.children?.length ? leafCategoriesOf(category.children) : category))

const attributeKey = ({ id }: AttributeFacet) => `attribute ${id}`
const salesAttributeKey = ({ id }: AttributeFacet) => `sales ${id}`

/** Returns the options by which the goods of a search can be filtered. */
export function filterSectionsOf(searchResult: Partial<SearchResult>): FilterSection[] {
  const toChoice = ({ id, name = '' }: { id: Id; name?: string }) => ({ label: id, text: name })
  const sections: FilterSection[] = [
    {
      key: 'distributionCodes',
      title: '配送方式',
      choices: (searchResult.distributionModes ?? []).map(({ code, name }) => ({ label: code, text: name })),
    },
    {
      key: 'promotionTypes',
      title: '促销',
      choices: (searchResult.promotionTypeResult ?? []).map(({ code, title }) => ({ label: code, text: title })),
    },
    { key: 'brandIds', title: '品牌', choices: (searchResult.brandResult ?? []).map(toChoice) },
    {
      key: 'navCategoryIds',
      title: '商品分类',
      choices: leafCategoriesOf(searchResult.navCategoryTreeResult).map(toChoice),
    },
    ...(searchResult.productAttributeResultList ?? []).map((attribute) => ({
      key: attributeKey(attribute),
      title: attribute.name,
      choices: (attribute.attributeValues ?? []).map(({ code, value }) => ({ label: code, text: value })),
    })),
    ...(searchResult.salesAttributeResult ?? []).map((attribute) => ({
      key: salesAttributeKey(attribute),
      title: attribute.name,
      choices: (attribute.attributeValues ?? []).map(({ value }) => ({ label: value, text: value })),
    })),
  ]
  return sections.filter(({ choices }) => choices.length)
}

/** Removes selected options that are no longer offered, since the shopper couldn't deselect them. */
export const onlyOfferedTicks = (ticks: Ticks, sections: FilterSection[]): Ticks =>
  Object.fromEntries(
    sections.flatMap(({ key, choices }) => {
      const offered = ticks[key]?.filter((tick) => choices.some(({ label }) => String(label) === String(tick)))
      return offered ? [[key, offered]] : []
    }),
  )

/** Adds a missing limit to a price range, since the search needs both limits: "100," becomes "100,99999999". */
const withBothLimits = (range: string) => range.replace(/^,/, '0,').replace(/,$/, ',99999999')

/**
 * Returns a price range as text, such as "100,500", with the lower price first. A missing limit stays empty, as in
 * "100,".
 */
export function priceRangeText(low: string, high: string): string {
  const [from, to] = [low, high].map(Number)
  const bounds = from && to ? [from, to].sort((a, b) => a - b) : [from || '', to || '']
  return bounds.some(Boolean) ? bounds.join() : ''
}

export function goodsFilterParams(
  ticks: Ticks,
  range: string,
  searchResult: Partial<SearchResult>,
  isPoints: boolean,
): FilterParams {
  const joinedTicks = (key: string) => (ticks[key] ?? []).join()
  const attributes = (searchResult.productAttributeResultList ?? []).map((attribute) => ({
    attributeId: attribute.id,
    attrValueIds: ticks[attributeKey(attribute)] ?? [],
  }))
  const salesAttributes = (searchResult.salesAttributeResult ?? []).flatMap((attribute) => {
    const attrValueIds = ticks[salesAttributeKey(attribute)]
    return attrValueIds ? { attributeId: attribute.id, attrValueIds } : []
  })
  return {
    distributionCodes: joinedTicks('distributionCodes'),
    promotionTypes: joinedTicks('promotionTypes'),
    brandIds: joinedTicks('brandIds'),
    navCategoryIds: joinedTicks('navCategoryIds'),
    shoppingGuideJson: JSON.stringify({ attributeJson: [...attributes, ...salesAttributes] }),
    priceRange: isPoints ? '' : withBothLimits(range),
    pointRange: isPoints ? withBothLimits(range) : '',
  }
}

export const storeFilterSections: FilterSection[] = [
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

/**
 * Returns the filter for a search of stores. A `rating` up to 1 is the share of good reviews, a higher one is the
 * number of stars.
 */
export function storeFilterParams(chosen: Record<string, Id | null>): FilterParams {
  const { storeType, rating, distributionTime, distance } = chosen
  const isPositiveRate = !!rating && Number(rating) <= 1
  return {
    storeType: storeType as string,
    positiveRateRange: isPositiveRate ? String(rating) : null,
    storeFlagRange: rating && !isPositiveRate ? String(rating) : null,
    distributionTime,
    distance,
  }
}
