import { decryptField } from './field-key'
import { refuse, type Call, type MemberCall } from './service'
import {
  countFailedAttempt,
  forgetFailedAttempts,
  matchesPassword,
  matchesPayPassword,
  makerByNumber,
  memberByMobile,
  consumePuzzleProof,
  consumeVerificationTicket,
  failedAttemptCountOf,
  type Member,
  type VerificationTicket,
} from './world'

export function decryptMobile(text: unknown) {
  const mobile = decryptField(text)
  if (!/^1[3-9]\d{9}$/.test(mobile)) throw refuse('请输入正确的手机号')
  return mobile
}

/**
 * Returns the member with the mobile number in the request. Used by calls that work without a login, such as those for
 * a forgotten password.
 */
export function memberByRequestedMobile(body: Call['body']) {
  const member = memberByMobile(decryptMobile(body.mobile))
  if (!member) throw refuse('该手机号尚未注册')
  return member
}

/** Refuses a request that names another mobile number than the logged-in member's. */
export function assertOwnMobile({ member, body }: MemberCall) {
  const mobile = body.mobile && decryptField(body.mobile)
  if (mobile && mobile !== member.mobile) throw refuse('手机号与当前账号不一致')
}

export function decryptEmail(text: unknown) {
  const email = decryptField(text).trim().toLowerCase()
  if (!/^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/.test(email)) throw refuse('请输入正确的邮箱')
  return email
}

/**
 * Decrypts a new password that was typed twice, and refuses the request if the two differ. Unit tests send the same
 * encrypted text twice, which can be decrypted only once.
 */
export function decryptRepeatedPassword(first: unknown, second: unknown) {
  const secret = decryptField(first)
  if (second !== first && decryptField(second) !== secret) throw refuse('两次密码输入不一致')
  return secret
}

export const maskMobile = (mobile: string) => `${mobile.slice(0, 3)}****${mobile.slice(-4)}`
export const maskEmail = (email: string) => email.replace(/^(.{1,2})[^@]*/, '$1***')
/**
 * Hides the middle of a number, such as a card number or a phone number. In an e-mail address, hides the name except
 * for its first one or two letters.
 */
export const maskAccount = (account: string) =>
  account.includes('@') ? maskEmail(account) : account.replace(/^(.{3}).+(.{4})$/, '$1****$2')

function assertTriesLeft(key: string, maxTries: number) {
  if (failedAttemptCountOf(key) >= maxTries) throw refuse('错误次数过多，请1小时后再试')
}

function isRightWithinTries(key: string, maxTries: number, test: () => boolean) {
  assertTriesLeft(key, maxTries)
  const isPassed = test()
  if (isPassed) forgetFailedAttempts(key)
  else countFailedAttempt(key)
  return isPassed
}

const maxPasswordTries = 10
const maxPayPasswordTries = 5

export const passwordTriesKey = (mobile: string) => `password ${mobile}`

/**
 * Whether the password is right. Wrong passwords are counted even for mobile numbers without an account, or else the
 * refusal after too many of them would show which numbers have one.
 */
export const isLoginPasswordRight = (mobile: string, password: string) =>
  isRightWithinTries(passwordTriesKey(mobile), maxPasswordTries, () => {
    const member = memberByMobile(mobile)
    return !!member && matchesPassword(member, password)
  })

export const isPayPasswordRight = (member: Member, digits: string) =>
  isRightWithinTries(`pay ${member.id}`, maxPayPasswordTries, () => matchesPayPassword(member, digits))

/**
 * Refuses the login after too many wrong passwords. Call this before the picture puzzle is checked, so that nobody
 * solves a puzzle in vain.
 */
export const assertPasswordTriesLeft = (mobile: string) => assertTriesLeft(passwordTriesKey(mobile), maxPasswordTries)

/**
 * Whether the shopper must solve a picture puzzle before the next try. Required after 3 wrong tries, to stop programs
 * that guess passwords or codes.
 */
export const needsPuzzle = (key: string) => failedAttemptCountOf(key) >= 3

export function assertPuzzleSolved(key: string, proof: unknown) {
  if (needsPuzzle(key) && !consumePuzzleProof(proof)) throw refuse('请先完成安全验证', '010149')
}

/**
 * Refuses a request without the member's valid one-time proof of identity, and uses the proof up. Call this after all
 * other checks, so that a typing error doesn't cost the member the proof.
 */
export function consumeIdentityProof(member: Member, id: unknown, isFor: (ticket: VerificationTicket) => boolean) {
  const isProven = consumeVerificationTicket(id, (ticket) => ticket.memberId === member.id && isFor(ticket))
  if (!isProven) throw refuse('身份验证已失效，请重新验证')
}

/**
 * Returns the number of the maker who invited the owner of this mobile number, or "" if the request names none. Refuses
 * unknown makers and a maker's own number.
 */
export function validMakerNum(makerNum: unknown, mobile: string) {
  if (!makerNum) return ''
  const maker = makerByNumber(String(makerNum))
  if (!maker || maker.mobile === mobile) throw refuse('推荐码不存在')
  return maker.makerNum
}
