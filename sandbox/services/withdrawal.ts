import type { WithdrawalRecord } from '@/api/withdrawal'
import { needsLogin, paged, services } from '../service'
import { applicationsOf, balanceOf, timeText, type Application } from '../world'

const receivers: Record<number, string> = { 1: '支付宝', 2: '微信', 3: '银行卡' }
const decisions = { open: 0, approved: 1, refused: 2 }

const record = ({ amount, status, createdAt, receiver }: Application): WithdrawalRecord => ({
  receiptTypeStr: receivers[receiver?.type ?? 3],
  accountNo: receiver?.accountNo ?? '',
  cashAmount: amount / 100,
  createTime: timeText(createdAt),
  auditStatus: decisions[status],
})

export default services({
  'GET /fintra-web/frontapi/withdrawal/balance/get': needsLogin(
    ({ member }) => balanceOf(member.id, 'commission') / 100,
  ),
  'GET /fintra-web/frontapi/withdrawal/apply/list': needsLogin(({ member, query }) => {
    const wanted = query.auditStatus
    const rows = applicationsOf(member.id, 'commission').map(record)
    return paged(
      rows.filter(({ auditStatus }) => wanted === undefined || auditStatus === Number(wanted)),
      query,
    )
  }),
})
