import { expect, test } from 'vitest'
import { incomeSourceCodeOf } from './income-detail'

const incomeRow = (processType: number, detail: object | string = { orderCode: 'order', returnCode: 'return' }) => ({
  id: 1,
  processType,
  processTypeStr: '',
  changeType: 1,
  changeAmount: 1,
  createTime: '',
  changeDetail: typeof detail === 'string' ? detail : JSON.stringify(detail),
})

test.each([
  [incomeRow(8001), 'order'],
  [incomeRow(8102), 'return'],
  [incomeRow(8203), 'order'],
  [incomeRow(8301), undefined],
  [incomeRow(8002, {}), undefined],
  [incomeRow(8001, 'no JSON'), undefined],
])('an income record shows the number of its order or return, if it has one: case %#', (income, code) =>
  expect(incomeSourceCodeOf(income)).toBe(code),
)
