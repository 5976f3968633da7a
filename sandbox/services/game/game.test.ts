/*
 * Plays the mini-games through their own service, from the login to meals, bubbles, watering, the
 * wheel, friends and invitations. `enterGames` takes a shopper through the login and returns a
 * player who can call the games with their key and read the points in the shop's wallet. The tests
 * move the shared clock forward to end meals, expire keys and start a new day. Several
 * expectations build on the state left by the lines before them, so the order of the steps
 * matters.
 */
import { expect, it } from 'vitest'
import type { WheelPrize } from '@/api/game'
import { logInOrRegister, logInMember, newShopper, type Shopper } from '../../testing'
import { day, hour, minute, moveClock, now } from '../../world'

/**
 * The games recognise a player by `uid` in the form, not by the shop's login, so a guest can send
 * the calls of all players.
 */
const guest = newShopper()

/**
 * The body is a form, so numbers reach the handlers as text. The cast only satisfies the types;
 * `URLSearchParams` does the conversion.
 */
const callGameService = (action: string, fields: Record<string, string | number> = {}) =>
  guest.call(`/app?r=${action}`, {
    method: 'POST',
    body: new URLSearchParams(fields as Record<string, string>),
    headers: { 'content-type': 'application/x-www-form-urlencoded' },
  })

const requestEntryToken = async (shopper: Shopper): Promise<string> =>
  (await shopper.get('/membra-web/frontapi/game/getTokenByUserId')).data

/** Logs in to the mini-games by the same calls as the app. */
async function enterGames(shopper: Shopper) {
  const login = await callGameService('api/h5apilogin', {
    token: await requestEntryToken(shopper),
    model: 'X',
    vendor: 'Y',
  })
  // The token of the first answer is sent as `uid` and exchanged for the one used in play.
  const { data } = await callGameService('ucenter/getUserinfo', { uid: login.data.token })
  return {
    ...(data as { token: string; userid: string; nickname: string }),
    // `uid` comes last, so the given fields can't replace the player's key.
    callAsPlayer: (action: string, fields = {}) => callGameService(action, { ...fields, uid: data.token }),
    // Read from the shop, to show that points won in the games really reach the wallet.
    loadPoints: async () => (await shopper.get('/membra-web/frontapi/mywallet/detail/get')).data.integration,
  }
}
type Player = Awaited<ReturnType<typeof enterGames>>

it('a token for the mini-games logs a member in only once, and within a minute', async () => {
  const shopper = await logInMember()
  const token = await requestEntryToken(shopper)
  expect((await callGameService('api/h5apilogin', { token })).data.token).toBeTruthy()
  // The first use consumed the token, so the same request now brings no data.
  expect((await callGameService('api/h5apilogin', { token })).data).toBeUndefined()
  const late = await requestEntryToken(shopper)
  // At exactly one minute the token no longer works.
  moveClock(minute)
  expect((await callGameService('api/h5apilogin', { token: late })).data).toBeUndefined()

  const { callAsPlayer, token: uid, userid } = await enterGames(shopper)
  expect((await callAsPlayer('yangji/getGameinfo')).code).toBe(200)
  // A friend knows the player's `userid`, which must not work as a login.
  expect((await callGameService('yangji/getGameinfo', { uid: userid })).code).toBe(401)
  // The key of the games must not open the shop either, which answers with its own code for a
  // missing login.
  shopper.useToken(uid)
  expect((await shopper.get('/membra-web/frontapi/mywallet/detail/get')).code).toBe('99')
  // Two hours later the key for playing has expired too.
  moveClock(2 * hour)
  expect((await callAsPlayer('yangji/getGameinfo')).code).toBe(401)
})

