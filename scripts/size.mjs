// Checks the compressed size of the script files that a phone loads before the first page runs. The budget keeps the
// start fast. It can be raised for a feature that is worth a slower start.
import { readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'

const budget = 78_000
const html = readFileSync('dist/index.html', 'utf8')
const scripts = [...html.matchAll(/(?:src|href)="\/(assets\/[^"]+\.js)"/g)].map(([, file]) => file)
const sizes = scripts.map((file) => [file, gzipSync(readFileSync(`dist/${file}`)).length])
const total = sizes.reduce((sum, [, size]) => sum + size, 0)
console.log(sizes.map(([file, size]) => `${size}  ${file}`).join('\n'), `\n${total} of ${budget} bytes`)
if (total > budget) {
  console.log(`
The first script is ${total - budget} bytes too large. Either load what is new after the start, by import(), lateLayer or
lateComponent, or raise the budget in scripts/size.mjs and say in the commit why every start is worth it.`)
  process.exit(1)
}
