import { computed, type ComputedRef } from 'vue'
import { nightAwareBox } from '@/utils/night-aware-boxes'
import { nightAwareInk } from '@/utils/night-aware-colors'
import { styleText, themeColor } from '@/utils/theme'
import { cssLengthOf } from '@/shop/block/block-style'
import type { GoodsSettings } from './goods-settings'
import './goods-tile.css'

/**
 * Width of the picture and size of the cart button in rpx, by the `style` of the block. Style 1 has a key for each
 * number of tiles in a row: "1-3" means three tiles.
 */
const sizes: Record<string, { picture: number; button?: number }> = {
  '1-1': { picture: 702, button: 60 },
  '1-2': { picture: 344, button: 48 },
  '1-3': { picture: 226, button: 40 },
  2: { picture: 234, button: 56 },
  3: { picture: 200, button: 40 },
  4: { picture: 160 },
}
const tileSizesOf = ({ style, lineNum }: GoodsSettings) => sizes[style === 1 ? `1-${lineNum}` : (style ?? 0)]

/**
 * Makes a style function that computes its result once for each block. A block may have hundreds of tiles, which all
 * look alike.
 */
function oncePerBlock(computeStyle: (settings: GoodsSettings) => Record<string, string | false | undefined>) {
  const stylesByBlock = new WeakMap<GoodsSettings, ComputedRef<string>>()
  return (settings: GoodsSettings): string => {
    if (!stylesByBlock.has(settings))
      stylesByBlock.set(
        settings,
        computed(() => styleText(computeStyle(settings))),
      )
    return stylesByBlock.get(settings)!.value
  }
}

/** Returns the width of a product's picture in rpx. */
export const pictureWidth = (settings: GoodsSettings): number =>
  Number(settings.categoryImageWidth) || tileSizesOf(settings)?.picture || 344

const pictureSizeOf = (settings: GoodsSettings) =>
  cssLengthOf(settings.categoryImageWidth || tileSizesOf(settings)?.picture)
const cardRadius = ({ goodsBorderRadius, imgBorderRadius }: GoodsSettings) =>
  cssLengthOf(goodsBorderRadius === '' ? imgBorderRadius : goodsBorderRadius)

/**
 * Style of the box around a product's picture. Its corners are at least as round as the card's, so that the card
 * needn't clip it.
 */
export const getImageStyle = oncePerBlock((settings) => {
  const { style, imgBorderRadius, imgBorderRadiusStyle, imgBorderRadiusUse } = settings
  const radius = cssLengthOf(imgBorderRadius) || '0px'
  const outer = `max(${radius}, ${cardRadius(settings) || '0px'})`
  const inner = imgBorderRadiusStyle === 3 || imgBorderRadiusUse ? radius : '0'
  return {
    width: pictureSizeOf(settings),
    'border-radius': style === 2 ? `${outer} ${inner} ${inner} ${outer}` : `${outer} ${outer} ${inner} ${inner}`,
  }
})

/**
 * Style of a product's picture. Its size is fixed, or else the browser would lay out the whole list again for each
 * picture that loads.
 */
export const getPhotoStyle = oncePerBlock((settings) => {
  const edge = pictureSizeOf(settings)
  return edge ? { width: edge, height: edge, 'max-width': 'none', margin: `calc((100% - ${edge}) / 2)` } : {}
})

export const getNameStyle = oncePerBlock(({ textStyle, textSize, textAlignStyle, showStoreWidth, storeWidth }) => ({
  'font-weight': textStyle === 2 && '600',
  'font-size': cssLengthOf(textSize),
  'text-align': textAlignStyle === 2 && 'center',
  width: showStoreWidth && cssLengthOf(storeWidth),
}))

export const getItemStyle = oncePerBlock(({ goodsStyle, ...settings }) => ({
  'border-radius': cardRadius(settings),
  background: [1, 2, 3].includes(goodsStyle ?? 0) && themeColor('#fff'),
  'box-shadow': goodsStyle === 2 && '0 5px 19px rgb(193 193 193 / calc(0.5 - 0.4 * var(--night)))',
  border: goodsStyle === 3 && `1px solid ${themeColor('#ccc')}`,
}))

export const getButtonSize = (settings: GoodsSettings): number | undefined => tileSizesOf(settings)?.button

export const getButtonTextStyle = oncePerBlock(({ buyButtonStyle, buyButtonColor }) => {
  if (String(buyButtonStyle) === '1') return nightAwareBox(buyButtonColor || '#e60000', '#fff')
  const color = nightAwareInk(buyButtonColor || '$--primary-c')
  return { border: `1px solid ${color}`, color }
})

/**
 * Style of the line with the price and the cart button. Its height is fixed, so that nothing moves when the price
 * loads.
 */
export const getPriceLineStyle = oncePerBlock((settings) => ({
  'min-height': cssLengthOf(settings.showBuyButton ? getButtonSize(settings) : 36),
}))
