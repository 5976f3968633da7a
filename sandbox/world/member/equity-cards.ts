import { equityCardReceiveTypes } from '@/api/codes/card'
import { emojiPictureUrl, posterPictureUrl, type PosterLook } from '../../pictures/picture-urls'
import { day, now } from '../tools/clock'
import { nextId, table } from '../tools/table'

export { equityCardReceiveTypes }

/** Equity card, which gives its owner coupons and services. */
export interface EquityCard {
  id: number
  /** Card number. It mustn't contain "_", which separates the parts of a purchase's code. */
  no: string
  name: string
  picture: string
  receiveType: (typeof equityCardReceiveTypes)[keyof typeof equityCardReceiveTypes]
  /**
   * Price or condition of the card. `receiveType` says whether the number is a price in yuan, the amount in yuan that a
   * member must have spent, or the points that a member must have.
   */
  receiveValue?: number
  /** Validity in ms. If missing, the card is valid for life. */
  term?: number
  interests: { name: string; picUrl: string; information: string }[]
  /** Rules of the card as HTML. */
  information: string
}

const makeBenefit = (emoji: string, name: string, information: string) => ({
  name,
  picUrl: emojiPictureUrl(emoji),
  information,
})
const benefits = {
  coupons: makeBenefit('🎫', '专享券', '持卡期间可领取本卡的专享优惠券，在下方“权益券”中领取。'),
  freight: makeBenefit('🚚', '免运费券', '持卡期间可领取运费券，下单时抵扣运费。'),
  birthday: makeBenefit('🎂', '生日礼', '生日当月下单，随包裹赠送一份小礼物。'),
  service: makeBenefit('🎧', '优先客服', '联系在线客服时优先接入，无需排队。'),
  pickup: makeBenefit('📦', '上门取件', '退换货时，快递员免费上门取件。'),
  refund: makeBenefit('⚡', '极速退款', '退货寄出后即可收到退款，无需等待验收。'),
  trial: makeBenefit('🧪', '新品试用', '优先获得新品试用名额，试用后写下您的感受。'),
  events: makeBenefit('🎪', '会员活动', '受邀参加线下会员活动，可带一位朋友。'),
  early: makeBenefit('⏰', '提前购', '大促商品提前一小时开抢。'),
  advisor: makeBenefit('🤝', '专属顾问', '一对一购物顾问，帮您挑选和比价。'),
}
const basicBenefits = [benefits.coupons, benefits.birthday]
const goodBenefits = [...basicBenefits, benefits.freight, benefits.service, benefits.pickup]

const rulesHtml = (...lines: string[]) => lines.map((line, index) => `<p>${index + 1}. ${line}</p>`).join('')
const commonRules = ['权益自领取或开通之时起生效，仅限本人使用。', '权益券领取后，有效期以券面为准。']

const makeEquityCard = (
  id: number,
  name: string,
  look: PosterLook,
  fields: Pick<EquityCard, 'receiveType' | 'interests'> & Partial<EquityCard>,
): EquityCard => ({
  id,
  no: `8801${String(id).padStart(8, '0')}`,
  name,
  picture: posterPictureUrl({ title: '', emojis: [], look, scene: 'hills', width: 702, height: 380 }),
  information: rulesHtml(...commonRules),
  ...fields,
})

export const equityCards: EquityCard[] = [
  makeEquityCard(1, '见面权益卡', 'green', {
    receiveType: equityCardReceiveTypes.free,
    term: 30 * day,
    interests: basicBenefits,
  }),
  makeEquityCard(2, '省钱月卡', 'orange', {
    receiveType: equityCardReceiveTypes.bought,
    receiveValue: 9.9,
    term: 30 * day,
    interests: goodBenefits,
    information: rulesHtml(
      ...commonRules,
      '到期前7天可以续费，续费后有效期顺延30天。',
      '开通后不支持退款，请按需购买。',
    ),
  }),
  makeEquityCard(3, '悦享终身卡', 'night', {
    receiveType: equityCardReceiveTypes.bought,
    receiveValue: 299,
    interests: Object.values(benefits),
    information: rulesHtml(...commonRules, '一次开通，永久有效。', '开通后不支持退款，请按需购买。'),
  }),
  makeEquityCard(4, '消费达人卡', 'purple', {
    receiveType: equityCardReceiveTypes.bySpending,
    receiveValue: 500,
    term: 180 * day,
    interests: [...goodBenefits, benefits.refund],
    information: rulesHtml(...commonRules, '累计消费以已完成的订单为准，退款的部分不计入。'),
  }),
  makeEquityCard(5, '积分达人卡', 'blue', {
    receiveType: equityCardReceiveTypes.byPoints,
    receiveValue: 100_000,
    term: 365 * day,
    interests: [...goodBenefits, benefits.trial, benefits.events],
    information: rulesHtml(...commonRules, '积分达到即可领取，领取不扣减积分。'),
  }),
]

export const equityCardById = (id: unknown) => equityCards.find((card) => card.id === Number(id))

/**
 * Record that a member has received or renewed an equity card. The newest one for a card says how long the card is
 * valid.
 */
export interface EquityCardGrant {
  id: number
  memberId: number
  cardId: number
  /** Price in cents. */
  price: number
  time: number
  endTime?: number
  /** Code of the purchase, by which the shop recognises a payment that it has already counted. */
  orderCode?: string
}

export const equityCardGrants = table<EquityCardGrant>('card-takings', () => {
  const demoGrant = (id: number, cardId: number, price: number, time: number): EquityCardGrant => {
    const { term } = equityCardById(cardId)!
    return { id, memberId: 10001, cardId, price, time, endTime: term && time + term }
  }
  return [demoGrant(1, 1, 0, now() - 80 * day), demoGrant(2, 2, 990, now() - 25 * day)]
})

export const equityCardGrantsOf = (memberId: number) =>
  equityCardGrants.filter((grant) => grant.memberId === memberId).toSorted((a, b) => b.time - a.time || b.id - a.id)

/** Returns the newest record for each equity card that the member has had, expired cards included. */
export function latestEquityCardGrantsOf(memberId: number) {
  const latest = new Map<number, EquityCardGrant>()
  for (const grant of equityCardGrantsOf(memberId).toReversed()) latest.set(grant.cardId, grant)
  return [...latest.values()].toReversed()
}
export const latestEquityCardGrant = (memberId: number, cardId: number) =>
  latestEquityCardGrantsOf(memberId).find((grant) => grant.cardId === cardId)
export const isGrantValid = ({ endTime = Infinity }: EquityCardGrant) => endTime > now()

/**
 * Whether the member can renew the card. This is possible from the last quarter of its validity on, so that nobody pays
 * twice by mistake.
 */
export function canRenewEquityCard({ receiveType, term }: EquityCard, { endTime }: EquityCardGrant) {
  return receiveType === equityCardReceiveTypes.bought && !!term && !!endTime && endTime - now() < term / 4
}

export function grantEquityCard(memberId: number, { id: cardId, term }: EquityCard, price = 0, orderCode?: string) {
  const from = Math.max(now(), latestEquityCardGrant(memberId, cardId)?.endTime ?? 0)
  const endTime = term && from + term
  equityCardGrants.push({ id: nextId(equityCardGrants), memberId, cardId, price, time: now(), endTime, orderCode })
}
