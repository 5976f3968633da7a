import qrcode from 'qrcode'
import { codeScene } from '@/api/codes/member'
import { ShareBizType } from '@/api/codes/share'
import type { ShareCodeInfo } from '@/api/common'
import type { ShareData } from '@/api/share'
import { posterPicture } from '../pictures/addresses'
import { refuse, ResponseFields, services, type Call } from '../service'
import {
  activities,
  bargains,
  buyingGroups,
  campaignOf,
  couponHelps,
  friendsLeft,
  giftRefusal,
  givenCoupon,
  canGive,
  goodsOf,
  grouponOf,
  grouponStatus,
  helpStatus,
  helpStatuses,
  helpWith,
  memberCodeOf,
  now,
  openCaptainGroup,
  openGroupOf,
  personOf,
  postsSeenBy,
  rewardOnce,
  shareOf,
  shares,
  startGiving,
  startOfDay,
  startHelp,
  acceptCouponGift,
  consumeVerificationTicket,
  topics,
  type Member,
  type Share,
  leadsGroups,
} from '../world'
import { couponSummary } from './coupon'
import { publicDiscountCodeFields, sharedCode } from './referral'

const invitation = posterPicture({
  title: '来Lumeno逛逛',
  text: '新人注册领礼券',
  emojis: ['🎁', '🛍️', '🍓'],
  look: 'red',
  scene: 'rays',
  width: 600,
  height: 600,
})

/** Titles of shared links, by type. The name of the product or page follows, if there is one. */
const titles: Record<number, string> = {
  [ShareBizType.discountCode]: '送你一个优惠码，下单立享优惠',
  [ShareBizType.neighbours]: '邻居们都在拼，快来一起买',
  [ShareBizType.orderHelp]: '我下了一单，帮我助力领好礼',
  [ShareBizType.givenCoupon]: '送你一张优惠券，快来领取吧',
  [ShareBizType.couponHelp]: '帮我助力，一起抢神券',
  [ShareBizType.post]: '这篇分享值得一看',
  [ShareBizType.groupBuy]: '快来和我一起拼团吧',
  [ShareBizType.bargain]: '帮我砍一刀，底价就能带走',
  [ShareBizType.activity]: '一起来参加活动吧',
  [ShareBizType.topic]: '大家都在聊这个话题',
  [ShareBizType.groupBuyPage]: '天天拼团，约上好友更便宜',
  [ShareBizType.bargainPage]: '天天砍价，砍到底价拿走',
  [ShareBizType.seckillPage]: '限时秒杀，先到先得',
  [ShareBizType.trialPage]: '好物免费试用',
  [ShareBizType.turntable]: '大转盘，转出好礼',
  [ShareBizType.goldenEggs]: '砸金蛋，砸出好礼',
  [ShareBizType.shakeIt]: '摇一摇，摇出好礼',
  [ShareBizType.orderGift]: '我买到了好东西，也送你一份好礼',
  [ShareBizType.ownConsults]: '我的咨询',
  [ShareBizType.ownConsult]: '我的咨询',
  [ShareBizType.ownQuestions]: '我的问答',
  [ShareBizType.ownQuestion]: '帮我看看这个问题',
  [ShareBizType.productConsults]: '大家都在咨询',
  [ShareBizType.productConsult]: '这个问题很有用',
  [ShareBizType.productQuestions]: '问问买过的人',
  [ShareBizType.productQuestion]: '买过的人这样说',
  [ShareBizType.scratchCard]: '刮刮卡，刮出好礼',
}
const ofProduct = new Set<number>([
  ShareBizType.product,
  ShareBizType.groupBuy,
  ShareBizType.bargain,
  ShareBizType.productConsults,
  ShareBizType.productConsult,
  ShareBizType.productQuestions,
  ShareBizType.productQuestion,
])

/**
 * Returns the value of a link to a neighbours' purchase. A captain's link opens a group, to which all purchases through
 * the link belong. Other members can pass on a link to an existing group.
 */
function neighboursValue(value: string, member?: Member) {
  const { hermesId, groupCode, isCreateGroup } = JSON.parse(value)
  const groupon = grouponOf(hermesId)
  if (!groupon) throw refuse('活动不存在或已结束')
  const canOpen = leadsGroups(member?.id) && isCreateGroup && grouponStatus(groupon) !== 6
  const group =
    openGroupOf(groupCode, hermesId) ?? (member && canOpen ? openCaptainGroup(groupon, member.id) : undefined)
  return JSON.stringify({ hermesId: groupon.id, groupCode: group?.code, userId: member?.id })
}

/**
 * Returns the value of a link. Links to buying groups and bargains also contain the promotion's id, since the app
 * reports the visit before the page has loaded anything.
 */
