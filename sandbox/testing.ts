import { constants, publicEncrypt, randomUUID } from 'node:crypto'
import type { ServerReply } from '@/utils/request/min-request'
import { app } from './app'
import { demo } from './world'

/** The test's own address, as every request names one. */
export const origin = 'http://shop.test'

/** What the app's `encryptField` gives. */
export async function encrypted(text: string) {
  const { data } = await newShopper().get('/membra-web/public/fieldkey/get')
  const key = `-----BEGIN PUBLIC KEY-----\n${data}\n-----END PUBLIC KEY-----`
  const plain = Buffer.from(JSON.stringify({ t: Date.now(), n: randomUUID(), v: text }))
  const options = { key, padding: constants.RSA_PKCS1_OAEP_PADDING, oaepHash: 'sha256' }
  return publicEncrypt(options, plain).toString('base64url')
}

/** Talks to the sandbox as the app does, without a port; a guest until `logIn`. */
export function newShopper() {
  let cookie = ''
  const call = async (path: string, init: RequestInit = {}): Promise<ServerReply<any>> => {
    const response = await app.request(origin + path, { ...init, headers: { cookie, ...init.headers } })
    return response.json()
  }
  const shopper = {
    call,
    get: (path: string, query: Record<string, string | number> = {}) =>
      call(`${path}?${new URLSearchParams(query as Record<string, string>)}`),
    post: (path: string, body: object = {}) =>
      call(path, { method: 'POST', body: JSON.stringify(body), headers: { 'content-type': 'application/json' } }),
    async logIn(mobile = demo.mobile, password = demo.password) {
      const fields = { mobile: await encrypted(mobile), password: await encrypted(password) }
      const reply = await shopper.post('/membra-web/frontapi/login/password/update', fields)
      if (reply.data) cookie = `ut=${reply.data.ut}`
      return reply
    },
    use(token: string) {
      cookie = `ut=${token}`
    },
  }
  return shopper
}
