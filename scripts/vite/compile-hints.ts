import type { Plugin } from 'vite'

/**
 * Comment that makes some browsers compile a whole file while it is still loading. Otherwise the first tap that needs
 * the file would wait for the compiler. The comment works only in a file's first line. The first script doesn't get it,
 * since it must start sooner, and neither do libraries, since the app uses only parts of them.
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
