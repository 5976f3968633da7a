import type { JsonText } from '@/utils/request/json-text'
import { getRecord, getValue, postRecord } from './requests'
import type { Id } from './types'

/**
 * Texts by their codes, in the order in which the app shows them. Exception: codes that are numbers always come in
 * ascending order.
 */
export type CodeTexts = Record<string, string>

/**
 * Lists that the app requests from the services. When the shopper chooses an entry, the app sends its code, unless a
 * comment here says otherwise.
 */
export interface CodeLists {
  /**
   * Reasons for cancelling an order. Without this list, no order can be cancelled. If the shopper chooses "收货地址填错" and
   * the address can still be changed, the app offers to change it instead.
   */
  ORDER_CANCEL_REASON_NEW: CodeTexts
  /**
   * States of goods, such as received or not, for a refund without a return. Without this list, such a refund can't be
   * requested.
   */
  RETURN_GOODS_STATUS: CodeTexts
  /**
   * Ways to send goods back, by the codes of `returnShippingTypes`. Without this list, goods can't be returned or
   * exchanged.
   */
  GODDS_RETURN_TYPE: CodeTexts
  /**
   * Reasons for a return. The number is one of `returnTypes`: `RETURN_REASON_3` is for `giveBack`. Without this list,
   * the app shows its own: `defaultReturnReasons`.
   */
  [reasons: `RETURN_REASON_${number}`]: CodeTexts
  /**
   * Carriers for goods that are sent back, and for the samples that buyers of test kits send in. Without this list, the
   * member can't enter the parcel of returned goods. For a sample, the app sends the carrier's name, not its code.
   */
  EXPRESS_CONFIG: CodeTexts
  /** Topics for a question to the shop. Without this list, the question is sent without a `type`. */
  PRODUCT_CONSULT_TYPE: CodeTexts
  /**
   * Reasons for closing an account. The code `logoffReasons.inWords` lets members enter their own reason, which is sent
   * in place of the code. Without this list, all members enter their own reason.
   */
  LOG_OFF_REASON: CodeTexts
  /**
   * Banks from which merchants and makers choose one when they apply. Without this list, merchants and companies can't
   * apply, and other makers only with a photo of their bank card that the app can read. The app sends the bank's name,
   * not its code.
   */
  BANK_NAME: CodeTexts
  /**
   * Kinds of transactions by which a list of income can be filtered, as in `incomeKinds`. A request with the
   * `parentCode` "9_0_1" returns the kinds of income from sharing.
   */
  PROCESS_TYPE: CodeTexts
}

/** Single settings that the app requests from the services. Each value is a text. */
export interface Settings {
  /**
   * Seconds until the shopper can request another verification code. Some pages ignore this setting and always wait 60
   * seconds, such as the one for the login code.
   */
  captchas: JsonText<{ continuitySendTime?: number }>
  /** Ways to share that the app offers. Without this setting, there are none. */
  share_terminal_config: JsonText<{ APP?: ('WECHAT' | 'MOMENTS' | 'QQ' | 'URL' | 'POSTER')[] }>
  /** Number of days by which a buyer can postpone the confirmation of receipt. */
  DELAY_RECEIVE_DAYS: string
  /** Conditions for closing an account. */
  LOG_OFF_CONDITION: JsonText<{ text: string }[]>
  /** Minimum amount of a withdrawal from the income from sharing, in yuan. */
  min_cash_out: string
  /**
   * Logo and text for the page about the app. `companyName` consists of "©2026", the company's name and its slogan,
   * separated by spaces.
   */
  h5Setting: JsonText<{ logo?: string; companyName?: string }>
}

/**
 * Service that a setting or a list belongs to. Requests can leave it out, since the names of settings and lists are
 * unique across all services.
 */
type Pool = 'agent' | 'membra' | 'oms' | 'social'

export const page = <Key extends keyof Settings>(data: { key: Key; pool?: Pool }) =>
  getValue<Settings[Key]>('/membra-web/public/page/getStringValue', data)
export const config = (data: { category: keyof CodeLists; pool?: Pool; parentCode?: Id }) =>
  getRecord<CodeTexts>('/membra-web/public/config/list', data)
/**
 * Returns several lists of texts at once, such as reasons for a return. In this request, `platformId` 3 stands for the
 * app, unlike in `platForm`.
 */
export const configListMulti = <Category extends keyof CodeLists>(data: {
  categorys: Category[]
  pool?: Pool
  platformId?: 3
}) => postRecord<Partial<Record<Category, CodeTexts>>>('/membra-web/public/config/listMulti', data)
