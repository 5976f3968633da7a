import type { CmsPage, ModuleGoodsRows } from '@/api/cms'
import { pageOf, services } from '../service'
import { goodsOfModule, releasedPage } from '../world'
import { goodsRow } from './goods'

export default services({
  'GET /api/frontapi/cms/page/release/get': ({ query }): CmsPage | undefined => releasedPage(Number(query.type)),

  'GET /api/frontapi/cms/module/product/list': ({ query }): ModuleGoodsRows => {
    const { rows, total, totalPage } = pageOf(goodsOfModule(query.moduleId), query)
    const listObj = rows.map((product) => ({
      ...goodsRow(product),
      sellingPoints: product.sellingPoints,
      commentInfo: { commentNum: product.commentNum, goodRate: product.goodRate },
    }))
    return { listObj, total, totalPage }
  },
})
