/*
 * Keeps the sandbox's members together with their passwords, levels, login sessions and SMS codes.
 * Sessions and codes live in tables of their own: a session points to its member by id, a code by
 * mobile number. `startSession` hands out the token that `memberBySession` turns back into a
 * member until `endSession` removes it. Likewise, `sendCode` stores a code that `isCode` uses up.
 */
import { randomBytes, randomInt, scryptSync, timingSafeEqual } from 'node:crypto'
import { emojiPicture, goodsPicture } from '../pictures/addresses'
import { minute, now } from './clock'
import { luckyOf } from './luck'
import { nextId, table } from './table'

export interface Member {
  id: number
  mobile: string
  /** Salt and hash; empty until the member sets one. */
  password: string
  nickname: string
  headPicUrl: string
  /** 0 male, 1 female, 3 not told. */
  sex: number
  birthday: string
  constellation: string
  signature: string
  /** Decides the level. */
  growth: number
  points: number
  /** Yuan. */
  wallet: number
  joinedAt: number
}

/** The open door for newcomers: the login page and the operator page name it. */
export const demo = { mobile: '13800000000', password: 'Lumeno123', code: '123456' }

const avatars = ['🐼', '🦊', '🐰', '🐯', '🐨', '🐧', '🐱', '🐶', '🦄', '🐥']
const avatar = (mobile: string) => goodsPicture(luckyOf(avatars, 'avatar', mobile), 'sport', 4)

/**
 * The salt stays in front of the hash, so `isPassword` can split it off and hash the entered
 * password the same way. The text has 32 + 1 + 64 characters.
 */
function hash(password: string, salt = randomBytes(16).toString('hex')) {
  return `${salt}:${scryptSync(password, salt, 32).toString('hex')}`
}

export function isPassword(member: Member, password: string) {
  // Without a password, the stored text is empty, and `timingSafeEqual` throws if the lengths
  // differ.
  if (!member.password) return false
  const [salt] = member.password.split(':')
  return timingSafeEqual(Buffer.from(member.password), Buffer.from(hash(password, salt)))
}

export function setPassword(member: Member, password: string) {
  member.password = hash(password)
}

const newMember = (id: number, mobile: string): Member => ({
  id,
  mobile,
  password: '',
  nickname: `会员${mobile.slice(-4)}`,
  headPicUrl: avatar(mobile),
  sex: 3,
  birthday: '',
  constellation: '',
  signature: '',
  growth: 0,
  points: 0,
  wallet: 0,
  joinedAt: now(),
})

const demoPassword = hash(demo.password)

export const members = table<Member>(
  'members',
  () => [
    {
      ...newMember(10001, demo.mobile),
      password: demoPassword,
      nickname: '小满',
      headPicUrl: goodsPicture('🐼', 'sport', 4),
      sex: 1,
      birthday: '1996-05-20',
      constellation: '金牛座',
      signature: '好好吃饭，慢慢生活',
      growth: 2680,
      points: 3260,
      wallet: 128.5,
    },
    { ...newMember(10002, '13900000000'), password: demoPassword, nickname: '阿远' },
  ],
  { isKept: true },
)

export const memberOf = (mobile: string) => members.find((member) => member.mobile === mobile)

/**
 * Doesn't look for an existing member with this number, so check `memberOf` first: it finds only
 * the earliest one.
 */
export function addMember(mobile: string) {
  const member = newMember(nextId(members), mobile)
  members.push(member)
  return member
}

/**
 * Keep `from` ascending and starting at 0: `levelOf` relies on both. `rank` counts from 0, `id`
 * from 1.
 */
export const levels = [
  { id: 1, name: '普通会员', from: 0, emoji: '🌱' },
  { id: 2, name: '银卡会员', from: 500, emoji: '🥈' },
  { id: 3, name: '金卡会员', from: 2000, emoji: '🥇' },
  { id: 4, name: '铂金会员', from: 10_000, emoji: '🏆' },
  { id: 5, name: '钻石会员', from: 50_000, emoji: '💎' },
].map((level, rank) => ({ ...level, rank, icon: emojiPicture(level.emoji) }))

/**
 * Takes the last level whose threshold is reached: a growth of 2680 passes 0, 500 and 2000 but not
 * 10,000, which gives the level with id 3.
 */
export const levelOf = ({ growth }: Member) => levels.findLast(({ from }) => from <= growth)!

export interface Session {
  /** The login token, known as `ut`. */
  token: string
  memberId: number
  /** The games get a token of their own, which opens nothing of the shop. */
  place: 'shop' | 'games'
}

export const sessions = table<Session>('sessions', () => [], { isKept: true })

export function startSession({ id }: Member, place: Session['place'] = 'shop') {
  const token = randomBytes(24).toString('hex')
  sessions.push({ token, memberId: id, place })
  return token
}

/**
 * The place has to match too, so a token for the games finds nobody in the shop. A missing token
 * matches no session.
 */
export function memberBySession(token?: string, place: Session['place'] = 'shop') {
  const session = sessions.find((session) => session.token === token && session.place === place)
  return session ? members.find(({ id }) => id === session.memberId) : undefined
}

export function endSession(token?: string) {
  const index = sessions.findIndex((session) => session.token === token)
  // For an unknown token the index is -1, with which `splice` would remove the last session
  // instead.
  if (index >= 0) sessions.splice(index, 1)
}

/** SMS that the sandbox "sent": the operator page shows them. */
export const smsCodes = table<{ mobile: string; code: string; sentAt: number; tries: number }>('sms', () => [])

/**
 * Drops the earlier code first, so each number has at most one. The upper bound of `randomInt` is
 * exclusive, so random codes have six digits.
 */
export function sendCode(mobile: string) {
  const code = mobile === demo.mobile ? demo.code : String(randomInt(100_000, 1_000_000))
  forgetCode(mobile)
  smsCodes.unshift({ mobile, code, sentAt: now(), tries: 0 })
}

function forgetCode(mobile: string) {
  const index = smsCodes.findIndex((sms) => sms.mobile === mobile)
  if (index >= 0) smsCodes.splice(index, 1)
}

/** A code counts once, for five minutes and five tries. */
export function isCode(mobile: string, code: unknown) {
  const sms = smsCodes.find((sms) => sms.mobile === mobile)
  // The try is counted before the codes are compared, so a sixth try fails even with the right
  // code. A new code starts again at 0.
  if (!sms || now() - sms.sentAt > 5 * minute || ++sms.tries > 5 || sms.code !== String(code)) return false
  forgetCode(mobile)
  return true
}
