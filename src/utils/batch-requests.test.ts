/*
 * Moves a fake clock and reads from the calls of `send` which rows went out together.
 */
import { expect, test, vi } from 'vitest'
import { batchRequests } from './batch-requests'

test('the first row is sent at once, and rows that follow quickly are sent together', async () => {
  vi.useFakeTimers()
  const send = vi.fn(async (rows: number[]) => {
    if (rows.includes(4)) throw new Error('refused')
  })
  const add = batchRequests(send, 600)
  await add([1])
  expect(send.mock.calls).toEqual([[[1]]])

  vi.advanceTimersByTime(100)
  const results = Promise.allSettled([add([2, 3]), add([4])])
  // The rows came at 100 ms, so they wait for the remaining 500 ms and leave at 600.
  vi.advanceTimersByTime(400)
  expect(send).toHaveBeenCalledTimes(1)
  vi.advanceTimersByTime(100)
  // Both callers share one promise, so row 4 also fails rows 2 and 3.
  expect((await results).map(({ status }) => status)).toEqual(['rejected', 'rejected'])
  expect(send.mock.lastCall).toEqual([[2, 3, 4]])

  vi.advanceTimersByTime(600)
  await add([5])
  expect(send.mock.lastCall).toEqual([[5]])
})
