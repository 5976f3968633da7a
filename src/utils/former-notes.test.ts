/*
 * Fills the shared `minCache` with notes, converts them and then calls `sendOnce`. `find` answers
 * 'found' and `send` answers 'sent', so the result tells which of the two was used.
 */
import { expect, test, vi } from 'vitest'
import { takeOverNotes } from './former-notes'
import { minCache } from './min-cache'
import { digest } from './sender'
import { sendOnce } from './sending'

test('what was sent without an answer before an update isn’t sent again after it, but asked about', async () => {
  minCache.set('ut', 'a')
  const owner = { name: 'first', ut: digest('a') }
  minCache.set('knownMembers', [owner, { name: 'other', ut: digest('b') }])
  const note = { place: 'MyCoupon' } as const
  // A key is the owner's name, a space and the digest of the request's name. The conversion splits
  // it at the space and puts the owner's `ut` digest into the note, so the cached `ut` 'a' fits
  // the note of `first` but not that of `other`.
  minCache.set('unsettled', { [`first ${digest('coupon 5')}`]: note, [`other ${digest('coupon 6')}`]: note })
  takeOverNotes()

  const send = vi.fn(async () => 'sent')
  const take = (name: string) => sendOnce({ name, send, find: async () => 'found' })
  expect(await take('coupon 5')).toBe('found')
  expect(await take('coupon 6')).toBe('sent') // another member has tried that
})

test('finds a member’s lost request by the mobile number, whose whole code an earlier version has stored', async () => {
  const mobile = '13800000000'
  const by = { ut: digest('a'), mobile: digest(mobile) }
  minCache.set('unsettledDeeds', [{ name: digest('coupon 7'), by }])
  takeOverNotes()
  expect(JSON.stringify(minCache.get('unsettledDeeds'))).not.toContain(by.mobile)

  minCache.set('ut', 'b')
  minCache.set('mobile', mobile)
  expect(await sendOnce({ name: 'coupon 7', send: async () => 'sent', find: async () => 'found' })).toBe('found')
})
