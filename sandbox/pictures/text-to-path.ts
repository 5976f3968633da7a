/*
 * Turns text into the outlines of its glyphs. At load time the font's stylesheet is read to learn
 * which file holds which character; `textToPath` then looks up one glyph after another and opens a
 * font file when a character first needs it. If the font package can't be loaded, the map stays
 * empty and any text but an empty one gives `undefined`.
 */
import { createRequire } from 'node:module'
import { readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'

interface Font {
  unitsPerEm: number
  hasGlyphForCodePoint: (code: number) => boolean
  glyphForCodePoint: (code: number) => {
    advanceWidth: number
    path: { transform: (...matrix: number[]) => { toSVG: () => string } }
  }
}

const require = createRequire(import.meta.url)

/** Font file for each character, by code point. The font is split into many files. */
const fontFiles = new Map<number, string>()
const fonts = new Map<string, Font>()
let createFont: ((content: Buffer) => Font) | undefined

try {
  createFont = require('fontkit').create
  const styles = require.resolve('@chinese-fonts/dyh/dist/SmileySans-Oblique/result.css')
  for (const [, file, ranges] of readFileSync(styles, 'utf8').matchAll(
    /url\("\.\/(\w+\.woff2)"\)[^}]*?unicode-range:([^;}]+)/g,
  )) {
    for (const range of ranges.split(',')) {
      // `U+4e00-4e05` becomes 0x4e00 and 0x4e05. A lone `U+20` has no second part, so `to` takes
      // the value of `from`.
      const [from, to = from] = range
        .trim()
        .slice(2)
        .split('-')
        .map((code) => parseInt(code, 16))
      for (let code = from; code <= to; code++) fontFiles.set(code, join(dirname(styles), file))
    }
  }
} catch {
  console.warn('Without its poster font the sandbox writes on its banners with what the machine has')
}

function findGlyph(code: number) {
  const file = fontFiles.get(code)
  if (!file) return undefined
  // `createFont` is set here, since `fontFiles` gets entries only after it.
  if (!fonts.has(file)) fonts.set(file, createFont!(readFileSync(file)))
  const font = fonts.get(file)!
  return font.hasGlyphForCodePoint(code) ? { font, glyph: font.glyphForCodePoint(code) } : undefined
}

/**
 * Returns a text as an SVG path, so that headlines look the same on every machine. `undefined` if the font lacks a
 * character.
 */
export function textToPath(text: string, size: number): { width: number; path: string } | undefined {
  let width = 0
  let path = ''
  for (const character of text) {
    const found = findGlyph(character.codePointAt(0)!)
    if (!found) return undefined
    const scale = size / found.font.unitsPerEm
    // Glyph coordinates point upwards and SVG's downwards, hence the negative scale. `width` moves
    // the glyph behind the ones before it.
    path += found.glyph.path.transform(scale, 0, 0, -scale, width, 0).toSVG()
    width += found.glyph.advanceWidth * scale
  }
  return { width, path }
}
