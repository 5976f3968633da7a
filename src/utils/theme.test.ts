/*
 * Checks how design settings become CSS values, and whether the colours in `app.css` leave text
 * readable. The first tests compare results of `theme.ts` and the settings with fixed values. The
 * last ones read the stylesheet itself: `coloursOf` collects the variables of one rule, and
 * `contrast` compares two of them through `luminanceOf`.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { settings } from './settings'
import { addUnit, cssVar, toBackground, toTextColor, styleText, themeColor } from './theme'

test('the settings contain all 104 design values', () => {
  expect(Object.keys(settings.css)).toHaveLength(104)
})

// A text is looked up only if it is a single reference and nothing else, so "var(--primary-c) 0%"
// comes back unchanged.
test.each([
  ['var(--primary-c)', '#FF0000'],
  ['var(--nope)', undefined],
  ['var(--primary-c) 0%', 'var(--primary-c) 0%'],
  [24, 24],
])('cssVar of %s is %s', (value, result) => {
  expect(cssVar<unknown>(value)).toBe(result)
})

test.each([
  ['#FFF', 'var(--cf)'],
  ['#FF774D', '#FF774D'],
  ['$--font-primary-c', 'var(--c26)'],
  ['$--btn-info-bgc', 'linear-gradient(90deg, #FEA500 0%, #FFBC00 100%)'],
])('themeColor of %s is %s', (colour, result) => {
  expect(themeColor(colour)).toBe(result)
})

test.each([
  [24, 'calc(24 * var(--rpx))'],
  ['-8.5', 'calc(-8.5 * var(--rpx))'],
  ['0 24rpx', '0 calc(24 * var(--rpx))'],
  ['24px', '24px'],
  ['auto', 'auto'],
])('addUnit of %s is %s', (value, result) => {
  expect(addUnit(value)).toBe(result)
})

test('a setting of the retailer can not bring a second property into a style', () => {
  // The whole value with ";" is dropped, not just its second part.
  expect(styleText({ color: 'red;position:fixed', width: '10px', height: false })).toBe('width:10px')
})

test.each([
  ['#FF7F4E', 'var(--orange)'],
  ['#e00000', 'var(--red)'],
  ['#262626', 'var(--c26)'],
  ['#123456', '#123456'],
])('toTextColor of %s is %s', (colour, result) => {
  expect(toTextColor(colour)).toBe(result)
})

// `#262626` first becomes `var(--c26)` and is then turned back into the fixed grey, so that the
// ground stays dark at night.
test.each([
  ['#262626', '#262626'],
  ['#999999', '#6c6c6c'],
  ['#f5f5f5', 'var(--cf5)'],
  ['linear-gradient(#ff0000, #123456)', 'linear-gradient(var(--red-ground), #123456)'],
])('toBackground of %s is %s', (colour, result) => {
  expect(toBackground(colour)).toBe(result)
})

/**
 * Returns the colours of a rule in `app.css`, by the names of their variables. `selector` is the beginning of the rule.
 */
function coloursOf(selector: string) {
  const styles = readFileSync('src/app.css', 'utf8')
  const rule = styles.slice(styles.indexOf(selector), styles.indexOf('}', styles.indexOf(selector)))
  const found = rule.matchAll(/(?<name>--[\w-]+): #(?<hex>\w+)/g)
  // Short colours are doubled, such as `fff` to `ffffff`, since `luminanceOf` reads two digits per
  // channel.
  return new Map(
    Array.from(found, ({ groups }) => [groups!.name, groups!.hex.replace(/^(\w)(\w)(\w)$/, '$1$1$2$2$3$3')]),
  )
}
function luminanceOf(hex = '') {
  const luminanceShareAt = (start: number) => (Number.parseInt(hex.slice(start, start + 2), 16) / 255) ** 2.2
  // The 0.05 is already added here, so `contrast` only has to divide: white gives 1.05 and black
  // 0.05, a ratio of 21.
  return 0.2126 * luminanceShareAt(0) + 0.7152 * luminanceShareAt(2) + 0.0722 * luminanceShareAt(4) + 0.05
}
function contrast(one?: string, other?: string) {
  const ratio = luminanceOf(one) / luminanceOf(other)
  return Math.max(ratio, 1 / ratio)
}

const day = coloursOf(':root,\n.cms-ground')
/**
 * Variables that the dark rule doesn't set keep their value by day.
 */
const night = new Map([...day, ...coloursOf(':root.theme--dark')])
test.each([
  ['day', day],
  ['night', night],
])('every ink can be read on every ground by %s', (_, colours) => {
  // A variable that isn't found makes the ratio `NaN`, which fails the test too.
  for (const ink of ['--c26', '--c6', '--c9', '--red', '--amber', '--orange', '--link', '--green'])
    for (const ground of ['--cf', '--cf5'])
      expect(contrast(colours.get(ink), colours.get(ground)), `${ink} on ${ground}`).toBeGreaterThanOrEqual(4.5)
})

test.each(['--red-ground', '--hot-ground', '--green-ground'])('white can be read on %s', (ground) => {
  expect(contrast('ffffff', coloursOf(':root {').get(ground))).toBeGreaterThanOrEqual(4.5)
})
