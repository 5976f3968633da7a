import { orNone } from '@/utils/or-none'
import type { JsonText } from '@/utils/request/json-text'
import { minRequest, type RequestOptions } from '@/utils/request/min-request'
import { quietly } from '@/utils/request/quietly'
import { getList, getRecord, postRecord } from './ask'
import type { Id, Paging } from './types'

export interface MessageSummary {
  unReadMsgCount: number
  /** May hold markup. */
  msgContent?: string
  latestTimeStr?: string
}

/** A conversation with customer service. */
export interface ServiceReply {
  cid: Id
  msg?: string
  params?: JsonText<{ storeName?: string; msgTitle?: string; logoUrl?: string }>
  unreadMsgCount: number
  createTime?: string
  agentid?: Id
  msgTitle?: string
  channelCode?: string
}

export interface SystemMessage {
  sendTimeStr?: string
  msgTitle?: string
  msgContent?: string
}

export interface MessageTemplate {
  /** 0 SMS, 1 in the app. */
  type: number
  canSend: number
}

/** The newest of the platform's messages, and how many are unread. */
export const msgSummaryGet = (data: { status: number }, options?: RequestOptions) =>
  getRecord<MessageSummary>('/social-web/frontapi/news/summary/get', data, options).then(orNone({ unReadMsgCount: 0 }))
/** The member's conversations with customer service. */
export const listCsRespMsg = (data: Paging & { filters: { partnerid: string } }) =>
  postRecord<{ list?: ServiceReply[] }>('/social-web/frontapi/news/csreply/list', data)
/** Marks a conversation as read, whenever it is opened. */
export const viewCsRespMsg = (data: { cid: Id }) =>
  minRequest.post('/social-web/frontapi/news/csreply/read/update', data, quietly)
/** `isUpdate` marks the messages as read. */
export const msgInfoList = (data: { pageNo: number; pageSize: number; isUpdate: boolean }) =>
  getRecord<{ data?: SystemMessage[]; totalCount: number }>('/social-web/frontapi/news/message/list', data)
/** In which ways the member can be told of an event. */
export const getTemplateList = (data: { nodeCode: string }) =>
  getList<MessageTemplate>('/social-web/frontapi/news/template/list', data)
