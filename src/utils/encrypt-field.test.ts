// @vitest-environment node
import { expect, test, vi } from 'vitest'
import { encryptField } from './encrypt-field'
import { heedServerClock } from './server-clock'

const { get, showToast } = vi.hoisted(() => ({ get: vi.fn(), showToast: vi.fn() }))
vi.mock('./request/min-request', () => ({ minRequest: { get } }))
vi.mock('@/kit/feedback', () => ({ showToast }))

test('only the back end can read a field, and without its key nothing is sent', async () => {
  const offline = { errMsg: 'request:fail' }
  get.mockRejectedValueOnce(offline)
  await expect(encryptField('Lumeno123')).rejects.toBe(offline)

  const cipher = { name: 'RSA-OAEP', hash: 'SHA-256', modulusLength: 2048, publicExponent: new Uint8Array([1, 0, 1]) }
  const { publicKey, privateKey } = await crypto.subtle.generateKey(cipher, true, ['encrypt', 'decrypt'])
  const spki = Buffer.from(await crypto.subtle.exportKey('spki', publicKey)).toString('base64')
  get.mockResolvedValue({ code: '0', data: spki })

  const phoneClock = Date.now()
  heedServerClock({ Date: new Date(phoneClock - 3_600_000).toUTCString() })
  const texts = [await encryptField('密码 Lumeno123'), await encryptField('密码 Lumeno123')]
  expect(get).toBeCalledTimes(2)
  expect(new Set(texts).size).toBe(2)
  for (const text of texts) {
    expect(text).toMatch(/^[\w-]+$/)
    const plain = await crypto.subtle.decrypt(cipher, privateKey, Buffer.from(text, 'base64url'))
    const { v, t } = JSON.parse(new TextDecoder().decode(plain))
    expect(v).toBe('密码 Lumeno123')
    expect(Math.abs(phoneClock - 3_600_000 - t)).toBeLessThan(60_000)
  }
})

test('a page without a cipher says so and gives nothing to send', async () => {
  vi.stubGlobal('crypto', {})
  await expect(encryptField('Lumeno123')).rejects.toHaveProperty('message')
  expect(showToast).toBeCalledTimes(1)
  vi.unstubAllGlobals()
})
