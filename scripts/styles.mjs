// Finds styles in the built app that the oldest supported phones don't know, and styles that let a swipe leave the app.
// `niceties` lists styles that these phones can do without.
import { readFileSync, readdirSync } from 'node:fs'
import postcss from 'postcss'
import { css, isTooNew } from './too-new.mjs'

const niceties = [
  'contain-intrinsic-height',
  'contain-intrinsic-size',
  'content-visibility',
  'overflow-anchor',
  'overflow-clip-margin',
  'overscroll-behavior',
  'overscroll-behavior-x',
  'overscroll-behavior-y',
  'scrollbar-width',
  'text-wrap',
]

const isUnsupported = (entry) => !!entry?.__compat && isTooNew(entry.__compat)

/** Compatibility data of CSS functions and units by name. The package lists them at different depths. */
const types = new Map()
function collectTypes(node) {
  for (const [name, entry] of Object.entries(node)) {
    if (name === '__compat') continue
    if (entry.__compat) types.set(name, [...(types.get(name) ?? []), entry])
    collectTypes(entry)
  }
}
collectTypes(css.types)
const isUnsupportedType = (name) => types.has(name) && types.get(name).every(isUnsupported)

const found = new Map()
const addFinding = (what, where) => found.set(what, [...(found.get(what) ?? []), where])

function checkStyles(styles) {
  styles.walkAtRules(({ name, params }) => {
    if (isUnsupported(css['at-rules'][name])) addFinding(`@${name}`, params)
  })
  styles.walkRules(({ selector }) => {
    for (const [, name] of selector.matchAll(/:([a-z][a-z-]+)/g))
      if (isUnsupported(css.selectors[name])) addFinding(`:${name}`, selector)
  })
  styles.walkDecls(({ prop, value: text, parent }) => {
    // `overscroll-behavior` on a list would keep a sideways swipe from reaching the rule for `html`. The browser would
    // then go back in its own history and leave the app.
    const keepsSwipes = /^overscroll-behavior(-x)?$/.test(prop) && parent.selector !== 'html'
    if (keepsSwipes) addFinding(`${prop} instead of overscroll-behavior-y`, parent.selector)
    const isAskedFor = parent.parent.name === 'supports' || parent.some((other) => other.prop === `-webkit-${prop}`)
    if (isAskedFor || niceties.includes(prop)) return
    const value = text.replace(/url\(("[^"]*"|[^)]*)\)/g, '')
    const where = `${parent.selector} { ${prop}: ${value} }`
    const values = css.properties[prop]
    if (isUnsupported(values)) addFinding(prop, where)
    for (const word of value.split(/[\s,]+/)) if (isUnsupported(values?.[word])) addFinding(`${prop}: ${word}`, where)
    for (const [, name] of value.matchAll(/([a-z-]+)\(/g)) if (isUnsupportedType(name)) addFinding(`${name}()`, where)
    for (const [, name] of value.matchAll(/([a-z]+)\(from /g))
      if (isUnsupported(css.types.color[name]?.relative_syntax)) addFinding(`${name}(from)`, where)
    for (const [, unit] of value.matchAll(/(?<![#\w])[\d.]+([a-z]+)\b/g))
      if (isUnsupportedType(unit)) addFinding(unit, where)
  })
}

const inPage = readFileSync('dist/index.html', 'utf8').matchAll(/<style>(.*?)<\/style>/gs)
for (const [, text] of inPage) checkStyles(postcss.parse(text))
for (const name of readdirSync('dist/assets').filter((file) => file.endsWith('.css')))
  checkStyles(postcss.parse(readFileSync(`dist/assets/${name}`, 'utf8')))

for (const [what, where] of found) console.log(`${what}\n  ${where.slice(0, 5).join('\n  ')}`)
process.exit(found.size ? 1 : 0)
