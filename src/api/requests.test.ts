/*
 * Checks what the API calls make of a reply whose `data` is filled, missing, empty or of the wrong
 * kind. Only `send` of the HTTP kit is replaced, so the calls run through the helpers of
 * `requests.ts` as in the app. A mocked reply stays in place until the next one is set, so each
 * test sets its own before it calls.
 */
import { expect, test, vi } from 'vitest'

/**
 * `vi.mock` is moved to the top of the module, so its factory can use `kit` only because
 * `vi.hoisted` creates it even earlier.
 */
const kit = vi.hoisted(() => ({ send: vi.fn<() => Promise<object>>() }))
vi.mock('@/kit/http', () => ({ send: kit.send }))

const { page } = await import('./config')
const { levelInfo } = await import('./level')
const { applyList, remitterRecord } = await import('./recharge')
const { accountInfo } = await import('./points')
const { myStationGet } = await import('./station')
const { cartDeleteUpdate, getCartInfoList } = await import('./cart')
const { searchList } = await import('./search')
const { getCartCount } = await import('./cart-count')
const { getStoreDetail } = await import('./store')
const { getEntryTerms } = await import('./common')
const { getPersonalApplyInfo } = await import('./maker')
const { infoUpdate } = await import('./post')

const emptyCart = () => cartDeleteUpdate({ itemIdList: [] })

// Each row holds a name, the call, valid data, the result expected for null, and data of another
// kind. The last must not be empty: `[]` in place of `[5]` would count as no data and give null
// instead of an error.
test.each([
  ['a list', levelInfo, [{ levelName: '银卡' }], [], { levelName: '银卡' }],
  [
    'a page of a list',
    () => applyList({ page: 1, limit: 10, createTimeStart: '', createTimeEnd: '' }),
    [{ id: 1 }],
    [],
    { id: 1 },
  ],
  ['a record', () => remitterRecord({ entityId: 1 }), { remitterBank: '招商银行' }, null, [5]],
  [
    'the member’s pickup stations',
    () => myStationGet({}),
    { historyStations: [{ selfStationId: 1 }] },
    { historyStations: [] },
    [5],
  ],
  ['search results', () => searchList({}), { productList: [{ mpId: 1 }] }, {}, [5]],
  ['the conditions for becoming a maker', getPersonalApplyInfo, { makerCanApply: true }, {}, [5]],
  ['the text of an agreement', () => getEntryTerms({ entryType: 8 }), { title: '须知' }, {}, [5]],
  ['a record with default values', accountInfo, { balanceAmount: 5 }, { balanceAmount: 0 }, [5]],
])(
  'a call that returns %s accepts null, but rejects data of another kind',
  async (_, load: () => unknown, data, none, other) => {
    const mockResponse = (data: unknown) =>
      kit.send.mockResolvedValue({ data: { code: '0', data }, cookies: [], header: {} })
    mockResponse(data)
    await expect(load()).resolves.toEqual({ code: '0', data })
    mockResponse(null)
    await expect(load()).resolves.toEqual({ code: '0', data: none })
    mockResponse(other)
    // The text comes from `throwWrongDataKind`, so an unrelated error doesn't pass the test.
    await expect(load()).rejects.toThrow('another kind')
    await expect(emptyCart()).resolves.toBeTruthy() // the app ignores the data in this response
  },
)

// `{}` isn't a list either, but `createListRequest` looks for empty data before it checks the
// kind, so this gives `[]` and no error.
test.each([undefined, '', {}])('a list is empty if the server sends %j', async (data) => {
  kit.send.mockResolvedValue({ data: { code: '0', data }, cookies: [], header: {} })
  await expect(levelInfo()).resolves.toEqual({ code: '0', data: [] })
})

// `Number` would turn undefined and `{}` into NaN, which is why `getNumber` tests for empty data
// first.
test.each([undefined, null, '', {}])('the cart count is 0 if the server sends %j', async (data) => {
  kit.send.mockResolvedValue({ data: { code: '0', data }, cookies: [], header: {} })
  await expect(getCartCount({ businessType: 1 })).resolves.toEqual({ code: '0', data: 0 })
})

test.each([undefined, null, '', {}])('a store’s details are null if the server sends %j', async (data) => {
  kit.send.mockResolvedValue({ data: { code: '0', data }, cookies: [], header: {} })
  await expect(getStoreDetail({ storeId: 1 })).resolves.toEqual({ code: '0', data: null })
})

test.each([
  ['a text that doesn’t exist', () => page({ key: 'captchas' })],
  ['a changed post that is held for a closer check', () => infoUpdate({ id: 1 } as Parameters<typeof infoUpdate>[0])],
])('an empty record counts as null in the response for %s', async (_, load: () => unknown) => {
  kit.send.mockResolvedValue({ data: { code: '0', data: {} }, cookies: [], header: {} })
  await expect(load()).resolves.toEqual({ code: '0', data: null })
})

// An empty list is accepted in place of a record, while a filled one such as `[5]` is rejected
// above.
test.each([undefined, '', [], {}])('a record is null if the server sends %j', async (data) => {
  kit.send.mockResolvedValue({ data: { code: '0', data }, cookies: [], header: {} })
  await expect(getCartInfoList({ businessType: 1 })).resolves.toEqual({ code: '0', data: null })
})
