import { computed, reactive } from 'vue'
import { couponCentreList, couponHelpListCount, receiveCoupon, receiveTypes, type Coupon } from '@/api/coupon'
import type { Id } from '@/api/types'
import { ensureLoggedIn, usePagedList } from '@/hooks'
import { showToast } from '@/kit/feedback'
import { router } from '@/kit/pages'
import { showTapError } from '@/utils/failed-tap'
import { logUnlessRefused } from '@/utils/failures'
import { minCache } from '@/utils/min-cache'
import { hasRandomAmount } from './use-coupon-type'

/** A coupon's state after it was received. `won` is its random amount, which a popup shows. */
type ReceivedCoupon = Partial<Pick<Coupon, 'isReceive' | 'canReceive'>> & { won?: Coupon['faceValue'] }

/**
 * Coupons that are being received, by the login and the id that was passed to `receiveCouponOnce`. All pages share
 * them, since a second request would spend points twice.
 */
const receiving = new Map<string, ReturnType<typeof receiveCoupon>>()

const tooFewPointsCode = '010118'

interface MessageOptions {
  /** Whether the caller shows a random amount in a popup, so that no other message is needed. */
  hasPopup?: boolean
  /** Whether the coupon is received without any message, since the shopper hasn't asked for it. */
  isQuiet?: boolean
  /** The coupon's `hermesId`, if the coupon is received by another id, as in blocks of retailer-made pages. */
  promotionId?: Id
}

/**
 * Receives a coupon, or exchanges points for it. Returns the coupon's new state, with the random amount for the popup
 * as `won`, or `undefined` if the coupon couldn't be received. If the coupon is already being received, waits for that
 * request, whose success isn't shown again.
 */
export async function receiveCouponOnce(
  hermesId: Id,
  receiveType?: Coupon['receiveType'],
  { hasPopup, isQuiet, promotionId }: MessageOptions = {},
): Promise<ReceivedCoupon | undefined> {
  if (!(await ensureLoggedIn())) return
  const key = `${minCache.get('ut')} ${hermesId}`
  const earlierRequest = receiving.get(key)
  const request = earlierRequest ?? receiveCoupon({ id: hermesId }, promotionId)
  receiving.set(key, request)
  const page = router.pages.at(-1)
  try {
    const { data } = await request
    if (earlierRequest) return data
    // On a fast network, the response may arrive before the second tap of a double tap, so taps are ignored for another
    // 0.6 seconds.
    setTimeout(() => receiving.delete(key), 600)
    // The page on top may have loaded before the coupon was received, and shows the old number of points.
    if (!isQuiet && router.pages.at(-1) !== page) router.pages.at(-1)!.emit('outdated')
    const won = hasPopup ? data?.faceValue : undefined
    if (!isQuiet && won === undefined)
      showToast({ title: receiveType === receiveTypes.forPoints ? '兑换成功' : '领取成功' })
    return { ...data, won }
  } catch (error) {
    receiving.delete(key)
    if (isQuiet) logUnlessRefused('coupon', error)
    else if ((error as { code?: unknown })?.code === tooFewPointsCode) showToast({ title: '积分不足 无法兑换' })
    else showTapError(error)
  }
}

/** Loads the coupons that can be received now. A `receiveType` limits them to those that are received in this way. */
export function useCoupon(receiveType?: Coupon['receiveType']) {
  const state = reactive({ helpNum: 0, isHelpCountLoaded: false })
  const list = usePagedList<Coupon>(
    async (page, limit) => {
      if (page === 1) void loadHelpCount()
      const { data } = await couponCentreList({ limit, page, receiveType })
      return data.map((coupon) => ({
        ...coupon,
        receiveType: coupon.receiveType || receiveType,
        isSupportGive: 0,
      }))
    },
    { key: 'hermesId' },
  )

  const noticeList = computed(() => (state.helpNum ? `你有${state.helpNum}个助力优惠券正在进行中` : ''))
  async function loadHelpCount() {
    try {
      state.helpNum = (await couponHelpListCount()).data
    } catch (error) {
      logUnlessRefused('coupon helps', error)
    }
    state.isHelpCountLoaded = true
  }

  async function getCoupons(offer: Coupon) {
    const { hermesId } = offer
    const received = await receiveCouponOnce(hermesId, receiveType || offer.receiveType, {
      hasPopup: hasRandomAmount(offer),
    })
    const { isReceive, canReceive } = received ?? {}
    const coupon = list.items.find((coupon) => coupon.hermesId === hermesId)
    const hasNewState = coupon && canReceive !== undefined
    if (hasNewState) Object.assign(coupon, { isReceive, canReceive })
    // Reloads the list if the coupon's new state is unknown, or if an earlier request is still on its way, whose
    // response would bring back the old state.
    if (!hasNewState || list.state === 'loading') void list.reload()
    return received
  }

  return {
    list,
    coupons: computed(() => list.items),
    state,
    noticeList,
    fetchData: list.loadMore,
    getCoupons,
  }
}
