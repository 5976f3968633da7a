import type { recommendScenes } from '@/api/codes/search'
import { getRecommentMpList } from '@/api/search'
import type { CodeOf, Id } from '@/api/types'
import { getMapInfo } from '@/store/shop'
import { useGoodsRows } from './use-goods-rows'

/** What the recommendations are for. */
export interface RecommendScene {
  sceneNo: CodeOf<typeof recommendScenes>
  merchantId?: Id
  /** 1: goods that are paid with points. */
  isPointMp?: number
  /** The goods that they should go with, joined by ",". */
  mpIds?: string
}

export const useRecommendedRows = (scene: Readonly<RecommendScene>, { hasTags = true } = {}) =>
  useGoodsRows(undefined, { isPoints: !!scene.isPointMp, hasTags, key: 'mpId' }, async (pageNo) => {
    const { sceneNo, merchantId, isPointMp = 0, mpIds = '' } = scene
    const { regionCode } = getMapInfo()
    const place = { pageNo, pageSize: 12, areaCode: regionCode }
    const { data } = await getRecommentMpList({ is_point_mp: isPointMp, merchantId, sceneNo, ...place, mpIds: [mpIds] })
    const { dataList: rows, totalCount = 0 } = data ?? {}
    // Most services count the goods, not their pages.
    return { rows, hasMore: totalCount > pageNo ? undefined : false }
  })
