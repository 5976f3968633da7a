/*
 * Lists the distributors whose application is open, next to what each has spent, with buttons that
 * pass the decision to `decideOnDistributor`.
 */
import { distributors, decideOnDistributor, memberById, moneySpentBy, timeText } from '../world'
import type { Section } from './section'

export const distributorApplicationsSection: Section = {
  title: '分销员申请',
  // The member's id serves as row id, by which a pressed button finds its row again.
  rows: () =>
    distributors
      .filter(({ status }) => status === 'open')
      .map((one) => ({
        id: one.memberId,
        cells: {
          会员: memberById(one.memberId)!.mobile,
          消费: `¥${moneySpentBy(one.memberId).toFixed(2)}`,
          时间: timeText(one.appliedAt),
        },
        actions: { 通过: () => decideOnDistributor(one, true), 不通过: () => decideOnDistributor(one, false) },
      })),
}
