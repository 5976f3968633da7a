import { randomInt } from 'node:crypto'
import { codeScene } from '@/api/codes/member'
import { minute, now } from './clock'
import { dropRows, table } from './table'

/** Purposes of verification codes, as the operator page (`/sandbox/`) shows them. */
export const codePurposeNames: Record<number, string> = {
  [codeScene.changePassword]: '修改登录密码',
  [codeScene.forgottenPassword]: '找回密码',
  [codeScene.closeAccount]: '注销账户',
  [codeScene.payPassword]: '设置支付密码',
  [codeScene.changeMobile]: '换绑手机号',
  [codeScene.login]: '登录',
  [codeScene.bindEmail]: '绑定邮箱',
  [codeScene.register]: '注册',
  [codeScene.bindMobile]: '绑定手机号',
  [codeScene.addBankCard]: '添加银行卡',
  [codeScene.removeBankCard]: '解绑银行卡',
  [codeScene.receiveCoupon]: '领取优惠券',
  [codeScene.receiveDiscountCode]: '领取优惠码',
  16: '创客认证',
}

interface SentCode {
  /** Mobile number or e-mail address to which the code was sent. */
  to: string
  scene: number
  code: string
  sentAt: number
  tries: number
  isUsed: boolean
}

const lifetime = 10 * minute
const maxCodesPerReceiver = 10
const maxTries = 5

/** Verification codes, newest first. The sandbox sends no real SMS or e-mails, so the operator page shows them. */
export const sentVerificationCodes = table<SentCode>('codes', () => [])

/**
 * Sends a verification code. Returns `false` if this number or e-mail address got ten codes within the last ten
 * minutes.
 */
export function sendVerificationCode(to: string, scene: number) {
  dropRows(sentVerificationCodes, ({ sentAt }) => now() - sentAt > lifetime)
  if (sentVerificationCodes.filter((sent) => sent.to === to).length >= maxCodesPerReceiver) return false
  sentVerificationCodes.unshift({
    to,
    scene,
    code: String(randomInt(100_000, 1_000_000)),
    sentAt: now(),
    tries: 0,
    isUsed: false,
  })
  return true
}

/**
 * Returns whether a verification code is right. Only the newest code for one of these purposes is accepted, and only
 * once.
 */
export function consumeVerificationCode(to: string, code: unknown, ...scenes: number[]) {
  const sent = sentVerificationCodes.find((sent) => sent.to === to && scenes.includes(sent.scene))
  if (!sent || sent.isUsed || now() - sent.sentAt > lifetime || ++sent.tries > maxTries) return false
  return (sent.isUsed = sent.code === String(code))
}
