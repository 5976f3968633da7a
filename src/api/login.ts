import { encryptFields } from '@/utils/encrypt-field'
import { hasLoginExpired } from '@/utils/failures'
import { guidActivityPlatform } from '@/utils/platform'
import type { JsonText } from '@/utils/request/json-text'
import { postWithRetry, sendWithRetry, sendProven } from '@/utils/sending'
import { getList, getRecord, getValue, postRecord } from './requests'
import { postLogin, type LoginApiInfo } from './login-info'
import type { CodeOf, ItemPaging } from './types'

/** Login with a mobile number and a password. Both are sent encrypted. */
interface PasswordLogin extends LoginApiInfo {
  mobile: string
  password: string
  /**
   * Proof that the shopper has solved the puzzle: see `CaptchaPuzzle`. The server asks for this proof with the error
   * code "010149".
   */
  captchaVerification?: string
}

export interface CaptchasLogin extends LoginApiInfo {
  captchas: string
  mobile: string
  parentMakerNum?: string
  captchaVerification?: string
}

export const loginPlatforms = { app: 1, phoneBrowser: 3 } as const

/**
 * Login with another app's account. `code` proves whose account it is. `openId`, which only phones send, proves
 * nothing, since anybody could send it.
 */
export interface ProviderLoginData extends LoginApiInfo {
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

/**
 * Data from the carrier's plugin for the login with the phone's own number. The server has to derive the number from
 * `accessCode`, and must not trust the `mobile` sent beside it.
 */
export interface OperatorToken {
  accessCode: string
  operatorType: string
  appType: 'Android' | 'iOS'
}

export const deviceTypes = { android: 1, ios: 2 } as const
/** Login types that the app recognises by their number. `carrier` is the login with the phone's own mobile number. */
export const loginTypes = { weibo: 7, qq: 8, carrier: 10 } as const
/** Names of the logins with other apps' accounts. The app recognises these logins by their exact names. */
export type ProviderLoginName =
  | '微信小程序联合登录'
  | '微信公众号联合登录'
  | '微信app联合登录'
  | 'QQ联合登录'
  | '微博联合登录'
  | 'IOS联合登录'

export interface LoginType {
  name: ProviderLoginName | (string & {})
  type: CodeOf<typeof loginTypes>
}

export interface LoginLogEntry {
  loginTypeStr?: string
  /** Place of the login. Shown if `deviceInfo` contains no place. */
  loginAddress?: string
  /** IP address of the login. Several addresses are joined by ",". */
  loginIp?: string
  /**
   * Description of the phone as JSON text, or as plain text from old versions of the app. The back end writes `Brand`,
   * apps write `brand`.
   */
  deviceInfo?: JsonText<{ loginAddress?: string; Brand?: string; brand?: string }>
}

export interface LoginLogDay {
  loginDate?: string
  memberLoginLogs?: LoginLogEntry[]
}

const root = '/membra-web/frontapi/login'

export const password = (data: PasswordLogin) =>
  sendWithRetry(async () => postLogin(`${root}/password/update`, await encryptFields(data, 'mobile', 'password')))
/**
 * Returns whether a login needs a puzzle first. The service accepts the mobile number unencrypted, and only as form
 * data. A failure isn't shown, since the response to the login also says whether a puzzle is needed.
 */
export const init = (data: { mobile: string }) =>
  postRecord<{ needImgCaptcha: boolean }>(
    '/membra-web/api/user/init.do',
    { initType: 0, platformId: 3, ...data },
    { contentType: 'fd' },
  )
/**
 * Logs in with an SMS code. For an unknown mobile number, the service creates a new member. `parentMakerNum` is the
 * number of the maker who has invited this member.
 */
export const captchas = (data: CaptchasLogin) =>
  sendProven({
    name: 'login',
    proof: [data.mobile, data.captchas],
    send: async (options) => postLogin(`${root}/captchas/update`, await encryptFields(data, 'mobile'), options),
    unknownOutcomeMessage: '没有收到登录结果，请重新获取验证码',
  })
/** Returns the types of login on offer. The login with a mobile number and its password or code is always possible. */
export const type = (data: { deviceType: CodeOf<typeof deviceTypes> }) =>
  getList<LoginType>(`${root}/type/list`, { platform: guidActivityPlatform, ...data })
// `wechatApplet`, `wechat` and `IosH5` aren't sent again after a lost response, since their codes may be valid only
// once. The shopper's next tap gets a new code.
/**
 * Logs in with a WeChat account on a phone. `openId` and `token` come from WeChat. The `token` proves whose account it
 * is.
 */
export const wechatApp = (data: LoginApiInfo & { openId: string; token: string }) =>
  sendWithRetry(() => postLogin(`${root}/wechat/app/update`, data))
export const wechatApplet = (data: AppletLogin) => postLogin(`${root}/wechat/applet/update`, data)
/** Logs in with a WeChat account on a web page. `data` also contains the fields that WeChat has passed to the page. */
export const wechat = (data: LoginApiInfo) => postLogin(`${root}/wechat/update`, data)
export const qq = (data: ProviderLoginData) => sendWithRetry(() => postLogin(`${root}/qq/update`, data))
export const weibo = (data: ProviderLoginData) => sendWithRetry(() => postLogin(`${root}/weibo/update`, data))
/** Logs in with an Apple account. */
export const ios = (data: LoginApiInfo & { identityToken: string }) =>
  sendWithRetry(() => postLogin(`${root}/ios/update`, data))
export const IosH5 = (data: LoginApiInfo & { code: string }) => postLogin(`${root}/ios/h5/update`, data)
/**
 * Returns the phone's own mobile number, unmasked. The app calls this without a tap, when a page for logging in or
 * registering opens. After a failure, the shopper types the number.
 */
export const operatorsMobileGet = (data: OperatorToken) =>
  getRecord<{ mobile?: string }>(`${root}/operators/mobile/get`, data)
/**
 * Logs in with the phone's own mobile number, which the carrier confirms. For an unknown number, the service creates a
 * new member.
 */
export const operatorsUpdate = (data: LoginApiInfo & OperatorToken & { mobile: string }) =>
  sendWithRetry(async () => postLogin(`${root}/operators/update`, await encryptFields(data, 'mobile')))
/** Returns the member's past logins, grouped by day. `itemsPerPage` counts days, not logins. */
export const loginLog = (data: ItemPaging) => getRecord<{ listObj?: LoginLogDay[] }>(`${root}/log/list`, data)
export const checkImageForm = (data: object) => getValue('/membra-web/mobileLogin/checkImageForm.do', data)
/** Logs out. A login that has already ended counts as success, or else the shopper would be asked to log in again. */
export const logoutUpdate = () =>
  postWithRetry(`${root}/logout/update`, {}, { isAside: true }).catch((error) => {
    if (!hasLoginExpired(error)) throw error
  })
