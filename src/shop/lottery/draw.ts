import { lotteryAwardTypes } from '@/api/codes/promotion'
import type { LotteryActivity, LotteryAward } from '@/api/lottery'
import { confirm, showModal } from '@/hooks'
import { router } from '@/kit/pages'
import { dashIfUnknown } from '@/utils/amounts'

export const showLotteryDialog = (content: string) => showModal({ title: '温馨提示', content, confirmText: '知道了' })

/** Returns the reason why the shopper can't draw now, or undefined if they can. */
export function drawRefusalOf(lottery: LotteryActivity): string | undefined {
  const { userAccount, awardOut, todayTimesOut, todayTimesLimit, totalTimesOut } = lottery
  const { exchangeCost = 0, point = 0, lotteryNum } = userAccount ?? {}
  if (exchangeCost > point && !lotteryNum) return '您的积分不足，先去赚积分吧~'
  if (awardOut) return '您好，抽奖活动的奖品已全部抽完！'
  if (todayTimesOut) {
    const limit = todayTimesLimit ? `<br><p>每天抽奖机会上限为${todayTimesLimit}次</p>` : ''
    return `<p>今天的抽奖机会已用完，明天再来吧~</p>${limit}`
  }
  if (totalTimesOut) return '本次活动您的抽奖机会已用完！'
}

/**
 * Returns how the next draw is paid. 0 means that it is free, 1 that it costs points, `undefined` that the shopper
 * doesn't want to spend points. Free draws are used up first.
 */
export async function chooseDrawPayment({ userAccount }: LotteryActivity): Promise<0 | 1 | undefined> {
  const { exchangeCost, lotteryNum } = userAccount ?? {}
  if (!exchangeCost || lotteryNum) return 0
  const content = `每次抽奖将消耗${exchangeCost}积分`
  const buttonTexts = { confirmText: '确认抽奖', cancelText: '考虑一下' }
  return (await confirm({ title: '温馨提示', content, ...buttonTexts })) ? 1 : undefined
}

export const isWithoutPrize = ({ awardType }: LotteryAward) => awardType === lotteryAwardTypes.none

/** Returns the result of a draw as two sentences. The second may be missing. */
export function drawResultOf(award: LotteryAward): string[] {
  const { awardType, awardName, awardNum, rewardPoint } = award
  if (isWithoutPrize(award)) return ['很遗憾您未中奖', ...(rewardPoint ? [`奖励您${rewardPoint}积分`] : [])]
  return awardType === lotteryAwardTypes.points
    ? [`恭喜您获得${dashIfUnknown(awardNum)}积分`, '已存入账户，可在[我的积分]中查看']
    : [`恭喜您获得${awardName || '奖品'}`, '已添加至[我的奖品]，快去查看吧']
}

export function showNoPrize({ rewardPoint }: LotteryAward, drawAgain: () => unknown) {
  const dialog = { title: '很遗憾您未中奖', showCloseIcon: true, confirmText: '再来一次', confirm: drawAgain }
  if (!rewardPoint) return showModal({ ...dialog, content: '调整姿势再来一次！' })
  showModal({
    ...dialog,
    content: `<p>不要气馁！奖励您${rewardPoint}积分，再来一次吧~</p><br><p>已存入账户，可在[我的积分]中查看</p>`,
    showCancelButton: true,
    cancelText: '马上查看',
    cancel: () => router.push({ name: 'MyIntegral' }),
  })
}
