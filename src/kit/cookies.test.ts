/*
 * Checks when the login reaches the iPhone's cookie store, which a map replaces here, keyed by
 * address and cookie name.
 */
import { expect, test, vi } from 'vitest'
import { clearCookies, saveIphoneLoginCookie } from './cookies'

const { jar } = vi.hoisted(() => ({ jar: new Map<string, string>() }))
vi.mock('./shell', () => {
  // The body has no `await`, so the map changes during the call and the test can read it right
  // away.
  const nativePromise = async (_plugin: string, method: string, { url, key, value }: Record<string, string> = {}) =>
    method === 'setCookie' ? void jar.set(`${url} ${key}`, value) : jar.clear()
  return { Capacitor: { isNativePlatform: () => true, getPlatform: () => 'ios', nativePromise } }
})

test('the login is saved as a cookie on an iPhone until the member logs out', () => {
  const requestUrl = 'https://shop.example/api/cart'
  const savedLogin = () => jar.get('https://shop.example ut')
  saveIphoneLoginCookie(requestUrl, 'ut=first;JSESSIONID=1')
  expect(savedLogin()).toBe('first')
  saveIphoneLoginCookie(requestUrl, 'ut=second')
  expect(savedLogin()).toBe('second')

  clearCookies()
  expect(savedLogin()).toBeUndefined()
  saveIphoneLoginCookie(requestUrl)
  expect(savedLogin()).toBeUndefined()
  // The same login as before the logout is written again only because `clearCookies` also forgets
  // which one was saved last.
  saveIphoneLoginCookie(requestUrl, 'ut=second')
  expect(savedLogin()).toBe('second')
})
