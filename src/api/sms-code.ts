// Functions that choose the service which sends or checks a verification code. The choice depends on the login, and on
// the `type` that the properties of `mSendCode` describe.
import { minCache } from '@/utils/min-cache'
import * as captchasApi from './captchas'
import * as verifiApi from './verifi'

const isLoggedIn = () => !!minCache.get('ut')

export function smsSend(data: captchasApi.MobileCode, type?: number) {
  if (type === 3 || !isLoggedIn()) return captchasApi.mobile(data)
  return type === 1 || !data.mobile ? captchasApi.mobileLogin(data) : captchasApi.mobileLogout(data)
}

export function smsVerifi(data: verifiApi.CodeCheck, type?: number) {
  if (type === 3) return verifiApi.universal(data)
  return isLoggedIn() ? verifiApi.mobileLogin(data) : verifiApi.mobileLogout(data)
}

export function emailSmsSend(data: captchasApi.EmailCode, type?: number) {
  if (!isLoggedIn()) return captchasApi.emailLogout(data)
  return type === 1 || type === 2 ? captchasApi.emailLogin(data) : captchasApi.email(data)
}

export const emailSmsVerifi = (data: verifiApi.CodeCheck) =>
  isLoggedIn() ? verifiApi.emailLogin(data) : verifiApi.emailLogout(data)
