/*
 * Serves pictures that are drawn or read on request. The route `/:kind/:name` picks a renderer by
 * kind, and most renderers split the name at "_" to get their parameters. Drawings start as SVG
 * and many become WebP if `loadSharp` gives a painter; otherwise the SVG is sent. Results are kept
 * in memory by kind, name and rounded width, while private files have their own route and bypass
 * that store. A renderer returns `undefined` for a name it can't use, which becomes a 404.
 */
import { existsSync, readFileSync } from 'node:fs'
import { Hono } from 'hono'
import { readPrivateFileByLink, readUpload } from '../uploads'
import {
  posterLooks,
  posterScenes,
  tones,
  type PosterLook,
  type Scene,
  type Tone,
  type ProductView,
} from './picture-urls'
import { drawProductPicture, drawIcon, drawLogo, emojiMimeType, readEmoji } from './draw'
import { textToPath } from './text-to-path'
import { drawMapTile } from './map-tile'
import { toDataUrl, loadSharp } from './paint'
import { drawPageBackground, drawCornerLabel, drawPoster } from './poster'

/**
 * SVGs are strings, other files are bytes. The difference matters in `requestedRangeOf`, which
 * cuts only bytes.
 */
interface Picture {
  type: string
  content: Uint8Array | string
}

const toSvgPicture = (content?: string): Picture | undefined =>
  content ? { type: 'image/svg+xml', content } : undefined
/**
 * `hasOwn` keeps inherited names such as "constructor" from passing as a tone.
 */
const isTone = (tone: string): tone is Tone => Object.hasOwn(tones, tone)

/**
 * Holds the promise, not its result, so requests that arrive together share one load.
 */
let sharp: ReturnType<typeof loadSharp> | undefined

async function rasterizeSvg(
  paint: NonNullable<Awaited<typeof sharp>>,
  picture: string,
  ownWidth: number,
  width: number,
) {
  // An SVG has its own size at a density of 72. A drawing 400 wide that is wanted at 800 is
  // painted at 144, which keeps edges sharp instead of enlarging a finished bitmap. `resize` then
  // sets the exact width.
  const painted = paint(Buffer.from(picture), { density: (72 * width) / ownWidth }).resize(width)
  return { type: 'image/webp', content: await painted.webp({ quality: 82, effort: 2 }).toBuffer() }
}

/**
 * Must be in ascending order, since the route takes the first width that is large enough.
 */
const widths = [40, 60, 80, 120, 160, 240, 320, 400, 480, 600, 750, 1080]

async function renderProductPicture(name: string, width: number): Promise<Picture | undefined> {
  const [code, tone, view, tint] = name.split('_')
  const emoji = readEmoji(code)
  // A missing view fails the pattern, because `test` reads it as "undefined". The tint may be
  // missing, and the product then keeps its colours.
  if (!emoji || !isTone(tone) || !/^[0-4]$/.test(view) || (tint && !/^[0-9a-f]{6}$/.test(tint))) return undefined
  const drawWithEmoji = (emojiUrl: string) => drawProductPicture(emojiUrl, tone, Number(view) as ProductView, tint)
  const paint = await (sharp ??= loadSharp())
  if (!paint) return toSvgPicture(drawWithEmoji(toDataUrl(emojiMimeType(emoji), emoji)))
  // The PNG is only a step on the way to the WebP, so speed counts more than size.
  const bitmap = await paint(emoji).png({ compressionLevel: 1 }).toBuffer()
  return rasterizeSvg(paint, drawWithEmoji(toDataUrl('image/png', bitmap)), 400, width)
}

/**
 * Reads look, scene, width and height from the name of a poster or background. `undefined` if any of them is invalid.
 */
function parsePosterFrame([look, scene, ownWidth, ownHeight]: string[]) {
  const [width, height] = [Number(ownWidth), Number(ownHeight)]
  const isKnown = Object.hasOwn(posterLooks, look) && posterScenes.includes(scene as Scene)
  // A missing or unreadable side is `NaN`, which fails both comparisons.
  const isDrawable = [width, height].every((side) => side > 0 && side <= 2000)
  return isKnown && isDrawable ? { look: look as PosterLook, scene: scene as Scene, width, height } : undefined
}

