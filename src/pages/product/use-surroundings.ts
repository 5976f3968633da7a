import { reactive } from 'vue'
import { getSpecialInfo } from '@/api/common'
import {
  getLiveInfo,
  getPermissionsConsult,
  getProductCommentList,
  getProductDetailComment,
  type ConsultPermissions,
  type ProductComment,
  type ProductConsultRecord,
  type ProductLiveInfo,
} from '@/api/product'
import { getRecommentMpList, type SearchGoods } from '@/api/search'
import { recommendScenes } from '@/api/codes/search'
import { getStoreDetail, type StoreDetail } from '@/api/store'
import type { Id, PositionInfo } from '@/api/types'
import { onHide } from '@/kit/pages'
import { storeKind } from '@/shop/store/store-texts'
import { getMapInfo } from '@/store/shop'
import { noteFailure } from '@/utils/failures'
import { newestOnly } from '@/utils/newest-only'
import { quietly } from '@/utils/request/quietly'
import { withAskedAt } from '@/utils/with-asked-at'
import type { Product } from '@/shop/product/use-product'

/** What stands around the product, whichever SKU is chosen: reviews, questions, its store, similar goods. */
export function useSurroundings(product: Product) {
  const { mpId, isPoints } = product
  /** A list is null until it has come. */
  const around = reactive({
    storeInfo: null as StoreDetail | null,
    storeTypeStr: '',
    liveInfo: null as (ProductLiveInfo & { askedAt: number }) | null,
    specialInfo: [] as Awaited<ReturnType<typeof getSpecialInfo>>['data'],
    recommendList: null as SearchGoods[] | null,
    consultList: null as ProductConsultRecord[] | null,
    productCommentConfig: {
      /** The newest first. */
      list: null as (ProductComment & { askedAt: number })[] | null,
      /** In percent. */
      positiveRate: null as number | null,
      ratingUserCount: null as number | null,
      consultNum: null as number | null,
    },
    permissions: {} as ConsultPermissions,
  })

  async function loadStore(storeId: Id) {
    const { data } = await getStoreDetail({ storeId, needBrand: 1, needPromotionIcon: 1 }, quietly)
    if (!data) return
    around.storeInfo = data
    around.storeTypeStr = storeKind(data.storeType)
  }
  const beginLive = newestOnly()
  async function loadLive() {
    const { storeId } = product.productInfo.value.productVO ?? {}
    if (!storeId || isPoints) return
    const isNewest = beginLive()
    const askedAt = Date.now()
    const { data } = await getLiveInfo({ storeId, mpId: mpId.value, areaCode: getMapInfo().regionCode })
    if (!isNewest()) return
    around.liveInfo = data && { ...data, askedAt }
  }
  async function loadSpecialInfo() {
    try {
      around.specialInfo = (await getSpecialInfo({ mpId: mpId.value })).data
    } catch (error) {
      noteFailure('bargains and trials', error)
    }
  }
  async function loadCommentSummary() {
    const { data } = await getProductDetailComment({ merchantProductId: mpId.value, page: 0, limit: 10 })
    const { positiveRate = null, total = 0 } = data?.rate ?? {}
    Object.assign(around.productCommentConfig, {
      positiveRate,
      ratingUserCount: total,
      consultNum: data?.count ?? null,
    })
    const questions = data?.consult?.list ?? []
    const answered = questions.filter(({ children }) => children?.length)
    around.consultList = answered.length ? answered : questions
  }
  /** The shopper may have asked one on another page. */
  const loadQuestions = () => loadCommentSummary().catch((error) => noteFailure('questions', error))
  async function loadComments() {
    const ask = () => getProductCommentList({ mainMpId: mpId.value, page: 0, limit: 10 }, quietly)
    around.productCommentConfig.list = (await withAskedAt(ask)).data
  }
  const beginSimilar = newestOnly()
  async function loadSimilar(areaCode?: Id) {
    const isNewest = beginSimilar()
    const asked = { merchantId: mpId.value, is_point_mp: 0, sceneNo: recommendScenes.product, areaCode }
    const { data } = await getRecommentMpList({ ...asked, pageNo: 1, pageSize: 18 })
    if (isNewest()) around.recommendList = data?.dataList ?? []
  }
  async function loadPermissions() {
    const { data } = await getPermissionsConsult({ merchantProductId: mpId.value })
    around.permissions = data ?? {}
  }

  /** The page loads twice as it opens: what has come for this region isn't asked for again. */
  let completeFor: Id | undefined
  onHide(() => (completeFor = undefined))
  /** Each costs only its own block when it fails. */
  async function loadAround(place?: PositionInfo) {
    const region = place?.regionCode
    if (region && region === completeFor) return
    const { storeId } = product.productInfo.value.productVO ?? {}
    const parts = [
      ...(storeId ? [loadStore(storeId), loadLive()] : []),
      loadCommentSummary(),
      loadComments(),
      ...(place ? [loadSimilar(place.regionCode)] : []),
      loadPermissions(),
    ]
    completeFor = region
    const miss = (error: unknown) => {
      completeFor = undefined
      noteFailure('around the product', error)
    }
    await Promise.all(parts.map((part) => part.catch(miss)))
  }

  return { around, loadAround, loadSimilar, loadSpecialInfo, loadLive, loadQuestions }
}
