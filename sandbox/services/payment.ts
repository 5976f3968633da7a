import type { PayGateway, PayResult } from '@/api/payment'
import { html } from 'hono/html'
import { logoPictureUrl } from '../pictures/picture-urls'
import { paymentProviderPage } from './provider-page'
import { needsLogin, defineAlternatives, refuse, defineServices, type Call } from '../service'
import {
  startPayment,
  canRenewEquityCard,
  toCents,
  paymentDeadlineOf,
  amountDueOf,
  equityCards,
  latestEquityCardGrant,
  orderByCode,
  orderStatus,
  paymentById,
  payOrder,
  storeById,
  grantEquityCard,
  equityCardGrantsOf,
  timeText,
  equityCardReceiveTypes,
  toYuan,
  type Member,
  type Order,
  type Payment,
} from '../world'

const channels = [
  {
    payChannel: 'wxpay',
    paymentThirdparty: '微信支付',
    paymentConfigId: 1,
    paymentLogoUrl: logoPictureUrl('微信', 'fresh'),
  },
  {
    payChannel: 'alipay',
    paymentThirdparty: '支付宝',
    paymentConfigId: 2,
    paymentLogoUrl: logoPictureUrl('支付宝', 'sport'),
    payDesc: '满200减5',
  },
]

/**
 * Returns the discount in cents that the payment provider gives. The provider bears it, so the shop gets the whole
 * amount.
 */
const providerDiscountOn = (amount: number, { payChannel }: (typeof channels)[number]) =>
  payChannel === 'alipay' && amount >= 20_000 ? 500 : 0

/** An order or an equity card (card that gives its owner benefits) that a member pays for. */
interface Purchase {
  code: string
  name: string
  /** Amount in cents that can be paid now. */
  due: number
  until?: number
  isPaid: boolean
  /** Reason why the purchase can't be paid any more, as a text for the member. */
  obstacle?: string
  complete: () => void
}

function orderPurchase(order: Order): Purchase {
  return {
    code: order.code,
    name: `${storeById(order.storeId)!.name}订单`,
    due: amountDueOf(order),
    until: paymentDeadlineOf(order),
    isPaid: !!order.paidAt,
    obstacle: order.status === orderStatus.cancelled ? '订单已取消，请重新下单' : undefined,
    complete: () => payOrder(order),
  }
}

/**
 * Returns the purchase of an equity card. Its code consists of the card's number, the buyer's id and a part that is
 * different for each purchase, separated by "_".
 */
function equityCardPurchase(code: string, memberId: number): Purchase | undefined {
  const [no, buyer, uniquePart] = code.split('_')
  const card = equityCards.find((card) => card.no === no && card.receiveType === equityCardReceiveTypes.bought)
  if (!card || Number(buyer) !== memberId || !uniquePart) return undefined
  const isPaid = equityCardGrantsOf(memberId).some(({ orderCode }) => orderCode === code)
  const latestGrant = latestEquityCardGrant(memberId, card.id)
  const price = toCents(card.receiveValue!)
  return {
    code,
    name: card.name,
    due: isPaid ? 0 : price,
    isPaid,
    obstacle:
      !isPaid && latestGrant && !canRenewEquityCard(card, latestGrant) ? '您已拥有该权益卡，无需重复开通' : undefined,
    complete: () => grantEquityCard(memberId, card, price, code),
  }
}

function findPurchase(code: unknown, memberId: number) {
  if (String(code).includes('_')) return equityCardPurchase(String(code), memberId)
  const order = orderByCode(code)
  return order?.memberId === memberId ? orderPurchase(order) : undefined
}

function ownPurchase(code: unknown, { id }: Member): Purchase {
  const purchase = findPurchase(code, id)
  // Another member's purchase is refused like a missing one, so that nobody learns which codes exist.
  if (!purchase) throw refuse('订单不存在')
  return purchase
}

function paymentMethodsFor({ orderCode }: Call['body'], member: Member): PayGateway {
  const { obstacle, due, until } = ownPurchase(orderCode, member)
  if (obstacle) throw refuse(obstacle)
  return {
    payGatewayList: channels,
    // If `orderAmount` is 0, the app skips the payment and opens the page with the result.
    orderAmount: toYuan(due),
    countDownEndTimeStr: until ? timeText(until) : undefined,
  }
}

const payPagePath = '/payment-web/cashier'
const paymentNoticePath = '/payment-web/notice'

function preparePayment(
  { orderCode, paymentConfigId, returnUrl }: Call['body'],
  member: Member,
  origin: string,
): PayResult {
  const { code, name, due: amount, obstacle } = ownPurchase(orderCode, member)
  if (!amount || obstacle) throw refuse('订单状态已变化，请在“我的订单”中查看')
  const channel = channels.find((channel) => channel.paymentConfigId === Number(paymentConfigId))
  if (!channel) throw refuse('请选择支付方式')
  const { payChannel, paymentThirdparty } = channel
  const discount = providerDiscountOn(amount, channel)
  const payment = startPayment({ orderCode: code, memberId: member.id, amount, discount, channel: paymentThirdparty })
  const page = `${origin}${payPagePath}?${new URLSearchParams({ payment: payment.id, key: payment.key, back: returnUrl ?? '' })}`
  const info = {
    cusid: '55029005311000X',
    appid: '00182840',
    orgid: '55029005311000X',
    version: '12',
    trxamt: String(amount - discount),
    reqsn: payment.id,
    body: name,
    randomstr: payment.id.slice(1, 13),
    paytype: payChannel === 'wxpay' ? 'W06' : 'A02',
    signtype: 'RSA',
    sign: payment.key,
    validtime: '30',
    innerappid: '',
    notify_url: origin + paymentNoticePath,
  }
  return {
    paymentAmount: toYuan(amount - discount),
    orderAmount: toYuan(amount),
    paymentThirdparty,
    payDiscount: toYuan(discount),
    orderCodeInner: payment.id,
    paymentMessage: {
      od: page,
      mweb_url: page,
      data: JSON.stringify({ miniprogramPayInfo_VSP: info }),
    },
  }
}

