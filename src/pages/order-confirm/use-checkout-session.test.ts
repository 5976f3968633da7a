/*
 * Runs the checkout session against a mocked `minRequest.post` and checks which requests follow a
 * failure, a new server session or a deleted address, and what the session then holds. Each test
 * opens a session in a mounted component, loads it, makes choices, and switches the mock's
 * response before the next load or sync. Invoices are tested through `useInvoices` on top of the
 * same session. The spied `post` and `minCache` live outside the sessions, so tests clear recorded
 * calls before the part they check, and delete the location that they have cached.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { watch } from 'vue'
import { addressUpdate, couponUpdate, deliveryUpdate, type CheckoutParams } from '@/api/checkout'
import { pageKey } from '@/kit/pages/hooks'
import { createPage } from '@/kit/pages/page'
import { emptyInvoiceRequest } from '@/shop/invoice/titles'
import { events } from '@/utils/events'
import { minCache } from '@/utils/min-cache'
import { minRequest } from '@/utils/request/min-request'
import { useAddressChoice } from './use-address-choice'
import { useInvoices } from './use-invoices'
import { useCheckoutSession, type CheckoutSession } from './use-checkout-session'

// Returns each place as it is, so the coordinates in the requests are exactly those of the test
// data.
vi.mock('@/api/map', () => ({ withCoordinatesInTime: async (place: object) => place }))

/**
 * Opens a session inside a mounted component, since `usePage` and the `onShow` hook need a page,
 * which is provided here under `pageKey`. `mount` runs `setup` synchronously, so `session` is set
 * when it is returned. The page is added to the session itself, which lets a test emit `show` as
 * if the shopper came back.
 */
function openSession() {
  let session!: CheckoutSession
  const page = createPage({ name: 'OrderConfirm' } as never, {} as never)
  const setup = () => {
    session = useCheckoutSession({ mpList: [{ storeMpId: 1, num: 1 }] })
    useAddressChoice(session)
  }
  mount({ setup, render: () => null }, { global: { provide: { [pageKey as symbol]: page } } })
  return Object.assign(session, { page })
}

const oldAddress = { userAddressId: 7, latitude: 31, longitude: 121 }
const newAddress = { userAddressId: 8, latitude: 30, longitude: 120 }
// The last column is the place that the next load must send. An expired checkout, a changed price,
// an ended login or a lost answer says nothing about the address, so `params` keeps the new one.
// The codes 130191 and 130193 refuse the address, so `handleError` restores the old one. Code 1 is
// unknown, so `sendChange` returns `refused` and `changeDestination` restores it.
test.each([
  ['an expired checkout', { code: '280094' }, newAddress],
  ['a changed price', { code: '130213' }, newAddress],
  ['an ended login', { statusCode: 401 }, newAddress],
  ['a lost answer', new Error(), newAddress],
  ['goods that aren’t sold there', { code: '130191' }, oldAddress],
  ['goods that have run out there', { code: '130193' }, oldAddress],
  ['a refusal of its own', { code: '1' }, oldAddress],
])(
  'if a change of address meets %s, the checkout keeps the new address unless that was refused itself',
  async (_, failure, place) => {
    const post = vi.spyOn(minRequest, 'post').mockImplementation(async (path) => {
      if (path.endsWith('/address/update')) throw failure
      return { code: '0', data: { sessionId: 'A', mpList: [{}] } }
    })
    const session = openSession()
    // The load makes the old address the accepted destination, to which `restoreDestination` can
    // return. Without it, there would be nothing to go back to.
    Object.assign(session.params, oldAddress)
    await session.load()
    await session.changeDestination(addressUpdate, { receiverId: 8 }, newAddress)
    post.mockClear()
    // Reloads only after the ended login, because `handleError` calls `loadOnReturn` just for that
    // refusal.
    session.page.emit('show')
    // If the login has expired, the page's `show` event has already reloaded the checkout.
    if (!('statusCode' in failure)) void session.load()
    // Neither reload is awaited where it starts, so this waits until the queue is empty. The
    // expected array has one entry, so a second load would fail the test, too.
    await session.areAllChangesAccepted()
    expect(post.mock.calls.map(([, data]) => data)).toMatchObject([place])
  },
)

