/*
 * Derives a goods tile's looks from its block's settings and carries out the tile's taps. The
 * styles and the picture's address are computed from `tile`, so they follow when the settings or
 * the item change. `size` holds the fallback measures that the picture and the cart button share.
 * Handlers that receive the tap's event report it first and then open a page or fill the cart.
 */
import { computed, type CSSProperties } from 'vue'
import type { CmsModuleGoods } from '@/api/cms'
import type { Id } from '@/api/types'
import { useRouter } from '@/kit/pages'
import { useAppStore } from '@/store/modules/app'
import { addCart, type AddCartParams } from '@/store/modules/cart'
import { imageUrl } from '@/utils/image-url'
import { themeColor } from '@/utils/theme'
import { blockColor, blockSize } from '../shared/look'
import { is, type GoodsTile } from './goods-settings'
import './goods-tile.css'

/** The picture's edge and the cart button's size, in rpx, by the layout and the tiles in a row. */
const sizes: Record<string, { picture: number; button: string }> = {
  '1-1': { picture: 702, button: '60' },
  '1-2': { picture: 344, button: '48' },
  '1-3': { picture: 226, button: '40' },
  2: { picture: 234, button: '56' },
  3: { picture: 200, button: '40' },
}

/** How a tile looks by its block's settings, and what its taps do. */
export function useGoodsStyle(tile: Readonly<GoodsTile>) {
  const router = useRouter()
  const settings = computed(() => tile.templateVariable)
  // Style 1 also depends on the tiles in a row: with `lineNum` 2 the key is "1-2" and the picture
  // 344 rpx wide. Other styles use their number as the key. A combination that isn't in the table
  // gives undefined, so readers need `size.value?.`.
  const size = computed(() => {
    const { style, lineNum } = settings.value
    return sizes[is(style, 1) ? `1-${lineNum}` : Number(style)]
  })

  // The block's own width wins over the table's, and 344 is the last resort. An empty or
  // unreadable width becomes 0 or NaN, which `||` skips.
  const pictureUrl = computed(() => {
    const { customPic, picUrl, mpPicUrl } = tile.item
    const own = Number(settings.value.categoryImageWidth)
    return imageUrl(customPic || picUrl || mpPicUrl, own || size.value?.picture || 344)
  })

  // The radius falls back to "0" because it is put into a list of corners, which an empty part
  // would make invalid. Unless all four corners are round, style 2 rounds the top left one and
  // other styles round both at the top.
  const getImageStyle = computed((): CSSProperties => {
    const { style, categoryImageWidth, ...corners } = settings.value
    const radius = blockSize(corners.imgBorderRadius) || '0'
    const isRound = is(corners.imgBorderRadiusStyle, 3) || corners.imgBorderRadiusUse
    return {
      width: blockSize(categoryImageWidth || size.value?.picture),
      borderRadius: isRound ? radius : is(style, 2) ? `${radius} 0 0 0` : `${radius} ${radius} 0 0`,
    }
  })

  // An undefined value leaves its property out, so the stylesheet decides.
  const getNameStyle = computed((): CSSProperties => {
    const { textStyle, textSize, textAlignStyle, showStoreWidth, storeWidth } = settings.value
    return {
      fontWeight: is(textStyle, 2) ? 600 : undefined,
      fontSize: blockSize(textSize),
      textAlign: is(textAlignStyle, 2) ? 'center' : undefined,
      width: showStoreWidth ? blockSize(storeWidth) : undefined,
    }
  })

  // An empty string takes over the picture's radius, whereas a 0 counts as a radius of its own.
  const getItemStyle = computed((): CSSProperties => {
    const { goodsStyle, goodsBorderRadius, imgBorderRadius } = settings.value
    return {
      borderRadius: blockSize(goodsBorderRadius === '' ? imgBorderRadius : goodsBorderRadius),
      background: [1, 2, 3].includes(Number(goodsStyle)) ? themeColor('#fff') : undefined,
      boxShadow: is(goodsStyle, 2) ? '0 5px 19px rgb(193 193 193 / 50%)' : undefined,
      border: is(goodsStyle, 3) ? `1px solid ${themeColor('#ccc')}` : undefined,
    }
  })

  const getButtonSize = computed(() => size.value?.button)
  const getButtonTextStyle = computed((): CSSProperties => {
    const color = blockColor(settings.value.buyButtonColor)
    return settings.value.buyButtonStyle === '1'
      ? { background: color, color: '#fff' }
      : { border: `1px solid ${color}`, color }
  })

  // Without a module id nothing is reported. The report isn't awaited, so a tap doesn't wait for
  // it.
  function record({ clientX, clientY }: MouseEvent, contentId: Id | undefined, moduleType = '') {
    const module = tile.itemObject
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

  // The tap is reported before `disabledGoDetail` is checked, so it counts even where the page
  // stays closed. An item without `hermes` passes those parameters as undefined.
  function goDetail(event: MouseEvent, mpId: Id = tile.item.mpId) {
    record(event, mpId, tile.itemObject?.templateCode === 'goods-recommend' ? 'recommend' : '')
    if (settings.value.disabledGoDetail) return
    const { hermesId, hermesType, hermesSubType, hermesOrderCode } = tile.item.hermes ?? {}
    const pageType = tile.cmsPageType === 3 ? 18 : undefined
    void router.push({
      name: 'ProductDetail',
      params: { mpId, hermesId, hermesType, hermesSubType, hermesOrderCode, pageType },
      // The picture that is already here: the page shows it before its own has come.
      given: { ...tile.item, mpName: nameOf(tile.item), picUrl: pictureUrl.value },
    })
  }

  // As in `goDetail`, a tap is reported also when the block doesn't lead to the store.
  function handleGoStore(event: MouseEvent) {
    const { storeId } = tile.item
    record(event, storeId)
    if (!settings.value.disabledGoStore) void router.push({ name: 'Store', params: { storeId } })
  }

  // The goods come from the caller, so the report names what goes into the cart even if it differs
  // from the tile's item.
  function handleAddCart(event: MouseEvent, goods: AddCartParams) {
    record(event, goods.mpId)
    addCart(goods)
  }

  const handleGoLive = () => void router.push({ name: 'Livestream', params: { liveId: tile.item.live } })

  return {
    pictureUrl,
    getImageStyle,
    getNameStyle,
    getItemStyle,
    getButtonSize,
    getButtonTextStyle,
    goDetail,
    handleGoStore,
    handleAddCart,
    handleGoLive,
  }
}

/** The retailer's own name for the goods wins. */
export const nameOf = ({ customName, mpName }: CmsModuleGoods): string => customName || mpName
