import { constants, publicEncrypt, randomUUID } from 'node:crypto'
import type { ServerReply } from '@/utils/request/min-request'
import { app } from './app'
import { demoLogin, sentVerificationCodes } from './world'

/** Origin of the sandbox in tests. Requests need a full URL, although no server runs there. */
export const origin = 'http://shop.test'

/** Encrypts a text in the same form as the app's `encryptField`. */
export async function encrypted(text: string) {
  const { data } = await newShopper().get('/membra-web/public/fieldkey/get')
  const key = `-----BEGIN PUBLIC KEY-----\n${data}\n-----END PUBLIC KEY-----`
  const plain = Buffer.from(JSON.stringify({ t: Date.now(), n: randomUUID(), v: text }))
  const options = { key, padding: constants.RSA_PKCS1_OAEP_PADDING, oaepHash: 'sha256' }
  return publicEncrypt(options, plain).toString('base64url')
}

/**
 * Returns a shopper who sends requests to the sandbox as the app does, without a port. The shopper is a guest until
 * `logIn` or `useToken` is called.
 */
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
    async logIn(mobile = demoLogin.mobile, password = demoLogin.password) {
      const fields = { mobile: await encrypted(mobile), password: await encrypted(password) }
      const response = await shopper.post('/membra-web/frontapi/login/password/update', fields)
      if (response.data) cookie = `ut=${response.data.ut}`
      return response
    },
    useToken(token: string) {
      cookie = `ut=${token}`
    },
  }
  return shopper
}

export type Shopper = ReturnType<typeof newShopper>

/** Logs in a member with the demo password. Without a mobile number, this is the demo member. */
export async function logInMember(mobile?: string) {
  const shopper = newShopper()
  await shopper.logIn(mobile)
  return shopper
}

export const verificationCodeFor = (to: string) => sentVerificationCodes.find((sent) => sent.to === to)!.code

export async function logInOrRegister(mobile: string) {
  const shopper = newShopper()
  shopper.useToken((await newShopper().post('/sandbox/control/session', { mobile })).data.ut)
  return shopper
}

export async function proveIdentityBySms(shopper: Shopper, mobile: string, scene: number): Promise<string> {
  await shopper.post('/membra-web/frontapi/captchas/mobile/login/add', { scene })
  return (
    await shopper.post('/membra-web/frontapi/verifi/mobile/login/get', { captchas: verificationCodeFor(mobile), scene })
  ).data
}

export async function setPayPassword(shopper: Shopper, mobile: string, digits: string) {
  const payPassword = await encrypted(digits)
  const identification = await proveIdentityBySms(shopper, mobile, 4)
  return shopper.post('/membra-web/frontapi/member/password/pay/update', {
    payPassword,
    confirmPayPassword: payPassword,
    identification,
  })
}

export async function bindEmail(shopper: Shopper, mobile: string, email: string) {
  const identification = await proveIdentityBySms(shopper, mobile, 7)
  await shopper.post('/membra-web/frontapi/captchas/email/add', { email: await encrypted(email), scene: 7 })
  const fields = { email: await encrypted(email), captchas: verificationCodeFor(email), identification }
  return shopper.post('/membra-web/frontapi/bind/email/update', fields)
}

/** Uploads a picture of a paper, such as an ID card, as a private file. Returns its link. */
export async function uploadDocument(shopper: Shopper, picture: string): Promise<string> {
  const pictureResponse = await app.request(picture)
  const body = new FormData()
  body.set('isPrivate', '1')
  body.set('file', new File([await pictureResponse.arrayBuffer()], 'card.webp', { type: 'image/webp' }))
  return (await shopper.call('/social-web/frontapi/common/file/add', { method: 'POST', body })).data.url
}
