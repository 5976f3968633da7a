import type { recommendScenes } from '@/api/codes/search'
import { getRecommentMpList } from '@/api/search'
import type { CodeOf, Id } from '@/api/types'
import { getMapInfo } from '@/store/shop'
import { useBlockGoods } from './use-block-goods'

/** Place in the app where goods are recommended, and the conditions that these goods must meet. */
export interface RecommendScene {
  sceneNo: CodeOf<typeof recommendScenes>
  merchantId?: Id
  /** With 1, only goods that are paid with points are recommended. */
  isPointMp?: number
  /** Ids of the products that the recommended goods should match, separated by commas. */
  mpIds?: string
}

export const useRecommendedGoods = (scene: Readonly<RecommendScene>, { hasTags = true } = {}) =>
  useBlockGoods(undefined, { isPoints: !!scene.isPointMp, hasTags, key: 'mpId' }, async (pageNo) => {
    const { sceneNo, merchantId, isPointMp = 0, mpIds = '' } = scene
    const { regionCode } = getMapInfo()
    const query = { pageNo, pageSize: 12, areaCode: regionCode }
    const { data } = await getRecommentMpList({ is_point_mp: isPointMp, merchantId, sceneNo, ...query, mpIds: [mpIds] })
    const { dataList: rows, totalCount = 0 } = data ?? {}
    // `totalCount` is the number of pages for some services, and the number of goods for most. A high number therefore
    // doesn't prove that there is another page.
    return { rows, hasMore: totalCount > pageNo ? undefined : false }
  })
