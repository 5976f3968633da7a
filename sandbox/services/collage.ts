import { collageRoles, collageStatuses } from '@/api/codes/promotion'
import type { CollageGoods, CollageGroup, CollageMessage, CollageOpenGroup } from '@/api/collage'
import { listOf, needsLogin, defineAlternatives, pageOf, paged, refuse, services } from '../service'
import {
  buyingGroups,
  campaignOf,
  goodsOf,
  groupOffers,
  groupStatus,
  isShownIn,
  joinedOf,
  maskName,
  openGroups,
  orders,
  ordersOf,
  personOf,
  timeText,
  type BuyingGroup,
  type Campaign,
  type Member,
} from '../world'

export function goodsFields({ id, productId }: Campaign) {
  const { name, pictures } = goodsOf(productId)!.product
  return { mpId: productId, hermesId: id, mpName: name, mpMainPicture: pictures[0] }
}

const orderIn = ({ code }: BuyingGroup, buyerId?: number) =>
  orders.find(({ groupCode, memberId, paidAt }) => groupCode === code && memberId === buyerId && paidAt)

/**
 * Returns the goods that the viewer has bought in a group. For a friend who is invited, returns the goods of the
 * group's founder.
 */
function boughtIn(group: BuyingGroup, viewer?: Member) {
  const order = orderIn(group, viewer?.id) ?? orderIn(group, group.memberIds[0])
  const { productId, price } = campaignOf(group.campaignId)!
  return order?.lines[0] ?? { skuId: goodsOf(productId)!.product.skus[0].id, price }
}

const statusTexts = {
  [collageStatuses.forming]: '拼团中',
  [collageStatuses.succeeded]: '拼团成功',
  [collageStatuses.failed]: '拼团失败',
}
const joined = 2

/** Returns a buying group as the app shows it. `orderCode` is the viewer's own order in the group, if any. */
function groupRow(group: BuyingGroup, viewer?: Member): CollageGroup {
  const { code, campaignId, memberIds, expiresAt } = group
  const status = groupStatus(group)
  return {
    code,
    orderCode: orderIn(group, viewer?.id)?.code,
    hermesId: campaignId,
    status,
    statusStr: statusTexts[status],
    expiredTime: timeText(expiresAt),
    expiredTimeMillisecond: expiresAt,
    targetMembers: campaignOf(campaignId)!.groupSize!,
    currentMembers: memberIds.length,
    memberInfo: memberIds.map((userId, index) => ({
      type: index ? joined : collageRoles.founder,
      userId,
      headPicUrl: personRow(userId).headPicUrl,
    })),
  }
}

export const isOfStatus = (query: Record<string, any>, status: number) =>
  !query.status || Number(query.status) === status

/** Returns a member as strangers see them, with a part of the name hidden. */
function personRow(id: number) {
  const { name, picture } = personOf(id)
  return { headPicUrl: picture, userNickname: maskName(name) }
}

function openGroupRow({ code, campaignId, memberIds, expiresAt }: BuyingGroup, viewer?: number): CollageOpenGroup {
  const [founder, ...others] = memberIds.map(personRow)
  return {
    code,
    hermesId: campaignId,
    joinGroup: memberIds.some((id) => id === viewer),
    headPicUrl: founder.headPicUrl,
    founderNickname: founder.userNickname,
    joinGroupMembers: others,
    targetMembers: campaignOf(campaignId)!.groupSize!,
    currentMembers: memberIds.length,
    expiredTime: timeText(expiresAt),
  }
}

const groupsOf = ({ hermesId }: Record<string, any>) => (campaignOf(hermesId) ? openGroups(Number(hermesId)) : [])

export const alternatives = defineAlternatives({
  // The groups may lack their `hermesId`, since all are of the requested promotion. A request beyond the last page may
  // return the last page again.
  'GET /hermes-web/frontapi/collage/canjoin/list': (response, { query, member }) => {
    const groups = groupsOf(query)
    const page = Math.min(Number(query.page), pageOf(groups, query).totalPage)
    const rows = pageOf(groups, { ...query, page }).rows.map((group) => openGroupRow(group, member?.id))
    for (const row of rows) delete row.hermesId
    return { ...response, data: rows }
  },
  'GET /hermes-web/frontapi/collage/info/get': ({ data }) => {
    for (const group of data) delete group.expiredTime
    if (!data.length) data.push({ status: 0, targetMembers: 0, currentMembers: 0 }) // the group isn't created yet
  },
  'GET /hermes-web/frontapi/collage/mp/code': ({ data }) => void delete data.parentId,
})

export default services({
  'GET /hermes-web/frontapi/collage/canjoin/list': ({ query, member }): CollageOpenGroup[] =>
    pageOf(groupsOf(query), query).rows.map((group) => openGroupRow(group, member?.id)),
  'GET /hermes-web/frontapi/collage/message/list': ({ query }): CollageMessage[] =>
    groupsOf(query)
      .slice(0, 4)
      .map(({ memberIds }) => ({
        ...personRow(memberIds.at(-1)!),
        type: memberIds.length > 1 ? joined : collageRoles.founder,
      })),

  'GET /hermes-web/frontapi/collage/mp/list': ({ query }) =>
    groupOffers()
      .filter(isShownIn(query))
      .map((campaign) => ({
        ...goodsFields(campaign),
        hermesPrice: campaign.price,
        storeSold: joinedOf(campaign),
      })),
  'GET /hermes-web/frontapi/collage/user/get': needsLogin(({ query, member }) => {
    const own = buyingGroups.filter((group) => group.memberIds.includes(member.id))
    const rows = own.toReversed().map((group) => {
      const { price: hermesPrice } = boughtIn(group, member)
      return { ...goodsFields(campaignOf(group.campaignId)!), hermesPrice, ...groupRow(group, member) }
    })
    return paged(
      rows.filter(({ status }) => isOfStatus(query, status)),
      query,
    )
  }),
  // Returns buying groups by their codes. Right after a payment, the app knows only the order, so `orderCode` finds a
  // group, too.
  'GET /hermes-web/frontapi/collage/info/get': ({ query, member }) => {
    const order = member && ordersOf(member.id).find(({ code }) => code === query.orderCode)
    const codes = [...listOf(query.codes), order?.groupCode]
    return buyingGroups.filter(({ code }) => codes.includes(code)).map((group) => groupRow(group, member))
  },
  'GET /hermes-web/frontapi/collage/mp/code': ({ query, member }): CollageGoods => {
    const group = buyingGroups.find(({ code }) => code === query.code)
    const campaign = campaignOf(group?.campaignId)
    if (!group || !campaign) throw refuse('该团不存在或已解散')
    const { product } = goodsOf(campaign.productId)!
    const { skuId: storeMpId, price: basePrice } = boughtIn(group, member)
    return {
      parentId: product.id,
      storeMpId,
      chineseName: product.name,
      mainPicture: product.pictures[0],
      basePrice,
      num: joinedOf(campaign),
      targetMembers: campaign.groupSize!,
    }
  },
})
