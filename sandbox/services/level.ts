/*
 * Answers the requests about member levels: all levels with the member's own one marked, the
 * coupons and benefits of one level, and the balance, changes and total of the growth points.
 * Growth points are kept as transactions on the account 'growth', from which the changes and the
 * total are read.
 */
import type { GrowthRecord } from '@/api/growth'
import type { MemberLevel } from '@/api/level'
import { transactionsInPeriod } from './account-transactions'
import { needsLogin, defineAlternatives, paginate, defineServices, type MemberCall } from '../service'
import {
  balanceOf,
  couponOffers,
  levelBenefitsOf,
  isIncome,
  memberLevelOf,
  memberLevels,
  amountsByPot,
  timeText,
  transactionTitleOf,
  type Transaction,
} from '../world'
import { couponOfferRow } from './coupon'

const growthRecord = (transaction: Transaction): GrowthRecord => ({
  opeReason: transactionTitleOf(transaction),
  channelCodeStr: 'Lumeno商城',
  changeType: isIncome(transaction) ? 1 : 2,
  changeAmount: transaction.amount,
  createTime: timeText(transaction.time),
})

/**
 * The list takes one page of this result, while the total adds up all of it, so the total covers
 * the whole period on every page.
 */
const requestedGrowthTransactions = ({ member, query }: MemberCall) =>
  transactionsInPeriod(member.id, 'growth', query.createTimeStart, query.createTimeEnd)

export const alternatives = defineAlternatives({
  // A real service may send the oldest changes of the growth points first. It may also put the account's id into the
  // field `id` of all rows.
  'GET /crm-web/frontapi/myvipcenter/grow/flow/list': ({ data }) => {
    // The array is reversed in place, which turns the response itself round, but only within the
    // page that was already cut.
    for (const record of data.reverse()) record.id = 1
  },
})

/**
 * The list of levels uses rank as the position in memberLevels: the level with rank 0 finds its
 * next threshold in entry 1. The last level has no next entry, so its nextGrowthValue is
 * undefined.
 */
export default defineServices({
  'GET /crm-web/frontapi/myvipcenter/level/list': needsLogin(({ member }): MemberLevel[] =>
    memberLevels.map(({ id, name, icon, from, rank }) => ({
      id,
      current: memberLevelOf(member).id === id,
      levelName: name,
      iconUrl: icon,
      userValue: balanceOf(member.id, 'growth'),
      growthValue: from,
      nextGrowthValue: memberLevels[rank + 1]?.from,
    })),
  ),
  'GET /crm-web/frontapi/myvipcenter/interests/get': needsLogin(({ query, member }) => {
    // Query values are texts, so the id must become a number before it can equal a levelId.
    const id = Number(query.id)
    const coupons = couponOffers.filter(({ levelId }) => levelId === id).map((offer) => couponOfferRow(offer, member))
    return { coupons, interests: levelBenefitsOf(id) }
  }),
  'GET /crm-web/frontapi/myvipcenter/grow/account/get': needsLogin(({ member }) => ({
    balanceAmount: balanceOf(member.id, 'growth'),
  })),
  'GET /crm-web/frontapi/myvipcenter/grow/flow/list': needsLogin((call) =>
    paginate(requestedGrowthTransactions(call), call.query).rows.map(growthRecord),
  ),
  'GET /crm-web/frontapi/myvipcenter/grow/total/get': needsLogin(
    (call) => amountsByPot(requestedGrowthTransactions(call)).free,
  ),
})
