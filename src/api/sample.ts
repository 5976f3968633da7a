import { postAgain } from '@/utils/sending'
import { postRecord } from './ask'
import type { Id } from './types'

export interface GeneSample {
  /** Once it has been saved. */
  id?: Id
  name?: string
  code?: string
  testTime?: string
  /** 1 = `testTime` must be given. */
  required?: number
  deliveryCompanyId?: Id
  deliveryCompanyName?: string
  deliveryExpressNbr?: string
  testingStatusStr?: string
  fileUrl?: string
}

export interface GeneSampleInfo {
  titleInfo?: string
  list?: GeneSample[]
}

/** The samples for the gene tests of an order. */
export const queryGeneInfoList = (data: { orderCode: string }) =>
  postRecord<GeneSampleInfo>('/oms-api/frontapi/myorder/queryGeneInfoList', data)
export const saveGeneInfo = (data: GeneSample & { canSave: boolean; orderCode: string }) =>
  postAgain('/oms-api/frontapi/myorder/saveGeneInfo', data, { noFormHasValue: true })
