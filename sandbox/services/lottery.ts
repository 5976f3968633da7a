/*
 * Runs lotteries: their page, the draws, and the prizes a member has won and can have posted. A
 * draw passes the checks of time and limits, is paid with points if no free one is left, picks an
 * award by a random number and is appended to `lotteryDraws`. The draws left, the remaining stock,
 * the winners and a member's prizes are all worked out from that array, so there are no separate
 * counters to keep in step.
 */
import { randomInt } from 'node:crypto'
import { lotteryAwardTypes, hermesStatuses } from '@/api/codes/promotion'
import type { LotteryAward, LotteryPrizeRecord } from '@/api/lottery'
import { maskMobile } from '../identity'
import { needsLogin, defineAlternatives, pageResponse, refuse, defineServices } from '../service'
import {
  awardOfDraw,
  balanceOf,
  addTransactionsIfCovered,
  prizeClaimStatusOf,
  prizeClaimPeriod,
  lotteryDraws,
  givePoints,
  lotteries,
  seededInteger,
  memberById,
  minute,
  nextId,
  now,
  findClaimablePrize,
  startOfDay,
  timeText,
  type Award,
  type LotteryDraw,
  type Lottery,
  type Member,
} from '../world'

/**
 * Without an id, the first lottery is meant. One that hasn't started can be seen only if it is
 * announced. An ended one passes, so a handler that changes something has to check the status
 * itself.
 */
const requestedLottery = (id: unknown) => {
  const lottery = id ? lotteries.find((lottery) => lottery.id === Number(id)) : lotteries[0]
  if (!lottery) throw refuse('活动不存在', '050483')
  if (lottery.startTime > now() && !lottery.isAnnounced) throw refuse('活动还未开始', '130046')
  return lottery
}

function lotteryStatusOf({ startTime, endTime }: Lottery) {
  if (startTime > now()) return hermesStatuses.announced
  // Relies on the status for ended being one above the one for running. A lottery is already over
  // at the exact moment of `endTime`.
  return hermesStatuses.running + Number(endTime <= now())
}

/**
 * An award without `stock` never runs out. With a stock of 2, it is gone after two draws by any
 * members.
 */
const isAwardLeft = (lottery: Lottery, { id, stock }: Award) =>
  stock === undefined ||
  lotteryDraws.filter((draw) => draw.lotteryId === lottery.id && draw.awardId === id).length < stock

const isWinningAward = ({ type }: Award) => type !== lotteryAwardTypes.none

/**
 * A guest has no draws of their own and 0 points, so the full allowance is returned. With one free
 * draw and five draws a day, a member who has drawn once free and once paid today has `freeLeft` 0
 * and `leftToday` 3.
 */
function drawsLeftAndPointsOf(lottery: Lottery, member?: Member) {
  const own = lotteryDraws.filter(({ lotteryId, memberId }) => lotteryId === lottery.id && memberId === member?.id)
  const today = own.filter(({ drawnAt }) => drawnAt >= startOfDay())
  return {
    point: member ? balanceOf(member.id, 'points') : 0,
    freeLeft: Math.max(0, lottery.freeDraws - today.filter(({ isFree }) => isFree).length),
    leftToday: lottery.drawsPerDay - today.length,
    leftInAll: lottery.drawsInAll - own.length,
  }
}

/** Returns the prize for a drawn number from 0 to 99. A prize that has run out counts as a miss. */
function awardForNumber(lottery: Lottery, drawnNumber: number) {
  let sum = 0
  // Adds up the chances until the sum exceeds the number. Chances of 10, 30 and 60 give 0–9 to the
  // first award, 10–39 to the second and 40–99 to the third. If they add up to less than 100, the
  // numbers above the sum are misses.
  const drawn = lottery.awards.find(({ chance }) => (sum += chance) > drawnNumber)
  // Each lottery needs an award of the type `none`, since this is what a miss returns.
  return drawn && isAwardLeft(lottery, drawn) ? drawn : lottery.awards.find((award) => !isWinningAward(award))!
}

