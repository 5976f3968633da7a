// Checks which folders import from which. A layer imports only from itself and from layers before it in `layers`, and
// features in `pages/` never import from each other. A component's tag in a template counts as an import, too. The
// sandbox's files must not import in a circle.
import { existsSync, readFileSync, readdirSync } from 'node:fs'
import { basename, join } from 'node:path'

const layers = ['kit', 'utils', 'api', 'store', 'router', 'hooks', 'components', 'shop', 'pages']

/** Folders of `shop/`. Each imports only from folders in the lines above it. */
const rooms = [
  ['block', 'people'], // `block`: parts of pages that the retailer lays out; `people`: members and what they like
  ['goods', 'account', 'share', 'address', 'live'],
  ['station'],
  ['coupon', 'card', 'store', 'product', 'payment', 'invoice', 'kept', 'lottery'],
  ['question', 'search', 'after-sale', 'sku'],
  ['promotion'],
  ['order', 'community', 'group-buying', 'earning', 'game', 'papers'],
  ['cms'], // blocks for the pages that the retailer lays out, made of parts from the folders above
  ['cart', 'category', 'mine', 'page'], // parts of the tab pages, and parts that lie over every page
]
const roomLevel = (room) => rooms.findIndex((line) => line.includes(room))

const filesIn = (folder) =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((file) => /\.(ts|vue)$/.test(file))

/** Returns the paths that a file imports or re-exports, relative to `src/` or `sandbox/`. */
const importsOf = (file, text, isCounted = () => true) =>
  [...text.matchAll(/(?:^|\s)(?:(import|export)\s+(type\s)?[^'"`;]*?from\s*|import\s*\(?\s*)'(@\/|\.\.?\/)([^']*)'/g)]
    .filter(([, , isType]) => isCounted(!!isType))
    .map(([, , , start, path]) => (start === '@/' ? path : join(file, '..', start, path)))

const files = filesIn('src')
const shopParts = new Map(
  files
    .filter((file) => /^shop\/.*\.vue$/.test(file))
    .map((file) => [basename(file, '.vue').toLowerCase(), file.split('/')[1]]),
)

const faults = files.flatMap((file) => {
  const [layer, own] = file.split('/')
  const level = layers.indexOf(layer)
  if (level < 0) return [] // files directly in `src/`, such as main.ts, may import everything
  if (layer === 'shop' && roomLevel(own) < 0) return [`src/${file}: name the room "${own}" in scripts/layers.mjs`]

  const text = readFileSync(`src/${file}`, 'utf8')
  const [, template = ''] = text.split('\n<template')
  const uses = [
    ...importsOf(file, text).map((path) => {
      const [to, part] = path.split('/')
      return { to, part }
    }),
    ...[...template.matchAll(/<([\w-]+)/g)]
      .map(([, tag]) => ({ to: 'shop', part: shopParts.get(tag.replaceAll('-', '').toLowerCase()), tag }))
      .filter(({ part }) => part),
  ]
  const isForbidden = ({ to, part }) =>
    layers.indexOf(to) > level ||
    (layer === 'pages' && to === 'pages' && part !== own) ||
    (layer === 'shop' && to === 'shop' && part !== own && roomLevel(part) >= roomLevel(own))
  return uses
    .filter(isForbidden)
    .map(({ to, part, tag }) => `src/${file} must not use ${to}/${part}${tag ? `'s <${tag}>` : ''}`)
})

for (const file of filesIn('src/api')) {
  const text = readFileSync(`src/api/${file}`, 'utf8')
  if (!/^requests\.|\.test\.ts$/.test(file) && /minRequest\s*\.(get|post<)/.test(text))
    faults.push(`src/api/${file} must load by getList, getRecord or getValue of api/requests.ts`)
  // The sandbox loads the files in `codes/`, too, and must not load the rest of the app with them.
  if (file.startsWith('codes/') && importsOf(file, text, (isType) => !isType).length)
    faults.push(`src/api/${file} must import nothing but types`)
}

const sandbox = new Map(
  filesIn('sandbox').map((file) => {
    const imports = importsOf(file, readFileSync(`sandbox/${file}`, 'utf8'), (isType) => !isType)
    const found = imports.map((path) =>
      [`${path}.ts`, `${path}/index.ts`, path].find((one) => existsSync(`sandbox/${one}`)),
    )
    return [file, found.filter(Boolean)]
  }),
)
const checkedFiles = new Set()
function findCircle(file, path = []) {
  if (path.includes(file))
    return faults.push(`a circle in sandbox/: ${[...path.slice(path.indexOf(file)), file].join(' → ')}`)
  if (checkedFiles.has(file)) return
  for (const next of sandbox.get(file) ?? []) findCircle(next, [...path, file])
  checkedFiles.add(file)
}
for (const file of sandbox.keys()) findCircle(file)

console.log(faults.join('\n'))
process.exit(faults.length ? 1 : 0)
