/*
 * Serves a member's system messages and the conversations with customer service. Messages are put
 * together for each request from the shop's messages and news of orders, and one stored time per
 * member separates read from unread. Conversations keep a count of their own instead, which a
 * separate request sets to zero. Listing messages marks them as read only if the request asks for
 * it.
 */
import type { MessageSummary, ServiceReply, SystemMessage } from '@/api/message'
import { formatMessageTime } from '@/pages/news/format-message-time'
import { logoPictureUrl } from '../pictures/picture-urls'
import { needsLogin, paginate, refuse, defineServices } from '../service'
import {
  chatPartnerNameOf,
  chats,
  dropRows,
  messages,
  messageReadTimes,
  now,
  orderMessagesOf,
  storeById,
  timeText,
  type Chat,
} from '../world'

/** Returns a conversation as the app lists it. The chat service must have replied in it at least once. */
function conversationRow(chat: Chat): ServiceReply {
  // The assertion holds because the list request below keeps only chats with at least one line
  // that is not the member's own.
  const latest = chat.lines.findLast(({ isOwn }) => !isOwn)!
  const name = chatPartnerNameOf(chat)
  const logoUrl = storeById(chat.storeId)?.logo ?? logoPictureUrl('诺', 'brand')
  return {
    cid: chat.id,
    msg: latest.text,
    params: JSON.stringify({ logoUrl, storeName: name, msgTitle: name }),
    unreadMsgCount: chat.unreadCount,
    createTime: timeText(latest.sentAt),
    agentid: chat.storeId,
    msgTitle: name,
    channelCode: storeById(chat.storeId)?.channelCode,
  }
}

/** Returns a member's messages, newest first: those of the shop, and news of the member's orders. */
function messagesOf(memberId: number) {
  const shopMessages = messages.filter((message) => message.memberId === memberId)
  // The summary relies on this order when it takes the first message as the latest.
  return [...shopMessages, ...orderMessagesOf(memberId)].toSorted((a, b) => b.sentAt - a.sentAt)
}

const readTimeRowOf = (memberId: number) => messageReadTimes.find((reader) => reader.memberId === memberId)

export default defineServices({
  'GET /social-web/frontapi/news/summary/get': needsLogin(({ member }): MessageSummary => {
    const own = messagesOf(member.id)
    const [latest] = own
    // A member who has never read anything gets 0, so all messages count as unread. One sent
    // exactly at the reading time counts as read.
    const readAt = readTimeRowOf(member.id)?.readAt ?? 0
    return {
      unReadMsgCount: own.filter(({ sentAt }) => sentAt > readAt).length,
      msgContent: latest?.content ?? '',
      latestTimeStr: latest ? formatMessageTime(latest.sentAt) : '',
    }
  }),
  'GET /social-web/frontapi/news/message/list': needsLogin(({ member, query }) => {
    const own = messagesOf(member.id)
    if (query.isUpdate === 'true') {
      // The old row must go before the new one is added, because readTimeRowOf returns the first
      // row it finds and would keep giving the old time.
      dropRows(messageReadTimes, (reader) => reader === readTimeRowOf(member.id))
      messageReadTimes.push({ memberId: member.id, readAt: now() })
    }
    const { rows, total } = paginate(own, query)
    const data = rows.map(({ title, content, sentAt }): SystemMessage => ({
      msgTitle: title,
      msgContent: content,
      sendTimeStr: timeText(sentAt).slice(0, 16),
    }))
    return { data, totalCount: total }
  }),

  'POST /social-web/frontapi/news/csreply/list': needsLogin(({ member, body }) => {
    const answered = chats.filter(({ memberId, lines }) => memberId === member.id && lines.some(({ isOwn }) => !isOwn))
    // The order follows the last line of either side, so a member's own question moves a
    // conversation up, although its row still shows the latest reply.
    const latest = answered.toSorted((a, b) => b.lines.at(-1)!.sentAt - a.lines.at(-1)!.sentAt)
    return { list: paginate(latest, body).rows.map(conversationRow) }
  }),

  'POST /social-web/frontapi/news/csreply/read/update': needsLogin(({ member, body }) => {
    // Another member's chat is treated like one that does not exist, so the refusal does not
    // reveal it.
    const chat = chats.find(({ id, memberId }) => id === body.cid && memberId === member.id)
    if (!chat) throw refuse('会话不存在')
    chat.unreadCount = 0
  }),
})