test.each([
  ['far from them', { latitude: 31.3, longitude: 121.5 }, true],
  ['close by', { latitude: 31.231, longitude: 121.469 }, false],
])(
  'the checkout reloads for the address that the service has picked only if that is far from the shopper: %s',
  async (_, point, isFar) => {
    const here = { latitude: 31.23, longitude: 121.47 }
    // This location has no id, so `loadForPlace` sends coordinates without an address id, and the
    // service picks the address.
    minCache.set('location', here)
    const data = { sessionId: 'A', mpList: [{}], receiveAddress: { id: 7, ...point } }
    const post = vi.spyOn(minRequest, 'post').mockResolvedValue({ code: '0', data })
    post.mockClear()
    const session = openSession()
    const shownCheckouts: unknown[] = []
    // With `sync`, the watcher records each value of `info`. A batched watcher could miss a first
    // sum that is replaced at once.
    watch(session.info, (info) => shownCheckouts.push(info), { flush: 'sync' })
    await session.loadForPlace()
    expect(shownCheckouts, 'one sum is shown').toHaveLength(1)
    expect(post.mock.calls.map(([, data]) => data)).toMatchObject([
      here,
      ...(isFar ? [{ userAddressId: 7, ...point }] : []),
    ])
    minCache.delete('location')
  },
)

test('if the next checkout refuses a newly chosen address, the old one is used again', async () => {
  const responses: unknown[] = [{ code: '280094' }, { code: '130191' }]
  const post = vi.spyOn(minRequest, 'post').mockResolvedValue({ code: '0', data: { sessionId: 'A', mpList: [{}] } })
  const session = openSession()
  Object.assign(session.params, oldAddress)
  await session.load()
  // Queued only after the first load, so that the expired checkout meets the change of address and
  // the refusal of the address meets the second load. The first failure leaves the new address in
  // `params` but not in `acceptedDestination`, which is why the old one can still be restored.
  for (const response of responses) post.mockRejectedValueOnce(response)
  await session.changeDestination(addressUpdate, { receiverId: 8 }, newAddress)
  await session.load()
  expect(session.params).toMatchObject(oldAddress)
})

/**
 * Only `here` lacks an id. The ids 8 and 9 let `restoreDestination` tell whether the cached area
 * is still the one that was sent.
 */
const [here, elsewhere, home] = [{ regionCode: 110105 }, { id: 8, regionCode: 540102 }, { id: 9, regionCode: 330106 }]
test.each([
  ['can’t have the goods', '130191', elsewhere, here],
  ['is refused in words', '1', elsewhere, here],
  ['isn’t what stands in the way', '130210', elsewhere, elsewhere],
  ['was left for another meanwhile', '130191', home, home],
])(
  'a refused first checkout changes the place back only if the place is the reason: a place that %s',
  async (_, code, place, expectedPlace) => {
    // Has to be cached before the session opens, since the session takes its first accepted
    // destination from the area at that moment.
    minCache.set('location', here)
    const session = openSession()
    vi.spyOn(minRequest, 'post').mockRejectedValue({ code })
    minCache.set('location', elsewhere)
    const load = session.loadForPlace()
    // `loadForPlace` has already taken the id 8, but no response has come yet. With `home`, the
    // cached id is 9 and no longer matches, so the refusal must not overwrite the newer area. In
    // the other rows, this changes nothing.
    minCache.set('location', place)
    await load
    expect(minCache.get('location')).toBe(expectedPlace)
    minCache.delete('location')
  },
)

test('a deleted delivery address disappears from the checkout, even if a late response still contains it', async () => {
  const response = { code: '0', data: { sessionId: 'A', mpList: [{}], receiveAddress: { id: 7 } } }
  const post = vi.spyOn(minRequest, 'post').mockResolvedValue(response)
  const session = openSession()
  await session.load()
  // Not awaited, so its response, which still contains address 7, arrives after the deletion. The
  // removal waits its turn behind this change and therefore has the last word.
  void session.change(couponUpdate, { userCouponIdList: [] })
  events.emit('deleted', { kind: 'address', id: 7 })
  await session.areAllChangesAccepted()
  post.mockReset().mockResolvedValue({ code: '0', data: { sessionId: 'A', mpList: [{}] } })
  session.page.emit('show')
  await session.areAllChangesAccepted()
  expect(post.mock.calls.map(([, data]) => (data as CheckoutParams).userAddressId)).toEqual([undefined])
  expect(session.info.value!.receiveAddress).toBeUndefined()
})

