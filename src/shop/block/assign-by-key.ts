import { reactive } from 'vue'

/** Copies the fields of each record in `records` to all rows with the same key. */
export function assignByKey<Row extends object, Source extends object>(
  rows: Row[],
  rowKey: keyof Row,
  records: Source[] | null | undefined,
  recordKey: keyof Source,
): void {
  const recordsByKey = new Map(records?.map((record) => [String(record[recordKey]), record]))
  for (const row of rows) Object.assign(reactive(row), recordsByKey.get(String(row[rowKey])))
}

/**
 * Key of the field that contains a row as its service has sent it, without the fields that `assignByKey` adds later.
 */
const original = Symbol('given')

/**
 * Returns reloaded rows with the fields that `assignByKey` added to the old rows, such as prices. They stay until new
 * ones arrive.
 */
export function keepAssignedFields<Row extends object>(rows: Row[], rowKey: keyof Row, before: Row[]): Row[] {
  const rowsByKey = new Map(before.map((row) => [String(row[rowKey]), row as Row & { [original]?: Row }]))
  return rows.map((row) => {
    const old = rowsByKey.get(String(row[rowKey]))
    const assignedFields = Object.entries(old ?? {}).filter(([name]) => !(name in (old![original] ?? {})))
    return { ...Object.fromEntries(assignedFields), ...row, [original]: row }
  })
}
