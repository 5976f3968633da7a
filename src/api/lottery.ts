import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { minRequest } from '@/utils/request/min-request'
import { withDefaults } from '@/utils/with-defaults'
import { sameId } from '@/utils/same-id'
import { sendOnce } from '@/utils/sending'
import { getList, getRecord, postRecord } from './requests'
import { findByNewRow } from './find-outcome'
import { flowList } from './income'
import { lotteryAwardTypes, type hermesStatuses, prizeStatuses } from './codes/promotion'
import type { CodeOf, Id, Paging } from './types'

/** A possible result of a draw in a lottery: a prize, or a miss. The lottery wheel has a field for each. */
export interface LotteryPrize {
  awardId: Id
  /** Text on the lottery wheel. */
  levelName?: string
  /** Text in the lottery that follows a payment. */
  name?: string
  /** Number of points, if the prize is points. */
  num?: number
  picUrl?: string
  type: CodeOf<typeof lotteryAwardTypes>
}

/** Result of a draw in the lottery. */
export interface LotteryAward {
  /** Id of the prize or the miss that was drawn: one of the ids in `awardList`. */
  awardId: Id
  awardType: CodeOf<typeof lotteryAwardTypes>
  awardName?: string
  /** Number of points won. */
  awardNum?: number
  /** Number of points that the member gets as consolation for a miss. */
  rewardPoint?: number
}

export interface LotteryWinner {
  userMobile?: string
  awardName?: string
  winningTimeExhibit?: string
}

export interface LotteryActivity {
  hermesId: Id
  /** State of the lottery. Any number above `running` means that the lottery has ended. */
  status: CodeOf<typeof hermesStatuses>
  startTime?: string
  endTime?: string
  desc?: string
  awardList?: LotteryPrize[]
  /** Points and remaining draws of the member. Empty if the shopper isn't logged in. */
  userAccount?: {
    /** Price of one draw, in points. */
    exchangeCost?: number
    /** Number of points that the member has. */
    point?: number
    /** Number of free draws that the member has left today. */
    lotteryNum?: number
    /** Number of draws that the member can still pay for with points today. */
    pointExchangeNum?: number
  }
  winningList?: { list?: LotteryWinner[]; total: number }
  /** Whether all prizes are gone, so that nobody can draw any more. */
  awardOut?: boolean
  /** Whether the member has used up all of today's draws, free ones and those for points. */
  todayTimesOut?: boolean
  /** Number of draws that a member has on each day. */
  todayTimesLimit?: number
  /** Whether the member has used up all draws of the whole lottery, free ones and those for points. */
  totalTimesOut?: boolean
}

export interface LotteryQuery {
  /** Id of the lottery. If missing, the service returns the current lottery. */
  hermesId?: Id
  winningListPage?: number
  winningListLimit?: number
}

export const lotteryGet = (data: LotteryQuery) =>
  getRecord<LotteryActivity>('/hermes-web/frontapi/lottery/get', { activityPlatform, ...data })

/** A prize that the member has won in a lottery. */
export interface LotteryPrizeRecord {
  lotteryRecordId: Id
  hermesId: Id
  awardName?: string
  awardPicUrl?: string
  awardType: CodeOf<typeof lotteryAwardTypes>
  awardNum?: number
  /** `mpId` of the product, if the prize is a product. The member claims the prize by ordering this product. */
  awardRefId?: Id
  useStatus: CodeOf<typeof prizeStatuses>
  winningTime?: string
  /** Latest time at which the prize can be claimed. */
  endTime?: string
  receiverName?: string
  receiverMobile?: string
  receiverAddress?: string
}

interface PrizeClaim {
  lotteryRecordId: Id
  receiverName: string
  receiverMobile: string
  receiverAddress: string
}

export const getOwnPrizes = (data: Paging) =>
  getList<LotteryPrizeRecord>('/hermes-web/frontapi/lottery/user/list', data)
/** Claims a prize that is sent by post, with the receiver's name, mobile number and address. */
export const claimPostedPrize = (data: PrizeClaim) =>
  sendOnce({
    name: `prize ${data.lotteryRecordId}`,
    resultPage: 'ActivityMyPrize',
    content: data,
    send: () => minRequest.post('/hermes-web/frontapi/lottery/user/post', data),
    async find() {
      const prizes = (await getOwnPrizes({ page: 1, limit: 100 })).data
      const prize = prizes.find(({ lotteryRecordId }) => sameId(lotteryRecordId, data.lotteryRecordId))
      return prize?.useStatus === prizeStatuses.claimed
    },
    earlierMessage: '您上次的领取信息已提交',
  })

const noPrize: number = lotteryAwardTypes.none
const loadOwnPrizesOf = async (lotteryId: Id) =>
  (await getOwnPrizes({ page: 1, limit: 100 })).data.filter(({ hermesId }) => sameId(hermesId, lotteryId))
/**
 * Returns a text that changes when the member spends points. Transactions have no ids, so the text consists of their
 * number (up to 100), the first and the last.
 */
async function loadSpendingSnapshot() {
  const lines = (await flowList({ page: 1, limit: 100, type: 2 })).data.flowDetailList?.list ?? []
  return JSON.stringify([lines.length, lines[0], lines.at(-1)])
}

/**
 * Draws a prize. With an `isPointExchange` of 1, the draw costs points if no free draw is left. With 0, it never costs
 * points. After a lost response, the prize is found in the member's list, and a miss by the free draw or the points
 * that it has used up.
 */
export function lotteryPost(data: { hermesId: Id; isPointExchange: number }) {
  const loadLottery = async () => (await lotteryGet({ hermesId: data.hermesId })).data
  const prizeFinder = findByNewRow(() => loadOwnPrizesOf(data.hermesId), 'lotteryRecordId')
  return sendOnce({
    name: `lottery ${data.hermesId}`,
    resultPage: 'ActivityMyPrize',
    async before() {
      const [prizeIds, paid, free] = await Promise.all([
        prizeFinder.before(),
        data.isPointExchange ? loadSpendingSnapshot() : undefined,
        data.isPointExchange ? undefined : loadLottery(),
      ])
      return { prizeIds, paid, freeDraws: free?.userAccount?.lotteryNum }
    },
    send: () =>
      postRecord<LotteryAward>('/hermes-web/frontapi/lottery/post', data).then(withDefaults({ awardType: noPrize })),
    async find({ prizeIds, paid, freeDraws }) {
      const [won, now] = await Promise.all([prizeFinder.find(prizeIds), loadLottery()])
      const isSpent =
        paid === undefined
          ? (now?.userAccount?.lotteryNum ?? 0) < (freeDraws ?? 0)
          : (await loadSpendingSnapshot()) !== paid
      if (!won && !isSpent) return
      const { awardType = noPrize, awardName = '', awardNum } = won ?? {}
      const award = now?.awardList?.find(({ type, name, levelName }) =>
        won ? [name, levelName].includes(awardName) : type === noPrize,
      )
      return { data: { awardId: award?.awardId ?? '', awardType, awardName, awardNum } as LotteryAward }
    },
  })
}
