import { deserialize, serialize } from 'node:v8'
import { isKeeping, keep, readKept } from '../../data-folder'
import { now } from './clock'

interface Table {
  name: string
  rows: object[]
  seed: () => object[]
  isKept: boolean
}

/** Raise it when the rows of a kept table change their form: older files are then left aside. */
const form = 8
const file = 'world.json'

const tables: Table[] = []
const saved = readSaved()

function readSaved(): Record<string, object[]> {
  try {
    const content = JSON.parse(readKept(file)?.toString() ?? '{}')
    return content.form === form ? content.tables : {}
  } catch {
    return {}
  }
}

/**
 * The rows of one kind, a plain list that every service reads and changes in place. `seed` makes them at the first start
 * and again at every reset; what isn't kept, such as offers that begin today, is made anew at each start.
 */
export function table<Row extends object>(name: string, seed: () => Row[], { isKept = true } = {}): Row[] {
  const rows = (isKept && (saved[name] as Row[])) || seed()
  tables.push({ name, rows, seed, isKept })
  return rows
}

const keptRows = () => Object.fromEntries(tables.filter(({ isKept }) => isKept).map(({ name, rows }) => [name, rows]))

/** What the seeds of the kept tables have made last: units begin a thousand times at the same moment. */
let made: { at: number; rows: Buffer } | undefined

/** Tables come after those that their seeds read, since their files import them. */
export function resetTables() {
  const at = now()
  const known: Record<string, object[]> | undefined =
    made && Math.abs(at - made.at) < 100 ? deserialize(made.rows) : undefined
  for (const { name, rows, seed } of tables) {
    lastIds.delete(rows)
    rows.splice(0, rows.length, ...(known?.[name] ?? seed()))
  }
  if (!known) made = { at, rows: serialize(keptRows()) }
  saveSoon()
}

export function dropRows<Row>(rows: Row[], isOver: (row: Row) => boolean) {
  for (let place = rows.length - 1; place >= 0; place--) if (isOver(rows[place])) rows.splice(place, 1)
}

/** Everything of a member but the orders, which the shop's books need. */
export function dropRowsOf(memberId: number) {
  for (const { name, rows } of tables)
    if (name !== 'orders') dropRows(rows, (row) => (row as { memberId?: number }).memberId === memberId)
}

const lastIds = new WeakMap<object[], number>()
/** Who still knows a dropped row by its id never meets another one under it. */
export function nextId(rows: { id: number }[]) {
  const id = rows.reduce((highest, { id }) => Math.max(highest, id), lastIds.get(rows) ?? 0) + 1
  lastIds.set(rows, id)
  return id
}

let saving: NodeJS.Timeout | undefined
let lastText = ''

export function saveSoon() {
  if (!isKeeping) return
  saving ??= setTimeout(() => {
    saving = undefined
    const text = JSON.stringify({ form, tables: keptRows() })
    if (text !== lastText) keep(file, text)
    lastText = text
  }, 200)
  saving.unref()
}
