/*
 * Puts notes into the shared `minCache`, in the old layout under `unsettled` or the newer one
 * under `unsettledDeeds`, converts them and lets `sendOnce` choose between `send` and `find`.
 */
import { expect, test, vi } from 'vitest'
import { convertFormerUnsettledEntries } from './former-unsettled-entries'
import { minCache } from './min-cache'
import { digest } from './current-user'
import { sendOnce } from './sending'

test('a request that got no response before an update of the app isn’t sent again if it has arrived', async () => {
  minCache.set('ut', 'a')
  const owner = { name: 'first', ut: digest('a') }
  // Has to be there before the conversion, which drops a note whose named owner isn't in this
  // list.
  minCache.set('knownMembers', [owner, { name: 'other', ut: digest('b') }])
  const entry = { place: 'MyCoupon' } as const
  minCache.set('unsettled', { [`first ${digest('coupon 5')}`]: entry, [`other ${digest('coupon 6')}`]: entry })
  convertFormerUnsettledEntries()

  const send = vi.fn(async () => 'sent')
  const sendNamed = (name: string) => sendOnce({ name, send, find: async () => 'found' })
  expect(await sendNamed('coupon 5')).toBe('found')
  expect(await sendNamed('coupon 6')).toBe('sent') // another member has tried that
})

test('a note from an earlier version is recognised by the mobile number, whose stored code is shortened', async () => {
  const mobile = '13800000000'
  const by = { ut: digest('a'), mobile: digest(mobile) }
  minCache.set('unsettledDeeds', [{ name: digest('coupon 7'), by }])
  convertFormerUnsettledEntries()
  // Only the last `mobileCodeLength` characters of the digest are kept.
  expect(JSON.stringify(minCache.get('unsettledDeeds'))).not.toContain(by.mobile)

  // The new `ut` no longer fits the note's digest of 'a', so the shortened code of the mobile
  // number has to identify the member.
  minCache.set('ut', 'b')
  minCache.set('mobile', mobile)
  expect(await sendOnce({ name: 'coupon 7', send: async () => 'sent', find: async () => 'found' })).toBe('found')
})