it('a chicken eats one meal at a time, and lays an egg after the second', async () => {
  const player = await enterGames(await logInOrRegister('19900000001'))
  const { callAsPlayer } = player
  expect((await callAsPlayer('yangji/adsiliao', { adid: 1, type: 'check' })).code).toBe(200) // a request with the type `check` adds no feed
  const loadChickenState = async () => (await callAsPlayer('yangji/getGameinfo')).data
  expect(await loadChickenState()).toMatchObject({ siliao: 100, jidan: 0, chandan_jindu: 0, chishi_endtime: 0 })

  const meal = await callAsPlayer('yangji/weiyang')
  // A meal with its reward costs 40g on balance, so the feed goes from 100 to 60 and then to 20.
  expect(meal.data).toMatchObject({ siliao: 60, chandan_jindu: 50, jidan: 0 })
  expect(meal.data.chishi_endtime * 1000 - now()).toBeGreaterThan(2 * minute)
  expect((await callAsPlayer('yangji/weiyang')).code).not.toBe(200)
  // The refused second meal must not have cost any feed.
  expect((await loadChickenState()).siliao).toBe(60)
  // Long enough for the meal to end, after which the chicken can be fed again.
  moveClock(3 * minute)

  // Progress is full as soon as the second meal starts, but the egg is still missing until that
  // meal is over.
  expect((await callAsPlayer('yangji/weiyang')).data).toMatchObject({ chandan_jindu: 100, jidan: 0 })
  moveClock(3 * minute)
  // The egg has been laid, and the progress starts again from 0.
  expect(await loadChickenState()).toMatchObject({ siliao: 20, jidan: 1, chandan_jindu: 0, chishi_endtime: 0 })
  expect((await callAsPlayer('yangji/weiyang')).code).not.toBe(200) // too little feed is left
})

it.each([
  ['yangji', 'adsiliao', 'siliao', 100],
  ['orchard', 'adshuidi', 'shuidi', 30],
])('each reward bubble of the game %s can be collected once a day', async (game, action, food, start) => {
  const { callAsPlayer } = await enterGames(await logInOrRegister('19900000002'))
  const claimBubble = (adid: unknown) => callAsPlayer(`${game}/${action}`, { adid })
  // A bubble adds 10 to the new player's balance: 100 becomes 110 for the chicken, and 30 becomes
  // 40 in the orchard.
  expect((await claimBubble(3)).data[food]).toBe(start + 10)
  // 3 has just been collected, and the other values name no bubble that can be.
  for (const adid of [3, 0, 10, 1.5, 'x']) expect((await claimBubble(adid)).code).not.toBe(200)
  const { data } = await callAsPlayer(`${game}/getGameinfo`)
  // The refused claims have changed neither the balance nor the list of collected bubbles.
  expect([data[food], data.LingquArr]).toEqual([start + 10, [3]])
  moveClock(day)
  // The key doesn't last for a day, so the same member has to enter again.
  const tomorrow = await enterGames(await logInOrRegister('19900000002'))
  expect((await tomorrow.callAsPlayer(`${game}/getGameinfo`)).data.LingquArr).toEqual([])
})

it('watering makes the tree grow, and its fruits can be exchanged for points', async () => {
  const player = await enterGames(await logInMember())
  const { callAsPlayer, loadPoints } = player
  const before = (await callAsPlayer('orchard/getGameinfo')).data
  // The tree is one watering short of a fruit, with 7 of 8 steps done.
  expect(before).toMatchObject({ shu_level: 6, guoshi: 1, changuoshi_jindu: 7, jindu_maximum: 8 })
  const { data, msg } = await callAsPlayer('orchard/jiaoshui')
  // The eighth step brings a fruit and a level and sets the progress back to 0, for 10 units of
  // water.
  expect(data).toMatchObject({ shu_level: 7, guoshi: 2, changuoshi_jindu: 0, shuidi: before.shuidi - 10 })
  expect(msg).toContain('1颗果实')

  const sum = await loadPoints()
  expect((await callAsPlayer('orchard/duihuan')).code).toBe(200)
  // A fruit is worth one point, so two fruits add 2.
  expect(await loadPoints()).toBe(sum + 2)
  // All fruits went in the first exchange, so there is nothing left for a second one.
  expect((await callAsPlayer('orchard/duihuan')).code).not.toBe(200)
  expect((await callAsPlayer('orchard/getGameinfo')).data.guoshi).toBe(0)
})

