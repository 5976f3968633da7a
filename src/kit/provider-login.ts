import { Capacitor } from '@capacitor/core'
import { PhoneError } from './failure'
import { showAppDialog } from './feedback'
import { OutsideApps } from './outside-apps'
import { systemInfo } from './system'

export type Provider = 'weixin' | 'qq' | 'sinaweibo' | 'apple'

export interface ProviderLogin {
  authResult: { openid: string; access_token: string; uid?: string }
  code: string
}

export interface ProviderUser {
  userInfo: { openid: string; nickname: string; headimgurl: string; identityToken?: string }
  encryptedData?: string
  iv?: string
}

const names: Record<Provider, string> = { weixin: '微信', qq: 'QQ', sinaweibo: '微博', apple: 'Apple' }

/**
 * Returns the id of a simulated account. The id is always the same in this browser, so that a second login finds the
 * same member.
 */
const simulatedAccountId = (provider: Provider) => `sample-${provider}-${systemInfo.deviceId}`

/** Returns the kinds of outside accounts, such as WeChat, with which shoppers can log in on this phone. */
export async function getLoginProviders(): Promise<Provider[]> {
  if (!Capacitor.isNativePlatform()) return Object.keys(names) as Provider[]
  return Capacitor.isPluginAvailable('OutsideApps') ? (await OutsideApps.getProviders()).providers : []
}

/** Asks the shopper to log in with an outside account, such as that of WeChat. Rejects if they refuse. */
export async function logInWithProvider(provider: Provider): Promise<ProviderLogin> {
  if (Capacitor.isNativePlatform()) return OutsideApps.login({ provider })
  const title = `${names[provider]}登录`
  const content = 'Lumeno 申请获得你的公开信息（示例账号）'
  const isAllowed = await showAppDialog({ title, content, confirmText: '允许', cancelText: '拒绝' })
  if (!isAllowed) throw new PhoneError('login:fail cancel')
  const openid = simulatedAccountId(provider)
  return { authResult: { openid, access_token: openid, uid: openid }, code: openid }
}

/** Returns the shopper's name and picture from the outside account. Works only after `logInWithProvider`. */
export async function getProviderUser(provider: Provider): Promise<ProviderUser> {
  if (Capacitor.isNativePlatform()) return OutsideApps.getUser({ provider })
  const openid = simulatedAccountId(provider)
  return { userInfo: { openid, nickname: `${names[provider]}用户`, headimgurl: '', identityToken: openid } }
}
