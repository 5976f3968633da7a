import { expect, test } from 'vitest'
import { incomeSourceCodeOf } from './income-detail'

const row = (processType: number, detail: object | string = { orderCode: 'order', returnCode: 'return' }) => ({
  id: 1,
  processType,
  processTypeStr: '',
  changeType: 1,
  changeAmount: 1,
  createTime: '',
  changeDetail: typeof detail === 'string' ? detail : JSON.stringify(detail),
})

test.each([
  [row(8001), 'order'],
  [row(8102), 'return'],
  [row(8203), 'order'],
  [row(8301), undefined],
  [row(8002, {}), undefined],
  [row(8001, 'no JSON'), undefined],
])('an income record shows the number of its order or return, if it has one: case %#', (income, code) =>
  expect(incomeSourceCodeOf(income)).toBe(code),
)
