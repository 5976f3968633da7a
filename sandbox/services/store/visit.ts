import { needsLogin, refuse, services } from '../../service'
import { addressOf, storeOf, storeVisits, visitStore } from '../../world'
import { storeRow } from './info'

const mostShown = 10

export default services({
  'POST /membra-web/api/store/getStoreOrgDetailById': ({ body }) => {
    const store = storeOf(body.storeId)
    if (!store) throw refuse('门店不存在或已关闭')
    return { storeName: store.name, detailAddress: addressOf(store) }
  },

  'GET /membra-web/frontapi/store/visit/list': ({ query, member }) =>
    storeVisits
      .filter(({ memberId }) => memberId === member?.id)
      .toReversed()
      .slice(0, mostShown)
      .map(({ storeId }) => storeRow(storeOf(storeId)!, query, member)),
  'POST /membra-web/frontapi/store/visit/update': needsLogin(({ body, member }) => {
    const store = storeOf(body.storeId)
    if (store) visitStore(member.id, store.id)
  }),
})
