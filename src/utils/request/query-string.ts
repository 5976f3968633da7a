import { isPlainObject } from '../form-has-value'

const encode = (text: string) =>
  encodeURIComponent(text).replace(/[!'()*]/g, (sign) => `%${sign.charCodeAt(0).toString(16).toUpperCase()}`)

function encodedPairsOf(name: string, value: unknown): string[] {
  if (value === undefined) return []
  if (Array.isArray(value)) return value.flatMap((item) => encodedPairsOf(name, item))
  if (isPlainObject(value))
    return Object.entries(value).flatMap(([field, item]) => encodedPairsOf(`${name}[${field}]`, item))
  return [`${encode(name)}=${encode(String(value ?? ''))}`]
}

/**
 * Returns a query as the services read it. A list becomes "ids=1&ids=2", and a record becomes "filters%5Bsize%5D=L".
 */
export const queryString = (data: object): string =>
  Object.entries(data)
    .flatMap(([name, value]) => encodedPairsOf(name, value))
    .join('&')
