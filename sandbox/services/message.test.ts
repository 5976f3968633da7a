import { expect, it } from 'vitest'
import { member, newShopper } from '../testing'
import { chatWith, members, orderOf, ordersOf, orderStatus, shipOrder, signParcels } from '../world'

const guest = newShopper()

const loadConversations = async (shopper: typeof guest) =>
  (await shopper.post('/social-web/frontapi/news/csreply/list', { page: 1, limit: 10 })).data.list

const news = async (shopper: typeof guest, isUpdate = false) =>
  (await shopper.get('/social-web/frontapi/news/message/list', { pageSize: 200, isUpdate: String(isUpdate) })).data.data
const unread = async (shopper: typeof guest) =>
  (await shopper.get('/social-web/frontapi/news/summary/get')).data.unReadMsgCount

it('messages count as unread until they are listed for reading', async () => {
  const shopper = await member()
  await news(shopper)
  expect(await unread(shopper)).toBeGreaterThan(0)
  await news(shopper, true)
  expect(await unread(shopper)).toBe(0)
})

it('only the buyer gets a message when an order is shipped, delivered or refunded', async () => {
  const [shopper, other] = [await member(), await member('13900000000')]
  await news(shopper, true)
  const order = ordersOf(members[0].id).find(({ status }) => status === orderStatus.toShip)!
  const [line] = order.lines
  const { name } = line
  order.lines.push({ ...line, id: 1 }) // the same product on two lines
  const latest = async () => (await news(shopper))[0]
  shipOrder(order)
  expect(await latest()).toMatchObject({ msgTitle: '订单已发货', msgContent: expect.stringContaining(name) })
  expect((await latest()).msgContent.split(name)).toHaveLength(2)
  signParcels(order)
  expect((await news(shopper)).slice(0, 2).map(({ msgTitle }: any) => msgTitle)).toContain('订单已签收')
  expect(await unread(shopper)).toBeGreaterThan(0)
  expect(JSON.stringify(await news(other))).not.toContain(name)

  const refund = (await news(shopper)).find(({ msgTitle }: any) => msgTitle === '退款成功')
  expect(refund.msgContent).toMatch(/阳山水蜜桃.*的退款¥\d+\.\d\d已原路退回/)
})

it('only the member can see a conversation with the customer service and mark it as read', async () => {
  const [owner, other] = [await member(), await member('13900000000')]
  const [unread] = await loadConversations(owner)
  expect(unread).toMatchObject({ unreadMsgCount: 1 })
  expect(await loadConversations(other)).toEqual([])
  const read = (shopper: typeof guest) =>
    shopper.post('/social-web/frontapi/news/csreply/read/update', { cid: unread.cid })
  expect((await read(other)).code).not.toBe('0')
  expect((await loadConversations(owner))[0].unreadMsgCount).toBe(1)
  await read(owner)
  expect((await loadConversations(owner))[0].unreadMsgCount).toBe(0)
})

it('the customer service chat gives an order’s status only to its buyer', async () => {
  const [owner, other] = members
  const { code } = ordersOf(owner.id).find(({ status }) => status === orderStatus.cancelled)!
  const ask = async (memberId?: number) => {
    const question = { chat: chatWith(0, memberId).id, text: `订单${code}怎么样了` }
    return (await guest.post('/chat-service/line', question)).data
  }
  expect(await ask(owner.id)).toContain('已取消')
  expect(await ask(other.id)).not.toContain(code)
  expect(await ask()).not.toContain(code)

  const { storeId } = ordersOf(owner.id).find(({ status }) => status === orderStatus.toShip)!
  const question = { chat: chatWith(storeId, owner.id).id, text: '我的订单到哪了' }
  const orderCode = /订单(\d+)/.exec((await guest.post('/chat-service/line', question)).data)![1]
  expect(orderOf(orderCode)!.parts.map((part) => part.storeId)).toContain(storeId)
})
