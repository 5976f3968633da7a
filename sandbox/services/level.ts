import type { GrowthRecord } from '@/api/growth'
import type { MemberLevel } from '@/api/level'
import { movementsOf } from './movements'
import { needsLogin, defineAlternatives, pageOf, services, type MemberCall } from '../service'
import {
  balanceOf,
  couponOffers,
  interestsOf,
  isGain,
  levelOf,
  levels,
  potsOf,
  timeText,
  titleOf,
  type Transaction,
} from '../world'
import { couponRow } from './coupon'

const growthRecord = (transaction: Transaction): GrowthRecord => ({
  opeReason: titleOf(transaction),
  channelCodeStr: 'Lumeno商城',
  changeType: isGain(transaction) ? 1 : 2,
  changeAmount: transaction.amount,
  createTime: timeText(transaction.time),
})

const growthOf = ({ member, query }: MemberCall) =>
  movementsOf(member.id, 'growth', query.createTimeStart, query.createTimeEnd)

export const alternatives = defineAlternatives({
  // A real service may send the oldest changes of the growth points first. All rows may have the same `id`, which is
  // the account's.
  'GET /crm-web/frontapi/myvipcenter/grow/flow/list': ({ data }) => {
    for (const record of data.reverse()) record.id = 1
  },
})

export default services({
  'GET /crm-web/frontapi/myvipcenter/level/list': needsLogin(({ member }): MemberLevel[] =>
    levels.map(({ id, name, icon, from, rank }) => ({
      id,
      current: levelOf(member).id === id,
      levelName: name,
      iconUrl: icon,
      userValue: balanceOf(member.id, 'growth'),
      growthValue: from,
      nextGrowthValue: levels[rank + 1]?.from,
    })),
  ),
  'GET /crm-web/frontapi/myvipcenter/interests/get': needsLogin(({ query, member }) => {
    const id = Number(query.id)
    const coupons = couponOffers.filter(({ levelId }) => levelId === id).map((offer) => couponRow(offer, member))
    return { coupons, interests: interestsOf(id) }
  }),
  'GET /crm-web/frontapi/myvipcenter/grow/account/get': needsLogin(({ member }) => ({
    balanceAmount: balanceOf(member.id, 'growth'),
  })),
  'GET /crm-web/frontapi/myvipcenter/grow/flow/list': needsLogin((call) =>
    pageOf(growthOf(call), call.query).rows.map(growthRecord),
  ),
  'GET /crm-web/frontapi/myvipcenter/grow/total/get': needsLogin((call) => potsOf(growthOf(call)).free),
})
