import { computed, type CSSProperties } from 'vue'
import type { CmsModule, CmsStoreCard, CmsStoreProduct } from '@/api/cms'
import { useRouter } from '@/kit/pages'
import { isSingleStore } from '@/store/shop'
import type { GoodsPriceSettings } from '@/utils/goods-price'
import { blockSize } from '@/shop/block/look'
import { recordBlockTap } from '@/shop/block/tap'

/** What a retailer can set for a block of stores. Pages that draw the tiles by themselves set what they need. */
export interface StoreSettings extends GoodsPriceSettings {
  /** Two in a row: 1 with goods, 2 signboards; one in a row: 3 with goods, 4 with its delivery; 5 sideways. */
  style?: number
  /** 2: bold. */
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
  /** Shown unless it is false. */
  showGoods?: boolean
  showPrice?: boolean
}

/** What every tile is drawn from. */
export interface StoreTile {
  item: CmsStoreCard
  templateVariable: StoreSettings
  /** The block that the tile belongs to, so that its taps can be told. */
  itemObject?: CmsModule
}

/** How a tile looks by its block's settings, and what its taps do. */
export function useStoreStyle(tile: Readonly<StoreTile>) {
  const router = useRouter()
  const canEnter = !isSingleStore()

  const getNameStyle = computed((): CSSProperties => {
    const { textStyle, textSize } = tile.templateVariable
    return { fontSize: blockSize(textSize), fontWeight: textStyle === 2 ? 600 : undefined }
  })
  const getStoreStyle = computed((): CSSProperties => ({ borderRadius: blockSize(tile.templateVariable.shopRadius) }))
  const getImageStyle = computed((): CSSProperties => ({ borderRadius: blockSize(tile.templateVariable.picRadius) }))

  function handleGoStore(event: MouseEvent) {
    if (!canEnter) return
    const { storeId, storeName, logoUrl } = tile.item
    recordBlockTap(event, tile.itemObject, storeId)
    void router.push({ name: 'Store', params: { storeId }, given: { storeName, logoUrl } })
  }

  function handleGoGoodsDetail(event: MouseEvent, product: CmsStoreProduct) {
    recordBlockTap(event, tile.itemObject, product.mpId)
    void router.push({ name: 'ProductDetail', params: { mpId: product.mpId }, given: { ...product } })
  }

  return { canEnter, getNameStyle, getStoreStyle, getImageStyle, handleGoStore, handleGoGoodsDetail }
}
