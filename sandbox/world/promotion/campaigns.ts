import { randomBytes } from 'node:crypto'
import { bargainStatuses, collageStatuses, HermesType, type HermesTypeOf } from '@/api/codes/promotion'
import { hour, minute, now } from '../tools/clock'
import { isOrdinary, products } from '../goods/goods'
import { luck, luckyNumber } from '../tools/luck'
import { roundYuan } from '../tools/money'
import { dropRows, table } from '../tools/table'

/** A product that friends buy together or bargain for, or that one may try. */
export interface Campaign {
  id: number
  type: HermesTypeOf<'groupBuy' | 'bargain' | 'trial'>
  /** Of trials: free or paid. */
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
    price: roundYuan(Math.floor(skus[0].price * factor * 10) / 10),
    days: luckyNumber(4, 10, 'campaign', type, id),
    joined: luckyNumber(80, 6000, 'joined', type, id),
    ...own,
  }
}

const places = (kind: string, fraction: number) =>
  products.flatMap((product, place) => (isOrdinary(product) && luck(kind, product.id) < fraction ? [place] : []))

export const campaigns = table<Campaign>(
  'campaigns',
  () => [
    ...places('group', 0.1).map((place) =>
      offer(HermesType.groupBuy, place, 0.78, { groupSize: luckyNumber(2, 5, 'group-size', place) }),
    ),
    ...places('bargain', 0.07).map((place) => offer(HermesType.bargain, place, 0.3)),
    ...places('trial', 0.08).map((place, at) =>
      at % 2
        ? offer(HermesType.trial, place, 0.2, { subType: HermesType.paidTrial })
        : offer(HermesType.trial, place, 0, { subType: HermesType.freeTrial }),
    ),
  ],
  { isKept: false },
)

export const runningCampaigns = (type: Campaign['type']) => campaigns.filter((campaign) => campaign.type === type)
export const campaignOf = (id: unknown) => campaigns.find((campaign) => campaign.id === Number(id))

/** People who buy together; the first one opened the group. Those without an account are known by `buyerOf`. */
export interface BuyingGroup {
  code: string
  campaignId: number
  memberIds: number[]
  expiresAt: number
}

const firstOf = (type: Campaign['type']) => campaigns.find((campaign) => campaign.type === type)!.id

export const buyingGroups = table<BuyingGroup>('buying-groups', () => [
  { code: 'T202601', campaignId: firstOf(HermesType.groupBuy), memberIds: [10001], expiresAt: now() + 20 * hour },
])

const strangersFrom = 90_000
const isStranger = (id: number) => id >= strangersFrom
/** Somebody who isn't there yet. */
export const strangerFor = (ids: number[]) => Math.max(strangersFrom, ...ids.filter(isStranger)) + 1

/** Groups that still want members, the fullest first. There are always some: strangers open new ones. */
export function openGroups(campaignId: number): BuyingGroup[] {
  const { groupSize = 2 } = campaignOf(campaignId) ?? {}
  const areOpen = () =>
    buyingGroups.filter((group) => group.campaignId === campaignId && groupStatus(group) === collageStatuses.forming)
  dropRows(buyingGroups, (group) => groupStatus(group) === collageStatuses.failed && group.memberIds.every(isStranger))
  while (areOpen().length < 5) {
    const code = `T${randomBytes(5).toString('hex')}`
    const joined = luckyNumber(1, groupSize - 1, code)
    const memberIds = Array.from({ length: joined }, (_, place) =>
      luckyNumber(strangersFrom, 2 * strangersFrom, code, place),
    )
    buyingGroups.push({ code, campaignId, memberIds, expiresAt: now() + luckyNumber(40, 1300, code, 'ends') * minute })
  }
  return areOpen().toSorted((a, b) => b.memberIds.length - a.memberIds.length || a.expiresAt - b.expiresAt)
}

export function groupStatus({ campaignId, memberIds, expiresAt }: BuyingGroup) {
  const { groupSize } = campaigns.find(({ id }) => id === campaignId)!
  if (memberIds.length >= groupSize!) return collageStatuses.succeeded
  return expiresAt > now() ? collageStatuses.forming : collageStatuses.failed
}

/** What friends have taken off the price for a member so far. */
export interface Bargain {
  id: number
  campaignId: number
  memberId: number
  cut: number
  expiresAt: number
  /** Where the goods go, and what was chosen of them. */
  addressId?: number
  skuId?: number
  ingredientList?: unknown[]
  children?: unknown[]
  /** Of what has been bought by it. */
  orderCode?: string
}

export const bargains = table<Bargain>('bargains', () => [
  {
    id: 1,
    campaignId: firstOf(HermesType.bargain),
    memberId: 10001,
    cut: 6.8,
    expiresAt: now() + 11 * hour + 20 * minute,
  },
])

/** What one friend has taken off. */
interface BargainCut {
  bargainId: number
  /** People without an account are known by `buyerOf`. */
  memberId: number
  amount: number
  cutAt: number
}

export const bargainCuts = table<BargainCut>('bargain-cuts', () => [
  { bargainId: 1, memberId: 10001, amount: 4.2, cutAt: now() - 12 * hour },
  { bargainId: 1, memberId: strangersFrom + 3, amount: 2.6, cutAt: now() - 9 * hour },
])

/** From the shop's price for what was chosen to the lowest. */
export function bargainRange({ campaignId, skuId }: Bargain) {
  const { productId, price } = campaigns.find(({ id }) => id === campaignId)!
  const { skus } = products.find(({ id }) => id === productId)!
  const { id = skus[0].id, price: full } = skus.find(({ id }) => id === skuId) ?? skus[0]
  const lowest = roundYuan(full * (price / skus[0].price))
  return { skuId: id, full, lowest, way: roundYuan(full - lowest) }
}

export function bargainStatus(bargain: Bargain) {
  if (bargain.cut >= bargainRange(bargain).way) return bargainStatuses.succeeded
  return bargain.expiresAt > now() ? bargainStatuses.running : bargainStatuses.failed
}

/** Each friend takes off a good part of what is left, and the eighth all of it. Answers how much. */
export function cutBargain(bargain: Bargain, memberId: number) {
  const left = roundYuan(bargainRange(bargain).way - bargain.cut)
  const friends = bargainCuts.filter(({ bargainId }) => bargainId === bargain.id).length
  const part = roundYuan((left * luckyNumber(18, 46, 'cut', bargain.id, memberId)) / 100)
  const amount = friends >= 7 || left - part < 0.5 ? left : part
  bargainCuts.push({ bargainId: bargain.id, memberId, amount, cutAt: now() })
  bargain.cut = roundYuan(bargain.cut + amount)
  return amount
}
