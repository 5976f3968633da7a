/** Content that a page can set for its poster. Everything else comes from the data that the page shares. */
export interface PosterOptions {
  posterImg?: string
  posterTitle?: string
  /** Text at the top. */
  posterTip?: string
  posterPrice?: string | number
  /** Price that is crossed out. */
  posterLine?: string | number
  posterSellPoint?: string
  posterTags?: string[]
  posterQrCodeImg?: string
  posterQrCodeLink?: string
  /** Text under the QR code. */
  posterShareTip?: string
  /** Kind of the neighbours' purchase, such as "快递团". */
  tag?: string
  /** Remaining time of the neighbours' purchase: days, hours, minutes and seconds. */
  groupEndTime?: (string | number)[]
  groupStartTime?: string
  [field: string]: unknown
}
