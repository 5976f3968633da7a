/*
 * Checks that a saved checkout is found again only for the same purchase, and that the search for
 * an earlier order ends even if the server stays silent.
 */
import { expect, test, vi } from 'vitest'
import { minRequest } from '@/utils/request/min-request'
import { findEarlierOrder, saveCheckout, savedCheckoutFor, saveSubmittedCheckout } from './earlier-orders'

const pan = { mpList: [{ storeMpId: 1, num: 1 }] }

test('a shopper who sets a pay password during the checkout isn’t asked the same questions again', () => {
  saveCheckout(pan, { sessionId: 'A', skipNoDelivery: true, ignore: true })
  // The clone is another object with the same content, which suffices because purchases are
  // compared as JSON.
  expect(savedCheckoutFor(structuredClone(pan))).toMatchObject({
    sessionId: 'A',
    agreed: { skipNoDelivery: true, ignore: true },
  })
  expect(savedCheckoutFor({ mpList: [{ storeMpId: 1, num: 2 }] })).toEqual({})
})

test('an order whose request never gets a response doesn’t block the next purchase', async () => {
  vi.useFakeTimers()
  vi.spyOn(minRequest, 'post').mockReturnValue(new Promise(() => {}))
  vi.spyOn(minRequest, 'get').mockRejectedValue({ status: 404 })
  saveSubmittedCheckout({ ...pan, sessionId: 'B' }, new Promise(() => {}))
  const earlier = findEarlierOrder({ mpList: [{ storeMpId: 2, num: 1 }] })
  // The search first waits for the submission, which never settles, so the fake clock has to move
  // before the result is awaited.
  await vi.advanceTimersByTimeAsync(40_000)
  // An empty object means that the order's fate is unknown, whereas `undefined` would mean that
  // there is nothing to ask about.
  expect(await earlier).toEqual({})
})
