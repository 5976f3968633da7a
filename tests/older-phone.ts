import { api, isTooNew, javascript } from '../scripts/too-new.mjs'

/** Playwright's scripts in the page use them. */
const kept = ['Element.prototype.checkVisibility', 'URL.parse']

const tooNew = Object.entries<Record<string, any>>({ ...javascript.builtins, ...api }).flatMap(([type, members]) => {
  const isNewType = !!members.__compat && isTooNew(members.__compat)
  if (isNewType && type in api) return type
  const names = Object.entries(members).filter(
    ([name, { __compat }]) => __compat && !name.endsWith('_event') && isTooNew(__compat),
  )
  const paths = names.flatMap(([name]) => {
    if (type === 'Window') return name
    if (name.endsWith('_static')) return `${type}.${name.slice(0, -7)}`
    // Of the language's own functions the data doesn't say which are static.
    return type in api ? `${type}.prototype.${name}` : [`${type}.${name}`, `${type}.prototype.${name}`]
  })
  // Iterators have their newer functions from a type that is new itself, and is needed to find them.
  return isNewType ? [...paths, type] : paths
})

/** Takes from the browser every function that one of the oldest phones lacks. */
export const olderPhone = `for (const path of ${JSON.stringify(tooNew.filter((path) => !kept.includes(path)))}) {
  const names = path.split('.')
  const name = names.pop()
  const owner = names.reduce((at, part) => at?.[part], window)
  if (owner) delete owner[name]
}`
