import { withDefaults } from '@/utils/with-defaults'
import type { JsonText } from '@/utils/request/json-text'
import { minRequest } from '@/utils/request/min-request'
import { getList, getRecord, postRecord } from './requests'
import type { CodeOf, Id, Paging } from './types'

export interface MessageSummary {
  unReadMsgCount: number
  /** Text of the latest message, which may contain HTML. */
  msgContent?: string
  latestTimeStr?: string
}

/** A conversation with customer service. */
export interface ServiceReply {
  cid: Id
  /** Latest reply of customer service, which may contain HTML. */
  msg?: string
  params?: JsonText<{ storeName?: string; msgTitle?: string; logoUrl?: string }>
  unreadMsgCount: number
  createTime?: string
  /** Id by which the chat opens this conversation. */
  agentid?: Id
  /** Title of the conversation. Passed on to the chat when it opens. */
  msgTitle?: string
  /** Sales channel of the conversation. Passed on to the chat when it opens. */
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

/** Returns the latest message from the platform, and the number of unread ones. */
export const msgSummaryGet = () =>
  getRecord<MessageSummary>('/social-web/frontapi/news/summary/get', { status: 1 }).then(
    withDefaults({ unReadMsgCount: 0 }),
  )
/** Returns the member's conversations with customer service. `partnerid` is the token of the login (`ut`). */
export const listCsRespMsg = (data: Paging & { filters: { partnerid: string } }) =>
  postRecord<{ list?: ServiceReply[] }>('/social-web/frontapi/news/csreply/list', data)
/**
 * Marks a conversation with customer service as read. Called when the member opens a conversation with unread messages.
 */
export const viewCsRespMsg = (data: { cid: Id }) =>
  minRequest.post('/social-web/frontapi/news/csreply/read/update', data)
/**
 * Returns the messages from the platform, latest first. `isUpdate` marks all messages as read, also those on other
 * pages. `totalCount` is the number of all messages, read or not.
 */
export const msgInfoList = (data: { pageNo: number; pageSize: number; isUpdate: boolean }) =>
  getRecord<{ data?: SystemMessage[]; totalCount: number }>('/social-web/frontapi/news/message/list', data)
/**
 * Returns the ways to notify members that a product is in stock again. If `canSend` is 0 in the first two rows, members
 * can't ask for a notification, whatever further rows say.
 */
export const getTemplateList = (data: { nodeCode: 'ARRIVAL_NOTICE' }) =>
  getList<MessageTemplate>('/social-web/frontapi/news/template/list', data)
