/** Length in rpx, or a theme variable such as "var(--card-ml)". */
export type Size = number | string

/** Outer margins of a block. */
export interface Margins {
  marginTop?: Size
  marginBottom?: Size
  /** Margin on the left and on the right of the block. */
  pageMargin?: Size
}

export interface NavbarSettings {
  /** Kind of background. 1 shows `backgroundColor`, any other value shows `backgroundImage`. */
  backgroundStyle?: number
  backgroundColor?: string
  backgroundImage?: string
  /** Kind of title. 1 shows `title`, any other value shows `titleIcon`. */
  titleType?: number
  title?: string
  titleIcon?: string
  /**
   * Place of the title. 2 is in the middle of the bar, any other value beside the back arrow. A bar with a search box
   * always has the title beside the back arrow. The cart's bar uses this field for the place of the delivery address,
   * and has `titlePositonTwo` for the title.
   */
  titlePositon?: number
  showTitle?: boolean
  /**
   * Colour of the texts. 2 is white. Exceptions: `exampleTemplateNavBar` uses this field only for its search box, and
   * in the cart's bar, texts are white with any value but 1.
   */
  contentColor?: number
}
