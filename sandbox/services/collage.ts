/*
 * Answers the requests about group purchases: the campaigns, the groups that others can join, a
 * member's own groups, and the goods of one group. A buying group leads to its campaign by
 * `campaignId`, and to its members' orders by the orders' `groupCode`. From these, `openGroupRow`
 * builds the view for strangers with masked names, and `buyingGroupRow` the view with the status
 * and the viewer's own order. The order of `memberIds` matters throughout, since the first member
 * is treated as the founder.
 */
import { collageRoles, collageStatuses } from '@/api/codes/promotion'
import type { CollageGoods, CollageGroup, CollageMessage, CollageOpenGroup } from '@/api/collage'
import { toList, needsLogin, defineAlternatives, paginate, pageResponse, refuse, defineServices } from '../service'
import {
  buyingGroups,
  campaignById,
  productAndSkuById,
  runningGroupPurchases,
  buyingGroupStatusOf,
  singleStoreFilter,
  participantCountOf,
  maskName,
  joinableBuyingGroupsOf,
  orders,
  ordersOf,
  nameAndPictureOf,
  timeText,
  type BuyingGroup,
  type Campaign,
  type Member,
} from '../world'

/**
 * `mpId` is the product's id and `hermesId` the campaign's. The `!` requires that the campaign's
 * product exists.
 */
export function campaignGoodsFields({ id, productId }: Campaign) {
  const { name, pictures } = productAndSkuById(productId)!.product
  return { mpId: productId, hermesId: id, mpName: name, mpMainPicture: pictures[0] }
}

/**
 * An unpaid order doesn't count, so a member who hasn't paid is treated like a viewer without an
 * order.
 */
const orderInGroup = ({ code }: BuyingGroup, buyerId?: number) =>
  orders.find(({ groupCode, memberId, paidAt }) => groupCode === code && memberId === buyerId && paidAt)

/**
 * Returns the goods that the viewer has bought in a buying group. For a friend who is invited, returns the goods of the
 * group's founder.
 */
function goodsBoughtInGroup(group: BuyingGroup, viewer?: Member) {
  // The viewer's own order goes first, since it may be for another variant than the founder's.
  const order = orderInGroup(group, viewer?.id) ?? orderInGroup(group, group.memberIds[0])
  const { productId, price } = campaignById(group.campaignId)!
  // If neither has a paid order, the first variant at the campaign's price stands in, so callers
  // can rely on `skuId` and `price`. Of an order, only the first line is read.
  return order?.lines[0] ?? { skuId: productAndSkuById(productId)!.product.skus[0].id, price }
}

const statusTexts = {
  [collageStatuses.forming]: '拼团中',
  [collageStatuses.succeeded]: '拼团成功',
  [collageStatuses.failed]: '拼团失败',
}
/**
 * The role of members who joined a group that someone else founded.
 */
const joinedRole = 2

/** Returns a buying group as the app shows it. `orderCode` is the viewer's own order in the group, if any. */
function buyingGroupRow(group: BuyingGroup, viewer?: Member): CollageGroup {
  const { code, campaignId, memberIds, expiresAt } = group
  const status = buyingGroupStatusOf(group)
  // In `memberInfo`, index 0 is falsy and gets the founder's role, and later members get
  // `joinedRole`. The expiry is sent both as text and as the raw number.
  return {
    code,
    orderCode: orderInGroup(group, viewer?.id)?.code,
    hermesId: campaignId,
    status,
    statusStr: statusTexts[status],
    expiredTime: timeText(expiresAt),
    expiredTimeMillisecond: expiresAt,
    targetMembers: campaignById(campaignId)!.groupSize!,
    currentMembers: memberIds.length,
    memberInfo: memberIds.map((userId, index) => ({
      type: index ? joinedRole : collageRoles.founder,
      userId,
      headPicUrl: maskedPersonRow(userId).headPicUrl,
    })),
  }
}

/**
 * Without a status, or with 0, each group matches. The conversion lets the text '2' from a query
 * match the number 2.
 */
export const matchesRequestedStatus = (query: Record<string, any>, status: number) =>
  !query.status || Number(query.status) === status

/** Returns a member as strangers see them, with a part of the name hidden. */
function maskedPersonRow(id: number) {
  const { name, picture } = nameAndPictureOf(id)
  return { headPicUrl: picture, userNickname: maskName(name) }
}

function openGroupRow({ code, campaignId, memberIds, expiresAt }: BuyingGroup, viewer?: number): CollageOpenGroup {
  // Splits off the founder, so a group with a single member has an empty `joinGroupMembers`. `map`
  // also passes the index, which `maskedPersonRow` ignores.
  const [founder, ...others] = memberIds.map(maskedPersonRow)
  return {
    code,
    hermesId: campaignId,
    joinGroup: memberIds.some((id) => id === viewer),
    headPicUrl: founder.headPicUrl,
    founderNickname: founder.userNickname,
    joinGroupMembers: others,
    targetMembers: campaignById(campaignId)!.groupSize!,
    currentMembers: memberIds.length,
    expiredTime: timeText(expiresAt),
  }
}

