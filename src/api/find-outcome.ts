// Ways to find out whether a request without a response has arrived. `sendOnce` calls `before` before it sends the
// request, and `find` after a lost response.
import { sameId } from '@/utils/same-id'

const includesId = (ids: string[], id: unknown) => ids.includes(String(id))

/**
 * Finds out whether a request has arrived, by a new row in a list. `before` notes the existing rows, and `find` returns
 * a row that wasn't there before.
 */
export const findByNewRow = <Row extends object>(
  loadRows: () => Promise<Row[] | null | undefined>,
  key = 'id' as keyof Row,
) => ({
  before: async () => ((await loadRows()) ?? []).map((row) => String(row[key])),
  find: async (before: string[]) => (await loadRows())?.find((row) => !includesId(before, row[key])),
})

/**
 * Finds out whether a request has arrived, by a new row on the first page of a list. If rows known from before are
 * gone, older rows may have moved up to this page. Then only rows above the first known one are new. `mayBeOwn` leaves
 * out rows that other people have added.
 */
export const findByLatestRow = <Row extends { id: unknown }>(
  loadRows: () => Promise<Row[] | null | undefined>,
  mayBeOwn: (row: Row) => boolean = () => true,
) => ({
  ...findByNewRow(loadRows),
  async find(before: string[]) {
    const now = (await loadRows()) ?? []
    const wasThereBefore = ({ id }: Row) => includesId(before, id)
    const hasAll = now.filter(wasThereBefore).length === before.length
    const firstKnown = now.findIndex(wasThereBefore)
    const latest = hasAll || firstKnown < 0 ? now : now.slice(0, firstKnown)
    return latest.find((row) => !wasThereBefore(row) && mayBeOwn(row))
  },
})

/** Finds out whether a deletion has arrived. If so, the row is missing from the list. */
export const findByMissingRow = <Row extends object>(
  loadRows: () => Promise<Row[] | null | undefined>,
  id: unknown,
  key = 'id' as keyof Row,
) => ({
  find: async () => !(await loadRows())?.some((row) => sameId(row[key], id)),
})

/**
 * Does the same as `findByMissingRow`, for a list that comes in pages. A missing row proves the deletion only if the
 * row was on the fetched page before.
 */
export function findByRowMissingFromPage<Row extends object>(...list: Parameters<typeof findByMissingRow<Row>>) {
  const { find } = findByMissingRow(...list)
  return { before: async () => !(await find()) || undefined, find }
}

/**
 * Finds out whether a request has arrived, by the length of a list. Meant for lists that never get shorter and whose
 * rows have no id. If a service sends no `total`, a new row is recognised only if the list was empty before.
 */
export function findByTotal(loadList: () => Promise<{ data?: unknown[] | null; total?: number }>) {
  async function countRows() {
    const { data, total } = await loadList()
    return total || (data?.length ? undefined : 0)
  }
  return {
    before: countRows,
    async find(before: number | undefined = 0) {
      const now = await countRows()
      return now === undefined || now > before
    },
  }
}

/** Turns the row that `find` returns into the response that was lost. */
export const withResponseFromRow = <Before, Found, Answer>(
  { before, find }: { before: () => Promise<Before>; find: (before: Before) => Promise<Found | undefined> },
  toResponse: (found: Found) => Answer | Promise<Answer>,
) => ({
  before,
  async find(stateBefore: Before) {
    const found = await find(stateBefore)
    return found && toResponse(found)
  },
})
