/*
 * Counts the loads over two visits to the home page, first with data saving on, then off.
 */
import { expect, test, vi } from 'vitest'
import { fetchLikelyPages } from './load'

const load = vi.hoisted(() => vi.fn(async () => ({ default: {} })))
vi.mock('./router', () => ({ allPageRecords: async () => [{ isLikely: true, load }, { load }] }))

vi.useFakeTimers()

test('likely pages are fetched ahead, but not on a phone that saves data', async () => {
  const connection = { saveData: true }
  vi.stubGlobal('navigator', { connection })
  const visitHome = async () => {
    fetchLikelyPages()
    await vi.runAllTimersAsync()
  }
  await visitHome()
  expect(load).not.toHaveBeenCalled()
  // The refused visit returned before setting `hasFetched`, so this one still loads, but only the
  // `isLikely` record.
  connection.saveData = false
  await visitHome()
  expect(load).toHaveBeenCalledOnce()
})
