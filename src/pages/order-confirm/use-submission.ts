import { ref } from 'vue'
import { checkoutLineTypes, payTypes, submitorder, type CheckoutLine } from '@/api/checkout'
import { submitRefusals } from '@/api/codes/checkout'
import socketOrderQuery from '@/api/socket-order-query'
import { leaveField } from '@/components/form/text-field'
import { confirm, useAction } from '@/hooks'
import { hideLoading, showLoading, showToast } from '@/kit/feedback'
import { router as pageStack, usePage, useRouter } from '@/kit/pages'
import { sharerOf } from '@/shop/earning/note-sharer'
import { useCashier } from '@/shop/payment/use-cashier'
import { isRefusal } from '@/utils/failures'
import { minCache } from '@/utils/min-cache'
import type { Checkout } from './use-checkout'

/** Makes the order, one for each checkout, and leads on to its payment. */
export function useSubmission(checkout: Checkout) {
  const page = usePage()!
  const router = useRouter()
  const { goCashier } = useCashier()

  /**
   * The order's next page takes the checkout's place: back never leads to what is bought already. Until it stands, a
   * reload comes back here, and must find the order again. Who has left meanwhile and buys the same once more is asked.
   */
  async function leaveFor(orderCode?: string, orderAmount?: number) {
    checkout.countCart()
    checkout.noteOrder(orderCode)
    showLoading('加载中', true)
    const isMade = orderCode && (minCache.get('appInfo')?.orderCreateSync || !(await socketOrderQuery(orderCode))[0])
    hideLoading()
    // The next tap sends the same checkout, and finds the order if there is one by then.
    if (!isMade) return showToast({ title: '订单生成失败' })
    if (!page.isTop.value) return showToast({ title: '订单已提交，请在“我的订单”中查看' })
    await openNext(orderCode, orderAmount)
    // Who steps back before it shows anything hasn't seen the order.
    pageStack.pages.at(-1)!.on('ready', checkout.close)
  }

  async function openNext(orderCode: string, orderAmount = checkout.info?.finalAmount) {
    const isPaid = checkout.info?.payType?.payType === payTypes.onDelivery || orderAmount === 0
    if (isPaid) {
      const params = { orderCode, status: 'success', orderAmount }
      return router.replace({ name: 'OrderConfirmPaySuccess', params, given: { isSettled: true } })
    }
    minCache.set('OrderConfirmBack', null)
    return goCashier({ orderCode }, { replace: true })
  }

  /** What the shopper has still to choose at the page's beginning. */
  function missingChoice() {
    const { deliveryMode, receiveAddress } = checkout.info!
    if (checkout.isPickedUp) {
      if (!deliveryMode.estimateDate && checkout.pickup?.estimateDateTimeList?.length) return '请选择自提时间'
      if (!checkout.hasAgreedToPickup) return '请同意到店自提服务协议，否则无法提交订单'
    } else if (checkout.hasAddress && !receiveAddress) return '请选择收货地址'
  }
  const needsTime = ({ type, serviceDate }: CheckoutLine) => type === checkoutLineTypes.service && !serviceDate
  function ask(title: string, row?: Element | null) {
    showToast({ title })
    if (row) row.scrollIntoView({ block: 'center' })
    else page.scrollTo(0)
  }

  const isPasswordAsked = ref(false)
  /** The proof of the pay password: good for one order, and for one sum. */
  let sign = ''
  function submitWith(proof: string) {
    sign = proof
    void submit()
  }
  async function askAgain() {
    sign = ''
    if (await checkout.isSettled(true)) isPasswordAsked.value = checkout.ownMoney > 0
  }

  /** Further taps were meant for the button: they would type into the keyboard that opens under the finger. */
  const fingerRests = () =>
    new Promise<void>((resolve) => {
      let pause = setTimeout(end, 300)
      function tapped() {
        clearTimeout(pause)
        pause = setTimeout(end, 300)
      }
      function end() {
        removeEventListener('pointerdown', tapped, true)
        resolve()
      }
      addEventListener('pointerdown', tapped, true)
    })

  const { run: submit, isBusy } = useAction(async () => {
    leaveField()
    // Before a checkout that is read anew takes the tick away.
    if (checkout.isDepositKept && checkout.hasDepositTerms && !checkout.hasAgreedToDeposit)
      return showToast({ title: '请同意支付定金协议，否则无法提交订单' })
    if (checkout.isAtStation && !checkout.info!.receiveAddress) {
      const question = { content: '请选择提货人', confirmText: '去选择', showCancelButton: false }
      return (await confirm(question)) && checkout.choosePerson()
    }
    if (!(await checkout.isSettled())) return
    const missing = missingChoice()
    if (missing) return ask(missing)
    if (checkout.stores.some(({ mpList }) => mpList.some(needsTime)))
      return ask('请选择服务时间', page.scroller.value?.querySelector('[data-untimed]'))

    if (checkout.ownMoney && !sign) {
      await fingerRests()
      return void (isPasswordAsked.value = true)
    }

    showLoading('加载中', true)
    try {
      const sharer = sharerOf(checkout.info!.mpList.map(({ storeMpId }) => storeMpId))
      const { data } = await checkout.placeOrder((sessionId) => submitorder({ sessionId, sign, ...sharer }))
      // An order whose code isn't told: asked for once more, its checkout leads on with it.
      if (!data?.orderCode) return void ((await checkout.isSettled(true)) && showToast({ title: '订单生成失败' }))
      checkout.track('order_submit', data.orderCode)
      await leaveFor(data.orderCode, data.orderAmount)
    } catch (error) {
      // Whether it has arrived is unknown: the next tap sends the same checkout, and the next checkout asks.
      if (!isRefusal(error)) throw error
      if (String(error.code) === submitRefusals.passwordUnproven) return await askAgain()
      checkout.heed(error)
    } finally {
      hideLoading()
    }
  })

  return { submit, isBusy, isPasswordAsked, submitWith, leaveFor }
}
