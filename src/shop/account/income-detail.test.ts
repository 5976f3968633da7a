/*
 * Checks which code belongs to an income record, given its process type and the JSON text with its
 * details.
 */
import { expect, test } from 'vitest'
import { incomeSourceCodeOf } from './income-detail'

/**
 * The default details hold both codes, so picking the wrong one fails a test. A string is passed
 * on unchanged, which allows details that aren't JSON.
 */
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
  ['the order’s number for a commission', incomeRow(8001), 'order'],
  ['the return’s number for a deduction after a return', incomeRow(8102), 'return'],
  ['the order’s number for a deduction after a cancellation', incomeRow(8203), 'order'],
  ['no number for a withdrawal', incomeRow(8301), undefined],
  ['no number if the service sends none', incomeRow(8002, {}), undefined],
  ['no number if the details can’t be read', incomeRow(8001, 'no JSON'), undefined],
])('an income record shows %s', (_, income, code) => expect(incomeSourceCodeOf(income)).toBe(code))