/**
 * Saves the outcome of a payment, as the payment provider reports it. A success counts only once. If the purchase was
 * cancelled or already paid meanwhile, the payment fails and the money goes back.
 */
function savePaymentOutcome(payment: Payment, outcome: Payment['outcome']) {
  if (payment.outcome === 'success') return
  const purchase = findPurchase(payment.orderCode, payment.memberId)
  const isOpen = purchase?.due === payment.amount && !purchase.obstacle
  payment.outcome = outcome === 'success' && !isOpen ? 'fail' : outcome
  if (payment.outcome === 'success') purchase!.complete()
}

function paymentWithKey(id: unknown, key: unknown) {
  const payment = paymentById(id)
  if (!payment || payment.key !== key) throw refuse('支付请求已失效')
  return payment
}

/**
 * Returns the URL that the browser opens after the payment. The URL of another website is replaced by the start page.
 */
function safeReturnUrl(url: unknown, origin: string) {
  const target = URL.parse(String(url ?? ''), origin)
  return target?.origin === origin ? target.href : `${origin}/`
}

const payPageResponse = (payment: Payment, returnUrl: string) =>
  paymentProviderPage(
    payment.channel,
    html`${payment.channel} · 模拟收银台
      <strong>¥${toYuan(payment.amount - payment.discount).toFixed(2)}</strong>
      <form method="post">
        <input type="hidden" name="payment" value="${payment.id}" />
        <input type="hidden" name="key" value="${payment.key}" />
        <input type="hidden" name="back" value="${returnUrl}" />
        <button name="outcome" value="success">确认支付</button>
        <button name="outcome" value="cancel">取消支付</button>
        <button name="outcome" value="fail">支付失败</button>
      </form>`,
  )

const outcomes = ['success', 'cancel', 'fail'] as const

/** Payment method that only the retailer's other apps can open. This app shows it as unavailable. */
const unionPay = { payChannel: 'unionpay', paymentThirdparty: '云闪付', paymentConfigId: 3 }
/** Payment by instalments, in the same outside app as an ordinary payment by Alipay. */
const byInstalments = { payChannel: 'alipay', paymentThirdparty: '花呗分期', paymentConfigId: 4 }

export const alternatives = defineAlternatives({
  'POST /frontier-trade-web/frontapi/cashier/gateway/get': ({ data }) => {
    data.payGatewayList = [unionPay, channels[0], byInstalments, ...channels.slice(1)]
  },
  'POST /frontier-trade-web/frontapi/cashier/pay/add': ({ data: { paymentMessage } }) => {
    const { miniprogramPayInfo_VSP: info } = JSON.parse(paymentMessage.data)
    paymentMessage.data = JSON.stringify({ miniprogramPayInfo_VSP: { ...info, body: null } })
  },
})

export default defineServices({
  'POST /frontier-trade-web/frontapi/cashier/gateway/get': needsLogin(({ body, member }) =>
    paymentMethodsFor(body, member),
  ),
  'POST /frontier-trade-web/frontapi/cashier/pay/add': needsLogin(({ body, member, origin }) =>
    preparePayment(body, member, origin),
  ),
  // Returns 2 if the purchase is paid, and 1 if not. If the request names a payment, only this payment counts, and only
  // for its own order.
  'POST /frontier-trade-web/frontapi/cashier/result/get': needsLogin(({ body, member }) => {
    const { opayOrderCode, orderCode } = readJsonData(body.data)
    const purchase = ownPurchase(orderCode, member)
    const payment = paymentById(opayOrderCode)
    const isPaid = opayOrderCode
      ? payment?.orderCode === purchase.code && payment.outcome === 'success'
      : purchase.isPaid
    return { payStatus: isPaid ? 2 : 1 }
  }),

  // Simulates the payment provider's web page for paying, and receives the payments of `src/kit/simulated-cashier.ts`.
  [`GET ${payPagePath}`]: ({ query, origin }) =>
    payPageResponse(paymentWithKey(query.payment, query.key), safeReturnUrl(query.back, origin)),
  [`POST ${payPagePath}`]: ({ body, origin }) => {
    savePaymentOutcome(
      paymentWithKey(body.payment, body.key),
      outcomes.find((outcome) => outcome === body.outcome),
    )
    return new Response(null, { status: 303, headers: { location: safeReturnUrl(body.back, origin) } })
  },
  [`POST ${paymentNoticePath}`]: ({ body }) => {
    savePaymentOutcome(paymentWithKey(body.reqsn, body.sign), body.trxstatus === '0000' ? 'success' : 'fail')
  },
})

function readJsonData(text: unknown): Record<string, unknown> {
  try {
    return JSON.parse(String(text)).data ?? {}
  } catch {
    return {}
  }
}
