/*
 * Serves the lists of group buys, bargains, seckills and trials, and keeps the members' seckill
 * reminders, the only state changed here. Rows for campaigns start from goodsFields, to which each
 * kind adds its own prices and counts. Seckills take another path: they come from seckills(), and
 * a client gets from the list of slots to the products of one by the slot's name.
 */
import type { CollageGroup } from '@/api/collage'
import type { SeckillSlot } from '@/api/seckill'
import { listOf, needsLogin, paged, refuse, services, type Call } from '../service'
import {
  bargains,
  bargainStatus,
  buyingGroups,
  campaigns,
  goodsOf,
  groupStatus,
  isRunning,
  luckyNumber,
  members,
  now,
  priceOf,
  runningCampaigns,
  seckillReminders,
  seckills,
  soldAt,
  startOfDay,
  day,
  timeText,
  type BuyingGroup,
  type Campaign,
  type Member,
  type Promotion,
} from '../world'

/**
 * The assertion only silences the compiler. Callers read fields at once, so a group or bargain
 * whose campaign is gone would make its whole list throw.
 */
const campaignOf = (id: number) => campaigns.find((campaign) => campaign.id === id)!

function goodsFields({ id, productId }: Campaign) {
  const { name, pictures } = goodsOf(productId)!.product
  return { mpId: productId, hermesId: id, mpName: name, mpMainPicture: pictures[0] }
}

// Group buying.

function groupRow(group: BuyingGroup): CollageGroup {
  // The order of memberIds matters: the first member gets type 1, all others type 2.
  const { code, campaignId, memberIds, expiresAt } = group
  // The status also serves as the index into the labels below, where place 0 is a filler: status 2
  // gives 拼团成功.
  const status = groupStatus(group)
  return {
    code,
    hermesId: campaignId,
    status,
    statusStr: ['', '拼团中', '拼团成功', '拼团失败'][status],
    expiredTime: timeText(expiresAt),
    expiredTimeMillisecond: expiresAt,
    targetMembers: campaignOf(campaignId).groupSize!,
    currentMembers: memberIds.length,
    memberInfo: memberIds.map((userId, place) => ({
      type: place ? 2 : 1,
      userId,
      headPicUrl: members.find(({ id }) => id === userId)?.headPicUrl,
    })),
  }
}

/**
 * A missing or empty status lets everything through. The text "0" is truthy, so it is compared
 * like any other status.
 */
const isOfStatus = (query: Record<string, any>, status: number) => !query.status || Number(query.status) === status

// Seckills go by the name of their slot.

const slotName = ({ startTime }: Promotion) =>
  (startTime >= startOfDay() + day ? '明日' : '') + timeText(startTime).slice(11, 16)

/**
 * Gives the position of the reminder, or -1. It asks for no more than a body, so seckillRow can
 * pass one it has put together itself. A guest's undefined id matches no reminder.
 */
const reminderAt = (memberId: number | undefined, { body }: Pick<Call, 'body'>) =>
  seckillReminders.findIndex(
    (reminder) =>
      reminder.memberId === memberId &&
      reminder.seckillId === Number(body.hermesId) &&
      reminder.productId === Number(body.mpId),
  )

function seckillRow(seckill: Promotion, productId: number, member?: Member) {
  const { product } = goodsOf(productId)!
  // The first SKU stands for the whole product, both in the sold count and in the price.
  const [sku] = product.skus
  // A slot that isn't running reports nothing sold, so its products don't appear sold out while
  // the stock is above 0.
  const sold = isRunning(seckill) ? soldAt(seckill, sku.id) : 0
  // The seckill price is this sale price times the factor, rounded to cents: 9.99 × 0.7 = 6.993
  // becomes 6.99.
  const { sale } = priceOf(product, sku)
  return {
    mpId: product.id,
    hermesId: seckill.id,
    scheduleId: seckill.id,
    mpName: product.name,
    mpMainPicture: product.pictures[0],
    status: isRunning(seckill) ? 1 : 2,
    soldOut: sold >= seckill.stock ? 1 : 0,
    notifyApplied: reminderAt(member?.id, { body: { hermesId: seckill.id, mpId: productId } }) >= 0 ? 1 : 0,
    applyNotifyNum:
      luckyNumber(3, 400, 'reminders', seckill.id, productId) +
      seckillReminders.filter((row) => row.seckillId === seckill.id && row.productId === productId).length,
    storeLimit: seckill.stock,
    storeSold: sold,
    hermesPrice: Math.round(sale * seckill.factor * 100) / 100,
    productSalePrice: sale,
  }
}

