import type { Plugin } from 'vite'

/**
 * Browsers that know this line compile a file while it is fetched, beside the main thread: else the first tap that needs
 * it would wait for that. It counts at the very top alone. The first script has to start sooner, and libraries are seldom
 * run whole.
 */
const hint = '//# allFunctionsCalledOnLoad\n'

export const compileHints = (): Plugin => ({
  name: 'compile-hints',
  apply: 'build',
  enforce: 'post',
  generateBundle: {
    order: 'post',
    handler(_, bundle) {
      for (const file of Object.values(bundle)) {
        if (file.type !== 'chunk' || file.name === 'first') continue
        if (file.moduleIds.some((id) => !id.includes('node_modules'))) file.code = hint + file.code
      }
    },
  },
})
