import { minRequest } from '@/utils/request/min-request'
import { postWithRetry, sendOnce } from '@/utils/sending'
import { getList, getRecord } from './requests'
import { findByMissingRow, findByNewRow } from './find-outcome'
import type { genders } from './member'
import type { CodeOf, Id, Paging } from './types'

/** Body measurements. They are in cm, except weight and shoe size. 0 means "not set". */
export interface MemberSize {
  id?: Id
  appellation: string
  sex: CodeOf<typeof genders>
  sexStr?: string
  /**
   * 1 if this is the member's default size. A member has at most one default, so the service must reset the earlier
   * one.
   */
  isDefault: number
  /** Whether `isDefault` is 1. */
  defaultFlag?: boolean
  height: number
  /** Weight in kg. */
  weight: number
  /** Shoe size, such as 38. */
  shoeSize: number
  shoulderWidth: number
  bust: number
  waist: number
  hipline: number
  thigh: number
  legLength: number
  footLength: number
  footWidth: number
}

export const getMemberSizeList = (data: Paging) => getList<MemberSize>('/crm-web/frontapi/mysize/size/list', data)
export const getMemberSizeDetail = (data: { id: Id }) =>
  getRecord<MemberSize>('/crm-web/frontapi/mysize/size/get', data)
const loadAllSizes = async () => (await getMemberSizeList({ page: 0, limit: 100 })).data
export const addMemberSize = (data: MemberSize) =>
  sendOnce<unknown, string[], unknown>({
    name: 'size',
    resultPage: 'MySize',
    content: data,
    send: () => minRequest.post('/crm-web/frontapi/mysize/size/add', data),
    ...findByNewRow(loadAllSizes),
  })
export const updateMemberSize = (data: MemberSize & { id: Id }) =>
  postWithRetry('/crm-web/frontapi/mysize/size/update', data)
export const deteteMemberSize = (data: { id: Id }) =>
  sendOnce({
    name: `delete size ${data.id}`,
    resultPage: 'MySize',
    send: () => minRequest.post('/crm-web/frontapi/mysize/size/delete', data),
    ...findByMissingRow(loadAllSizes, data.id),
  })
