import { loadAfterChanges } from '@/utils/send-in-turn'
import { postWithRetry } from '@/utils/sending'
import { postRecord } from './requests'
import type { Id } from './types'

export interface GeneSample {
  /**
   * Id of the sample. Missing until the sample has been saved. Until then, the service must recognise a repeated
   * request by its `code`.
   */
  id?: Id
  /** Name of the person who gives the sample. */
  name?: string
  /** Barcode of the gene test's kit. */
  code?: string
  testTime?: string
  /** 1 if `testTime` is required. */
  required?: number
  deliveryCompanyId?: Id
  deliveryCompanyName?: string
  deliveryExpressNbr?: string
  /** Name of the test's state. The report is shown for "检测中" and "已检测". */
  testingStatusStr?: string
  /**
   * Url of the report. Missing until the report is ready. The phone's browser opens this url without the member's
   * login.
   */
  fileUrl?: string
}

export interface GeneSampleInfo {
  titleInfo?: string
  list?: GeneSample[]
}

/**
 * Returns the samples for the gene tests of an order: one for each test kit, even if nothing has been saved for it yet.
 */
export const queryGeneInfoList = (data: { orderCode: string }) =>
  loadAfterChanges('sample', () => postRecord<GeneSampleInfo>('/oms-api/frontapi/myorder/queryGeneInfoList', data))
/**
 * Saves a sample. The app sends the whole sample back, but the service must not change the test's state or the report.
 * `canSave` is meant for the page only.
 */
export const saveGeneInfo = (data: GeneSample & { canSave: boolean; orderCode: string }) =>
  postWithRetry('/oms-api/frontapi/myorder/saveGeneInfo', data, { record: 'sample', noFormHasValue: true })
