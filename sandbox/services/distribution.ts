/*
 * Answers the requests of distributors: applying, level progress, invited customers, goods with
 * their commission, and the commission account with its transactions. Handlers take the logged-in
 * member, read the world's records and shape them into the app's rows, and an application is
 * handed over to the world. Account amounts are in cents and pass through `toYuan` on their way
 * out, whereas `moneySpentBy` already gives yuan. Filtering comes before paging, so totals count
 * the matching rows and not those of one page.
 */
import type {
  CommissionAccount,
  CommissionOrder,
  CommissionOrderDetail,
  DesignatedProduct,
  DistributionApplyInfo,
  DistributionCustomer,
  DistributionLevel,
  DistributionProduct,
  ProductCommission,
} from '@/api/distribution'
import { commissionTransactionTypes, distributorStatuses } from '@/api/codes/earning'
import { maskMobile } from '../identity'
import { transactionFields, transactionsInPeriod, orderAndBuyerOf } from './account-transactions'
import {
  needsLogin,
  needsUserId,
  defineAlternatives,
  pageResponse,
  paginate,
  refuse,
  defineServices,
  type MemberCall,
} from '../service'
import {
  accountOf,
  applyAsDistributor,
  transactionsOf,
  commissionPercentOf,
  membersInvitedBy,
  day,
  goodsToBecomeDistributor,
  distributorLevels,
  approvedDistributorOf,
  distributorProgress,
  distributors,
  spendingToBecomeDistributor,
  productAndSkuById,
  hasBoughtOneOf,
  isOrdinaryProduct,
  singleStoreFilter,
  memberLevelOf,
  memberById,
  amountsByPot,
  products,
  moneySpentBy,
  startOfDay,
  timeText,
  total,
  toYuan,
  type Transaction,
  type InvitedMember,
  type Member,
  type TransactionKind,
  type Product,
} from '../world'

/**
 * Selects the commission account among the accounts that a member can have. Reading balances and
 * reading transactions must use the same name.
 */
const accountName = 'commission'

/**
 * Gives each kind of transaction the code that the app filters by and the text that it shows.
 * Several kinds share a code: `restore`, `drop` and `takeBack` all count as an undone order, so a
 * filter by that code returns all three. A new kind needs an entry here, or the type check fails.
 */
const processTypesByTransactionKind: Record<TransactionKind, [type: number, text: string]> = {
  withdraw: [commissionTransactionTypes.withdrawal, '申请佣金提现'],
  payOut: [commissionTransactionTypes.paidOut, '佣金提现成功'],
  refuse: [commissionTransactionTypes.withdrawalRefused, '拒绝佣金提现'],
  restore: [commissionTransactionTypes.orderUndone, '订单回滚佣金'],
  drop: [commissionTransactionTypes.orderUndone, '订单回滚佣金'],
  takeBack: [commissionTransactionTypes.orderUndone, '订单回滚佣金'],
  spend: [commissionTransactionTypes.spent, '下单佣金抵扣'],
  freeze: [commissionTransactionTypes.frozen, '发放一级销售佣金（冻结）'],
  release: [commissionTransactionTypes.released, '发放一级销售佣金（解冻）'],
  earn: [commissionTransactionTypes.released, '发放一级销售佣金'],
}
/**
 * Replaces the entries above for transactions that belong to no order.
 */
const manualProcessTypes: Partial<Record<TransactionKind, [type: number, text: string]>> = {
  earn: [commissionTransactionTypes.addedByHand, '人工作业加佣金'],
  takeBack: [commissionTransactionTypes.takenByHand, '人工作业减佣金'],
}

/**
 * An `earn` with an order code is a released commission, while one without is an addition by hand.
 * A `withdraw` without an order code has no manual entry and falls through to the general table.
 */
const processTypeOf = ({ move, orderCode }: Transaction) =>
  (!orderCode && manualProcessTypes[move]) || processTypesByTransactionKind[move]

/**
 * Returns the order from which a commission comes, with the amounts that are available, frozen or taken back by now.
 */
