import { deserialize, serialize } from 'node:v8'
import { hasDataFolder, saveToDataFolder, readFromDataFolder } from '../../data-folder'
import { now } from './clock'

interface Table {
  name: string
  rows: object[]
  seed: () => object[]
  isKept: boolean
}

/**
 * Version of the stored rows. Raise it when the fields of a stored table change. Files with another version are
 * ignored.
 */
const form = 8
const file = 'world.json'

const tables: Table[] = []
const savedTables = readSavedTables()

function readSavedTables(): Record<string, object[]> {
  try {
    const content = JSON.parse(readFromDataFolder(file)?.toString() ?? '{}')
    return content.form === form ? content.tables : {}
  } catch {
    return {}
  }
}

/**
 * Returns the rows of a table: a plain array that all services read and change in place. `seed` creates the rows at the
 * first start and after each reset, or at each start if `isKept` is `false`.
 */
export function table<Row extends object>(name: string, seed: () => Row[], { isKept = true } = {}): Row[] {
  const rows = (isKept && (savedTables[name] as Row[])) || seed()
  tables.push({ name, rows, seed, isKept })
  return rows
}

const storedRowsByTable = () =>
  Object.fromEntries(tables.filter(({ isKept }) => isKept).map(({ name, rows }) => [name, rows]))

/**
 * Copy of the demo data as they were last created. Unit tests reset the tables a thousand times at the same moment, and
 * the copy is quicker than creating the data again.
 */
let lastSeeded: { at: number; rows: Buffer } | undefined

/**
 * Resets all tables to their demo data. Tables on which others depend come first in `tables`, since their files are
 * imported first.
 */
export function resetTables() {
  const at = now()
  const seededRows: Record<string, object[]> | undefined =
    lastSeeded && Math.abs(at - lastSeeded.at) < 100 ? deserialize(lastSeeded.rows) : undefined
  for (const { name, rows, seed } of tables) {
    lastIds.delete(rows)
    rows.splice(0, rows.length, ...(seededRows?.[name] ?? seed()))
  }
  if (!seededRows) lastSeeded = { at, rows: serialize(storedRowsByTable()) }
  saveTablesSoon()
}

export function dropRows<Row>(rows: Row[], shouldDrop: (row: Row) => boolean) {
  for (let index = rows.length - 1; index >= 0; index--) if (shouldDrop(rows[index])) rows.splice(index, 1)
}

/** Deletes all rows with this `memberId` except orders, which the shop needs for its bookkeeping. */
export function dropRowsOfMember(memberId: number) {
  for (const { name, rows } of tables)
    if (name !== 'orders') dropRows(rows, (row) => (row as { memberId?: number }).memberId === memberId)
}

const lastIds = new WeakMap<object[], number>()
/** Returns a new id. The ids of deleted rows mostly aren't used again, since other rows may still refer to them. */
export function nextId(rows: { id: number }[]) {
  const id = rows.reduce((highest, { id }) => Math.max(highest, id), lastIds.get(rows) ?? 0) + 1
  lastIds.set(rows, id)
  return id
}

let saving: NodeJS.Timeout | undefined
let lastText = ''

export function saveTablesSoon() {
  if (!hasDataFolder) return
  saving ??= setTimeout(() => {
    saving = undefined
    const text = JSON.stringify({ form, tables: storedRowsByTable() })
    if (text !== lastText) saveToDataFolder(file, text)
    lastText = text
  }, 200)
  saving.unref()
}
