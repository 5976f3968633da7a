import { SearchPageType } from '@/api/codes/search'
import type { FilterParams, SearchQuery, StoreQuery } from '@/api/search'
import type { Id, PositionInfo } from '@/api/types'
import { formHasValue } from '@/utils/form-has-value'
import { historyTypeOf, searchGuid } from './search-history'

/** Part of the shop in which a search looks for goods or stores. */
export interface SearchScope {
  pageType?: number
  channelCode?: string
  storeId?: Id | null
  /** Id of the promotion or activity whose goods are searched. */
  promotionId?: Id
  promotionSearchType?: number
  navCategoryIds?: Id
}

/** Keyword, place, sorting and filter of a search, as the shopper has chosen them. */
export interface SearchChoice {
  place: PositionInfo
  keyword?: string
  sortType?: string
  /** Kind of results. 0 means goods, 1 means stores. */
  type?: number
  filter?: FilterParams
}

export type SearchParams = SearchQuery & StoreQuery

const promotionPageTypes: number[] = [SearchPageType.groupGoods, SearchPageType.promotion, SearchPageType.activity]

/** Returns the params of a search request, without the page number. */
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
    promotionIds: promotionPageTypes.includes(pageType) ? promotionId : undefined,
    searchType: pageType === SearchPageType.activity ? scope.promotionSearchType : undefined,
    navCategoryIds,
    ...formHasValue(filter),
    // Keeps the category on the page of a category, whatever the filter says.
    ...(pageType === SearchPageType.category && { navCategoryIds }),
  }
}

/** Whether a filter is marked as active. A delivery time or a distance alone doesn't count. */
export function isFilterActive({ shoppingGuideJson, ...others }: FilterParams): boolean {
  const { attributeJson = [] } = JSON.parse(shoppingGuideJson || '{}')
  return (
    Object.values(others).some((value) => typeof value === 'string' && value !== '') ||
    attributeJson.some(({ attrValueIds }: { attrValueIds: unknown[] }) => attrValueIds.length > 0)
  )
}
