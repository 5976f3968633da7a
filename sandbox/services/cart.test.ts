// @vitest-environment node
import { expect, test } from 'vitest'
import { newShopper } from '../testing'
import { nearbyProducts, storeOf } from '../world'

const list = '/frontier-trade-web/frontapi/cart/info/list'

test('the cart holds what was put in, at the prices of the place', async () => {
  const shopper = newShopper()
  // A guest's cart has null instead of an empty list of stores.
  expect((await shopper.get(list)).data.cartStoreList).toBeNull()

  await shopper.logIn()
  const [nearby] = nearbyProducts
  const [{ id }] = nearby.skus
  // Whether goods can be delivered depends on the region, so the test asks from the city where the
  // store is.
  const regionCode = storeOf(nearby.storeId)!.place.city.code
  const detail = { storeMpId: id, num: 2 }
  const added = await shopper.post('/frontier-trade-web/frontapi/cart/add/update', {
    detail,
    addAddress: { regionCode },
  })
  expect(added.code).toBe('0')

  const here = (await shopper.get(list, { businessType: 1, regionCode })).data
  const [line] = here.cartStoreList[0].cartStoreHermesList[0].itemList
  expect(line).toMatchObject({ storeMpId: id, num: 2, chineseName: nearby.name })
  // On a promotion the price to pay is in hermesPrice; otherwise that is null and price counts.
  expect(here.cartSummary).toEqual({ totalNum: 2, totalAmount: expect.closeTo(2 * (line.hermesPrice ?? line.price)) })

  // The line isn't lost in a region without delivery: it moves to the invalid items with status 6
  // and leaves the total.
  const farAway = (await shopper.get(list, { businessType: 1, regionCode: 650102 })).data
  expect(farAway).toMatchObject({ cartStoreList: null, cartSummary: { totalNum: 0 }, invalidItemList: [{ status: 6 }] })
})
