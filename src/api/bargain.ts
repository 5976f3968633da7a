import { toCents } from '@/utils/cents'
import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { sameId } from '@/utils/same-id'
import { sendOnce, sendProven, askInTime } from '@/utils/sending'
import { getList, getNumber, getRecord, postValue } from './ask'
import type { CombineChoice, IngredientChoice } from './checkout'
import { bargainStatuses } from './codes/promotion'
import { answeredAs, byNewRow } from './has-arrived'
import type { CodeOf, Id, Paging, PositionInfo } from './types'

interface BargainStart {
  hermesId: Id
  /** The chosen SKU, else the product. */
  mpId: Id
  /** Where the goods will go: a saved address, of which the `id` counts. */
  userAddress: PositionInfo
  children?: CombineChoice[]
  ingredientList?: IngredientChoice[]
  areaCode?: Id
}

/** How many bargains for the product reached the lowest price, whichever of its variants is asked for. */
export const getBargainNumSuccess = (data: { mpId: Id }) =>
  getNumber('/hermes-web/frontapi/bargain/order/success', data)

/** What one friend has taken off. */
export interface BargainHelpRecord {
  nickname?: string
  headPicUrl?: string
  tip?: string
  /** Taken off by this friend. */
  bargainPrice: number
}

interface BargainContents {
  ingredientList?: IngredientChoice[]
  children?: CombineChoice[]
}

export interface BargainOrder extends BargainContents {
  id: Id
  hermesId: Id
  /** What was chosen at the start: the SKU, else the product. It is what will be bought. */
  mpId: Id
  mpName?: string
  /** Its picture. */
  mpUrl?: string
  /** At the start, and the lowest that friends can reach. */
  basePrice: number
  targetPrice: number
  /** Taken off so far, and what is still to go, if anything. */
  bargainPrice?: number
  needPrice?: number
  bargainEndTime?: string
  /** Now. */
  currentDate?: string
  status: CodeOf<typeof bargainStatuses>
  /**
   * Once it is bought; nothing again after that order was cancelled. The owner alone gets it, as the address that the bargain
   * began with.
   */
  orderCode?: string
  userAddressId?: Id
  userNickname?: string
  userHeadPicUrl?: string
  shareImgUrl?: string
  shareDesc?: string
  /** The page that was asked for, and how many there are in all. */
  bargainHistory?: BargainHelpRecord[]
  total: number
}

/** One of the member's own. Its fields mean what those of a `BargainOrder` do. */
export interface BargainSummary extends BargainContents {
  id: Id
  mpId: Id
  hermesId: Id
  mpName?: string
  mpMainPicture?: string
  /** Taken off so far, if anything. */
  bargainedPrice?: number
  endTime?: string
  orderCode?: string
  userAddressId?: Id
}

export interface BargainProduct {
  mpId: Id
  hermesId: Id
  mpName?: string
  mpMainPicture?: string
  /** How many have taken part, if anybody has. */
  storeSold?: number
}

export const getBargainMpList = () =>
  getList<BargainProduct>('/hermes-web/frontapi/bargain/mp/list', { activityPlatform })
export const getBargainUserList = (data: Paging & Pick<BargainOrder, 'status'>) =>
  getList<BargainSummary>('/hermes-web/frontapi/bargain/user/get', data)
/** The bargain with a page of what friends have cut. */
export const getBargainOrder = (data: Paging & { bargainOrderId: Id }) =>
  getRecord<BargainOrder>('/hermes-web/frontapi/bargain/order/info', data)
/** Answers the id of the bargain. */
export const getAddBargainOrder = (data: BargainStart) =>
  sendOnce({
    name: `bargain ${data.hermesId}`,
    place: 'HermesMyBargain',
    content: [data.mpId, data.children, data.ingredientList],
    send: () => postValue<Id>('/hermes-web/frontapi/bargain/order/add', data),
    ...answeredAs(
      byNewRow(async () => {
        const { data: own } = await getBargainUserList({ page: 1, limit: 100, status: bargainStatuses.running })
        return own.filter(({ hermesId }) => sameId(hermesId, data.hermesId))
      }),
      ({ id }) => ({ data: id }),
    ),
  })
/**
 * Cuts for a friend and answers how much, if the service says so. Whose a cut is, no list tells. But each friend has one:
 * when a second is refused after a lost answer while others may still cut, the only new cut is the member's own.
 */
export async function addBargainCut(data: { bargainOrderId: Id }) {
  const latest = async () => (await getBargainOrder({ ...data, page: 1, limit: 1 })).data
  const before = await askInTime(latest)
  return sendProven<{ data?: number }>({
    name: 'bargain cut',
    proof: data,
    send: () => postValue<number | undefined>('/hermes-web/frontapi/bargain/order/record/add', data),
    async find() {
      const now = await latest()
      const isOwn = before && now?.status === bargainStatuses.running && now.total === before.total + 1
      return isOwn ? { data: (toCents(now.bargainPrice ?? 0) - toCents(before.bargainPrice ?? 0)) / 100 } : undefined
    },
  })
}
