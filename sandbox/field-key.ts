import { constants, createPrivateKey, createPublicKey, generateKeyPairSync, privateDecrypt } from 'node:crypto'
import { saveToDataFolder, readFromDataFolder } from './data-folder'
import { isCloseToNow, minute } from './world/tools/clock'
import { refuse } from './service'

const file = 'field-key.pem'

function readOrCreateKey() {
  const saved = readFromDataFolder(file)
  if (saved) return createPrivateKey(saved)
  const { privateKey } = generateKeyPairSync('rsa', { modulusLength: 2048 })
  saveToDataFolder(file, privateKey.export({ type: 'pkcs8', format: 'pem' }))
  return privateKey
}

const key = readOrCreateKey()

/** Public key by which the app encrypts fields. Browsers import it in this form: SPKI in base64. */
export const publicKey = createPublicKey(key).export({ type: 'spki', format: 'der' }).toString('base64')

const maxAge = 10 * minute
const usedNonces = new Map<string, number>()

/**
 * Decrypts a field that the app has encrypted. Each encrypted text is accepted once and only for 10 minutes, so that
 * nobody can use a recorded request again.
 */
export function decryptField(text: unknown): string {
  const time = Date.now()
  for (const [nonce, usedAt] of usedNonces) if (time - usedAt > 2 * maxAge) usedNonces.delete(nonce)
  try {
    const options = { key, padding: constants.RSA_PKCS1_OAEP_PADDING, oaepHash: 'sha256' }
    const { t, n, v } = JSON.parse(privateDecrypt(options, Buffer.from(String(text), 'base64url')).toString())
    if (!isCloseToNow(t, maxAge) || typeof n !== 'string' || usedNonces.has(n)) throw new Error('stale')
    usedNonces.set(n, time)
    return String(v)
  } catch {
    throw refuse('信息已过期，请重试')
  }
}
