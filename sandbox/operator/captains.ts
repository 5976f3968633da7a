/*
 * Lists the current captains, waiting applications on top, with just the buttons that fit each
 * one's status. Applications go through `decideOnCaptain`, while suspending and restoring write
 * `status` on the shared record directly.
 */
import { captainStatus, decideOnCaptain, memberName, currentCaptains, unclosedStationOf } from '../world'
import type { Section } from './section'

const { applied, approved, refused, suspended } = captainStatus
const statusTexts = { [applied]: '待审核', [approved]: '团长', [refused]: '未通过', [suspended]: '已停用' }

export const captainsSection: Section = {
  title: '社区团长',
  // With `b` applied and `a` not, the comparison gives 1 - 0 = 1 and `b` moves up; equal ones keep
  // their order, as the sort is stable.
  rows: () =>
    currentCaptains()
      .toSorted((a, b) => Number(b.status === applied) - Number(a.status === applied))
      .map((captain) => ({
        id: captain.id,
        cells: {
          会员: memberName(captain.memberId),
          姓名: captain.name,
          自提点: unclosedStationOf(captain)?.name ?? '无',
          状态: captain.isLeaving ? '清退中' : captain.isClosing ? '自提点清退中' : statusTexts[captain.status],
        },
        actions: {
          通过: captain.status === applied ? () => decideOnCaptain(captain, true) : undefined,
          不通过: captain.status === applied ? () => decideOnCaptain(captain, false) : undefined,
          停用: captain.status === approved ? () => (captain.status = suspended) : undefined,
          恢复: captain.status === suspended ? () => (captain.status = approved) : undefined,
        },
      })),
}
