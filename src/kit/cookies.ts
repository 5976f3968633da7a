import { Capacitor } from './shell'

/** By their names. */
let written = new Map<string, string>()

const expire = (name: string) => {
  document.cookie = `${name}=;path=/;expires=Thu, 01 Jan 1970 00:00:00 GMT`
}

/**
 * Scripts can't set a browser's cookie header, so "a=1;b=2" becomes real cookies, for our own origin only.
 * What was written before and is missing in the new text goes.
 */
export function putCookies(url: string, text: string): void {
  if (new URL(url, location.href).origin !== location.origin) return
  const present = document.cookie.split('; ')
  const wanted = new Map(text.split(/;\s*/).map((pair) => [pair.split('=')[0], pair]))
  for (const name of written.keys()) if (!wanted.has(name)) expire(name)
  for (const [name, pair] of wanted) {
    // Earlier versions have left it where plain http could read it.
    if (written.get(name) !== pair || !present.includes(pair))
      document.cookie = `${pair};path=/;samesite=strict${location.protocol === 'https:' ? ';secure' : ''}`
  }
  written = wanted
}

/** What lies in the iPhone's jar. */
let inJar = ''

/**
 * As soon as a service has set a cookie of its own, an iPhone sends it those of its jar in place of our header: the login
 * has to lie there as well. A phone does one thing after the other, so a request right behind finds it.
 */
export function keepLogin(address: string, cookie = ''): void {
  const [, value] = /(?:^|;\s*)ut=([^;]*)/.exec(cookie) ?? []
  if (!value || Capacitor.getPlatform() !== 'ios') return
  const { origin: url } = new URL(address)
  if (inJar === `${url} ${value}`) return
  inJar = `${url} ${value}`
  void Capacitor.nativePromise('CapacitorCookies', 'setCookie', { url, key: 'ut', value, path: '/' })
}

export function clearCookies(): void {
  inJar = ''
  if (Capacitor.isNativePlatform()) return void Capacitor.nativePromise('CapacitorCookies', 'clearAllCookies')
  for (const pair of document.cookie.split('; ')) expire(pair.split('=')[0])
}
