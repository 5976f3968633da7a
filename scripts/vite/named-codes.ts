import { readdirSync, readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

const tables = /^export const (\w+) = \{([^{}]*)\} as const$/gm
const rows = /(\w+): (-?\d+|'[^']*')/g
const comments = /\/\*.*?\*\//gs

/** What `src/api/` names the services' codes by: "orderStatus.toPay" and its number. */
const codes = new Map<string, string>()
for (const file of readdirSync('src/api', { recursive: true, encoding: 'utf8' }))
  if (file.endsWith('.ts'))
    for (const [, table, body] of readFileSync(`src/api/${file}`, 'utf8').replace(comments, '').matchAll(tables))
      for (const [, name, code] of body.matchAll(rows)) {
        const key = `${table}.${name}`
        if (codes.has(key)) throw new Error(`src/api/ names two things ${key}`)
        codes.set(key, code)
      }

/** Names of codes are for readers alone: scripts would else carry whole tables of them for a single number. */
export const namedCodes = (): Plugin => ({
  name: 'named-codes',
  apply: 'build',
  enforce: 'post',
  transform: {
    filter: { id: /[\\/]src[\\/]/ },
    handler: (code) =>
      code.replace(
        /(?<![\w$.])(?:_unref\((\w+)\)|(\w+))\.(\w+)(?![\w$(])/g,
        (all, inTemplate, table, name) => codes.get(`${inTemplate ?? table}.${name}`) ?? all,
      ),
  },
})
