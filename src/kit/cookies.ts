// The login is a cookie. Browsers and iPhones send the cookies that they have stored themselves, even if the app passes
// others in a header. So this file adds the login to the stored cookies.
import { Capacitor } from './shell'

/** Names of the cookies that `writeBrowserCookies` has written. */
let written: string[] = []

const expireCookie = (name: string) => {
  document.cookie = `${name}=;path=/;expires=Thu, 01 Jan 1970 00:00:00 GMT`
}

/**
 * Writes the cookies of a request, such as "a=1;b=2", into the browser, since scripts can't set the `Cookie` header.
 * Only works for our own origin. A cookie of an earlier call is removed if `text` no longer contains it.
 */
export function writeBrowserCookies(url: string, text: string): void {
  if (new URL(url, location.href).origin !== location.origin) return
  const present = document.cookie.split('; ')
  const wanted = text.split(/;\s*/)
  const names = wanted.map((pair) => pair.split('=')[0])
  for (const name of written) if (!names.includes(name)) expireCookie(name)
  for (const pair of wanted)
    if (!present.includes(pair))
      document.cookie = `${pair};path=/;samesite=strict${location.protocol === 'https:' ? ';secure' : ''}`
  written = names
}

/** Login that was last added to the cookies that the iPhone has stored, together with the address of its server. */
let savedInIphoneStore = ''

/**
 * Adds the login to the cookies that the iPhone has stored. There is no need to wait for the result: the iPhone handles
 * calls in their order, so the next request has the cookie.
 */
export function saveIphoneLoginCookie(requestUrl: string, cookie = ''): void {
  const [, value] = /(?:^|;\s*)ut=([^;]*)/.exec(cookie) ?? []
  if (!value || Capacitor.getPlatform() !== 'ios') return
  const { origin: url } = new URL(requestUrl)
  if (savedInIphoneStore === `${url} ${value}`) return
  savedInIphoneStore = `${url} ${value}`
  void Capacitor.nativePromise('CapacitorCookies', 'setCookie', { url, key: 'ut', value, path: '/' })
}

export function clearCookies(): void {
  savedInIphoneStore = ''
  if (Capacitor.isNativePlatform()) return void Capacitor.nativePromise('CapacitorCookies', 'clearAllCookies')
  for (const pair of document.cookie.split('; ')) expireCookie(pair.split('=')[0])
}
