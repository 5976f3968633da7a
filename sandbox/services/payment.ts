import type { PayGateway, PayResult } from '@/api/payment'
import { html } from 'hono/html'
import { emojiPicture } from '../pictures/addresses'
import { needsLogin, refuse, services, type Call } from '../service'
import {
  addPayment,
  deadlineOf,
  dueOf,
  orderOf,
  orderStatus,
  paymentOf,
  payOrder,
  storeOf,
  timeText,
  type Member,
  type Order,
  type Payment,
} from '../world'

const channels = [
  { payChannel: 'wxpay', paymentThirdparty: '微信支付', paymentConfigId: 1, paymentLogoUrl: emojiPicture('💬') },
  {
    payChannel: 'alipay',
    paymentThirdparty: '支付宝',
    paymentConfigId: 2,
    paymentLogoUrl: emojiPicture('💳'),
    payDesc: '推荐',
  },
]

function ownOrder(code: unknown, { id }: Member): Order {
  const order = orderOf(code)
  // Whether the code is somebody else's is nobody's business.
  if (order?.memberId !== id) throw refuse('订单不存在')
  return order
}

function gateway({ orderCode }: Call['body'], member: Member): PayGateway {
  const order = ownOrder(orderCode, member)
  if (order.status === orderStatus.cancelled) throw refuse('订单已取消，请重新下单')
  return {
    payGatewayList: channels,
    // Nothing due: the cashier leads on to the result.
    orderAmount: dueOf(order) / 100,
    countDownEndTimeStr: timeText(deadlineOf(order)),
  }
}

const payPage = '/payment-web/cashier'
const notice = '/payment-web/notice'

function pay({ orderCode, paymentConfigId, returnUrl }: Call['body'], member: Member, origin: string): PayResult {
  const order = ownOrder(orderCode, member)
  const amount = dueOf(order)
  if (!amount) throw refuse('订单状态已变化，请在“我的订单”中查看')
  const channel = channels.find((channel) => channel.paymentConfigId === Number(paymentConfigId))
  if (!channel) throw refuse('请选择支付方式')
  const { payChannel, paymentThirdparty } = channel
  const payment = addPayment({ orderCode: order.code, memberId: member.id, amount, channel: paymentThirdparty })
  const page = `${origin}${payPage}?${new URLSearchParams({ payment: payment.id, key: payment.key, back: returnUrl ?? '' })}`
  const info = {
    cusid: '55029005311000X',
    appid: '00182840',
    orgid: '55029005311000X',
    version: '12',
    trxamt: String(amount),
    reqsn: payment.id,
    body: `${storeOf(order.storeId)!.name}订单`,
    randomstr: payment.id.slice(1, 13),
    paytype: payChannel === 'wxpay' ? 'W06' : 'A02',
    signtype: 'RSA',
    sign: payment.key,
    validtime: '30',
    innerappid: '',
    notify_url: origin + notice,
  }
  return {
    paymentAmount: amount / 100,
    orderAmount: amount / 100,
    paymentThirdparty,
    payDiscount: 0,
    orderCodeInner: payment.id,
    paymentMessage: {
      od: page,
      mweb_url: page,
      data: JSON.stringify({ miniprogramPayInfo_VSP: info }),
    },
  }
}

/** The provider's word on a payment counts once. Money for an order that has ended meanwhile goes back. */
function finish(payment: Payment, outcome: Payment['outcome']) {
  if (payment.outcome === 'success') return
  const order = orderOf(payment.orderCode)
  const isOpen = order && dueOf(order) === payment.amount
  payment.outcome = outcome === 'success' && !isOpen ? 'fail' : outcome
  if (payment.outcome === 'success') payOrder(order!)
}

function provenPayment(id: unknown, key: unknown) {
  const payment = paymentOf(id)
  if (payment?.key !== key) throw refuse('支付请求已失效')
  return payment!
}

/** Back to where the app wanted to be, if that is ours. */
function wayBack(address: unknown, origin: string) {
  const back = URL.parse(String(address ?? ''), origin)
  return back?.origin === origin ? back.href : `${origin}/`
}

const payPageOf = (payment: Payment, back: string) =>
  html`<!doctype html>
    <html lang="zh-CN">
      <head>
        <meta charset="UTF-8" />
        <meta name="viewport" content="width=device-width, initial-scale=1" />
        <title>${payment.channel}</title>
        <style>
          body {
            margin: 0 auto;
            max-width: 480px;
            padding: 64px 24px;
            box-sizing: border-box;
            color: #262626;
            font:
              16px/1.6 system-ui,
              'PingFang SC',
              'Noto Sans CJK SC',
              sans-serif;
            text-align: center;
          }
          strong {
            display: block;
            margin: 8px 0 48px;
            font-size: 40px;
          }
          button {
            display: block;
            width: 100%;
            min-height: 48px;
            margin-top: 12px;
            border: 1px solid #ddd;
            border-radius: 24px;
            background: #fff;
            color: inherit;
            font: inherit;
          }
          button:first-of-type {
            border-color: #f00;
            background: #f00;
            color: #fff;
          }
        </style>
      </head>
      <body>
        ${payment.channel} · 模拟收银台
        <strong>¥${(payment.amount / 100).toFixed(2)}</strong>
        <form method="post">
          <input type="hidden" name="payment" value="${payment.id}" />
          <input type="hidden" name="key" value="${payment.key}" />
          <input type="hidden" name="back" value="${back}" />
          <button name="outcome" value="success">确认支付</button>
          <button name="outcome" value="cancel">取消支付</button>
          <button name="outcome" value="fail">支付失败</button>
        </form>
      </body>
    </html>`

const outcomes = ['success', 'cancel', 'fail'] as const

export default services({
  'POST /frontier-trade-web/frontapi/cashier/gateway/get': needsLogin(({ body, member }) => gateway(body, member)),
  'POST /frontier-trade-web/frontapi/cashier/pay/add': needsLogin(({ body, member, origin }) =>
    pay(body, member, origin),
  ),
  // 1 nothing has come yet, 2 paid. Only the payment that is asked for counts, and only for its own order.
  'POST /frontier-trade-web/frontapi/cashier/result/get': needsLogin(({ body, member }) => {
    const { opayOrderCode, orderCode } = readJson(body.data)
    const order = ownOrder(orderCode, member)
    const payment = paymentOf(opayOrderCode)
    const isPaid = opayOrderCode ? payment?.orderCode === order.code && payment.outcome === 'success' : !!order.paidAt
    return { payStatus: isPaid ? 2 : 1 }
  }),

  // The provider's side: its page, where the browser goes to pay, and its notice, which the app's stand-in sends.
  [`GET ${payPage}`]: async ({ query, origin }) => {
    const payment = provenPayment(query.payment, query.key)
    const page = await payPageOf(payment, wayBack(query.back, origin))
    return new Response(String(page), { headers: { 'content-type': 'text/html; charset=utf-8' } })
  },
  [`POST ${payPage}`]: ({ body, origin }) => {
    finish(
      provenPayment(body.payment, body.key),
      outcomes.find((outcome) => outcome === body.outcome),
    )
    return new Response(null, { status: 303, headers: { location: wayBack(body.back, origin) } })
  },
  [`POST ${notice}`]: ({ body }) => {
    finish(provenPayment(body.reqsn, body.sign), body.trxstatus === '0000' ? 'success' : 'fail')
  },
})

function readJson(text: unknown): Record<string, unknown> {
  try {
    return JSON.parse(String(text)).data ?? {}
  } catch {
    return {}
  }
}
