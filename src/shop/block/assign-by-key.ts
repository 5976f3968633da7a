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
 * Key under which a row stores its record as its own service has sent it, without the fields that `assignByKey` adds.
 */
const original = Symbol('given')

/**
 * Returns reloaded rows with the fields that `assignByKey` added to the old rows, such as prices. These fields stay
 * until they are written again. Fields that came from the rows' own service aren't kept, since it may have removed
 * them.
 */
export function keepAssignedFields<Row extends object>(rows: Row[], rowKey: keyof Row, before: Row[]): Row[] {
  const rowsByKey = new Map(before.map((row) => [String(row[rowKey]), row as Row & { [original]?: Row }]))
  return rows.map((row) => {
    const old = rowsByKey.get(String(row[rowKey]))
    const assignedFields = Object.entries(old ?? {}).filter(([name]) => !(name in (old![original] ?? {})))
    return { ...Object.fromEntries(assignedFields), ...row, [original]: row }
  })
}
