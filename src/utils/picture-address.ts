import { apiBaseUrl } from './settings'

/** Only these widths are asked for, so that a tile and a card of nearly one size share a picture. */
const steps = [40, 60, 80, 120, 180, 240, 360, 480, 640, 800, 1080, 1440]

const schemes = ['http:', 'https:', location.protocol]
const ownHosts = [location.host, new URL(apiBaseUrl, location.href).host]

/** The address of a picture that is shown `width` px wide; see `imageUrl`. */
export function pictureAddress(src: string | null | undefined, width: number): string {
  // The page of a phone's app has a scheme of its own.
  const address = String(src ?? '').replace(/^\/\//, 'https://')
  if (!address || !URL.canParse(address, location.href)) return ''
  const url = new URL(address, location.href)
  if (!schemes.includes(url.protocol)) return ''
  if (ownHosts.includes(url.host) && !url.pathname.startsWith('/assets/') && !url.searchParams.has('w')) {
    const pixels = width * Math.min(devicePixelRatio, 3)
    url.searchParams.set('w', String(steps.find((step) => step >= pixels * 0.95) ?? steps.at(-1)))
  }
  return url.href
}

/** Width by height, where the picture service has written it into the address: "banner_702x300.jpg". */
export function addressRatio(src: string | null | undefined): number | undefined {
  const [, width, height] = /[_/-](\d{3,4})[x_](\d{3,4})(?!\d)/.exec(src ?? '') ?? []
  return Number(width) / Number(height) || undefined
}
