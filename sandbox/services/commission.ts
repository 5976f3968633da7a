import type { CommissionFlow } from '@/api/commission'
import { flowStates } from '@/api/codes/neighbours'
import { changeOf, movementsOf, purchaseOf } from './movements'
import { needsLogin, defineAlternatives, paged, refuse, services } from '../service'
import { accountOf, transactionsOf, toYuan, type Transaction, type Move } from '../world'

/**
 * Reasons for which a captain's commission changes. The `type` of a reason is its place in this list, counted from 1.
 */
const types = [
  '团长佣金',
  '自提点佣金',
  '一级邀请佣金',
  '二级邀请佣金',
  '一级分销佣金',
  '二级分销佣金',
  '导购佣金',
  '推荐码',
  '下单抵扣佣金',
  '一级升级',
  '二级升级',
]

const states: Partial<Record<Move, [status: number, text: string]>> = {
  earn: [flowStates.paidOut, '直接发放'],
  freeze: [flowStates.frozen, '冻结'],
  spend: [flowStates.spent, '抵扣'],
  release: [flowStates.released, '解冻'],
  drop: [flowStates.returned, '售后'],
  takeBack: [flowStates.returned, '售后'],
  restore: [flowStates.givenBack, '订单回滚'],
}

function flowOf(transaction: Transaction): CommissionFlow[] {
  const [accountProcessType, accountProcessTypeStr = ''] = states[transaction.move] ?? []
  if (!accountProcessType) return []
  const purchase = purchaseOf(transaction)
  const { changeAmount, createTime } = changeOf(transaction)
  return [
    {
      id: transaction.id,
      type: types.indexOf(transaction.reason) + 1,
      typeStr: transaction.reason,
      accountProcessType,
      accountProcessTypeStr,
      changeAmount,
      createTime,
      orderCode: purchase?.order.code,
      orderCreateTime: purchase?.orderedAt,
      nickname: purchase?.buyer.nickname,
      headPicUrl: purchase?.buyer.headPicUrl,
      mobile: purchase?.mobile,
    },
  ]
}

export const alternatives = defineAlternatives({
  // The service may send the oldest movements first.
  'GET /hermes-web/frontapi/communitygrouponcommission/flow/list': ({ data }) => void data.reverse(),
})

export default services({
  'GET /hermes-web/frontapi/communitygrouponcommission/account/get': needsLogin(({ member }) => {
    const { free, frozen, earned } = accountOf(member.id, 'captain')
    return { balanceAmount: toYuan(free), cumulateAmount: toYuan(earned), freezenAmount: toYuan(frozen) }
  }),
  'GET /hermes-web/frontapi/communitygrouponcommission/flow/list': needsLogin(({ member, query }) => {
    const isWanted = (wanted: unknown, value: number) => !wanted || Number(wanted) === value
    const rows = movementsOf(member.id, 'captain', query.createTimeStart, query.createTimeEnd).flatMap(flowOf)
    return paged(
      rows
        .filter(({ type }) => isWanted(query.type, type))
        .filter(({ accountProcessType }) => isWanted(query.accountProcessType, accountProcessType)),
      query,
    )
  }),
  'GET /hermes-web/frontapi/communitygrouponcommission/flow/get': needsLogin(({ member, query }) => {
    const [flow] = transactionsOf(member.id, 'captain')
      .filter(({ id }) => id === Number(query.id))
      .flatMap(flowOf)
    if (!flow) throw refuse('佣金记录不存在')
    return flow
  }),
})
