/*
 * Checks from which field `getProductSkuList` fills in a missing `skuId`, using rows in which the
 * other ids differ from the expected 7.
 */
import { expect, test, vi } from 'vitest'
import { getProductSkuList } from './product'

const get = vi.hoisted(() => vi.fn())
vi.mock('@/utils/request/min-request', () => ({ minRequest: { get } }))

test.each([
  ['its own id', { skuId: 7, mpId: 8 }, 7],
  ['`mpId`', { mpId: 7 }, 7],
  ['the third id, beside that of the series', { mpId: '1', serialProductVO: { merchantProductId: 7 } }, 7],
])('getProductSkuList takes the skuId of a variant from %s', async (_, row, skuId) => {
  // The 9 is a decoy that the first two rows must ignore; the third row overwrites it with 7.
  get.mockResolvedValue({ code: '0', data: [{ serialProductVO: { merchantProductId: 9 }, ...row }] })
  expect((await getProductSkuList({ ids: [1] })).data).toMatchObject([{ skuId }])
})

test('getProductSkuList finds the skuId even if the variant was requested by its `mpId`', async () => {
  const series = { mpId: 1, serialProductVO: { typeOfProduct: 3 } }
  // Without the series row, `ids[0]` would count as the series, and the variant would get 9.
  get.mockResolvedValue({ code: '0', data: [series, { mpId: 7, serialProductVO: { merchantProductId: 9 } }] })
  expect((await getProductSkuList({ ids: [7] })).data[1].skuId).toBe(7)
})
