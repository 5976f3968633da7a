import { getSpecialInfo } from '@/api/common'
import { getLiveInfo, getPermissionsConsult, getProductCommentList, getProductDetailComment } from '@/api/product'
import { getStoreDetail } from '@/api/store'
import { useRecord } from '@/hooks'
import type { Product } from '@/shop/product/use-product'
import { getMapInfo } from '@/store/shop'
import { quietly } from '@/utils/request/quietly'

/**
 * What stands around the product, whichever SKU is chosen. It is asked for before its blocks are drawn one by one; only
 * those far below ask for themselves.
 */
export function useSurroundings({ mpId, mainMpId, productInfo, isPoints }: Product) {
  const later = { ask: 'later' } as const
  const store = useRecord(async () => {
    const { storeId } = productInfo.value.productVO ?? {}
    return storeId ? getStoreDetail({ storeId, needBrand: 1, needPromotionIcon: 1 }, quietly) : undefined
  }, later)
  const live = useRecord(async () => {
    const { storeId } = productInfo.value.productVO ?? {}
    const asked = { mpId: mpId.value, areaCode: getMapInfo().regionCode }
    return storeId && !isPoints ? getLiveInfo({ storeId, ...asked }) : undefined
  }, later)
  /** Bargains and trials. */
  const specials = useRecord(() => getSpecialInfo({ mpId: mpId.value }), later)
  /** How the reviews have turned out, and what was asked. */
  const feedback = useRecord(async () => {
    const { data } = await getProductDetailComment({ merchantProductId: mainMpId.value, page: 0, limit: 10 })
    const questions = data?.consult?.list ?? []
    const answered = questions.filter(({ children }) => children?.length)
    return { data: { ...data?.rate, consultNum: data?.count, questions: answered.length ? answered : questions } }
  }, later)
  /** The newest first. */
  const reviews = useRecord(
    () => getProductCommentList({ mainMpId: mainMpId.value, page: 0, limit: 10 }, quietly),
    later,
  )
  const permissions = useRecord(() => getPermissionsConsult({ merchantProductId: mainMpId.value }), later)

  return {
    store,
    live,
    specials,
    feedback,
    reviews,
    permissions,
    loadAround: () => Promise.all([store, live, feedback, reviews, permissions].map((record) => record.reload())),
  }
}
