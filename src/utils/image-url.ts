import { pictureAddress } from './picture-address'
import { rpxToPx } from './theme'

/**
 * The address of a picture in the width that it is shown in, in rpx. Our own picture service makes it in that size;
 * other addresses stay as they are. Empty for anything that no server sends.
 */
export const imageUrl = (src: string | null | undefined, width = 750): string => pictureAddress(src, rpxToPx(width))
