import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto'
import { minute } from '../world'

const secret = randomBytes(32)
const sign = (text: string) => createHmac('sha256', secret).update(text).digest('base64url')

/**
 * Returns a signature that lets the member into the chat within the next minute. A phone that connects later requests a
 * new signature.
 */
export function makeChatSignature(memberId: number) {
  const until = Date.now() + minute
  return `${until}.${sign(`${memberId}.${until}`)}`
}

export function isChatSignatureValid(memberId: number, signature: unknown) {
  const [until, hash = ''] = String(signature).split('.')
  const [given, right] = [hash, sign(`${memberId}.${until}`)].map((text) => Buffer.from(text))
  return Number(until) > Date.now() && given.length === right.length && timingSafeEqual(given, right)
}
