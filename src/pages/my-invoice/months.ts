import type { InvoiceRecord } from '@/api/invoice'
import { formatTime } from '@/utils/server-time'

const twoDigits = (number: number) => String(number).padStart(2, '0')

/** This month and those before it, to filter by. */
export function monthOptions(now: number, count = 24) {
  const [year, month] = formatTime(now, 'YYYY-MM').split('-').map(Number)
  const months = Array.from({ length: count }, (_, back) => {
    const at = year * 12 + month - 1 - back
    return { year: Math.floor(at / 12), month: twoDigits((at % 12) + 1) }
  })
  return [
    { text: '全部开票时间', value: '' },
    ...months.map(({ year, month }) => ({ text: `${year}年${month}月`, value: `${year}-${month}` })),
  ]
}

/** From the first to the last second of a "YYYY-MM"; without one, all times. */
export function monthSpan(value: string) {
  if (!value) return { invoiceTimeFrom: '', invoiceTimeTo: '' }
  const [year, month] = value.split('-').map(Number)
  const lastDay = new Date(Date.UTC(year, month, 0)).getUTCDate()
  return { invoiceTimeFrom: `${value}-01 00:00:00`, invoiceTimeTo: `${value}-${twoDigits(lastDay)} 23:59:59` }
}

/** As the service gives them, under the months in which they were asked for. */
export function byMonth(invoices: InvoiceRecord[]) {
  const months = new Map<string, InvoiceRecord[]>()
  for (const invoice of invoices) {
    const [year, month] = invoice.createTime.split('-')
    const name = `${year}年${month}月`
    months.set(name, [...(months.get(name) ?? []), invoice])
  }
  return [...months].map(([name, data]) => ({ name, data }))
}
