/*
 * Checks that a member can pick a shopping guide only with the store that lists this guide, and
 * that a later choice replaces an earlier one. The stores and guides come from the same routes
 * that a shopper would use. The first two stores of the city must have a guide each.
 */
import { expect, it } from 'vitest'
import { logInMember } from '../../testing'

it('a member can choose a shopping guide only together with the guide’s own store', async () => {
  const shopper = await logInMember()
  const shops = (await shopper.get('/membra-web/frontapi/store/info/list', { cityCode: 310100 })).data
  const firstGuideOf = async (entityId: number) =>
    (await shopper.get('/membra-web/frontapi/store/employee/list', { entityId })).data[0]
  const chooseGuide = (boundStoreId: number, uEmployeeId: number) =>
    shopper.post('/crm-web/frontapi/member/guide/update', { boundStoreId, uEmployeeId })
  const [first, second] = [await firstGuideOf(shops[0].id), await firstGuideOf(shops[1].id)]
  expect((await chooseGuide(shops[0].id, second.id)).code).not.toBe('0')
  expect((await chooseGuide(shops[1].id, second.id)).code).toBe('0')
  expect((await chooseGuide(shops[0].id, first.id)).code).toBe('0')
  const { data } = await shopper.get('/crm-web/frontapi/member/guide/get')
  expect(data).toMatchObject({ storeId: shops[0].id, guideId: first.id, guideName: first.identityCardName })
})
