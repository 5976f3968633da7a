import { openField } from './field-key'
import { refuse, type Call, type MemberCall } from './service'
import {
  countTry,
  forgetTries,
  isPassword,
  isPayPassword,
  makerOf,
  memberOf,
  takePuzzleProof,
  takeTicket,
  triesOf,
  type Member,
  type Ticket,
} from './world'

export function openMobile(text: unknown) {
  const mobile = openField(text)
  if (!/^1[3-9]\d{9}$/.test(mobile)) throw refuse('请输入正确的手机号')
  return mobile
}

/** Logged out, the number says whose account it is. */
export function memberByNumber(body: Call['body']) {
  const member = memberOf(openMobile(body.mobile))
  if (!member) throw refuse('该手机号尚未注册')
  return member
}

/** What logged-in members send of themselves may be outdated, but must not be someone else's. */
export function checkOwn({ member, body }: MemberCall) {
  const mobile = body.mobile && openField(body.mobile)
  if (mobile && mobile !== member.mobile) throw refuse('手机号与当前账号不一致')
}

export function openEmail(text: unknown) {
  const email = openField(text).trim().toLowerCase()
  if (!/^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/.test(email)) throw refuse('请输入正确的邮箱')
  return email
}

/** A new secret that was typed twice. The app may send one encrypted text for both, which opens only once. */
export function openRepeated(first: unknown, second: unknown) {
  const secret = openField(first)
  if (second !== first && openField(second) !== secret) throw refuse('两次密码输入不一致')
  return secret
}

export const maskMobile = (mobile: string) => `${mobile.slice(0, 3)}****${mobile.slice(-4)}`
export const maskEmail = (email: string) => email.replace(/^(.{1,2})[^@]*/, '$1***')
/** Of a bank card or an account elsewhere. */
export const maskAccount = (account: string) =>
  account.includes('@') ? maskEmail(account) : account.replace(/^(.{3}).+(.{4})$/, '$1****$2')

function checkOpen(key: string, mostTries: number) {
  if (triesOf(key) >= mostTries) throw refuse('错误次数过多，请1小时后再试')
}

function isRight(key: string, mostTries: number, test: () => boolean) {
  checkOpen(key, mostTries)
  const isPassed = test()
  if (isPassed) forgetTries(key)
  else countTry(key)
  return isPassed
}

const mostPasswords = 10
const mostPayPasswords = 5

export const passwordTries = (mobile: string) => `password ${mobile}`

/** Numbers without an account are counted alike, so that nobody learns which have one. */
export const isLoginRight = (mobile: string, password: string) =>
  isRight(passwordTries(mobile), mostPasswords, () => {
    const member = memberOf(mobile)
    return !!member && isPassword(member, password)
  })

export const isPayPasswordRight = (member: Member, digits: string) =>
  isRight(`pay ${member.id}`, mostPayPasswords, () => isPayPassword(member, digits))

/** Comes before the puzzle, which nobody should solve in vain. */
export const checkPasswordOpen = (mobile: string) => checkOpen(passwordTries(mobile), mostPasswords)

/** After some wrong tries, only people may go on guessing. */
export const needsPuzzle = (key: string) => triesOf(key) >= 3

export function checkPuzzle(key: string, proof: unknown) {
  if (needsPuzzle(key) && !takePuzzleProof(proof)) throw refuse('请先完成安全验证', '010149')
}

/** Comes last of all checks: what was only mistyped needs no new proof. */
export function checkTicket(member: Member, id: unknown, isFor: (ticket: Ticket) => boolean) {
  const isRight = takeTicket(id, (ticket) => ticket.memberId === member.id && isFor(ticket))
  if (!isRight) throw refuse('身份验证已失效，请重新验证')
}

/** The number of a maker who may have recommended the shop to this mobile; empty when none is named. */
export function checkMakerNum(makerNum: unknown, mobile: string) {
  if (!makerNum) return ''
  const maker = makerOf(String(makerNum))
  if (!maker || maker.mobile === mobile) throw refuse('推荐码不存在')
  return maker.makerNum
}