function commissionOrderDetailOf(transaction: Transaction): CommissionOrderDetail | undefined {
  const orderAndBuyer = orderAndBuyerOf(transaction)
  // In a `spend` or a `restore`, the order is one on which the member used commission, not one
  // that brought it in, so there is no source to show. The same goes for transactions without an
  // order.
  if (!orderAndBuyer || transaction.move === 'spend' || transaction.move === 'restore') return undefined
  const { order, mobile, orderedAt } = orderAndBuyer
  // Collects all transactions of the same order and reason, not just the given one. An old row of
  // a frozen commission therefore shows what has become of it since. The reason keeps different
  // commissions from one order apart.
  const rows = transactionsOf(transaction.memberId, accountName).filter(
    ({ orderCode, reason }) => orderCode === order.code && reason === transaction.reason,
  )
  const { frozen, free } = amountsByPot(rows)
  const taken = rows.filter(({ move }) => move === 'drop' || move === 'takeBack')
  const takenBack = total(taken.map(({ amount }) => amount))
  // The position becomes the type: 0 is available, 1 is frozen, 2 is taken back. Zero amounts are
  // dropped only after the numbering, so they don't shift it: 0 free, 500 frozen and 0 taken back
  // leave a single part of 5 yuan with type 1.
  const parts = [free, frozen, takenBack].map((amount, type) => ({ amount: toYuan(amount), type }))
  // `appendAmount2` is the whole commission, including what was taken back. With 300 cents free,
  // none frozen and 200 taken back, it is 5 yuan.
  return {
    type: 3,
    typeName: transaction.reason,
    appendAmount1: 0,
    appendAmount2: toYuan(free + frozen + takenBack),
    orderCode: order.code,
    orderTime: orderedAt,
    userMobile: mobile,
    commissionOrderFlowList: parts.filter(({ amount }) => amount),
  }
}

function commissionOrderRow(transaction: Transaction): CommissionOrder {
  const [processType, processTypeStr] = processTypeOf(transaction)
  return {
    processType,
    processTypeStr,
    ...transactionFields(transaction),
    commissionOrderByOrderCodeDTO: commissionOrderDetailOf(transaction),
  }
}

const listCommissionOrders = needsLogin(({ member, query, body }: MemberCall) => {
  // One handler serves both a GET and a POST path, so filters may arrive in either place. The body
  // wins if both have the same field.
  const filters = { ...query, ...body }
  // Without `processType`, every kind of transaction in the period stays. The value is converted
  // because a query delivers it as text.
  const rows = transactionsInPeriod(member.id, accountName, filters.startCreateTime, filters.endCreateTime)
    .filter((row) => !filters.processType || processTypeOf(row)[0] === Number(filters.processType))
    .map(commissionOrderRow)
  return pageResponse(rows, filters)
})

function commissionEarnedYesterday(memberId: number) {
  // The period includes its start and excludes its end, so a transaction at exactly midnight today
  // doesn't count for yesterday.
  const [from, until] = [startOfDay() - day, startOfDay()]
  // Commission that enters the account lowers the pot `outside`, hence the minus sign: 500 cents
  // credited yesterday make -500 there and 500 here. The result is in cents.
  return -amountsByPot(transactionsOf(memberId, accountName).filter(({ time }) => time >= from && time < until)).outside
}

/**
 * Translates a distributor's status in the world into the code that the app expects in `canApply`.
 * `none` stands for members who have no entry among the distributors.
 */
const applicationStates = {
  open: distributorStatuses.applied,
  refused: distributorStatuses.refused,
  approved: distributorStatuses.accepted,
  none: distributorStatuses.notApplied,
}

/** Returns the conditions for becoming a distributor, and whether the member meets them. */
export const distributorConditions = ({ id }: Member): DistributionApplyInfo => ({
  canApply: applicationStates[distributors.find(({ memberId }) => memberId === id)?.status ?? 'none'],
  applyConRegisterOn: true,
  applyConProductOn: true,
  historyOrderExist: hasBoughtOneOf(id, goodsToBecomeDistributor),
  applyConAmountOn: true,
  applyConAmountAccum: spendingToBecomeDistributor,
  historyOrderAmount: moneySpentBy(id),
})

