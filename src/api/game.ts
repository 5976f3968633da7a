import { PhoneError } from '@/kit/failure'
import { showToast } from '@/kit/feedback'
import { router } from '@/kit/pages'
import { systemInfo } from '@/kit/system'
import { globalData, type GameReply } from '@/utils/global-data'
import { showRefusalAndLeave } from '@/utils/failed-tap'
import { minCache } from '@/utils/min-cache'
import { minRequest } from '@/utils/request/min-request'
import { sameId } from '@/utils/same-id'
import { sendWithRetry, sendOnce, sendProven } from '@/utils/sending'
import { serverNow } from '@/utils/server-clock'
import { getValue } from './requests'
import { withResponseFromRow, findByNewRow, findByRowMissingFromPage } from './find-outcome'
import type { CodeOf, Id, Paging } from './types'

// Calls to the shop's own services.

/**
 * Returns a token for the login to the games' server. The service should accept it only once, and only for a short
 * time, such as a minute.
 */
export const getGameToken = () => getValue<string>('/membra-web/frontapi/game/getTokenByUserId')

/**
 * Places to which a game sends the member to look around the shop. `module/setting/get` returns the game's setting: the
 * place, the id of a page, and the seconds to stay, such as "1,,10" or "2,201,10". The `key` in this request is
 * "chickenGameConfig" or, for the orchard, "waterGameConfig".
 */
export const browseTaskPages = { home: 1, marketingPage: 2 } as const
/** Games that reward the member for looking around the shop. */
export const rewardedGames = { chicken: 1, orchard: 2 } as const
/**
 * Claims the reward for looking around the shop. The service has to check the length of the visit, which began when
 * `module/setting/get` was called. It must accept a visit that is one second too short, since the app sends the claim a
 * second early. It must reward each visit only once, since the app repeats the claim after a lost response, with
 * another `Idempotency-Key`.
 */
export const addJifen = (data: { type: CodeOf<typeof rewardedGames> | '' }) =>
  sendProven({
    name: 'browsing reward',
    proof: data,
    send: () => minRequest.post('/membra-web/frontapi/game/reward/add', data),
    unknownOutcomeMessage: '奖励可能已经到账，请回到游戏查看',
  })

// Calls to the games' own server. This server identifies the member by a player's id, which expires after some time.

export interface GamePlayer {
  /** Id of the player, sent as `uid` with each call that needs a login. The id expires after some time. */
  token: string
  /** Id by which friends know the player. */
  userid: Id
  nickname?: string
}

const { request } = globalData

const postGameLogin = (token: string) =>
  request.post<{ token?: string } | null>('/app?r=api/h5apilogin', {
    token,
    model: systemInfo.model,
    vendor: systemInfo.brand,
  })
const loadPlayer = (uid: string) => request.post<GamePlayer | null>('/app?r=ucenter/getUserinfo', { uid })

async function logIn(token?: string | null) {
  const login = token && (await postGameLogin(token)).data?.token
  const player = login && (await loadPlayer(login)).data
  return player && player.token ? player : undefined
}

/**
 * Logs in with a new token from the shop. A token can be used once, so a try after a lost response gets another one.
 */
const logInWithNewToken = () => sendWithRetry(async () => logIn((await getGameToken()).data))

/** Login that is in progress. Calls that need the player's id wait for it. */
let runningLogin: Promise<GamePlayer> | undefined

/**
 * Logs the member into the games. If `token` is missing or isn't accepted, the app requests a new one. If this fails,
 * too, the app shows a message and leaves the current page.
 */
export function enterGame(token?: string): Promise<GamePlayer> {
  runningLogin ??= logInOrLeavePage(token)
  return runningLogin
}

