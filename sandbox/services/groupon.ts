import type { GroupInfo, GroupOrderInfo, GroupShareInfo, HermesInfo } from '@/api/groupon'
import { groupTargets } from '@/api/codes/neighbours'
import { hermesStatuses, HermesType } from '@/api/codes/promotion'
import { groupSorts } from '@/api/codes/search'
import { wordsOf } from './search/find'
import { saveSearchWord } from './search/history'
import { needsLogin, paged, pageOf, refuse, services, type Call, type MemberCall } from '../service'
import {
  amountIn,
  captainGroupOf,
  captainOf,
  captainGroups,
  captainGroupStatus,
  canPickUp,
  currentStationOf,
  grouponArrivalPeriodOf,
  goodsOf,
  grouponOf,
  groupons,
  grouponSpan,
  grouponStatus,
  inForce,
  isShownIn,
  joinedOf,
  joinedOrders,
  now,
  orders,
  orgIdOf,
  personOf,
  serves,
  stationById,
  stations,
  timeText,
  total,
  toYuan,
  type CaptainGroup,
  type Groupon,
  type Order,
} from '../world'
import { metresTo } from './store/info'

const kindText = ({ subType }: Groupon) => (subType === HermesType.communityPickup ? '自提团' : '快递团')

function deliveryTimes(groupon: Groupon) {
  const times = grouponArrivalPeriodOf(groupon)
  return times ? [timeText(times.from), timeText(times.until)] : []
}

function infoOf(groupon: Groupon): HermesInfo {
  const { id, title, subType, productIds, distribution, target } = groupon
  const { startTime, endTime } = grouponSpan(groupon)
  return {
    id,
    title,
    subType,
    subTypeStr: kindText(groupon),
    startTime: timeText(startTime),
    endTime: timeText(endTime),
    endTimeLong: endTime,
    currentTime: timeText(),
    orderDistribution: distribution,
    distributionRuleSwitch: target ? 1 : 0,
    distributionRule: target?.rule,
    distributionValue: target?.value,
    mpInfoList: productIds.map((productId) => ({ id: productId, picUrl: goodsOf(productId)!.product.pictures[0] })),
  }
}

/**
 * Whether a neighbours' purchase, which a captain organises, matches a search: each word must be in its title or in the
 * name of a product.
 */
function isAbout({ title, productIds }: Groupon, keyword: unknown) {
  const text = [title, ...productIds.map((id) => goodsOf(id)!.product.name)].join().toLowerCase()
  return wordsOf(keyword).every((word) => text.includes(word))
}

function findGroupons({ body }: Call) {
  if (body.historyType && Number(body.pageNum) === 1) saveSearchWord(body)
  const station = stationById(body.stationId)
  const isShown = isShownIn(body)
  const found = groupons
    .filter(({ productIds }) => productIds.every((productId) => isShown({ productId })))
    .filter((groupon) => grouponStatus(groupon) === Number(body.hermesStatus ?? hermesStatuses.running))
    .filter(({ subType }) => !body.subType || subType === Number(body.subType))
    .filter((groupon) => !station || groupon.subType !== HermesType.communityPickup || serves(station, groupon))
    .filter((groupon) => isAbout(groupon, body.keyword))
    .toSorted((a, b) =>
      Number(body.sortType) === groupSorts.newest
        ? grouponSpan(b).startTime - grouponSpan(a).startTime
        : joinedOf(b) - joinedOf(a),
    )
  const hermesInfoList = pageOf(found, body).rows.map((groupon): HermesInfo => {
    const [startDeliveryOrPickUpTime, endDeliveryOrPickUpTime] = deliveryTimes(groupon)
    return { ...infoOf(groupon), nowDate: timeText(), startDeliveryOrPickUpTime, endDeliveryOrPickUpTime }
  })
  return { hermesInfoList, totalCount: found.length }
}

function findGroupon(id: unknown) {
  const groupon = grouponOf(id)
  if (!groupon) throw refuse('活动不存在或已结束')
  return groupon
}

