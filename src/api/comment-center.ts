import { getList } from './ask'
import type { Id, Paging } from './types'

/** An order line with its review, or still without one. */
export interface ReviewRow {
  /** The review's id: none while the goods wait for one. */
  id?: Id
  orderCode: string
  storeId: Id
  storeName?: string
  /** The order's line. */
  soItemId: Id
  /** Services name the same picture differently: the first that is set counts, as with the names below. */
  productPicPath?: string | string[]
  mpPicUrl?: string | string[]
  picUrl?: string | string[]
  mpPicPath?: string | string[]
  pics?: string | string[]
  productCname?: string
  mpName?: string
  name?: string
  attributes?: { name?: string; value?: string }[]
  rate?: number
  content?: string
  /** Set once a follow-up exists, held or not. */
  hasFollow?: boolean | number
}

/** Order lines that wait for a review. */
export const order = (data: Paging) => getList<ReviewRow>('/social-web/frontapi/mycomment/awaiting/list', data)
/** The member's reviews. */
export const comment = (data: Paging) => getList<ReviewRow>('/social-web/frontapi/mycomment/comment/list', data)
