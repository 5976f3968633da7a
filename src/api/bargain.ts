import { toCents } from '@/utils/amounts'
import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { sameId } from '@/utils/same-id'
import { sendOnce, sendProven, loadInTime } from '@/utils/sending'
import { getList, getNumber, getRecord, postValue } from './requests'
import type { CombineChoice, IngredientChoice } from './checkout'
import { bargainStatuses } from './codes/promotion'
import { withResponseFromRow, findByNewRow } from './find-outcome'
import type { CodeOf, Id, Paging, PositionInfo } from './types'

interface BargainStart {
  hermesId: Id
  /** Id of the chosen variant, or of the product if it has no variants. */
  mpId: Id
  /** Delivery address. The service uses only its `id`, which is that of a saved address. */
  userAddress: PositionInfo
  children?: CombineChoice[]
  ingredientList?: IngredientChoice[]
  areaCode?: Id
}

/**
 * Returns how many bargains for the product have reached the lowest price. The id of any of its variants gives the same
 * number.
 */
export const getBargainNumSuccess = (data: { mpId: Id }) =>
  getNumber('/hermes-web/frontapi/bargain/order/success', data)

/** One price cut in a bargain. The first is made by the member who started the bargain, the others by friends. */
export interface BargainHelpRecord {
  nickname?: string
  headPicUrl?: string
  tip?: string
  /** Amount by which this cut has lowered the price, in yuan. */
  bargainPrice: number
}

interface BargainContents {
  ingredientList?: IngredientChoice[]
  children?: CombineChoice[]
}

export interface BargainOrder extends BargainContents {
  id: Id
  hermesId: Id
  /**
   * Id of the variant that was chosen at the start, or of the product if it has no variants. The member will buy this
   * variant.
   */
  mpId: Id
  mpName?: string
  /** Picture of the product. */
  mpUrl?: string
  /** Price of the goods at the start of the bargain, in yuan. */
  basePrice: number
  /** Lowest price that friends can reach, in yuan. */
  targetPrice: number
  /** Sum of all cuts so far, in yuan. */
  bargainPrice?: number
  /** Amount by which the price still has to fall to reach `targetPrice`, in yuan. */
  needPrice?: number
  bargainEndTime?: string
  /** Time of the response, by the server's clock. */
  currentDate?: string
  status: CodeOf<typeof bargainStatuses>
  /**
   * Code of the order for the goods. Missing before the order, after its cancellation, and for anybody but the member
   * who started the bargain.
   */
  orderCode?: string
  /**
   * Id of the delivery address that was chosen at the start. Missing for anybody but the member who started the
   * bargain.
   */
  userAddressId?: Id
  userNickname?: string
  userHeadPicUrl?: string
  shareImgUrl?: string
  shareDesc?: string
  /** Cuts on the requested page of the list, latest first. */
  bargainHistory?: BargainHelpRecord[]
  /** Number of all cuts, including the owner's. */
  total: number
}

/** A bargain that the member has started. Its fields have the same meaning as in `BargainOrder`. */
export interface BargainSummary extends BargainContents {
  id: Id
  mpId: Id
  hermesId: Id
  mpName?: string
  mpMainPicture?: string
  /** Sum of all cuts so far, in yuan. `BargainOrder` calls it `bargainPrice`. */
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
  /** Number of people who have taken part in bargains for this product. */
  storeSold?: number
}

export const getBargainGoods = () =>
  getList<BargainProduct>('/hermes-web/frontapi/bargain/mp/list', { activityPlatform })
export const getOwnBargains = (data: Paging & Pick<BargainOrder, 'status'>) =>
  getList<BargainSummary>('/hermes-web/frontapi/bargain/user/get', data)
export const getBargainWithCuts = (data: Paging & { bargainOrderId: Id }) =>
  getRecord<BargainOrder>('/hermes-web/frontapi/bargain/order/info', data)
/** Starts a bargain and returns its id. */
export const getAddBargainOrder = (data: BargainStart) =>
  sendOnce({
    name: `bargain ${data.hermesId}`,
    resultPage: 'HermesMyBargain',
    content: [data.mpId, data.children, data.ingredientList, data.userAddress.id],
    send: () => postValue<Id>('/hermes-web/frontapi/bargain/order/add', data),
    ...withResponseFromRow(
      findByNewRow(async () => {
        const { data: own } = await getOwnBargains({ page: 1, limit: 100, status: bargainStatuses.running })
        return own.filter(({ hermesId }) => sameId(hermesId, data.hermesId))
      }),
      ({ id }) => ({ data: id }),
    ),
    earlierMessage: '您上次的砍价已发起',
  })
/**
 * Cuts the price of a friend's bargain, which each friend can do once. Returns the amount, if the service sends it.
 * After a lost response, the request is sent again. If it is then refused, and the bargain has exactly one cut more
 * than before, the first request has succeeded.
 */
export async function addBargainCut(data: { bargainOrderId: Id }) {
  const loadBargain = async () => (await getBargainWithCuts({ ...data, page: 1, limit: 1 })).data
  const before = await loadInTime(loadBargain)
  return sendProven<{ data?: number }>({
    name: 'bargain cut',
    proof: data,
    send: (options) => postValue<number | undefined>('/hermes-web/frontapi/bargain/order/record/add', data, options),
    async find() {
      const now = await loadBargain()
      const isOwn = before && now?.status === bargainStatuses.running && now.total === before.total + 1
      return isOwn ? { data: (toCents(now.bargainPrice ?? 0) - toCents(before.bargainPrice ?? 0)) / 100 } : undefined
    },
  })
}
