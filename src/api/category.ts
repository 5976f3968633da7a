import { quietly } from '@/utils/request/quietly'
import { getRecord } from './ask'
import type { Id } from './types'

export interface Category {
  id: Id
  name?: string
  pictureUrl?: string
  children?: Category[]
}

interface FirstCategoryQuery {
  /** 1 the platform's categories, 2 a store's. */
  type: number
  /** 3 for the points mall, else 1. */
  pageType: number
  storeId?: Id
}

export const getFirstCategoryList = (data: FirstCategoryQuery) =>
  getRecord<{ categoryList?: Category[] }>('/back-product-web/frontapi/category/first/list', data)
/** Takes one id or several joined by ",". */
export const getCategoryInfo = (data: { id: Id }) =>
  getRecord<{ name?: string }>('/back-product-web/frontapi/category/info/get', data, quietly)