function valueOf(type: number, value: string, member?: Member) {
  if (type === ShareBizType.neighbours) return neighboursValue(value, member)
  const group = type === ShareBizType.groupBuy && buyingGroups.find(({ code }) => code === value)
  if (group) return JSON.stringify({ groupBuyCode: value, hermesId: group.campaignId })
  const bargain = type === ShareBizType.bargain && bargains.find(({ id }) => id === Number(value))
  return bargain ? JSON.stringify({ bargainOrderId: bargain.id, hermesId: bargain.campaignId }) : value
}

const helpOf = ({ bizValue, memberId }: Pick<Share, 'bizValue' | 'memberId'>) => {
  const { couponHelpRecordId } = JSON.parse(bizValue)
  return couponHelps.find((help) => help.id === Number(couponHelpRecordId) && help.memberId === memberId)
}

/**
 * Checks before a link is created. Members can share only their own discount codes, coupons and requests for help. A
 * request for help gets its end time now.
 */
const preparations: Record<number, (link: { bizValue: string; memberId?: number }) => void> = {
  [ShareBizType.discountCode](link) {
    const code = sharedCode(link)
    const own = code && memberCodeOf(link.memberId!, code.id)
    if (!own || code.endTime <= now()) throw refuse('这个优惠码不能分享')
  },
  [ShareBizType.givenCoupon](link) {
    const coupon = givenCoupon(link)
    if (!coupon || !canGive(coupon)) throw refuse('这张优惠券不能赠送')
  },
  [ShareBizType.couponHelp](link) {
    const help = helpOf(link)
    if (!help || helpStatus(help) !== helpStatuses.running) throw refuse('助力已结束')
    startHelp(help)
  },
}

function makeShare(type: number, value: unknown, member?: Member) {
  const bizValue = valueOf(type, String(value ?? ''), member)
  preparations[type]?.({ bizValue, memberId: member?.id })
  return shareOf(type, bizValue, member?.id)
}

/**
 * Functions that return the data for the page that a link opens, by the link's type. All other pages need only the
 * link's own value.
 */
const shownValues: Record<number, (share: Share) => object | undefined> = {
  [ShareBizType.discountCode](share) {
    const code = sharedCode(share)
    return code && publicDiscountCodeFields(code)
  },
  [ShareBizType.givenCoupon](share) {
    const coupon = givenCoupon(share)
    return coupon && couponSummary(coupon)
  },
  [ShareBizType.couponHelp]({ bizValue, memberId }) {
    const { name: nickname, picture: headPicUrl } = personOf(memberId!)
    return { ...JSON.parse(bizValue), nickname, headPicUrl }
  },
}

function findShare(code: unknown) {
  const share = shares.find((share) => share.code === code)
  if (!share) throw refuse('分享内容已失效')
  return share
}

const received = '优惠券已放入您的账户'

/**
 * Lets a friend use a link, by the link's type: the friend receives the coupon, or helps the sharer to get one. Returns
 * the message for the friend.
 */
const receipts: Record<number, (share: Share, call: Call) => string> = {
  [ShareBizType.givenCoupon](share, { body }) {
    // After a lost response, the app sends the same request again.
    if (body.bizValue && givenCoupon(share)?.takenBy === body.bizValue) return received
    const proof = consumeVerificationTicket(body.bizValue, ({ scene }) => scene === codeScene.receiveCoupon)
    if (!proof) throw refuse('验证已失效，请重新获取验证码')
    const refusal = giftRefusal(share, proof.memberId)
    if (refusal) throw refuse(...refusal)
    acceptCouponGift(share, proof.memberId, proof.id)
    return received
  },
  [ShareBizType.couponHelp](share, { member }) {
    if (!member) throw refuse('请先登录')
    const help = helpOf(share)
    if (!help) throw refuse('助力已结束')
    if (help.memberId === member.id) throw refuse('不能为自己助力，快去邀请好友吧')
    if (help.friendIds.includes(member.id)) throw refuse('您已经助力过了')
    if (!friendsLeft(help)) throw refuse('来晚了，好友已经助力成功')
    if (helpStatus(help) !== helpStatuses.running) throw refuse('助力已结束')
    helpWith(help, member.id)
    return '助力成功'
  },
}

export const productOfShare = ({ bizType, bizValue }: Pick<Share, 'bizType' | 'bizValue'>) =>
  ofProduct.has(bizType) ? goodsOf(productIdOf(bizValue))?.product : undefined

interface LinkSummary {
  name?: string
  picture?: string
  summary?: string
}

const withId = <Row extends { id: number }>(rows: Row[], id: string) => rows.find((row) => row.id === Number(id))

