import type { JsonText } from '@/utils/request/json-text'
import { getRecord, getValue, postRecord } from './ask'
import type { Id } from './types'

/** Texts by code, in display order; codes that are numbers come in theirs. */
export type CodeTexts = Record<string, string>

/** The categories that the app asks for. What is chosen comes back as its code, unless another way is told here. */
export interface CodeLists {
  /** Without them no order can be cancelled. Who chooses "收货地址填错" is offered to change the address instead. */
  ORDER_CANCEL_REASON_NEW: CodeTexts
  /** The state of goods for which money alone is asked; without it that can't be asked for. */
  RETURN_GOODS_STATUS: CodeTexts
  /** The ways to send goods back, by `goodsReturnTypes`, without which no return or exchange can be asked for. */
  GODDS_RETURN_TYPE: CodeTexts
  /** Why they go back, by the return's `type`. Without them the app offers its own: `returnReasons`. */
  [reasons: `RETURN_REASON_${number}`]: CodeTexts
  /** The carriers, without which goods that go back can't be told as sent. */
  EXPRESS_CONFIG: CodeTexts
  /** What a question to the shop is about; it comes without a `type` where there are none. */
  PRODUCT_CONSULT_TYPE: CodeTexts
  /** Why an account is closed: one of them is `logoffReasons.inWords`. */
  LOG_OFF_REASON: CodeTexts
  /** The banks of makers and merchants, who can't apply without. Their names come back, not their codes. */
  BANK_NAME: CodeTexts
  /** By which incomes are filtered: `incomeKinds`. Under the `parentCode` "9_0_1" those from sharing. */
  PROCESS_TYPE: CodeTexts
}

/** The single values that the app asks for, each as a text. */
export interface Settings {
  /** Seconds until another code can be asked for. */
  captchas: JsonText<{ continuitySendTime?: number }>
  /** In which ways the app offers to share. */
  share_terminal_config: JsonText<{ APP?: ('WECHAT' | 'MOMENTS' | 'QQ' | 'URL' | 'POSTER')[] }>
  /** By how many days a buyer may put off the receipt. */
  DELAY_RECEIVE_DAYS: string
  /** On what terms an account can be closed. */
  LOG_OFF_CONDITION: JsonText<{ text: string }[]>
  /** The least that sharers can withdraw, in yuan. */
  min_cash_out: string
  /** `companyName` is "©2026", the company and its claim, with blanks between them. */
  h5Setting: JsonText<{ logo?: string; companyName?: string }>
}

/** The service that a value or a list belongs to. Their names are told apart without it, too. */
type Pool = 'agent' | 'membra' | 'oms' | 'social'

export const page = <Key extends keyof Settings>(data: { key: Key; pool?: Pool }) =>
  getValue<Settings[Key]>('/membra-web/public/page/getStringValue', data)
export const config = (data: { category: keyof CodeLists; pool?: Pool; parentCode?: Id }) =>
  getRecord<CodeTexts>('/membra-web/public/config/list', data)
/** `platformId` 3 is the app. */
export const configListMulti = <Category extends keyof CodeLists>(data: {
  categorys: Category[]
  pool?: Pool
  platformId?: 3
}) => postRecord<Partial<Record<Category, CodeTexts>>>('/membra-web/public/config/listMulti', data)
