import { minRequest } from '@/utils/request/min-request'
import { postAgain } from '@/utils/sending'
import { getList } from './ask'
import type { CodeOf, Id, Paging } from './types'

/** Where the product was seen: in the shop, or in the points mall. */
export const footprintTypes = { shop: 0, pointsMall: 120 } as const

export interface Footprint {
  id: Id
  /** The product or variant that was seen. */
  mpId: Id
  /** The series of a variant. */
  parentId?: Id
  /** Both for statistics only: they come back as `store_id` and `pri`. */
  storeMpId?: Id
  itemId?: Id
  /** One of `footprintTypes`. */
  businessType: Id
  /** Rows of one day form a group. */
  browsingTime: string | number
  mpPicUrl?: string
  mpName?: string
  stockNum?: number
  /** 1: it is taken off sale. */
  mpStatus?: number
  typeOfProduct?: number
  canAddCart?: boolean | number
  storeId?: Id
}

/**
 * Notes in passing that the member has looked at a product: nobody is sent to the login for it. Each day has one row for a
 * product, whichever variants they looked at.
 */
export const update = (data: { mpId: Id; businessType: CodeOf<typeof footprintTypes>; parentId?: Id }) =>
  minRequest.post('/crm-web/frontapi/myfootprint/browse/add', data, { isAside: true })
/** What the member has looked at, the latest first. */
export const foot = (data: Paging) => getList<Footprint>('/crm-web/frontapi/myfootprint/browse/list', data)
export const footDelete = (data: { ids: Id[] }) => postAgain('/crm-web/frontapi/myfootprint/browse/delete', data)