async function logInOrLeavePage(token?: string): Promise<GamePlayer> {
  const page = router.pages.at(-1)
  const member = minCache.get('ut')
  let title = '登录信息为空'
  try {
    const player = (await logIn(token).catch(() => undefined)) ?? (await logInWithNewToken())
    // If another member has logged in while the response was on its way, `player` still belongs to the earlier member.
    if (player && minCache.get('ut') === member) {
      minCache.set('taobaoke_userinfo', player.token)
      return player
    }
  } catch (error) {
    if (error instanceof PhoneError) title = '网络不给力，请稍后再试'
  } finally {
    runningLogin = undefined
  }
  const refusal = { code: 'no-player', message: title }
  // If another page covers the game now, such as the shop's login, the tap fails silently: `showError` ignores the
  // status 401.
  if (router.pages.at(-1) !== page) throw { ...refusal, statusCode: 401 }
  await showRefusalAndLeave(refusal, 3000)
  throw refusal
}

const loadPlayerId = async () => (!runningLogin && minCache.get('taobaoke_userinfo')) || (await enterGame()).token

interface ResponseRules {
  isSuccess?: (code: unknown, data: unknown) => boolean
  /** Message that is thrown if the server refuses without a message of its own. */
  defaultMessage?: string
  /** Default values for fields that the response leaves out. */
  none?: object
}

const expiredIdCode = 401
const isSuccessCode = (code: unknown) => Number(code) === 200

/** Returns the response. Throws it if the server has refused. */
function responseUnlessRefused<Data>(
  response: GameReply<Data>,
  { isSuccess = isSuccessCode, defaultMessage = '', none }: ResponseRules = {},
): GameReply<Data> {
  if (isSuccess(response?.code, response?.data))
    return none ? { ...response, data: { ...none, ...response.data } } : response
  throw { ...response, msg: response?.msg || defaultMessage }
}

async function callGameServer<Data = null>(
  action: string,
  fields: object = {},
  rules?: ResponseRules,
): Promise<GameReply<Data>> {
  const uid = await loadPlayerId()
  const send = (uid: string) => request.post<Data>(`/app?r=${action}`, { ...fields, uid })
  const response = await send(uid)
  if (Number(response?.code) !== expiredIdCode) return responseUnlessRefused(response, rules)
  // Deletes the expired id of the player, but not a new id that another call has requested in the meantime.
  if (minCache.get('taobaoke_userinfo') === uid) minCache.delete('taobaoke_userinfo')
  return responseUnlessRefused(await send(await loadPlayerId()), rules)
}

/**
 * Returns the response with a list as its data. If there are no rows, the server may send something else, such as null.
 */
const withListData = <Row>(response: GameReply<Row[]>) => ({
  ...response,
  data: Array.isArray(response.data) ? response.data : [],
})
const loadRows = async <Row>(action: string, fields: object) =>
  withListData(await callGameServer<Row[]>(action, fields))

/** Sends an action of the player and returns the response's data. Shows the server's message on success, too. */
async function sendActionAndShowMessage<Data = null>(
  action: string,
  fields?: object,
  rules?: ResponseRules,
): Promise<Data> {
  const { data, msg } = await callGameServer<Data>(action, fields, rules)
  if (msg) showToast({ title: msg })
  return data
}

/**
 * Sends an action that the server would refuse a second time. After a lost response, `find` asks the server whether the
 * action has succeeded. If so, the message `successMessage` is shown.
 */
const sendActionOnce = <Data, Before, Found>(
  action: string,
  fields: object,
  successMessage: string,
  { before, find }: { before?: () => Promise<Before>; find: (before: Before) => Promise<Found | false | undefined> },
  rules?: ResponseRules,
) =>
  sendOnce({
    name: [action, ...Object.values(fields)].join(' '),
    before,
    send: () => sendActionAndShowMessage<Data>(action, fields, rules),
    async find(stateBefore: Before) {
      const found = await find(stateBefore)
      if (found) showToast({ title: successMessage })
      return found
    },
  })

/** Fields that the chicken game and the orchard game have in common. */
interface GameInfo {
  /**
   * Numbers of the bubbles that the player has claimed today, from 1 to 9. Bubbles are gifts of feed or water drops in
   * the game's picture.
   */
  LingquArr: number[]
  /** Feed or water drops that the player gets from one bubble, in grams. */
  chuopaopao_num: number
  headimg?: string
}

