// A folder imports only from those above it in this list, and features never from each other. A component's tag is an
// import too: it is found by its file's name. The sandbox's files import in no circle.
import { existsSync, readFileSync, readdirSync } from 'node:fs'
import { basename, join } from 'node:path'

const layers = ['kit', 'utils', 'api', 'store', 'router', 'hooks', 'components', 'shop', 'pages']

/** The rooms of `shop/`: each imports only from those above it. Rooms in one line don't import from each other. */
const rooms = [
  ['block', 'people'], // what blocks of retailer-made pages are made of; members, and what they like
  ['goods', 'account', 'share', 'address', 'live'],
  ['station'],
  ['coupon', 'card', 'store', 'product', 'payment', 'invoice', 'kept', 'lottery'],
  ['question', 'search', 'after-sale', 'sku'],
  ['promotion'],
  ['order', 'community', 'group-buying', 'earning', 'game', 'papers'],
  ['cms'], // draws all others
  ['cart', 'category', 'mine', 'page'], // what stands in the tab pages, and over every page
]
const roomLevel = (room) => rooms.findIndex((line) => line.includes(room))

const filesIn = (folder) =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((file) => /\.(ts|vue)$/.test(file))

/** What a file imports or exports anew, as paths from `src/` or the sandbox's folder. */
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
  if (level < 0) return [] // main.ts, App.vue and their kind tie all together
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
  if (!/^ask\.|\.test\.ts$/.test(file) && /minRequest\s*\.(get|post<)/.test(text))
    faults.push(`src/api/${file} must ask by getList, getRecord or getValue of api/ask.ts`)
  // The sandbox loads them, too.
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
/** Files whose imports have been followed to their end. */
const followed = new Set()
function findCircle(file, way = []) {
  if (way.includes(file))
    return faults.push(`a circle in sandbox/: ${[...way.slice(way.indexOf(file)), file].join(' → ')}`)
  if (followed.has(file)) return
  for (const next of sandbox.get(file) ?? []) findCircle(next, [...way, file])
  followed.add(file)
}
for (const file of sandbox.keys()) findCircle(file)

console.log(faults.join('\n'))
process.exit(faults.length ? 1 : 0)
