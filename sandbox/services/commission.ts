/*
 * Answers a logged-in member's requests about the captain account: its balances, a list of its
 * transactions and a single transaction. The list and the single lookup both turn transactions
 * into rows with commissionFlowRows, so a kind of transaction that the list leaves out can't be
 * opened by its id either. Rows are built again for each request, and the list is filtered after
 * that, because the filters compare fields of the finished rows.
 */
import type { CommissionFlow } from '@/api/commission'
import { captainCommissionStates } from '@/api/codes/neighbours'
import { transactionFields, transactionsInPeriod, orderAndBuyerOf } from './account-transactions'
import { needsLogin, defineAlternatives, pageResponse, refuse, defineServices } from '../service'
import { accountOf, transactionsOf, toYuan, type Transaction, type TransactionKind } from '../world'

/**
 * Reasons for which a captain's commission changes. The `type` of a reason is its position in this list, counted from
 * 1.
 */
const commissionReasons = [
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

/**
 * A kind of transaction without an entry here never becomes a row. `drop` and `takeBack` share one
 * status, so a filter by that status finds both.
 */
const flowStatesByTransactionKind: Partial<Record<TransactionKind, [status: number, text: string]>> = {
  earn: [captainCommissionStates.paidOut, '直接发放'],
  freeze: [captainCommissionStates.frozen, '冻结'],
  spend: [captainCommissionStates.spent, '抵扣'],
  release: [captainCommissionStates.released, '解冻'],
  drop: [captainCommissionStates.returned, '售后'],
  takeBack: [captainCommissionStates.returned, '售后'],
  restore: [captainCommissionStates.givenBack, '订单回滚'],
}

function commissionFlowRows(transaction: Transaction): CommissionFlow[] {
  // For a kind without an entry, the empty array leaves the status undefined. The function then
  // returns no rows, which `flatMap` in the callers removes. A status of 0 would be dropped in the
  // same way.
  const [accountProcessType, accountProcessTypeStr = ''] = flowStatesByTransactionKind[transaction.move] ?? []
  if (!accountProcessType) return []
  const orderAndBuyer = orderAndBuyerOf(transaction)
  const { changeAmount, createTime } = transactionFields(transaction)
  // `indexOf` counts from 0 and returns -1 for an unlisted reason, so '自提点佣金' gets type 2 and an
  // unlisted reason gets 0. The order fields stay undefined if no order is found for the
  // transaction.
  return [
    {
      id: transaction.id,
      type: commissionReasons.indexOf(transaction.reason) + 1,
      typeStr: transaction.reason,
      accountProcessType,
      accountProcessTypeStr,
      changeAmount,
      createTime,
      orderCode: orderAndBuyer?.order.code,
      orderCreateTime: orderAndBuyer?.orderedAt,
      nickname: orderAndBuyer?.buyer.nickname,
      headPicUrl: orderAndBuyer?.buyer.headPicUrl,
      mobile: orderAndBuyer?.mobile,
    },
  ]
}

export const alternatives = defineAlternatives({
  // A real service may send the oldest transactions first.
  'GET /hermes-web/frontapi/communitygrouponcommission/flow/list': ({ data }) => void data.reverse(),
})

export default defineServices({
  'GET /hermes-web/frontapi/communitygrouponcommission/account/get': needsLogin(({ member }) => {
    const { free, frozen, earned } = accountOf(member.id, 'captain')
    return { balanceAmount: toYuan(free), cumulateAmount: toYuan(earned), freezenAmount: toYuan(frozen) }
  }),
  'GET /hermes-web/frontapi/communitygrouponcommission/flow/list': needsLogin(({ member, query }) => {
    // A missing or empty filter lets every row pass. `Number` is needed for the strict comparison,
    // since a value in a query can be text: '2' matches 2.
    const matchesFilter = (wanted: unknown, value: number) => !wanted || Number(wanted) === value
    const rows = transactionsInPeriod(member.id, 'captain', query.createTimeStart, query.createTimeEnd).flatMap(
      commissionFlowRows,
    )
    return pageResponse(
      rows
        .filter(({ type }) => matchesFilter(query.type, type))
        .filter(({ accountProcessType }) => matchesFilter(query.accountProcessType, accountProcessType)),
      query,
    )
  }),
  'GET /hermes-web/frontapi/communitygrouponcommission/flow/get': needsLogin(({ member, query }) => {
    // Searches only the member's own transactions, so the id of another member's transaction is
    // refused just like an unknown id.
    const [flow] = transactionsOf(member.id, 'captain')
      .filter(({ id }) => id === Number(query.id))
      .flatMap(commissionFlowRows)
    if (!flow) throw refuse('佣金记录不存在')
    return flow
  }),
})
