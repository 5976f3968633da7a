import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'
import { makerStatuses } from '@/api/codes/earning'
import { emojiPictureUrl, productPictureUrl } from '../../pictures/picture-urls'
import { demoBuyerFor } from '../community/buyers'
import { demoMemberProfiles } from '../community/demo-member-profiles'
import { day, now } from '../tools/clock'
import { seededPick } from '../tools/seeded-random'
import { dropRows, dropRowsOfMember, nextId, table } from '../tools/table'
import { balanceOf } from './accounts'

export interface Member {
  id: number
  mobile: string
  /** Salt and hash of the password. Empty if the member has none. */
  password: string
  /** Salt and hash of the payment password, which has six digits. Empty if the member has none. */
  payPassword: string
  email: string
  nickname: string
  headPicUrl: string
  /** Sex of the member. 0: male, 1: female, 3: not given. */
  sex: number
  birthday: string
  constellation: string
  signature: string
  /** Number of the member as a maker, which is part of the maker's links. Empty for other members. */
  makerNum: string
  /** State of the member as a maker: one of `makerStatuses`. */
  makerStatus?: number
  /** `makerNum` of the maker who has invited this member to the shop, or to become a maker. Empty if there is none. */
  parentMakerNum: string
  /** Types of notifications that the member has turned off. */
  mutedNotices: number[]
  mobileChangedAt: number[]
  joinedAt: number
}

const { papersMissing, underReview, active, refused, mobileUnverified } = makerStatuses

/**
 * Login of the demo member, for everybody who tries out the shop. The README and the operator page (`/sandbox/`)
 * mention it.
 */
export const demoLogin = {
  mobile: process.env.SANDBOX_MEMBER_MOBILE ?? '13800000000',
  password: process.env.SANDBOX_MEMBER_PASSWORD ?? 'Lumeno123',
}

const avatars = ['🐼', '🦊', '🐰', '🐯', '🐨', '🐧', '🐱', '🐶', '🦄', '🐥']
const avatarUrlFor = (mobile: string) => productPictureUrl(seededPick(avatars, 'avatar', mobile), 'sport', 4)

/**
 * Returns the salt and the hash of a password. The hash function is slow and each password has its own salt, so that
 * stolen hashes are hard to guess.
 */
function hashPassword(secret: string, salt = randomBytes(16).toString('hex')) {
  return `${salt}:${scryptSync(secret, salt, 32).toString('hex')}`
}

function isHashOf(savedHash: string, secret: string) {
  const [salt] = savedHash.split(':')
  return !!savedHash && timingSafeEqual(Buffer.from(savedHash), Buffer.from(hashPassword(secret, salt)))
}

export const matchesPassword = (member: Member, password: string) => isHashOf(member.password, password)
export const matchesPayPassword = (member: Member, digits: string) => isHashOf(member.payPassword, digits)

export function setPassword(member: Member, password: string) {
  member.password = hashPassword(password)
}

export function setPayPassword(member: Member, digits: string) {
  member.payPassword = hashPassword(digits)
}

const newMember = (id: number, mobile: string): Member => ({
  id,
  mobile,
  password: '',
  payPassword: '',
  email: '',
  nickname: `会员${mobile.slice(-4)}`,
  headPicUrl: avatarUrlFor(mobile),
  sex: 3,
  birthday: '',
  constellation: '',
  signature: '',
  makerNum: '',
  parentMakerNum: '',
  mutedNotices: [],
  mobileChangedAt: [],
  joinedAt: now(),
})

const demoPassword = hashPassword(demoLogin.password)

export const members = table<Member>('members', () => [
  {
    ...newMember(10001, demoLogin.mobile),
    password: demoPassword,
    nickname: '小满',
    headPicUrl: productPictureUrl('🐼', 'sport', 4),
    sex: 1,
    birthday: '1996-05-20',
    constellation: '金牛座',
    signature: '好好吃饭，慢慢生活',
    makerNum: '800000',
    makerStatus: active,
    parentMakerNum: '800001',
    joinedAt: now() - 400 * day,
  },
  { ...newMember(10002, '13900000000'), password: demoPassword, nickname: '阿远', parentMakerNum: '800001' },
  // Six members who write posts in the community. The other authors are in `demo-member-profiles.ts`.
  ...['山里的桃子', '阿宁爱做饭', '露营老周', '小鹿穿搭记', '奶爸日记', '数码阿杰'].map((nickname, index) => ({
    ...newMember(10011 + index, `1390000001${index}`),
    nickname,
    makerNum: String(800001 + index),
    makerStatus: [active, active, papersMissing, underReview, refused, mobileUnverified][index],
    parentMakerNum: index ? '800000' : '',
    joinedAt: now() - (380 - 22 * index) * day,
  })),
  ...demoMemberProfiles.map(({ id, mobile, ...person }, index) => ({
    ...newMember(id, mobile),
    ...person,
    parentMakerNum: index % 3 ? '' : '800000',
    joinedAt: now() - (240 - 5 * index) * day,
  })),
])

export const memberById = (id: unknown) => members.find((member) => member.id === Number(id))
export const memberName = (id?: number) => memberById(id)?.nickname ?? ''

/** Returns the name and picture of a member. If there is no member with this id, an invented person is returned. */
export function nameAndPictureOf(id: number) {
  const member = memberById(id)
  return member ? { name: member.nickname, picture: member.headPicUrl } : demoBuyerFor(id)
}

export const memberByMobile = (mobile: string) => members.find((member) => member.mobile === mobile)

export const makerByNumber = (makerNum: string) => members.find((member) => makerNum && member.makerNum === makerNum)

export function addMember(mobile: string, given: Partial<Member> = {}) {
  const member = { ...newMember(nextId(members), mobile), ...given }
  members.push(member)
  return member
}

/**
 * Closes an account and deletes the member's data, except for orders and prepaid cards. The member's record stays
 * without a name, since other members' data refer to its id. The mobile number can be registered again.
 */
export function closeAccount(member: Member) {
  dropRowsOfMember(member.id)
  Object.assign(member, newMember(member.id, ''), { nickname: '已注销用户' })
}

export const memberLevels = [
  { id: 1, name: '普通会员', from: 0, emoji: '🌱' },
  { id: 2, name: '银卡会员', from: 500, emoji: '🥈' },
  { id: 3, name: '金卡会员', from: 2000, emoji: '🥇' },
  { id: 4, name: '铂金会员', from: 10_000, emoji: '🏆' },
  { id: 5, name: '钻石会员', from: 50_000, emoji: '💎' },
].map((level, rank) => ({ ...level, rank, icon: emojiPictureUrl(level.emoji) }))

export const memberLevelOf = ({ id }: Member) => memberLevels.findLast(({ from }) => from <= balanceOf(id, 'growth'))!

export interface Session {
  /** Login token, which the app calls `ut`. */
  token: string
  memberId: number
}

export const sessions = table<Session>('sessions', () => [])

export function startSession({ id }: Member) {
  const token = randomBytes(24).toString('hex')
  sessions.push({ token, memberId: id })
  return token
}

export const memberBySession = (token?: string) =>
  memberById(sessions.find((session) => session.token === token)?.memberId)

export const endSession = (token?: string) => dropRows(sessions, (session) => session.token === token)

/** Logs the member out on all other devices. Called after a change of password, mobile number or e-mail address. */
export const endOtherSessions = ({ id }: Member, token?: string) =>
  dropRows(sessions, (session) => session.memberId === id && session.token !== token)