test('if the checkout’s session has expired, the chosen delivery mode is sent again for the same store and address', async () => {
  let sessionId = 'A'
  const post = vi.spyOn(minRequest, 'post').mockImplementation(async () => {
    // The order id of a store's part contains the session, so store 2 is `A2` at first and `B2`
    // later. A repeated choice has to look up the new id instead of keeping the old one.
    const children = [1, 2].map((storeId) => ({ storeId, orderId: `${sessionId}${storeId}`, mpList: [] }))
    const receiveAddress = { detailAddress: '世纪大道100号' } // services may leave out the id of the address
    return { code: '0', data: { sessionId, orderId: sessionId, children, receiveAddress } }
  })
  const session = openSession()
  session.params.userAddressId = 7
  await session.load()
  await session.change(deliveryUpdate, { code: '25' }, session.info.value!.children![1])
  sessionId = 'B'
  await session.load()
  const sent = post.mock.calls.filter(([path]) => path.endsWith('/delivery/update')).map(([, data]) => data)
  expect(sent).toMatchObject([
    { sessionId: 'A', orderId: 'A2', code: '25', userAddressId: 7 },
    { sessionId: 'B', orderId: 'B2', code: '25', userAddressId: 7 },
  ])
})

test('the delivery mode chosen for a store isn’t sent for another one after the store has left the checkout', async () => {
  // The number of stores serves as the session id, so the departure of a store also starts a new
  // session, from `2` to `1`. Both choices are then repeated, but `sendChange` finds no part for 乙
  // and returns without a request. That leaves three requests in all.
  let storeNames = ['甲', '乙']
  const post = vi.spyOn(minRequest, 'post').mockImplementation(async () => {
    const children = storeNames.map((storeName) => ({
      storeName,
      orderId: `${storeNames.length}${storeName}`,
      mpList: [],
    }))
    return { code: '0', data: { sessionId: `${storeNames.length}`, children } }
  })
  post.mockClear()
  const session = openSession()
  await session.load()
  for (const store of session.info.value!.children!) await session.change(deliveryUpdate, { code: '25' }, store)
  storeNames = ['甲']
  await session.load()
  const sent = post.mock.calls.filter(([path]) => path.endsWith('/delivery/update')).map(([, data]) => data)
  expect(sent).toMatchObject([{ orderId: '2甲' }, { orderId: '2乙' }, { orderId: '1甲' }])
})

// In the first two rows, the failure meets the first invoice request, and the session stays `A`,
// so the load repeats no choices. In the third row, the first request succeeds, and it is the one
// sent during the load of session `B` that gets no response.
test.each([
  ['was refused isn’t sent again', { code: '1' }, 'A', undefined],
  ['got no response is cancelled, since the checkout doesn’t show it', {}, 'A', { checked: 0 }],
  ['got no response in a new session is sent again', undefined, 'B', { checked: 1, sessionId: 'B', orderId: 'B1' }],
])('before the order is placed, an invoice request that %s', async (_, failure, nextSession, sentInvoice) => {
  vi.useFakeTimers()
  let [session, invoiceFailure]: [string, unknown] = ['A', failure]
  const post = vi.spyOn(minRequest, 'post').mockImplementation(async (path) => {
    // An unrelated choice is refused just before the invoice request. `syncInvoice` must still
    // return true, since it is about the invoice alone.
    if (path.endsWith('/delivery/update')) throw { code: '2' }
    if (path.endsWith('/invoice/update') && invoiceFailure) throw invoiceFailure
    const store = { storeId: 1, orderId: `${session}1`, invoiceConfigVO: { isInvoice: 1 } }
    return { code: '0', data: { sessionId: session, orderId: session, children: [store] } }
  })
  const checkout = openSession()
  await checkout.load()
  // Read anew each time, since a load replaces `info`, and an older store object would carry the
  // order id of the former session.
  const store = () => checkout.info.value!.children![0]
  const { requestInvoice, syncInvoice } = useInvoices(checkout)
  void checkout.change(deliveryUpdate, { code: '25' })
  void requestInvoice(store(), true)
  await vi.runAllTimersAsync()

  session = nextSession
  invoiceFailure = {}
  void checkout.load()
  await vi.runAllTimersAsync()
  invoiceFailure = undefined
  post.mockClear()
  expect(await syncInvoice(store())).toBe(true)
  expect(post.mock.calls.map(([, data]) => data)).toMatchObject(sentInvoice ? [sentInvoice] : [])
  vi.useRealTimers()
})

