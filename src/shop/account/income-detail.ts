import type { MakerIncomeDetail, MakerIncomeRecord } from '@/api/income'
import { recordIn } from '@/utils/request/json-text'

/** The order or return behind an income; nothing where none can be read. */
export const detailOf = ({ changeDetail }: MakerIncomeRecord): MakerIncomeDetail => recordIn(changeDetail) ?? {}

/** Incomes, frozen or free, and what was taken off them. The last digit says whether a return did it. */
export const codeOf = (income: MakerIncomeRecord) => {
  const { processType: type } = income
  if (![80, 81, 82].includes(Math.floor(type / 100))) return undefined
  const { orderCode, returnCode } = detailOf(income)
  return { 1: orderCode, 2: returnCode, 3: orderCode }[type % 100]
}