it('browsing the shop earns chicken feed only after the full time, and three times a day', async () => {
  const shopper = await logInMember()
  const { callAsPlayer } = await enterGames(shopper)
  const claimReward = async (type: number | '') =>
    (await shopper.post('/membra-web/frontapi/game/reward/add', { type })).code === '0'
  const beginVisit = (key: string) => shopper.get('/api/frontapi/cms/module/setting/get', { key })
  const { siliao } = (await callAsPlayer('yangji/getGameinfo')).data

  // Without a visit that was begun, there is nothing to claim.
  expect(await claimReward(1)).toBe(false)
  // Each round is one full visit. The fourth lasts just as long but is over the daily limit.
  for (const isRewarded of [true, true, true, false]) {
    // Loading this setting is what starts the timed visit.
    expect((await beginVisit('chickenGameConfig')).data).toBe('1,,10')
    moveClock(8000)
    // Eight seconds are too short. The refusal leaves the visit open, since one more second is
    // enough for the claim below.
    expect(await claimReward(1)).toBe(false)
    moveClock(1000)
    // The claims run one after the other: an empty type names no task, type 2 belongs to the
    // orchard, whose visit was not begun, and the second claim for type 1 finds the visit used up.
    expect([await claimReward(''), await claimReward(2), await claimReward(1), await claimReward(1)]).toEqual([
      false,
      false,
      isRewarded,
      false,
    ])
  }
  // Three rewarded visits of 20g each make 60.
  expect((await callAsPlayer('yangji/getGameinfo')).data.siliao).toBe(siliao + 60)
  expect((await callAsPlayer('yangji/renwuState')).data).toMatchObject({ yj_liulan_count: 3, is_liulanShop: 1 })
  // The orchard counts its own visits, so the limit reached above doesn't touch it.
  expect((await callAsPlayer('orchard/renwuState')).data).toMatchObject({ orchard_liulan_count: 0, is_liulanShop: 0 })
})

it('prizes won on the wheel appear in the prize list and the log, and their points are credited', async () => {
  const { callAsPlayer, loadPoints } = await enterGames(await logInMember())
  const { jidan } = (await callAsPlayer('yangji/getGameinfo')).data
  expect(jidan).toBeGreaterThan(3)
  const prizes: WheelPrize[] = (await callAsPlayer('zhuanpan/zhuanpanConfig')).data
  const start = await loadPoints()
  const drawn: WheelPrize[] = []
  for (let turn = 0; turn < 4; turn++) {
    const { id } = (await callAsPlayer('zhuanpan/playReward')).data
    // Added at the front, so that the order matches the lists below, which start with the latest.
    drawn.unshift(prizes.find((prize) => prize.id === id)!)
  }
  const prizeNamesOf = (rows: WheelPrize[]) => rows.map(({ name }) => name)
  // A result without a `type` is a blank: it appears in the log but not in the list of prizes.
  const won = drawn.filter(({ type }) => type)
  const logTextsOf = (rows: { content: string }[]) => rows.map(({ content }) => content)
  expect(logTextsOf((await callAsPlayer('zhuanpan/myPrizelist')).data)).toEqual(prizeNamesOf(won))
  const log = logTextsOf((await callAsPlayer('yangji/getZujiList', { page: 1, limit: 10 })).data)
  // The log also has an entry for each turn taken, which is removed here to leave the results
  // alone.
  expect(log.filter((text) => text !== '拼手气一次').slice(0, 4)).toEqual(prizeNamesOf(drawn))
  // Points are read from the start of the name, so `5积分` counts 5 and any other prize counts 0.
  const pointsWon = won.map(({ name }) => Number(/^(\d+)积分/.exec(name)?.[1] ?? 0))
  expect(await loadPoints()).toBe(start + pointsWon.reduce((sum, count) => sum + count, 0))
})

