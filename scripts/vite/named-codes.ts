import { readdirSync, readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

const tables = /^export const (\w+) = \{([^{}]*)\} as const$/gm
const rows = /(\w+): (-?\d+|'[^']*')/g
const comments = /\/\*.*?\*\//gs
const imports = /\bimport\s*\{([^{}]*)\}\s*from\s*['"]([^'"]+)/g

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
 * would contain a whole table of codes for a single number. Only names that the file imports from `src/api/` are
 * replaced, since a variable of its own may have the same name as a table.
 */
export const namedCodes = (): Plugin => ({
  name: 'named-codes',
  apply: 'build',
  enforce: 'post',
  transform: {
    filter: { id: /[\\/]src[\\/]/ },
    handler(code, id) {
      const isInApi = /[\\/]src[\\/]api[\\/]/.test(id)
      const imported = [...code.matchAll(imports)]
        .filter(([, , path]) => path.startsWith('@/api/') || (isInApi && path.startsWith('.')))
        .flatMap(([, names]) => names.split(',').map((name) => name.trim()))
      return code.replace(/(?<![\w$.])(?:_unref\((\w+)\)|(\w+))\.(\w+)(?![\w$(])/g, (all, inTemplate, direct, name) => {
        const table = inTemplate ?? direct
        return imported.includes(table) ? (codes.get(`${table}.${name}`) ?? all) : all
      })
    },
  },
})
