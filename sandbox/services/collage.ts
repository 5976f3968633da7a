import type { CollageGroup } from '@/api/collage'
import { listOf, paged, services } from '../service'
import {
  buyingGroups,
  campaignOf,
  goodsOf,
  groupStatus,
  members,
  runningCampaigns,
  timeText,
  type BuyingGroup,
  type Campaign,
} from '../world'

export function goodsFields({ id, productId }: Campaign) {
  const { name, pictures } = goodsOf(productId)!.product
  return { mpId: productId, hermesId: id, mpName: name, mpMainPicture: pictures[0] }
}

function groupRow(group: BuyingGroup): CollageGroup {
  const { code, campaignId, memberIds, expiresAt } = group
  const status = groupStatus(group)
  return {
    code,
    hermesId: campaignId,
    status,
    statusStr: ['', '拼团中', '拼团成功', '拼团失败'][status],
    expiredTime: timeText(expiresAt),
    expiredTimeMillisecond: expiresAt,
    targetMembers: campaignOf(campaignId)!.groupSize!,
    currentMembers: memberIds.length,
    memberInfo: memberIds.map((userId, place) => ({
      type: place ? 2 : 1,
      userId,
      headPicUrl: members.find(({ id }) => id === userId)?.headPicUrl,
    })),
  }
}

export const isOfStatus = (query: Record<string, any>, status: number) =>
  !query.status || Number(query.status) === status

export default services({
  'GET /hermes-web/frontapi/collage/mp/list': () =>
    runningCampaigns(2100).map((campaign) => ({
      ...goodsFields(campaign),
      hermesPrice: campaign.price,
      storeSold: campaign.joined,
    })),
  'GET /hermes-web/frontapi/collage/user/get': ({ query, member }) => {
    const own = buyingGroups.filter((group) => member && group.memberIds.includes(member.id))
    const rows = own.map((group) => {
      const campaign = campaignOf(group.campaignId)!
      return { ...goodsFields(campaign), hermesPrice: campaign.price, ...groupRow(group) }
    })
    return paged(
      rows.filter(({ status }) => isOfStatus(query, status)),
      query,
    )
  },
  'GET /hermes-web/frontapi/collage/info/get': ({ query }) => {
    const codes = listOf(query.codes)
    return buyingGroups.filter(({ code }) => codes.includes(code)).map(groupRow)
  },
})
