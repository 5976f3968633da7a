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
