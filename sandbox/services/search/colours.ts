import { emojiCodePointsOf } from '../../pictures/picture-urls'
import { readEmoji } from '../../pictures/draw'
import { loadSharp } from '../../pictures/paint'
import { products, type Product } from '../../world'

/** A rectangle within a picture, in px. */
export interface PictureArea {
  left: number
  top: number
  width: number
  height: number
}

const hues = 12
/** Amount of each hue in a picture, followed by the amounts of black and of grey. */
type Palette = number[]

/** Measures the colours of a picture. Strong colours count more, since backgrounds are mostly pale. */
function readPalette(pixels: Buffer): Palette {
  const palette: Palette = Array.from({ length: hues + 2 }, () => 0)
  for (let index = 0; index < pixels.length; index += 4) {
    const [red, green, blue, alpha] = pixels.subarray(index, index + 4)
    const [most, least] = [Math.max(red, green, blue), Math.min(red, green, blue)]
    const spread = most - least
    if (alpha < 128) continue
    if (spread < 50) palette[most < 90 ? hues : hues + 1] += most > 225 ? 0 : 0.3
    else {
      const sixth =
        most === red ? (green - blue) / spread : most === green ? 2 + (blue - red) / spread : 4 + (red - green) / spread
      const hue = ((sixth + 6) % 6) * (hues / 6)
      // A colour between two hues counts partly for each of them.
      palette[Math.floor(hue) % hues] += (spread / 255) * (1 - (hue % 1))
      palette[Math.ceil(hue) % hues] += (spread / 255) * (hue % 1 || 1)
    }
  }
  return palette
}

const vectorLengthOf = (palette: Palette) => Math.hypot(...palette)
const colourSimilarity = (a: Palette, b: Palette) =>
  a.reduce((sum, part, index) => sum + part * b[index], 0) / (vectorLengthOf(a) * vectorLengthOf(b) || 1)

const palettesByEmoji = new Map<string, Promise<Palette>>()

/**
 * Returns the products whose colours are similar to those in a part of the picture, the most similar first. `undefined`
 * if this machine can't read pictures.
 */
export async function findProductsByColour(
  picture: Buffer,
  chooseRegion: (size: { width: number; height: number }) => PictureArea,
  isWanted: (product: Product) => boolean,
): Promise<Product[] | undefined> {
  const paint = await loadSharp()
  if (!paint) return undefined
  const readImagePalette = async (image: ReturnType<typeof paint>) =>
    readPalette(await image.resize(32, 32, { fit: 'fill' }).ensureAlpha().raw().toBuffer())
  const productPaletteOf = ({ emoji }: Product) => {
    if (!palettesByEmoji.has(emoji))
      palettesByEmoji.set(emoji, readImagePalette(paint(readEmoji(emojiCodePointsOf(emoji))!)))
    return palettesByEmoji.get(emoji)!
  }

  const upright = await paint(picture).rotate().png().toBuffer()
  const region = chooseRegion(await paint(upright).metadata())
  const wanted = await readImagePalette(paint(upright).extract(region))
  const found = await Promise.all(
    products
      .filter(isWanted)
      .map(async (product) => ({ product, like: colourSimilarity(wanted, await productPaletteOf(product)) })),
  )
  return found
    .filter(({ like }) => like > 0.7)
    .toSorted((a, b) => b.like - a.like)
    .map(({ product }) => product)
}
