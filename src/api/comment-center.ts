import { getList } from './requests'
import type { Id, Paging } from './types'

/** A line of an order with its review, if there is one. */
export interface ReviewRow {
  /** Id of the review. Missing while the goods haven't been reviewed. */
  id?: Id
  orderCode: string
  storeId: Id
  storeName?: string
  /** Id of the order line. */
  soItemId: Id
  /**
   * Picture of the product, or several. Services use different names for this field: the first of these five that is
   * set counts. Several pictures take up the whole row, so the product's name isn't shown.
   */
  productPicPath?: string | string[]
  /** Picture of the product, if `productPicPath` is missing. */
  mpPicUrl?: string | string[]
  /** Picture of the product, if `mpPicUrl` is missing, too. */
  picUrl?: string | string[]
  /** Picture of the product, if `picUrl` is missing, too. */
  mpPicPath?: string | string[]
  /** Picture of the product, if `mpPicPath` is missing, too. */
  pics?: string | string[]
  /** Name of the product. Services use different names for it: the first of these three fields that is set counts. */
  productCname?: string
  /** Name of the product, if `productCname` is missing. */
  mpName?: string
  /** Name of the product, if `mpName` is missing, too. */
  name?: string
  attributes?: { name?: string; value?: string }[]
  rate?: number
  content?: string
  /** Whether the review has a follow-up, even if it still has to be approved. */
  hasFollow?: boolean | number
}

/** Returns the order lines that the member can review, but hasn't reviewed yet. */
export const order = (data: Paging) => getList<ReviewRow>('/social-web/frontapi/mycomment/awaiting/list', data)
/** Returns the member's reviews. */
export const comment = (data: Paging) => getList<ReviewRow>('/social-web/frontapi/mycomment/comment/list', data)
