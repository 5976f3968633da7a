import { expect, test, vi } from 'vitest'

const kit = vi.hoisted(() => ({ send: vi.fn<() => Promise<object>>() }))
vi.mock('@/kit/http', () => ({ send: kit.send }))

const { getCartAgainUpdate } = await import('./cart')

test.each([undefined, null, '', {}, []])(
  'all goods of an order are in the cart again where the answer is %j',
  async (data) => {
    kit.send.mockResolvedValue({ data: { code: '0', data }, cookies: [], header: {} })
    const place = { latitude: 31, longitude: 121, userAddressId: '' }
    const answer = await getCartAgainUpdate({ businessType: 1, orderCode: 'A1', addAddress: place })
    expect(answer.data).toEqual({ invalidType: 0 })
  },
)
