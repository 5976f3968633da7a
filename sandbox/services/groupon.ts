/*
 * Answers the app's requests about neighbours' purchases: searching them, showing one, following a
 * captain's groups and opening an invitation. A handler first finds its purchase or group, or
 * refuses, and then builds the response from the shared world. Statuses, order counts and amounts
 * are worked out on each request from the orders and the clock, so they change without any update
 * here. Search and details share `grouponInfoOf`, and a captain's list and single group share
 * `captainGroupRow`, which keeps their values alike.
 */
import type { GroupInfo, GroupOrderInfo, GroupShareInfo, HermesInfo } from '@/api/groupon'
import { captainGroupTargets } from '@/api/codes/neighbours'
import { hermesStatuses, HermesType } from '@/api/codes/promotion'
import { neighbourPurchaseSorts } from '@/api/codes/search'
import { searchWordsOf } from './search/find'
import { saveSearchWord } from './search/history'
import { needsLogin, pageResponse, paginate, refuse, defineServices, type Call, type MemberCall } from '../service'
import {
  amountForCaptainGroup,
  captainGroupByCode,
  captainByMemberId,
  captainGroups,
  captainGroupStatusOf,
  canPickUpAtStation,
  lastChosenStationOf,
  grouponArrivalPeriodOf,
  productAndSkuById,
  grouponById,
  groupons,
  grouponPeriodOf,
  grouponStatusOf,
  approvedVersionOf,
  singleStoreFilter,
  participantCountOf,
  paidOrdersOfCaptainGroup,
  now,
  orders,
  stationOrgIdOf,
  nameAndPictureOf,
  takesPartInGroupon,
  stationById,
  allStations,
  timeText,
  total,
  toYuan,
  type CaptainGroup,
  type Groupon,
  type Order,
} from '../world'
import { metresTo } from './store/info'

/**
 * Any type other than community pickup is shown as a delivery purchase.
 */
const grouponKindText = ({ subType }: Groupon) => (subType === HermesType.communityPickup ? '自提团' : '快递团')

/**
 * Returns an empty list if there is no arrival period, so that callers who destructure it get
 * `undefined` for both times.
 */
function deliveryPeriodTextsOf(groupon: Groupon) {
  const times = grouponArrivalPeriodOf(groupon)
  return times ? [timeText(times.from), timeText(times.until)] : []
}

function grouponInfoOf(groupon: Groupon): HermesInfo {
  // A purchase without a target has the switch at 0 and neither rule nor value. Every product ID
  // must lead to a product, or the lookup of its picture throws.
  const { id, title, subType, productIds, distribution, target } = groupon
  const { startTime, endTime } = grouponPeriodOf(groupon)
  return {
    id,
    title,
    subType,
    subTypeStr: grouponKindText(groupon),
    startTime: timeText(startTime),
    endTime: timeText(endTime),
    endTimeLong: endTime,
    currentTime: timeText(),
    orderDistribution: distribution,
    distributionRuleSwitch: target ? 1 : 0,
    distributionRule: target?.rule,
    distributionValue: target?.value,
    mpInfoList: productIds.map((productId) => ({
      id: productId,
      picUrl: productAndSkuById(productId)!.product.pictures[0],
    })),
  }
}

/** Whether each word of a search is in the title of the neighbours' purchase or in the name of one of its products. */
function matchesKeyword({ title, productIds }: Groupon, keyword: unknown) {
  // The comma that `join` puts between the texts keeps a word from matching across the end of one
  // and the start of the next. Different words may match different texts, such as one the title
  // and another a product. The text is in lower case, so the words must be too. A search without
  // words matches everything.
  const text = [title, ...productIds.map((id) => productAndSkuById(id)!.product.name)].join().toLowerCase()
  return searchWordsOf(keyword).every((word) => text.includes(word))
}

