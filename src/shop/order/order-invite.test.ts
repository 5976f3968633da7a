/*
 * Clicks the invite button of an order and checks that the share request carries the code of its
 * group purchase. The code may come from any of three places in the order, and each row of the
 * test fills just one of them.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import type { OrderRecord } from '@/api/my-order'
import { globalStore } from '@/store'
import OrderButtons from './OrderButtons.vue'

/**
 * The promise never settles, so the flow stops at the request and nothing that follows a response
 * runs.
 */
const shareCreate = vi.hoisted(() => vi.fn(() => new Promise(() => {})))
vi.mock('@/api/share', async (load) => ({ ...(await load<object>()), shareCreate }))
vi.mock('@/api/config', async (load) => ({ ...(await load<object>()), page: async () => ({ data: '{}' }) }))

const operations = { canInviteFriend: { display: true, sort: 1 } }

test.each([
  ['in a list', { orderSourceCode: 'G9' }],
  ['whose group is known', { groupDetail: { code: 'G9' } }],
  ['on its own page', { headerVO: { orderSourceCode: 'G9' } }],
])('the invite button of an order %s shares its group purchase', async (_, fields) => {
  // Without this, the call from the previous row would satisfy the expectation.
  shareCreate.mockClear()
  const order = { orderCode: 'A1', operations, ...fields } as unknown as OrderRecord
  const buttons = mount(OrderButtons, { props: { order }, global: { plugins: [globalStore] } })
  await buttons.get('button').trigger('click')
  // The request may follow the click only after some asynchronous steps, so the check is repeated
  // until it passes.
  await vi.waitFor(() =>
    expect(shareCreate).toHaveBeenLastCalledWith(expect.objectContaining({ type: 57, bizValue: 'G9' })),
  )
  buttons.unmount()
})
