import { minRequest } from '@/utils/request/min-request'
import { postAgain, sendOnce } from '@/utils/sending'
import { getList, getRecord } from './ask'
import type { channelTypes } from './codes/account'
import { byGoneRow, byNewRow } from './has-arrived'
import type { CodeOf, Id } from './types'

/** An account that withdrawals are paid to. */
export interface ReceiptChannel {
  id: Id
  type: CodeOf<typeof channelTypes>
  /** Shown as it comes: it may be masked. */
  accountNo: string
  /** The holder's real name. */
  accountName?: string
  /** Withdrawals go there until the member chooses another one. */
  isDefault: boolean
  // A bank card's, with the place where the account was opened:
  bankName?: string
  branchName?: string
  identityCardNo?: string
  bankMobile?: string
  provinceCode?: string
  provinceName?: string
  cityCode?: string
  cityName?: string
  areaCode?: string
  areaName?: string
}

/** The accounts that withdrawals can go to. */
export const get = () => getList<ReceiptChannel>('/fintra-web/frontapi/receiptchannel/get')
export const defaultGet = () => getRecord<ReceiptChannel>('/fintra-web/frontapi/receiptchannel/default/get')
/** The types of channels that are on offer, also those of which the member has an account. */
export const typeGet = () => getList<ReceiptChannel['type']>('/fintra-web/frontapi/receiptchannel/type/get')
const own = async () => (await get()).data
/**
 * Nothing is encrypted here. A member can have three bank cards, and one account of each other type; the first is the default.
 * The account's number stays on no phone: its end tells which one it was.
 */
export const add = (data: Omit<ReceiptChannel, 'id' | 'isDefault'>) =>
  sendOnce({
    name: 'channel',
    place: 'MyDistributionChannel',
    content: [data.type, data.accountNo.slice(-4)],
    send: () => minRequest.post('/fintra-web/frontapi/receiptchannel/add', data),
    ...byNewRow(own),
  })
export const del = (data: { id: Id }) =>
  sendOnce({
    name: `channelDelete ${data.id}`,
    place: 'MyDistributionChannel',
    send: () => minRequest.post('/fintra-web/frontapi/receiptchannel/delete', data),
    ...byGoneRow(own, data.id),
  })
/** Makes an account the default one. */
export const defaultAdd = (data: { id: Id }) => postAgain('/fintra-web/frontapi/receiptchannel/default/add', data)
/** WeChat accounts are bound by signing, with the open id that WeChat has given the phone. `userId` is the member's. */
export const accountSignAdd = (data: { userId: Id; openId: string; type: typeof channelTypes.wechat }) =>
  sendOnce({
    name: 'channel',
    place: 'MyDistributionChannel',
    content: [data.type],
    send: () => minRequest.post('/fintra-web/frontapi/receiptchannel/sign/add', data),
    ...byNewRow(own),
  })
