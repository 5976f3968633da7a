import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { floor } from './floor.mjs'

const file = createRequire(import.meta.url).resolve('@mdn/browser-compat-data')
export const { api, css, javascript } = JSON.parse(readFileSync(file, 'utf8'))

/** Does one of the oldest phones lack what newer ones have? What is in none yet has to be asked for before it is used. */
export function isTooNew({ support }) {
  return Object.entries(floor).some(([browser, version]) => {
    const since = [support[browser] ?? []]
      .flat()
      .filter((one) => one.version_added && !one.flags && !one.prefix && !(parseFloat(one.version_removed) <= version))
      .map((one) => parseFloat(one.version_added.replace('≤', '')) || Infinity)
    return since.length > 0 && Math.min(...since) > version
  })
}
