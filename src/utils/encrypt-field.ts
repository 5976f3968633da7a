import { PhoneError } from '@/kit/failure'
import { minRequest, type ServerReply } from './request/min-request'
import { serverNow } from './server-clock'

const fromBase64 = (text: string) => Uint8Array.from(atob(text), (sign) => sign.charCodeAt(0))

const toUrlBase64 = (bytes: ArrayBuffer) =>
  btoa(String.fromCharCode(...new Uint8Array(bytes)))
    .replace(/\+/g, '-')
    .replace(/\//g, '_')
    .replace(/=+$/, '')

const cipher = { name: 'RSA-OAEP', hash: 'SHA-256' }

/** A refusal, since trying again by itself would change nothing. */
function refuse(message: string): never {
  throw { code: 'encryption', message } satisfies Partial<ServerReply>
}

/** In ms. The services change their key now and then. */
const longestUse = 30 * 60_000
let key: Promise<CryptoKey>
let usedUntil = 0
let lastKey: CryptoKey | undefined

async function fetchKey(): Promise<CryptoKey> {
  const ask = () => minRequest.get<string>('/membra-web/public/fieldkey/get', {})
  try {
    const spki = import.meta.env.VITE_FIELD_PUBLIC_KEY || (await ask()).data
    return (lastKey = await crypto.subtle.importKey('spki', fromBase64(spki), cipher, false, ['encrypt']))
  } catch (error) {
    usedUntil = 0
    if (lastKey) return lastKey // it may still hold
    if (error instanceof PhoneError) throw error
    console.error('field key', error)
    return refuse('缺少加密公钥，无法提交您的信息')
  }
}

/**
 * Passwords, mobile and card numbers leave the phone in this form only. Time and nonce keep a caught text from being
 * used again. Rejects without a key, so that nothing is sent; the next call asks for it again.
 */
export async function encryptField(text: string | number): Promise<string> {
  if (!globalThis.crypto?.subtle) {
    // Browsers keep it from pages that came over plain http.
    refuse('当前连接不安全，无法提交您的信息，请通过 https 访问')
  }
  if (Date.now() > usedUntil) {
    usedUntil = Date.now() + longestUse
    key = fetchKey()
  }
  const publicKey = await key
  const plain = JSON.stringify({ t: serverNow(), n: crypto.randomUUID(), v: String(text) })
  return toUrlBase64(await crypto.subtle.encrypt(cipher, publicKey, new TextEncoder().encode(plain)))
}

/** What is sent, with these of its fields encrypted, unless they are empty. Made afresh for each sending: a text opens once. */
export async function encryptFields<Data extends object, Name extends keyof Data>(data: Data, ...names: Name[]) {
  const secret = names
    .filter((name) => data[name])
    .map(async (name) => [name, await encryptField(String(data[name]))] as const)
  return { ...data, ...(Object.fromEntries(await Promise.all(secret)) as Partial<Record<Name, string>>) }
}