/**
 * The mobile number is masked because guests can load this list, too.
 */
const winnerRow = (draw: LotteryDraw) => ({
  userMobile: maskMobile(memberById(draw.memberId)?.mobile ?? ''),
  awardName: awardOfDraw(draw).name,
  winningTimeExhibit: timeText(draw.drawnAt).slice(5, 16),
})

/**
 * Invents winners so that the list isn't empty while few members have drawn. The seeds contain no
 * request data, so reloading the page shows the same people.
 */
function demoWinners(lottery: Lottery) {
  if (lotteryStatusOf(lottery) === hermesStatuses.announced) return []
  const prizes = lottery.awards.filter(isWinningAward)
  // Times lie 10 to 1300 minutes before the start of today. A day has 1440 minutes, so all of them
  // fall on yesterday.
  const rows = Array.from({ length: 24 }, (_, index) => ({
    userMobile: `1${seededInteger(30, 99, 'winner', lottery.id, index)}****${seededInteger(1000, 9999, 'number', index)}`,
    awardName: prizes[seededInteger(0, prizes.length - 1, 'award', lottery.id, index)].name,
    winningTimeExhibit: timeText(startOfDay() - seededInteger(10, 1300, 'time', index) * minute).slice(5, 16),
  }))
  return rows.toSorted((a, b) => b.winningTimeExhibit.localeCompare(a.winningTimeExhibit))
}

/**
 * The receiver fields stay undefined until the member has claimed the prize with an address.
 */
function wonPrizeRow(draw: LotteryDraw): LotteryPrizeRecord {
  const { type, name, points, picture, productId } = awardOfDraw(draw)
  const { receiver } = draw
  return {
    lotteryRecordId: draw.id,
    hermesId: draw.lotteryId,
    awardName: name,
    awardPicUrl: picture,
    awardType: type,
    awardNum: points,
    awardRefId: productId,
    useStatus: prizeClaimStatusOf(draw),
    winningTime: timeText(draw.drawnAt).slice(0, 16),
    endTime: timeText(draw.drawnAt + prizeClaimPeriod).slice(0, 16),
    receiverName: receiver?.name,
    receiverMobile: receiver?.mobile,
    receiverAddress: receiver?.address,
  }
}

export const alternatives = defineAlternatives({
  'GET /hermes-web/frontapi/lottery/get': ({ data }, { query }) => {
    // Left out only if the request named the lottery. Otherwise the app couldn't know which one it
    // got.
    if (query.hermesId) delete data.hermesId
  },
  // A real service may send the oldest prizes first.
  'GET /hermes-web/frontapi/lottery/user/list': ({ data }) => void data.reverse(),
})