test.each([
  ['is refused is shown no more, and holds up no order', { code: '1' }, true, false],
  ['meets a checkout that has expired waits for the next one', { code: '280094' }, false, true],
  ['meets a login that has ended waits for the next one', { statusCode: 401 }, false, true],
  ['gets lost stays, and is sent again', {}, false, true],
])('an invoice request that was restored after a reload and %s', async (_, failure, isSettled, isShown) => {
  vi.useFakeTimers()
  const store = { key: '1', orderId: 'A1', mpList: [], deliveryMode: {}, invoiceConfigVO: { isInvoice: 1 } }
  const post = vi.spyOn(minRequest, 'post').mockRejectedValue(failure)
  // The restored request is stored under the key 1, which matches the `key` of the store above. No
  // checkout has been loaded, so `sendChange` doesn't look for the store's part in it.
  const { invoiceOf, syncInvoice } = useInvoices(openSession(), { 1: emptyInvoiceRequest() })
  const firstSync = syncInvoice(store)
  await vi.runAllTimersAsync()
  // The first value tells whether the order may go ahead, the second whether the request is still
  // shown. A refusal settles the matter, while the other failures keep the request for the next
  // sync.
  expect([await firstSync, !!invoiceOf(store)]).toEqual([isSettled, isShown])

  post.mockReset().mockResolvedValue({ code: '0', data: undefined })
  expect(await syncInvoice(store)).toBe(true)
  expect(post.mock.calls.map(([, data]) => data)).toMatchObject(isShown ? [{ checked: 1 }] : [])
  vi.useRealTimers()
})

test('a paper invoice is sent to the delivery address, even if this is corrected later', async () => {
  let detailAddress = '世纪大道100号'
  const post = vi.spyOn(minRequest, 'post').mockImplementation(async () => {
    const children = [{ storeId: 1, orderId: 'A1', invoiceConfigVO: { isInvoice: 1 } }]
    return { code: '0', data: { sessionId: 'A', orderId: 'A', children, receiveAddress: { detailAddress } } }
  })
  const checkout = openSession()
  await checkout.load()
  const store = checkout.info.value!.children![0]
  const { requestInvoice, syncInvoice } = useInvoices(checkout)
  post.mockClear()
  await requestInvoice(store, true, { ...emptyInvoiceRequest(), invoiceMode: 2 })
  // Adds no second request, since the address is still the same: only two are expected in all, one
  // for each address. The session id doesn't change either, so the later request comes from the
  // sync and not from repeated choices.
  await syncInvoice(store)
  detailAddress = '世纪大道200号'
  await checkout.load()
  await syncInvoice(store)
  const sentInvoices = post.mock.calls.filter(([path]) => path.endsWith('/invoice/update')).map(([, data]) => data)
  expect(sentInvoices).toMatchObject([
    { goodReceiverAddress: '世纪大道100号' },
    { goodReceiverAddress: '世纪大道200号' },
  ])
})

// The number tells how many of the two changes are made before the tap. In the last row, the
// refused change joins the queue while `areAllChangesAccepted` is already waiting, and its loop
// goes on until that one has ended, too.
test.each([
  ['before another one is accepted', ['refused', 'taken'], 2],
  ['after another one was accepted', ['taken', 'refused'], 2],
  ['although it was made after the tap', ['taken', 'refused'], 1],
])('the order isn’t placed if a choice in the checkout is refused %s', async (_, outcomes, madeBeforeTap) => {
  // `mpList` makes the response complete. Without it, an accepted change would request the
  // checkout again and use up the outcome meant for the next change.
  const response = { code: '0', data: { sessionId: 'A', mpList: [{}] } }
  const post = vi.spyOn(minRequest, 'post').mockResolvedValue(response)
  const session = openSession()
  await session.load()
  for (const outcome of outcomes)
    post.mockImplementationOnce(async () => (outcome === 'taken' ? response : Promise.reject({ code: '1' })))
  const changeCoupons = () => void session.change(couponUpdate, { userCouponIdList: [] })
  outcomes.slice(0, madeBeforeTap).forEach(changeCoupons)
  const areAccepted = session.areAllChangesAccepted()
  outcomes.slice(madeBeforeTap).forEach(changeCoupons)
  expect(await areAccepted).toBe(false)
  // The count of failures now starts from the earlier refusal, so an old refusal doesn't block the
  // order for good.
  expect(await session.areAllChangesAccepted(), 'at the next tap').toBe(true)
})