/**
 * The common part of product rows, used for the goods of an application, the goods of a level and
 * the distribution list. The first picture serves as the image.
 */
const designatedProductRow = ({ id, name, pictures }: Product): DesignatedProduct => ({
  mpId: id,
  mpName: name,
  mpUrl: pictures[0],
})

/**
 * Describes the member's present level and how far they are towards the next one. The fields come
 * in pairs, the value reached and the value required.
 */
function distributorLevelInfo({ member }: MemberCall): DistributionLevel {
  const { level, ...reached } = distributorProgress(member.id)
  // Levels count from 1 but the array from 0, so `distributorLevels[level]` is already the next
  // level. At level 2, the name comes from index 1 and the targets from index 2.
  const next = distributorLevels[level]?.targets
  const current = { level, type: 0, levelName: distributorLevels[level - 1].name }
  // At the highest level there are no further targets, and the answer holds only the level and its
  // name.
  if (!next) return current
  // The targets are keyed by level number, and object keys are text, so they are converted back.
  // Both JSON strings below are built from this list, so entries at the same position belong to
  // the same level.
  const counted = Object.entries(next.levels).map(([counted, value]) => ({ level: Number(counted), value }))
  return {
    ...current,
    assignedProductOn: true,
    buyProduct: hasBoughtOneOf(member.id, next.goods),
    amountAccumOn: true,
    sumPaidAmount: reached.spent,
    nextSumPaidAmount: next.spent,
    amountSpreadOn: true,
    sumPromoteAmount: reached.promoted,
    nextSumPromoteAmount: next.promoted,
    amountGroupOn: true,
    groupAmount: reached.team,
    nextGroupAmount: next.team,
    inviteCountOn: true,
    totalInviteCount: reached.invited,
    nextInvitedUserNum: next.invited,
    inviteLevelCountOn: true,
    inviteLevelCount: JSON.stringify(
      counted.map((one) => ({
        levelName: distributorLevels[one.level - 1].name,
        value: reached.distributorCountAtLevel(one.level),
      })),
    ),
    nextInviteLevelCount: JSON.stringify(counted.map(({ value }) => ({ value }))),
  }
}

/**
 * Builds the row of one invited customer. The level name and the time of approval appear only for
 * approved distributors: spreading `undefined` adds no fields.
 */
const customerRow = ({ memberId, boundAt }: InvitedMember): DistributionCustomer => {
  const member = memberById(memberId)!
  const distributor = approvedDistributorOf(memberId)
  return {
    userMobile: maskMobile(member.mobile),
    customerLevelName: memberLevelOf(member).name,
    bindTime: timeText(boundAt),
    sumPaidAmount: moneySpentBy(memberId),
    ...(distributor && {
      levelName: distributorLevels[distributorProgress(memberId).level - 1].name,
      agentTime: timeText(distributor.decidedAt!),
    }),
  }
}

/**
 * Returns the customers whom a distributor has invited. If `type` isn't 0, returns only those who are distributors
 * themselves.
 */
const listCustomers = needsLogin(({ member, body }: MemberCall) => {
  // The app may send a list of types. `Number([8, 9])` is `NaN`, so a list of that kind counts as
  // a request for distributors only, and so does a missing type.
  const isAll = Number(body.filters?.type) === 0
  const found = membersInvitedBy(member.id).filter(({ memberId }) => isAll || approvedDistributorOf(memberId))
  // Only the first sort entry counts. Anything other than the paid amount means sorting by the
  // time of binding.
  const isByAmount = body.sorts?.[0]?.field === 'sumPaidAmount'
  const sortValueOf = ({ memberId, boundAt }: InvitedMember) => (isByAmount ? moneySpentBy(memberId) : boundAt)
  // Works out each customer's rank once before sorting, so that their spending isn't added up
  // again for every comparison. The highest amount or the latest binding comes first.
  const ranked = found.map((one) => ({ one, rank: sortValueOf(one) })).toSorted((a, b) => b.rank - a.rank)
  return pageResponse(ranked, body, ({ one }) => customerRow(one))
})

