import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { minRequest } from '@/utils/request/min-request'
import { orNone } from '@/utils/or-none'
import { sameId } from '@/utils/same-id'
import { sendOnce } from '@/utils/sending'
import { getList, getRecord, postRecord } from './ask'
import { byNewRow } from './has-arrived'
import { flowList } from './income'
import { awardTypes, type hermesStatuses, prizeStatuses } from './codes/promotion'
import type { CodeOf, Id, Paging } from './types'

/** One of the places on the wheel, also that of a miss. */
export interface LotteryPrize {
  awardId: Id
  /** The wheel shows this, the grid after a payment `name`. */
  levelName?: string
  name?: string
  /** The points of a points prize. */
  num?: number
  picUrl?: string
  type: CodeOf<typeof awardTypes>
}

/** What a draw has won. */
export interface LotteryAward {
  /** The place where the wheel stops. */
  awardId: Id
  awardType: CodeOf<typeof awardTypes>
  awardName?: string
  /** The points won. */
  awardNum?: number
  /** Points that console for a miss. */
  rewardPoint?: number
}

export interface LotteryWinner {
  userMobile?: string
  awardName?: string
  winningTimeExhibit?: string
}

export interface LotteryActivity {
  hermesId: Id
  /** A higher one than `running`: it has ended. */
  status: CodeOf<typeof hermesStatuses>
  startTime?: string
  endTime?: string
  desc?: string
  awardList?: LotteryPrize[]
  /** Empty for guests. */
  userAccount?: {
    /** Points for one draw, and those that the member has. */
    exchangeCost?: number
    point?: number
    /** Draws left today: free ones, and those that the points pay for. */
    lotteryNum?: number
    pointExchangeNum?: number
  }
  winningList?: { list?: LotteryWinner[]; total: number }
  /** Nobody can draw any more: all prizes are gone. */
  awardOut?: boolean
  /** This member can't: of today's draws, and of all, none is left, neither free nor for points. */
  todayTimesOut?: boolean
  todayTimesLimit?: number
  totalTimesOut?: boolean
}

export interface LotteryQuery {
  /** Without one, the current lottery. */
  hermesId?: Id
  winningListPage?: number
  winningListLimit?: number
}

export const lotteryGet = (data: LotteryQuery) =>
  getRecord<LotteryActivity>('/hermes-web/frontapi/lottery/get', { activityPlatform, ...data })

/** Something that the member has won. */
export interface LotteryPrizeRecord {
  lotteryRecordId: Id
  hermesId: Id
  awardName?: string
  awardPicUrl?: string
  awardType: CodeOf<typeof awardTypes>
  awardNum?: number
  /** What is ordered: the `mpId` of a goods prize. */
  awardRefId?: Id
  useStatus: CodeOf<typeof prizeStatuses>
  winningTime?: string
  /** Until when it can be claimed. */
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

/** The prizes that the member has won. */
export const lotteryUserList = (data: Paging) =>
  getList<LotteryPrizeRecord>('/hermes-web/frontapi/lottery/user/list', data)
/** Tells where a prize is to be sent. */
export const lotteryUserPost = (data: PrizeClaim) =>
  sendOnce({
    name: `prize ${data.lotteryRecordId}`,
    place: 'ActivityMyPrize',
    send: () => minRequest.post('/hermes-web/frontapi/lottery/user/post', data),
    async find() {
      const prizes = (await lotteryUserList({ page: 1, limit: 100 })).data
      const prize = prizes.find(({ lotteryRecordId }) => sameId(lotteryRecordId, data.lotteryRecordId))
      return prize?.useStatus === prizeStatuses.claimed
    },
  })

const miss: number = awardTypes.none
const prizesOf = async (lotteryId: Id) =>
  (await lotteryUserList({ page: 1, limit: 100 })).data.filter(({ hermesId }) => sameId(hermesId, lotteryId))
/** As a text: they have no numbers of their own. The latest may stand first or last. */
async function spendings() {
  const lines = (await flowList({ page: 1, limit: 100, type: 2 })).data.flowDetailList?.list ?? []
  return JSON.stringify([lines.length, lines[0], lines.at(-1)])
}

/**
 * Draws: with an `isPointExchange` of 1 for points, with 0 never. What was won stands among the prizes. Of a miss only the
 * free draw tells, or the points that it took.
 */
export function lotteryPost(data: { hermesId: Id; isPointExchange: number }) {
  const lottery = async () => (await lotteryGet({ hermesId: data.hermesId })).data
  const prizes = byNewRow(() => prizesOf(data.hermesId), 'lotteryRecordId')
  return sendOnce({
    name: `lottery ${data.hermesId}`,
    place: 'ActivityMyPrize',
    async before() {
      const [prizeIds, paid, free] = await Promise.all([
        prizes.before(),
        data.isPointExchange ? spendings() : undefined,
        data.isPointExchange ? undefined : lottery(),
      ])
      return { prizeIds, paid, freeDraws: free?.userAccount?.lotteryNum }
    },
    send: () => postRecord<LotteryAward>('/hermes-web/frontapi/lottery/post', data).then(orNone({ awardType: miss })),
    async find({ prizeIds, paid, freeDraws }) {
      const [won, now] = await Promise.all([prizes.find(prizeIds), lottery()])
      const isSpent =
        paid === undefined ? (now?.userAccount?.lotteryNum ?? 0) < (freeDraws ?? 0) : (await spendings()) !== paid
      if (!won && !isSpent) return
      const { awardType = miss, awardName = '', awardNum } = won ?? {}
      const place = now?.awardList?.find(({ type, name, levelName }) =>
        won ? [name, levelName].includes(awardName) : type === miss,
      )
      return { data: { awardId: place?.awardId ?? '', awardType, awardName, awardNum } as LotteryAward }
    },
  })
}
