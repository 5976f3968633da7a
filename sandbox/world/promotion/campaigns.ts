import { randomBytes } from 'node:crypto'
import { bargainStatuses, collageStatuses, HermesType, type HermesTypeOf } from '@/api/codes/promotion'
import { hour, minute, now } from '../tools/clock'
import { isOrdinaryProduct, products } from '../goods/goods'
import { seededRandom, seededInteger } from '../tools/seeded-random'
import { roundYuan } from '../tools/money'
import { dropRows, table } from '../tools/table'

/**
 * Promotion for a single product: friends buy it together, friends bargain its price down, or members apply to try it.
 */
export interface Campaign {
  id: number
  type: HermesTypeOf<'groupBuy' | 'bargain' | 'trial'>
  /** Sub-type of a trial: `freeTrial` or `paidTrial`. Other campaigns have none. */
  subType?: number
  productId: number
  /** Price of the product's first SKU in the promotion, in yuan. */
  price: number
  /** Length of the promotion in days. When it ends, it starts anew. */
  days: number
  /** Number of invented participants, which is added to the number of real ones. */
  joined: number
  groupSize?: number
}

function makeCampaign(
  type: Campaign['type'],
  productIndex: number,
  factor: number,
  fields: Partial<Campaign> = {},
): Campaign {
  const { id, skus } = products[productIndex]
  return {
    id: type * 1000 + productIndex,
    type,
    productId: id,
    price: roundYuan(Math.floor(skus[0].price * factor * 10) / 10),
    days: seededInteger(4, 10, 'campaign', type, id),
    joined: seededInteger(80, 6000, 'joined', type, id),
    ...fields,
  }
}

const pickProductIndexes = (kind: string, fraction: number) =>
  products.flatMap((product, index) =>
    isOrdinaryProduct(product) && seededRandom(kind, product.id) < fraction ? [index] : [],
  )

export const campaigns = table<Campaign>(
  'campaigns',
  () => [
    ...pickProductIndexes('group', 0.1).map((productIndex) =>
      makeCampaign(HermesType.groupBuy, productIndex, 0.78, {
        groupSize: seededInteger(2, 5, 'group-size', productIndex),
      }),
    ),
    ...pickProductIndexes('bargain', 0.07).map((productIndex) => makeCampaign(HermesType.bargain, productIndex, 0.3)),
    ...pickProductIndexes('trial', 0.08).map((productIndex, index) =>
      index % 2
        ? makeCampaign(HermesType.trial, productIndex, 0.2, { subType: HermesType.paidTrial })
        : makeCampaign(HermesType.trial, productIndex, 0, { subType: HermesType.freeTrial }),
    ),
  ],
  { isKept: false },
)

export const campaignsOfType = (type: Campaign['type']) => campaigns.filter((campaign) => campaign.type === type)
export const campaignById = (id: unknown) => campaigns.find((campaign) => campaign.id === Number(id))

/**
 * People who buy a product together. The first of them has opened the group. Some are invented, so use
 * `nameAndPictureOf` for names and pictures.
 */
export interface BuyingGroup {
  code: string
  campaignId: number
  memberIds: number[]
  expiresAt: number
}

const firstCampaignIdOf = (type: Campaign['type']) => campaigns.find((campaign) => campaign.type === type)!.id

export const buyingGroups = table<BuyingGroup>('buying-groups', () => [
  {
    code: 'T202601',
    campaignId: firstCampaignIdOf(HermesType.groupBuy),
    memberIds: [10001],
    expiresAt: now() + 20 * hour,
  },
])

const firstInventedPersonId = 90_000
const isInventedPerson = (id: number) => id >= firstInventedPersonId
/** Returns the id of an invented person that isn't in `ids` yet. */
export const newInventedPersonId = (ids: number[]) =>
  Math.max(firstInventedPersonId, ...ids.filter(isInventedPerson)) + 1

/**
 * Returns the groups that still need members, fullest first. If there are fewer than five, invented people open new
 * ones.
 */
