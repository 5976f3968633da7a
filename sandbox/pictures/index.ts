import { existsSync, readFileSync } from 'node:fs'
import { Hono } from 'hono'
import { readByLink, readUpload } from '../uploads'
import { posterLooks, posterScenes, tones, type PosterLook, type Scene, type Tone, type View } from './addresses'
import { drawGoods, drawIcon, drawLogo, emojiType, readEmoji } from './draw'
import { outline } from './letters'
import { drawMapTile } from './map-tile'
import { dataUrl, loadSharp } from './paint'
import { drawGround, drawMark, drawPoster } from './poster'

interface Picture {
  type: string
  content: Uint8Array | string
}

const drawn = (content?: string): Picture | undefined => (content ? { type: 'image/svg+xml', content } : undefined)
const isTone = (tone: string): tone is Tone => Object.hasOwn(tones, tone)

let sharp: ReturnType<typeof loadSharp> | undefined

async function paintSvg(paint: NonNullable<Awaited<typeof sharp>>, picture: string, ownWidth: number, width: number) {
  const painted = paint(Buffer.from(picture), { density: (72 * width) / ownWidth }).resize(width)
  return { type: 'image/webp', content: await painted.webp({ quality: 82, effort: 2 }).toBuffer() }
}

const widths = [40, 60, 80, 120, 160, 240, 320, 400, 480, 600, 750, 1080]

async function goods(name: string, width: number): Promise<Picture | undefined> {
  const [code, tone, view, tint] = name.split('_')
  const emoji = readEmoji(code)
  if (!emoji || !isTone(tone) || !/^[0-4]$/.test(view) || (tint && !/^[0-9a-f]{6}$/.test(tint))) return undefined
  const draw = (emojiUrl: string) => drawGoods(emojiUrl, tone, Number(view) as View, tint)
  const paint = await (sharp ??= loadSharp())
  if (!paint) return drawn(draw(dataUrl(emojiType(emoji), emoji)))
  const bitmap = await paint(emoji).png({ compressionLevel: 1 }).toBuffer()
  return paintSvg(paint, draw(dataUrl('image/png', bitmap)), 400, width)
}

/**
 * Reads look, scene, width and height from the name of a poster or background. `undefined` if any of them is invalid.
 */
function frameOf([look, scene, ownWidth, ownHeight]: string[]) {
  const [width, height] = [Number(ownWidth), Number(ownHeight)]
  const isKnown = Object.hasOwn(posterLooks, look) && posterScenes.includes(scene as Scene)
  const isDrawable = [width, height].every((side) => side > 0 && side <= 2000)
  return isKnown && isDrawable ? { look: look as PosterLook, scene: scene as Scene, width, height } : undefined
}

async function poster(name: string, width: number): Promise<Picture | undefined> {
  const [codes, title = '', text = '', tag = '', button = '', badge = ''] = name.split('_').slice(4)
  const frame = frameOf(name.split('_'))
  if (!frame) return undefined
  const emojis = codes.split('+').flatMap((code) => readEmoji(code) ?? [])
  const draw = (things: string[]) => drawPoster({ ...frame, title, text, tag, button, badge, things })
  // If the poster font lacks a character of the title, the poster is sent as an SVG, and the phone draws the words.
  // This machine may have no Chinese font.
  const paint = outline(title, 1) && (await (sharp ??= loadSharp()))
  if (!paint) return drawn(draw(emojis.map((emoji) => dataUrl(emojiType(emoji), emoji))))
  const things = await Promise.all(emojis.map((emoji) => paint(emoji).png({ compressionLevel: 1 }).toBuffer()))
  return paintSvg(paint, draw(things.map((bitmap) => dataUrl('image/png', bitmap))), frame.width, width)
}

function ground(name: string) {
  const frame = frameOf(name.split('_'))
  return frame && drawn(drawGround(frame.look, frame.scene, frame.width, frame.height))
}

function film(name: string): Picture | undefined {
  if (!/^[a-z-]+$/.test(name)) return undefined
  const file = new URL(`${name}.mp4`, import.meta.url)
  return existsSync(file) ? { type: 'video/mp4', content: readFileSync(file) } : undefined
}

