import { isRecord } from '../form-has-value'
import { mendAnswer } from './mend-answer'

/** A text in which a service has written a list or a record as JSON. */
export type JsonText<Content extends object> = string & { readonly content?: Content }

function contentOf(text?: string | null): unknown {
  if (typeof text !== 'string') return text // some services write the list or the record itself
  try {
    return mendAnswer(JSON.parse(text))
  } catch {
    return undefined // a broken text costs only what it tells
  }
}

/** What the text holds, mended like every answer; nothing where it holds no record. */
export function recordIn<Row extends object>(text?: JsonText<Row> | null): Row | undefined {
  const content = contentOf(text)
  return isRecord(content) ? (content as Row) : undefined
}

/** The same for a list, which is empty where the text holds none. */
export function listIn<Row>(text?: JsonText<Row[]> | null): Row[] {
  const content = contentOf(text)
  return Array.isArray(content) ? content : []
}
