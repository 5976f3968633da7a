/** What a page is opened with. Plain values arrive as text, lists and records as they were. */
export type Query = Record<string, any>

/** Lists and records travel as JSON under a name that ends with this mark, so that "[1]" as a text stays a text. */
const jsonMark = '*'

export function encodeQuery(params: Query): string {
  return Object.entries(params)
    .filter(([, value]) => value !== undefined && value !== null && typeof value !== 'function')
    .map(([name, value]) =>
      typeof value === 'object'
        ? `${encodeURIComponent(name)}${jsonMark}=${encodeURIComponent(JSON.stringify(value))}`
        : `${encodeURIComponent(name)}=${encodeURIComponent(String(value))}`,
    )
    .join('&')
}

function decodeQuery(text: string): Query {
  const query: Query = {}
  for (const [name, value] of new URLSearchParams(text)) {
    if (!name.endsWith(jsonMark)) query[name] = value
    else query[name.slice(0, -jsonMark.length)] = parseJson(value)
  }
  return query
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text // somebody wrote the address by hand
  }
}

/** People write on right behind a link: what can't be part of an id or a code ends it. */
export const withoutTail = (address: string): string =>
  address.replace(/((?:id|code)=[^&%]*\w)[^\w&%]*(?:%[c-f]|[^!-~])[^&]*/gi, '$1')

/** "/my-order/list?status=1060" as its path and its query. */
export function splitAddress(address: string): { path: string; query: Query } {
  const mark = address.indexOf('?')
  return mark < 0
    ? { path: address, query: {} }
    : { path: address.slice(0, mark), query: decodeQuery(address.slice(mark + 1)) }
}
