import { isPlainObject } from './form-has-value'

type ArrayFormat = 'indices' | 'brackets' | 'repeat' | 'comma'

const stringifyRecord = (value: unknown) => (isPlainObject(value) ? JSON.stringify(value) : value)

function listPairs(name: string, list: unknown[], format: ArrayFormat): string[] {
  if (format === 'comma') return [`${name}=${list.map(stringifyRecord).join(',')}`]
  const keyAt = (index: number) =>
    format === 'indices' ? `${name}[${index}]` : format === 'repeat' ? name : `${name}[]`
  return list.map((value, index) => `${keyAt(index)}=${value}`)
}

/**
 * Returns a query such as "?a=1&b[]=2&b[]=3". The values aren't encoded, so encode them first if the query goes into an
 * address.
 */
export function buildQuery(
  params: object = {},
  withQuestionMark = true,
  arrayFormat: ArrayFormat = 'brackets',
): string {
  const pairs = Object.entries(params).flatMap(([name, value]) => {
    if (value === '' || value === null || value === undefined) return []
    return Array.isArray(value) ? listPairs(name, value, arrayFormat) : `${name}=${value}`
  })
  return pairs.length ? (withQuestionMark ? '?' : '') + pairs.join('&') : ''
}
