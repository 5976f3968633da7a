/*
 * Checks `loadOwnCaptain` when the member's status loads but the request for the full record is
 * refused, first without a refusal handler and then with one.
 */
import { expect, test, vi } from 'vitest'
import { noRecordIfRefused } from '@/api/requests'
import { loadOwnCaptain } from './use-captain'

vi.mock('@/shop/people/own-id', () => ({ loadOwnId: async () => 7 }))
vi.mock('@/api/captain', () => ({
  // `isAvailable` is left out so that the record counts as incomplete and the second request is
  // made.
  mineCaptainGet: async () => ({ data: { captain: true, captainInfo: { id: 1, status: 1 } } }),
  captainInfoGet: async () => Promise.reject({ code: '1', message: '系统繁忙' }),
}))

test('a captain can still share purchases if the server refuses their full record', async () => {
  await expect(loadOwnCaptain()).rejects.toMatchObject({ message: '系统繁忙' })
  expect(await loadOwnCaptain(noRecordIfRefused)).toMatchObject({
    data: { captain: true, captainInfo: { status: 1, isAvailable: 1 } },
  })
})
