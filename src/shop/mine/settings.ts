import type { ImgTextNavSettings } from '@/shop/cms/block-settings'
import type { Size } from '@/shop/block/settings'

/** What a retailer can set for the cards of the mine tab. */
export interface CardSettings {
  /** 1: a title row leads on; 2: one more entry at the right end. */
  style?: number
  /** 1: dark letters; else white ones. */
  contentColorStyle?: number
  /** 2: the picture in the place of the colour, with dark letters alone. */
  backgroundStyle?: number
  backgroundColor?: string
  imgSrc?: string
  titleIcon?: { iconPath?: string; text?: string }
}

export interface Shortcut {
  label: string
  /** It is shown. */
  value: boolean
  iconPath?: string
}
export interface ShortcutSettings extends CardSettings {
  iconList?: Shortcut[]
}
export interface WalletSettings extends CardSettings {
  contentList?: Shortcut[]
  titlePosition?: 'left' | 'center'
}

export interface MyNavSettings extends ImgTextNavSettings {
  /** 1: small pictures; 2: rows. */
  style?: number
  floorTitle?: string
  /** 1: dark letters; else white ones. */
  contentColorStyle?: number
}

export interface MemberSettings extends Omit<CardSettings, 'titleIcon'> {
  /** 1: all stands on the ground; 2: the favourites below it; 3: on a white panel over its edge. Any other shows nothing. */
  style?: number
  /** 1: white letters on the colour or picture; else dark ones on white. */
  contentColorStyle?: number
  /** Takes the place of the card's own icons, also while it is empty. */
  iconList?: unknown[]
  sign?: boolean
  memberCode?: boolean
  favoriteList?: Shortcut[]
  level?: boolean
  /** 1 a bar that invites to the member centre, 2 a tag by the name, 3 a badge, which only style 2 has. */
  levelStyle?: number
  avatarPosition?: 'left' | 'center' | 'right'
  /** 1: round; 2: square, on grey without a picture. */
  avatarShape?: number
  nameFontSize?: Size
  /** Weight, slant and line. */
  nameStyle?: string[]
}
