import { sameId } from '@/utils/same-id'
// How `sendOnce` learns whether something has arrived when its answer got lost.

const isIn = (ids: string[], id: unknown) => ids.includes(String(id))

/** For what a list shows once it has arrived: a row with an id that wasn't there. */
export const byNewRow = <Row extends object>(
  rows: () => Promise<Row[] | null | undefined>,
  key = 'id' as keyof Row,
) => ({
  before: async () => ((await rows()) ?? []).map((row) => String(row[key])),
  find: async (before: string[]) => (await rows())?.find((row) => !isIn(before, row[key])),
})

/**
 * The same for the first page of what mostly comes latest first, where older rows move up when others are deleted. Some
 * services sort by likes instead: as long as none of the known rows has gone, a new one may stand anywhere. `isMeant` leaves
 * out what others add.
 */
export const byLatestRow = <Row extends { id: unknown }>(
  rows: () => Promise<Row[] | null | undefined>,
  isMeant: (row: Row) => boolean = () => true,
) => ({
  ...byNewRow(rows),
  async find(before: string[]) {
    const now = (await rows()) ?? []
    const isKnown = ({ id }: Row) => isIn(before, id)
    const hasAll = now.filter(isKnown).length === before.length
    const firstKnown = now.findIndex(isKnown)
    const latest = hasAll || firstKnown < 0 ? now : now.slice(0, firstKnown)
    return latest.find((row) => !isKnown(row) && isMeant(row))
  },
})

/** For what a list no longer shows when it has gone. */
export const byGoneRow = <Row extends object>(
  rows: () => Promise<Row[] | null | undefined>,
  id: unknown,
  key = 'id' as keyof Row,
) => ({
  find: async () => !(await rows())?.some((row) => sameId(row[key], id)),
})

/**
 * The same for a list that comes in pages. Some services give ten rows, however many are asked for: only of one that was
 * among them its absence tells something.
 */
export function byRowGoneFromPage<Row extends object>(...list: Parameters<typeof byGoneRow<Row>>) {
  const { find } = byGoneRow(...list)
  return { before: async () => !(await find()) || undefined, find }
}

/**
 * For a list that never gets shorter, and whose rows have no id: it is longer than it was. Where rows come uncounted, nobody
 * knows how many there are: only that something has come to none.
 */
export function byTotal(list: () => Promise<{ data?: unknown[] | null; total?: number }>) {
  async function count() {
    const { data, total } = await list()
    return total || (data?.length ? undefined : 0)
  }
  return {
    before: count,
    async find(before: number | undefined = 0) {
      const now = await count()
      return now === undefined || now > before
    },
  }
}

/** Makes of what was found what the call would have answered. */
export const answeredAs = <Before, Found, Answer>(
  { before, find }: { before: () => Promise<Before>; find: (before: Before) => Promise<Found | undefined> },
  answer: (found: Found) => Answer | Promise<Answer>,
) => ({
  before,
  async find(known: Before) {
    const found = await find(known)
    return found && answer(found)
  },
})
