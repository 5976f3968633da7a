/** What a page may write on its poster; the share data fill in the rest. */
export interface PosterOptions {
  posterImg?: string
  posterTitle?: string
  /** The line at the top. */
  posterTip?: string
  posterPrice?: string | number
  /** The crossed-out price. */
  posterLine?: string | number
  posterSellPoint?: string
  posterTags?: string[]
  posterQrCodeImg?: string
  posterQrCodeLink?: string
  /** The line under the code. */
  posterShareTip?: string
  /** The kind of a group purchase, as "快递团". */
  tag?: string
  /** What is left of it: days, hours, minutes, seconds. */
  groupEndTime?: (string | number)[]
  groupStartTime?: string
  [field: string]: unknown
}