/** Name and picture of links that don't lead to a product. */
const faces: Record<number, (bizValue: string) => LinkSummary | undefined> = {
  [ShareBizType.neighbours](value) {
    const groupon = grouponOf(JSON.parse(value).hermesId)
    return groupon && { name: groupon.title, picture: goodsOf(groupon.productIds[0])?.product.pictures[0] }
  },
  [ShareBizType.post](id) {
    const post = withId(postsSeenBy(), id)
    const medium = post?.attachments[0]
    return { name: post?.title, picture: medium?.imageUrl ?? medium?.url }
  },
  [ShareBizType.activity](id) {
    const event = withId(activities, id)
    return { name: event?.name, picture: event?.squarePicture }
  },
  [ShareBizType.topic]: (id) => ({ name: withId(topics, id)?.name }),
}

function linkSummaryOf(shared: Pick<Share, 'bizType' | 'bizValue'>): LinkSummary {
  const product = productOfShare(shared)
  if (product) return { name: product.name, picture: product.pictures[0], summary: product.sellingPoints.join('，') }
  return faces[shared.bizType]?.(shared.bizValue) ?? {}
}

function share({ body, member, origin }: Call): ShareData {
  const { code, bizType, bizValue } = makeShare(Number(body.type), body.bizValue, member)
  const { name, picture = invitation, summary = '好物不贵，快来一起买' } = linkSummaryOf({ bizType, bizValue })
  const about = [titles[bizType], name].filter(Boolean).join('：')
  return {
    shareTitle: about || `${member?.nickname ?? '好友'}邀请你来Lumeno逛逛`,
    shareSummary: summary,
    shareImage: picture,
    shareHref: `${origin}/?shareCode=${code}`,
    shareCode: code,
    posterImage: picture,
    url60x60: picture,
  }
}

/**
 * Returns the id of the product that a link leads to. The link's value is this id, or a JSON text that names the
 * product or its campaign.
 */
function productIdOf(bizValue: string) {
  try {
    const { mpId, hermesId } = JSON.parse(bizValue)
    return mpId ?? campaignOf(hermesId)?.productId ?? grouponOf(hermesId)?.productIds[0] ?? bizValue
  } catch {
    return bizValue
  }
}

/**
 * Returns the address for a QR code. With the `bizType` `fromMaker` and no share code, the code opens the page that the request
 * names, and `bizValue` has the page's query.
 */
function qrTarget({ body, member, origin }: Call) {
  const bizValue = String(body.bizValue ?? body.liveId ?? '')
  if (Number(body.bizType) === ShareBizType.fromMaker && !body.shareCode)
    return pageAddress(origin, String(body.page), Object.entries(JSON.parse(bizValue)))
  return `${origin}/?shareCode=${body.shareCode ?? makeShare(Number(body.bizType), bizValue, member).code}`
}

function pageAddress(origin: string, page: string, fields: Iterable<[string, unknown]>) {
  const known = [...fields].filter(([, value]) => value).map(([name, value]) => [name, String(value)])
  return `${origin}/#/${page}?${new URLSearchParams(known)}`
}

/**
 * Returns a QR code as base64. The beginning "data:image/png;base64," is left out, as in the codes of mini programs.
 */
async function qrPicture(call: Call) {
  const picture = await qrcode.toDataURL(qrTarget(call), { margin: 1, scale: 12 })
  return picture.split(',')[1]
}

export default services({
  'POST /social-web/frontapi/common/share/code/add': share,
  /** Returns the points that a member earns by sharing a post. Each post earns points once a day. */
  'GET /social-web/frontapi/common/share/info/get': ({ query, member }) => {
    const post = postsSeenBy().find(({ id }) => id === Number(query.bizValue))
    if (!member || !post || Number(query.type) !== ShareBizType.post) return { point: 0 }
    return { point: rewardOnce(member.id, `share ${post.id} ${startOfDay()}`, 3, '分享帖子') }
  },
  'GET /social-web/frontapi/common/share/param/get': ({ query }): ShareCodeInfo => {
    const found = findShare(query.shareCode)
    const shown = shownValues[found.bizType]?.(found)
    return { bizType: found.bizType, bizValue: shown ? JSON.stringify(shown) : found.bizValue, shareCode: found.code }
  },
  'POST /social-web/frontapi/common/share/notify/add': ({ body, member }) => {
    const found = findShare(body.shareCode)
    if (found.bizType === ShareBizType.givenCoupon && found.memberId === member?.id) startGiving(found)
  },
  'POST /social-web/frontapi/common/share/receive': (call) => {
    const found = findShare(call.body.shareCode)
    if (!receipts[found.bizType]) throw refuse('分享内容已失效')
    return new ResponseFields({ message: receipts[found.bizType](found, call) })
  },
  'POST /social-web/frontapi/weixin/generate/shareUrlLink': ({ body, origin }) =>
    pageAddress(origin, String(body.path), new URLSearchParams(body.query)),
  'POST /api/weixin/getQrImgBase64': qrPicture,
  'POST /social-web/weixin/getQrImgBase64': qrPicture,
})
