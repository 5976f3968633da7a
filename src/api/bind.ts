import { encryptFields } from '@/utils/encrypt-field'
import { minRequest } from '@/utils/request/min-request'
import { postAgain, sendOnce, sendProven } from '@/utils/sending'
import { getList } from './ask'
import { byNewRow } from './has-arrived'
import type { OperatorToken } from './login'
import { postLogin, type LoginApiInfo } from './login-info'
import type { Id } from './types'

/** Ties the outside account that has just logged in to the member. */
interface OutsideBinding extends LoginApiInfo {
  unionLoginId: string
}

interface MobileBinding extends OutsideBinding {
  captchas: string
  /** Is sent encrypted. */
  mobile: string
}

interface WechatMobileBinding extends OutsideBinding {
  code: string
  encryptedData: string
  iv: string
}

/** WeChat has several, such as the app's and the mini-program's. */
export const oauthSources = { wechat: [1, 2, 6, 20], weibo: [3], qq: [7], email: [-1] }

export interface BoundAccount {
  /** One of `oauthSources`. */
  oauthSourceSystem: number
}

const root = '/membra-web/frontapi/bind'

// Nobody is logged in, who could ask what has come of it. Once it is bound, the outside login leads straight in.
const bindMobile = <Reply>(proof: unknown, send: () => Promise<Reply>) =>
  sendProven({ name: 'bind mobile', proof, send, spent: '绑定可能已经成功，请重新登录' })

/** Binds the outside account to a mobile number, proved by an SMS code. A number that is nobody's makes a new member. */
export const mobileCaptchas = (data: MobileBinding) =>
  bindMobile([data.mobile, data.captchas], async () =>
    postLogin(`${root}/mobile/captchas/update`, await encryptFields(data, 'mobile')),
  )
/** The same with the phone's own number, for which the operator vouches. */
export const mobileOperators = (data: OutsideBinding & OperatorToken & { mobile: string }) =>
  bindMobile(data.accessCode, async () =>
    postLogin(`${root}/mobile/operators/update`, await encryptFields(data, 'mobile')),
  )
/** The same with the number that WeChat knows. */
export const mobileWechat = (data: WechatMobileBinding) =>
  bindMobile(data, () => postLogin(`${root}/mobile/wechat/update`, data))
/** What is bound to the member, their e-mail address included. */
export const account = () => getList<BoundAccount>(`${root}/account/list`)
/** `unionType` is an `oauthSourceSystem`. WeChat takes one call for each of its four, which are seldom all bound. */
export const accountDelete = (data: { unionType: Id }) => postAgain(`${root}/account/delete`, data)

const bindOnce = (path: string, send: () => Promise<unknown>) =>
  sendOnce<unknown, string[], BoundAccount>({
    name: 'bind',
    place: 'MyBind',
    content: path,
    send,
    ...byNewRow(async () => (await account()).data, 'oauthSourceSystem'),
  })
/** `identification` proves the member, for `codeScene.bindEmail`. */
export const email = (data: { email: string; captchas: string; identification: string }) =>
  bindOnce('email', async () => {
    const body = { ...data, mobile: data.email } // as it was typed
    return minRequest.post(`${root}/email/update`, await encryptFields(body, 'email'))
  })
const bindOutside = (path: string) => (data: OutsideBinding) =>
  bindOnce(path, () => minRequest.post(`${root}/${path}/update`, data))
export const qq = bindOutside('qq')
export const wechatApp = bindOutside('wechat/app')
export const wechatApplet = bindOutside('wechat/applet')
export const wechat = bindOutside('wechat')
export const weibo = bindOutside('weibo')
