import { getRecord } from './requests'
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
  /** Kind of page that shows the categories. With `pointsMall`, only categories with goods for points are returned. */
  pageType: CodeOf<typeof CmsPageType>
  storeId?: Id
}

export const getFirstCategoryList = (data: FirstCategoryQuery) =>
  getRecord<{ categoryList?: Category[] }>('/back-product-web/frontapi/category/first/list', data)
/** Returns the name of a category, or the names of several as one text. `id` is one id, or several joined by commas. */
export const getCategoryInfo = (data: { id: Id }) =>
  getRecord<{ name?: string }>('/back-product-web/frontapi/category/info/get', data)
