import { postAgain } from '@/utils/sending'
import { postRecord } from './ask'
import type { Id } from './types'

export interface GeneSample {
  /** Once it has been saved. Without it, the `code` tells whether the same comes once more. */
  id?: Id
  /** Whose it is. */
  name?: string
  /** The kit's barcode. */
  code?: string
  testTime?: string
  /** 1 = `testTime` must be given. */
  required?: number
  deliveryCompanyId?: Id
  deliveryCompanyName?: string
  deliveryExpressNbr?: string
  /** The report is shown with "检测中" and "已检测". */
  testingStatusStr?: string
  /** The report, once there is one. */
  fileUrl?: string
}

export interface GeneSampleInfo {
  titleInfo?: string
  list?: GeneSample[]
}

/** The samples for the gene tests of an order: one for each kit, also before it is saved. */
export const queryGeneInfoList = (data: { orderCode: string }) =>
  postRecord<GeneSampleInfo>('/oms-api/frontapi/myorder/queryGeneInfoList', data)
/** `canSave` is the page's own. The whole sample comes back: its state and its report stay as they are. */
export const saveGeneInfo = (data: GeneSample & { canSave: boolean; orderCode: string }) =>
  postAgain('/oms-api/frontapi/myorder/saveGeneInfo', data, { noFormHasValue: true })
