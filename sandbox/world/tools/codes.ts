import { randomInt } from 'node:crypto'
import { minute, now } from './clock'
import { dropRows, table } from './table'

/** What a code or a check is for, as the app numbers it. */
export const sceneNames: Record<number, string> = {
  1: '修改登录密码',
  2: '找回密码',
  3: '注销账户',
  4: '设置支付密码',
  5: '换绑手机号',
  6: '登录',
  7: '绑定邮箱',
  8: '注册',
  9: '绑定手机号',
  12: '添加银行卡',
  13: '解绑银行卡',
  14: '领取优惠券',
  15: '领取优惠码',
  16: '创客认证',
}

/** A coupon that a friend has given. */
export const couponScene = 14
/** A discount code that a friend has shared. */
export const discountCodeScene = 15

interface SentCode {
  /** A mobile number or an e-mail address. */
  to: string
  scene: number
  code: string
  sentAt: number
  tries: number
  isUsed: boolean
}

const life = 10 * minute
const mostSent = 10
const mostTries = 5

/** SMS and e-mails that the sandbox "sent", the latest first: the operator page shows them. */
export const sentCodes = table<SentCode>('codes', () => [])

/** False when this number or address got too many lately. */
export function sendCode(to: string, scene: number) {
  dropRows(sentCodes, ({ sentAt }) => now() - sentAt > life)
  if (sentCodes.filter((sent) => sent.to === to).length >= mostSent) return false
  sentCodes.unshift({
    to,
    scene,
    code: String(randomInt(100_000, 1_000_000)),
    sentAt: now(),
    tries: 0,
    isUsed: false,
  })
  return true
}

/** Only the latest code counts, once, and only for what it was sent for. */
export function takeCode(to: string, code: unknown, ...scenes: number[]) {
  const sent = sentCodes.find((sent) => sent.to === to && scenes.includes(sent.scene))
  if (!sent || sent.isUsed || now() - sent.sentAt > life || ++sent.tries > mostTries) return false
  return (sent.isUsed = sent.code === String(code))
}
