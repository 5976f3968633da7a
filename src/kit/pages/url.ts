/**
 * Parameters with which a page is opened. Numbers and other simple values arrive as text, such as "5". Lists and
 * records keep their types.
 */
export type Query = Record<string, any>

/**
 * Mark at the end of a parameter's name, as in "ids*=[1,2]". It says that the value is written as JSON. Values without
 * the mark stay texts, so the text "[1]" isn't taken for a list.
 */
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
    return text // an address that was typed by hand may contain broken JSON
  }
}

/**
 * Removes text that people have typed right after a link, as in "id=5，快来看". Only looks at ids and codes, since all
 * other parameters may themselves contain Chinese text.
 */
export const withoutTextBehindLink = (url: string): string =>
  url.replace(/((?:id|code)=[^&%]*\w)[^\w&%]*(?:%[c-f]|[^!-~])[^&]*/gi, '$1')

/** Splits an address such as "/my-order/list?status=1060" into its path and its query. */
export function splitUrl(url: string): { path: string; query: Query } {
  const mark = url.indexOf('?')
  return mark < 0 ? { path: url, query: {} } : { path: url.slice(0, mark), query: decodeQuery(url.slice(mark + 1)) }
}
