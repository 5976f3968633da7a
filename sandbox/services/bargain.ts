import type { BargainOrder, BargainSummary } from '@/api/bargain'
import { bargainStatuses, HermesType } from '@/api/codes/promotion'
import { sameId } from '@/utils/same-id'
import { posterPicture } from '../pictures/addresses'
import { needsLogin, paged, pageOf, refuse, services, type Call } from '../service'
import {
  addressesOf,
  bargainCuts,
  bargainRange,
  bargains,
  bargainStatus,
  campaignOf,
  campaigns,
  cutBargain,
  day,
  goodsOf,
  isShownIn,
  joinedOf,
  nextId,
  now,
  personOf,
  priceOf,
  promotionUses,
  roundYuan,
  runningCampaigns,
  timeText,
  type Bargain,
  type Member,
} from '../world'
import { goodsFields, isOfStatus } from './collage'

const addressFor = (address: { id?: unknown } | undefined, { id }: Member) =>
  addressesOf(id).find((own) => sameId(own.id, address?.id))

const bargainOf = (id: unknown) => {
  const bargain = bargains.find((bargain) => bargain.id === Number(id))
  if (!bargain) throw refuse('该砍价不存在或已结束')
  return bargain
}

/** Fields of a bargain that only its owner gets. Friends who open the link see all other fields. */
const ownFields = ({ orderCode, addressId, ingredientList, children }: Bargain) => ({
  orderCode,
  userAddressId: addressId,
  ingredientList: ingredientList as BargainSummary['ingredientList'],
  children: children as BargainSummary['children'],
})

function bargainRecord({ query, member }: Call): BargainOrder | undefined {
  const bargain = bargains.find(({ id }) => id === Number(query.bargainOrderId))
  if (!bargain) return undefined
  const { mpName, mpMainPicture, hermesId, mpId } = goodsFields(campaignOf(bargain.campaignId)!)
  const { full, lowest, largestCut } = bargainRange(bargain)
  const owner = personOf(bargain.memberId)
  const cuts = bargainCuts.filter(({ bargainId }) => bargainId === bargain.id).toReversed()
  return {
    id: bargain.id,
    hermesId,
    mpId: bargain.skuId ?? mpId,
    mpName,
    mpUrl: mpMainPicture,
    basePrice: full,
    targetPrice: lowest,
    bargainPrice: bargain.cut,
    needPrice: Math.max(0, roundYuan(largestCut - bargain.cut)),
    bargainEndTime: timeText(bargain.expiresAt),
    currentDate: timeText(),
    status: bargainStatus(bargain),
    userNickname: owner.name,
    userHeadPicUrl: owner.picture,
    shareImgUrl: posterPicture({
      title: '帮我砍一刀',
      text: '砍到底价就能带走',
      emojis: ['🪓', '🎁'],
      look: 'rose',
      width: 600,
      height: 320,
    }),
    shareDesc: `${mpName}，最低只要${lowest}元`,
    bargainHistory: pageOf(cuts, query).rows.map(({ memberId, amount }) => ({
      nickname: personOf(memberId).name,
      headPicUrl: personOf(memberId).picture,
      tip: memberId === bargain.memberId ? '自己先砍一刀' : '我来帮你啦',
      bargainPrice: amount,
    })),
    total: cuts.length,
    ...(member?.id === bargain.memberId && ownFields(bargain)),
  }
}

export default services({
  // Starts a bargain, in which friends lower the price of a product, and returns its id. The member lowers the price
  // first.
  'POST /hermes-web/frontapi/bargain/order/add': needsLogin(({ body, member }) => {
    const campaign = campaignOf(body.hermesId)
    const { product, sku = product?.skus[0] } = goodsOf(body.mpId) ?? {}
    if (campaign?.type !== HermesType.bargain || !sku || product?.id !== campaign.productId)
      throw refuse('砍价活动已结束')
    const address = addressFor(body.userAddress, member)
    if (!address) throw refuse('请选择收货地址')
    const { promotion, stock, canDeliver } = priceOf(product, sku, body.areaCode, member, campaign.id)
    if (!canDeliver) throw refuse('该商品在当前区域暂不支持配送', '130191')
    if (!stock || !promotion) throw refuse('来晚一步，商品已被抢光')
    if (!promotion.quota) throw refuse('该商品已达砍价申请次数')
    promotionUses.push({ promotionId: campaign.id, skuId: sku.id, memberId: member.id, num: 1 })
    const bargain: Bargain = {
      id: nextId(bargains),
      campaignId: campaign.id,
      memberId: member.id,
      cut: 0,
      expiresAt: now() + day,
      addressId: address.id,
      skuId: sku.id,
      ingredientList: body.ingredientList,
      children: body.children,
    }
    bargains.push(bargain)
    cutBargain(bargain, member.id)
    return bargain.id
  }),
  'GET /hermes-web/frontapi/bargain/order/info': bargainRecord,
  'POST /hermes-web/frontapi/bargain/order/record/add': needsLogin(({ body, member }) => {
    const bargain = bargainOf(body.bargainOrderId)
    if (bargainStatus(bargain) !== bargainStatuses.running)
      throw refuse(bargainStatus(bargain) === bargainStatuses.succeeded ? '已砍到底价啦~' : '砍价已结束了~')
    if (bargainCuts.some(({ bargainId, memberId }) => bargainId === bargain.id && memberId === member.id))
      throw refuse('您已经帮好友砍过啦~')
    return cutBargain(bargain, member.id)
  }),
  'GET /hermes-web/frontapi/bargain/order/success': ({ query }) => {
    const product = goodsOf(query.mpId)?.product
    const campaign = campaigns.find(({ type, productId }) => type === HermesType.bargain && productId === product?.id)
    const own = bargains.filter(
      (bargain) => bargain.campaignId === campaign?.id && bargainStatus(bargain) === bargainStatuses.succeeded,
    )
    return Math.floor((campaign?.joined ?? 0) / 10) + own.length
  },

  'GET /hermes-web/frontapi/bargain/mp/list': ({ query }) =>
    runningCampaigns(HermesType.bargain)
      .filter(isShownIn(query))
      .map((campaign) => ({ ...goodsFields(campaign), storeSold: joinedOf(campaign) })),
  'GET /hermes-web/frontapi/bargain/user/get': needsLogin(({ query, member }) => {
    const own = bargains.filter(({ memberId }) => memberId === member.id)
    const rows = own.toReversed().filter((bargain) => isOfStatus(query, bargainStatus(bargain)))
    return paged(
      rows.map((bargain): BargainSummary => {
        const { mpId, ...goods } = goodsFields(campaignOf(bargain.campaignId)!)
        return {
          ...goods,
          ...ownFields(bargain),
          mpId: bargain.skuId ?? mpId,
          id: bargain.id,
          bargainedPrice: bargain.cut,
          endTime: timeText(bargain.expiresAt),
        }
      }),
      query,
    )
  }),
})
