/*
 * Checks how the retailer's colours adapt to the night, by turning the resulting CSS into numbers.
 * `colorAt` works out what a colour is with `--night` at 0 or 1, and `contrast` compares two such
 * colours. So most tests demand a contrast instead of fixed values, often against `#333333`, the
 * grey of the page at night. The last tests compare exact results and read the stylesheet that
 * sets `--night`.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { nightAwareBox, nightAwareCard } from './night-aware-boxes'
import { nightAwareGround, nightAwareInk, nightAwareLine, readableInkOn } from './night-aware-colors'

/** Values of the greys in `app.css`, by day and at night. */
const greys: Record<string, number[]> = {
  '--cf': [255, 51],
  '--cf5': [245, 0],
  '--c26': [38, 255],
  '--c6': [102, 204],
  '--c0': [0, 255],
}
/** Returns red, green and blue as the browser shows them. */
function colorAt(color: string, night: 0 | 1): number[] {
  // Tries a grey token first, then the `calc` parts of `dayNightColor`, then plain hex. Opacity is
  // ignored, so a transparent colour counts as solid.
  const grey = greys[/^var\((.+)\)$/.exec(color)?.[1] ?? '']
  if (grey) return [0, 1, 2].map(() => grey[night])
  const moving = [...color.matchAll(/calc\((\d+) \+ (-?\d+) \* var\(--night\)\)/g)]
  if (moving.length) return moving.map(([, day, change]) => Number(day) + Number(change) * night)
  // Doubles the digits of a short colour: `#333` becomes `333333`. Six digits don't match and
  // stay.
  const hex = color.slice(1).replace(/^(.)(.)(.)$/, '$1$1$2$2$3$3')
  return hex.match(/../g)!.map((pair) => Number.parseInt(pair, 16))
}
const luminanceOf = ([red, green, blue]: number[]) =>
  0.2126 * (red / 255) ** 2.2 + 0.7152 * (green / 255) ** 2.2 + 0.0722 * (blue / 255) ** 2.2 + 0.05
/**
 * The 0.05 is already in both brightnesses, so white and black give 1.05 / 0.05 = 21, in either
 * order.
 */
function contrast(one: string, other: string, night: 0 | 1) {
  const ratio = luminanceOf(colorAt(one, night)) / luminanceOf(colorAt(other, night))
  return Math.max(ratio, 1 / ratio)
}

const designs = [
  ['#fff', '#333333'],
  ['#FFFFFF', '#000'],
  ['#fff8dc', '#5a3b00'],
  ['#ffd400', '#333'],
  ['#d8150b', '#ffffff'],
  ['#262626', '#e8c070'],
  ['#0a3d62', '#f5f0e0'],
  ['#f0f8ff', '#0000ff'],
  ['#cccccc', '#0000ff'],
  ['#d8150b', '#f5f5f5'],
  ['#262626', '#cccccc'],
  ['var(--cf)', '#333333'],
  ['var(--c26)', 'var(--cf5)'],
]

test.each(designs)('on %s a text in %s can be read at night as by day', (ground, ink) => {
  const colors = [nightAwareGround(ground), nightAwareInk(ink)] as const
  // Black on white has 21 by day, but even white on `#333333` reaches only about 13.3. The cap of
  // 12 therefore demands 11.4 at most.
  expect(contrast(...colors, 1)).toBeGreaterThan(0.95 * Math.min(contrast(...colors, 0), 12))
})

test.each(designs)(
  'at night, a box in %s keeps its contrast to its text in %s, and stands out from the dark page',
  (ground, ink) => {
    const { background, color } = nightAwareBox(ground, ink)
    expect(contrast(background, color, 1)).toBeCloseTo(contrast(background, color, 0), 1)
    // Unchanged, `#0a3d62` would have a contrast of only about 1.1 here, so this fails unless dark
    // boxes exchange their colours.
    expect(contrast(background, '#333333', 1)).toBeGreaterThan(1.8)
  },
)

test('by day, the retailer’s colours stay as they were set, also tokens and gradients', () => {
  expect(colorAt(nightAwareGround('#fff8dc'), 0)).toEqual([255, 248, 220])
  expect(colorAt(nightAwareInk('var(--freight-c)'), 0)).toEqual([0, 78, 224])
  expect(nightAwareGround('var(--bg-content-c)')).toBe('var(--cf)')
  expect(nightAwareGround('var(--cf5)')).toBe('var(--cf5)')
  expect(nightAwareGround('var(--btn-primary-bgc)')).toMatch(
    /^linear-gradient\(135deg, rgb\(calc\(255 .+\) 0%, rgb\(.+\) 100%\)$/,
  )
})

test('`--night` is 1 in night mode, but 0 on backgrounds that the retailer has chosen', () => {
  const styles = readFileSync('src/app.css', 'utf8')
  // `[^}]+` can't leave the rule, so a `--night` further down doesn't count.
  expect(styles).toMatch(/\.cms-ground \{[^}]+--night: 0;/)
  expect(styles).toMatch(/\.theme--dark \{[^}]+--night: 1;/)
})

test.each(['rgba(0, 0, 0, 0.1)', 'rgba(255, 255, 255, 0.85)'])(
  'at night, the text of a box in the transparent colour %s can be read on the page',
  (ground) => {
    const { background, color } = nightAwareBox(ground, '#333333')
    expect(contrast(color, '#333333', 1)).toBeGreaterThan(10)
    expect(contrast(color, background, 1)).toBeGreaterThan(10)
  },
)

test('at night a pale line stays faint, and a dark one clear', () => {
  // `#e5e5e5` becomes a grey of 65 at night, which keeps its contrast of about 1.25.
  for (const line of ['#e5e5e5', '#b0b0b0'])
    expect(contrast(nightAwareLine(line), '#333333', 1)).toBeCloseTo(contrast(line, '#ffffff', 0), 1)
  expect(contrast(nightAwareLine('#333'), '#333333', 1)).toBeGreaterThan(10)
})

// A gradient is judged by its first colour: `#ff774d` has a brightness of about 0.4, below the
// limit of 0.5, so the text is white.
test.each([
  ['#ffffff', '#262626'],
  ['#ffd400', '#262626'],
  ['rgba(0, 0, 0, 0.1)', ''],
  ['var(--bg-content-c)', '#262626'],
  ['linear-gradient(90deg, #ff774d, #ff0000)', '#fff'],
  ['#262626', '#fff'],
  ['#d8150b', '#fff'],
])('on the background %s, the app’s own text has the colour %s', (ground, textColor) =>
  expect(readableInkOn(ground)).toBe(textColor),
)

test('the text of a card with a pale background turns light at night', () => {
  expect(nightAwareCard('#fff8dc').color).toBe('var(--c26)')
  expect(nightAwareCard('')).toEqual({})
})
