// @vitest-environment node
import { expect, test, vi } from 'vitest'
import { encryptField } from './encrypt-field'

const get = vi.hoisted(() => vi.fn())
vi.mock('./request/min-request', () => ({ minRequest: { get } }))

test('only the back end can read a field, and without its key nothing is sent', async () => {
  vi.spyOn(console, 'error').mockImplementationOnce(() => {})
  get.mockRejectedValueOnce({ errMsg: 'request:fail' })
  expect(await encryptField('Lumeno123')).toBe('')

  const cipher = { name: 'RSA-OAEP', hash: 'SHA-256', modulusLength: 2048, publicExponent: new Uint8Array([1, 0, 1]) }
  const { publicKey, privateKey } = await crypto.subtle.generateKey(cipher, true, ['encrypt', 'decrypt'])
  const spki = Buffer.from(await crypto.subtle.exportKey('spki', publicKey)).toString('base64')
  get.mockResolvedValue({ code: '0', data: spki })

  const texts = [await encryptField('密码 Lumeno123'), await encryptField('密码 Lumeno123')]
  expect(get).toBeCalledTimes(2)
  expect(new Set(texts).size).toBe(2)
  for (const text of texts) {
    expect(text).toMatch(/^[\w-]+$/)
    const plain = await crypto.subtle.decrypt(cipher, privateKey, Buffer.from(text, 'base64url'))
    expect(JSON.parse(new TextDecoder().decode(plain))).toMatchObject({ v: '密码 Lumeno123', t: expect.any(Number) })
  }
})
