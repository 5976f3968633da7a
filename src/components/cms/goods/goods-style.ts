import { themeColor } from '@/utils/theme'
import { blockColor, blockSize } from '../shared/look'
import { is, type GoodsSettings } from './goods-settings'
import './goods-tile.css'

/** The picture's edge and the cart button's size, in rpx, by the layout and the tiles in a row. */
const sizes: Record<string, { picture: number; button: number }> = {
  '1-1': { picture: 702, button: 60 },
  '1-2': { picture: 344, button: 48 },
  '1-3': { picture: 226, button: 40 },
  2: { picture: 234, button: 56 },
  3: { picture: 200, button: 40 },
}
const sizeOf = ({ style, lineNum }: GoodsSettings) => sizes[is(style, 1) ? `1-${lineNum}` : Number(style)]

/** The tiles of a block look alike, and there may be hundreds: their style is worked out once for all of them. */
function perBlock(make: (settings: GoodsSettings) => Record<string, string | false | undefined>) {
  const known = new WeakMap<GoodsSettings, string>()
  return (settings: GoodsSettings): string => {
    if (!known.has(settings)) {
      const properties = Object.entries(make(settings)).filter(([, value]) => value)
      known.set(settings, properties.map(([name, value]) => `${name}:${value}`).join(';'))
    }
    return known.get(settings)!
  }
}

/** In rpx. */
export const pictureWidth = (settings: GoodsSettings): number =>
  Number(settings.categoryImageWidth) || sizeOf(settings)?.picture || 344

export const getImageStyle = perBlock((settings) => {
  const { style, categoryImageWidth, imgBorderRadius, imgBorderRadiusStyle, imgBorderRadiusUse } = settings
  const radius = blockSize(imgBorderRadius) || '0'
  const isRound = is(imgBorderRadiusStyle, 3) || imgBorderRadiusUse
  return {
    width: blockSize(categoryImageWidth || sizeOf(settings)?.picture),
    'border-radius': isRound ? radius : is(style, 2) ? `${radius} 0 0 0` : `${radius} ${radius} 0 0`,
  }
})

export const getNameStyle = perBlock(({ textStyle, textSize, textAlignStyle, showStoreWidth, storeWidth }) => ({
  'font-weight': is(textStyle, 2) && '600',
  'font-size': blockSize(textSize),
  'text-align': is(textAlignStyle, 2) && 'center',
  width: showStoreWidth && blockSize(storeWidth),
}))

export const getItemStyle = perBlock(({ goodsStyle, goodsBorderRadius, imgBorderRadius }) => ({
  'border-radius': blockSize(goodsBorderRadius === '' ? imgBorderRadius : goodsBorderRadius),
  background: [1, 2, 3].includes(Number(goodsStyle)) && themeColor('#fff'),
  'box-shadow': is(goodsStyle, 2) && '0 5px 19px rgb(193 193 193 / 50%)',
  border: is(goodsStyle, 3) && `1px solid ${themeColor('#ccc')}`,
}))

export const getButtonSize = (settings: GoodsSettings): number | undefined => sizeOf(settings)?.button

export const getButtonTextStyle = perBlock(({ buyButtonStyle, buyButtonColor }) => {
  const color = blockColor(buyButtonColor)
  return String(buyButtonStyle) === '1' ? { background: color, color: '#fff' } : { border: `1px solid ${color}`, color }
})

/** The price's line is as high as the button in it, also before the price has come. */
export const getPriceLineStyle = perBlock((settings) => ({
  'min-height': blockSize(settings.showBuyButton ? getButtonSize(settings) : 36),
}))
