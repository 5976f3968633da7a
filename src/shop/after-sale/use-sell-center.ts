import { queryList, type ReturnListQuery, type ReturnRecord } from '@/api/after-sale'
import { usePagedList } from '@/hooks'

/** The shopper's returns, as far as they answer the page's question. */
export function useSellCenter(question: () => Partial<ReturnListQuery>) {
  const records = usePagedList<ReturnRecord>(async (page, limit) => {
    const { data, total } = await queryList({ limit, page, ...question() })
    return { data, total }
  })
  const placeOf = ({ id }: ReturnRecord) => records.items.findIndex((row) => String(row.id) === String(id))
  return {
    records,
    /** The list stays where it is. */
    take(record: ReturnRecord, isPartial?: boolean) {
      const place = placeOf(record)
      if (place >= 0) records.items[place] = record
      if (isPartial) void records.reload()
    },
    drop(record: ReturnRecord) {
      const place = placeOf(record)
      if (place >= 0) records.items.splice(place, 1)
    },
  }
}
