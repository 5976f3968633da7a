import { PhoneError } from '@/kit/failure'
import { showToast } from '@/kit/feedback'
import { router } from '@/kit/pages'
import { systemInfo } from '@/kit/system'
import { globalData, type GameReply } from '@/utils/global-data'
import { leaveAfterToast } from '@/utils/leave-after-toast'
import { minCache } from '@/utils/min-cache'
import { minRequest, type RequestOptions } from '@/utils/request/min-request'
import type { Id, Paging } from './types'

// The shop's side of its games.

/** Lets the member into the games: once, and within a minute. */
export const getGameToken = (options?: RequestOptions) =>
  minRequest.get<string>('/membra-web/frontapi/game/getTokenByUserId', {}, options)

/** The reward for browsing; `type` 1 chicken farm, 2 orchard. */
export const addJifen = (data: { type: number | '' }) => minRequest.post('/membra-web/frontapi/game/reward/add', data)

// The games' own server knows the member by a player's id, which ends after a while.

export interface GamePlayer {
  /** The id that goes with every call. */
  token: string
  /** Friends know the player by this one. */
  userid: Id
  nickname: string
}

const { request } = globalData

const apilogin = (token: string) =>
  request.post<{ token?: string } | null>('/app?r=api/h5apilogin', {
    token,
    model: systemInfo.model,
    vendor: systemInfo.brand,
  })
const getUserinfo = (uid: string) => request.post<GamePlayer | null>('/app?r=ucenter/getUserinfo', { uid })

async function logIn(token?: string | null) {
  const login = token && (await apilogin(token)).data?.token
  const player = login && (await getUserinfo(login)).data
  if (!player || !player.token) return
  minCache.set('taobaoke_userinfo', player.token)
  return player
}

/** Every other call waits for it. */
let entry: Promise<GamePlayer> | undefined

/** A token that is used up, or lost by a reload, is replaced once. Without one, the page on top can't go on. */
export function enterGame(token?: string): Promise<GamePlayer> {
  entry ??= enter(token)
  return entry
}

async function enter(token?: string): Promise<GamePlayer> {
  const page = router.pages.at(-1)
  let title = '登录信息为空'
  try {
    const player = (await logIn(token)) ?? (await logIn((await getGameToken({ hideErrorMessage: true })).data))
    if (player) return player
  } catch (error) {
    if (error instanceof PhoneError) title = '网络不给力，请稍后再试'
  } finally {
    entry = undefined
  }
  if (router.pages.at(-1) === page) return leaveAfterToast({ title, mask: true, duration: 3000 })
  throw { message: title } // what lies over the page, such as the shop's login, tells enough
}

const playerId = async () => (!entry && minCache.get('taobaoke_userinfo')) || (await enterGame()).token

interface Rules {
  isSuccess?: (code: unknown) => boolean
  /** What to say to a refusal without words. */
  otherwise?: string
  isQuiet?: boolean
}

const idHasEnded = 401
const isDone = (code: unknown) => Number(code) === 200

/** A refusal is told in the server's words, and rejects with its reply. */
function judge<Data>(
  reply: GameReply<Data>,
  { isSuccess = isDone, otherwise = '', isQuiet }: Rules = {},
): GameReply<Data> {
  if (isSuccess(reply?.code)) return reply
  const refusal = { ...reply, msg: reply?.msg || otherwise }
  if (refusal.msg && !isQuiet) showToast({ title: refusal.msg })
  throw refusal
}

async function ask<Data = null>(action: string, fields: object = {}, rules?: Rules): Promise<GameReply<Data>> {
  const uid = await playerId()
  const send = (uid: string) => request.post<Data>(`/app?r=${action}`, { ...fields, uid })
  const reply = await send(uid)
  if (Number(reply?.code) !== idHasEnded) return judge(reply, rules)
  // Another call may have renewed it meanwhile.
  if (minCache.get('taobaoke_userinfo') === uid) minCache.delete('taobaoke_userinfo')
  return judge(await send(await playerId()), rules)
}

/** What the player has done: the server's words to it are told in any case. */
async function act<Data = null>(action: string, fields?: object, rules?: Rules): Promise<Data> {
  const { data, msg } = await ask<Data>(action, fields, rules)
  if (msg) showToast({ title: msg })
  return data
}

/** What both games know. */
interface GameInfo {
  /** The bubbles that are claimed, by their numbers from 1 to 9. */
  LingquArr: number[]
  /** What a bubble gives, in grams. */
  chuopaopao_num: number
  headimg: string
}

export interface ChickenInfo extends GameInfo {
  /** Feed, in grams. */
  siliao: number
  /** Eggs. */
  jidan: number
  /** What an egg takes, and what has been eaten for the next one, in grams. */
  chandan_siliao_num: number
  chandan_jindu: number
  /** When the meal ends, in seconds since 1970. */
  chishi_endtime: number
}

export interface TreeInfo {
  /** Fruits. */
  guoshi: number
  /** 1 to 8. */
  shu_level: number
  /** The way to the next fruit. */
  changuoshi_jindu: number
  /** What the tree has to say. */
  msg: string
}

export interface OrchardInfo extends GameInfo, TreeInfo {
  /** Drops, in grams. */
  shuidi: number
  jindu_maximum: number
}

