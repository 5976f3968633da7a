import { incomeSources } from '@/api/codes/earning'
import type { MakerIncomeDetail, MakerIncomeRecord } from '@/api/income'
import { recordIn } from '@/utils/request/json-text'

/** The order or return behind an income; nothing where none can be read. */
export const detailOf = ({ changeDetail }: MakerIncomeRecord): MakerIncomeDetail => recordIn(changeDetail) ?? {}

/** What tells where an income has come from, or what was taken off it. */
export function codeOf(income: MakerIncomeRecord) {
  const { orderCode, returnCode } = detailOf(income)
  if (incomeSources.order.includes(income.processType)) return orderCode
  if (incomeSources.return.includes(income.processType)) return returnCode
}