it('two friends in the orchard see the same fruits, visits and ranking', async () => {
  const one = await enterGames(await logInMember())
  const other = await enterGames(await logInMember('13900000000'))
  // Looks for the row by nickname, so that the `fid` found there can be compared with the id from
  // the friend's own login.
  const findFriendRow = async ({ callAsPlayer }: Player, { nickname }: Player) =>
    (await callAsPlayer('orchard/friendList', { type: 0, page: 1, limit: 10 })).data.find(
      (row: any) => row.nickname === nickname,
    )
  expect((await findFriendRow(one, other)).fid).toBe(other.userid)
  expect((await findFriendRow(other, one)).fid).toBe(one.userid)

  const visit = { otherId: one.userid }
  const before = (await one.callAsPlayer('orchard/getGameinfo')).data
  // The friend's watering completes the same last step as the owner's would, so the tree gains a
  // fruit and a level.
  expect((await other.callAsPlayer('orchard/haoyoujiaoshui', visit)).data).toMatchObject({ guoshi: 2, shu_level: 7 })
  expect((await other.callAsPlayer('orchard/toushuidi', visit)).code).toBe(200)
  // A second collection from the same orchard is refused.
  expect((await other.callAsPlayer('orchard/toushuidi', visit)).code).not.toBe(200)
  const after = (await one.callAsPlayer('orchard/getGameinfo')).data
  // The owner loses 5 units of water to the visit and pays nothing for the friend's watering.
  expect(after).toMatchObject({ guoshi: 2, shu_level: 7, shuidi: before.shuidi - 5 })
  const seen = (await other.callAsPlayer('orchard/getOtherGameinfo', visit)).data
  expect([seen.guoshi, seen.changuoshi_jindu]).toEqual([after.guoshi, after.changuoshi_jindu])

  const loadLogText = async ({ callAsPlayer }: Player) =>
    (await callAsPlayer('orchard/getZujiList', { page: 1, limit: 10 })).data.map((row: any) => row.content).join()
  expect(await loadLogText(one)).toContain('阿远收走了水滴')
  expect(await loadLogText(other)).toContain('从小满的果园收水滴')

  const loadRanking = async ({ callAsPlayer }: Player) => (await callAsPlayer('orchard/getPaihang', { type: 2 })).data
  const [ours, theirs] = [await loadRanking(one), await loadRanking(other)]
  expect(ours.list).toEqual(theirs.list)
  // `mingci` starts at 1 and the list at 0. The player's own line has to agree with the row at
  // that rank.
  expect(ours.list[ours.oneself.mingci - 1]).toMatchObject({ nickname: '小满', num: ours.oneself.num })

  expect((await one.callAsPlayer('orchard/deleteFriend', { fid: other.userid })).code).toBe(200)
  // Ending the friendship on one side removes it on the other as well.
  expect(await findFriendRow(other, one)).toBeUndefined()
  // The orchard can no longer be visited either.
  expect((await other.callAsPlayer('orchard/getOtherGameinfo', visit)).code).not.toBe(200)
})

it('opening an invitation makes two players friends, and rewards the inviter once in each game', async () => {
  const host = await enterGames(await logInOrRegister('19900000003'))
  const visitor = await enterGames(await logInOrRegister('19900000004'))
  const openInvitationCard = () => visitor.callAsPlayer('yangji/addFriend', { friend_userid: host.userid })
  expect((await openInvitationCard()).code).toBe(200)
  // Opening the card again must not add a second invitation, and the list below holds exactly one
  // row.
  await openInvitationCard()
  // The card was opened in the chicken game, yet the guest is listed in the orchard, because both
  // games share the invitations.
  const guests = (await host.callAsPlayer('orchard/friendList', { type: 1, page: 1, limit: 10 })).data
  expect(guests).toEqual([expect.objectContaining({ id: visitor.userid, shuidi_num: 20, is_jiangli: 0 })])
  // The new player's 30 units of water and the gift of 20 make 50.
  expect((await host.callAsPlayer('orchard/yaoqingJl', { yquserid: visitor.userid })).data.shuidi_num).toBe(50)
  // The single invitation has been paid in the orchard, so collecting all finds nothing.
  expect((await host.callAsPlayer('orchard/yjYaoqingJl')).code).not.toBe(200)
  // The chicken game still owes its own reward, which raises the feed from 100 to 120.
  expect((await host.callAsPlayer('yangji/yjYaoqingJl')).data.siliao_num).toBe(120)

  // Ending the friendship and opening the card once more doesn't make the invitation payable
  // again.
  await host.callAsPlayer('yangji/deleteFriend', { fid: visitor.userid })
  await openInvitationCard()
  expect((await host.callAsPlayer('yangji/yjYaoqingJl')).code).not.toBe(200)
  // Players can't invite themselves.
  expect((await host.callAsPlayer('yangji/addFriend', { friend_userid: host.userid })).code).not.toBe(200)
})
