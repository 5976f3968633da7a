import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { oldestVersions } from './oldest-versions.mjs'

const file = createRequire(import.meta.url).resolve('@mdn/browser-compat-data')
export const { api, css, javascript } = JSON.parse(readFileSync(file, 'utf8'))

/**
 * Whether one of the oldest supported phones lacks a feature that newer ones have. A feature that no version of a
 * browser has yet doesn't count: code must check for it before use.
 */
export function isTooNew({ support }) {
  return Object.entries(oldestVersions).some(([browser, version]) => {
    const since = [support[browser] ?? []]
      .flat()
      .filter((one) => one.version_added && !one.flags && !one.prefix && !(parseFloat(one.version_removed) <= version))
      .map((one) => parseFloat(one.version_added.replace('≤', '')) || Infinity)
    return since.length > 0 && Math.min(...since) > version
  })
}
