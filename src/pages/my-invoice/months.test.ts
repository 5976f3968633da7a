/*
 * Checks the month filter's options and time spans, and the grouping of invoices by month.
 */
import { expect, test } from 'vitest'
import type { InvoiceRecord } from '@/api/invoice'
import { byMonth, monthOptions, monthSpan } from './months'

test('months go back over the year, and end on their last day', () => {
  // In Shanghai it is February already.
  const options = monthOptions(Date.parse('2024-01-31T20:00:00Z'), 3)
  // The count of 3 covers the months only; the option for all times comes on top of it.
  expect(options.map(({ value }) => value)).toEqual(['', '2024-02', '2024-01', '2023-12'])
  expect(options[1].text).toBe('2024年02月')
  expect(monthSpan('2024-02')).toEqual({
    invoiceTimeFrom: '2024-02-01 00:00:00',
    invoiceTimeTo: '2024-02-29 23:59:59',
  })
  // December is the edge case of the month arithmetic: its last day must not slip into the next
  // year.
  expect(monthSpan('2023-12').invoiceTimeTo).toBe('2023-12-31 23:59:59')
  expect(monthSpan('')).toEqual({ invoiceTimeFrom: '', invoiceTimeTo: '' })
})

test('invoices keep their order under their months', () => {
  const rows = ['2024-03-09', '2024-03-01', '2024-02-20'].map((day) => ({ createTime: `${day} 08:00:00` }))
  // Both the months and the rows within them must come out in the order of the input.
  expect(byMonth(rows as InvoiceRecord[])).toEqual([
    { name: '2024年03月', data: rows.slice(0, 2) },
    { name: '2024年02月', data: rows.slice(2) },
  ])
})