function groupRow(group: CaptainGroup): GroupInfo {
  const groupon = grouponOf(group.grouponId)!
  const target = groupon.distribution ? undefined : groupon.target
  const joined = joinedOrders(group, orders)
  return {
    id: group.id,
    hermesId: groupon.id,
    groupCode: group.code,
    title: groupon.title,
    subType: groupon.subType,
    subTypeStr: kindText(groupon),
    status: captainGroupStatus(group, orders),
    satisfyType: target?.rule,
    satisfyAmount: target?.rule === groupTargets.amount ? target.value : null,
    satisfyNumber: target?.rule === groupTargets.orders ? target.value : null,
    orderAmount: toYuan(total(joined.map((order) => amountIn(group, order)))),
    orderNumber: joined.length,
    endTime: timeText(group.endTime),
    endTimeLong: group.endTime,
  }
}

const orderRow = (group: CaptainGroup, order: Order): GroupOrderInfo => {
  const { name: nickname, picture: headPicUrl } = personOf(order.memberId)
  return { orderTimeStr: timeText(order.createdAt), headPicUrl, nickname, orderAmount: toYuan(amountIn(group, order)) }
}

function ownGroup({ query, member }: MemberCall) {
  const group = captainGroups.find(({ id, memberId }) => id === Number(query.id) && memberId === member.id)
  if (!group) throw refuse('团单不存在')
  return group
}

/**
 * Returns the content of an invitation to a neighbours' purchase: the captain who invites, and the member's current
 * pickup station if it takes part.
 */
function invitation({ body, member }: Call): GroupShareInfo {
  const groupon = findGroupon(body.hermesId)
  const group = captainGroupOf(body.groupCode)
  const [captain, person] = [captainOf(group?.memberId), group && personOf(group.memberId)]
  // The checkout also prefers this station.
  const current = currentStationOf(member?.id)
  const station = current && canPickUp(current, groupon) ? current : undefined
  return {
    subType: groupon.subType,
    title: groupon.title,
    expire: grouponStatus(groupon) === 6 || (!!group && group.endTime <= now()),
    captainName: captain ? inForce(captain).name : person?.name,
    captainHeadPicUrl: person?.picture,
    selfStationId: station?.id,
    selfStationName: station?.name,
    logo: station?.logo,
    detailAddress: station?.street,
    distance: station && metresTo(station, { latitude: body.lat, longitude: body.lng }),
  }
}

const path = '/hermes-web/frontapi/communitygroupongroup/group'

export default services({
  'POST /search/frontapi/hermes/list': findGroupons,
  'GET /hermes-web/frontapi/communitygroupon/info/get': ({ query }): HermesInfo => {
    const groupon = findGroupon(query.hermesId)
    const [startTakeOrDeliverTime, endTakeOrDeliverTime] = deliveryTimes(groupon)
    const stationIds = stations()
      .filter((station) => serves(station, groupon))
      .map(orgIdOf)
    return {
      ...infoOf(groupon),
      startTakeOrDeliverTime,
      endTakeOrDeliverTime,
      stationIds: groupon.subType === HermesType.communityPickup ? stationIds : undefined,
    }
  },

  [`GET ${path}/info/list`]: needsLogin(({ query, member }) => {
    const isOwn = ({ memberId, openedAt }: CaptainGroup) => memberId === member.id && openedAt <= now()
    const own = captainGroups.filter(isOwn).toReversed()
    return paged(
      own.map(groupRow).filter(({ status }) => status === Number(query.status ?? 0)),
      query,
    )
  }),
  [`GET ${path}/info/get`]: needsLogin((call) => groupRow(ownGroup(call))),
  [`GET ${path}/order/list`]: needsLogin((call) => {
    const group = ownGroup(call)
    const joined = joinedOrders(group, orders).toSorted((a, b) => b.createdAt - a.createdAt)
    // All rows have the group's `id`, since orders have no id here.
    return paged(joined, call.query, (order) => ({ id: group.id, ...orderRow(group, order) }))
  }),
  [`POST ${path}/share/get`]: invitation,
})
