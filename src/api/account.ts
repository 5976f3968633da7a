import { codeScene } from './codes/member'
import { encryptFields } from '@/utils/encrypt-field'
import { isRefusal } from '@/utils/failures'
import { withDefaults } from '@/utils/with-defaults'
import { maskMobile } from '@/utils/misc'
import { minRequest, type RequestOptions } from '@/utils/request/min-request'
import { loadAfterChanges } from '@/utils/send-in-turn'
import { postWithRetry, sendOnce, sendProven } from '@/utils/sending'
import { getList, getRecord } from './requests'
import { infoGet } from './member'
import type { Id } from './types'
import { password as checkPassword, payLogin } from './verifi'

/** `password` and `mobile` are sent encrypted. */
interface PasswordUpdate {
  password: string
  /** Proof of the member's identity, as returned by a check in `src/api/verifi.ts`. */
  identification: string
  mobile: string
}

export interface NotifySetting {
  type: Id
  name: string
  desc?: string
  isOn: boolean | number
}

// The server accepts each proof of identity only once. So a change of the password or the mobile number isn't sent
// again after a lost response: `find` asks the server whether the change was made.

/**
 * Returns whether the server accepts the new password in the request `check`. Errors other than a refusal are thrown.
 */
async function isPasswordAccepted(check: Promise<unknown>) {
  try {
    await check
    return true
  } catch (error) {
    if (!isRefusal(error)) throw error
    return false
  }
}

const sendPassword = async (path: string, { password, ...data }: PasswordUpdate, options?: RequestOptions) => {
  const body = { ...data, password, confirmPassword: password }
  return minRequest.post(
    `/membra-web/frontapi/member/password/${path}`,
    await encryptFields(body, 'password', 'confirmPassword', 'mobile'),
    options,
  )
}

export const password = (data: PasswordUpdate) =>
  sendOnce({
    name: 'password',
    send: () => sendPassword('update', data),
    find: () => {
      const { password, mobile } = data
      return isPasswordAccepted(checkPassword({ password, mobile, scene: codeScene.changePassword }))
    },
  })
/**
 * Sets a new password for a member who has forgotten the old one. Uses `sendProven`, since somebody who isn't logged in
 * can't ask the server afterwards whether the password was changed.
 */
export const passwordLogout = (data: PasswordUpdate) =>
  sendProven({
    name: 'forgotten password',
    proof: data,
    send: (options) => sendPassword('logout/update', data, options),
    unknownOutcomeMessage: '密码可能已修改，请用新密码登录',
  })
/**
 * Changes the mobile number. `captchas` is the code that was sent to the new number. `identification` proves the
 * member's identity. Both the code and the proof are requested with the purpose `codeScene.changeMobile`.
 */
export const modile = (data: { mobile: string; captchas: string; identification?: string }) =>
  sendOnce({
    name: 'mobile',
    send: async () => minRequest.post('/membra-web/frontapi/member/modile/update', await encryptFields(data, 'mobile')),
    find: async () => maskMobile((await infoGet()).data.mobile ?? '') === maskMobile(data.mobile),
  })
/**
 * Sets the pay password. `identification` comes from an identity check with the purpose `codeScene.payPassword`.
 * Exception: if a member sets a first pay password in order to unbind a card, the purpose is
 * `codeScene.removeBankCard`.
 */
export const passwordPayUpdate = ({ payPassword, identification }: { payPassword: string; identification: string }) =>
  sendOnce({
    name: 'pay password',
    send: async () => {
      const body = { payPassword, confirmPayPassword: payPassword, identification }
      return minRequest.post(
        '/membra-web/frontapi/member/password/pay/update',
        await encryptFields(body, 'payPassword', 'confirmPayPassword'),
      )
    },
    find: () => isPasswordAccepted(payLogin({ password: payPassword, scene: codeScene.payPassword })),
  })
/** Returns whether the member has a pay password. */
export const passwordPayGet = () =>
  getRecord<{ hasSet: boolean | number }>('/crm-web/frontapi/member/password/pay/get', {}).then(
    withDefaults<{ hasSet: boolean | number }>({ hasSet: false }),
  )

export const configNotifyList = () =>
  loadAfterChanges('notifySettings', () => getList<NotifySetting>('/crm-web/frontapi/member/config/notify/list'))
export const configNotifyUpdate = (data: { type: Id; isOn: 0 | 1 }) =>
  postWithRetry('/crm-web/frontapi/member/config/notify/update', data, { record: 'notifySettings' })
