import { services, type Call } from '../service'
import { settingLists, settingTexts } from '../world'

const textOf = ({ query }: Call) => settingTexts[query.key] ?? ''

export default services({
  'GET /membra-web/public/page/getStringValue': textOf,
  'GET /api/membra-web/public/page/getStringValue': textOf,
  'GET /live-web/public/page/getStringValue': textOf,
  'GET /membra-web/public/config/list': ({ query }) => settingLists[query.category] ?? {},
  'POST /membra-web/public/config/listMulti': ({ body }) =>
    Object.fromEntries([body.categorys].flat().map((category) => [category, settingLists[category] ?? {}])),
})
