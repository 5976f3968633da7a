import { incompleteMakerStatuses } from '@/api/codes/earning'
import { sameId } from '@/utils/same-id'
import { productOfLink } from '../share'
import {
  captainGroupByCode,
  invitedMembers,
  approvedDistributorOf,
  makeEarning,
  isActiveCaptain,
  makerByNumber,
  memberById,
  shareLinks,
  stationById,
  shopWindowGoods,
  type CaptainGroup,
  type Member,
  type OrderLine,
} from '../../world'

/** People who recommended the goods, as the app names them when it submits an order. */
export interface Sharers {
  agentShareCode?: unknown
  /** Number of the maker whose link the buyer has opened. */
  extField1?: unknown
  /** Id of the member who shared the goods. */
  extField3?: unknown
}

/**
 * Member who earns from a sale, and the account that receives the money. With `isForAll`, the member earns from the
 * whole order, and not only from the goods that they have shared.
 */
type Earner<Id = number> = [account: 'captain' | 'commission' | 'maker' | 'share', memberId: Id, isForAll?: true]

/**
 * Returns the member who earns from a sale. If several could earn, the first of this list does:
 * - the captain whose group the buyer has joined
 * - the owner of the share code
 * - the maker whose link the buyer has opened
 * - the member who shared the goods
 * - the distributor who invited the buyer
 * - the maker who invited the buyer
 *
 * Members who can't earn from the sale are skipped: the buyer, and makers whose registration is incomplete, unless they
 * earn as distributors. Exception: if captains buy through their own link, nobody earns.
 */
function earnerOf(
  { agentShareCode, extField1, extField3 }: Sharers,
  buyer: Member,
  group?: CaptainGroup,
): Earner | undefined {
  if (group && isActiveCaptain(group.memberId))
    return group.memberId === buyer.id ? undefined : ['captain', group.memberId, true]
  const inviterId = invitedMembers.find(({ memberId }) => memberId === buyer.id)?.inviterId
  const earners: Earner<number | undefined>[] = [
    ['commission', shareLinks.find(({ code }) => code === agentShareCode)?.memberId],
    ['maker', makerByNumber(String(extField1 ?? ''))?.id],
    ['share', memberById(extField3)?.id],
    ['commission', approvedDistributorOf(inviterId)?.memberId, true],
    ['maker', makerByNumber(buyer.parentMakerNum)?.id, true],
  ]
  const isIncompleteMaker = ([account, id]: Earner<number | undefined>) =>
    account !== 'commission' && incompleteMakerStatuses.includes(memberById(id)?.makerStatus ?? 0)
  return earners.find((one): one is Earner => !!one[1] && one[1] !== buyer.id && !isIncompleteMaker(one))
}

/**
 * Returns the earnings from an order, one for each member who earns. Captains earn only from the order lines that were
 * bought through their own link.
 */
export function earningsOf(sharers: Sharers, buyer: Member, lines: OrderLine[], orderGroup?: CaptainGroup) {
  const earners = lines.map(({ hermesOrderCode }) =>
    earnerOf(sharers, buyer, captainGroupByCode(hermesOrderCode) ?? orderGroup),
  )
  return [...new Map(earners.map((earner) => [String(earner), earner])).values()].flatMap((earner) => {
    if (!earner) return []
    const earning = earningOfMember(earner, lines)
    earning.shares = earning.shares.map((part, index) => (sameId(earners[index], earner) ? part : 0))
    return [earning]
  })
}

/**
 * Works out what a member earns from an order. If the member has shared some of the ordered goods, only these goods
 * count, unless `isForAll` is set.
 */
function earningOfMember([account, earner, isForAll]: Earner, lines: OrderLine[]) {
  const belongsToEarner = ({ memberId }: { memberId?: number }) => memberId === earner
  const makerWindowGoods = account === 'maker' ? shopWindowGoods.filter(belongsToEarner) : []
  const shared = [
    ...shareLinks.filter(belongsToEarner).map((share) => productOfLink(share)?.id),
    ...makerWindowGoods.map(({ productId }) => productId),
  ]
  const isShared = ({ productId }: OrderLine) => shared.includes(productId)
  const earning = makeEarning(account, earner, lines)
  if (!isForAll && lines.some(isShared))
    earning.shares = earning.shares.map((part, index) => (isShared(lines[index]) ? part : 0))
  return earning
}

/** Returns what the owner of the pickup station earns by handing the goods out, no matter who invited the buyer. */
export function stationKeeperEarnings(stationId: number | undefined, buyer: Member, lines: OrderLine[]) {
  const keeperId = stationById(stationId)?.memberId
  return keeperId && keeperId !== buyer.id ? [makeEarning('station', keeperId, lines)] : []
}
