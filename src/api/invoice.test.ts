/*
 * Loses the response to a replacement request, then checks that it resolves only if the order's
 * list shows a new combination of store, time and title.
 */
import { expect, test, vi } from 'vitest'
import { PhoneError } from '@/kit/failure'
import { minCache } from '@/utils/min-cache'
import { myinvoiceapplyAdd } from './invoice'

/**
 * Hoisted because the `vi.mock` factory runs before ordinary constants are set.
 */
const send = vi.hoisted(() => vi.fn())
vi.mock('@/kit/http', () => ({ send }))

const old = { orderCode: 'A1', storeId: 1, createTime: '2026-03-01 10:00:00', titleName: '小满' }
const timeless = { ...old, createTime: undefined }

// The last case changes only `invoiceStatusStr`, which isn't compared, so the request is rejected.
test.each<[how: string, before: object, after: object[], isFound: boolean]>([
  ['beside the old one', old, [{ ...old, createTime: '2026-03-09 10:00:00' }, old], true],
  ['in its place', old, [{ ...old, titleName: '林小满' }], true],
  ['without a time', timeless, [{ ...timeless, titleName: '林小满' }, timeless], true],
  ['nowhere, though the old one has changed', old, [{ ...old, invoiceStatusStr: '已开票' }], false],
])(
  'after a lost response, the new invoice shows whether its exchange has arrived: it stands %s',
  async (_, before, after, isFound) => {
    vi.spyOn(console, 'error').mockImplementation(() => {})
    minCache.clear()
    let data = [before]
    send.mockImplementation(async ({ url }: { url: string }) => {
      if (!url.includes('apply/add')) return { data: { code: '0', data }, header: {}, cookies: [] }
      // The list changes before the error, as if the request had arrived and only its answer was
      // lost.
      data = after
      throw new PhoneError('request:fail')
    })
    const [{ status }] = await Promise.allSettled([myinvoiceapplyAdd({ orderCode: 'A1' } as never, true)])
    expect(status).toBe(isFound ? 'fulfilled' : 'rejected')
  },
)
