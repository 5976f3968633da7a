import { buildQuery } from '@/utils/build-query'

const encodeParam = (value: unknown): unknown =>
  Array.isArray(value)
    ? value.map(encodeParam)
    : encodeURIComponent(typeof value === 'object' ? JSON.stringify(value) : String(value))

function decodeIfPossible(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/**
 * Returns the URL of the web page to open, with all params except `url` in its query. Most callers encode the URL. A
 * URL that isn't encoded stays as it is, since decoding would damage the values in its query.
 */
export function webPageUrl({ url = '', ...params }: Record<string, any>): string {
  const fullUrl = /^https?%3A/i.test(url) ? decodeIfPossible(url) : url
  const filled = Object.entries(params).filter(([, value]) => value !== '' && value !== null && value !== undefined)
  const query = buildQuery(Object.fromEntries(filled.map(([name, value]) => [name, encodeParam(value)])), false)
  return query ? `${fullUrl}${fullUrl.includes('?') ? '&' : '?'}${query}` : fullUrl
}
