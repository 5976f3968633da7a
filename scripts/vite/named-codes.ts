import { readdirSync, readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

const tables = /^export const (\w+) = \{([^{}]*)\} as const$/gm
const rows = /(\w+): (-?\d+|'[^']*')/g
const comments = /\/\*.*?\*\//gs

/** Values of the named codes in `src/api/`, such as 1010 for "orderStatus.toPay". */
const codes = new Map<string, string>()
for (const file of readdirSync('src/api', { recursive: true, encoding: 'utf8' }))
  if (file.endsWith('.ts'))
    for (const [, table, body] of readFileSync(`src/api/${file}`, 'utf8').replace(comments, '').matchAll(tables))
      for (const [, name, code] of body.matchAll(rows)) {
        const key = `${table}.${name}`
        if (codes.has(key)) throw new Error(`src/api/ names two things ${key}`)
        codes.set(key, code)
      }

/**
 * Replaces the names of codes by their values in the built app, such as `orderStatus.toPay` by 1010. Otherwise a script
 * would contain a whole table of codes for a single number.
 */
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
