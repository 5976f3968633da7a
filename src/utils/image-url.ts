import { apiBaseUrl } from './settings'
import { rpxToPx } from './theme'

/** Only these widths are asked for, so that a tile and a card of nearly one size share a picture. */
const steps = [80, 120, 180, 240, 360, 480, 640, 800, 1080, 1440]

const schemes = ['http:', 'https:', location.protocol]
const ownHosts = [location.host, new URL(apiBaseUrl, location.href).host]

/**
 * The address of a picture in the width that it is shown in, in rpx. Our own picture service makes it in that size;
 * other addresses stay as they are. Empty for anything that no server sends.
 */
export function imageUrl(src: string | null | undefined, width = 750): string {
  if (!src || !URL.canParse(src, location.href)) return ''
  const url = new URL(src, location.href)
  if (!schemes.includes(url.protocol)) return ''
  if (ownHosts.includes(url.host) && !url.pathname.startsWith('/assets/') && !url.searchParams.has('w')) {
    const pixels = rpxToPx(width) * Math.min(devicePixelRatio, 3)
    url.searchParams.set('w', String(steps.find((step) => step >= pixels * 0.95) ?? steps.at(-1)))
  }
  return url.href
}
