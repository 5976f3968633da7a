import { ref } from 'vue'
import { checkoutLineTypes, payTypes, submitorder, type CheckoutLine } from '@/api/checkout'
import { submitRefusals } from '@/api/codes/checkout'
import socketOrderQuery from '@/api/socket-order-query'
import { blurFocusedField } from '@/components/form/text-field'
import { confirm, useAction, useLoadingMask } from '@/hooks'
import { showToast } from '@/kit/feedback'
import { router as pageStack, usePage, useRouter } from '@/kit/pages'
import { sharerOfGoods } from '@/shop/earning/sharers'
import { useCashier } from '@/shop/payment/use-cashier'
import { isRefusal } from '@/utils/failures'
import { minCache } from '@/utils/min-cache'
import type { Checkout } from './use-checkout'

/** Places the order, once for each checkout, and opens the payment. */
export function useSubmission(checkout: Checkout) {
  const page = usePage()!
  const router = useRouter()
  const { goCashier } = useCashier()
  const runWithLoadingMask = useLoadingMask()

  /**
   * Replaces the checkout by the order's next page, so that the back button doesn't return to goods that were already
   * bought. The order is remembered until that page has loaded.
   */
  async function continueWithOrder(orderCode?: string, orderAmount?: number) {
    checkout.saveOrderUntilShown(orderCode)
    const isCreated =
      orderCode &&
      (minCache.get('appInfo')?.orderCreateSync ||
        !(await runWithLoadingMask('加载中', () => socketOrderQuery(orderCode)))[0])
    // The next tap submits the same checkout again, and finds the order if it exists by then.
    if (!isCreated) return showToast({ title: '订单生成失败' })
    if (!page.isTop.value) return showToast({ title: '订单已提交，请在“我的订单”中查看' })
    await openResultOrCashier(orderCode, orderAmount)
    // The order is forgotten only when the next page has loaded, since a shopper who steps back earlier hasn't seen the
    // order.
    pageStack.pages.at(-1)!.on('ready', checkout.forgetThisCheckout)
  }

  async function openResultOrCashier(orderCode: string, orderAmount = checkout.info?.finalAmount) {
    const isPaid = checkout.info?.payType?.payType === payTypes.onDelivery || orderAmount === 0
    if (isPaid) {
      const params = { orderCode, status: 'success', orderAmount }
      return router.replace({ name: 'OrderConfirmPaySuccess', params, given: { isSettled: true } })
    }
    minCache.set('OrderConfirmBack', null)
    return goCashier({ orderCode }, { replace: true })
  }

  /** Returns the message for a choice that is missing at the top of the page, or `undefined` if nothing is missing. */
  function missingChoiceMessage() {
    const { deliveryMode, receiveAddress } = checkout.info!
    if (checkout.isPickedUp) {
      if (!deliveryMode.estimateDate && checkout.pickup?.estimateDateTimeList?.length) return '请选择自提时间'
      if (!checkout.hasAgreedToPickup) return '请同意到店自提服务协议，否则无法提交订单'
    } else if (checkout.needsAddress && !receiveAddress) return '请选择收货地址'
  }
  const needsServiceTime = ({ type, serviceDate }: CheckoutLine) => type === checkoutLineTypes.service && !serviceDate
  function showToastAndScroll(title: string, row?: Element | null) {
    showToast({ title })
    if (row) row.scrollIntoView({ block: 'center' })
    else page.scrollTo(0)
  }

  const isPasswordPopupOpen = ref(false)
  /** Proof that the shopper has entered the pay password. It is valid for one order and for one sum. */
  let sign = ''
  function submitWithProof(proof: string) {
    sign = proof
    void submit()
  }
  async function askPasswordAgain() {
    sign = ''
    if (await checkout.ensureReadyToOrder(true)) isPasswordPopupOpen.value = checkout.ownAccountTotal > 0
  }

  /**
   * Resolves when the finger has rested for 300 ms. The password's keyboard opens under the finger, where further taps
   * on the button would enter digits.
   */
  const waitUntilFingerRests = () =>
    new Promise<void>((resolve) => {
      let timer = setTimeout(finish, 300)
      function restartTimer() {
        clearTimeout(timer)
        timer = setTimeout(finish, 300)
      }
      function finish() {
        removeEventListener('pointerdown', restartTimer, true)
        resolve()
      }
      addEventListener('pointerdown', restartTimer, true)
    })

  async function sendOrder() {
    try {
      const sharer = sharerOfGoods(checkout.info!.mpList.map(({ storeMpId }) => storeMpId))
      const { data } = await checkout.placeOrder((sessionId) => submitorder({ sessionId, sign, ...sharer }))
      checkout.updateCart()
      // The response has no order code. A reload of the same checkout finds the order if it exists, and opens its
      // payment.
      if (!data?.orderCode)
        return void ((await checkout.ensureReadyToOrder(true)) && showToast({ title: '订单生成失败' }))
      checkout.trackEvent('order_submit', data.orderCode)
      await continueWithOrder(data.orderCode, data.orderAmount)
    } catch (error) {
      // The order may have been placed, although its response was lost. The next tap submits the same checkout again.
      if (!isRefusal(error)) throw error
      if (String(error.code) === submitRefusals.passwordUnproven) return await askPasswordAgain()
      checkout.handleError(error)
    }
  }

  const { run: submit, isBusy } = useAction(async () => {
    blurFocusedField()
    // The consent is checked first, since a reload of the checkout resets it.
    if (checkout.isDepositNonRefundable && checkout.hasDepositTerms && !checkout.hasAgreedToDeposit)
      return showToast({ title: '请同意支付定金协议，否则无法提交订单' })
    if (checkout.isAtStation && !checkout.info!.receiveAddress) {
      const dialog = { content: '请选择提货人', confirmText: '去选择', showCancelButton: false }
      return (await confirm(dialog)) && checkout.choosePerson()
    }
    if (!(await checkout.ensureReadyToOrder())) return
    const message = missingChoiceMessage()
    if (message) return showToastAndScroll(message)
    if (checkout.stores.some(({ mpList }) => mpList.some(needsServiceTime)))
      return showToastAndScroll('请选择服务时间', page.scroller.value?.querySelector('[data-untimed]'))
    if (checkout.stores.some(checkout.lacksInvoiceAddress))
      return showToastAndScroll('请选择收票地址', page.scroller.value?.querySelector('[data-unaddressed]'))

    if (checkout.ownAccountTotal && !sign) {
      await waitUntilFingerRests()
      return void (isPasswordPopupOpen.value = true)
    }

    await runWithLoadingMask('加载中', sendOrder)
  })

  return { submit, isBusy, isPasswordPopupOpen, submitWithProof, continueWithOrder }
}