function findGroupons({ body }: Call) {
  // Saves the words with the first page only, so scrolling through more pages of the same search
  // doesn't save them again.
  if (body.historyType && Number(body.pageNum) === 1) saveSearchWord(body)
  const station = stationById(body.stationId)
  const isShown = singleStoreFilter(body)
  // One product that isn't shown hides the whole purchase. Without a status, just running
  // purchases remain. A station limits pickup purchases alone, since delivery doesn't depend on
  // it. Any sorting other than by newest puts the purchases with the most participants first.
  const found = groupons
    .filter(({ productIds }) => productIds.every((productId) => isShown({ productId })))
    .filter((groupon) => grouponStatusOf(groupon) === Number(body.hermesStatus ?? hermesStatuses.running))
    .filter(({ subType }) => !body.subType || subType === Number(body.subType))
    .filter(
      (groupon) => !station || groupon.subType !== HermesType.communityPickup || takesPartInGroupon(station, groupon),
    )
    .filter((groupon) => matchesKeyword(groupon, body.keyword))
    .toSorted((a, b) =>
      Number(body.sortType) === neighbourPurchaseSorts.newest
        ? grouponPeriodOf(b).startTime - grouponPeriodOf(a).startTime
        : participantCountOf(b) - participantCountOf(a),
    )
  // Cuts out the page after filtering and sorting, and builds rows for that page alone. The total
  // still counts all matches: with 23 matches and pages of 10, the third page has 3 rows and a
  // total of 23.
  const hermesInfoList = paginate(found, body).rows.map((groupon): HermesInfo => {
    const [startDeliveryOrPickUpTime, endDeliveryOrPickUpTime] = deliveryPeriodTextsOf(groupon)
    return { ...grouponInfoOf(groupon), nowDate: timeText(), startDeliveryOrPickUpTime, endDeliveryOrPickUpTime }
  })
  return { hermesInfoList, totalCount: found.length }
}

/**
 * Ends the request by throwing if the ID is unknown, so callers can use the result without a
 * check. A purchase that has ended still passes if it is found, and the invitation reports that
 * through `expire`.
 */
function existingGroupon(id: unknown) {
  const groupon = grouponById(id)
  if (!groupon) throw refuse('活动不存在或已结束')
  return groupon
}

function captainGroupRow(group: CaptainGroup): GroupInfo {
  const groupon = grouponById(group.grouponId)!
  // With a `distribution`, the target isn't shown as the group's own, and the three `satisfy…`
  // fields stay empty.
  const target = groupon.distribution ? undefined : groupon.target
  // Orders may hold goods from several captains' links. If one piece at 10 yuan came through this
  // group and two through another, this group counts 10 yuan and the other 20, but each counts one
  // order. The amounts are added up before the conversion to yuan.
  const joined = paidOrdersOfCaptainGroup(group, orders)
  return {
    id: group.id,
    hermesId: groupon.id,
    groupCode: group.code,
    title: groupon.title,
    subType: groupon.subType,
    subTypeStr: grouponKindText(groupon),
    status: captainGroupStatusOf(group, orders),
    satisfyType: target?.rule,
    satisfyAmount: target?.rule === captainGroupTargets.amount ? target.value : null,
    satisfyNumber: target?.rule === captainGroupTargets.orders ? target.value : null,
    orderAmount: toYuan(total(joined.map((order) => amountForCaptainGroup(group, order)))),
    orderNumber: joined.length,
    endTime: timeText(group.endTime),
    endTimeLong: group.endTime,
  }
}

const groupOrderRow = (group: CaptainGroup, order: Order): GroupOrderInfo => {
  const { name: nickname, picture: headPicUrl } = nameAndPictureOf(order.memberId)
  return {
    orderTimeStr: timeText(order.createdAt),
    headPicUrl,
    nickname,
    orderAmount: toYuan(amountForCaptainGroup(group, order)),
  }
}

function ownCaptainGroup({ query, member }: MemberCall) {
  // Someone else's group gets the same refusal as an unknown one, so the response doesn't reveal
  // that it exists. A missing ID becomes `NaN`, which equals no ID.
  const group = captainGroups.find(({ id, memberId }) => id === Number(query.id) && memberId === member.id)
  if (!group) throw refuse('团单不存在')
  return group
}

