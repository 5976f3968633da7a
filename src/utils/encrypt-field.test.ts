// @vitest-environment node
import { expect, test, vi } from 'vitest'
import { PhoneError } from '@/kit/failure'
import { encryptField } from './encrypt-field'
import { isRefusal, refusalTextOf } from './failures'
import { syncWithServerClock } from './server-clock'

/**
 * Vitest moves `vi.mock` above the imports, so its factory can only use a variable that is created
 * by `vi.hoisted`.
 */
const get = vi.hoisted(() => vi.fn())
vi.mock('./request/min-request', () => ({ minRequest: { get } }))

// These cases must run before a key has been loaded, since a failed load would otherwise fall back
// on the last key. Each failed load also resets `usedUntil`, so the next case starts afresh.
test.each([
  ['a refusal', () => get.mockRejectedValueOnce({ code: 429, message: '请求过于频繁' }), '请求过于频繁'],
  ['a service without a key', () => get.mockResolvedValueOnce({ code: '0' }), '缺少加密公钥'],
  ['a page that came over plain http', () => vi.stubGlobal('crypto', {}), '当前连接不安全'],
])('the encryption fails with a reason for the shopper if there is %s', async (_, prepare, reason) => {
  prepare()
  const failure = await encryptField('Lumeno123').catch((error) => error)
  // Restores `crypto` before the checks, so that a failed check doesn't leave the stub to the
  // later tests.
  vi.unstubAllGlobals()
  expect(isRefusal(failure)).toBe(true)
  expect(refusalTextOf(failure)).toContain(reason)
})

const cipher = { name: 'RSA-OAEP', hash: 'SHA-256', modulusLength: 2048, publicExponent: new Uint8Array([1, 0, 1]) }
async function makeKey() {
  const { publicKey, privateKey } = await crypto.subtle.generateKey(cipher, true, ['encrypt', 'decrypt'])
  const spki = Buffer.from(await crypto.subtle.exportKey('spki', publicKey)).toString('base64')
  return { spki, privateKey }
}

test('only the back end can decrypt a field, and a key that failed to load is loaded again', async () => {
  get.mockClear()
  // None of these three says whether the request was carried out, as even the object with a
  // `status` has no `code`. So each must end as a `PhoneError`.
  for (const failure of [new PhoneError('request:fail'), '<h1>Bad Gateway</h1>', { status: 429 }]) {
    get.mockRejectedValueOnce(failure)
    await expect(encryptField('Lumeno123')).rejects.toBeInstanceOf(PhoneError)
  }

  const { spki, privateKey } = await makeKey()
  get.mockResolvedValue({ code: '0', data: spki })

  const phoneClock = Date.now()
  // Puts the server's clock an hour behind the phone's, to prove that `t` follows the server.
  syncWithServerClock({ Date: new Date(phoneClock - 3_600_000).toUTCString() })
  const texts = [await encryptField('密码 Lumeno123'), await encryptField('密码 Lumeno123')]
  // Three failed loads and one successful load make four requests. The second text reuses the key.
  expect(get).toBeCalledTimes(4)
  expect(new Set(texts).size).toBe(2)
  for (const text of texts) {
    expect(text).toMatch(/^[\w-]+$/)
    const plain = await crypto.subtle.decrypt(cipher, privateKey, Buffer.from(text, 'base64url'))
    const { v, t } = JSON.parse(new TextDecoder().decode(plain))
    expect(v).toBe('密码 Lumeno123')
    // The header holds whole seconds and the test itself takes time, so the times can't match
    // exactly.
    expect(Math.abs(phoneClock - 3_600_000 - t)).toBeLessThan(60_000)
  }
})

test('the key is loaded again after half an hour, and the old one is used as long as this fails', async () => {
  // An hour is more than the key's half hour, so the key of the previous test has expired, but is
  // still there as `lastKey`. Only `Date` is faked.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 3_600_000 })
  const { spki, privateKey } = await makeKey()
  const decrypt = async (text: string) => crypto.subtle.decrypt(cipher, privateKey, Buffer.from(text, 'base64url'))
  get.mockClear().mockRejectedValueOnce({ code: '1' }).mockResolvedValue({ code: '0', data: spki })
  // The refused load leaves the old key in use, so the new private key can't decrypt the text.
  await expect(decrypt(await encryptField('Lumeno123'))).rejects.toMatchObject({ name: 'OperationError' })
  // Both calls start together and must share one load, which makes two requests with the refused
  // one.
  const texts = await Promise.all([encryptField('13800000000'), encryptField('Lumeno123')])
  for (const text of texts) expect((await decrypt(text)).byteLength).toBeGreaterThan(0)
  expect(get).toBeCalledTimes(2)
  vi.advanceTimersByTime(29 * 60_000)
  await encryptField('Lumeno123')
  expect(get).toBeCalledTimes(2)
  vi.useRealTimers()
})