/**
 * The subType ties a kind to its campaigns: the trial product list filters by it and falls back to
 * 2501 if the request names none.
 */
const trialKinds = [
  { subType: 2501, subTypeName: '免费试用' },
  { subType: 2502, subTypeName: '低价试用' },
]

export default services({
  'GET /hermes-web/frontapi/collage/mp/list': () =>
    runningCampaigns(2100).map((campaign) => ({
      ...goodsFields(campaign),
      hermesPrice: campaign.price,
      storeSold: campaign.joined,
    })),
  'GET /hermes-web/frontapi/collage/user/get': ({ query, member }) => {
    // A guest gets an empty list here, not a refusal.
    const own = buyingGroups.filter((group) => member && group.memberIds.includes(member.id))
    const rows = own.map((group) => {
      const campaign = campaignOf(group.campaignId)
      return { ...goodsFields(campaign), hermesPrice: campaign.price, ...groupRow(group) }
    })
    return paged(
      rows.filter(({ status }) => isOfStatus(query, status)),
      query,
    )
  },
  'GET /hermes-web/frontapi/collage/info/get': ({ query }) => {
    const codes = listOf(query.codes)
    // Codes that don't exist are simply left out, and the rows follow the order of buyingGroups,
    // not that of the request.
    return buyingGroups.filter(({ code }) => codes.includes(code)).map(groupRow)
  },

  'GET /hermes-web/frontapi/bargain/mp/list': () =>
    runningCampaigns(2300).map((campaign) => ({ ...goodsFields(campaign), storeSold: campaign.joined })),
  'GET /hermes-web/frontapi/bargain/user/get': ({ query, member }) => {
    const own = bargains.filter(({ memberId }) => memberId === member?.id)
    const rows = own.filter((bargain) => isOfStatus(query, bargainStatus(bargain)))
    return paged(
      rows.map(({ id, campaignId, cut, expiresAt }) => ({
        ...goodsFields(campaignOf(campaignId)),
        id,
        bargainedPrice: cut,
        endTime: timeText(expiresAt),
      })),
      query,
    )
  },

  'GET /hermes-web/frontapi/seckill/time/list': (): SeckillSlot[] =>
    seckills().map((seckill) => ({
      time: slotName(seckill),
      status: isRunning(seckill) ? 1 : 2,
      dateTimeInMillis: seckill.startTime,
      now: now(),
    })),
  'GET /hermes-web/frontapi/seckill/mp/list': ({ query, member }) => {
    // The name is the only key to a slot. Tomorrow's ten o'clock slot is called 明日10:00; without
    // the prefix it would share the name 10:00 with today's, and find would return whichever comes
    // first.
    const seckill = seckills().find((seckill) => slotName(seckill) === query.time)
    return seckill?.productIds.map((id) => seckillRow(seckill, id, member)) ?? []
  },
  'POST /hermes-web/frontapi/seckill/user/modify/add': needsLogin(({ body, member }) => {
    const seckill = seckills().find(({ id }) => id === Number(body.hermesId))
    // Covers an unknown seckill as well as a product that isn't part of it.
    if (!seckill?.productIds.includes(Number(body.mpId))) throw refuse('该场秒杀已结束')
    // Asking twice keeps a single reminder, so applyNotifyNum counts each member once per product
    // and slot.
    if (reminderAt(member.id, { body }) < 0)
      seckillReminders.push({ memberId: member.id, seckillId: seckill.id, productId: Number(body.mpId) })
  }),
  'POST /hermes-web/frontapi/seckill/user/modify/delete': needsLogin(({ body, member }) => {
    const place = reminderAt(member.id, { body })
    // Removing a reminder that isn't there succeeds quietly. Without the check, splice(-1, 1)
    // would delete the last reminder in the list, which may be another member's.
    if (place >= 0) seckillReminders.splice(place, 1)
  }),

  'GET /hermes-web/frontapi/trial/type/list': () => trialKinds,
  'GET /hermes-web/frontapi/trial/mp/list': ({ query }) =>
    paged(
      runningCampaigns(2500)
        .filter(({ subType }) => subType === Number(query.subType ?? 2501))
        .map((campaign) => ({
          ...goodsFields(campaign),
          trialPrice: campaign.price,
          productSalePrice: goodsOf(campaign.productId)!.product.skus[0].price,
          storeSold: campaign.joined,
        })),
      query,
    ),
  'GET /hermes-web/frontapi/trial/lottery/list': () =>
    runningCampaigns(2500).map((campaign, place) => ({
      userMobile: `13${place % 10}****${luckyNumber(1000, 9999, 'winner', campaign.id)}`,
      mpName: goodsFields(campaign).mpName,
    })),
})
