import type { Id } from '@/api/types'
import { imageUrl } from '@/utils/image-url'
import { addUnit } from '@/utils/theme'

interface IconSetting {
  iconPath?: string
  defaultIconPath?: string
}

/**
 * The retailer's design for the page of a promotion. In fields ending in `Style`, 1 means square corners, normal font
 * weight, or a colour as background.
 */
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

  /** Heading of the carousel with the group purchases or bargains in which the member is taking part now. */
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
  /** Icon of the link to all of the member's group purchases or bargains. */
  rightIcon?: IconSetting

  [own: string]: any
}

/** Fields that the goods of all types of promotion have. */
export interface PromotedGoods {
  mpId: Id
  hermesId: Id
  mpName?: string
  mpMainPicture?: string
}

export const cornerRadius = (style?: number, radius?: number) => (style === 1 ? '0' : addUnit(radius ?? 16))

export const textStyleOf = (style?: number, size?: number) => ({
  fontSize: addUnit(size ?? 28),
  fontWeight: style === 1 ? 400 : 600,
})

export const iconUrlOf = (icon?: IconSetting | null) => imageUrl(icon?.iconPath || icon?.defaultIconPath, 64)
