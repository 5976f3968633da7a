import { api, isTooNew, javascript } from '../scripts/too-new.mjs'

/** New functions that stay available, since Playwright's own scripts use them in the page. */
const neededByPlaywright = ['Element.prototype.checkVisibility', 'URL.parse']

const newFunctions = Object.entries<Record<string, any>>({ ...javascript.builtins, ...api }).flatMap(
  ([type, members]) => {
    const isNewType = !!members.__compat && isTooNew(members.__compat)
    if (isNewType && type in api) return type
    const names = Object.entries(members).filter(
      ([name, { __compat }]) => __compat && !name.endsWith('_event') && isTooNew(__compat),
    )
    const paths = names.flatMap(([name]) => {
      if (type === 'Window') return name
      if (name.endsWith('_static')) return `${type}.${name.slice(0, -7)}`
      // The data don't say which of JavaScript's own functions are static, so both possible places are listed.
      return type in api ? `${type}.prototype.${name}` : [`${type}.${name}`, `${type}.prototype.${name}`]
    })
    // The type `Iterator` is new itself. It is listed after its functions, since they can only be found through it.
    return isNewType ? [...paths, type] : paths
  },
)

/**
 * Script that removes all functions that at least one of the oldest supported phones lacks, except those in
 * `neededByPlaywright`.
 */
export const removeNewFunctionsScript = `for (const path of ${JSON.stringify(newFunctions.filter((path) => !neededByPlaywright.includes(path)))}) {
  const names = path.split('.')
  const name = names.pop()
  const owner = names.reduce((at, part) => at?.[part], window)
  if (owner) delete owner[name]
}`
