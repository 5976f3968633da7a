import { orNone } from '@/utils/or-none'
import type { JsonText } from '@/utils/request/json-text'
import { minRequest } from '@/utils/request/min-request'
import { getList, getRecord, postRecord } from './ask'
import type { CodeOf, Id, Paging } from './types'

export interface MessageSummary {
  unReadMsgCount: number
  /** May hold markup. */
  msgContent?: string
  latestTimeStr?: string
}

/** A conversation with customer service. */
export interface ServiceReply {
  cid: Id
  /** The latest answer, which may hold markup. */
  msg?: string
  params?: JsonText<{ storeName?: string; msgTitle?: string; logoUrl?: string }>
  unreadMsgCount: number
  createTime?: string
  /** The chat opens with these. */
  agentid?: Id
  msgTitle?: string
  channelCode?: string
}

export interface SystemMessage {
  sendTimeStr?: string
  msgTitle?: string
  msgContent?: string
}

export const messageTypes = { sms: 0, inApp: 1 } as const

export interface MessageTemplate {
  type: CodeOf<typeof messageTypes>
  canSend: number
}

/** The newest of the platform's messages, and how many are unread. */
export const msgSummaryGet = () =>
  getRecord<MessageSummary>('/social-web/frontapi/news/summary/get', { status: 1 }).then(orNone({ unReadMsgCount: 0 }))
/** The member's conversations with customer service. `partnerid` is the login's `ut`. */
export const listCsRespMsg = (data: Paging & { filters: { partnerid: string } }) =>
  postRecord<{ list?: ServiceReply[] }>('/social-web/frontapi/news/csreply/list', data)
/** Marks a conversation as read, whenever it is opened. */
export const viewCsRespMsg = (data: { cid: Id }) =>
  minRequest.post('/social-web/frontapi/news/csreply/read/update', data)
/** The latest first. `isUpdate` marks them as read, and `totalCount` counts all, read or not. */
export const msgInfoList = (data: { pageNo: number; pageSize: number; isUpdate: boolean }) =>
  getRecord<{ data?: SystemMessage[]; totalCount: number }>('/social-web/frontapi/news/message/list', data)
/** In which ways the member can be told that goods have arrived. Without any nobody can ask for it. */
export const getTemplateList = (data: { nodeCode: 'ARRIVAL_NOTICE' }) =>
  getList<MessageTemplate>('/social-web/frontapi/news/template/list', data)
