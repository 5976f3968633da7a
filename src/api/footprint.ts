import { minRequest } from '@/utils/request/min-request'
import { postWithRetry } from '@/utils/sending'
import { getList } from './requests'
import type { CodeOf, Id, Paging } from './types'

/** Places where the member has seen a product. */
export const footprintTypes = { shop: 0, pointsMall: 120 } as const

export interface Footprint {
  id: Id
  /** Id of the product or variant that the member has seen. */
  mpId: Id
  /** Id of the product, if `mpId` is one of its variants. */
  parentId?: Id
  /** Id for statistics only, where the app sends it as `store_id`. */
  storeMpId?: Id
  /** Id for statistics only, where the app sends it as `pri`. */
  itemId?: Id
  /** Place where the member has seen the product: one of `footprintTypes`. */
  businessType: Id
  /** Day on which the member has seen the product. The app groups the rows by days. */
  browsingTime: string | number
  mpPicUrl?: string
  mpName?: string
  stockNum?: number
  /** 1 if the product is no longer on sale. */
  mpStatus?: number
  typeOfProduct?: number
  canAddCart?: boolean | number
  storeId?: Id
}

/**
 * Records that the member has looked at a product. Runs in the background: if the login has ended, the app doesn't open
 * the login page. The service should keep one row per product and day.
 */
export const update = (data: { mpId: Id; businessType: CodeOf<typeof footprintTypes>; parentId?: Id }) =>
  minRequest.post('/crm-web/frontapi/myfootprint/browse/add', data, { isAside: true })
/** Returns the products that the member has looked at, the latest first. */
export const foot = (data: Paging) => getList<Footprint>('/crm-web/frontapi/myfootprint/browse/list', data)
export const footDelete = (data: { ids: Id[] }) => postWithRetry('/crm-web/frontapi/myfootprint/browse/delete', data)
