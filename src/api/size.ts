import { minRequest, type RequestOptions } from '@/utils/request/min-request'
import { loadAfterChanges } from '@/utils/send-in-turn'
import { sendOnce, sendWithRetry } from '@/utils/sending'
import { getList, getRecord, requireData } from './requests'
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
  /** `isDefault` as a boolean. */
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

const loadSizes = (data: Paging) => getList<MemberSize>('/crm-web/frontapi/mysize/size/list', data)
export const getMemberSizeList = (data: Paging) => loadAfterChanges('size', () => loadSizes(data))
const loadSize = (...args: [data: { id: Id }, options?: RequestOptions]) =>
  getRecord<MemberSize>('/crm-web/frontapi/mysize/size/get', ...args)
export const getMemberSizeDetail = (data: { id: Id }) => loadAfterChanges('size', () => loadSize(data))
const loadAllSizes = async () => (await loadSizes({ page: 0, limit: 100 })).data
export const addMemberSize = (data: MemberSize) =>
  sendOnce<unknown, string[], unknown>({
    name: 'size',
    resultPage: 'MySize',
    content: data,
    record: 'size',
    send: (options) => minRequest.post('/crm-web/frontapi/mysize/size/add', data, options),
    ...findByNewRow(loadAllSizes),
  })
const saveSize = (data: MemberSize, options?: RequestOptions) =>
  minRequest.post('/crm-web/frontapi/mysize/size/update', data, options)
export const updateMemberSize = (data: MemberSize & { id: Id }) =>
  sendWithRetry((options) => saveSize(data, options), 'size')
/**
 * Makes a size profile the member's default, or makes it an ordinary one again. The other fields are sent as the
 * service has them now.
 */
export const updateDefaultSize = ({ id, isDefault }: { id: Id; isDefault: number }) =>
  sendWithRetry(async (options) => {
    const { data } = await loadSize({ id }, options).then(requireData)
    return saveSize({ ...data, id, isDefault, defaultFlag: !!isDefault }, options)
  }, 'size')
export const deteteMemberSize = (data: { id: Id }) =>
  sendOnce({
    name: `delete size ${data.id}`,
    resultPage: 'MySize',
    record: 'size',
    send: (options) => minRequest.post('/crm-web/frontapi/mysize/size/delete', data, options),
    ...findByMissingRow(loadAllSizes, data.id),
  })
