import { getRecord } from './ask'
import type { CmsPageType } from './codes/page'
import type { CodeOf, Id } from './types'

export const categoryOwners = { platform: 1, store: 2 } as const

export interface Category {
  id: Id
  name?: string
  pictureUrl?: string
  children?: Category[]
}

interface FirstCategoryQuery {
  type: CodeOf<typeof categoryOwners>
  /** `pointsMall`: only what has goods for points. */
  pageType: CodeOf<typeof CmsPageType>
  storeId?: Id
}

export const getFirstCategoryList = (data: FirstCategoryQuery) =>
  getRecord<{ categoryList?: Category[] }>('/back-product-web/frontapi/category/first/list', data)
/** Takes one id or several joined by ",". */
export const getCategoryInfo = (data: { id: Id }) =>
  getRecord<{ name?: string }>('/back-product-web/frontapi/category/info/get', data)
