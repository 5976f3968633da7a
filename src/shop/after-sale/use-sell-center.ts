import { queryList, type ReturnListQuery, type ReturnRecord } from '@/api/after-sale'
import { useRowChanges, usePagedList } from '@/hooks'
import { sameId } from '@/utils/same-id'

/** Loads the shopper's returns, filtered by the current result of `filters`. */
export function useSellCenter(filters: () => Partial<ReturnListQuery>) {
  const records = usePagedList<ReturnRecord>(async (page, limit) => {
    const { data, total } = await queryList({ limit, page, ...filters() })
    return { data, total }
  })
  useRowChanges('return', records)
  return {
    records,
    /** Replaces a changed record in the list, then reloads the list. The scroll position stays. */
    replaceRecord(record: ReturnRecord) {
      const index = records.items.findIndex(({ id }) => sameId(id, record.id))
      if (index >= 0) records.items[index] = record
      void records.reload()
    },
  }
}