/**
 * Other forms of the regular answers that the app must cope with. These functions change the
 * answer in place and return nothing, which is why `void` discards the result of `delete`.
 */
export const alternatives = defineAlternatives({
  'POST /agent-web/agent/levelInfo': ({ data }) => void delete data.type,
  // A real service may put the distributor's own id into the field `id` of all customers.
  'POST /agent-web/api/agentApi/listCustomerPage'({ data }) {
    for (const customer of data) customer.id = 1
  },
  'GET /membra-web/frontapi/communitygrouponcommission/commissionOrder/list'({ data }) {
    // Rows without a source order get an object with empty fields in place of a missing one.
    // Spreading the existing detail last lets real values replace the blanks.
    const none = { type: 0, typeName: null, appendAmount1: 0, appendAmount2: 0, orderCode: null }
    for (const row of data)
      Object.assign(row, { id: 1, commissionOrderByOrderCodeDTO: { ...none, ...row.commissionOrderByOrderCodeDTO } })
  },
})

export default defineServices({
  'POST /agent-web/api/agentApi/levelInfo': needsUserId((call) => ({
    levelName: distributorLevelInfo(call).levelName,
  })),
  'POST /agent-web/agent/levelInfo': needsUserId(distributorLevelInfo),
  'GET /agent-web/api/agentApi/applyToBecomeAgent': needsUserId(({ member }) => applyAsDistributor(member.id)),
  'GET /agent-web/ruleProduct/listApplyProducts': () => goodsToBecomeDistributor.map(designatedProductRow),
  'GET /agent-web/api/rule/listLevelProducts': ({ query }) => {
    // Query values are text, so the type is compared with '0' and the level is converted. Levels
    // count from 1, and a level that is unknown or has no targets gives an empty list.
    if (query.customerType !== '0') throw refuse('分销员类型不存在')
    return distributorLevels[Number(query.level) - 1]?.targets?.goods.map(designatedProductRow) ?? []
  },
  'POST /agent-web/api/agentApi/listCustomerPage': listCustomers,
  'POST /agent-web/api/distributionProductApi/listDistributionProductByParams': ({ body }) => {
    // A missing name becomes empty text, which every product name contains, so all ordinary
    // products of the store are found.
    const name = String(body.mpName ?? '')
      .trim()
      .toLowerCase()
    const found = products
      .filter(singleStoreFilter(body))
      .filter((product) => isOrdinaryProduct(product) && product.name.toLowerCase().includes(name))
    // `total` here is the number of all matches and hides the imported function of the same name
    // within this handler.
    const { rows, total } = paginate(found, body)
    const listObj = rows.map((product): DistributionProduct => ({
      ...designatedProductRow(product),
      primarySaleCom: commissionPercentOf(product),
    }))
    return { listObj, total }
  },

  'POST /membra-web/userAccount/getCommissionAccount': needsUserId(({ member }): CommissionAccount => {
    const { free, frozen, earned } = accountOf(member.id, accountName)
    return {
      isCommission: !!approvedDistributorOf(member.id),
      balanceAmount: toYuan(free),
      cumulateAmount: toYuan(earned),
      // The app shows this amount as yesterday's commission.
      cashedOutAmount: toYuan(commissionEarnedYesterday(member.id)),
      freezenAmount: toYuan(frozen),
      headPicUrl: member.headPicUrl,
      nickname: member.nickname,
    }
  }),
  'GET /membra-web/frontapi/communitygrouponcommission/commissionOrder/list': listCommissionOrders,
  'POST /agent-web/commissionOrder/list': listCommissionOrders,

  // Returns a product's commission in percent of its price.
  'POST /agent-web/api/distributionProductApi/estimateProductCommission': ({
    body,
  }): ProductCommission & { flag: boolean } => {
    // An unknown product isn't refused. It gives `flag: false` and a commission of 0.
    const product = productAndSkuById(body.mpId)?.product
    return { flag: !!product, primarySaleCom: product ? commissionPercentOf(product) : 0 }
  },
})
