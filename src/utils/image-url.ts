import { pictureAddress } from './picture-address'
import { rpxToPx } from './theme'

/**
 * The address of a picture in the width that it is shown in, in rpx. Our own picture service makes it in that size;
 * other addresses stay as they are. Empty for anything that no server sends.
 */
export const imageUrl = (src: string | null | undefined, width = 750): string => pictureAddress(src, rpxToPx(width))

/** The same for parts that are given all kinds of pictures: what no server sends stays as it is. */
export const sizedUrl = (src: string, width: number): string =>
  (/^https?:/.test(src) && width > 0 && imageUrl(src, width)) || src
