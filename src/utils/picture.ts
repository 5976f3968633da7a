// Draws posters: pictures of a product or an invitation with a QR code, which shoppers send to their friends.
import { hideLoading, showLoading } from '@/kit/feedback'
import { downloadFile } from '@/kit/upload'

/**
 * Kinds of pictures, by the beginning of their base64 text. The kind in the "data:" part before this text can't be
 * used, since the app calls each member's invitation code a gif, whatever the service sends.
 */
const kinds: Record<string, string> = { iVBOR: 'png', '/9j/': 'jpeg', R0lGO: 'gif', UklGR: 'webp' }

/**
 * Returns the base64 text of a picture without its "data:" part, and the kind of the picture. `kind` is missing if the
 * text isn't a PNG, JPEG, GIF or WebP picture.
 */
export function parseBase64Picture(data: string) {
  const text = data.slice(data.indexOf(',') + 1).replace(/\s/g, '')
  const start = Object.keys(kinds).find((sign) => text.startsWith(sign))
  return { text, kind: start && kinds[start] }
}

/** Converts a picture from base64 to a local address. */
export async function shareImageToPath(data: string): Promise<string> {
  const { text, kind = 'png' } = parseBase64Picture(data)
  const bytes = Uint8Array.from(atob(text), (sign) => sign.charCodeAt(0))
  return URL.createObjectURL(new Blob([bytes], { type: `image/${kind}` }))
}

/** Edges of a drawn item: left (`sx`), top (`sy`), right (`ex`) and bottom (`ey`). */
export interface PosterBox {
  sx: number
  sy: number
  ex: number
  ey: number
}

interface BoxPosition {
  x?: number
  y?: number
  w?: number
  h?: number
}

interface PosterBase extends BoxPosition {
  name?: string
  /**
   * Returns the item's place. It can depend on the item that was drawn before it, and on all earlier items that have a
   * name.
   */
  callBack?: (previous: PosterBox, named: Record<string, PosterBox>) => BoxPosition
}

type Corner = 'tl' | 'tr' | 'br' | 'bl'

export interface PosterImage extends PosterBase {
  type: 'image'
  src: string
  drawType?: 'rect' | 'arc'
  /**
   * Keeps the picture's proportions: `h` is ignored, and the height follows from the width. If neither the picture nor
   * the poster has a `mode`, the picture fills the box of `w` and `h`, and is cut off at the edges.
   */
  mode?: 'widthFix'
  r?: number
  borderType?: Corner[]
}

interface PosterRect extends PosterBase {
  type: 'rect'
  color?: string
  r?: number
  borderType?: Corner[]
  /** Width of the outline. If set, only the outline is drawn. */
  outline?: number
  shadow?: { show?: boolean; blur?: number; color?: string }
}

export interface PosterText extends PosterBase {
  type: 'text'
  text: string
  color?: string
  font?: { size?: number; weight?: string | number; family?: string }
  /**
   * `num` is the largest number of lines: a text that is too long ends with "…". `width` is the thickness of the line
   * through the text.
   */
  line?: { height?: number; num?: number; style?: 'lineThrough'; width?: number }
  textAlign?: 'center' | 'right'
  /** Also breaks lines within words that would fit on the next line. */
  wordWrap?: 'break-word'
  /** Space that the first line leaves at its beginning, such as for a label. */
  indent?: number
}

export type PosterItem = PosterImage | PosterRect | PosterText

interface PosterSettings {
  width: number
  height: number
  /** `mode` of all pictures that don't have their own. */
  mode?: 'widthFix'
  /** Whether a loading message covers the page while the poster is drawn. */
  loading?: boolean
  background?: { type?: 'color'; color: string; r?: number; w?: number; h?: number }
}

type Builder = (size: { width: number; height: number }) => (PosterItem | false | null | undefined | '' | 0)[]

async function loadPicture(src: string): Promise<HTMLImageElement | undefined> {
  // Downloads pictures of other websites first. Browsers don't export a canvas that contains a foreign picture.
  const isForeign = /^https?:/.test(src) && new URL(src).origin !== location.origin
  const image = new Image()
  try {
    image.src = isForeign ? await downloadFile(src) : src
    await image.decode()
    return image
  } catch (error) {
    console.error('poster picture', error) // the poster is drawn without this picture
  } finally {
    if (isForeign) URL.revokeObjectURL(image.src)
  }
}

/**
 * Number of pixels for each unit of length on the poster. With fewer pixels, small QR codes and letters would be
 * blurred on phones.
 */
const density = 2

/** Draws a list of pictures, texts and rectangles into one picture. Later items cover earlier ones. */
export class PosterCanvas {
  private readonly canvas = document.createElement('canvas')
  private readonly context = this.canvas.getContext('2d')!

  constructor(private readonly settings: PosterSettings) {
    this.canvas.width = settings.width * density
    this.canvas.height = settings.height * density
    this.context.scale(density, density)
    this.context.imageSmoothingQuality = 'high'
  }

  async createdSharePoster(build: Builder): Promise<{ success: boolean; data: string }> {
    const { width, height, loading } = this.settings
    if (loading) showLoading('加载中', true)
    try {
      const items = build({ width, height }).filter((item) => !!item)
      await this.drawItems(items)
      const picture = await new Promise<Blob | null>((done) => this.canvas.toBlob(done))
      return picture ? { success: true, data: URL.createObjectURL(picture) } : { success: false, data: '' }
    } catch (error) {
      console.error('poster', error)
      return { success: false, data: '' }
    } finally {
      if (loading) hideLoading()
    }
  }

