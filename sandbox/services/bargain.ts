/*
 * Lets a member start a bargain on a campaign's product, lets logged-in members lower its price
 * once each, and reports the progress to anyone who has the id. The handlers share the bargains,
 * cuts and promotion uses kept in world. A bargain's status isn't set here but asked from
 * bargainStatusOf whenever it is needed. When a bargain starts, all checks come before the first
 * write, so a refused request leaves nothing behind.
 */
import type { BargainOrder, BargainSummary } from '@/api/bargain'
import { bargainStatuses, HermesType } from '@/api/codes/promotion'
import { sameId } from '@/utils/same-id'
import { posterPictureUrl } from '../pictures/picture-urls'
import { needsLogin, pageResponse, paginate, refuse, defineServices, type Call } from '../service'
import {
  addressesOf,
  bargainCuts,
  bargainPricesOf,
  bargains,
  bargainStatusOf,
  campaignById,
  campaigns,
  lowerBargainPrice,
  day,
  productAndSkuById,
  singleStoreFilter,
  participantCountOf,
  nextId,
  now,
  nameAndPictureOf,
  priceOf,
  promotionUses,
  roundYuan,
  campaignsOfType,
  timeText,
  type Bargain,
  type Member,
} from '../world'
import { campaignGoodsFields, matchesRequestedStatus } from './collage'

/**
 * Only the member's own addresses are searched, so the id of somebody else's address finds
 * nothing.
 */
const findOwnAddress = (address: { id?: unknown } | undefined, { id }: Member) =>
  addressesOf(id).find((own) => sameId(own.id, address?.id))

/**
 * An absent id becomes NaN, which equals no id, and is refused like an unknown one.
 */
const existingBargain = (id: unknown) => {
  const bargain = bargains.find((bargain) => bargain.id === Number(id))
  if (!bargain) throw refuse('该砍价不存在或已结束')
  return bargain
}

/**
 * Fields of a bargain (friends lower the price of a product) that only its owner gets. Friends who open the link see
 * all other fields.
 */
const ownerOnlyFields = ({ orderCode, addressId, ingredientList, children }: Bargain) => ({
  orderCode,
  userAddressId: addressId,
  ingredientList: ingredientList as BargainSummary['ingredientList'],
  children: children as BargainSummary['children'],
})

/**
 * Needs no login. The last spread adds the private fields only if the caller is the owner; for a
 * guest, member is undefined and matches nobody. Unlike existingBargain, an unknown id gives
 * undefined and not a refusal.
 */
function bargainInfo({ query, member }: Call): BargainOrder | undefined {
  const bargain = bargains.find(({ id }) => id === Number(query.bargainOrderId))
  if (!bargain) return undefined
  const { mpName, mpMainPicture, hermesId, mpId } = campaignGoodsFields(campaignById(bargain.campaignId)!)
  const { full, lowest, largestCut } = bargainPricesOf(bargain)
  const owner = nameAndPictureOf(bargain.memberId)
  // Reversing puts the cuts stored last on the first page. The total below counts the whole list,
  // not just the requested page.
  const cuts = bargainCuts.filter(({ bargainId }) => bargainId === bargain.id).toReversed()
  // bargainPrice is the amount cut so far, not the price left to pay. With a largestCut of 30 and
  // a cut of 12, needPrice is 18; it stops at 0 once the cut reaches largestCut.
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
    status: bargainStatusOf(bargain),
    userNickname: owner.name,
    userHeadPicUrl: owner.picture,
    shareImgUrl: posterPictureUrl({
      title: '帮我砍一刀',
      text: '砍到底价就能带走',
      emojis: ['🪓', '🎁'],
      look: 'rose',
      width: 600,
      height: 320,
    }),
    shareDesc: `${mpName}，最低只要${lowest}元`,
    bargainHistory: paginate(cuts, query).rows.map(({ memberId, amount }) => ({
      nickname: nameAndPictureOf(memberId).name,
      headPicUrl: nameAndPictureOf(memberId).picture,
      tip: memberId === bargain.memberId ? '自己先砍一刀' : '我来帮你啦',
      bargainPrice: amount,
    })),
    total: cuts.length,
    ...(member?.id === bargain.memberId && ownerOnlyFields(bargain)),
  }
}

