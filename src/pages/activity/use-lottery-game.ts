import { computed, reactive, ref, shallowRef } from 'vue'
import { hermesStatuses } from '@/api/codes/promotion'
import { lotteryGet, lotteryPost, type LotteryActivity, type LotteryAward, type LotteryQuery } from '@/api/lottery'
import { useAction, useLoginGate, useNewDay, useRecord, type ShownRecord } from '@/hooks'
import { usePage, useRoute, type PageParams } from '@/kit/pages'
import { isMiss, notify, payFor, refusalOf, tellMiss } from '@/shop/lottery/draw'
import { whenShown } from '@/shop/lottery/show-draw'
import { useLoginStore } from '@/store/modules/login'

interface Options {
  /** What this game asks beside the others. */
  query?: Partial<LotteryQuery>
  /** A game's own reason against a draw. */
  refuse?: (lottery: LotteryActivity) => string | undefined
  send?: typeof lotteryPost
  /** Shows the draw. The shopper learns the result when it has ended. */
  play?: (award: LotteryAward) => unknown
}

export type LotteryGame = ReturnType<typeof useLotteryGame>

/** What all games share: the lottery, and one draw at a time. */
export function useLotteryGame({ query, refuse, send = lotteryPost, play }: Options = {}) {
  const page = usePage()!
  const login = useLoginStore()

  /** Without one in the address, the current lottery. */
  const hermesId = ref(useRoute<PageParams['ActivityLuckyTurntable']>().value.hermesId)
  /** There is no such lottery, or it hasn't been opened yet. */
  const activeStatus = ref<'' | 'null' | 'no-start'>('')

  /** Points and winners that are fresh would tell what the shopper is still scratching for. */
  let isPlaying = false
  const record: ShownRecord<LotteryActivity> = useRecord<LotteryActivity>(async () => {
    if (isPlaying) return { data: record.data }
    try {
      const winners = { winningListPage: 1, winningListLimit: 1000 }
      const reply = await lotteryGet({ hermesId: hermesId.value, ...winners, ...query })
      hermesId.value ??= reply.data?.hermesId
      activeStatus.value = ''
      // The games draw their pages around these two.
      const { userAccount, awardList } = reply.data ?? {}
      return {
        ...reply,
        data: reply.data && { ...reply.data, userAccount: userAccount ?? {}, awardList: awardList ?? [] },
      }
    } catch (error) {
      const { code } = (error ?? {}) as { code?: string }
      activeStatus.value = code === '050483' ? 'null' : code === '130046' ? 'no-start' : ''
      throw error
    }
  })
  // Each day has its own chances.
  useNewDay(record.reload)
  const pageData = computed(() => record.data)
  const status = computed(() => pageData.value?.status ?? 0)
  const isLoggedIn = computed(() => login.isLoggedIn)
  const needLogin = useLoginGate()

  const awardData = shallowRef<LotteryAward>()
  const prizePopShow = ref(false)

  const { run: lottery, isBusy } = useAction(async () => {
    if (needLogin()) return
    const current = pageData.value
    if (!current || status.value !== hermesStatuses.running) return
    const refusal = refusalOf(current) ?? refuse?.(current)
    if (refusal) return notify(refusal)
    const isPointExchange = await payFor(current)
    if (isPointExchange === undefined) return
    isPlaying = true
    const { data: award } = await send({ hermesId: hermesId.value!, isPointExchange }).catch((error) => {
      isPlaying = false
      void record.reload() // the last chance may have been taken on another phone
      throw error
    })
    awardData.value = award
    await play?.(award)
    await whenShown(page)
    isPlaying = false
    void record.reload()
    if (isMiss(award)) tellMiss(award, lottery)
    else prizePopShow.value = true
  })

  return reactive({
    record,
    pageData,
    status,
    hermesId,
    activeStatus,
    isLoggedIn,
    isBusy,
    awardData,
    prizePopShow,
    lottery,
    needLogin,
  })
}

/** Free draws are counted before those for points. */
export function drawsLeft({ userAccount }: LotteryActivity, freeUnit: string, pointsUnit: string) {
  const { lotteryNum, pointExchangeNum } = userAccount ?? {}
  const unit = !lotteryNum && pointExchangeNum ? pointsUnit : freeUnit
  return { count: lotteryNum || pointExchangeNum || 0, unit }
}
