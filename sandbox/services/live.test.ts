/*
 * Exercises the sandbox's live-stream endpoints as guests and as members: order, paging and search
 * of the room list, rooms of followed hosts, reminders for an announced live, and prices on a
 * product page's live card. Most expectations compare one endpoint with another, so a rule that
 * changes in only one place makes them fail. Some steps reach behind the endpoints, either through
 * a control route of the sandbox or by editing `liveRooms` directly.
 */
import { expect, it } from 'vitest'
import { mainPriceOf } from '@/utils/goods-price'
import { app } from '../app'
import { logInOrRegister, logInMember, newShopper, origin, type Shopper } from '../testing'
import { isOnAir, liveRooms, exampleProductIds } from '../world'

const area = '/live-web/frontapi/livearea'
const loadLiveRooms = async (shopper: Shopper, list: string, query = {}) =>
  (await shopper.get(`${area}/${list}/list`, { page: 1, limit: 100, ...query })).data as any[]

it('the live square lists running rooms before ended ones, and finds them by host, store or title', async () => {
  const guest = newShopper()
  const all = await loadLiveRooms(guest, 'square')
  const states = all.map(({ status }) => status)
  // Running is 2 and ended is 3, so ascending statuses mean that no ended room stands before a
  // running one.
  expect(states).toEqual(states.toSorted())
  expect(new Set(states)).toEqual(new Set([2, 3]))
  // Two pages of 10 must join into the first 20 rows of the long list, which fails if rows are
  // skipped, repeated or ordered differently between requests.
  const pages = [1, 2].map((page) => loadLiveRooms(guest, 'square', { page, limit: 10 }))
  expect((await Promise.all(pages)).flat()).toEqual(all.slice(0, 20))

  // Only the first term is part of the title. The other two have to find the same room through its
  // host or store.
  for (const name of ['草莓大棚', '山里的桃子', '果园里鲜果']) {
    const found = await loadLiveRooms(guest, 'square', { name })
    expect(found.map(({ title }) => title)).toContain('草莓大棚一日游')
    expect(found.length).toBeLessThan(all.length)
  }
})

it('members see the live rooms of hosts as long as they follow them, and guests see none', async () => {
  const shopper = await logInOrRegister('13711110011')
  const [{ id: liveId }] = await loadLiveRooms(shopper, 'square')
  // Rows of the list carry no host id, so it comes from the room's details.
  const { userId } = (await shopper.get('/live-web/frontapi/livestream/live/info/get', { liveId })).data
  const changeFollowing = (action: string) =>
    shopper.post(`/membra-web/frontapi/common/follow/${action}`, { followUserId: userId })
  expect(await loadLiveRooms(shopper, 'follow')).toEqual([])
  await changeFollowing('add')
  expect(await loadLiveRooms(shopper, 'follow')).toContainEqual(expect.objectContaining({ id: liveId }))
  expect(await loadLiveRooms(newShopper(), 'follow')).toEqual([])
  await changeFollowing('delete')
  expect(await loadLiveRooms(shopper, 'follow')).toEqual([])
})

it('a reminder for an announced live counts only once, and can’t be set after the live has started', async () => {
  const shopper = await logInMember()
  const storeId = 1001
  const loadTrailer = async () =>
    (await shopper.get('/live-web/frontapi/productdetail/store/live/get', { storeId })).data.trailer
  const refId = (await loadTrailer()).liveId
  // Gives undefined once the room has left the list of announced lives, which the end of this test
  // relies on.
  const loadPreview = async () => (await loadLiveRooms(shopper, 'predict')).find(({ id }) => id === refId)
  const setReminder = (subscribe: boolean) => shopper.post(`${area}/subscribe/update`, { refId, subscribe })
  const { subscribeNum } = await loadPreview()

  // The second call replaces the first reminder, so the count rises by one and not by two.
  await setReminder(true)
  await setReminder(true)
  expect(await loadPreview()).toMatchObject({ subscribe: 1, subscribeNum: subscribeNum + 1 })
  expect(await loadTrailer()).toMatchObject({ isSubscribed: 1 })
  // This older pair of paths names the room `liveId` instead of `refId` but changes the same
  // reminders.
  await shopper.post('/live-web/frontapi/common/subscribe/delete', { liveId: refId })
  expect(await loadPreview()).toMatchObject({ subscribe: 0, subscribeNum })
  await shopper.post('/live-web/frontapi/common/subscribe/add', { liveId: refId })
  expect(await loadPreview()).toMatchObject({ subscribe: 1 })
  await setReminder(false)
  expect(await loadTrailer()).toMatchObject({ isSubscribed: 0 })

  await app.request(`${origin}/sandbox/lives/${refId}/${encodeURIComponent('开播')}`, { method: 'POST' })
  expect(await loadPreview()).toBeUndefined()
  expect(await loadLiveRooms(shopper, 'square')).toContainEqual(expect.objectContaining({ id: refId, status: 2 }))
  // A member is refused because the live has started, while a guest fails earlier, at the login
  // check, with another code.
  expect(await setReminder(true)).toMatchObject({ code: '1' })
  expect((await newShopper().post(`${area}/subscribe/update`, { refId, subscribe: true })).code).toBe('99')
})

it('the live card on a product page shows the prices of the shopper’s region', async () => {
  const { storeId, productIds } = liveRooms.find(isOnAir)!
  // The card shows two products only, so the group-buying one is put in second place. Editing the
  // shared array makes the service see it.
  productIds.splice(1, 0, exampleProductIds.groupBuying())
  const place = { areaCode: 510104 }
  const { progressProducts } = (
    await newShopper().get('/live-web/frontapi/productdetail/store/live/get', { storeId, ...place })
  ).data
  const ids = productIds.slice(0, 2).join()
  const rows = (await newShopper().get('/social-web/frontapi/searchresult/mp/pricestock/list', { ids, ...place })).data
  expect(progressProducts.map(({ price }: any) => price)).toEqual(rows.map(mainPriceOf))
})
