import { hour, minute, now } from '../tools/clock'
import { isOrdinary, products, toCents } from '../goods/goods'
import { luck, luckyNumber } from '../tools/luck'
import { table } from '../tools/table'

/** A product that friends buy together, that they bargain for, or that one may try. */
export interface Campaign {
  id: number
  /** 2100 group buying, 2300 a bargain, 2500 a trial. */
  type: 2100 | 2300 | 2500
  /** Of trials: 2501 free, 2502 paid. */
  subType?: number
  productId: number
  /** Of the first SKU. */
  price: number
  /** How long it runs until it starts anew. */
  days: number
  /** Who has taken part before. */
  joined: number
  /** Members that a group needs. */
  groupSize?: number
}

function offer(type: Campaign['type'], place: number, factor: number, own: Partial<Campaign> = {}): Campaign {
  const { id, skus } = products[place]
  return {
    id: type * 1000 + place,
    type,
    productId: id,
    price: toCents(Math.floor(skus[0].price * factor * 10) / 10),
    days: luckyNumber(4, 10, 'campaign', type, id),
    joined: luckyNumber(80, 6000, 'joined', type, id),
    ...own,
  }
}

const places = (kind: string, fraction: number) =>
  products.flatMap((product, place) => (isOrdinary(product) && luck(kind, product.id) < fraction ? [place] : []))

export const campaigns = table<Campaign>('campaigns', () => [
  ...places('group', 0.1).map((place) =>
    offer(2100, place, 0.78, { groupSize: luckyNumber(2, 5, 'group-size', place) }),
  ),
  ...places('bargain', 0.07).map((place) => offer(2300, place, 0.3)),
  ...places('trial', 0.08).map((place, at) =>
    at % 2 ? offer(2500, place, 0.2, { subType: 2502 }) : offer(2500, place, 0, { subType: 2501 }),
  ),
])

export const runningCampaigns = (type: Campaign['type']) => campaigns.filter((campaign) => campaign.type === type)
export const campaignOf = (id: unknown) => campaigns.find((campaign) => campaign.id === Number(id))

/** Members who buy together; the first one opened the group. */
export interface BuyingGroup {
  code: string
  campaignId: number
  memberIds: number[]
  expiresAt: number
}

const firstOf = (type: Campaign['type']) => campaigns.find((campaign) => campaign.type === type)!.id

export const buyingGroups = table<BuyingGroup>(
  'buying-groups',
  () => [{ code: 'T202601', campaignId: firstOf(2100), memberIds: [10001], expiresAt: now() + 20 * hour }],
  { isKept: true },
)

/** 1 forming, 2 complete, 3 too late. */
export function groupStatus({ campaignId, memberIds, expiresAt }: BuyingGroup) {
  const { groupSize } = campaigns.find(({ id }) => id === campaignId)!
  return memberIds.length >= groupSize! ? 2 : expiresAt > now() ? 1 : 3
}

/** What friends have taken off the price for a member so far. */
export interface Bargain {
  id: number
  campaignId: number
  memberId: number
  cut: number
  expiresAt: number
}

export const bargains = table<Bargain>(
  'bargains',
  () => [{ id: 1, campaignId: firstOf(2300), memberId: 10001, cut: 6.8, expiresAt: now() + 11 * hour + 20 * minute }],
  { isKept: true },
)

/** 1 running, 2 too late, 3 the lowest price is reached. */
export function bargainStatus({ campaignId, cut, expiresAt }: Bargain) {
  const { productId, price } = campaigns.find(({ id }) => id === campaignId)!
  const full = products.find(({ id }) => id === productId)!.skus[0].price
  return cut >= toCents(full - price) ? 3 : expiresAt > now() ? 1 : 2
}
