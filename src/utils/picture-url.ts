import { apiBaseUrl } from './settings'

/** Widths in px in which pictures are requested. Elements of nearly the same size can then share a picture. */
const steps = [40, 60, 80, 120, 180, 240, 360, 480, 640, 800, 1080, 1440]

/** Protocols of pictures. `blob:` is a picture on the phone that is being uploaded. */
const schemes = ['http:', 'https:', 'blob:', location.protocol]
const ownHosts = [location.host, new URL(apiBaseUrl, location.href).host]

/** Returns the address of a picture that is shown `width` px wide. See `imageUrl`. */
export function pictureUrl(src: string | null | undefined, width: number): string {
  // Adds https to an address without a protocol. On an iPhone, it would otherwise get the protocol of the app's own
  // page, which isn't a web protocol.
  const fullSrc = String(src ?? '').replace(/^\/\//, 'https://')
  if (!fullSrc || !URL.canParse(fullSrc, location.href)) return ''
  const url = new URL(fullSrc, location.href)
  if (!schemes.includes(url.protocol)) return ''
  if (ownHosts.includes(url.host) && !url.pathname.startsWith('/assets/') && !url.searchParams.has('w')) {
    const pixels = width * Math.min(devicePixelRatio, 3)
    url.searchParams.set('w', String(steps.find((step) => step >= pixels * 0.95) ?? steps.at(-1)))
  }
  return url.href
}

/** Returns the ratio of width to height, if the picture's address contains its size, such as "banner_702x300.jpg". */
export function ratioInUrl(src: string | null | undefined): number | undefined {
  const [, width, height] = /[_/-](\d{3,4})[x_](\d{3,4})(?!\d)/.exec(src ?? '') ?? []
  return Number(width) / Number(height) || undefined
}