export interface ChickenInfo extends GameInfo {
  /** Feed that the player has, in grams. */
  siliao: number
  /** Number of eggs. */
  jidan: number
  /** Feed that the chicken needs for an egg, in grams. */
  chandan_siliao_num: number
  /** Feed that the chicken has eaten for the next egg, in grams. */
  chandan_jindu: number
  /** Time at which the current meal ends, in seconds since 1970. */
  chishi_endtime: number
}

export interface TreeInfo {
  /** Number of fruits. */
  guoshi: number
  /** Level of the tree, from 1 to 8. */
  shu_level: number
  /** Progress towards the next fruit, from 0 to `jindu_maximum`, or to `chandan_jiaoshui_cishu` for a friend's tree. */
  changuoshi_jindu: number
  /** Message from the tree to the player. */
  msg?: string
}

export interface OrchardInfo extends GameInfo, TreeInfo {
  /** Drops of water that the player has, in grams. */
  shuidi: number
  /** Value of `changuoshi_jindu` at which the tree bears a fruit. */
  jindu_maximum: number
}

export interface FriendOrchardInfo extends TreeInfo {
  headimg?: string
  /** Value of `changuoshi_jindu` at which the tree bears a fruit. */
  chandan_jiaoshui_cishu: number
}

/**
 * Daily tasks of the chicken game. In the fields' names, "sign" means signing in, "daka" a meal, and "liulan" looking
 * around the shop.
 */
export interface ChickenTaskState {
  /** 1 if the player has signed in today. */
  is_yjsign: number
  /** Feed for signing in, in grams. */
  yj_sign_siliao_num: number
  /** Reward for one meal, in grams of feed. `weiyang`, which feeds the chicken, adds the reward by itself. */
  yj_daka_siliao_num: number
  /** Number of rewarded meals today. */
  yj_dakaCishu: number
  /** Largest number of rewarded meals per day. */
  yj_daka_cishu: number
  /** Feed for looking around the shop once, in grams. */
  yj_liulan_siliao_num: number
  /** 1 if the player has already had all of today's rewarded visits to the shop. */
  is_liulanShop: number
  /** Number of rewarded visits to the shop today. */
  yj_liulan_count: number
  /** Largest number of rewarded visits to the shop per day. */
  yj_liulan_day_limit: number
}

/**
 * Daily tasks of the orchard game. In the fields' names, "sign" means signing in, and "liulan" looking around the shop.
 */
export interface OrchardTaskState {
  /** 1 if the player has signed in today. */
  is_orchard_sign: number
  /** Drops for signing in, in grams. */
  orchard_sign_shuidi_num: number
  /** 1 if the player has already had all of today's rewarded visits to the shop. */
  is_liulanShop: number
  /** Drops for looking around the shop once, in grams. */
  orchard_liulan_shuidi_num: number
  /** Number of rewarded visits to the shop today. */
  orchard_liulan_count: number
  /** Largest number of rewarded visits to the shop per day. */
  orchard_liulan_day_limit: number
}

/**
 * Amount of feed or drops, in grams. In the response to an action, this is the player's new total, which may be
 * missing. In a friend's row, this is the gift for inviting the friend.
 */
export interface Reward {
  siliao_num?: number
  shuidi_num?: number
}

export interface GameFriend extends Reward {
  /** Id of a friend. */
  fid?: Id
  /**
   * Id with which `claimInvitationGift` claims the gift for inviting this person. Other friends are identified by
   * `fid`.
   */
  id?: Id
  headimg?: string
  nickname?: string
  /** 1 if the player has claimed the gift for inviting this person. */
  is_jiangli?: number
  /** Whether the player has invited this person. Set by the app. */
  isInvited?: boolean
}