export interface FriendOrchardInfo extends TreeInfo {
  headimg: string
  /** The end of the way to the next fruit. */
  chandan_jiaoshui_cishu: number
}

/** 1 means done for today. */
export interface ChickenTaskState {
  is_yjsign: number
  yj_sign_siliao_num: number
  yj_daka_siliao_num: number
  yj_dakaCishu: number
  yj_daka_cishu: number
  yj_liulan_siliao_num: number
  is_liulanShop: number
  yj_liulan_count: number
  yj_liulan_day_limit: number
}

export interface OrchardTaskState {
  is_orchard_sign: number
  orchard_sign_shuidi_num: number
  is_liulanShop: number
  orchard_liulan_shuidi_num: number
  orchard_liulan_count: number
  orchard_liulan_day_limit: number
}

/** Feed or drops: the new total in a reply, the gift in a row. */
interface Reward {
  siliao_num?: number
  shuidi_num?: number
}

export interface GameFriend extends Reward {
  /** The friend's id; of somebody who was invited, `id` is. */
  fid?: Id
  id?: Id
  headimg: string
  nickname: string
  /** Whether the gift for the invitation was taken: 1 yes. */
  is_jiangli?: number
}

export interface GameLogRow {
  id: Id
  moldType: string
  action: string
  content: string
  /** With its sign and its unit. */
  num: string
  addtime: string
}

export interface RankingEntry {
  headimg: string
  nickname: string
  /** Eggs or fruits. */
  num: number
}

export interface GameRanking {
  list: RankingEntry[]
  oneself: { headimg: string; num: number; is_bang: number; mingci: number }
}

/** The log and the ranking of the chicken, and those of the orchard. */
const booksOf = (game: string) => ({
  duihuan: () => act(`${game}/duihuan`),
  getZujiList: (fields: Paging & { action?: string }) => ask<GameLogRow[]>(`${game}/getZujiList`, fields),
  /** 2 of all time, 1 of today. */
  getPaihang: (type: number) => ask<GameRanking>(`${game}/getPaihang`, { type }),
  friendList: (fields: Paging & { type?: number }) => ask<GameFriend[]>(`${game}/friendList`, fields),
  deleteFriend: (fid?: Id) => act(`${game}/deleteFriend`, { fid }),
  yaoqingJl: (yquserid?: Id) => act<Reward>(`${game}/yaoqingJl`, { yquserid }),
  yjYaoqingJl: () => act<Reward>(`${game}/yjYaoqingJl`),
})

export const chickenApi = {
  ...booksOf('yangji'),
  getGameinfo: () => ask<ChickenInfo>('yangji/getGameinfo', {}, { isQuiet: true }),
  adsiliaoCheck: (adid: number) => ask('yangji/adsiliao', { adid, type: 'check' }),
  adsiliao: (adid: number) => act<{ siliao: number }>('yangji/adsiliao', { adid }),
  weiyang: () => ask<Omit<ChickenInfo, keyof GameInfo | 'chandan_siliao_num'>>('yangji/weiyang'),
  renwuState: () => ask<ChickenTaskState>('yangji/renwuState'),
  sign: () => act<Reward>('yangji/sign', {}, { isSuccess: (code) => String(code) === '0' }),
  addFriend: (friend_userid: Id) => act('yangji/addFriend', { friend_userid }),
}

export const orchardApi = {
  ...booksOf('orchard'),
  getGameinfo: () => ask<OrchardInfo>('orchard/getGameinfo'),
  adshuidi: (adid: number) => act<{ shuidi: number }>('orchard/adshuidi', { adid }),
  jiaoshui: () => ask<Omit<OrchardInfo, keyof GameInfo>>('orchard/jiaoshui'),
  renwuState: () => ask<OrchardTaskState>('orchard/renwuState'),
  sign: () => act<Reward>('orchard/sign'),

  getOtherGameinfo: (otherId: Id) => ask<FriendOrchardInfo>('orchard/getOtherGameinfo', { otherId }),
  haoyoujiaoshui: (otherId: Id) => act<TreeInfo & { shuidi: number }>('orchard/haoyoujiaoshui', { otherId }),
  toushuidi: (otherId: Id) => act('orchard/toushuidi', { otherId }, { isSuccess: () => true }),
}

export interface WheelPrize {
  id: Id
  name: string
  icon: string
  /** 0 is no prize. */
  type: number | string
}

export interface WheelPrizeRecord {
  content: string
  addtime: string
}

const anyCode = { isSuccess: () => true }

export const wheelApi = {
  zhuanpanConfig: () => ask<WheelPrize[] | null>('zhuanpan/zhuanpanConfig', {}, anyCode),
  playReward: () => ask<{ id: Id }>('zhuanpan/playReward', {}, { otherwise: '失败' }),
  myPrizelist: () => ask<WheelPrizeRecord[] | null>('zhuanpan/myPrizelist', {}, anyCode),
}

export interface GameNotice {
  id: Id
  title: string
}

export interface GameArticle {
  title: string
  /** Markup. */
  article: string
}

export const helpList = async (fields: Paging) =>
  judge(await request.post<GameNotice[]>('/app?r=ucenter/helpList', fields))
export const helpdetail = (id: Id) =>
  ask<GameArticle | null>('ucenter/helpdetail', { id }, { otherwise: '内容获取失败' })
