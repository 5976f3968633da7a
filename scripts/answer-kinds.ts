import type { Plugin } from 'vite'

const typedCall = /minRequest\.(?:get|post|put|patch|delete)(?=<([\s\S]*?)>\()/g

function kindOf(type: string): 'list' | 'record' | undefined {
  const promised = type.replace(/\s*\|\s*null$/, '').trim()
  if (promised.endsWith('[]')) return 'list'
  return /^(?!Id\b)[A-Z{]/.test(promised) ? 'record' : undefined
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
      const held = code.replace(typedCall, (call, type: string) => {
        const kind = kindOf(type)
        if (kind) used.add(`${kind}From`)
        return kind ? `${kind}From(${call})` : call
      })
      // At the end, so that no line gets another number.
      return `${held}import { ${[...used].join(', ')} } from '@/utils/request/answer-kinds'\n`
    },
  },
})
