import { needsLogin, paged, refuse, services } from '../service'
import {
  addressesOf,
  bargains,
  bargainStatus,
  campaignOf,
  campaigns,
  day,
  goodsOf,
  luckyNumber,
  nextId,
  now,
  priceOf,
  promotionUses,
  runningCampaigns,
  timeText,
  type Member,
} from '../world'
import { goodsFields, isOfStatus } from './collage'

const isOwn = (address: { id?: unknown } | undefined, { id }: Member) =>
  addressesOf(id).some((own) => String(own.id) === String(address?.id))

export default services({
  // Answers the bargain's id; the first cut is the member's own.
  'POST /hermes-web/frontapi/bargain/order/add': needsLogin(({ body, member }) => {
    const campaign = campaignOf(body.hermesId)
    const { product, sku = product?.skus[0] } = goodsOf(body.mpId) ?? {}
    if (campaign?.type !== 2300 || !sku || product?.id !== campaign.productId) throw refuse('砍价活动已结束')
    if (!isOwn(body.userAddress, member)) throw refuse('请选择收货地址')
    const { promotion, stock, canDeliver } = priceOf(product, sku, body.areaCode, member, campaign.id)
    if (!canDeliver) throw refuse('该商品在当前区域暂不支持配送', '130191')
    if (!stock || !promotion) throw refuse('来晚一步，商品已被抢光')
    if (!promotion.quota) throw refuse('该商品已达砍价申请次数')
    promotionUses.push({ promotionId: campaign.id, skuId: sku.id, memberId: member.id, num: 1 })
    const cut = luckyNumber(20, 60, 'first-cut', campaign.id, member.id) / 10
    const bargain = {
      id: nextId(bargains),
      campaignId: campaign.id,
      memberId: member.id,
      cut,
      expiresAt: now() + day,
    }
    bargains.push(bargain)
    return bargain.id
  }),
  'GET /hermes-web/frontapi/bargain/order/success': ({ query }) => {
    const product = goodsOf(query.mpId)?.product
    const campaign = campaigns.find(({ type, productId }) => type === 2300 && productId === product?.id)
    const own = bargains.filter((bargain) => bargain.campaignId === campaign?.id && bargainStatus(bargain) === 3)
    return Math.floor((campaign?.joined ?? 0) / 10) + own.length
  },

  'GET /hermes-web/frontapi/bargain/mp/list': () =>
    runningCampaigns(2300).map((campaign) => ({ ...goodsFields(campaign), storeSold: campaign.joined })),
  'GET /hermes-web/frontapi/bargain/user/get': ({ query, member }) => {
    const own = bargains.filter(({ memberId }) => memberId === member?.id)
    const rows = own.filter((bargain) => isOfStatus(query, bargainStatus(bargain)))
    return paged(
      rows.map(({ id, campaignId, cut, expiresAt }) => ({
        ...goodsFields(campaignOf(campaignId)!),
        id,
        bargainedPrice: cut,
        endTime: timeText(expiresAt),
      })),
      query,
    )
  },
})
