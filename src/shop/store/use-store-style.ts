import { computed, type CSSProperties } from 'vue'
import type { CmsModule, CmsStoreCard, CmsStoreProduct } from '@/api/cms'
import { useRouter } from '@/kit/pages'
import { isSingleStore } from '@/store/shop'
import type { GoodsPriceSettings } from '@/utils/goods-price'
import { cssLengthOf } from '@/shop/block/block-style'
import { trackBlockTap } from '@/shop/block/block-tap'

/**
 * Settings that the retailer chooses for a block of stores. Pages that render store tiles without such a block set only
 * what they need.
 */
export interface StoreSettings extends GoodsPriceSettings {
  /**
   * Layout of the stores.
   * - 1: two columns, with products
   * - 2: two columns, with signboards
   * - 3: one column, with products
   * - 4: one column, with delivery terms
   * - 5: a strip that scrolls sideways
   */
  style?: number
  /** Weight of the store's name. 2 is bold. */
  textStyle?: number
  textSize?: number | string
  logoRadius?: number | string
  shopRadius?: number | string
  picRadius?: number | string

  score?: boolean
  follow?: boolean
  fansNum?: boolean
  monthlySales?: boolean
  shopAge?: boolean
  distributionTime?: boolean
  distance?: boolean
  startPrice?: boolean
  distributionPrice?: boolean
  showHermesLabel?: boolean
  enterShop?: boolean
  /** Whether the store's products are shown. Missing means yes. Only the layout with delivery terms can hide them. */
  showGoods?: boolean
  showPrice?: boolean
}

/** Props of all store tiles. */
export interface StoreTile {
  item: CmsStoreCard
  templateVariable: StoreSettings
  /** Block that contains the tile. Taps on the tile are recorded with the block's id. */
  itemObject?: CmsModule
}

/** Returns the styles of a store tile, which depend on the block's settings, and the actions for taps on the tile. */
export function useStoreStyle(tile: Readonly<StoreTile>) {
  const router = useRouter()
  const canEnter = !isSingleStore()

  const getNameStyle = computed((): CSSProperties => {
    const { textStyle, textSize } = tile.templateVariable
    return { fontSize: cssLengthOf(textSize), fontWeight: textStyle === 2 ? 600 : undefined }
  })
  const getStoreStyle = computed((): CSSProperties => ({ borderRadius: cssLengthOf(tile.templateVariable.shopRadius) }))
  const getImageStyle = computed((): CSSProperties => ({ borderRadius: cssLengthOf(tile.templateVariable.picRadius) }))

  function handleGoStore(event: MouseEvent) {
    if (!canEnter) return
    const { storeId, storeName, logoUrl } = tile.item
    trackBlockTap(event, tile.itemObject, storeId)
    void router.push({ name: 'Store', params: { storeId }, given: { storeName, logoUrl } })
  }

  function handleGoGoodsDetail(event: MouseEvent, product: CmsStoreProduct) {
    trackBlockTap(event, tile.itemObject, product.mpId)
    void router.push({ name: 'ProductDetail', params: { mpId: product.mpId }, given: { ...product } })
  }

  return { canEnter, getNameStyle, getStoreStyle, getImageStyle, handleGoStore, handleGoGoodsDetail }
}