async function renderPoster(name: string, width: number): Promise<Picture | undefined> {
  // The first four parts are the frame that `parsePosterFrame` reads. The emojis follow, joined by
  // "+", then the words, which may be left out from the end.
  const [codes, title = '', text = '', tag = '', button = '', badge = ''] = name.split('_').slice(4)
  const frame = parsePosterFrame(name.split('_'))
  if (!frame) return undefined
  // Emojis that can't be read are dropped, and the poster is drawn with the rest.
  const emojis = codes.split('+').flatMap((code) => readEmoji(code) ?? [])
  const drawWithEmojis = (pictureUrls: string[]) =>
    drawPoster({ ...frame, title, text, tag, button, badge, pictureUrls })
  // If the poster font lacks a character of the title, the poster is sent as an SVG. The phone then draws the words,
  // since this machine may have no Chinese font.
  const paint = textToPath(title, 1) && (await (sharp ??= loadSharp()))
  if (!paint) return toSvgPicture(drawWithEmojis(emojis.map((emoji) => toDataUrl(emojiMimeType(emoji), emoji))))
  // `Promise.all` keeps the order of the emojis, which decides their places in `pictureUrls`.
  const bitmaps = await Promise.all(emojis.map((emoji) => paint(emoji).png({ compressionLevel: 1 }).toBuffer()))
  return rasterizeSvg(
    paint,
    drawWithEmojis(bitmaps.map((bitmap) => toDataUrl('image/png', bitmap))),
    frame.width,
    width,
  )
}

function renderPageBackground(name: string) {
  const frame = parsePosterFrame(name.split('_'))
  return frame && toSvgPicture(drawPageBackground(frame.look, frame.scene, frame.width, frame.height))
}

function readFilmFile(name: string): Picture | undefined {
  // Only lower-case letters and hyphens pass, so the name can't point to another folder.
  if (!/^[a-z-]+$/.test(name)) return undefined
  const file = new URL(`${name}.mp4`, import.meta.url)
  return existsSync(file) ? { type: 'video/mp4', content: readFileSync(file) } : undefined
}

async function renderEmoji(code: string, width: number): Promise<Picture | undefined> {
  const content = readEmoji(code)
  if (!content) return undefined
  const type = emojiMimeType(content)
  // Only WebP emojis below 256 are made smaller. With the widths above, 240 is resized and 320
  // gets the file as it is.
  const paint = type === 'image/webp' && width < 256 && (await (sharp ??= loadSharp()))
  return {
    type,
    content: paint ? await paint(content).resize(width).webp({ quality: 82, effort: 2 }).toBuffer() : content,
  }
}

function renderLogo(name: string) {
  const [tone, text] = name.split('_')
  return isTone(tone) && text ? toSvgPicture(drawLogo(text, tone)) : undefined
}

async function renderCornerLabel(name: string) {
  const [colour, text] = name.split('_')
  if (!/^[0-9a-f]{6}$/.test(colour) || !text) return undefined
  // Text that the font lacks stays an SVG, as with posters. The bitmap is 160 wide whatever width
  // was requested.
  const paint = textToPath(text, 1) && (await (sharp ??= loadSharp()))
  return paint
    ? rasterizeSvg(paint, drawCornerLabel(text, colour), 100, 160)
    : toSvgPicture(drawCornerLabel(text, colour))
}

/** Draws an icon as a bitmap if possible, since phones need far longer for many small SVGs. */
async function renderIcon(name: string, width: number) {
  const [icon, colour] = name.split('_')
  const drawing = /^[0-9a-f]{6}$/.test(colour) && drawIcon(icon, colour)
  if (!drawing) return undefined
  const paint = await (sharp ??= loadSharp())
  // Icons are painted at most 240 wide, ten times their own 24.
  return paint ? rasterizeSvg(paint, drawing, 24, Math.min(width, 240)) : toSvgPicture(drawing)
}

/**
 * Draws a map tile. Its name has the zoom level, the column and the row, such as "16_54899_26788", numbered as on other
 * web maps.
 */
