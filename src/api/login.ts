import { encryptFields } from '@/utils/encrypt-field'
import { hasLoginEnded } from '@/utils/failures'
import { guidActivityPlatform } from '@/utils/platform'
import type { JsonText } from '@/utils/request/json-text'
import { postAgain, sendAgain, sendProven } from '@/utils/sending'
import { getList, getRecord, getValue, postRecord } from './ask'
import { postLogin, type LoginApiInfo } from './login-info'
import type { CodeOf, ItemPaging } from './types'

/** Numbers and passwords are sent encrypted. */
interface PasswordLogin extends LoginApiInfo {
  mobile: string
  password: string
  /** Proof of a solved image captcha; the server asks for one with code "010149". */
  captchaVerification?: string
}

export interface CaptchasLogin extends LoginApiInfo {
  captchas: string
  mobile: string
  parentMakerNum?: string
  captchaVerification?: string
}

export const loginPlatforms = { app: 1, phoneBrowser: 3 } as const

/** What the provider has given. `code` proves whose account it is; `openId` alone could be anybody's, and comes from phones only. */
export interface OutsideLogin extends LoginApiInfo {
  openId?: string
  code?: string
  headImgUrl?: string
  nickname?: string
  platformType?: CodeOf<typeof loginPlatforms>
}

interface AppletLogin extends LoginApiInfo {
  appId: string
  code: string
  iv: string
  encryptedData: string
  headImgUrl?: string
  nickname?: string
  parentMakerNum?: string
}

/** What the carrier's one-click plugin gives. The `accessCode` alone says whose number it is, not the `mobile` beside it. */
export interface OperatorToken {
  accessCode: string
  operatorType: string
  appType: 'Android' | 'iOS'
}

export const deviceTypes = { android: 1, ios: 2 } as const
/** Only these are told apart. The carrier's is the login by the phone's own number. */
export const loginTypes = { weibo: 7, qq: 8, carrier: 10 } as const
/** The logins by other apps' accounts are known by their names, to the letter. */
export type OutsideLoginName =
  | '微信小程序联合登录'
  | '微信公众号联合登录'
  | '微信app联合登录'
  | 'QQ联合登录'
  | '微博联合登录'
  | 'IOS联合登录'

export interface LoginType {
  name: OutsideLoginName | (string & {})
  type: CodeOf<typeof loginTypes>
}

export interface LoginLogEntry {
  loginTypeStr?: string
  /** Shown where the phone has told none. */
  loginAddress?: string
  /** Several addresses are joined by ",". */
  loginIp?: string
  /** Phones of old describe themselves in plain words. The back end spells the brand with a capital, apps don't. */
  deviceInfo?: JsonText<{ loginAddress?: string; Brand?: string; brand?: string }>
}

export interface LoginLogDay {
  loginDate?: string
  memberLoginLogs?: LoginLogEntry[]
}

const root = '/membra-web/frontapi/login'

export const password = (data: PasswordLogin) =>
  sendAgain(async () => postLogin(`${root}/password/update`, await encryptFields(data, 'mobile', 'password')))
/** Takes the plain mobile number, and only as a form. A refusal is nobody's concern: the login itself tells it, too. */
export const init = (data: { mobile: string }) =>
  postRecord<{ needImgCaptcha: boolean }>(
    '/membra-web/api/user/init.do',
    { initType: 0, platformId: 3, ...data },
    { contentType: 'fd' },
  )
/** With an SMS code. A number that is nobody's makes a new member, brought by the maker of `parentMakerNum`. */
export const captchas = (data: CaptchasLogin) =>
  sendProven({
    name: 'login',
    proof: [data.mobile, data.captchas],
    send: async () => postLogin(`${root}/captchas/update`, await encryptFields(data, 'mobile')),
    spent: '没有收到登录结果，请重新获取验证码',
  })
/** The ways to log in that are on offer, beside the number and its password or code. */
export const type = (data: { deviceType: CodeOf<typeof deviceTypes> }) =>
  getList<LoginType>(`${root}/type/list`, { platform: guidActivityPlatform, ...data })
// Where a provider's code counts once, whoever taps again gets another one.
/** `openId` and `token` are what WeChat has given the phone. The `token` proves whose account it is. */
export const wechatApp = (data: LoginApiInfo & { openId: string; token: string }) =>
  sendAgain(() => postLogin(`${root}/wechat/app/update`, data))
export const wechatApplet = (data: AppletLogin) => postLogin(`${root}/wechat/applet/update`, data)
/** What WeChat has given a web page comes along. */
export const wechat = (data: LoginApiInfo) => postLogin(`${root}/wechat/update`, data)
export const qq = (data: OutsideLogin) => sendAgain(() => postLogin(`${root}/qq/update`, data))
export const weibo = (data: OutsideLogin) => sendAgain(() => postLogin(`${root}/weibo/update`, data))
/** With an Apple account. */
export const ios = (data: LoginApiInfo & { identityToken: string }) =>
  sendAgain(() => postLogin(`${root}/ios/update`, data))
export const IosH5 = (data: LoginApiInfo & { code: string }) => postLogin(`${root}/ios/h5/update`, data)
/** The whole number. Asked before the shopper has done anything: a failure only means that they type it. */
export const operatorsMobileGet = (data: OperatorToken) =>
  getRecord<{ mobile?: string }>(`${root}/operators/mobile/get`, data)
/** With the phone's own number, for which the operator vouches. One that is nobody's makes a new member. */
export const operatorsUpdate = (data: LoginApiInfo & OperatorToken & { mobile: string }) =>
  sendAgain(async () => postLogin(`${root}/operators/update`, await encryptFields(data, 'mobile')))
/** Its pages count days, not logins. */
export const loginLog = (data: ItemPaging) => getRecord<{ listObj?: LoginLogDay[] }>(`${root}/log/list`, data)
export const checkImageForm = (data: object) => getValue('/membra-web/mobileLogin/checkImageForm.do', data)
/** Whoever leaves isn't asked to log in for it, when the login has ended already. */
export const logoutUpdate = () =>
  postAgain(`${root}/logout/update`, {}, { isAside: true }).catch((error) => {
    if (!hasLoginEnded(error)) throw error
  })
