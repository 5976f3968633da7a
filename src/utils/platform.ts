import { getSystemInfo } from '@/kit/system'

export const EPlatform = {
  AppPlus: 'APP-PLUS',
  AppPlusNative: 'APP-PLUS-NATIVE',
  H5: 'H5',
  MpWeixin: 'MP-WEIXIN',
  MpAlipay: 'MP-ALIPAY',
  MpBaidu: 'MP-BAIDU',
  MpToutiao: 'MP-TOUTIAO',
  MpQq: 'MP-QQ',
  Mp360: 'MP-360',
  Mp: 'MP',
  QuickappWebview: 'quickapp-webview',
  QuickappWebviewUnion: 'quickapp-webview-union',
  QuickappWebviewHuawei: 'quickapp-webview-huawei',
} as const

export const Platform: string = EPlatform.AppPlus
export const isH5 = Platform === EPlatform.H5
export const isAppPlus = Platform === EPlatform.AppPlus
export const isMp = Platform === EPlatform.Mp
export const isMpWeixin = Platform === EPlatform.MpWeixin

/** The number by which the back end knows where a request comes from: 1 app, 2 web, 3 mini-program. */
export function platForm(): number | undefined {
  if (isAppPlus) return 1
  if (isH5) return 2
  return isMp ? 3 : undefined
}
export const guidActivityPlatform = platForm()!

/** By which the back end tells phones apart that receive what was shared. */
export const phonePlatformId = () => Number(os() === 'ios')

export const os = () => getSystemInfo().platform
export const sys = () => getSystemInfo()

/** A web build describes its browser here; in the app there is none, so that every test below is false. */
const isBrowser = (...kinds: string[]) => {
  const { versions = {} } = globalThis as { versions?: Record<string, boolean> }
  return kinds.some((kind) => versions[kind])
}
export const isAndroid = () => isBrowser('android')
export const isIos = () => isBrowser('ios', 'iPhone', 'iPad')
export const isMQQbrowser = () => isBrowser('isMQQbrowser')
export const isMobile = () => isBrowser('mobile')
export const isPC = () => isBrowser('pc')
export const isWeixin = () => isBrowser('isWeixin')
