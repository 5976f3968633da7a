import { getList } from './requests'
import type { Id, Paging } from './types'

/** An order line with its review, if there is one. */
export interface ReviewRow {
  /** Id of the review. Missing while the goods haven't been reviewed. */
  id?: Id
  orderCode: string
  storeId: Id
  storeName?: string
  /** Id of the order line. */
  soItemId: Id
  /**
   * Picture of the product, or several. Services have five names for this field. The first that is set counts:
   * `productPicPath`, `mpPicUrl`, `picUrl`, `mpPicPath`, `pics`. Several pictures take up the whole row, so the
   * product's name isn't shown.
   */
  productPicPath?: string | string[]
  /** Picture of the product, used if `productPicPath` is missing. */
  mpPicUrl?: string | string[]
  /** Picture of the product, used if `productPicPath` and `mpPicUrl` are missing. */
  picUrl?: string | string[]
  /** Picture of the product, used if the three fields above are missing. */
  mpPicPath?: string | string[]
  /** Picture of the product, used if the four fields above are missing. */
  pics?: string | string[]
  /**
   * Name of the product. Services have three names for this field. The first that is set counts: `productCname`,
   * `mpName`, `name`.
   */
  productCname?: string
  /** Name of the product, used if `productCname` is missing. */
  mpName?: string
  /** Name of the product, used if `productCname` and `mpName` are missing. */
  name?: string
  attributes?: { name?: string; value?: string }[]
  rate?: number
  content?: string
  /**
   * Whether the review has a follow-up (a text that the buyer adds later), even if the follow-up still has to be
   * approved.
   */
  hasFollow?: boolean | number
}

/** Returns the order lines that the member can review, but hasn't reviewed yet. */
export const order = (data: Paging) => getList<ReviewRow>('/social-web/frontapi/mycomment/awaiting/list', data)
/** Returns the member's reviews. */
export const comment = (data: Paging) => getList<ReviewRow>('/social-web/frontapi/mycomment/comment/list', data)
