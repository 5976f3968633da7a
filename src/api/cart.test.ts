/*
 * Replaces the app's HTTP `send` with a mock, so that the real cart calls run against replies set
 * in each test and their urls can be checked.
 */
import { expect, test, vi } from 'vitest'

/**
 * `vi.mock` is hoisted above ordinary declarations, so its factory needs a mock made in
 * `vi.hoisted`.
 */
const kit = vi.hoisted(() => ({ send: vi.fn<(call: { url: string }) => Promise<object>>() }))
vi.mock('@/kit/http', () => ({ send: kit.send }))

const { getCartAgainUpdate } = await import('./cart')
const { getCartCount } = await import('./cart-count')

test.each([undefined, null, '', {}, []])(
  'adding an order’s goods to the cart again reports no missing goods if the server sends %j',
  async (data) => {
    kit.send.mockResolvedValue({ data: { code: '0', data }, cookies: [], header: {} })
    const place = { latitude: 31, longitude: 121, userAddressId: '' }
    const response = await getCartAgainUpdate({ businessType: 1, orderCode: 'A1', addAddress: place })
    // Spreading any of these values adds no fields, so the default `invalidType` 0 (`all`)
    // remains.
    expect(response.data).toEqual({ invalidType: 0 })
  },
)

/**
 * The app compares the number of pieces before and after an addition to find out whether a request without a response
 * has succeeded.
 */
test.each([
  [{ businessType: 2, refId: 2201, subType: 2901 } as const, false],
  [{ businessType: 5, refId: 1001 } as const, true],
])('the cart count isn’t limited to one promotion, but to one store: %j', async (cart, namesOne) => {
  kit.send.mockResolvedValue({ data: { code: '0', data: 3 }, cookies: [], header: {} })
  await getCartCount(cart)
  // `wholeCartKeyOf` drops `refId` 2201 for type 2, keeps 1001 for type 5, and never passes on
  // `subType`.
  expect(/refId|subType/.test(kit.send.mock.lastCall![0].url)).toBe(namesOne)
})