export function joinableBuyingGroupsOf(campaignId: number): BuyingGroup[] {
  const { groupSize = 2 } = campaignById(campaignId) ?? {}
  const findJoinableGroups = () =>
    buyingGroups.filter(
      (group) => group.campaignId === campaignId && buyingGroupStatusOf(group) === collageStatuses.forming,
    )
  dropRows(
    buyingGroups,
    (group) => buyingGroupStatusOf(group) === collageStatuses.failed && group.memberIds.every(isInventedPerson),
  )
  while (findJoinableGroups().length < 5) {
    const code = `T${randomBytes(5).toString('hex')}`
    const joined = seededInteger(1, groupSize - 1, code)
    const memberIds = Array.from({ length: joined }, (_, index) =>
      seededInteger(firstInventedPersonId, 2 * firstInventedPersonId, code, index),
    )
    buyingGroups.push({
      code,
      campaignId,
      memberIds,
      expiresAt: now() + seededInteger(40, 1300, code, 'ends') * minute,
    })
  }
  return findJoinableGroups().toSorted((a, b) => b.memberIds.length - a.memberIds.length || a.expiresAt - b.expiresAt)
}

export function buyingGroupStatusOf({ campaignId, memberIds, expiresAt }: BuyingGroup) {
  const { groupSize } = campaigns.find(({ id }) => id === campaignId)!
  if (memberIds.length >= groupSize!) return collageStatuses.succeeded
  return expiresAt > now() ? collageStatuses.forming : collageStatuses.failed
}

/** Product whose price friends bargain down for a member. `cut` is the discount so far, in yuan. */
export interface Bargain {
  id: number
  campaignId: number
  memberId: number
  cut: number
  expiresAt: number
  addressId?: number
  skuId?: number
  /** Extras that the member has chosen for a dish. */
  ingredientList?: unknown[]
  /** Products that the member has chosen for a set. */
  children?: unknown[]
  /** Code of the order with which the product was bought. */
  orderCode?: string
}

export const bargains = table<Bargain>('bargains', () => [
  {
    id: 1,
    campaignId: firstCampaignIdOf(HermesType.bargain),
    memberId: 10001,
    cut: 6.8,
    expiresAt: now() + 11 * hour + 20 * minute,
  },
])

/** Amount in yuan by which one friend has lowered the price. */
interface BargainCut {
  bargainId: number
  /**
   * Id of the friend, or of the member who wants to buy the product. Some friends are invented, so use
   * `nameAndPictureOf` for names and pictures.
   */
  memberId: number
  amount: number
  cutAt: number
}

export const bargainCuts = table<BargainCut>('bargain-cuts', () => [
  { bargainId: 1, memberId: 10001, amount: 4.2, cutAt: now() - 12 * hour },
  { bargainId: 1, memberId: firstInventedPersonId + 3, amount: 2.6, cutAt: now() - 9 * hour },
])

/**
 * Returns the ordinary price of the chosen variant (`full`), the price that friends can bring it down to (`lowest`),
 * and the difference (`largestCut`), in yuan.
 */
export function bargainPricesOf({ campaignId, skuId }: Bargain) {
  const { productId, price } = campaigns.find(({ id }) => id === campaignId)!
  const { skus } = products.find(({ id }) => id === productId)!
  const { id = skus[0].id, price: full } = skus.find(({ id }) => id === skuId) ?? skus[0]
  const lowest = roundYuan(full * (price / skus[0].price))
  return { skuId: id, full, lowest, largestCut: roundYuan(full - lowest) }
}

export function bargainStatusOf(bargain: Bargain) {
  if (bargain.cut >= bargainPricesOf(bargain).largestCut) return bargainStatuses.succeeded
  return bargain.expiresAt > now() ? bargainStatuses.running : bargainStatuses.failed
}

/**
 * Lets the member or a friend lower the price of a bargain, and returns by how many yuan. Each cut takes off a part of
 * what is left, and the eighth takes off the rest.
 */
export function lowerBargainPrice(bargain: Bargain, memberId: number) {
  const left = roundYuan(bargainPricesOf(bargain).largestCut - bargain.cut)
  const friends = bargainCuts.filter(({ bargainId }) => bargainId === bargain.id).length
  const partialCut = roundYuan((left * seededInteger(18, 46, 'cut', bargain.id, memberId)) / 100)
  const amount = friends >= 7 || left - partialCut < 0.5 ? left : partialCut
  bargainCuts.push({ bargainId: bargain.id, memberId, amount, cutAt: now() })
  bargain.cut = roundYuan(bargain.cut + amount)
  return amount
}
