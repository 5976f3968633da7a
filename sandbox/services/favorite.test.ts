/*
 * Exercises favourites and footprints through the same service calls that the app makes, as a
 * logged-in member and as a guest. The tests change something with a POST and then read it back
 * from several lists, because the same fact is shown in more than one place. Expected numbers are
 * relative to a value read beforehand, so they don't depend on the starting data.
 */
import { expect, it } from 'vitest'
import { logInMember, newShopper, type Shopper } from '../testing'

const guest = newShopper()

const crm = '/crm-web/frontapi/member'
const loadFavoriteStores = async (shopper: Shopper, query = {}) =>
  (await shopper.get(`${crm}/favorite/store/list`, { page: 1, limit: 10, ...query })).data

it('the search, the store’s page and the followed stores show the same number of followers', async () => {
  const shopper = await logInMember()
  const storeId = 1005
  const loadShownFollowers = async () => {
    const [found] = (await shopper.post('/search/frontapi/store/list', { storeId })).data.dataList
    const own = (await shopper.get('/membra-web/frontapi/store/home/info/get', { storeId })).data
    const [favorite] = (await loadFavoriteStores(shopper)).filter(
      (store: { storeId: number }) => store.storeId === storeId,
    )
    // A missing row stays `undefined` instead of throwing, which is how a store that is not
    // followed appears in the third place.
    return [found, own, favorite].map((row) => row && [row.favoriteNum, row.isFavorite])
  }
  // The count comes from the search row. If it were 8, the three places would read [8, 0], [8, 0]
  // and `undefined` before following, and [9, 1] three times after it.
  const [[count]] = await loadShownFollowers()
  expect(await loadShownFollowers()).toEqual([[count, 0], [count, 0], undefined])

  await shopper.post(`${crm}/favorite/store/add`, { entityId: storeId })
  expect(await loadShownFollowers()).toEqual(Array(3).fill([count + 1, 1]))
  // The follower count is shared by all viewers, but the flag belongs to the one who asks, so the
  // guest sees the new count with `isFavorite` 0.
  expect((await guest.get('/membra-web/frontapi/store/home/info/get', { storeId })).data).toMatchObject({
    favoriteNum: count + 1,
    isFavorite: 0,
  })
})

it('a pinned store moves to the top of the followed stores, even from a later page', async () => {
  const shopper = await logInMember()
  for (const entityId of [1001, 1003, 1004]) await shopper.post(`${crm}/favorite/store/add`, { entityId })
  // The list starts with the latest favourite, so its last row is the one that pinning has to move
  // furthest.
  const last = (await loadFavoriteStores(shopper)).at(-1).storeId
  await shopper.post(`${crm}/favorite/store/special/add`, { entityId: last })
  // With one row a page, the pinned store can appear here only if the rows are sorted before the
  // page is cut.
  expect(await loadFavoriteStores(shopper, { limit: 1 })).toMatchObject([{ storeId: last, isSpecialFocus: 1 }])
})

it('viewing a product twice leaves one footprint, and the counts of footprints and favourites rise at once', async () => {
  const shopper = await logInMember()
  const loadFavoriteCounts = async () => (await shopper.get(`${crm}/favorite/count/get`)).data
  const { data: goods } = await guest.get('/search/frontapi/search/list', { keyword: '咖啡', pageSize: 1 })
  const [{ mpId }] = goods.productList
  const before = await loadFavoriteCounts()
  // The same product and business type are sent twice, yet `footStepCount` may rise by only one.
  for (const businessType of [0, 0])
    await shopper.post('/crm-web/frontapi/myfootprint/browse/add', { mpId, businessType })
  await shopper.post(`${crm}/favorite/product/add`, { entityId: mpId })

  const { data: seen } = await shopper.get('/crm-web/frontapi/myfootprint/browse/list', { page: 1, limit: 100 })
  expect(seen.filter((row: { parentId: number }) => row.parentId === mpId)).toHaveLength(1)
  // The latest footprint comes first in the list.
  expect(seen[0]).toMatchObject({ parentId: mpId, businessType: 0 })
  expect(await loadFavoriteCounts()).toMatchObject({
    productCount: before.productCount + 1,
    footStepCount: before.footStepCount + 1,
  })
  const { data: favoriteProducts } = await shopper.get(`${crm}/favorite/product/list`, { page: 1, limit: 10 })
  expect(favoriteProducts[0]).toMatchObject({ mpId, mpStatus: 0 })
})
