import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { postWithRetry } from '@/utils/sending'
import { postRecord } from './requests'
import type { CodeOf, Id } from './types'

/** Payment channels that the app can open. Other channels can't be chosen. */
export const payChannels = { wechat: 'wxpay', alipay: 'alipay' } as const
export const payStatuses = { paid: 2 } as const
/** Things other than orders that can be paid for. */
export const payPurposes = { equityCard: 2 } as const

export interface PayChannel {
  payChannel: CodeOf<typeof payChannels>
  /** Name of the payment channel, as shown to the buyer. */
  paymentThirdparty: string
  paymentLogoUrl?: string
  payDesc?: string
  /** Id of the payment channel. Several channels may open the same payment app. */
  paymentConfigId: Id
  /** Id of the promotion that `payDesc` describes. */
  hermesId?: Id
}

export interface PayGateway {
  /** Payment channels on offer. The app preselects the first channel that it can open. */
  payGatewayList: PayChannel[]
  /** Amount to be paid now. 0 means that nothing has to be paid, and the app shows the result. */
  orderAmount: number
  /** Latest time for the payment. Missing if there is no limit. */
  countDownEndTimeStr?: string
}

export interface PayResult {
  /** Amount that the buyer pays after the payment channel's discount. */
  paymentAmount: number
  paymentThirdparty: string
  /** Discount of the payment channel in yuan. `paymentAmount` already takes it into account. */
  payDiscount?: number
  /** Code of this payment, with which the app requests its result. */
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
    /**
     * Data from the payment provider as JSON text, with which the app opens the payment app. The other fields of
     * `paymentMessage` are for other apps of the shop.
     */
    data: string
  }
}

interface Purchase {
  /**
   * Code of the order. For an equity card, the code consists of the card's number, the member's id and a text that is
   * unique to this purchase, joined by "_".
   */
  orderCode: string
  /** Number of the equity card. Missing for orders. */
  no?: string
  businessType?: CodeOf<typeof payPurposes>
}

interface PayRequest extends Purchase {
  paymentConfigId: Id
  hermesId?: Id
  /**
   * Amount that the payment page has shown. The service must charge what is due for the order, whatever this field
   * says.
   */
  orderAmount?: number | string
  openId?: string
  returnUrl?: string
}

/**
 * Returns the amount that is due for an order or an equity card, and the payment channels. The app sends this request
 * every few seconds, but shows the reason for a refusal only once.
 */
export const gateway = (data: Purchase & { isOverseas: number }) =>
  postRecord<PayGateway>('/frontier-trade-web/frontapi/cashier/gateway/get', { activityPlatform, ...data })
/**
 * Starts a payment. If several payments are started for one purchase, the service must accept only one of them. The
 * payment page shows the reason for a refusal.
 */
export const pay = (data: PayRequest) =>
  postWithRetry<PayResult>('/frontier-trade-web/frontapi/cashier/pay/add', { activityPlatform, ...data })
/**
 * Returns whether a payment has arrived. The app sends this request repeatedly. `data` is JSON text: `{data:
 * {opayOrderCode, orderCode}}`. `opayOrderCode` is the `orderCodeInner` of a payment. Without an `opayOrderCode`, the
 * response says whether any payment for the purchase has arrived.
 */
export const getPayOrderResult = (data: { data: string }) =>
  postRecord<{ payStatus: CodeOf<typeof payStatuses> }>('/frontier-trade-web/frontapi/cashier/result/get', data)