  toBase64 = async (): Promise<string> => this.canvas.toDataURL()

  private async drawItems(items: PosterItem[]) {
    const { width, height, background } = this.settings
    const pictures = await Promise.all(items.map((item) => (item.type === 'image' ? loadPicture(item.src) : undefined)))
    this.context.clearRect(0, 0, width, height)
    if (background) this.drawRect({ w: width, h: height, ...background, type: 'rect' })

    const named: Record<string, PosterBox> = {}
    let previous: PosterBox = { sx: 0, sy: 0, ex: 0, ey: 0 }
    items.forEach((item, index) => {
      const placed = { ...item, ...item.callBack?.(previous, named) }
      this.context.save()
      if (placed.type === 'text') previous = this.drawText(placed)
      else if (placed.type === 'rect') previous = this.drawRect(placed)
      else previous = this.drawImage(placed, pictures[index])
      this.context.restore()
      if (item.name) named[item.name] = previous
    })
  }

  private traceBox({ x = 0, y = 0, w = 0, h = 0, r = 0, borderType }: Omit<PosterRect, 'type'>): PosterBox {
    const corners: Corner[] = ['tl', 'tr', 'br', 'bl']
    this.context.beginPath()
    this.context.roundRect(
      x,
      y,
      w,
      h,
      corners.map((corner) => (!borderType || borderType.includes(corner) ? r : 0)),
    )
    return { sx: x, sy: y, ex: x + w, ey: y + h }
  }

  private drawRect(item: Omit<PosterRect, 'type'> & { type: string }): PosterBox {
    const { context } = this
    const { color = '#000', outline, shadow } = item
    const box = this.traceBox(item)
    if (shadow?.show) {
      context.shadowBlur = shadow.blur ?? 10
      context.shadowColor = shadow.color ?? 'rgba(0, 0, 0, 0.2)'
    }
    context.fillStyle = color
    context.strokeStyle = color
    context.lineWidth = outline ?? 0
    if (outline) context.stroke()
    else context.fill()
    return box
  }

  private drawImage(item: PosterImage, picture?: HTMLImageElement): PosterBox {
    const { x = 0, y = 0, w = picture?.naturalWidth ?? 0, drawType } = item
    const keepsShape = (item.mode ?? this.settings.mode) === 'widthFix' || item.h === undefined
    const ratio = picture ? picture.naturalHeight / picture.naturalWidth : undefined
    const h = keepsShape && ratio ? w * ratio : (item.h ?? w)
    const box = this.traceBox({ ...item, x, y, w, h, r: drawType === 'arc' ? Math.max(w, h) : item.r })
    if (!picture || !ratio) {
      this.context.fillStyle = '#eee'
      this.context.fill()
      return box
    }

    this.context.clip()
    const scale = Math.max(w / picture.naturalWidth, h / picture.naturalHeight)
    const [fullWidth, fullHeight] = [picture.naturalWidth * scale, picture.naturalHeight * scale]
    this.context.drawImage(picture, x + (w - fullWidth) / 2, y + (h - fullHeight) / 2, fullWidth, fullHeight)
    return box
  }

  private drawText(item: PosterText): PosterBox {
    const { context } = this
    const { x = 0, y = 0, w, color = '#262626', font = {}, line = {}, textAlign, indent = 0 } = item
    const { size = 28, weight = 'normal', family = 'PingFangSC, PingFang SC' } = font
    const lineHeight = line.height ?? size * 1.2
    context.font = `${weight} ${size}px ${family}, sans-serif`
    context.fillStyle = color
    context.strokeStyle = color
    context.lineWidth = line.width ?? 1
    context.textBaseline = 'middle'

    const lines = this.limitLines(this.breakLines(item), line.num, w)
    const widths = lines.map((text) => context.measureText(text).width)
    const room = w ?? Math.max(...widths) + indent
    lines.forEach((text, index) => {
      const rest = room - widths[index]
      const start = textAlign === 'right' ? rest : textAlign === 'center' ? rest / 2 : index ? 0 : indent
      const middle = y + lineHeight * (index + 0.5)
      context.fillText(text, x + start, middle)
      if (line.style !== 'lineThrough') return
      context.beginPath()
      context.moveTo(x + start, middle)
      context.lineTo(x + start + widths[index], middle)
      context.stroke()
    })
    return { sx: x, sy: y, ex: x + room, ey: y + lineHeight * lines.length }
  }

  private limitLines(lines: string[], mostLines = Infinity, width = Infinity): string[] {
    if (lines.length <= mostLines) return lines
    const last = [...lines.slice(mostLines - 1).join('')]
    while (last.length && this.context.measureText(`${last.join('')}…`).width > width) last.pop()
    return [...lines.slice(0, mostLines - 1), `${last.join('')}…`]
  }

  private breakLines({ text, w, wordWrap, indent = 0 }: PosterText): string[] {
    const lines = ['']
    const addText = (part: string) => {
      const longer = lines.at(-1)! + part
      const room = (w ?? Infinity) - (lines.length === 1 ? indent : 0)
      if (this.context.measureText(longer.trimEnd()).width <= room) lines[lines.length - 1] = longer
      else if (lines.at(-1) || lines.length === 1) lines.push(part)
      else lines[lines.length - 1] = part
    }
    for (const word of text.match(/[\x21-\x7e]+\s*|[^]/gu) ?? []) {
      const isTooLong = this.context.measureText(word.trimEnd()).width > (w ?? Infinity)
      for (const part of isTooLong || wordWrap ? word : [word]) addText(part)
    }
    return lines
  }
}
