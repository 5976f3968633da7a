import qrcode from 'qrcode'
import { codeScene } from '@/api/codes/member'
import { ShareBizType } from '@/api/codes/share'
import type { ShareCodeInfo } from '@/api/common'
import type { ShareData } from '@/api/share'
import { posterPictureUrl } from '../pictures/picture-urls'
import { refuse, ResponseFields, defineServices, type Call } from '../service'
import {
  activities,
  bargains,
  buyingGroups,
  campaignById,
  couponHelpRequests,
  missingHelperCount,
  couponGiftRefusal,
  couponOfGiftLink,
  canGiveCoupon,
  productAndSkuById,
  grouponById,
  grouponStatusOf,
  couponHelpStatusOf,
  couponHelpStatuses,
  addFriendHelpForCoupon,
  findMemberDiscountCode,
  now,
  findOrOpenCaptainGroup,
  findOpenCaptainGroup,
  nameAndPictureOf,
  postsVisibleTo,
  rewardOnce,
  findOrAddShareLink,
  shareLinks,
  startGivingCoupon,
  startOfDay,
  startCouponHelpPeriod,
  acceptCouponGift,
  consumeVerificationTicket,
  postTopics,
  type Member,
  type ShareLink,
  isActiveCaptain,
} from '../world'
import { couponSummary } from './coupon'
import { publicDiscountCodeFields, sharedDiscountCode } from './referral'

const defaultPicture = posterPictureUrl({
  title: '来Lumeno逛逛',
  text: '新人注册领礼券',
  emojis: ['🎁', '🛍️', '🍓'],
  look: 'red',
  scene: 'rays',
  width: 600,
  height: 600,
})

