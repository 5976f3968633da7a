import { PhoneError } from '@/kit/failure'
import { isResponseUnclear } from './failures'
import { minRequest, type ServerReply } from './request/min-request'
import { serverNow } from './server-clock'

const fromBase64 = (text: string) => Uint8Array.from(atob(text), (character) => character.charCodeAt(0))

const toUrlBase64 = (bytes: ArrayBuffer) =>
  btoa(String.fromCharCode(...new Uint8Array(bytes)))
    .replace(/\+/g, '-')
    .replace(/\//g, '_')
    .replace(/=+$/, '')

const cipher = { name: 'RSA-OAEP', hash: 'SHA-256' }

/**
 * Throws an error that looks like a server's refusal. Other errors would make the app try again, which wouldn't help
 * here.
 */
function throwEncryptionError(message: string): never {
  throw { code: 'encryption', message } satisfies Partial<ServerReply>
}

/** Time in ms after which the key is loaded again, since the services sometimes change it. */
const longestUse = 30 * 60_000
let key: Promise<CryptoKey>
let usedUntil = 0
let lastKey: CryptoKey | undefined

async function importKey(spki: string): Promise<CryptoKey> {
  try {
    return await crypto.subtle.importKey('spki', fromBase64(spki), cipher, false, ['encrypt'])
  } catch (error) {
    console.error('field key', error)
    return throwEncryptionError('缺少加密公钥，无法提交您的信息')
  }
}

async function loadPublicKey(): Promise<CryptoKey> {
  const loadKeyText = () => minRequest.get<string>('/membra-web/public/fieldkey/get', {}, { timeout: 30_000 })
  try {
    return (lastKey = await importKey(import.meta.env.VITE_FIELD_PUBLIC_KEY || (await loadKeyText()).data))
  } catch (error) {
    usedUntil = 0
    if (lastKey) return lastKey // the old key may still be valid
    throw isResponseUnclear(error) ? new PhoneError('request:fail', 0, { cause: error }) : error
  }
}

/**
 * Encrypts a password, a mobile number or a card number, so that it can be sent. The text contains the time and a
 * random id, so that nobody can send an intercepted text again. Rejects if there is no key.
 */
export async function encryptField(text: string | number): Promise<string> {
  if (!globalThis.crypto?.subtle) {
    // Browsers offer encryption only on pages that were loaded by https.
    throwEncryptionError('当前连接不安全，无法提交您的信息，请通过 https 访问')
  }
  if (Date.now() > usedUntil) {
    usedUntil = Date.now() + longestUse
    key = loadPublicKey()
  }
  const publicKey = await key
  const plain = JSON.stringify({ t: serverNow(), n: crypto.randomUUID(), v: String(text) })
  return toUrlBase64(await crypto.subtle.encrypt(cipher, publicKey, new TextEncoder().encode(plain)))
}

/**
 * Returns `data` with the named fields encrypted. Empty fields stay empty. Call this again for each request, since the
 * server accepts an encrypted text only once.
 */
export async function encryptFields<Data extends object, Name extends keyof Data>(data: Data, ...names: Name[]) {
  const secret = names
    .filter((name) => data[name])
    .map(async (name) => [name, await encryptField(String(data[name]))] as const)
  return { ...data, ...(Object.fromEntries(await Promise.all(secret)) as Partial<Record<Name, string>>) }
}
