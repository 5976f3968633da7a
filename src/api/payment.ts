import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { postAgain } from '@/utils/sending'
import { postRecord } from './ask'
import type { CodeOf, Id } from './types'

/** The app pays by these; other channels aren't shown as payable. */
export const payChannels = { wechat: 'wxpay', alipay: 'alipay' } as const
export const payStatuses = { paid: 2 } as const
/** What is paid for, if it is no order. */
export const payPurposes = { equityCard: 2 } as const

export interface PayChannel {
  payChannel: CodeOf<typeof payChannels>
  /** The name shown. */
  paymentThirdparty: string
  paymentLogoUrl?: string
  payDesc?: string
  /** The channel's own id: several may open the same app. */
  paymentConfigId: Id
  /** The promotion that `payDesc` tells of. */
  hermesId?: Id
}

export interface PayGateway {
  /** The first that the app can open is chosen. */
  payGatewayList: PayChannel[]
  /** What is to be paid now; 0: nothing, and the result is shown. */
  orderAmount: number
  /** Nothing: it waits as long as it takes. */
  countDownEndTimeStr?: string
}

export interface PayResult {
  /** What the shopper pays, after the channel's own `payDiscount`, which is in yuan. */
  paymentAmount: number
  paymentThirdparty: string
  payDiscount?: number
  /** The payment's own code, by which its outcome is asked for. */
  orderCodeInner: string
  orderAmount?: number
  paymentMessage: {
    appid?: string
    timestamp?: string
    noncestr?: string
    prepayid?: string
    sign?: string
    mweb_url?: string
    od?: string
    /** JSON text: the provider's order, with which the payment app is opened. The rest is for other apps of the shop. */
    data: string
  }
}

interface Purchase {
  /** Of an equity card its number, the member's id and a text that no other purchase has, joined by "_". */
  orderCode: string
  /** Only an equity card's number. */
  no?: string
  businessType?: CodeOf<typeof payPurposes>
}

interface PayRequest extends Purchase {
  paymentConfigId: Id
  hermesId?: Id
  /** What the cashier has shown: the order says what is due now. */
  orderAmount?: number | string
  openId?: string
  returnUrl?: string
}

/** The ways in which an order can be paid. Asked again and again: why it is refused tells the cashier, once. */
export const gateway = (data: Purchase & { isOverseas: number }) =>
  postRecord<PayGateway>('/frontier-trade-web/frontapi/cashier/gateway/get', { activityPlatform, ...data })
/** Starts the payment, of which only one can be paid. Why it is refused tells the cashier. */
export const pay = (data: PayRequest) =>
  postAgain<PayResult>('/frontier-trade-web/frontapi/cashier/pay/add', { activityPlatform, ...data })
/**
 * Asked again and again. `data` is JSON text: `{data: {opayOrderCode, orderCode}}`, the first of them a payment's
 * `orderCodeInner`. Without it, whether the order is paid at all.
 */
export const getPayOrderResult = (data: { data: string }) =>
  postRecord<{ payStatus: CodeOf<typeof payStatuses> }>('/frontier-trade-web/frontapi/cashier/result/get', data)
