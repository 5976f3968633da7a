import { PhoneError } from '@/kit/failure'
import { showToast } from '@/kit/feedback'
import { router } from '@/kit/pages'
import { systemInfo } from '@/kit/system'
import { globalData, type GameReply } from '@/utils/global-data'
import { leaveAfter } from '@/utils/failed-tap'
import { minCache } from '@/utils/min-cache'
import { minRequest } from '@/utils/request/min-request'
import { sameId } from '@/utils/same-id'
import { sendAgain, sendOnce, sendProven } from '@/utils/sending'
import { serverNow } from '@/utils/server-clock'
import { getValue } from './ask'
import { answeredAs, byNewRow, byRowGoneFromPage } from './has-arrived'
import type { CodeOf, Id, Paging } from './types'

// The shop's side of its games.

/** Lets the member into the games: once, and within a minute. */
export const getGameToken = () => getValue<string>('/membra-web/frontapi/game/getTokenByUserId')

/**
 * Where a game sends the member to look around the shop. Its setting, `module/setting/get` with "chickenGameConfig" or
 * "waterGameConfig", is this, a page's id and the seconds that it takes: "1,,10" or "2,201,10".
 */
export const browsePlaces = { home: 1, marketingPage: 2 } as const
/** The game that has sent the member to look around the shop. */
export const rewardedGames = { chicken: 1, orchard: 2 } as const
/**
 * The reward for browsing, once for each visit. The service's own clock says whether that has lasted: it began when its setting
 * was asked for. What the game's tasks promise is added there.
 */
export const addJifen = (data: { type: CodeOf<typeof rewardedGames> | '' }) =>
  sendProven({
    name: 'browsing reward',
    proof: data,
    send: () => minRequest.post('/membra-web/frontapi/game/reward/add', data),
    spent: '奖励可能已经到账，请回到游戏查看',
  })

// The games' own server knows the member by a player's id, which ends after a while.

export interface GamePlayer {
  /** The id that goes with every call. */
  token: string
  /** Friends know the player by this one. */
  userid: Id
  nickname?: string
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
  return player && player.token ? player : undefined
}

/** With a new key of the shop. It is good for one try: after a lost answer there is another. */
const logInAnew = () => sendAgain(async () => logIn((await getGameToken()).data))

/** Every other call waits for it. */
let entry: Promise<GamePlayer> | undefined

/** A token that is used up, or lost by a reload, is replaced once. Without one, the page on top can't go on. */
export function enterGame(token?: string): Promise<GamePlayer> {
  entry ??= enter(token)
  return entry
}

async function enter(token?: string): Promise<GamePlayer> {
  const page = router.pages.at(-1)
  const member = minCache.get('ut')
  let title = '登录信息为空'
  try {
    const player = (await logIn(token).catch(() => undefined)) ?? (await logInAnew())
    // Whoever has logged in meanwhile plays for themselves.
    if (player && minCache.get('ut') === member) {
      minCache.set('taobaoke_userinfo', player.token)
      return player
    }
  } catch (error) {
    if (error instanceof PhoneError) title = '网络不给力，请稍后再试'
  } finally {
    entry = undefined
  }
  const refusal = { code: 'no-player', message: title }
  // What lies over the page, such as the shop's login, tells enough: the taps beneath end without a word.
  if (router.pages.at(-1) !== page) throw { ...refusal, statusCode: 401 }
  await leaveAfter(refusal, 3000)
  throw refusal
}

const playerId = async () => (!entry && minCache.get('taobaoke_userinfo')) || (await enterGame()).token

interface Rules {
  isSuccess?: (code: unknown, data: unknown) => boolean
  /** What to say to a refusal without words. */
  otherwise?: string
  /** What it means when the server leaves something out. */
  none?: object
}

const idHasEnded = 401
const isDone = (code: unknown) => Number(code) === 200

