import { readdirSync, readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

const typedCall = /minRequest\s*\.(?:get|post|put|patch|delete)(?=<([\s\S]*?)>\()/g
/** Its type stands before it: `Promise<PagedReply<Row>> => minRequest.get(`. */
const pagedCall = /(?<=PagedReply<.*>> =>\s*)minRequest\s*\.(?:get|post)(?=\()/g
const declaration = /^(?:export )?(?:interface (\w+)[^{]*|type (\w+)[^=]*=\s*)(.*(?:\n[ })].*)*)/gm

/** What the names of `src/api/` stand for: `type Rows = Row[]` is a list, too. */
const declared = new Map<string, string>()
function meaningOf(name: string): string | undefined {
  if (!declared.has(name))
    for (const file of readdirSync('src/api'))
      for (const [, record, alias, meaning] of readFileSync(`src/api/${file}`, 'utf8').matchAll(declaration))
        declared.set(record ?? alias, meaning)
  return declared.get(name)
}

export function kindOf(type: string): 'list' | 'record' | 'value' {
  const answer = type.replace(/\s*\|\s*null$/, '').trim()
  if (answer.endsWith('[]')) return 'list'
  if (/^(?:\(?\{|(?:Partial|Pick|Record)<)/.test(answer)) return 'record'
  if (/^(?:string|number|boolean|unknown)\b/.test(answer)) return 'value'
  const meaning = meaningOf(/^\(?(\w*)(?!\w|\[)/.exec(answer)?.[1] ?? '')
  if (meaning) return kindOf(meaning)
  throw new Error(`An answer's type has to tell a list (Row[]) from a record ({ … } or its name): ${type}`)
}

/**
 * Whether a call of `src/api/` answers a list or a record stands in its type, which is gone when the app runs. So each
 * call is put through the function that holds its answer against that.
 */
export const answerKinds = (): Plugin => ({
  name: 'answer-kinds',
  enforce: 'pre',
  transform: {
    filter: { id: /\/src\/api\/[\w-]+\.ts$/ },
    handler(code) {
      const used = new Set<string>()
      const hold = (call: string, kind: ReturnType<typeof kindOf>) => {
        if (kind === 'value') return call
        used.add(`${kind}From`)
        return `${kind}From(${call})`
      }
      const held = code
        .replace(typedCall, (call, type: string) => hold(call, kindOf(type)))
        .replace(pagedCall, (call) => hold(call, 'list'))
      // At the end, so that no line gets another number.
      return `${held}import { ${[...used].join(', ')} } from '@/utils/request/answer-kinds'\n`
    },
  },
})
