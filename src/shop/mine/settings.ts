import type { ImgTextNavSettings } from '@/shop/cms/block-settings'
import type { Size } from '@/shop/block/settings'

/** Settings that the retailer chooses for a card on the tab "我的". */
export interface CardSettings {
  /**
   * Place of the button that opens a page with more, such as all orders. 1 is the row with the title, 2 is the right
   * end of the shortcuts.
   */
  style?: number
  /** Colour of the text. 1 is dark, any other value white. */
  contentColorStyle?: number
  /** With 2, the background is a picture instead of a colour. This needs a `contentColorStyle` of 1. */
  backgroundStyle?: number
  backgroundColor?: string
  imgSrc?: string
  titleIcon?: { iconPath?: string; text?: string }
}

export interface Shortcut {
  label: string
  /** Whether the shortcut is shown. */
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
  /** Look of the shortcuts. 1 means small pictures, 2 means rows. */
  style?: number
  floorTitle?: string
  /** Colour of the text. 1 is dark, any other value white. */
  contentColorStyle?: number
}

export interface MemberSettings extends Omit<CardSettings, 'titleIcon'> {
  /**
   * Position of the favourites:
   * - 1: on the coloured background
   * - 2: below the background
   * - 3: on a white panel that overlaps the background's lower edge
   * - any other value: nowhere, since the whole card is hidden
   */
  style?: number
  /** Colours of the card. 1 means white text on a colour or picture, any other value dark text on white. */
  contentColorStyle?: number
  /**
   * If set, even to an empty list, the card hides its own icons. Only style 3 still shows the icon for the settings.
   */
  iconList?: unknown[]
  sign?: boolean
  memberCode?: boolean
  favoriteList?: Shortcut[]
  level?: boolean
  /**
   * Look of the member's level.
   * - 1: a bar that opens the member centre
   * - 2: a tag below the name, which always says "普通会员"
   * - 3: a badge, which is shown only if `style` is 2
   */
  levelStyle?: number
  avatarPosition?: 'left' | 'center' | 'right'
  /** Shape of the avatar. 1 is round. 2 is square, with a grey background if there is no picture. */
  avatarShape?: number
  nameFontSize?: Size
  /** CSS values for the name, in this order: `font-weight`, `font-style`, `text-decoration`. */
  nameStyle?: string[]
}
