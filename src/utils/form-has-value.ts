type Fields = Record<string, any>

/** Whether the value is a plain object, so neither a list nor a simple value. */
export const isPlainObject = (value: unknown): value is Fields =>
  Object.prototype.toString.call(value) === '[object Object]'

/**
 * Returns a copy without empty fields. 0 and false don't count as empty. Records within the copy stay, even if they
 * have no fields left. Empty lists stay if `dropEmpty` is false.
 */
export function formHasValue(record: object = {}, dropEmpty = true): Fields {
  const filled: Fields = {}
  for (const [name, value] of Object.entries(record)) {
    if (isPlainObject(value)) filled[name] = formHasValue(value, dropEmpty)
    else if (value !== '' && value !== null && value !== undefined && !(dropEmpty && value.length === 0)) {
      filled[name] = value
    }
  }
  return filled
}
