import { pictureUrl } from './picture-url'
import { rpxToPx } from './theme'

/**
 * Returns the address of a picture in the size in which it is shown. `width` is in rpx. Only the app's own picture
 * service can change the size, so other addresses stay as they are. The result is empty if `src` isn't a web address.
 */
export const imageUrl = (src: string | null | undefined, width = 750): string => pictureUrl(src, rpxToPx(width))

/**
 * Does the same as `imageUrl` for a web address. Returns any other `src` as it is, such as the path of a picture on the
 * phone.
 */
export const urlForWidth = (src: string, width: number): string =>
  (/^https?:/.test(src) && width > 0 && imageUrl(src, width)) || src