export interface GameLogRow {
  id: Id
  /**
   * Kind of goods that the player has gained or lost: "jidan" eggs, "guoshi" fruits, "siliao" feed, "shuidi" drops,
   * "jifen" points.
   */
  moldType: string
  /**
   * Action that has changed the goods. The app knows these:
   * - "duihuan": the harvest was exchanged
   * - "toushuidi": drops were taken from a friend
   * - "zhuanpan": a draw
   * - "orchard_sign": signing in to the orchard
   * - "yj_daka": a rewarded meal
   * - "liulan_shop", "liulan_watershop": looking around the shop
   * - "weiyang", "jiaoshui", "adsiliao", "adshuidi": the calls with these names
   */
  action: string
  /** Description of the action. For a draw, this is the `name` of the prize. */
  content?: string
  /** Change with its sign and unit, such as "+5g". */
  num: string
  addtime?: string
}

export interface RankingEntry {
  headimg?: string
  nickname?: string
  /** Eggs or fruits that the player has harvested in the ranking's period. */
  num: number
}

/** Ranking of the players, the best first. */
export interface GameRanking {
  list: RankingEntry[]
  /** The player's own result. `is_bang` is 1 if the player is on the list. Only then is `mingci` the player's rank. */
  oneself: { headimg?: string; num?: number; is_bang?: number; mingci?: number }
}

export const rankingPeriods = { today: 1, ever: 2 } as const
/**
 * Lists of friends. Only the orchard has a separate list of people whom the player has invited (`guests`). The chicken
 * game has them among the friends.
 */
export const friendLists = { friends: 0, guests: 1 } as const

/**
 * Finds out from a game's log whether an action has succeeded. Lines of the log may have the same id, so each is
 * identified by its content, and by the number of older lines with the same content.
 */
const findByNewLogLine = (game: string, matches: (line: GameLogRow) => boolean) =>
  findByNewRow(async () => {
    const { data } = await loadRows<GameLogRow>(`${game}/getZujiList`, { page: 1, limit: 100 })
    const lines = data.filter(matches).map((line) => ({ ...line, id: JSON.stringify(line) }))
    return lines.map((line, index) => ({
      ...line,
      id: line.id + lines.slice(index).filter(({ id }) => id === line.id).length,
    }))
  })

const isGiftClaimed = ({ is_jiangli }: GameFriend) => Number(is_jiangli) === 1

/**
 * Returns the player's friends or the people whom the player has invited, each with `isInvited`. In the chicken game,
 * only the rows of invited people contain a gift.
 */
async function loadFriends(game: string, fields: Paging & { type?: number }) {
  const response = await loadRows<GameFriend>(`${game}/friendList`, fields)
  const hasGift = ({ is_jiangli, siliao_num }: GameFriend) =>
    siliao_num !== 0 && (is_jiangli ?? siliao_num) !== undefined
  const isInvited = game === 'orchard' ? () => fields.type === friendLists.guests : hasGift
  return { ...response, data: response.data.map((row) => ({ ...row, isInvited: isInvited(row) })) }
}

async function loadFeedOrDropsBalance(game: string): Promise<Reward> {
  const { data } = await callGameServer<{ siliao?: number; shuidi?: number }>(`${game}/getGameinfo`)
  return { siliao_num: data.siliao, shuidi_num: data.shuidi }
}

/** Calls that both games have in common. `guests` is the filter for people whom the player has invited. */
const createSharedApi = (game: string, guests: { type?: number }) => ({
  duihuan: () =>
    sendActionOnce(
      `${game}/duihuan`,
      {},
      '兑换成功',
      findByNewLogLine(game, ({ action }) => action === 'duihuan'),
    ),
  /**
   * Returns the log of the game. For the `action` "chanjidan", the server has to return all lines about eggs, gained or
   * lost.
   */
  getZujiList: (fields: Paging & { action?: string }) => loadRows<GameLogRow>(`${game}/getZujiList`, fields),
  getPaihang: (type: CodeOf<typeof rankingPeriods>) =>
    callGameServer<GameRanking>(`${game}/getPaihang`, { type }, { none: { list: [], oneself: {} } }),
  friendList: (fields: Paging & { type?: number }) => loadFriends(game, fields),
  deleteFriend(fid?: Id) {
    const loadAllFriends = async () => (await loadFriends(game, { page: 1, limit: 100 })).data
    return sendActionOnce(
      `${game}/deleteFriend`,
      { fid },
      '已删除好友',
      findByRowMissingFromPage(loadAllFriends, fid, 'fid'),
    )
  },
  /** Claims the gift for inviting one person, identified by the `id` of their row. */
  claimInvitationGift: (yquserid?: Id) => claimGiftsOnce(game, 'yaoqingJl', { yquserid }, guests),
  /** Claims the gifts for all people whom the player has invited. */
  claimAllInvitationGifts: () => claimGiftsOnce(game, 'yjYaoqingJl', {}, guests),
})