export default defineServices({
  'GET /hermes-web/frontapi/lottery/user/list': needsLogin(({ query, member }) => {
    const won = lotteryDraws.filter((draw) => draw.memberId === member.id && isWinningAward(awardOfDraw(draw)))
    // Draws are appended as they happen, so reversing them puts the newest prize first.
    return pageResponse(won.toReversed().map(wonPrizeRow), query)
  }),
  'POST /hermes-web/frontapi/lottery/user/post': needsLogin(({ body, member }) => {
    const draw = findClaimablePrize(body.lotteryRecordId, member.id)
    // Only prizes that are sent by post take an address, so other types are refused here, too.
    if (!draw || awardOfDraw(draw).type !== lotteryAwardTypes.posted) throw refuse('该奖品已领取或已失效')
    const { receiverName: name, receiverMobile: mobile, receiverAddress: address } = body
    // Text of spaces only counts as missing.
    if (![name, mobile, address].every((text) => String(text ?? '').trim())) throw refuse('请填写完整的领取信息')
    // Changes the stored draw itself, so the member's prize list shows the receiver from then on.
    Object.assign(draw, { claimedAt: now(), receiver: { name, mobile, address } })
  }),

  'GET /hermes-web/frontapi/lottery/get': ({ query, member }) => {
    const lottery = requestedLottery(query.hermesId)
    // `leftToday` includes the free draws, so they are subtracted to get those that can be paid
    // for. With `leftToday` 5, `freeLeft` 1, 250 points and a cost of 100, four more are allowed
    // but only two affordable, so `pointExchangeNum` is 2.
    const { point, freeLeft, leftToday, leftInAll } = drawsLeftAndPointsOf(lottery, member)
    // Covers the wins of all members, in contrast to the limits above, which concern only the
    // caller.
    const won = lotteryDraws.filter((draw) => draw.lotteryId === lottery.id && isWinningAward(awardOfDraw(draw)))
    return {
      hermesId: lottery.id,
      status: lotteryStatusOf(lottery),
      startTime: timeText(lottery.startTime),
      endTime: timeText(lottery.endTime),
      desc: lottery.rules,
      awardList: lottery.awards.map(({ id, type, name, points, picture }) => ({
        awardId: id,
        type,
        name,
        levelName: name,
        num: points,
        picUrl: picture,
      })),
      userAccount: member
        ? {
            exchangeCost: lottery.cost,
            point,
            lotteryNum: freeLeft,
            pointExchangeNum: Math.max(0, Math.min(leftToday - freeLeft, Math.floor(point / lottery.cost))),
          }
        : {},
      awardOut: !lottery.awards.some((award) => isWinningAward(award) && isAwardLeft(lottery, award)),
      todayTimesOut: leftToday <= 0,
      todayTimesLimit: lottery.drawsPerDay,
      totalTimesOut: leftInAll <= 0,
      winningList: {
        total: won.length,
        list: [...won.toReversed().map(winnerRow), ...demoWinners(lottery)].slice(
          0,
          Number(query.winningListLimit) || 20,
        ),
      },
    }
  },

  'POST /hermes-web/frontapi/lottery/post': needsLogin(({ body, member }): LotteryAward => {
    const lottery = requestedLottery(body.hermesId)
    if (lotteryStatusOf(lottery) !== hermesStatuses.running)
      throw refuse(lotteryStatusOf(lottery) === hermesStatuses.announced ? '活动还未开始' : '活动已结束')
    // Limits are checked before any points are spent, so a refused draw costs nothing.
    const { freeLeft, leftToday, leftInAll } = drawsLeftAndPointsOf(lottery, member)
    if (leftInAll <= 0) throw refuse('本次活动您的抽奖机会已用完！')
    if (leftToday <= 0) throw refuse('今天的抽奖机会已用完，明天再来吧~')
    const isFree = freeLeft > 0
    // Points are spent only if the member has agreed to it.
    if (!isFree && !Number(body.isPointExchange)) throw refuse('免费抽奖机会已用完')
    const cost = { account: 'points', move: 'spend', amount: lottery.cost, reason: '积分抽奖' } as const
    // Charges the points as part of the condition. If the balance is too low, the handler ends
    // before an award is picked or a draw recorded.
    if (!isFree && !addTransactionsIfCovered({ memberId: member.id, ...cost }))
      throw refuse('您的积分不足，先去赚积分吧~')
    // `randomInt(100)` excludes 100, which gives the numbers from 0 to 99 that `awardForNumber`
    // expects.
    const award = awardForNumber(lottery, randomInt(100))
    const rewardPoint = isWinningAward(award) ? undefined : lottery.consolation
    // A prize in points pays its own amount, a miss pays the consolation, and any other prize pays
    // 0.
    givePoints(member.id, award.points ?? rewardPoint ?? 0, '抽奖奖励')
    // This row is what uses up the stock and the member's allowance. Nothing is awaited between
    // the checks and this step, so no other request can come in between. An `await` there would
    // let two draws take the last prize.
    lotteryDraws.push({
      id: nextId(lotteryDraws),
      lotteryId: lottery.id,
      memberId: member.id,
      awardId: award.id,
      drawnAt: now(),
      isFree,
    })
    return { awardId: award.id, awardType: award.type, awardName: award.name, awardNum: award.points, rewardPoint }
  }),
})
