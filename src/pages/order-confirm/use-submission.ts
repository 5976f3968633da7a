import { ref } from 'vue'
import { submitorder } from '@/api/checkout'
import socketOrderQuery from '@/api/socket-order-query'
import { confirm, useAction } from '@/hooks'
import { hideLoading, showLoading, showToast } from '@/kit/feedback'
import { usePage, useRouter } from '@/kit/pages'
import { useCashier } from '@/shop/payment/use-cashier'
import { minCache } from '@/utils/min-cache'
import { isRefusal, type Checkout } from './use-checkout'

const serviceGoods = 37
const signRefused = '280095'

/** Makes the order, one for each checkout, and leads on to its payment. */
export function useSubmission(checkout: Checkout) {
  const page = usePage()!
  const router = useRouter()
  const { goCashier } = useCashier()

  /** The order's next page takes the checkout's place: back never leads to what is bought already. */
  async function leaveFor(orderCode?: string, orderAmount: number | undefined = checkout.info?.finalAmount) {
    minCache.delete('keptCheckout')
    checkout.countCart()
    const isReady = orderCode && (minCache.get('appInfo')?.orderCreateSync || !(await socketOrderQuery(orderCode))[0])
    if (!isReady || !page.isTop.value) showToast({ title: '订单已提交，请在“我的订单”中查看' })
    if (!isReady) return router.replace({ name: 'MyOrderList' })
    const isPaid = checkout.info?.payType?.payType === 2 || Number(orderAmount) === 0
    if (isPaid) {
      const params = { orderCode, status: 'success', orderAmount }
      return router.replace({ name: 'OrderConfirmPaySuccess', params })
    }
    minCache.set('OrderConfirmBack', null)
    return goCashier({ orderCode }, { replace: true })
  }

  function missingChoice() {
    const { deliveryMode, mpList } = checkout.info!
    const [line] = mpList
    if (checkout.isPickedUp && !deliveryMode.estimateDate) return '请选择自提时间'
    if (checkout.isPickedUp && !checkout.hasAgreedToPickup) return '请同意到店自提服务协议，否则无法提交订单'
    if (Number(line?.type) === serviceGoods && !line.serviceDate) return '请选择服务时间'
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
    await checkout.load()
    isPasswordAsked.value = checkout.ownMoney > 0
  }

  const { run: submit, isBusy } = useAction(async () => {
    // The field that is typed in may keep the focus when the button is tapped.
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    // Before a note that is still to be saved takes the tick away.
    if (checkout.isDepositKept && !checkout.hasAgreedToDeposit)
      return showToast({ title: '请同意支付定金协议，否则无法提交订单' })
    if (checkout.isAtStation && !checkout.info!.receiveAddress) {
      const question = { content: '请选择提货人', confirmText: '去选择', showCancelButton: false }
      return (await confirm(question)) && checkout.choosePerson()
    }
    if (!(await checkout.isSettled())) return
    const missing = missingChoice()
    if (missing) return showToast({ title: missing })

    if (checkout.ownMoney && !sign) return void (isPasswordAsked.value = true)

    checkout.keep()
    showLoading('加载中', true)
    try {
      const { data } = await submitorder(
        {
          sessionId: checkout.info!.sessionId!,
          sign,
          agentShareCode: minCache.get('shareCode'),
          extField1: minCache.get('makerNum'),
          extField3: minCache.get('shareUserId'),
        },
        { hideErrorMessage: true },
      )
      checkout.track('order_submit', data.orderCode)
      await leaveFor(data.orderCode, data.orderAmount)
    } catch (error) {
      // Whether it has arrived is unknown: the next tap sends the same checkout.
      if (!isRefusal(error)) throw error
      if (String(error.code) === signRefused) return await askAgain()
      checkout.refusal = { isOfSubmission: true, ...error }
    } finally {
      hideLoading()
    }
  })

  return { submit, isBusy, isPasswordAsked, submitWith, leaveFor }
}
