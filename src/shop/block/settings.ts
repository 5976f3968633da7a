/** Length in rpx, or a theme variable such as "var(--card-ml)". */
export type Size = number | string

/** Outer margins of a block. */
export interface Margins {
  marginTop?: Size
  marginBottom?: Size
  /** Margin on the left and on the right. */
  pageMargin?: Size
}

export interface NavbarSettings {
  /** 1: `backgroundColor` is shown. Other values: `backgroundImage` is shown. */
  backgroundStyle?: number
  backgroundColor?: string
  backgroundImage?: string
  /** 1: `title` is shown. Other values: `titleIcon` is shown. */
  titleType?: number
  title?: string
  titleIcon?: string
  /**
   * 2: the title is in the middle of the bar. Other values: beside the back arrow. A bar with a search box always has
   * the title beside the back arrow. The cart's bar uses this field for the delivery address, and has `titlePositonTwo`
   * for the title.
   */
  titlePositon?: number
  showTitle?: boolean
  /**
   * 2: texts are white. Exceptions: `exampleTemplateNavBar` uses this field only for its search box, and in the cart's
   * bar, texts are white with any value but 1.
   */
  contentColor?: number
}
