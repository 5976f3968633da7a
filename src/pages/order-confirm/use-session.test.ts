import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { deliveryUpdate } from '@/api/checkout'
import { pageKey } from '@/kit/pages/hooks'
import { createPage } from '@/kit/pages/page'
import { minRequest } from '@/utils/request/min-request'
import { useInvoices } from './use-invoices'
import { useSession, type Session } from './use-session'

/** As it is on a page of its own. */
function openSession() {
  let session!: Session
  const page = createPage({ name: 'OrderConfirm' } as never, {} as never)
  const setup = () => void (session = useSession({ mpList: [{ storeMpId: 1, num: 1 }] }))
  mount({ setup, render: () => null }, { global: { provide: { [pageKey as symbol]: page } } })
  return session
}

test('what was chosen for a store is chosen anew for its new order when the session had ended', async () => {
  let turn = 'A'
  const post = vi.spyOn(minRequest, 'post').mockImplementation(async () => {
    const children = [1, 2].map((storeId) => ({ storeId, orderId: `${turn}${storeId}`, mpList: [] }))
    return { code: '0', data: { sessionId: turn, orderId: turn, children } }
  })
  const session = openSession()
  await session.load()
  await session.change(deliveryUpdate, { code: '25' }, session.info.value!.children![1])
  turn = 'B'
  await session.load()
  const sent = post.mock.calls.filter(([path]) => path.endsWith('/delivery/update')).map(([, data]) => data)
  expect(sent).toMatchObject([
    { sessionId: 'A', orderId: 'A2', code: '25' },
    { sessionId: 'B', orderId: 'B2', code: '25' },
  ])
})

test('an invoice that is refused doesn’t keep the order from being placed', async () => {
  const store = { storeId: 1, orderId: 'A1', mpList: [] }
  const post = vi.spyOn(minRequest, 'post').mockImplementation(async (path) => {
    if (path.endsWith('/invoice/update')) throw { code: '1', message: '暂不支持开票' }
    return { code: '0', data: { sessionId: 'A', orderId: 'A', children: [store] } }
  })
  const session = openSession()
  await session.load()
  const { askInvoice, settleInvoice } = useInvoices(session)
  expect(await askInvoice(session.info.value!.children![0], true)).toBe(false)
  post.mockClear()
  expect(await settleInvoice(session.info.value!.children![0])).toBe(true)
  expect(post).not.toHaveBeenCalled()
})
