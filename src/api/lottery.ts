import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { minRequest, type RequestOptions } from '@/utils/request/min-request'
import type { Id, Paging } from './types'

/** Kinds of prizes: 1 goods, 2 points, 3 another prize that is sent to an address, 4 none. */
export interface LotteryPrize {
  awardId: Id
  levelName: string
  name?: string
  /** The points of a points prize. */
  num?: number
  picUrl?: string
  type: number
}

/** What a draw has won. */
export interface LotteryAward {
  awardId: Id
  awardType: number
  awardName: string
  /** The points won. */
  awardNum?: number
  /** Points that console for a miss. */
  rewardPoint?: number
}

export interface LotteryWinner {
  userMobile: string
  awardName: string
  winningTimeExhibit: string
}

export interface LotteryActivity {
  hermesId: Id
  /** 2 not started, 4 running, above 4 ended. */
  status: number
  startTime: string
  endTime: string
  desc?: string
  awardList: LotteryPrize[]
  /** Empty for guests. */
  userAccount: {
    /** Points for one draw. */
    exchangeCost?: number
    point?: number
    /** Draws left: free ones, and those for points. */
    lotteryNum?: number
    pointExchangeNum?: number
  }
  winningList?: { list: LotteryWinner[]; total: number }
  awardOut?: boolean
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

/** No such activity, and one that hasn't started: the lottery pages draw a page of their own for both. */
const ownCodes = ['050483', '130046']

export const lotteryGet = (data: LotteryQuery, options: RequestOptions = {}) =>
  minRequest.get<LotteryActivity>(
    '/hermes-web/frontapi/lottery/get',
    { activityPlatform, ...data },
    { ...options, ownCodes },
  )
/** Draws. */
export const lotteryPost = (data: { hermesId: Id; isPointExchange: number }) =>
  minRequest.post<LotteryAward>('/hermes-web/frontapi/lottery/post', data)

/** Something that the member has won. */
export interface LotteryPrizeRecord {
  lotteryRecordId: Id
  hermesId: Id
  awardName: string
  awardPicUrl?: string
  awardType: number
  awardNum?: number
  /** The goods of a goods prize. */
  awardRefId?: Id
  /** 0 to be claimed, 1 claimed, 2 too late. */
  useStatus: number
  winningTime: string
  endTime?: string
  receiverName?: string
  receiverMobile?: string
  receiverAddress?: string
}

export interface PrizeClaim {
  lotteryRecordId: Id
  receiverName: string
  receiverMobile: string
  receiverAddress: string
}

/** The prizes that the member has won. */
export const lotteryUserList = (data: Paging) =>
  minRequest.get<LotteryPrizeRecord[]>('/hermes-web/frontapi/lottery/user/list', data)
/** Tells where a prize is to be sent. */
export const lotteryUserPost = (data: PrizeClaim) => minRequest.post('/hermes-web/frontapi/lottery/user/post', data)
