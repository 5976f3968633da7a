import { guidActivityPlatform } from '@/utils/platform'
import { minRequest } from '@/utils/request/min-request'
import type { LoginApiInfo, LoginResult } from './login-info'
import type { Encrypted, ItemPaging } from './types'

export interface PasswordLogin extends LoginApiInfo {
  mobile: Encrypted
  password: Encrypted
  /** Proof of a solved image captcha; the server asks for one with code "010149". */
  captchaVerification?: string
}

export interface CaptchasLogin extends LoginApiInfo {
  captchas: string
  mobile: Encrypted
  parentMakerNum?: string
  captchaVerification?: string
}

export interface OutsideLogin extends LoginApiInfo {
  openId?: string
  code?: string
  headImgUrl?: string
  nickname?: string
  /** 1 = the phone app. */
  platformType?: number
}

export interface AppletLogin extends LoginApiInfo {
  appId: string
  code: string
  iv: string
  encryptedData: string
  headImgUrl?: string
  nickname?: string
  parentMakerNum?: string
}

/** What the carrier's one-click plugin gives. */
export interface OperatorToken {
  accessCode: string
  operatorType: string
  appType: string
}

export interface LoginType {
  name: string
  /** 10 = the carrier's one-click login. */
  type: number
}

export interface LoginLogEntry {
  loginTypeStr: string
  loginAddress?: string
  /** Several addresses are joined by ",". */
  loginIp?: string
  /** JSON text with `loginAddress` and `Brand`, or a plain text. */
  deviceInfo?: string
}

export interface LoginLogDay {
  loginDate: string
  memberLoginLogs: LoginLogEntry[]
}

export const password = (data: PasswordLogin) =>
  minRequest.post<LoginResult>('/membra-web/frontapi/login/password/update', data)
/** Takes the plain mobile number, and only as a form. */
export const init = (data: { mobile: string; initType: 0; platformId: 3 }) =>
  minRequest.post<{ needImgCaptcha: boolean }>('/membra-web/api/user/init.do', data, { contentType: 'fd' })
/** With an SMS code. */
export const captchas = (data: CaptchasLogin) =>
  minRequest.post<LoginResult>('/membra-web/frontapi/login/captchas/update', data)
/** The ways to log in that are on offer. */
export const type = (data: { deviceType: number }) =>
  minRequest.get<LoginType[]>('/membra-web/frontapi/login/type/list', { platform: guidActivityPlatform, ...data })
export const wechatApp = (data: LoginApiInfo & { openId: string; token: string }) =>
  minRequest.post<LoginResult>('/membra-web/frontapi/login/wechat/app/update', data)
export const wechatApplet = (data: AppletLogin) =>
  minRequest.post<LoginResult>('/membra-web/frontapi/login/wechat/applet/update', data)
export const wechat = (data: LoginApiInfo) =>
  minRequest.post<LoginResult>('/membra-web/frontapi/login/wechat/update', data)
export const qq = (data: OutsideLogin) => minRequest.post<LoginResult>('/membra-web/frontapi/login/qq/update', data)
export const weibo = (data: OutsideLogin) =>
  minRequest.post<LoginResult>('/membra-web/frontapi/login/weibo/update', data)
/** With an Apple account. */
export const ios = (data: LoginApiInfo & { identityToken: string }) =>
  minRequest.post<LoginResult>('/membra-web/frontapi/login/ios/update', data)
export const IosH5 = (data: LoginApiInfo & { code: string }) =>
  minRequest.post<LoginResult>('/membra-web/frontapi/login/ios/h5/update', data)
/** Asked before the shopper has done anything: a failure only means that they type their number. */
export const operatorsMobileGet = (data: OperatorToken) =>
  minRequest.get<{ mobile: string }>('/membra-web/frontapi/login/operators/mobile/get', data, {
    hideErrorMessage: true,
  })
/** With the phone's own number, for which the operator vouches. */
export const operatorsUpdate = (data: LoginApiInfo & OperatorToken & { mobile: Encrypted }) =>
  minRequest.post<LoginResult>('/membra-web/frontapi/login/operators/update', data)
export const loginLog = (data: ItemPaging) =>
  minRequest.get<{ listObj: LoginLogDay[] }>('/membra-web/frontapi/login/log/list', data)
export const checkImageForm = (data: object) => minRequest.get('/membra-web/mobileLogin/checkImageForm.do', data)
export const logoutUpdate = () => minRequest.post('/membra-web/frontapi/login/logout/update')
