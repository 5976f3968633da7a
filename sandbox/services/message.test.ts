/*
 * Checks system messages and customer service chats, partly through requests and partly by
 * shipping and delivering orders directly in the sandbox's world. Small helpers unwrap the
 * responses, so that the tests compare plain rows and counts. Wherever privacy matters, a second
 * member makes the same request or is the one who asks, and must learn nothing about the first
 * one's orders or chats.
 */
import { expect, it } from 'vitest'
import { logInMember, newShopper } from '../testing'
import {
  findOrStartChat,
  members,
  orderByCode,
  ordersOf,
  orderStatus,
  shipOrder,
  markAllParcelsAsArrived,
} from '../world'

/**
 * This shopper never logs in here. It only sends chat lines, so the chat's own member decides what
 * the answers may tell.
 */
const guest = newShopper()

const loadConversations = async (shopper: typeof guest) =>
  (await shopper.post('/social-web/frontapi/news/csreply/list', { page: 1, limit: 10 })).data.list

/**
 * The flag travels as text because the service compares it with 'true'. By default the list is
 * loaded without marking anything as read.
 */
const loadMessages = async (shopper: typeof guest, isUpdate = false) =>
  (await shopper.get('/social-web/frontapi/news/message/list', { pageSize: 200, isUpdate: String(isUpdate) })).data.data
const loadUnreadCount = async (shopper: typeof guest) =>
  (await shopper.get('/social-web/frontapi/news/summary/get')).data.unReadMsgCount

it('messages count as unread until they are listed for reading', async () => {
  const shopper = await logInMember()
  await loadMessages(shopper)
  expect(await loadUnreadCount(shopper)).toBeGreaterThan(0)
  await loadMessages(shopper, true)
  expect(await loadUnreadCount(shopper)).toBe(0)
})

it('only the buyer gets a message when an order is shipped, delivered or refunded', async () => {
  const [shopper, other] = [await logInMember(), await logInMember('13900000000')]
  // Everything is marked as read first, so that the unread count further down can come only from
  // the messages this test causes.
  await loadMessages(shopper, true)
  const order = ordersOf(members[0].id).find(({ status }) => status === orderStatus.toShip)!
  const [line] = order.lines
  const { name } = line
  order.lines.push({ ...line, id: 1 }) // now the order has the same product on two lines
  const loadLatestMessage = async () => (await loadMessages(shopper))[0]
  shipOrder(order)
  expect(await loadLatestMessage()).toMatchObject({ msgTitle: '订单已发货', msgContent: expect.stringContaining(name) })
  // Splitting at the name gives two pieces only if the name occurs exactly once, although two
  // lines of the order have it.
  expect((await loadLatestMessage()).msgContent.split(name)).toHaveLength(2)
  markAllParcelsAsArrived(order)
  // The newest two messages are searched, so the test does not depend on which of them comes
  // first.
  expect((await loadMessages(shopper)).slice(0, 2).map(({ msgTitle }: any) => msgTitle)).toContain('订单已签收')
  expect(await loadUnreadCount(shopper)).toBeGreaterThan(0)
  expect(JSON.stringify(await loadMessages(other))).not.toContain(name)

  // No step above refunds anything, so this message must come from the data the sandbox starts
  // with.
  const refund = (await loadMessages(shopper)).find(({ msgTitle }: any) => msgTitle === '退款成功')
  expect(refund.msgContent).toMatch(/阳山水蜜桃.*的退款¥\d+\.\d\d已原路退回/)
})

it('only the member can see a conversation with the customer service and mark it as read', async () => {
  const [owner, other] = [await logInMember(), await logInMember('13900000000')]
  const [conversation] = await loadConversations(owner)
  expect(conversation).toMatchObject({ unreadMsgCount: 1 })
  expect(await loadConversations(other)).toEqual([])
  const markAsRead = (shopper: typeof guest) =>
    shopper.post('/social-web/frontapi/news/csreply/read/update', { cid: conversation.cid })
  expect((await markAsRead(other)).code).not.toBe('0')
  // The count must still be 1 here, which shows that the other member's refused request changed
  // nothing.
  expect((await loadConversations(owner))[0].unreadMsgCount).toBe(1)
  await markAsRead(owner)
  expect((await loadConversations(owner))[0].unreadMsgCount).toBe(0)
})

it('the customer service chat gives an order’s status only to its buyer', async () => {
  const [owner, other] = members
  const { code } = ordersOf(owner.id).find(({ status }) => status === orderStatus.cancelled)!
  const askAboutOrder = async (memberId?: number) => {
    const question = { chat: findOrStartChat(0, memberId).id, text: `订单${code}怎么样了` }
    return (await guest.post('/chat-service/line', question)).data
  }
  expect(await askAboutOrder(owner.id)).toContain('已取消')
  expect(await askAboutOrder(other.id)).not.toContain(code)
  // Without a member id the chat belongs to nobody, and the code must stay hidden just as it does
  // from another member.
  expect(await askAboutOrder()).not.toContain(code)

  // This question names no order. The service has to choose one by itself, and it must contain
  // goods of the store whose chat it is.
  const { storeId } = ordersOf(owner.id).find(({ status }) => status === orderStatus.toShip)!
  const question = { chat: findOrStartChat(storeId, owner.id).id, text: '我的订单到哪了' }
  const orderCode = /订单(\d+)/.exec((await guest.post('/chat-service/line', question)).data)![1]
  expect(orderByCode(orderCode)!.parts.map((part) => part.storeId)).toContain(storeId)
})
