import { sameId } from '@/utils/same-id'
import { productOfShare } from '../share'
import {
  captainGroupOf,
  customers,
  distributorOf,
  earningOf,
  leadsGroups,
  makerOf,
  memberById,
  shares,
  stationById,
  windowGoods,
  type CaptainGroup,
  type Member,
  type OrderLine,
} from '../../world'

/** Whom the app names when it submits an order. */
export interface Sharer {
  agentShareCode?: unknown
  /** A maker's number, and the id of who shared. */
  extField1?: unknown
  extField3?: unknown
}

/** `isForAll`: by the whole order, not only by what they have shared. */
type Earner<Id = number> = [account: 'captain' | 'commission' | 'maker' | 'share', memberId: Id, isForAll?: true]

/**
 * One sale pays one account: a captain's group pays the captain, a share code the sharer's commission; else the maker or,
 * without one, the income from sharing; else the commission of the distributor, or the maker, who has brought the buyer
 * here. Nobody earns from what they buy themselves.
 */
function earnerOf(
  { agentShareCode, extField1, extField3 }: Sharer,
  buyer: Member,
  group?: CaptainGroup,
): Earner | undefined {
  if (group && leadsGroups(group.memberId))
    return group.memberId === buyer.id ? undefined : ['captain', group.memberId, true]
  const inviterId = customers.find(({ memberId }) => memberId === buyer.id)?.inviterId
  const earners: Earner<number | undefined>[] = [
    ['commission', shares.find(({ code }) => code === agentShareCode)?.memberId],
    ['maker', makerOf(String(extField1 ?? ''))?.id],
    ['share', memberById(extField3)?.id],
    ['commission', distributorOf(inviterId)?.memberId, true],
    ['maker', makerOf(buyer.parentMakerNum)?.id, true],
  ]
  return earners.find((one): one is Earner => !!one[1] && one[1] !== buyer.id)
}

/** Each captain earns by the lines that their own link has sold. */
export function earningsOf(sharer: Sharer, buyer: Member, lines: OrderLine[], orderGroup?: CaptainGroup) {
  const earners = lines.map(({ hermesOrderCode }) =>
    earnerOf(sharer, buyer, captainGroupOf(hermesOrderCode) ?? orderGroup),
  )
  return [...new Map(earners.map((earner) => [String(earner), earner])).values()].flatMap((earner) => {
    if (!earner) return []
    const earning = earningBy(earner, lines)
    earning.shares = earning.shares.map((part, place) => (sameId(earners[place], earner) ? part : 0))
    return [earning]
  })
}

/** Of what lies in the order beside the shared goods, only the captain and the inviter have a part. */
function earningBy([account, earner, isForAll]: Earner, lines: OrderLine[]) {
  const isOwn = ({ memberId }: { memberId?: number }) => memberId === earner
  const shown = account === 'maker' ? windowGoods.filter(isOwn) : []
  const shared = [
    ...shares.filter(isOwn).map((share) => productOfShare(share)?.id),
    ...shown.map(({ productId }) => productId),
  ]
  const isShared = ({ productId }: OrderLine) => shared.includes(productId)
  const earning = earningOf(account, earner, lines)
  if (!isForAll && lines.some(isShared))
    earning.shares = earning.shares.map((part, place) => (isShared(lines[place]) ? part : 0))
  return earning
}

/** Whoever keeps the station earns by handing the goods out, no matter who has brought the buyer. */
export function keepersEarnings(stationId: number | undefined, buyer: Member, lines: OrderLine[]) {
  const keeperId = stationById(stationId)?.memberId
  return keeperId && keeperId !== buyer.id ? [earningOf('station', keeperId, lines)] : []
}
