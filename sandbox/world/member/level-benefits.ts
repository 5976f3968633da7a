/*
 * Keeps one table of member benefits and derives a level's list from it by filtering, so a benefit
 * is entered once, at the lowest level that gets it.
 */
import type { LevelInterest } from '@/api/growth'
import { emojiPictureUrl } from '../../pictures/picture-urls'

/**
 * The filter keeps this order, so level 2 gets the first four rows. A row without `linkUrl` yields
 * a benefit whose link is undefined.
 */
const levelBenefits: [fromLevel: number, emoji: string, name: string, information: string, linkUrl?: string][] = [
  [1, '📅', '签到积分', '每天签到得1积分，连续签到7天再得50积分。', '/pages/my-sign/index'],
  [1, '🎫', '会员领券', '本等级的专享优惠券就在下方，更多优惠券请到领券中心领取。', '/pages/coupon/center'],
  [2, '🏷️', '会员价', '带有会员价标识的商品，以会员价购买。'],
  [2, '🎂', '生日礼', '生日当月下单，随包裹赠送一份小礼物。'],
  [3, '🚚', '上门取件', '退换货时，快递员免费上门取件。'],
  [3, '🎧', '优先客服', '联系在线客服时优先接入，无需排队。'],
  [3, '💰', '积分兑券', '用积分兑换优惠券，下单时直接抵扣。', '/pages/coupon/integral-exchange'],
  [4, '📦', '极速退款', '退货寄出后即可收到退款，无需等待验收。'],
  [4, '🎪', '会员活动', '受邀参加新品试用和线下会员活动。'],
  [5, '🤝', '专属顾问', '一对一购物顾问，帮您挑选和比价。'],
]

/** Returns the benefits of a member level. They include the benefits of all lower levels. */
export const levelBenefitsOf = (levelId: number): LevelInterest[] =>
  levelBenefits
    .filter(([fromLevel]) => fromLevel <= levelId)
    .map(([, emoji, name, information, linkUrl]) => ({ name, picUrl: emojiPictureUrl(emoji), information, linkUrl }))
