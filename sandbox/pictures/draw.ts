/*
 * Reads emoji files and draws product pictures, store logos and icons as SVG text. A product
 * picture takes its emoji as a URL, so the caller first reads the file with `readEmoji`, finds its
 * type with `emojiMimeType` and passes both on in a form that can be embedded. The drawing
 * functions share the helpers for gradients and the SVG frame. The icon set is the only state kept
 * between calls.
 */
import { createRequire } from 'node:module'
import { readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { tones, type Tone, type ProductView } from './picture-urls'
import { escapeXml, glowGradient, makeGradient, shadeGradient, makeSvg, systemFontAttribute } from './svg'

/**
 * ES modules have no `require` of their own. It is needed to find the folder of an installed
 * package and to load a JSON file later.
 */
const require = createRequire(import.meta.url)
const emojiFolder = join(dirname(require.resolve('@lobehub/fluent-emoji-3d/package.json')), 'assets')
const ownEmojiFolder = fileURLToPath(new URL('things', import.meta.url))

/**
 * Reads the picture of an emoji, given its code points such as "1f34a". Pictures in `things/` replace emojis that don't
 * suit a shop, such as a person on a mat where the mat is for sale.
 */
export function readEmoji(code: string): Buffer | undefined {
  // Only hex digits and hyphens pass, so the code can't contain a slash or dot that leads out of
  // the two folders.
  if (!/^[0-9a-f-]+$/.test(code)) return undefined
  // File names may have or lack the suffix "-fe0f", which asks for the colourful form of a
  // character. "2600" also tries "2600-fe0f", and "2600-fe0f" also tries "2600".
  const names = [code, `${code}-fe0f`, code.replace(/-fe0f$/, '')]
  for (const file of [join(ownEmojiFolder, `${code}.svg`), ...names.map((name) => join(emojiFolder, `${name}.webp`))]) {
    try {
      // A missing file throws, and the loop goes on to the next name.
      return readFileSync(file)
    } catch {}
  }
  return undefined
}

/**
 * An SVG is recognised only if the file begins with "<svg", so files in `things/` must not start
 * with an XML declaration or a space.
 */
export const emojiMimeType = (emoji: Buffer) =>
  emoji.toString('latin1', 0, 4) === '<svg' ? 'image/svg+xml' : 'image/webp'

/** Returns an SVG filter that changes the colour of a product but keeps its light and shadow. */
function makeDyeFilter(tint: string) {
  // Turns the hex digits into shares from 0 to 1: "ff8000" gives 1, about 0.502 and 0.
  const [red, green, blue] = [0, 2, 4].map((index) => parseInt(tint.slice(index, index + 2), 16) / 255)
  // The first three numbers weigh red, green and blue into one brightness, the fourth ignores
  // opacity, and the last adds a base. Black thus becomes 26% of the tint instead of staying
  // black, and white reaches the full tint, since 1.26 is cut to 1.
  const matrixRow = (colourValue: number) =>
    [0.3, 0.59, 0.11, 0, 0.26].map((light) => (light * colourValue).toFixed(3)).join(' ')
  // The last row keeps the opacity. Without `sRGB`, the filter would calculate in linear light and
  // give other colours.
  return `<filter id="dye" color-interpolation-filters="sRGB"><feColorMatrix values="${matrixRow(red)} ${matrixRow(green)} ${matrixRow(blue)} 0 0 0 1 0"/></filter>`
}

/** Draws a product picture: the product's own picture, `emojiUrl`, on a background. */
export function drawProductPicture(emojiUrl: string, tone: Tone, view: ProductView, tint?: string): string {
  // Each entry has the centre, the size and optionally the turn in degrees, on a canvas of 400 by
  // 400. Later entries cover earlier ones, so the large one of view 2 lies in front.
  const positions: Record<ProductView, [number, number, number, number?][]> = {
    0: [[200, 200, 286]],
    1: [[214, 224, 420, -10]],
    2: [
      [118, 178, 150, -12],
      [292, 184, 150, 12],
      [200, 226, 216],
    ],
    3: [[200, 166, 220]],
    4: [[200, 214, 300]],
  }
  const filter = tint ? ' filter="url(#dye)"' : ''
  // Positions are centres, but an image is placed by its corner: in view 0, 200 - 286 / 2 puts it
  // at 57. Its shadow lies at 200 + 286 * 0.47, about 334, near the lower edge.
  const placed = positions[view].map(([x, y, size, turn = 0]) => {
    const shadow = `<ellipse cx="${x}" cy="${y + size * 0.47}" rx="${size * 0.42}" ry="${size * 0.075}" fill="url(#shade)"/>`
    const picture = `<image xlink:href="${emojiUrl}" x="${x - size / 2}" y="${y - size / 2}" width="${size}" height="${size}"${filter} transform="rotate(${turn} ${x} ${y})"/>`
    return (view === 1 || view === 4 ? '' : shadow) + picture
  })
  const [light, deep] = tones[tone]
  // View 3 stands on a round pedestal, painted from the bottom edge over the side to the top. It
  // comes before the product, whose shadow then falls on the top.
  const stage =
    view === 3
      ? `<ellipse cx="200" cy="312" rx="148" ry="34" fill="${deep}"/><rect x="52" y="284" width="296" height="28" fill="${deep}"/><ellipse cx="200" cy="284" rx="148" ry="34" fill="url(#top)"/>`
      : ''
  return makeSvg(
    400,
    400,
    `<defs>${makeGradient('ground', view === 3 ? [light, light] : [light, deep])}${makeGradient('top', ['#fff', light])}${glowGradient}${shadeGradient}${tint ? makeDyeFilter(tint) : ''}</defs>
    <rect width="400" height="400" fill="url(#ground)"/><circle cx="200" cy="180" r="210" fill="url(#glow)"/>${stage}${placed.join('')}`,
  )
}

/** Background colours of store logos. They are darker than those of product pictures, since the letters are white. */
const logoColours: Record<Tone, [string, string]> = {
  fruit: ['#ffb04a', '#f57c1f'],
  fresh: ['#7cc96a', '#3b9a4c'],
  snack: ['#f7bd45', '#e08a1a'],
  drink: ['#4fc0a0', '#218a72'],
  clothes: ['#8296f0', '#5262cf'],
  bags: ['#cf9068', '#9c5b36'],
  digital: ['#5b7fa8', '#2c4666'],
  home: ['#c5a274', '#94703f'],
  beauty: ['#fb8fa9', '#e4527a'],
  baby: ['#ab8df2', '#7a58d4'],
  sport: ['#4fa9f0', '#1f74c9'],
  books: ['#c2a64a', '#8d7424'],
  brand: ['#ff774d', '#ff0000'],
}

/**
 * The letters shrink as the text grows: 108 for one character, 76 for two, 56 for three and 42 for
 * more.
 */
export const drawLogo = (text: string, tone: Tone) =>
  makeSvg(
    200,
    200,
    `<defs>${makeGradient('ground', logoColours[tone])}</defs><rect width="200" height="200" fill="url(#ground)"/><text x="100" y="106" dominant-baseline="middle" text-anchor="middle" font-size="${[108, 76, 56][text.length - 1] ?? 42}" font-weight="700" fill="#fff" ${systemFontAttribute}>${escapeXml(text)}</text>`,
  )

/**
 * Loaded at the first icon and then kept, since the file has the whole set.
 */
let iconSet: { icons: Record<string, { body: string }> } | undefined

/**
 * `colour` comes without "#". An unknown name gives `undefined`.
 */
export function drawIcon(name: string, colour: string) {
  iconSet ??= require('@iconify-json/mingcute/icons.json') as typeof iconSet
  const icon = iconSet!.icons[name]
  return icon && makeSvg(24, 24, icon.body.replaceAll('currentColor', `#${colour}`))
}
