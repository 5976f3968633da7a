// A folder imports only from those above it in this list, and features never from each other.
import { readFileSync, readdirSync } from 'node:fs'

const layers = ['kit', 'utils', 'api', 'store', 'router', 'hooks', 'components', 'pages']
const files = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter((file) => /\.(ts|vue)$/.test(file))

const faults = files.flatMap((file) => {
  const [layer, feature] = file.split('/')
  const level = layers.indexOf(layer)
  if (level < 0) return [] // main.ts, App.vue and their kind tie all together
  const imports = readFileSync(`src/${file}`, 'utf8').matchAll(/(?:from|import\()\s*'@\/([\w-]+)\/?([\w-]*)/g)
  return [...imports]
    .filter(([, to, part]) => layers.indexOf(to) > level || (layer === 'pages' && to === 'pages' && part !== feature))
    .map(([, to, part]) => `src/${file} must not import from ${to}/${part}`)
})
console.log(faults.join('\n'))
process.exit(faults.length ? 1 : 0)
