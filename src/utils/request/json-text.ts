import { isPlainObject } from '../form-has-value'
import { normalizeResponse } from './normalize-response'

/** Text that contains a list or a record as JSON. */
export type JsonText<Content extends object> = string & { readonly content?: Content }

function parseJsonText(text?: string | null): unknown {
  if (typeof text !== 'string') return text // some services send the list or the record itself
  try {
    return normalizeResponse(JSON.parse(text))
  } catch {
    return undefined // a broken text counts as empty
  }
}

/**
 * Returns the record that a text contains, corrected like every response (see `normalizeResponse`). If the text
 * contains no record, the result is `undefined`.
 */
export function parseRecord<Row extends object>(text?: JsonText<Row> | null): Row | undefined {
  const content = parseJsonText(text)
  return isPlainObject(content) ? (content as Row) : undefined
}

/** Returns the list that a text contains. If the text contains no list, the result is empty. */
export function parseList<Row>(text?: JsonText<Row[]> | null): Row[] {
  const content = parseJsonText(text)
  return Array.isArray(content) ? content : []
}
