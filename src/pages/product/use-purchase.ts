import { computed, inject, provide, reactive, watch, type InjectionKey } from 'vue'
import type { ProductHermesBelt, SpecCombination } from '@/api/product'
import { addCart, useGoodsReload } from '@/hooks'
import { usePage, useRouter } from '@/kit/pages'
import { switchToStoreIfNeeded } from '@/shop/goods/switch-store'
import type { Product } from '@/shop/product/use-product'
import type { useProductPlace } from '@/shop/product/use-product-place'
import { joinUrl } from '@/utils/join-url'
import { apiBaseUrl } from '@/utils/settings'

interface Purchase {
  product: Product
  place: ReturnType<typeof useProductPlace>
  /** Returns the promotion of the chosen variant. */
  belt: () => ProductHermesBelt | null | undefined
  onVariantChosen: (sku: SpecCombination) => unknown
  /**
   * Called when the prices may be different: the shopper's area or pickup station has changed, or they return after
   * more than 30 minutes. `isReturn` is true if the shopper has just returned to the page.
   */
  onPlaceChange?: (isReturn: boolean) => unknown
}

/**
 * Manages the purchase of a page's product. All buttons for buying open the same popup, with the variant and extras
 * that are already chosen.
 */
function createPurchase({ product, place, belt, onVariantChosen, onPlaceChange = product.reloadPrice }: Purchase) {
  const page = usePage()!
  const router = useRouter()
  const { mpId, skuId, childMpId, hermes, pageType, productInfo } = product

  useGoodsReload(onPlaceChange)
  watch(product.station, () => product.isPriceOutdated() && onPlaceChange(false))

  async function openSku() {
    if (!(await switchToStoreIfNeeded(productInfo.value.productVO?.storeId))) return
    addCart({
      mpId: mpId.value,
      skuId: skuId.value,
      childMpId,
      hermes,
      materialGroupList: product.materialGroupList.value,
      combineIds: product.combineIds.value,
      pageType,
      action: 'detail',
      // `sku` is missing until all attributes are chosen.
      skuChange: (sku) => sku && onVariantChosen(sku),
      materialChange: product.handleMaterialChange,
      combineChange: product.handleCombineChange,
    })
  }

  function openChat() {
    const { productVO, merchantProdMediaList = [] } = productInfo.value
    const card_picture = merchantProdMediaList.find(({ videoUrl }) => !videoUrl)?.pictureUrl
    const card_url = `${joinUrl(apiBaseUrl, '')}#${page.route.value.fullPath}`
    void router.push({ name: 'MySobot', params: { storeId: productVO?.storeId, card_picture, card_url } })
  }

  return reactive({ product, ...place, belt: computed(belt), openSku, openChat })
}

const purchaseKey: InjectionKey<ReturnType<typeof createPurchase>> = Symbol('purchase')

export function providePurchase(purchase: Purchase) {
  const created = createPurchase(purchase)
  provide(purchaseKey, created)
  return created
}

export const usePurchase = () => inject(purchaseKey)!
