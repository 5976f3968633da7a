/*
 * Turns a text into SVG path data and its total width, sign by sign. When the module loads, it
 * notes which font file holds which code point. `outline` then asks `fontOf` for each sign, which
 * reads and parses a file the first time one of its signs comes up and keeps it in `fonts`. If
 * loading fails at the start, `slices` stays empty and a text with any sign in it gives
 * `undefined`.
 */
import { createRequire } from 'node:module'
import { readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'

interface Glyph {
  advanceWidth: number
  getPath: (x: number, y: number, size: number) => { toPathData: (decimals: number) => string }
}
interface Font {
  unitsPerEm: number
  charToGlyph: (sign: string) => Glyph
}

const require = createRequire(import.meta.url)
const packageName = '@fontsource/zcool-qingke-huangyou'

/** The font comes in about a hundred files, each with some of the signs. */
const slices = new Map<number, string>()
const fonts = new Map<string, Font>()
let parse: ((content: ArrayBuffer) => Font) | undefined

try {
  parse = require('opentype.js').parse
  const ranges = require(`${packageName}/unicode.json`) as Record<string, string>
  for (const [name, text] of Object.entries(ranges)) {
    for (const range of text.split(',')) {
      // "U+4e00-4e05" covers six code points, whereas "U+20" has no second part, so that `to`
      // becomes `from`.
      const [from, to = from] = range
        .slice(2)
        .split('-')
        .map((code) => parseInt(code, 16))
      for (let code = from; code <= to; code++) slices.set(code, name.replace(/\W/g, ''))
    }
  }
} catch {
  console.warn('Without its poster font the sandbox writes on its banners with what the machine has')
}

function fontOf(sign: string) {
  const slice = slices.get(sign.codePointAt(0)!)
  if (!slice) return undefined
  if (!fonts.has(slice)) {
    const folder = dirname(require.resolve(`${packageName}/unicode.json`))
    const file = readFileSync(join(folder, 'files', `zcool-qingke-huangyou-${slice}-400-normal.woff`))
    // Copying gives a buffer that holds exactly the file's bytes, as a Node `Buffer` may be a view
    // into a larger one. `parse` is set here, since `slices` is filled only after it.
    fonts.set(slice, parse!(new Uint8Array(file).buffer))
  }
  return fonts.get(slice)
}

/** Headlines are drawn as outlines, so that they look alike on every machine. Nothing for a sign that the font lacks. */
export function outline(text: string, size: number): { width: number; path: string } | undefined {
  let width = 0
  let path = ''
  for (const sign of text) {
    const font = fontOf(sign)
    if (!font) return undefined
    const glyph = font.charToGlyph(sign)
    path += glyph.getPath(width, 0, size).toPathData(1)
    // Font units become px: 500 of 1000 units per em at size 40 move the next sign by 20.
    width += (glyph.advanceWidth / font.unitsPerEm) * size
  }
  return { width, path }
}