function renderMapTile(name: string) {
  // Tiles stay SVGs, so the requested width doesn't change them.
  const [zoom, column, row] = name.split('_').map(Number)
  return toSvgPicture(drawMapTile(zoom, column, row))
}

/**
 * The keys are the kinds in the URL. Some renderers answer at once and others with a promise, so
 * the route awaits both.
 */
const renderers: Record<string, (name: string, width: number) => Picture | undefined | Promise<Picture | undefined>> = {
  goods: renderProductPicture,
  poster: renderPoster,
  ground: renderPageBackground,
  emoji: renderEmoji,
  logo: renderLogo,
  mark: renderCornerLabel,
  icon: renderIcon,
  film: readFilmFile,
  map: renderMapTile,
  upload: readUpload,
}

/**
 * Also keeps `undefined` for names that failed, so they aren't tried again until the map is
 * cleared.
 */
const renderedPictures = new Map<string, ReturnType<(typeof renderers)[string]>>()

export const pictureRoutes = new Hono()

// Must be registered before `/:kind/:name`, which would otherwise match these paths with "private"
// as the kind.
pictureRoutes.get('/private/:name', (c) => {
  const picture = readPrivateFileByLink(c.req.param('name'), c.req.query())
  if (!picture) return c.notFound()
  // `no-store` keeps browsers and proxies from holding a copy of a private file.
  const headers = { 'content-type': picture.type, 'cache-control': 'no-store', 'x-content-type-options': 'nosniff' }
  return c.body(picture.content as Uint8Array<ArrayBuffer>, 200, headers)
})

pictureRoutes.get('/:kind/:name', async (c) => {
  const { kind, name } = c.req.param()
  const requestedWidth = Number(c.req.query('w') ?? 600)
  // Rounds up, so few sizes are rendered: 500 becomes 600. Widths above 1080 and values that
  // aren't numbers get 1080.
  const width = widths.find((width) => width >= requestedWidth) ?? widths.at(-1)!
  const key = `${kind}/${name}/${width}`
  if (!renderedPictures.has(key)) {
    // Limits the memory by emptying the whole map. The new entry is added right after, with no
    // `await` between, so the lookup below still finds it.
    if (renderedPictures.size > 3000) renderedPictures.clear()
    // Stores the promise before it is awaited, so a second request for the same picture waits for
    // the first rendering.
    renderedPictures.set(key, Object.hasOwn(renderers, kind) ? renderers[kind](name, width) : undefined)
  }
  const picture = await renderedPictures.get(key)
  if (!picture) return c.notFound()
  const { status, content, headers } = requestedRangeOf(picture, c.req.header('range'))
  return c.body(content as string, status, {
    ...headers,
    'content-type': picture.type,
    'cache-control': 'public, max-age=604800',
    // Lets the app on a phone, which has another origin, draw these pictures into posters for sharing.
    'access-control-allow-origin': '*',
    // Forbids scripts in the pictures, since the words in them come from the URL, which anybody can write.
    'content-security-policy': "default-src 'none'; img-src data:; style-src 'unsafe-inline'",
    'x-content-type-options': 'nosniff',
  })
})

/**
 * Returns the part of a file that the `range` header requests. iPhones play a film only if the server sends such parts.
 */
function requestedRangeOf({ content }: Picture, range = '') {
  // Reads a single range with a start, such as "bytes=500-" or "bytes=0-1". Other forms get the
  // whole file with status 200, as does a start beyond its end.
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(range) ?? []
  if (!from || typeof content === 'string' || Number(from) >= content.length) return { status: 200, content } as const
  // The end is inclusive. For 1000 bytes, "bytes=500-" ends at 999, and "bytes=0-1" gives two
  // bytes, so `subarray` needs `end + 1`.
  const end = Math.min(Number(to || Infinity), content.length - 1)
  return {
    status: 206,
    content: content.subarray(Number(from), end + 1),
    headers: { 'accept-ranges': 'bytes', 'content-range': `bytes ${from}-${end}/${content.length}` },
  } as const
}
