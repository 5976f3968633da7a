import { isRecord } from './form-has-value'

type ArrayFormat = 'indices' | 'brackets' | 'repeat' | 'comma'

const element = (value: unknown) => (isRecord(value) ? JSON.stringify(value) : value)

function pairsOfList(name: string, list: unknown[], format: ArrayFormat): string[] {
  if (format === 'comma') return [`${name}=${list.map(element).join(',')}`]
  const nameAt = (index: number) =>
    format === 'indices' ? `${name}[${index}]` : format === 'repeat' ? name : `${name}[]`
  return list.map((value, index) => `${nameAt(index)}=${value}`)
}

/** "?a=1&b[]=2&b[]=3", without encoding anything: whoever puts it into an address encodes the values before. */
export function buildQuery(
  params: object = {},
  withQuestionMark = true,
  arrayFormat: ArrayFormat = 'brackets',
): string {
  const pairs = Object.entries(params).flatMap(([name, value]) => {
    if (value === '' || value === null || value === undefined) return []
    return Array.isArray(value) ? pairsOfList(name, value, arrayFormat) : `${name}=${value}`
  })
  return pairs.length ? (withQuestionMark ? '?' : '') + pairs.join('&') : ''
}
