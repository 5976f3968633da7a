/*
 * Checks which options reach the mocked `minRequest.get` as its third argument when `lotteryGet`
 * is called with an option of the caller's.
 */
import { expect, test, vi } from 'vitest'
import { lotteryGet } from './lottery'

const get = vi.hoisted(() => vi.fn<(url: string, data: object, options: object) => void>())
vi.mock('@/utils/request/min-request', () => ({ minRequest: { get } }))

test('a closed lottery is left to its page, whatever else the caller asks for', () => {
  void lotteryGet({ hermesId: 7 }, { hideErrorMessage: true })
  expect(get.mock.lastCall?.[2]).toEqual({ hideErrorMessage: true, ownCodes: ['050483', '130046'] })
})
