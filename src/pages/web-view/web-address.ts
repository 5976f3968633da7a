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
 * Returns the address of the web page to open, with all params except `url` in its query. Most callers encode the
 * address. An address that isn't encoded stays as it is, since decoding would damage the values in its query.
 */
export function webAddress({ url = '', ...others }: Record<string, any>): string {
  const address = /^https?%3A/i.test(url) ? decode(url) : url
  const filled = Object.entries(others).filter(([, value]) => value !== '' && value !== null && value !== undefined)
  const query = buildQuery(Object.fromEntries(filled.map(([name, value]) => [name, encode(value)])), false)
  return query ? `${address}${address.includes('?') ? '&' : '?'}${query}` : address
}
