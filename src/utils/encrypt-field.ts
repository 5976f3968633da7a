import { minRequest } from './request/min-request'

const fromBase64 = (text: string) => Uint8Array.from(atob(text), (sign) => sign.charCodeAt(0))

const toUrlBase64 = (bytes: ArrayBuffer) =>
  btoa(String.fromCharCode(...new Uint8Array(bytes)))
    .replace(/\+/g, '-')
    .replace(/\//g, '_')
    .replace(/=+$/, '')

const cipher = { name: 'RSA-OAEP', hash: 'SHA-256' }

async function fetchKey(): Promise<CryptoKey> {
  const spki =
    import.meta.env.VITE_FIELD_PUBLIC_KEY || (await minRequest.get<string>('/membra-web/public/fieldkey/get')).data
  return crypto.subtle.importKey('spki', fromBase64(spki), cipher, false, ['encrypt'])
}

let key: Promise<CryptoKey> | undefined

/**
 * Passwords, mobile and card numbers leave the phone in this form only. Time and nonce keep a caught text from being
 * used again. Without a key the answer is an empty text: nothing leaves in the clear, and the next call asks again.
 */
export async function encryptField(text: string | number): Promise<string> {
  try {
    key ??= fetchKey()
    const plain = JSON.stringify({ t: Date.now(), n: crypto.randomUUID(), v: String(text) })
    return toUrlBase64(await crypto.subtle.encrypt(cipher, await key, new TextEncoder().encode(plain)))
  } catch (error) {
    console.error('encrypt-field', error)
    key = undefined
    return ''
  }
}