/**
 * Returns the content of an invitation to a neighbours' purchase: the captain who invites, and the member's current
 * pickup station if it takes part.
 */
function grouponInvitation({ body, member }: Call): GroupShareInfo {
  const groupon = existingGroupon(body.hermesId)
  const group = captainGroupByCode(body.groupCode)
  // The group is optional: without one, the captain's fields stay undefined and the invitation
  // still opens. A member can also invite without being a captain, and then their own name is
  // used. For a captain, the approved version supplies the name.
  const [captain, person] = [captainByMemberId(group?.memberId), group && nameAndPictureOf(group.memberId)]
  // Prefers the station that the member has chosen last, as the checkout does.
  const current = lastChosenStationOf(member?.id)
  // A station that can't serve this purchase is left out, not replaced by another one.
  const station = current && canPickUpAtStation(current, groupon) ? current : undefined
  // The invitation expires with the purchase or with its group, whichever comes first, and the
  // group's end time itself already counts as expired.
  return {
    subType: groupon.subType,
    title: groupon.title,
    expire: grouponStatusOf(groupon) === 6 || (!!group && group.endTime <= now()),
    captainName: captain ? approvedVersionOf(captain).name : person?.name,
    captainHeadPicUrl: person?.picture,
    selfStationId: station?.id,
    selfStationName: station?.name,
    logo: station?.logo,
    detailAddress: station?.street,
    distance: station && metresTo(station, { latitude: body.lat, longitude: body.lng }),
  }
}

const groupPath = '/hermes-web/frontapi/communitygroupongroup/group'

/**
 * Handlers within `needsLogin` can rely on a `member`. The search, the details and the invitation
 * also answer visitors, which is why `grouponInvitation` reads `member?.id`.
 */
export default defineServices({
  'POST /search/frontapi/hermes/list': findGroupons,
  'GET /hermes-web/frontapi/communitygroupon/info/get': ({ query }): HermesInfo => {
    const groupon = existingGroupon(query.hermesId)
    const [startTakeOrDeliverTime, endTakeOrDeliverTime] = deliveryPeriodTextsOf(groupon)
    // These are the organisations' IDs, not those of the stations. Delivery purchases leave them
    // out of the response.
    const stationIds = allStations()
      .filter((station) => takesPartInGroupon(station, groupon))
      .map(stationOrgIdOf)
    return {
      ...grouponInfoOf(groupon),
      startTakeOrDeliverTime,
      endTakeOrDeliverTime,
      stationIds: groupon.subType === HermesType.communityPickup ? stationIds : undefined,
    }
  },

  [`GET ${groupPath}/info/list`]: needsLogin(({ query, member }) => {
    // Hides groups that were created from an early invitation until their purchase opens.
    const isOwnAndOpened = ({ memberId, openedAt }: CaptainGroup) => memberId === member.id && openedAt <= now()
    // `filter` has made a new array, so the shared list keeps its order. Reversing puts the group
    // added last first.
    const own = captainGroups.filter(isOwnAndOpened).toReversed()
    // The status isn't stored but worked out in the row, so the filter has to follow the mapping.
    // It must also come before the paging, or pages would have gaps.
    return pageResponse(
      own.map(captainGroupRow).filter(({ status }) => status === Number(query.status ?? 0)),
      query,
    )
  }),
  [`GET ${groupPath}/info/get`]: needsLogin((call) => captainGroupRow(ownCaptainGroup(call))),
  [`GET ${groupPath}/order/list`]: needsLogin((call) => {
    // Checks the ownership before any order is read, because the rows show the names and pictures
    // of buyers.
    const group = ownCaptainGroup(call)
    const joined = paidOrdersOfCaptainGroup(group, orders).toSorted((a, b) => b.createdAt - a.createdAt)
    // The app expects an `id` in each row, but orders have only a code. So all rows get the `id` of the captain's
    // group.
    return pageResponse(joined, call.query, (order) => ({ id: group.id, ...groupOrderRow(group, order) }))
  }),
  [`POST ${groupPath}/share/get`]: grouponInvitation,
})
