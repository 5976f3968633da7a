import { Hono } from 'hono'
import { readUpload } from '../uploads'
import { posterLooks, posterScenes, tones, type PosterLook, type Scene, type Tone, type View } from './addresses'
import { drawGoods, drawIcon, drawLogo, readEmoji } from './draw'
import { drawPoster } from './poster'

interface Picture {
  type: string
  content: Uint8Array | string
}

const drawn = (content?: string): Picture | undefined => (content ? { type: 'image/svg+xml', content } : undefined)
const dataUrl = (type: string, content: Uint8Array) => `data:${type};base64,${Buffer.from(content).toString('base64')}`
const isTone = (tone: string): tone is Tone => Object.hasOwn(tones, tone)

/** Phones draw ready pictures five times as fast as SVG. Where sharp has no build for a machine, they get the SVG. */
const loadSharp = () =>
  import('sharp').then(
    (module) => module.default,
    () => undefined,
  )
let sharp: ReturnType<typeof loadSharp> | undefined

async function paintSvg(paint: NonNullable<Awaited<typeof sharp>>, picture: string, ownWidth: number, width: number) {
  const painted = paint(Buffer.from(picture), { density: (72 * width) / ownWidth }).resize(width)
  return { type: 'image/webp', content: await painted.webp({ quality: 82, effort: 2 }).toBuffer() }
}

const widths = [80, 120, 160, 240, 320, 400, 480, 600, 750, 1080]

async function goods(name: string, width: number): Promise<Picture | undefined> {
  const [code, tone, view, tint] = name.split('_')
  const emoji = readEmoji(code)
  if (!emoji || !isTone(tone) || !/^[0-4]$/.test(view) || (tint && !/^[0-9a-f]{6}$/.test(tint))) return undefined
  const draw = (thing: string) => drawGoods(thing, tone, Number(view) as View, tint)
  const paint = await (sharp ??= loadSharp())
  if (!paint) return drawn(draw(dataUrl('image/webp', emoji)))
  const thing = await paint(emoji).png({ compressionLevel: 1 }).toBuffer()
  return paintSvg(paint, draw(dataUrl('image/png', thing)), 400, width)
}

async function poster(name: string, width: number): Promise<Picture | undefined> {
  const [look, scene, ownWidth, ownHeight, codes, title, text = '', tag = '', button = ''] = name.split('_')
  const size = { width: Number(ownWidth), height: Number(ownHeight) }
  const isKnown = Object.hasOwn(posterLooks, look) && posterScenes.includes(scene as Scene)
  if (!isKnown || !title || !Object.values(size).every((side) => side > 0 && side <= 2000)) return undefined
  const emojis = codes.split('+').flatMap((code) => readEmoji(code) ?? [])
  const draw = (things: string[]) =>
    drawPoster({ ...size, look: look as PosterLook, scene: scene as Scene, title, text, tag, button, things })
  const paint = await (sharp ??= loadSharp())
  if (!paint) return drawn(draw(emojis.map((emoji) => dataUrl('image/webp', emoji))))
  const things = await Promise.all(emojis.map((emoji) => paint(emoji).png({ compressionLevel: 1 }).toBuffer()))
  const picture = draw(things.map((thing) => dataUrl('image/png', thing)))
  return paintSvg(paint, picture, size.width, width)
}

function emoji(code: string): Picture | undefined {
  const content = readEmoji(code)
  return content && { type: 'image/webp', content }
}

function logo(name: string) {
  const [tone, text] = name.split('_')
  return isTone(tone) && text ? drawn(drawLogo(text, tone)) : undefined
}

function icon(name: string) {
  const [icon, colour] = name.split('_')
  return /^[0-9a-f]{6}$/.test(colour) ? drawn(drawIcon(icon, colour)) : undefined
}

const kinds: Record<string, (name: string, width: number) => Picture | undefined | Promise<Picture | undefined>> = {
  goods,
  poster,
  emoji,
  logo,
  icon,
  upload: readUpload,
}

const ready = new Map<string, ReturnType<(typeof kinds)[string]>>()

export const pictures = new Hono().get('/:kind/:name', async (c) => {
  const { kind, name } = c.req.param()
  const asked = Number(c.req.query('w') ?? 600)
  const width = widths.find((width) => width >= asked) ?? widths.at(-1)!
  const key = `${kind}/${name}/${width}`
  if (!ready.has(key)) {
    if (ready.size > 3000) ready.clear()
    ready.set(key, Object.hasOwn(kinds, kind) ? kinds[kind](name, width) : undefined)
  }
  const picture = await ready.get(key)
  if (!picture) return c.notFound()
  return c.body(picture.content as string, 200, {
    'content-type': picture.type,
    'cache-control': 'public, max-age=604800',
    // Words of a picture come from its address: nothing in it may run.
    'content-security-policy': "default-src 'none'; img-src data:; style-src 'unsafe-inline'",
    'x-content-type-options': 'nosniff',
  })
})
