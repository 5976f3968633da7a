import { computed, watch } from 'vue'
import { recommendScenes } from '@/api/codes/search'
import { getSpecialInfo } from '@/api/common'
import { getLiveInfo, getPermissionsConsult, getProductCommentList, getProductDetailComment } from '@/api/product'
import { getRecommentMpList, type SearchGoods } from '@/api/search'
import { getStoreDetail } from '@/api/store'
import { useRecord } from '@/hooks'
import { usePricedGoodsList } from '@/shop/goods/use-goods-list'
import type { Product } from '@/shop/product/use-product'
import type { useProductPlace } from '@/shop/product/use-product-place'
import { getMapInfo } from '@/store/shop'
import type { useProductLayout } from './use-product-layout'

const loadLater = { loads: 'later' } as const

/** Loads the store that sells the product. The store's id comes with the product, which has to be loaded first. */
export const useStoreOfProduct = ({ productInfo }: Product) =>
  useRecord(async () => {
    const { storeId } = productInfo.value.productVO ?? {}
    return storeId ? getStoreDetail({ storeId, needBrand: 1, needPromotionIcon: 1 }) : undefined
  }, loadLater)

/**
 * Loads the data that don't depend on the chosen variant, such as the store and the reviews. The requests don't wait
 * until their blocks are rendered, so that most blocks have their data in time.
 */
export function useVariantIndependentData(
  product: Product,
  { address }: ReturnType<typeof useProductPlace>,
  { hasBlock }: ReturnType<typeof useProductLayout>,
) {
  const { mpId, mainMpId, productInfo, isPoints, state } = product
  const store = useStoreOfProduct(product)
  const live = useRecord(async () => {
    const { storeId } = productInfo.value.productVO ?? {}
    const query = { mpId: mpId.value, areaCode: getMapInfo().regionCode }
    return storeId && !isPoints ? getLiveInfo({ storeId, ...query }) : undefined
  }, loadLater)
  /** Bargain and trial of the product, if there are any. */
  const specials = useRecord(() => getSpecialInfo({ mpId: mpId.value }), loadLater)
  /** Figures about reviews and questions, and the latest questions to other buyers. */
  const feedback = useRecord(
    () => getProductDetailComment({ merchantProductId: mainMpId.value, page: 0, limit: 10 }),
    loadLater,
  )
  /** Reviews of the product, the newest first. */
  const reviews = useRecord(() => getProductCommentList({ mainMpId: mainMpId.value, page: 0, limit: 10 }), loadLater)
  const permissions = useRecord(() => getPermissionsConsult({ merchantProductId: mainMpId.value }), loadLater)

  /**
   * Code of the area in which similar products are searched. Empty if the retailer's layout has no similar products, or
   * while the area isn't known.
   */
  const areaCode = computed(() => String((hasBlock('shop-recommend') && address.value?.regionCode) || ''))
  const similar = usePricedGoodsList<SearchGoods>(
    async () => {
      const query = { merchantId: mpId.value, sceneNo: recommendScenes.product, areaCode: areaCode.value }
      const { data } = await getRecommentMpList({ ...query, is_point_mp: 0, pageNo: 1, pageSize: 18 })
      return { data: data?.dataList }
    },
    { key: 'mpId', isWhole: true, loads: 'later' },
  )
  watch(areaCode, (code) => code && state.value === 'ready' && similar.reload())

  async function loadVariantIndependentData() {
    if (areaCode.value && similar.state === 'waiting') void similar.reload()
    await Promise.all([store, live, feedback, reviews, permissions].map((record) => record.reload()))
  }

  return {
    store,
    live,
    specials,
    feedback,
    reviews,
    permissions,
    similar,
    loadVariantIndependentData,
  }
}
