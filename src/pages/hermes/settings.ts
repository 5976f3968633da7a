import type { Id } from '@/api/types'
import { imageUrl } from '@/utils/image-url'
import { addUnit } from '@/utils/theme'

interface IconSetting {
  iconPath?: string
  defaultIconPath?: string
}

/** How the retailer has dressed a promotion's page. A "style" of 1 means: square corners, plain letters, a colour. */
export interface PromotionSettings {
  imgSrc?: string
  backgroundStyle?: number
  backgroundColor?: string

  goodsModuleBorderRadioStyle?: number
  goodsModuleBorderRadio?: number
  goodsPictureBorderRadioStyle?: number
  goodsPictureBorderRadio?: number
  goodsTextStyle?: number
  goodsTextSize?: number

  /** Of the member's own running ones. */
  title?: string
  titleIcon?: IconSetting
  moduleBorderRadioStyle?: number
  moduleBorderRadius?: number
  pictureBorderRadioStyle?: number
  pictureBorderRadius?: number
  textStyle?: number
  textSize?: number
  buttonColor?: string
  radioBorderRadioStyle?: number
  radioBorderRadio?: number
  cutDownTextColor?: string
  cutDownBgColor?: string
  /** Of the way to all of them. */
  rightIcon?: IconSetting

  [own: string]: any
}

/** A promotion's goods, whichever kind it is. */
export interface PromotedGoods {
  mpId: Id
  hermesId: Id
  mpName?: string
  mpMainPicture?: string
}

export const corner = (style?: number, radius?: number) => (style === 1 ? '0' : addUnit(radius ?? 16))

export const nameLook = (style?: number, size?: number) => ({
  fontSize: addUnit(size ?? 28),
  fontWeight: style === 1 ? 400 : 600,
})

export const iconSource = (icon?: IconSetting | null) => imageUrl(icon?.iconPath || icon?.defaultIconPath, 64)