/** A refusal rejects with its reply. */
function judge<Data>(
  reply: GameReply<Data>,
  { isSuccess = isDone, otherwise = '', none }: Rules = {},
): GameReply<Data> {
  if (isSuccess(reply?.code, reply?.data)) return none ? { ...reply, data: { ...none, ...reply.data } } : reply
  throw { ...reply, msg: reply?.msg || otherwise }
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

/** Where there are no rows, the server may say so in any way. */
const rowsOf = <Row>(reply: GameReply<Row[]>) => ({ ...reply, data: Array.isArray(reply.data) ? reply.data : [] })
const askRows = async <Row>(action: string, fields: object) => rowsOf(await ask<Row[]>(action, fields))

/** What the player has done: the server's words to it are told in any case. */
async function act<Data = null>(action: string, fields?: object, rules?: Rules): Promise<Data> {
  const { data, msg } = await ask<Data>(action, fields, rules)
  if (msg) showToast({ title: msg })
  return data
}

/** The same for what is refused a second time. After a lost answer `find` asks what has come of it; that is told as `done`. */
const actOnce = <Data, Before, Found>(
  action: string,
  fields: object,
  done: string,
  { before, find }: { before?: () => Promise<Before>; find: (before: Before) => Promise<Found | false | undefined> },
  rules?: Rules,
) =>
  sendOnce({
    name: [action, ...Object.values(fields)].join(' '),
    before,
    send: () => act<Data>(action, fields, rules),
    async find(known: Before) {
      const found = await find(known)
      if (found) showToast({ title: done })
      return found
    },
  })

/** What both games know. */
interface GameInfo {
  /** The bubbles that are claimed, by their numbers from 1 to 9. */
  LingquArr: number[]
  /** What a bubble gives, in grams. */
  chuopaopao_num: number
  headimg?: string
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
  /** How far it has come to the next fruit. */
  changuoshi_jindu: number
  /** What the tree has to say. */
  msg?: string
}

export interface OrchardInfo extends GameInfo, TreeInfo {
  /** Drops, in grams. */
  shuidi: number
  /** The `changuoshi_jindu` that a fruit takes. */
  jindu_maximum: number
}

export interface FriendOrchardInfo extends TreeInfo {
  headimg?: string
  /** The `changuoshi_jindu` that a fruit takes. */
  chandan_jiaoshui_cishu: number
}

/** "sign" is signing in, "daka" a meal, "liulan" a look around the shop. `…_num` is the feed for one, in grams. */
export interface ChickenTaskState {
  /** 1: done for today. */
  is_yjsign: number
  yj_sign_siliao_num: number
  /** Nobody claims it: `weiyang` adds it to the feed. */
  yj_daka_siliao_num: number
  /** Meals today, and how many count in a day. */
  yj_dakaCishu: number
  yj_daka_cishu: number
  yj_liulan_siliao_num: number
  /** 1: done for today. */
  is_liulanShop: number
  yj_liulan_count: number
  yj_liulan_day_limit: number
}

/** The same, with drops. */
export interface OrchardTaskState {
  is_orchard_sign: number
  orchard_sign_shuidi_num: number
  is_liulanShop: number
  orchard_liulan_shuidi_num: number
  orchard_liulan_count: number
  orchard_liulan_day_limit: number
}

/** Feed or drops: the new total in a reply, if it says so, the gift in a row. */
export interface Reward {
  siliao_num?: number
  shuidi_num?: number
}

export interface GameFriend extends Reward {
  /** The friend's id; of somebody who was invited, `id` is. */
  fid?: Id
  id?: Id
  headimg?: string
  nickname?: string
  /** Whether the gift for the invitation was taken: 1 yes. */
  is_jiangli?: number
  isInvited?: boolean
}

export interface GameLogRow {
  id: Id
  /** "jidan" eggs, "guoshi" fruits, "siliao" feed, "shuidi" drops, "jifen" points. */
  moldType: string
  /**
   * The call that did it: "duihuan", "toushuidi", "zhuanpan", "weiyang", "jiaoshui", "adsiliao", "adshuidi". "orchard_sign"
   * is the orchard's sign-in, "yj_daka" a rewarded meal, "liulan_shop" or "liulan_watershop" a look around the shop.
   */
  action: string
  /** In words; of a draw the prize's `name`. */
  content?: string
  /** With its sign and its unit. */
  num: string
  addtime?: string
}

export interface RankingEntry {
  headimg?: string
  nickname?: string
  /** Eggs or fruits. */
  num: number
}

/** The first comes first. */
export interface GameRanking {
  list: RankingEntry[]
  /** `mingci` is the player's place, told only with `is_bang` 1: on the list. */
  oneself: { headimg?: string; num?: number; is_bang?: number; mingci?: number }
}

export const rankings = { today: 1, ever: 2 } as const
/** The orchard has a list of those whom the player has invited; the chicken has them among the friends. */
export const friendLists = { friends: 0, guests: 1 } as const

/** By a game's log. Its lines may share a number: each is known by all that it says, and by how many older ones say the same. */
const byLine = (game: string, isMeant: (line: GameLogRow) => boolean) =>
  byNewRow(async () => {
    const { data } = await askRows<GameLogRow>(`${game}/getZujiList`, { page: 1, limit: 100 })
    const lines = data.filter(isMeant).map((line) => ({ ...line, id: JSON.stringify(line) }))
    return lines.map((line, at) => ({
      ...line,
      id: line.id + lines.slice(at).filter(({ id }) => id === line.id).length,
    }))
  })

const isPaid = ({ is_jiangli }: GameFriend) => Number(is_jiangli) === 1

/** A friend's row may have an `id`, too: only the orchard's second list and the chicken's gifts tell who was invited. */
async function askFriends(game: string, fields: Paging & { type?: number }) {
  const reply = await askRows<GameFriend>(`${game}/friendList`, fields)
  const hasGift = ({ is_jiangli, siliao_num }: GameFriend) =>
    siliao_num !== 0 && (is_jiangli ?? siliao_num) !== undefined
  const isInvited = game === 'orchard' ? () => fields.type === friendLists.guests : hasGift
  return { ...reply, data: reply.data.map((row) => ({ ...row, isInvited: isInvited(row) })) }
}

/** How much feed or how many drops there are now. */
async function stockOf(game: string): Promise<Reward> {
  const { data } = await ask<{ siliao?: number; shuidi?: number }>(`${game}/getGameinfo`)
  return { siliao_num: data.siliao, shuidi_num: data.shuidi }
}

/** The log and the ranking of the chicken, and those of the orchard. `guests` asks for those whom the player has invited. */
const booksOf = (game: string, guests: { type?: number }) => ({
  duihuan: () =>
    actOnce(
      `${game}/duihuan`,
      {},
      '兑换成功',
      byLine(game, ({ action }) => action === 'duihuan'),
    ),
  /** With "chanjidan" as its `action` all that happened to eggs. */
  getZujiList: (fields: Paging & { action?: string }) => askRows<GameLogRow>(`${game}/getZujiList`, fields),
  getPaihang: (type: CodeOf<typeof rankings>) =>
    ask<GameRanking>(`${game}/getPaihang`, { type }, { none: { list: [], oneself: {} } }),
  friendList: (fields: Paging & { type?: number }) => askFriends(game, fields),
  deleteFriend(fid?: Id) {
    const friends = async () => (await askFriends(game, { page: 1, limit: 100 })).data
    return actOnce(`${game}/deleteFriend`, { fid }, '已删除好友', byRowGoneFromPage(friends, fid, 'fid'))
  },
  /** The gift for one guest, by the `id` in their row, or for all. */
  yaoqingJl: (yquserid?: Id) => takeGift(game, 'yaoqingJl', { yquserid }, guests),
  yjYaoqingJl: () => takeGift(game, 'yjYaoqingJl', {}, guests),
})

const takeGift = (game: string, action: string, fields: { yquserid?: Id }, guests: { type?: number }) =>
  actOnce<Reward | null, undefined, Reward>(`${game}/${action}`, fields, '领取成功', {
    async find() {
      const { data } = await askFriends(game, { page: 1, limit: 100, ...guests })
      const { yquserid } = fields
      const meant = data.filter(({ id, isInvited }) => isInvited && (!yquserid || sameId(id, yquserid)))
      return meant.every(isPaid) && stockOf(game)
    },
  })

const noneClaimed: Partial<GameInfo> = { LingquArr: [] }
const emptyYard: Partial<ChickenInfo> = { siliao: 0, jidan: 0, chandan_jindu: 0, chishi_endtime: 0 }
const friendsTree: Partial<TreeInfo> = { guoshi: 0, changuoshi_jindu: 0 }
const bareTree: Partial<OrchardInfo> = { ...friendsTree, shuidi: 0 }
const noFeedYet: Partial<ChickenTaskState> = {
  yj_sign_siliao_num: 0,
  yj_daka_siliao_num: 0,
  yj_dakaCishu: 0,
  yj_daka_cishu: 0,
  yj_liulan_siliao_num: 0,
  yj_liulan_count: 0,
  yj_liulan_day_limit: 0,
}
const noDropsYet: Partial<OrchardTaskState> = {
  orchard_sign_shuidi_num: 0,
  orchard_liulan_shuidi_num: 0,
  orchard_liulan_count: 0,
  orchard_liulan_day_limit: 0,
}
/** After something was done, what its answer leaves out has changed as well: it has to be asked for. */
const untold = (figures: object) => Object.fromEntries(Object.keys(figures).map((name) => [name, undefined]))
/** A bubble is claimed once a day. */
const isClaimed = ({ LingquArr }: GameInfo, adid: number) => LingquArr.some((id) => Number(id) === adid)

// What a deed answers, such as `siliao` or `shuidi`, are the totals that `getGameinfo` tells after it.

export const chickenApi = {
  ...booksOf('yangji', {}),
  getGameinfo: () => ask<ChickenInfo>('yangji/getGameinfo', {}, { none: { ...noneClaimed, ...emptyYard } }),
  adsiliaoCheck: (adid: number) => ask('yangji/adsiliao', { adid, type: 'check' }),
  adsiliao: (adid: number) =>
    actOnce<{ siliao: number } | null, undefined, { siliao: number }>('yangji/adsiliao', { adid }, '领取成功', {
      async find() {
        const { data } = await chickenApi.getGameinfo()
        return isClaimed(data, adid) && { siliao: data.siliao }
      },
    }),
  weiyang: () =>
    sendOnce({
      name: 'yangji/weiyang',
      send: () =>
        ask<Omit<ChickenInfo, keyof GameInfo | 'chandan_siliao_num'>>(
          'yangji/weiyang',
          {},
          { none: untold(emptyYard) },
        ),
      async find() {
        const now = await chickenApi.getGameinfo()
        return Number(now.data.chishi_endtime) * 1000 > serverNow() && now // it may keep the end of the last meal
      },
    }),
  renwuState: () => ask<ChickenTaskState>('yangji/renwuState', {}, { none: noFeedYet }),
  /** Here 0 is the yes, and 200 a refusal. */
  sign: () =>
    actOnce<Reward | null, undefined, Reward>(
      'yangji/sign',
      {},
      '签到成功',
      { find: async () => !!Number((await chickenApi.renwuState()).data.is_yjsign) && stockOf('yangji') },
      { isSuccess: (code) => String(code) === '0' },
    ),
  addFriend: (friend_userid: Id) => sendAgain(() => act('yangji/addFriend', { friend_userid })),
}

export const orchardApi = {
  ...booksOf('orchard', { type: friendLists.guests }),
  getGameinfo: () => ask<OrchardInfo>('orchard/getGameinfo', {}, { none: { ...noneClaimed, ...bareTree } }),
  adshuidi: (adid: number) =>
    actOnce<{ shuidi: number } | null, undefined, { shuidi: number }>('orchard/adshuidi', { adid }, '领取成功', {
      async find() {
        const { data } = await orchardApi.getGameinfo()
        return isClaimed(data, adid) && { shuidi: data.shuidi }
      },
    }),
  /** Each counts; the next comes seconds later. After a lost answer the page shows what the tree has got. */
  jiaoshui: () => ask<Omit<OrchardInfo, keyof GameInfo>>('orchard/jiaoshui', {}, { none: untold(bareTree) }),
  renwuState: () => ask<OrchardTaskState>('orchard/renwuState', {}, { none: noDropsYet }),
  sign: () =>
    actOnce<Reward | null, undefined, Reward>('orchard/sign', {}, '签到成功', {
      find: async () => !!Number((await orchardApi.renwuState()).data.is_orchard_sign) && stockOf('orchard'),
    }),

  getOtherGameinfo: (otherId: Id) =>
    ask<FriendOrchardInfo>('orchard/getOtherGameinfo', { otherId }, { none: bareTree }),
  haoyoujiaoshui: (otherId: Id) =>
    act<TreeInfo & { shuidi: number }>('orchard/haoyoujiaoshui', { otherId }, { none: untold(friendsTree) }),
  toushuidi: (otherId: Id) =>
    actOnce(
      'orchard/toushuidi',
      { otherId },
      '收取成功',
      byLine('orchard', ({ action, num }) => action === 'toushuidi' && Number.parseInt(num) > 0),
      { isSuccess: () => true },
    ),
}

export interface WheelPrize {
  id: Id
  name: string
  icon?: string
  /** 0 or nothing is no prize. */
  type?: number | string
}

export interface WheelPrizeRecord {
  content?: string
  addtime?: string
}

/** Rows are good with any code; a refusal has none. */
const byRows: Rules = {
  isSuccess: (code, data) => isDone(code) || String(code) === '0' || (Array.isArray(data) && data.length > 0),
}

export const wheelApi = {
  zhuanpanConfig: async () => rowsOf(await ask<WheelPrize[]>('zhuanpan/zhuanpanConfig', {}, byRows)),
  /** Answers the prize's `id`. Each costs an egg. One whose answer got lost stands in the log, with its prize on top. */
  playReward: () =>
    sendOnce({
      name: 'zhuanpan/playReward',
      send: () => ask<{ id?: Id }>('zhuanpan/playReward', {}, { otherwise: '失败', none: {} }),
      ...answeredAs(
        byLine('yangji', ({ action }) => action === 'zhuanpan'),
        async ({ content }) => {
          const { data: prizes } = await wheelApi.zhuanpanConfig()
          return { data: { id: prizes.find(({ name }) => name === content)?.id } }
        },
      ),
    }),
  myPrizelist: () => ask<WheelPrizeRecord[] | null>('zhuanpan/myPrizelist', {}, byRows),
}

export interface GameNotice {
  id: Id
  title?: string
}

export interface GameArticle {
  title?: string
  /** Markup. */
  article?: string
}

export const helpList = async (fields: Paging) =>
  rowsOf(judge(await request.post<GameNotice[]>('/app?r=ucenter/helpList', fields)))
export const helpdetail = (id: Id) =>
  ask<GameArticle | null>('ucenter/helpdetail', { id }, { otherwise: '内容获取失败' })