async function emoji(code: string, width: number): Promise<Picture | undefined> {
  const content = readEmoji(code)
  if (!content) return undefined
  const type = emojiType(content)
  const paint = type === 'image/webp' && width < 256 && (await (sharp ??= loadSharp()))
  return {
    type,
    content: paint ? await paint(content).resize(width).webp({ quality: 82, effort: 2 }).toBuffer() : content,
  }
}

function logo(name: string) {
  const [tone, text] = name.split('_')
  return isTone(tone) && text ? drawn(drawLogo(text, tone)) : undefined
}

async function mark(name: string) {
  const [colour, text] = name.split('_')
  if (!/^[0-9a-f]{6}$/.test(colour) || !text) return undefined
  const paint = outline(text, 1) && (await (sharp ??= loadSharp()))
  return paint ? paintSvg(paint, drawMark(text, colour), 100, 160) : drawn(drawMark(text, colour))
}

/** Draws an icon as a bitmap if possible, since phones need far longer for many small SVGs. */
async function icon(name: string, width: number) {
  const [icon, colour] = name.split('_')
  const drawing = /^[0-9a-f]{6}$/.test(colour) && drawIcon(icon, colour)
  if (!drawing) return undefined
  const paint = await (sharp ??= loadSharp())
  return paint ? paintSvg(paint, drawing, 24, Math.min(width, 240)) : drawn(drawing)
}

/**
 * Draws a map tile. Its name has the zoom level, the column and the row, such as "16_54899_26788", numbered as on other
 * web maps.
 */
function map(name: string) {
  const [zoom, column, row] = name.split('_').map(Number)
  return drawn(drawMapTile(zoom, column, row))
}

const kinds: Record<string, (name: string, width: number) => Picture | undefined | Promise<Picture | undefined>> = {
  goods,
  poster,
  ground,
  emoji,
  logo,
  mark,
  icon,
  film,
  map,
  upload: readUpload,
}

const ready = new Map<string, ReturnType<(typeof kinds)[string]>>()

export const pictures = new Hono()

pictures.get('/private/:name', (c) => {
  const picture = readByLink(c.req.param('name'), c.req.query())
  if (!picture) return c.notFound()
  const headers = { 'content-type': picture.type, 'cache-control': 'no-store', 'x-content-type-options': 'nosniff' }
  return c.body(picture.content as Uint8Array<ArrayBuffer>, 200, headers)
})

pictures.get('/:kind/:name', async (c) => {
  const { kind, name } = c.req.param()
  const requestedWidth = Number(c.req.query('w') ?? 600)
  const width = widths.find((width) => width >= requestedWidth) ?? widths.at(-1)!
  const key = `${kind}/${name}/${width}`
  if (!ready.has(key)) {
    if (ready.size > 3000) ready.clear()
    ready.set(key, Object.hasOwn(kinds, kind) ? kinds[kind](name, width) : undefined)
  }
  const picture = await ready.get(key)
  if (!picture) return c.notFound()
  const { status, content, headers } = partOf(picture, c.req.header('range'))
  return c.body(content as string, status, {
    ...headers,
    'content-type': picture.type,
    'cache-control': 'public, max-age=604800',
    // Lets the app on a phone, which has another origin, draw these pictures into posters for sharing.
    'access-control-allow-origin': '*',
    // Forbids scripts in the pictures, since their words come from the address.
    'content-security-policy': "default-src 'none'; img-src data:; style-src 'unsafe-inline'",
    'x-content-type-options': 'nosniff',
  })
})

/**
 * Returns the part of a file that the `range` header requests. iPhones play a film only if the server sends such parts.
 */
function partOf({ content }: Picture, range = '') {
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(range) ?? []
  if (!from || typeof content === 'string' || Number(from) >= content.length) return { status: 200, content } as const
  const end = Math.min(Number(to || Infinity), content.length - 1)
  return {
    status: 206,
    content: content.subarray(Number(from), end + 1),
    headers: { 'accept-ranges': 'bytes', 'content-range': `bytes ${from}-${end}/${content.length}` },
  } as const
}
