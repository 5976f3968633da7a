import { incomeKindsBySource } from '@/api/codes/earning'
import type { MakerIncomeDetail, MakerIncomeRecord } from '@/api/income'
import { parseRecord } from '@/utils/request/json-text'

/**
 * Returns details of the order that an income comes from, or of the returned goods that have caused a deduction.
 * Returns an empty object if there are no details, or if they can't be read.
 */
export const incomeDetailOf = ({ changeDetail }: MakerIncomeRecord): MakerIncomeDetail =>
  parseRecord(changeDetail) ?? {}

/**
 * Returns the code of the order or of the return of goods that has caused an income or a deduction. Other transactions,
 * such as withdrawals, have no such code.
 */
export function incomeSourceCodeOf(income: MakerIncomeRecord) {
  const { orderCode, returnCode } = incomeDetailOf(income)
  if (incomeKindsBySource.order.includes(income.processType)) return orderCode
  if (incomeKindsBySource.return.includes(income.processType)) return returnCode
}
