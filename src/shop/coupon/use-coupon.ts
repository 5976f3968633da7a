import { computed, reactive } from 'vue'
import { couponCentreList, couponHelpListCount, receiveCoupon, receiveTypes, type Coupon } from '@/api/coupon'
import type { Id } from '@/api/types'
import { asMember, usePagedList } from '@/hooks'
import { showToast } from '@/kit/feedback'
import { tellFailedTap } from '@/utils/failed-tap'
import { noteFailure } from '@/utils/failures'
import { isByLuck } from './use-coupon-type'

/** By `hermesId`, wherever the coupon stands: a second request would spend points twice. */
const taking = reactive(new Map<string, 'asked' | 'answered'>())
export const isTaking = (hermesId?: Id) => taking.get(String(hermesId)) === 'asked'

const tooFewPoints = '010118'

interface Telling {
  /** A popup tells what luck gave. */
  hasPopup?: boolean
  /** The shopper hasn't asked for it. */
  isQuiet?: boolean
  /** Where the coupon on offer goes by an id of its own. */
  promotionId?: Id
}

/**
 * The one way of receiving a coupon, or of exchanging points for it. Answers with what the server has made of it, as far
 * as it says, and with what there is to show in the popup; with nothing when the coupon could not be had.
 */
export async function takeCoupon(
  hermesId: Id,
  receiveType?: Coupon['receiveType'],
  { hasPopup, isQuiet, promotionId }: Telling = {},
) {
  const key = String(hermesId)
  if (!(await asMember()) || taking.has(key)) return
  taking.set(key, 'asked')
  try {
    const { data } = await receiveCoupon({ id: hermesId }, promotionId)
    // On a quick line the answer is here before the second half of a double tap.
    taking.set(key, 'answered')
    setTimeout(() => taking.delete(key), 600)
    const won = hasPopup ? data?.faceValue : undefined
    if (!isQuiet && won === undefined)
      showToast({ title: receiveType === receiveTypes.forPoints ? '兑换成功' : '领取成功' })
    return { ...data, won }
  } catch (error) {
    taking.delete(key)
    if (isQuiet) noteFailure('coupon', error)
    else if ((error as { code?: unknown })?.code === tooFewPoints) showToast({ title: '积分不足 无法兑换' })
    else tellFailedTap(error)
  }
}

/** The coupons that can be had now, all of them or those that are had in one way. */
export function useCoupon(receiveType?: Coupon['receiveType']) {
  const state = reactive({ helpNum: 0, areHelpsKnown: false })
  const list = usePagedList<Coupon>(
    async (page, limit) => {
      if (page === 1) void loadHelps()
      const { data } = await couponCentreList({ limit, page, receiveType })
      return data.map((coupon) => ({ ...coupon, isSupportGive: 0 }))
    },
    { key: 'hermesId' },
  )

  const noticeList = computed(() => (state.helpNum ? `你有${state.helpNum}个助力优惠券正在进行中` : ''))
  async function loadHelps() {
    try {
      state.helpNum = (await couponHelpListCount()).data
    } catch (error) {
      noteFailure('coupon helps', error)
    }
    state.areHelpsKnown = true
  }

  async function getCoupons(offer: Coupon) {
    const { hermesId } = offer
    const taken = await takeCoupon(hermesId, receiveType || offer.receiveType, { hasPopup: isByLuck(offer) })
    const { isReceive, canReceive } = taken ?? {}
    const coupon = list.items.find((coupon) => coupon.hermesId === hermesId)
    const isTold = coupon && canReceive !== undefined
    if (isTold) Object.assign(coupon, { isReceive, canReceive })
    // Nobody knows yet, others were quicker, or an older answer would take it back.
    if (!isTold || list.state === 'loading') void list.reload()
    return taken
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
