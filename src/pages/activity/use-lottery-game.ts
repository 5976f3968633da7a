import { computed, reactive, ref, shallowRef } from 'vue'
import { hermesStatuses } from '@/api/codes/promotion'
import { lotteryGet, lotteryPost, type LotteryActivity, type LotteryAward, type LotteryQuery } from '@/api/lottery'
import { useAction, useLoginGate, useNewDay, useRecord, type ShownRecord } from '@/hooks'
import { useRoute, type PageParams } from '@/kit/pages'
import {
  isWithoutPrize,
  showLotteryDialog,
  chooseDrawPayment,
  drawRefusalOf,
  drawResultOf,
  showNoPrize,
} from '@/shop/lottery/draw'
import { useDrawAnimation } from '@/shop/lottery/use-draw-animation'
import { useLoginStore } from '@/store/modules/login'

interface Options {
  /** Parameters that this game adds to the request for the lottery. */
  query?: Partial<LotteryQuery>
  /** Returns the game's own reason to refuse a draw, or `undefined` if the draw may start. */
  findRefusal?: (lottery: LotteryActivity) => string | undefined
  sendDraw?: typeof lotteryPost
  /** Shows the draw's animation. The result is shown to the shopper once the returned promise resolves. */
  playAnimation?: (award: LotteryAward) => unknown
}

export type LotteryGame = ReturnType<typeof useLotteryGame>

/** Logic that the lottery games of this folder share: loads the lottery and runs one draw at a time. */
export function useLotteryGame({ query, findRefusal, sendDraw = lotteryPost, playAnimation }: Options = {}) {
  const login = useLoginStore()

  /** Id of the lottery. If the page's address has none, the server returns the current lottery. */
  const hermesId = ref(useRoute<PageParams['ActivityLuckyTurntable']>().value.hermesId)
  /**
   * Reason why the page shows a message in place of the game. `null` means that the lottery doesn't exist, `no-start`
   * that it isn't open yet. Empty in all other cases.
   */
  const activeStatus = ref<'' | 'null' | 'no-start'>('')

  /**
   * Whether a draw is running, from its request to the end of its animation. The lottery isn't reloaded meanwhile,
   * since new points or winners would give the result away.
   */
  const isPlaying = ref(false)
  const record: ShownRecord<LotteryActivity> = useRecord<LotteryActivity>(async () => {
    if (isPlaying.value) return { data: record.data }
    try {
      const winners = { winningListPage: 1, winningListLimit: 1000 }
      const response = await lotteryGet({ hermesId: hermesId.value, ...winners, ...query })
      hermesId.value ??= response.data?.hermesId
      activeStatus.value = ''
      // Adds empty defaults for `userAccount` and `awardList`, which the games need and the response may lack.
      const { userAccount, awardList } = response.data ?? {}
      return {
        ...response,
        data: response.data && { ...response.data, userAccount: userAccount ?? {}, awardList: awardList ?? [] },
      }
    } catch (error) {
      const { code } = (error ?? {}) as { code?: string }
      activeStatus.value = code === '050483' ? 'null' : code === '130046' ? 'no-start' : ''
      throw error
    }
  })
  // Reloads the lottery at midnight, since shoppers get new draws each day.
  useNewDay(record.reload)
  const pageData = computed(() => record.data)
  const status = computed(() => pageData.value?.status ?? 0)
  const isLoggedIn = computed(() => login.isLoggedIn)
  const needLogin = useLoginGate()

  const awardData = shallowRef<LotteryAward>()
  const prizePopShow = ref(false)

  const waitForAnimation = useDrawAnimation()
  const { run: lottery } = useAction(async () => {
    if (isPlaying.value || needLogin()) return
    const current = pageData.value
    if (!current || status.value !== hermesStatuses.running) return
    const refusal = drawRefusalOf(current) ?? findRefusal?.(current)
    if (refusal) return showLotteryDialog(refusal)
    const isPointExchange = await chooseDrawPayment(current)
    if (isPointExchange === undefined) return
    isPlaying.value = true
    const { data: award } = await sendDraw({ hermesId: hermesId.value!, isPointExchange }).catch((error) => {
      isPlaying.value = false
      void record.reload() // the last draw may have been used on another phone
      throw error
    })
    awardData.value = award
    void showDraw(award)
  })
  async function showDraw(award: LotteryAward) {
    await waitForAnimation(playAnimation?.(award), drawResultOf(award).join('，'))
    isPlaying.value = false
    void record.reload()
    if (isWithoutPrize(award)) showNoPrize(award, lottery)
    else prizePopShow.value = true
  }

  return reactive({
    record,
    pageData,
    status,
    hermesId,
    activeStatus,
    isLoggedIn,
    isPlaying,
    awardData,
    prizePopShow,
    lottery,
    needLogin,
  })
}

/**
 * Returns the number of draws left and its unit. Draws paid with points are counted only when no free draws are left.
 */
export function drawsLeft({ userAccount }: LotteryActivity, freeUnit: string, pointsUnit: string) {
  const { lotteryNum, pointExchangeNum } = userAccount ?? {}
  const unit = !lotteryNum && pointExchangeNum ? pointsUnit : freeUnit
  return { count: lotteryNum || pointExchangeNum || 0, unit }
}
