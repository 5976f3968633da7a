import { minRequest } from '@/utils/request/min-request'
import { postAgain } from '@/utils/sending'
import { getList } from './ask'
import type { Id, Paging } from './types'

export interface Footprint {
  id: Id
  mpId: Id
  parentId?: Id
  storeMpId?: Id
  itemId?: Id
  /** 120 for points goods. */
  businessType: Id
  /** The day; rows of one day form a group. */
  browsingTime: string | number
  mpPicUrl?: string
  mpName?: string
  stockNum?: number
  mpStatus?: number
  typeOfProduct?: number
  canAddCart?: boolean | number
  storeId?: Id
}

/** Notes in passing that the member has looked at a product: nobody is sent to the login for it. */
export const update = (data: { mpId: Id; businessType: number; parentId?: Id }) =>
  minRequest.post('/crm-web/frontapi/myfootprint/browse/add', data, { isAside: true })
/** What the member has looked at. */
export const foot = (data: Paging) => getList<Footprint>('/crm-web/frontapi/myfootprint/browse/list', data)
export const footDelete = (data: { ids: Id[] }) => postAgain('/crm-web/frontapi/myfootprint/browse/delete', data)
