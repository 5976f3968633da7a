import { encryptFields } from '@/utils/encrypt-field'
import { minRequest, type RequestOptions } from '@/utils/request/min-request'
import { loadAfterChanges } from '@/utils/send-in-turn'
import { postWithRetry, sendOnce, sendProven } from '@/utils/sending'
import { getList } from './requests'
import { findByNewRow } from './find-outcome'
import type { OperatorToken } from './login'
import { postLogin, type LoginApiInfo } from './login-info'
import type { Id } from './types'

/** Login with another app's account, such as WeChat's, which is to be bound to a member. */
interface ProviderBinding extends LoginApiInfo {
  unionLoginId: string
}

interface MobileBinding extends ProviderBinding {
  captchas: string
  /** Mobile number, sent encrypted. */
  mobile: string
}

interface WechatMobileBinding extends ProviderBinding {
  code: string
  encryptedData: string
  iv: string
}

/**
 * Codes for the kinds of accounts that can be bound. WeChat has several, such as one for the app and one for the
 * mini-program.
 */
export const oauthSources = { wechat: [1, 2, 6, 20], weibo: [3], qq: [7], email: [-1] }

export interface BoundAccount {
  /** Kind of account: one of the numbers in `oauthSources`. */
  oauthSourceSystem: number
}

const root = '/membra-web/frontapi/bind'

// Binds an account to a mobile number. After a lost response, the request is sent again, since a shopper who isn't
// logged in can't ask whether the account was bound. If the second request is refused, the shopper is told to log in
// again, since the first has probably succeeded.
const sendMobileBinding = <Reply>(proof: unknown, send: (options: RequestOptions) => Promise<Reply>) =>
  sendProven({ name: 'bind mobile', proof, send, unknownOutcomeMessage: '绑定可能已经成功，请重新登录' })

/**
 * Binds another app's account to the member with this mobile number, and logs in. An SMS code proves that the number is
 * the shopper's. If no member has the number, a new member is created.
 */
export const mobileCaptchas = (data: MobileBinding) =>
  sendMobileBinding([data.mobile, data.captchas], async (options) =>
    postLogin(`${root}/mobile/captchas/update`, await encryptFields(data, 'mobile'), options),
  )
/**
 * Binds another app's account to the member with the phone's own number, and logs in. The carrier proves the number. If
 * no member has the number, a new member is created.
 */
export const mobileOperators = (data: ProviderBinding & OperatorToken & { mobile: string }) =>
  sendMobileBinding(data.accessCode, async (options) =>
    postLogin(`${root}/mobile/operators/update`, await encryptFields(data, 'mobile'), options),
  )
/**
 * Binds another app's account to the member with the mobile number that WeChat knows, and logs in. Only the retailer's
 * mini-program needs this request: the app doesn't call it.
 */
export const mobileWechat = (data: WechatMobileBinding) =>
  sendMobileBinding(data, (options) => postLogin(`${root}/mobile/wechat/update`, data, options))
const loadAccounts = () => getList<BoundAccount>(`${root}/account/list`)
/**
 * Returns the kinds of accounts that are bound to the member. If the member has an e-mail address, the list also
 * contains the kind -1.
 */
export const account = () => loadAfterChanges('boundAccount', loadAccounts)
/**
 * Unbinds an account. `unionType` is its `oauthSourceSystem`. For WeChat, the app sends a request for each of its four
 * codes, and ignores refusals for codes that aren't bound.
 */
export const accountDelete = (data: { unionType: Id }) =>
  postWithRetry(`${root}/account/delete`, data, { record: 'boundAccount' })

const sendAccountBinding = (content: string, send: (options?: RequestOptions) => Promise<unknown>) =>
  sendOnce<unknown, string[], BoundAccount>({
    name: 'bind',
    resultPage: 'MyBind',
    content,
    record: 'boundAccount',
    send,
    ...findByNewRow(async () => (await loadAccounts()).data, 'oauthSourceSystem'),
  })
/**
 * Binds an e-mail address. `captchas` is the code that was sent to this address. `identification` proves the member's
 * identity for `codeScene.bindEmail`.
 */
export const email = (data: { email: string; captchas: string; identification: string }) =>
  sendAccountBinding(`email ${data.email}`, async (options) => {
    const body = { ...data, mobile: data.email } // the e-mail address is sent a second time, unencrypted, as `mobile`
    return minRequest.post(`${root}/email/update`, await encryptFields(body, 'email'), options)
  })
const createProviderBinding = (path: string) => (data: ProviderBinding) =>
  sendAccountBinding(path, (options) => minRequest.post(`${root}/${path}/update`, data, options))
export const qq = createProviderBinding('qq')
export const wechatApp = createProviderBinding('wechat/app')
export const wechatApplet = createProviderBinding('wechat/applet')
export const wechat = createProviderBinding('wechat')
export const weibo = createProviderBinding('weibo')
