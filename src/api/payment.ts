import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { quietly } from '@/utils/request/quietly'
import { postAgain } from '@/utils/sending'
import { postRecord } from './ask'
import type { Id } from './types'

export interface PayChannel {
  /** "wxpay", "alipay", … */
  payChannel: string
  /** The name shown. */
  paymentThirdparty: string
  paymentLogoUrl?: string
  payDesc?: string
  paymentConfigId: Id
  hermesId?: Id
}

export interface PayGateway {
  payGatewayList?: PayChannel[]
  orderAmount: number
  /** Nothing: it waits as long as it takes. */
  countDownEndTimeStr?: string
}

export interface PayResult {
  paymentAmount: number
  paymentThirdparty: string
  payDiscount?: number
  /** The payment's own code, by which its outcome is asked for. */
  orderCodeInner: string
  orderAmount?: number
  /** What the payment app is opened with. */
  paymentMessage: {
    appid?: string
    timestamp?: string
    noncestr?: string
    prepayid?: string
    sign?: string
    mweb_url?: string
    od?: string
    /** JSON text. */
    data?: string
  }
}

interface GatewayQuery {
  orderCode: string
  isOverseas: number
  /** An equity card's number, together with `businessType` 2. */
  no?: string
  businessType?: number
}

interface PayRequest {
  orderCode: string
  paymentConfigId: Id
  hermesId?: Id
  orderAmount?: number | string
  openId?: string
  returnUrl?: string
  no?: string
  businessType?: number
}

/** The ways in which an order can be paid. Asked again and again: why it is refused tells the cashier, once. */
export const gateway = (data: GatewayQuery) =>
  postRecord<PayGateway>('/frontier-trade-web/frontapi/cashier/gateway/get', { activityPlatform, ...data }, quietly)
/** Starts the payment, of which only one can be paid. Why it is refused tells the cashier. */
export const pay = (data: PayRequest) =>
  postAgain<PayResult>('/frontier-trade-web/frontapi/cashier/pay/add', { activityPlatform, ...data }, quietly)
/** Asked again and again. `data` is JSON text: `data` with `opayOrderCode` and `orderCode`. Status 2 is paid. */
export const getPayOrderResult = (data: { data: string }) =>
  postRecord<{ payStatus: number }>('/frontier-trade-web/frontapi/cashier/result/get', data, quietly)
