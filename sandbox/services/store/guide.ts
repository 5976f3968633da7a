/*
 * Serves the stores of a city, the guides of a store and the guide that a member has chosen.
 * Stores and guides are looked up in the world module and mapped to API rows here. A choice is
 * saved as a row in `guideBindings`, and reading it back needs a logged-in member, who gets an
 * empty object before choosing.
 */
import type { StoreEmployee, StoreGuide, StoreRow } from '@/api/store'
import { needsLogin, pageResponse, refuse, defineServices } from '../../service'
import {
  cityOfGuideStore,
  dropRows,
  guideBindings,
  chosenGuideOf,
  guideStoreById,
  guideStoresInCity,
  guidesOf,
  type Guide,
  type GuideStore,
} from '../../world'

const guideStoreRow = ({ id, name, phone, logo, district }: GuideStore): StoreRow => ({
  id,
  storeName: name,
  regionName: district.name,
  regionCode: district.code,
  logoUrl: logo,
  contactMobileNo: phone,
})

function storeGuideOf({ id, name, phone, headPicUrl, shop }: Guide): StoreGuide {
  return {
    id: shop.id,
    storeId: shop.id,
    storeName: shop.name,
    logoUrl: shop.logo,
    contactMobileNo: shop.phone,
    cityName: cityOfGuideStore(shop).name,
    guideId: id,
    guideName: name,
    guidePhone: phone,
    headPicUrl,
  }
}

export default defineServices({
  'GET /membra-web/frontapi/store/info/list': ({ query }) => {
    const shops = guideStoresInCity(query.cityCode)
    return pageResponse(shops.filter(({ name }) => name.includes(query.orgName ?? '')).map(guideStoreRow), query)
  },

  'GET /membra-web/frontapi/store/employee/list': ({ query }) => {
    const shop = guideStoreById(query.entityId)
    const guides = shop ? guidesOf(shop) : []
    return pageResponse(
      guides.map(({ id, name, headPicUrl }): StoreEmployee => ({ id, identityCardName: name, headPicUrl })),
      query,
    )
  },

  'GET /crm-web/frontapi/member/guide/get': needsLogin(({ member }): StoreGuide => {
    const guide = chosenGuideOf(member.id)
    return guide ? storeGuideOf(guide) : {}
  }),

  'POST /crm-web/frontapi/member/guide/update': needsLogin(({ member, body }) => {
    const shop = guideStoreById(body.boundStoreId)
    // Searching only this store's guides is what rejects a guide of another store. An unknown
    // store leaves `guide` undefined too, so both cases end in the same refusal.
    const guide = shop && guidesOf(shop).find(({ id }) => id === Number(body.uEmployeeId))
    if (!guide) throw refuse('这位导购员已不在该门店，请重新选择')
    // The member's old rows go first, so that a member has at most one binding. This comes after
    // the refusal, so a failed choice leaves the earlier one in place.
    dropRows(guideBindings, ({ memberId }) => memberId === member.id)
    guideBindings.push({ memberId: member.id, shopId: guide.shop.id, guideId: guide.id })
  }),
})
