import { SearchPageType } from '@/api/codes/search'
import type { FilterParams, SearchQuery, StoreQuery } from '@/api/search'
import type { Id, PositionInfo } from '@/api/types'
import { formHasValue } from '@/utils/form-has-value'
import { historyTypeOf, searchGuid } from './search-history'

/** Where a list of results stands. */
export interface SearchScope {
  pageType?: number
  channelCode?: string
  storeId?: Id | null
  /** The promotion or activity whose goods are meant. */
  promotionId?: Id
  promotionSearchType?: number
  navCategoryIds?: Id
}

/** What the shopper has chosen there. */
export interface SearchChoice {
  place: PositionInfo
  keyword?: string
  sortType?: string
  /** 0 goods, 1 stores. */
  type?: number
  filter?: FilterParams
}

export type SearchParams = SearchQuery & StoreQuery

const ofPromotions: number[] = [SearchPageType.groupGoods, SearchPageType.promotion, SearchPageType.activity]

/** One question to the search, without its page. */
export function searchParams(scope: SearchScope, choice: SearchChoice): SearchParams {
  const { pageType = SearchPageType.goods, channelCode, storeId, promotionId, navCategoryIds } = scope
  const { keyword, sortType, type, filter } = choice
  const { longitude, latitude, regionCode } = choice.place
  return {
    keyword,
    longitude,
    latitude,
    areaCode: regionCode,
    sortType,
    guid: searchGuid(),
    historyType: historyTypeOf(pageType),
    is_point_mp: Number(pageType === SearchPageType.points),
    ...(type ? { channelCodes: channelCode ? [channelCode] : undefined, showProduct: 1 } : { channelCode }),
    storeId: storeId || undefined,
    promotionIds: ofPromotions.includes(pageType) ? promotionId : undefined,
    searchType: pageType === SearchPageType.activity ? scope.promotionSearchType : undefined,
    navCategoryIds,
    ...formHasValue(filter),
    // A category page stays within its category.
    ...(pageType === SearchPageType.category && { navCategoryIds }),
  }
}

/** Whether a filter says more than "everything". */
export function hasChoice({ shoppingGuideJson, ...others }: FilterParams): boolean {
  const { attributeJson = [] } = JSON.parse(shoppingGuideJson || '{}')
  return (
    Object.values(others).some((value) => typeof value === 'string' && value !== '') ||
    attributeJson.some(({ attrValueIds }: { attrValueIds: unknown[] }) => attrValueIds.length > 0)
  )
}
