/*
 * Handles taps on a goods tile: opens the product, store or livestream page, or puts the product
 * into the cart. Taps for a product, a store or the cart are first tracked through `trackTap`,
 * then acted on. The tile is read at the time of the tap, not when the handlers are created, so
 * they follow later changes to it.
 */
import { CmsPageType } from '@/api/codes/page'
import { SearchPageType } from '@/api/codes/search'
import type { Id } from '@/api/types'
import { useRouter } from '@/kit/pages'
import { useAppStore } from '@/store/modules/app'
import { addCart, addOneToCart, type AddCartParams } from '@/store/modules/cart'
import type { GoodsTile } from './goods-settings'
import { goodsNameOf, goodsPictureUrlOf } from './goods-texts'

export function useGoodsActions(tile: Readonly<GoodsTile>) {
  const router = useRouter()

  function trackTap({ clientX, clientY }: MouseEvent, contentId: Id | undefined, moduleType = '') {
    const module = tile.itemObject
    // Without a module id the tap goes unrecorded, but the caller still carries on.
    if (!module?.id) return
    void useAppStore().userBehaviorTrack({
      page_id: module.pageId,
      x: clientX,
      y: clientY,
      module_type: moduleType,
      module_id: module.id,
      module_content_id: contentId,
    })
  }

  // Without a second argument, the tile's own product opens. `handleAddCart` passes its goods
  // here, so a chosen `skuId` reaches the page.
  function goDetail(event: MouseEvent, { mpId, skuId }: { mpId: Id; skuId?: Id } = { mpId: tile.item.mpId }) {
    const { item, itemObject, templateVariable, cmsPageType } = tile
    // Tracking comes before the check below, so taps count even on tiles that don't open a page.
    trackTap(event, mpId, itemObject?.templateCode === 'goods-recommend' ? 'recommend' : '')
    if (templateVariable.disabledGoDetail) return
    const { hermesId, hermesType, hermesSubType, hermesOrderCode } = item.hermes ?? {}
    const pageType = cmsPageType === CmsPageType.pointsMall ? SearchPageType.points : undefined
    void router.push({
      name: 'ProductDetail',
      params: { mpId, skuId, hermesId, hermesType, hermesSubType, hermesOrderCode, pageType },
      // Shows the tile's picture on the product's page until the page's own pictures load.
      given: { ...item, mpName: goodsNameOf(item), picUrl: goodsPictureUrlOf(item, templateVariable) },
    })
  }

  function handleGoStore(event: MouseEvent) {
    const { storeId } = tile.item
    trackTap(event, storeId)
    if (!tile.templateVariable.disabledGoStore) void router.push({ name: 'Store', params: { storeId } })
  }

  function handleAddCart(event: MouseEvent, goods: AddCartParams) {
    // In the points mall, opens the product's page, where the shopper pays with points. The cart would sell the product
    // for money.
    if (tile.cmsPageType === CmsPageType.pointsMall) return goDetail(event, goods)
    // Must stay below the return above: `goDetail` tracks the tap itself, and it would be recorded
    // twice.
    trackTap(event, goods.mpId)
    const { item, templateVariable } = tile
    const goodsData = { ...item, name: goodsNameOf(item), src: goodsPictureUrlOf(item, templateVariable) }
    const add = goods.action === 'silence' ? addOneToCart : addCart
    // `goods` is spread last, so its own fields win over those taken from the tile.
    return add({ goods: goodsData, hermes: item.hermes, ...goods })
  }

  const handleGoLive = () => void router.push({ name: 'Livestream', params: { liveId: tile.item.live } })

  return { goDetail, handleGoStore, handleAddCart, handleGoLive }
}