const claimGiftsOnce = (game: string, action: string, fields: { yquserid?: Id }, guests: { type?: number }) =>
  sendActionOnce<Reward | null, undefined, Reward>(`${game}/${action}`, fields, '领取成功', {
    async find() {
      const { data } = await loadFriends(game, { page: 1, limit: 100, ...guests })
      const { yquserid } = fields
      const invited = data.filter(({ id, isInvited }) => isInvited && (!yquserid || sameId(id, yquserid)))
      return invited.every(isGiftClaimed) && loadFeedOrDropsBalance(game)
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
/**
 * Returns defaults for the response to an action: all fields of `figures` as `undefined`. With 0, the app wouldn't
 * request a value that the response leaves out.
 */
const withUndefinedValues = (figures: object) =>
  Object.fromEntries(Object.keys(figures).map((name) => [name, undefined]))
/**
 * Returns whether the player has already claimed the feed or the water drops in bubble number `adid` today. Each bubble
 * can be claimed once a day.
 */
const isBubbleClaimed = ({ LingquArr }: GameInfo, adid: number) => LingquArr.some((id) => Number(id) === adid)

// Fields in the response to an action, such as `siliao` or `shuidi`, are the new totals, the same as those from
// `getGameinfo`.

export const chickenApi = {
  ...createSharedApi('yangji', {}),
  getGameinfo: () => callGameServer<ChickenInfo>('yangji/getGameinfo', {}, { none: { ...noneClaimed, ...emptyYard } }),
  adsiliaoCheck: (adid: number) => callGameServer('yangji/adsiliao', { adid, type: 'check' }),
  adsiliao: (adid: number) =>
    sendActionOnce<{ siliao: number } | null, undefined, { siliao: number }>('yangji/adsiliao', { adid }, '领取成功', {
      async find() {
        const { data } = await chickenApi.getGameinfo()
        return isBubbleClaimed(data, adid) && { siliao: data.siliao }
      },
    }),
  weiyang: () =>
    sendOnce({
      name: 'yangji/weiyang',
      send: () =>
        callGameServer<Omit<ChickenInfo, keyof GameInfo | 'chandan_siliao_num'>>(
          'yangji/weiyang',
          {},
          { none: withUndefinedValues(emptyYard) },
        ),
      async find() {
        const now = await chickenApi.getGameinfo()
        return Number(now.data.chishi_endtime) * 1000 > serverNow() && now // a time in the past belongs to an earlier meal
      },
    }),
  loadTaskState: () => callGameServer<ChickenTaskState>('yangji/renwuState', {}, { none: noFeedYet }),
  /** Signs in for today. In this call, the code 0 means success and 200 a refusal. */
  sign: () =>
    sendActionOnce<Reward | null, undefined, Reward>(
      'yangji/sign',
      {},
      '签到成功',
      {
        find: async () =>
          !!Number((await chickenApi.loadTaskState()).data.is_yjsign) && loadFeedOrDropsBalance('yangji'),
      },
      { isSuccess: (code) => String(code) === '0' },
    ),
  addFriend: (friend_userid: Id) =>
    sendWithRetry(() => sendActionAndShowMessage('yangji/addFriend', { friend_userid })),
}

export const orchardApi = {
  ...createSharedApi('orchard', { type: friendLists.guests }),
  getGameinfo: () => callGameServer<OrchardInfo>('orchard/getGameinfo', {}, { none: { ...noneClaimed, ...bareTree } }),
  adshuidi: (adid: number) =>
    sendActionOnce<{ shuidi: number } | null, undefined, { shuidi: number }>('orchard/adshuidi', { adid }, '领取成功', {
      async find() {
        const { data } = await orchardApi.getGameinfo()
        return isBubbleClaimed(data, adid) && { shuidi: data.shuidi }
      },
    }),
  /**
   * Waters the tree. Each request waters the tree again, so a request isn't repeated after a lost response. Instead,
   * the page loads the tree's state.
   */
  jiaoshui: () =>
    callGameServer<Omit<OrchardInfo, keyof GameInfo>>('orchard/jiaoshui', {}, { none: withUndefinedValues(bareTree) }),
  loadTaskState: () => callGameServer<OrchardTaskState>('orchard/renwuState', {}, { none: noDropsYet }),
  sign: () =>
    sendActionOnce<Reward | null, undefined, Reward>('orchard/sign', {}, '签到成功', {
      find: async () =>
        !!Number((await orchardApi.loadTaskState()).data.is_orchard_sign) && loadFeedOrDropsBalance('orchard'),
    }),

  getOtherGameinfo: (otherId: Id) =>
    callGameServer<FriendOrchardInfo>('orchard/getOtherGameinfo', { otherId }, { none: bareTree }),
  haoyoujiaoshui: (otherId: Id) =>
    sendActionAndShowMessage<TreeInfo & { shuidi: number }>(
      'orchard/haoyoujiaoshui',
      { otherId },
      { none: withUndefinedValues(friendsTree) },
    ),
  toushuidi: (otherId: Id) =>
    sendActionOnce(
      'orchard/toushuidi',
      { otherId },
      '收取成功',
      findByNewLogLine('orchard', ({ action, num }) => action === 'toushuidi' && Number.parseInt(num) > 0),
      { isSuccess: () => true },
    ),
}

export interface WheelPrize {
  id: Id
  name: string
  icon?: string
  /** Kind of prize. 0 or missing means no prize. */
  type?: number | string
}

export interface WheelPrizeRecord {
  content?: string
  addtime?: string
}

/**
 * Rules for the responses of the wheel of fortune. The codes 200 and 0 mean success. Any other code also means success
 * if the response has rows, since refusals have none.
 */
const wheelRules: ResponseRules = {
  isSuccess: (code, data) => isSuccessCode(code) || String(code) === '0' || (Array.isArray(data) && data.length > 0),
}

export const wheelApi = {
  loadPrizes: async () => withListData(await callGameServer<WheelPrize[]>('zhuanpan/zhuanpanConfig', {}, wheelRules)),
  /**
   * Draws a prize and returns its `id`. Each draw costs an egg. After a lost response, the prize is found in the game's
   * log. There, the line for the prize has to be above the line for the egg that the draw has cost.
   */
  playReward: () =>
    sendOnce({
      name: 'zhuanpan/playReward',
      send: () => callGameServer<{ id?: Id }>('zhuanpan/playReward', {}, { defaultMessage: '失败', none: {} }),
      ...withResponseFromRow(
        findByNewLogLine('yangji', ({ action }) => action === 'zhuanpan'),
        async ({ content }) => {
          const { data: prizes } = await wheelApi.loadPrizes()
          return { data: { id: prizes.find(({ name }) => name === content)?.id } }
        },
      ),
    }),
  loadOwnPrizes: () => callGameServer<WheelPrizeRecord[] | null>('zhuanpan/myPrizelist', {}, wheelRules),
}

export interface GameNotice {
  id: Id
  title?: string
}

export interface GameArticle {
  title?: string
  /** Text of the article, as HTML. */
  article?: string
}

export const loadGameNotices = async (fields: Paging) =>
  withListData(responseUnlessRefused(await request.post<GameNotice[]>('/app?r=ucenter/helpList', fields)))
export const loadGameArticle = (id: Id) =>
  callGameServer<GameArticle | null>('ucenter/helpdetail', { id }, { defaultMessage: '内容获取失败' })
