import { reactive } from 'vue'

/** Lays the fields of each answer over the row that it is about. */
export function writeOnto<Row extends object, Answer extends object>(
  rows: Row[],
  rowKey: keyof Row,
  answers: Answer[] | null | undefined,
  answerKey: keyof Answer,
): void {
  const found = new Map(answers?.map((answer) => [String(answer[answerKey]), answer]))
  for (const row of rows) Object.assign(reactive(row), found.get(String(row[rowKey])))
}

/** The row as its own service gave it. */
const given = Symbol('given')

/**
 * New rows keep what was written onto those about the same things, until it is told anew. Of what their own service gave,
 * they have only what it still gives.
 */
export function keepWritten<Row extends object>(rows: Row[], rowKey: keyof Row, before: Row[]): Row[] {
  const known = new Map(before.map((row) => [String(row[rowKey]), row as Row & { [given]?: Row }]))
  return rows.map((row) => {
    const old = known.get(String(row[rowKey]))
    const written = Object.entries(old ?? {}).filter(([name]) => !(name in (old![given] ?? {})))
    return { ...Object.fromEntries(written), ...row, [given]: row }
  })
}
