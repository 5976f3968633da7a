import { expect, it } from 'vitest'
import { member, newShopper } from '../testing'
import { chatWith, members, ordersOf, orderStatus } from '../world'

const guest = newShopper()

const replies = async (shopper: typeof guest) =>
  (await shopper.post('/social-web/frontapi/news/csreply/list', { page: 1, limit: 10 })).data.list

it('messages count as unread until they are listed for reading', async () => {
  const shopper = await member()
  const unread = async () => (await shopper.get('/social-web/frontapi/news/summary/get')).data.unReadMsgCount
  const list = (isUpdate: string) => shopper.get('/social-web/frontapi/news/message/list', { isUpdate })
  await list('false')
  expect(await unread()).toBe(2)
  await list('true')
  expect(await unread()).toBe(0)
})

it('a conversation stays the member’s own', async () => {
  const [owner, other] = [await member(), await member('13900000000')]
  const [unread] = await replies(owner)
  expect(unread).toMatchObject({ unreadMsgCount: 1 })
  expect(await replies(other)).toEqual([])
  const read = (shopper: typeof guest) =>
    shopper.post('/social-web/frontapi/news/csreply/read/update', { cid: unread.cid })
  expect((await read(other)).code).not.toBe('0')
  expect((await replies(owner))[0].unreadMsgCount).toBe(1)
  await read(owner)
  expect((await replies(owner))[0].unreadMsgCount).toBe(0)
})

it('the chat tells of an order only to who made it', async () => {
  const [owner, other] = members
  const { code } = ordersOf(owner.id).find(({ status }) => status === orderStatus.cancelled)!
  const ask = async (memberId?: number) => {
    const question = { chat: chatWith(0, memberId).id, text: `订单${code}怎么样了` }
    return (await guest.post('/chat-service/line', question)).data
  }
  expect(await ask(owner.id)).toContain('已取消')
  expect(await ask(other.id)).not.toContain(code)
  expect(await ask()).not.toContain(code)
})