/** Titles of shared links, by type. The name of the product or page follows, if there is one. */
const linkTitles: Record<number, string> = {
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
const productLinkTypes = new Set<number>([
  ShareBizType.product,
  ShareBizType.groupBuy,
  ShareBizType.bargain,
  ShareBizType.productConsults,
  ShareBizType.productConsult,
  ShareBizType.productQuestions,
  ShareBizType.productQuestion,
])

/**
 * Returns the value of a link to a neighbours' purchase. A captain's link opens a group, to which all orders through
 * the link belong. Other members can pass on a link to an existing group.
 */
function makeGrouponLinkValue(value: string, member?: Member) {
  const { hermesId, groupCode, isCreateGroup } = JSON.parse(value)
  const groupon = grouponById(hermesId)
  if (!groupon) throw refuse('活动不存在或已结束')
  const canOpen = isActiveCaptain(member?.id) && isCreateGroup && grouponStatusOf(groupon) !== 6
  const group =
    findOpenCaptainGroup(groupCode, hermesId) ??
    (member && canOpen ? findOrOpenCaptainGroup(groupon, member.id) : undefined)
  return JSON.stringify({ hermesId: groupon.id, groupCode: group?.code, userId: member?.id })
}

/**
 * Returns the value that a link carries, such as the id of a product. Links to buying groups and bargains also contain
 * the promotion's id, since the app reports the visit before the page has loaded anything.
 */
function makeLinkValue(type: number, value: string, member?: Member) {
  if (type === ShareBizType.neighbours) return makeGrouponLinkValue(value, member)
  const group = type === ShareBizType.groupBuy && buyingGroups.find(({ code }) => code === value)
  if (group) return JSON.stringify({ groupBuyCode: value, hermesId: group.campaignId })
  const bargain = type === ShareBizType.bargain && bargains.find(({ id }) => id === Number(value))
  return bargain ? JSON.stringify({ bargainOrderId: bargain.id, hermesId: bargain.campaignId }) : value
}

const helpRequestOfLink = ({ bizValue, memberId }: Pick<ShareLink, 'bizValue' | 'memberId'>) => {
  const { couponHelpRecordId } = JSON.parse(bizValue)
  return couponHelpRequests.find((help) => help.id === Number(couponHelpRecordId) && help.memberId === memberId)
}

/**
 * Functions that check a link before it is created, by the link's type. Members can share only their own discount
 * codes, coupons and requests for help.
 */
const checksBeforeSharing: Record<number, (link: { bizValue: string; memberId?: number }) => void> = {
  [ShareBizType.discountCode](link) {
    const code = sharedDiscountCode(link)
    const own = code && findMemberDiscountCode(link.memberId!, code.id)
    if (!own || code.endTime <= now()) throw refuse('这个优惠码不能分享')
  },
  [ShareBizType.givenCoupon](link) {
    const coupon = couponOfGiftLink(link)
    if (!coupon || !canGiveCoupon(coupon)) throw refuse('这张优惠券不能赠送')
  },
  [ShareBizType.couponHelp](link) {
    const help = helpRequestOfLink(link)
    if (!help || couponHelpStatusOf(help) !== couponHelpStatuses.running) throw refuse('助力已结束')
    startCouponHelpPeriod(help)
  },
}

function createShareLink(type: number, value: unknown, member?: Member) {
  const bizValue = makeLinkValue(type, String(value ?? ''), member)
  checksBeforeSharing[type]?.({ bizValue, memberId: member?.id })
  return findOrAddShareLink(type, bizValue, member?.id)
}

/**
 * Functions that return the data for the page that a link opens, by the link's type. All other pages need only the
 * link's own value.
 */
const pageDataByType: Record<number, (share: ShareLink) => object | undefined> = {
  [ShareBizType.discountCode](share) {
    const code = sharedDiscountCode(share)
    return code && publicDiscountCodeFields(code)
  },
  [ShareBizType.givenCoupon](share) {
    const coupon = couponOfGiftLink(share)
    return coupon && couponSummary(coupon)
  },
  [ShareBizType.couponHelp]({ bizValue, memberId }) {
    const { name: nickname, picture: headPicUrl } = nameAndPictureOf(memberId!)
    return { ...JSON.parse(bizValue), nickname, headPicUrl }
  },
}

function existingShareLink(code: unknown) {
  const share = shareLinks.find((share) => share.code === code)
  if (!share) throw refuse('分享内容已失效')
  return share
}

const couponReceivedText = '优惠券已放入您的账户'

/**
 * Functions that let a friend use a link, by the link's type. The friend receives a coupon, or helps the sharer to get
 * one. Each function returns the message for the friend.
 */
const linkActionsByType: Record<number, (share: ShareLink, call: Call) => string> = {
  [ShareBizType.givenCoupon](share, { body }) {
    // After a lost response, the app sends the same request again. It succeeds again, but the friend gets no second
    // coupon.
    if (body.bizValue && couponOfGiftLink(share)?.takenBy === body.bizValue) return couponReceivedText
    const proof = consumeVerificationTicket(body.bizValue, ({ scene }) => scene === codeScene.receiveCoupon)
    if (!proof) throw refuse('验证已失效，请重新获取验证码')
    const refusal = couponGiftRefusal(share, proof.memberId)
    if (refusal) throw refuse(...refusal)
    acceptCouponGift(share, proof.memberId, proof.id)
    return couponReceivedText
  },
  [ShareBizType.couponHelp](share, { member }) {
    if (!member) throw refuse('请先登录')
    const help = helpRequestOfLink(share)
    if (!help) throw refuse('助力已结束')
    if (help.memberId === member.id) throw refuse('不能为自己助力，快去邀请好友吧')
    if (help.friendIds.includes(member.id)) throw refuse('您已经助力过了')
    if (!missingHelperCount(help)) throw refuse('来晚了，好友已经助力成功')
    if (couponHelpStatusOf(help) !== couponHelpStatuses.running) throw refuse('助力已结束')
    addFriendHelpForCoupon(help, member.id)
    return '助力成功'
  },
}

export const productOfLink = ({ bizType, bizValue }: Pick<ShareLink, 'bizType' | 'bizValue'>) =>
  productLinkTypes.has(bizType) ? productAndSkuById(productIdInLink(bizValue))?.product : undefined

interface LinkSummary {
  name?: string
  picture?: string
  summary?: string
}

const findById = <Row extends { id: number }>(rows: Row[], id: string) => rows.find((row) => row.id === Number(id))

/** Name and picture of links that don't lead to a product. */
const linkSummariesByType: Record<number, (bizValue: string) => LinkSummary | undefined> = {
  [ShareBizType.neighbours](value) {
    const groupon = grouponById(JSON.parse(value).hermesId)
    return groupon && { name: groupon.title, picture: productAndSkuById(groupon.productIds[0])?.product.pictures[0] }
  },
  [ShareBizType.post](id) {
    const post = findById(postsVisibleTo(), id)
    const medium = post?.attachments[0]
    return { name: post?.title, picture: medium?.imageUrl ?? medium?.url }
  },
  [ShareBizType.activity](id) {
    const activity = findById(activities, id)
    return { name: activity?.name, picture: activity?.squarePicture }
  },
  [ShareBizType.topic]: (id) => ({ name: findById(postTopics, id)?.name }),
}

function linkSummaryOf(shared: Pick<ShareLink, 'bizType' | 'bizValue'>): LinkSummary {
  const product = productOfLink(shared)
  if (product) return { name: product.name, picture: product.pictures[0], summary: product.sellingPoints.join('，') }
  return linkSummariesByType[shared.bizType]?.(shared.bizValue) ?? {}
}

function createShareData({ body, member, origin }: Call): ShareData {
  const { code, bizType, bizValue } = createShareLink(Number(body.type), body.bizValue, member)
  const { name, picture = defaultPicture, summary = '好物不贵，快来一起买' } = linkSummaryOf({ bizType, bizValue })
  const title = [linkTitles[bizType], name].filter(Boolean).join('：')
  return {
    shareTitle: title || `${member?.nickname ?? '好友'}邀请你来Lumeno逛逛`,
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
function productIdInLink(bizValue: string) {
  try {
    const { mpId, hermesId } = JSON.parse(bizValue)
    return mpId ?? campaignById(hermesId)?.productId ?? grouponById(hermesId)?.productIds[0] ?? bizValue
  } catch {
    return bizValue
  }
}

/**
 * Returns the URL for a QR code, which is mostly a share link. A maker's QR code without a share code leads to the page
 * that the request names, with the fields of `bizValue` as its query.
 */
function makeUrlForQrCode({ body, member, origin }: Call) {
  const bizValue = String(body.bizValue ?? body.liveId ?? '')
  if (Number(body.bizType) === ShareBizType.fromMaker && !body.shareCode)
    return pageUrl(origin, String(body.page), Object.entries(JSON.parse(bizValue)))
  return `${origin}/?shareCode=${body.shareCode ?? createShareLink(Number(body.bizType), bizValue, member).code}`
}

function pageUrl(origin: string, page: string, fields: Iterable<[string, unknown]>) {
  const filledFields = [...fields].filter(([, value]) => value).map(([name, value]) => [name, String(value)])
  return `${origin}/#/${page}?${new URLSearchParams(filledFields)}`
}

/**
 * Returns a QR code as base64. The beginning "data:image/png;base64," is left out, as in the codes of mini programs.
 */
async function qrCodePicture(call: Call) {
  const picture = await qrcode.toDataURL(makeUrlForQrCode(call), { margin: 1, scale: 12 })
  return picture.split(',')[1]
}

export default defineServices({
  'POST /social-web/frontapi/common/share/code/add': createShareData,
  /** Returns the points that a member earns by sharing a post. Each post earns points once a day. */
  'GET /social-web/frontapi/common/share/info/get': ({ query, member }) => {
    const post = postsVisibleTo().find(({ id }) => id === Number(query.bizValue))
    if (!member || !post || Number(query.type) !== ShareBizType.post) return { point: 0 }
    return { point: rewardOnce(member.id, `share ${post.id} ${startOfDay()}`, 3, '分享帖子') }
  },
  'GET /social-web/frontapi/common/share/param/get': ({ query }): ShareCodeInfo => {
    const found = existingShareLink(query.shareCode)
    const shown = pageDataByType[found.bizType]?.(found)
    return { bizType: found.bizType, bizValue: shown ? JSON.stringify(shown) : found.bizValue, shareCode: found.code }
  },
  'POST /social-web/frontapi/common/share/notify/add': ({ body, member }) => {
    const found = existingShareLink(body.shareCode)
    if (found.bizType === ShareBizType.givenCoupon && found.memberId === member?.id) startGivingCoupon(found)
  },
  'POST /social-web/frontapi/common/share/receive': (call) => {
    const found = existingShareLink(call.body.shareCode)
    if (!linkActionsByType[found.bizType]) throw refuse('分享内容已失效')
    return new ResponseFields({ message: linkActionsByType[found.bizType](found, call) })
  },
  'POST /social-web/frontapi/weixin/generate/shareUrlLink': ({ body, origin }) =>
    pageUrl(origin, String(body.path), new URLSearchParams(body.query)),
  'POST /api/weixin/getQrImgBase64': qrCodePicture,
  'POST /social-web/weixin/getQrImgBase64': qrCodePicture,
})
