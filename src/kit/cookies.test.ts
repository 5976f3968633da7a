import { expect, test, vi } from 'vitest'
import { clearCookies, saveIphoneLoginCookie } from './cookies'

const { jar } = vi.hoisted(() => ({ jar: new Map<string, string>() }))
vi.mock('./shell', () => {
  const nativePromise = async (_plugin: string, method: string, { url, key, value }: Record<string, string> = {}) =>
    method === 'setCookie' ? void jar.set(`${url} ${key}`, value) : jar.clear()
  return { Capacitor: { isNativePlatform: () => true, getPlatform: () => 'ios', nativePromise } }
})

test('the login is saved as a cookie on an iPhone until the member logs out', () => {
  const address = 'https://shop.example/api/cart'
  const login = () => jar.get('https://shop.example ut')
  saveIphoneLoginCookie(address, 'ut=first;JSESSIONID=1')
  expect(login()).toBe('first')
  saveIphoneLoginCookie(address, 'ut=second')
  expect(login()).toBe('second')

  clearCookies()
  expect(login()).toBeUndefined()
  saveIphoneLoginCookie(address)
  expect(login()).toBeUndefined()
  saveIphoneLoginCookie(address, 'ut=second')
  expect(login()).toBe('second')
})
