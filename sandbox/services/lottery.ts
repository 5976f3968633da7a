import { randomInt } from 'node:crypto'
import type { LotteryAward } from '@/api/lottery'
import { needsLogin, refuse, services } from '../service'
import { draws, lotteries, members, now, startOfDay, timeText, type Award, type Lottery, type Member } from '../world'

const lotteryOf = (id: unknown) => {
  const lottery = lotteries.find((lottery) => lottery.id === Number(id))
  if (!lottery) throw refuse('活动不存在', '050483')
  if (lottery.startTime > now()) throw refuse('活动还未开始', '130046')
  return lottery
}

const isLeft = (lottery: Lottery, { id, stock }: Award) =>
  stock === undefined || draws.filter((draw) => draw.lotteryId === lottery.id && draw.awardId === id).length < stock

const isWin = ({ type }: Award) => type !== 4

function accountOf(lottery: Lottery, member?: Member) {
  const own = draws.filter(({ lotteryId, memberId }) => lotteryId === lottery.id && memberId === member?.id)
  const today = own.filter(({ drawnAt }) => drawnAt >= startOfDay())
  return {
    point: member?.points ?? 0,
    freeLeft: Math.max(0, lottery.freeDraws - today.filter(({ isFree }) => isFree).length),
    leftToday: lottery.drawsPerDay - today.length,
    leftInAll: lottery.drawsInAll - own.length,
  }
}

/** The prize of a lot from 0 to 99; gone prizes give nothing. */
function awardAt(lottery: Lottery, lot: number) {
  let sum = 0
  const drawn = lottery.awards.find(({ chance }) => (sum += chance) > lot)
  return drawn && isLeft(lottery, drawn) ? drawn : lottery.awards.find((award) => !isWin(award))!
}

const masked = (mobile: string) => mobile.replace(/^(\d{3})\d{4}/, '$1****')

export default services({
  'GET /hermes-web/frontapi/lottery/get': ({ query, member }) => {
    const lottery = lotteryOf(query.hermesId)
    const { point, freeLeft, leftToday, leftInAll } = accountOf(lottery, member)
    const awardOf = (id: number) => lottery.awards.find((award) => award.id === id)!
    const won = draws.filter(({ lotteryId, awardId }) => lotteryId === lottery.id && isWin(awardOf(awardId)))
    return {
      hermesId: lottery.id,
      status: lottery.endTime > now() ? 4 : 5,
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
      userAccount: {
        exchangeCost: lottery.cost,
        point,
        lotteryNum: freeLeft,
        pointExchangeNum: Math.max(0, Math.min(leftToday - freeLeft, Math.floor(point / lottery.cost))),
      },
      awardOut: !lottery.awards.some((award) => isWin(award) && isLeft(lottery, award)),
      todayTimesOut: leftToday <= 0,
      todayTimesLimit: lottery.drawsPerDay,
      totalTimesOut: leftInAll <= 0,
      winningList: {
        total: won.length,
        list: won.slice(-20).map(({ memberId, awardId, drawnAt }) => ({
          userMobile: masked(members.find(({ id }) => id === memberId)?.mobile ?? ''),
          awardName: awardOf(awardId).name,
          winningTimeExhibit: timeText(drawnAt),
        })),
      },
    }
  },

  'POST /hermes-web/frontapi/lottery/post': needsLogin(({ body, member }): LotteryAward => {
    const lottery = lotteryOf(body.hermesId)
    if (lottery.endTime <= now()) throw refuse('活动已结束')
    const { freeLeft, leftToday, leftInAll } = accountOf(lottery, member)
    if (leftInAll <= 0) throw refuse('本次活动您的抽奖机会已用完！')
    if (leftToday <= 0) throw refuse('今天的抽奖机会已用完，明天再来吧~')
    const isFree = freeLeft > 0
    // Points go only when the shopper has agreed to it.
    if (!isFree && !Number(body.isPointExchange)) throw refuse('免费抽奖机会已用完')
    if (!isFree && member.points < lottery.cost) throw refuse('您的积分不足，先去赚积分吧~')
    const award = awardAt(lottery, randomInt(100))
    const rewardPoint = isWin(award) ? undefined : lottery.consolation
    member.points += (award.points ?? rewardPoint ?? 0) - (isFree ? 0 : lottery.cost)
    draws.push({ lotteryId: lottery.id, memberId: member.id, awardId: award.id, drawnAt: now(), isFree })
    return { awardId: award.id, awardType: award.type, awardName: award.name, awardNum: award.points, rewardPoint }
  }),
})