export default defineServices({
  // Starts a bargain, in which the member is the first to lower the price, and returns its id.
  'POST /hermes-web/frontapi/bargain/order/add': needsLogin(({ body, member }) => {
    const campaign = campaignById(body.hermesId)
    // If the id leads to a product but to no particular SKU, the first SKU is taken. An unknown id
    // leaves both undefined, which the next check refuses.
    const { product, sku = product?.skus[0] } = productAndSkuById(body.mpId) ?? {}
    if (campaign?.type !== HermesType.bargain || !sku || product?.id !== campaign.productId)
      throw refuse('砍价活动已结束')
    const address = findOwnAddress(body.userAddress, member)
    if (!address) throw refuse('请选择收货地址')
    // The price is asked for this campaign and delivery area. The refusals then go from area to
    // stock to quota, so the member hears the first reason that applies.
    const { promotion, stock, canDeliver } = priceOf(product, sku, body.areaCode, member, campaign.id)
    if (!canDeliver) throw refuse('该商品在当前区域暂不支持配送', '130191')
    if (!stock || !promotion) throw refuse('来晚一步，商品已被抢光')
    if (!promotion.quota) throw refuse('该商品已达砍价申请次数')
    // Starting already counts as one use of the promotion, before anyone knows whether the bargain
    // will succeed.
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
    // The owner makes the first cut, after the push, so the bargain is already stored when its
    // price is lowered.
    lowerBargainPrice(bargain, member.id)
    return bargain.id
  }),
  'GET /hermes-web/frontapi/bargain/order/info': bargainInfo,
  'POST /hermes-web/frontapi/bargain/order/record/add': needsLogin(({ body, member }) => {
    const bargain = existingBargain(body.bargainOrderId)
    // This check comes before the one for repeated cuts, so a friend who has already helped learns
    // that the bargain is over, not that they had their turn.
    if (bargainStatusOf(bargain) !== bargainStatuses.running)
      throw refuse(bargainStatusOf(bargain) === bargainStatuses.succeeded ? '已砍到底价啦~' : '砍价已结束了~')
    if (bargainCuts.some(({ bargainId, memberId }) => bargainId === bargain.id && memberId === member.id))
      throw refuse('您已经帮好友砍过啦~')
    return lowerBargainPrice(bargain, member.id)
  }),
  'GET /hermes-web/frontapi/bargain/order/success': ({ query }) => {
    const product = productAndSkuById(query.mpId)?.product
    const campaign = campaigns.find(({ type, productId }) => type === HermesType.bargain && productId === product?.id)
    const succeeded = bargains.filter(
      (bargain) => bargain.campaignId === campaign?.id && bargainStatusOf(bargain) === bargainStatuses.succeeded,
    )
    // A tenth of the campaign's joined number, rounded down, is added to the bargains that
    // succeeded here: 57 joined and 2 successes give 5 + 2 = 7. Without a matching campaign the
    // result is 0.
    return Math.floor((campaign?.joined ?? 0) / 10) + succeeded.length
  },

  'GET /hermes-web/frontapi/bargain/mp/list': ({ query }) =>
    campaignsOfType(HermesType.bargain)
      .filter(singleStoreFilter(query))
      .map((campaign) => ({ ...campaignGoodsFields(campaign), storeSold: participantCountOf(campaign) })),
  'GET /hermes-web/frontapi/bargain/user/get': needsLogin(({ query, member }) => {
    const own = bargains.filter(({ memberId }) => memberId === member.id)
    // New bargains are pushed to the end, so reversing shows the latest first. The status filter
    // has to run before paging, or pages would come out with gaps.
    const rows = own.toReversed().filter((bargain) => matchesRequestedStatus(query, bargainStatusOf(bargain)))
    return pageResponse(
      rows.map((bargain): BargainSummary => {
        // mpId is split off so that the SKU the member chose can take its place; the campaign's
        // own mpId serves only bargains without a SKU.
        const { mpId, ...goods } = campaignGoodsFields(campaignById(bargain.campaignId)!)
        return {
          ...goods,
          ...ownerOnlyFields(bargain),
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
