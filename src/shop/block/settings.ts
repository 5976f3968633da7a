/** In rpx, or a theme token. */
export type Size = number | string

/** The space around a block. */
export interface Margins {
  marginTop?: Size
  marginBottom?: Size
  /** At both sides. */
  pageMargin?: Size
}

export interface NavbarSettings {
  /** 1 the colour, else the picture. */
  backgroundStyle?: number
  backgroundColor?: string
  backgroundImage?: string
  /** 1 a text, else a picture. */
  titleType?: number
  title?: string
  titleIcon?: string
  /** 2: in the middle of the bar. */
  titlePositon?: number
  showTitle?: boolean
  /** 2: white. */
  contentColor?: number
}
