/*
 * Looks up a store for a visitor and keeps the list of stores that a member has visited. The list
 * shows the member's latest rows first, cut to a fixed maximum.
 */
import { needsLogin, refuse, defineServices } from '../../service'
import { fullAddressOf, storeById, scanStoreVisits, saveScanStoreVisit } from '../../world'
import { storeRow } from './info'

const maxShownVisits = 10

export default defineServices({
  'POST /membra-web/api/store/getStoreOrgDetailById': ({ body }) => {
    const store = storeById(body.storeId)
    if (!store) throw refuse('门店不存在或已关闭')
    return { storeName: store.name, detailAddress: fullAddressOf(store) }
  },

  'GET /membra-web/frontapi/store/visit/list': ({ query, member }) =>
    scanStoreVisits
      .filter(({ memberId }) => memberId === member?.id)
      .toReversed()
      .slice(0, maxShownVisits)
      .map(({ storeId }) => storeRow(storeById(storeId)!, query, member)),
  'POST /membra-web/frontapi/store/visit/update': needsLogin(({ body, member }) => {
    const store = storeById(body.storeId)
    // An unknown store is ignored without an error. Saving it would break the list above, which
    // relies on each saved ID still leading to a store.
    if (store) saveScanStoreVisit(member.id, store.id)
  }),
})
