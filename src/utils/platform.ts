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

/**
 * Returns the number by which the back end knows where a request comes from. 1: app, 2: web, 3: mini-program. The
 * result is always 1, even if the app runs in a browser.
 */
export function platForm(): number | undefined {
  if (isAppPlus) return 1
  if (isH5) return 2
  return isMp ? 3 : undefined
}
export const guidActivityPlatform = platForm()!

/**
 * Returns the number that says which phone receives something shared, such as a friend's coupon. 1: iPhone, 0: Android.
 */
export const phonePlatformId = () => Number(os() === 'ios')

export const os = () => getSystemInfo().platform
export const sys = () => getSystemInfo()

/**
 * Whether the browser is one of these kinds, according to the global variable `versions`. Nothing in this project sets
 * this variable, so the functions below always return false.
 */
const isBrowser = (...kinds: string[]) => {
  const { versions = {} } = globalThis as { versions?: Record<string, boolean> }
  return kinds.some((kind) => versions[kind])
}
/** @deprecated Always false. Use `os()` instead. */
export const isAndroid = () => isBrowser('android')
/** @deprecated Always false. Use `os()` instead. */
export const isIos = () => isBrowser('ios', 'iPhone', 'iPad')
/** @deprecated Always false. Use `os()` instead. */
export const isMQQbrowser = () => isBrowser('isMQQbrowser')
/** @deprecated Always false. Use `os()` instead. */
export const isMobile = () => isBrowser('mobile')
/** @deprecated Always false. Use `os()` instead. */
export const isPC = () => isBrowser('pc')
/** @deprecated Always false. Use `os()` instead. */
export const isWeixin = () => isBrowser('isWeixin')
