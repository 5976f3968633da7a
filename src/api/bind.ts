import { minRequest } from '@/utils/request/min-request'
import type { OperatorToken } from './login'
import type { LoginApiInfo, LoginResult } from './login-info'
import type { Encrypted, Id } from './types'

/** Ties the outside account that has just logged in to the member. */
export interface OutsideBinding extends LoginApiInfo {
  unionLoginId: string
}

export interface MobileBinding extends OutsideBinding {
  captchas: string
  mobile: Encrypted
}

export interface WechatMobileBinding extends OutsideBinding {
  code: string
  encryptedData: string
  iv: string
}

export interface BoundAccount {
  /** 1, 2, 6 and 20 WeChat, 7 QQ, 3 Weibo, -1 e-mail. */
  oauthSourceSystem: number
}

/** Binds the outside account to a mobile number, proved by an SMS code. */
export const mobileCaptchas = (data: MobileBinding) =>
  minRequest.post<LoginResult>('/membra-web/frontapi/bind/mobile/captchas/update', data)
/** The same with the phone's own number, for which the operator vouches. */
export const mobileOperators = (data: OutsideBinding & OperatorToken & { mobile: Encrypted }) =>
  minRequest.post<LoginResult>('/membra-web/frontapi/bind/mobile/operators/update', data)
/** The same with the number that WeChat knows. */
export const mobileWechat = (data: WechatMobileBinding) =>
  minRequest.post<LoginResult>('/membra-web/frontapi/bind/mobile/wechat/update', data)
/** The outside accounts that are bound to the member. */
export const account = () => minRequest.get<BoundAccount[]>('/membra-web/frontapi/bind/account/list')
/** `unionType` is an `oauthSourceSystem`: WeChat takes one call for each of its four. */
export const accountDelete = (data: { unionType: Id }) =>
  minRequest.post('/membra-web/frontapi/bind/account/delete', data)
/** `mobile` holds the e-mail address as it was typed; `identification` proves the member, for scene 7. */
export const email = (data: { mobile: string; captchas: string; email: Encrypted; identification: string }) =>
  minRequest.post('/membra-web/frontapi/bind/email/update', data)
export const qq = (data: OutsideBinding) => minRequest.post('/membra-web/frontapi/bind/qq/update', data)
export const wechatApp = (data: OutsideBinding) => minRequest.post('/membra-web/frontapi/bind/wechat/app/update', data)
export const wechatApplet = (data: OutsideBinding) =>
  minRequest.post('/membra-web/frontapi/bind/wechat/applet/update', data)
export const wechat = (data: OutsideBinding) => minRequest.post('/membra-web/frontapi/bind/wechat/update', data)
export const weibo = (data: OutsideBinding) => minRequest.post('/membra-web/frontapi/bind/weibo/update', data)
