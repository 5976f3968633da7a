/*
 * Checks text and percentage of a group's progress by changing single fields of one base group.
 */
import { expect, test } from 'vitest'
import type { GroupInfo } from '@/api/groupon'
import { captainGroupProgress } from './group-progress'

/**
 * 300 of 500 yuan are reached, which gives 60 percent.
 */
const byAmount = { satisfyType: 1, satisfyAmount: 500, orderAmount: 300, orderNumber: 7, status: 0 }

// Amounts may come as strings. 800 of 500 is capped at the target, and a successful group at 300
// of 500 still counts as complete.
test.each([
  [{}, '已拼300.00元，还差200.00元', 60],
  [{ status: undefined }, '已拼300.00元，还差200.00元', 60],
  [{ satisfyAmount: 0.4, orderAmount: 0.1 }, '已拼0.10元，还差0.30元', 25],
  [{ satisfyAmount: '19.9', orderAmount: '9.95' }, '已拼9.95元，还差9.95元', 50],
  [{ orderAmount: 800 }, '已拼500.00元，还差0.00元', 100],
  [{ orderAmount: 800, status: 1 }, '已拼满500.00元，团购成功！', 100],
  [{ status: 1 }, '团购成功！', 100],
  [{ status: 2 }, '活动已结束', 60],
  [{ satisfyType: 2, satisfyNumber: 10 }, '已拼7单，还差3单', 70],
  [{ satisfyType: 2, satisfyNumber: null }, '', undefined],
  [{ satisfyAmount: null, status: 2 }, '活动已结束', undefined],
  [{ satisfyType: 3 }, '', undefined],
])('the right progress is shown for a group with %o', (fields, text, percentage) => {
  // `toEqual` treats a missing `percentage` like one that is `undefined`.
  expect(captainGroupProgress({ ...byAmount, ...fields } as unknown as GroupInfo)).toEqual({ text, percentage })
})
