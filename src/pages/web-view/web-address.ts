import { buildQuery } from '@/utils/build-query'

const encode = (value: unknown): unknown =>
  Array.isArray(value)
    ? value.map(encode)
    : encodeURIComponent(typeof value === 'object' ? JSON.stringify(value) : String(value))

function decode(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/**
 * The address that the page was opened with; its further params belong to the address. Most callers encode it. One that
 * came plain is taken as it is: decoding would tear the values of its own query apart.
 */
export function webAddress({ url = '', ...others }: Record<string, any>): string {
  const address = /^https?%3A/i.test(url) ? decode(url) : url
  const filled = Object.entries(others).filter(([, value]) => value !== '' && value !== null && value !== undefined)
  const query = buildQuery(Object.fromEntries(filled.map(([name, value]) => [name, encode(value)])), false)
  return query ? `${address}${address.includes('?') ? '&' : '?'}${query}` : address
}
