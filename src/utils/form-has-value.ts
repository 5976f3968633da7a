type Fields = Record<string, any>

/** Neither a list nor a single value. */
export const isRecord = (value: unknown): value is Fields => Object.prototype.toString.call(value) === '[object Object]'

/** A copy without empty fields; records inside stay, also when nothing is left of them. 0 and false are no empty fields. */
export function formHasValue(record: object = {}, dropEmpty = true): Fields {
  const kept: Fields = {}
  for (const [name, value] of Object.entries(record)) {
    if (isRecord(value)) kept[name] = formHasValue(value, dropEmpty)
    else if (value !== '' && value !== null && value !== undefined && !(dropEmpty && value.length === 0)) {
      kept[name] = value
    }
  }
  return kept
}