/**
 * An unknown campaign gives an empty list rather than a refusal.
 */
const openGroupsOfCampaign = ({ hermesId }: Record<string, any>) =>
  campaignById(hermesId) ? joinableBuyingGroupsOf(Number(hermesId)) : []

export const alternatives = defineAlternatives({
  // A real service may leave out the groups' `hermesId`, since all groups are of the requested promotion. For a request
  // beyond the last page, it may send the last page again.
  'GET /hermes-web/frontapi/collage/canjoin/list': (response, { query, member }) => {
    // The groups are loaded again because `response` holds only the requested page, which is empty
    // beyond the end.
    const groups = openGroupsOfCampaign(query)
    // With 3 pages in total, a request for page 5 gets page 3, and one for page 2 stays as it is.
    const page = Math.min(Number(query.page), paginate(groups, query).totalPage)
    const rows = paginate(groups, { ...query, page }).rows.map((group) => openGroupRow(group, member?.id))
    for (const row of rows) delete row.hermesId
    return { ...response, data: rows }
  },
  'GET /hermes-web/frontapi/collage/info/get': ({ data }) => {
    // `expiredTimeMillisecond` stays, so the app can still work out when the group expires.
    for (const group of data) delete group.expiredTime
    if (!data.length) data.push({ status: 0, targetMembers: 0, currentMembers: 0 }) // the buying group isn't created yet
  },
  'GET /hermes-web/frontapi/collage/mp/code': ({ data }) => void delete data.parentId,
})

/**
 * The message list shows the last member of up to four open groups. In a group of one, that is the
 * founder, which decides the role that is sent.
 */
export default defineServices({
  'GET /hermes-web/frontapi/collage/canjoin/list': ({ query, member }): CollageOpenGroup[] =>
    paginate(openGroupsOfCampaign(query), query).rows.map((group) => openGroupRow(group, member?.id)),
  'GET /hermes-web/frontapi/collage/message/list': ({ query }): CollageMessage[] =>
    openGroupsOfCampaign(query)
      .slice(0, 4)
      .map(({ memberIds }) => ({
        ...maskedPersonRow(memberIds.at(-1)!),
        type: memberIds.length > 1 ? joinedRole : collageRoles.founder,
      })),

  'GET /hermes-web/frontapi/collage/mp/list': ({ query }) =>
    runningGroupPurchases()
      .filter(singleStoreFilter(query))
      .map((campaign) => ({
        ...campaignGoodsFields(campaign),
        hermesPrice: campaign.price,
        storeSold: participantCountOf(campaign),
      })),
  'GET /hermes-web/frontapi/collage/user/get': needsLogin(({ query, member }) => {
    const own = buyingGroups.filter((group) => group.memberIds.includes(member.id))
    // `toReversed` makes a copy, so the shared `buyingGroups` keeps its order while the member
    // sees the groups at its end first.
    const rows = own.toReversed().map((group) => {
      const { price: hermesPrice } = goodsBoughtInGroup(group, member)
      return { ...campaignGoodsFields(campaignById(group.campaignId)!), hermesPrice, ...buyingGroupRow(group, member) }
    })
    // The status is known only once the rows are built, so the filter comes after them. It must
    // come before the paging, or pages would have gaps.
    return pageResponse(
      rows.filter(({ status }) => matchesRequestedStatus(query, status)),
      query,
    )
  }),
  // Returns buying groups by their codes. Right after a payment, the app knows only the order, so `orderCode` finds a
  // group, too.
  'GET /hermes-web/frontapi/collage/info/get': ({ query, member }) => {
    // Only the member's own orders are searched, so the code of someone else's order finds no
    // group.
    const order = member && ordersOf(member.id).find(({ code }) => code === query.orderCode)
    // Without such an order, undefined joins the list, which is harmless because it equals no
    // group's code.
    const codes = [...toList(query.codes), order?.groupCode]
    // The result follows the order of `buyingGroups`, not that of the requested codes. A group
    // that is found by both its code and the order appears once.
    return buyingGroups.filter(({ code }) => codes.includes(code)).map((group) => buyingGroupRow(group, member))
  },
  'GET /hermes-web/frontapi/collage/mp/code': ({ query, member }): CollageGoods => {
    const group = buyingGroups.find(({ code }) => code === query.code)
    const campaign = campaignById(group?.campaignId)
    // Refusing here also tells TypeScript that both values exist in the lines below.
    if (!group || !campaign) throw refuse('该团不存在或已解散')
    const { product } = productAndSkuById(campaign.productId)!
    // The price is what the viewer or else the founder paid, with the campaign's price as the last
    // resort.
    const { skuId: storeMpId, price: basePrice } = goodsBoughtInGroup(group, member)
    return {
      parentId: product.id,
      storeMpId,
      chineseName: product.name,
      mainPicture: product.pictures[0],
      basePrice,
      num: participantCountOf(campaign),
      targetMembers: campaign.groupSize!,
    }
  },
})
