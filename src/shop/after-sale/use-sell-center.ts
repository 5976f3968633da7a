import { queryList, type ReturnListQuery, type ReturnRecord } from '@/api/after-sale'
import { useDeletedRows, usePagedList } from '@/hooks'
import { sameId } from '@/utils/same-id'

/** The shopper's returns, as far as they answer the page's question. */
export function useSellCenter(question: () => Partial<ReturnListQuery>) {
  const records = usePagedList<ReturnRecord>(async (page, limit) => {
    const { data, total } = await queryList({ limit, page, ...question() })
    return { data, total }
  })
  useDeletedRows('return', records)
  return {
    records,
    /** The list stays where it is. */
    take(record: ReturnRecord) {
      const place = records.items.findIndex(({ id }) => sameId(id, record.id))
      if (place >= 0) records.items[place] = record
      void records.reload()
    },
  }
}
