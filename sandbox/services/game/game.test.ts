import { expect, it } from 'vitest'
import type { WheelPrize } from '@/api/game'
import { join, member, newShopper, type Shopper } from '../../testing'
import { day, hour, minute, moveClock, now } from '../../world'

const guest = newShopper()

const send = (action: string, fields: Record<string, string | number> = {}) =>
  guest.call(`/app?r=${action}`, {
    method: 'POST',
    body: new URLSearchParams(fields as Record<string, string>),
    headers: { 'content-type': 'application/x-www-form-urlencoded' },
  })

const tokenOf = async (shopper: Shopper): Promise<string> =>
  (await shopper.get('/membra-web/frontapi/game/getTokenByUserId')).data

/** Logs in to the mini-games by the same calls as the app. */
async function enter(shopper: Shopper) {
  const login = await send('api/h5apilogin', { token: await tokenOf(shopper), model: 'X', vendor: 'Y' })
  const { data } = await send('ucenter/getUserinfo', { uid: login.data.token })
  return {
    ...(data as { token: string; userid: string; nickname: string }),
    play: (action: string, fields = {}) => send(action, { ...fields, uid: data.token }),
    points: async () => (await shopper.get('/membra-web/frontapi/mywallet/detail/get')).data.integration,
  }
}
type Player = Awaited<ReturnType<typeof enter>>

it('a token for the mini-games logs a member in only once, and within a minute', async () => {
  const shopper = await member()
  const token = await tokenOf(shopper)
  expect((await send('api/h5apilogin', { token })).data.token).toBeTruthy()
  expect((await send('api/h5apilogin', { token })).data).toBeUndefined()
  const late = await tokenOf(shopper)
  moveClock(minute)
  expect((await send('api/h5apilogin', { token: late })).data).toBeUndefined()

  const { play, token: uid, userid } = await enter(shopper)
  expect((await play('yangji/getGameinfo')).code).toBe(200)
  // A friend knows the player's `userid`, which must not work as a login.
  expect((await send('yangji/getGameinfo', { uid: userid })).code).toBe(401)
  shopper.use(uid)
  expect((await shopper.get('/membra-web/frontapi/mywallet/detail/get')).code).toBe('99')
  moveClock(2 * hour)
  expect((await play('yangji/getGameinfo')).code).toBe(401)
})

it('a chicken eats one meal at a time, and lays an egg after the second', async () => {
  const player = await enter(await join('19900000001'))
  const { play } = player
  expect((await play('yangji/adsiliao', { adid: 1, type: 'check' })).code).toBe(200) // only checks, adds no feed
  const state = async () => (await play('yangji/getGameinfo')).data
  expect(await state()).toMatchObject({ siliao: 100, jidan: 0, chandan_jindu: 0, chishi_endtime: 0 })

  const meal = await play('yangji/weiyang')
  expect(meal.data).toMatchObject({ siliao: 60, chandan_jindu: 50, jidan: 0 })
  expect(meal.data.chishi_endtime * 1000 - now()).toBeGreaterThan(2 * minute)
  expect((await play('yangji/weiyang')).code).not.toBe(200)
  expect((await state()).siliao).toBe(60)
  moveClock(3 * minute)

  expect((await play('yangji/weiyang')).data).toMatchObject({ chandan_jindu: 100, jidan: 0 })
  moveClock(3 * minute)
  expect(await state()).toMatchObject({ siliao: 20, jidan: 1, chandan_jindu: 0, chishi_endtime: 0 })
  expect((await play('yangji/weiyang')).code).not.toBe(200) // too little feed
})

it.each([
  ['yangji', 'adsiliao', 'siliao', 100],
  ['orchard', 'adshuidi', 'shuidi', 30],
])('each reward bubble of the game %s can be collected once a day', async (game, action, food, start) => {
  const { play } = await enter(await join('19900000002'))
  const claim = (adid: unknown) => play(`${game}/${action}`, { adid })
  expect((await claim(3)).data[food]).toBe(start + 10)
  for (const adid of [3, 0, 10, 1.5, 'x']) expect((await claim(adid)).code).not.toBe(200)
  const { data } = await play(`${game}/getGameinfo`)
  expect([data[food], data.LingquArr]).toEqual([start + 10, [3]])
  moveClock(day)
  const tomorrow = await enter(await join('19900000002'))
  expect((await tomorrow.play(`${game}/getGameinfo`)).data.LingquArr).toEqual([])
})

it('watering makes the tree grow, and its fruits can be exchanged for points', async () => {
  const player = await enter(await member())
  const { play, points } = player
  const before = (await play('orchard/getGameinfo')).data
  expect(before).toMatchObject({ shu_level: 6, guoshi: 1, changuoshi_jindu: 7, jindu_maximum: 8 })
  const { data, msg } = await play('orchard/jiaoshui')
  expect(data).toMatchObject({ shu_level: 7, guoshi: 2, changuoshi_jindu: 0, shuidi: before.shuidi - 10 })
  expect(msg).toContain('1颗果实')

  const sum = await points()
  expect((await play('orchard/duihuan')).code).toBe(200)
  expect(await points()).toBe(sum + 2)
  expect((await play('orchard/duihuan')).code).not.toBe(200)
  expect((await play('orchard/getGameinfo')).data.guoshi).toBe(0)
})

it('browsing the shop earns chicken feed only after the full time, and three times a day', async () => {
  const shopper = await member()
  const { play } = await enter(shopper)
  const claim = async (type: number | '') =>
    (await shopper.post('/membra-web/frontapi/game/reward/add', { type })).code === '0'
  const begin = (key: string) => shopper.get('/api/frontapi/cms/module/setting/get', { key })
  const { siliao } = (await play('yangji/getGameinfo')).data

  expect(await claim(1)).toBe(false)
  for (const isRewarded of [true, true, true, false]) {
    expect((await begin('chickenGameConfig')).data).toBe('1,,10')
    moveClock(8000)
    expect(await claim(1)).toBe(false)
    moveClock(1000)
    expect([await claim(''), await claim(2), await claim(1), await claim(1)]).toEqual([false, false, isRewarded, false])
  }
  expect((await play('yangji/getGameinfo')).data.siliao).toBe(siliao + 60)
  expect((await play('yangji/renwuState')).data).toMatchObject({ yj_liulan_count: 3, is_liulanShop: 1 })
  expect((await play('orchard/renwuState')).data).toMatchObject({ orchard_liulan_count: 0, is_liulanShop: 0 })
})

it('prizes won on the wheel appear in the prize list and the log, and their points are credited', async () => {
  const { play, points } = await enter(await member())
  const { jidan } = (await play('yangji/getGameinfo')).data
  expect(jidan).toBeGreaterThan(3)
  const prizes: WheelPrize[] = (await play('zhuanpan/zhuanpanConfig')).data
  const start = await points()
  const drawn: WheelPrize[] = []
  for (let turn = 0; turn < 4; turn++) {
    const { id } = (await play('zhuanpan/playReward')).data
    drawn.unshift(prizes.find((prize) => prize.id === id)!)
  }
  const namesOf = (rows: WheelPrize[]) => rows.map(({ name }) => name)
  const won = drawn.filter(({ type }) => type)
  const texts = (rows: { content: string }[]) => rows.map(({ content }) => content)
  expect(texts((await play('zhuanpan/myPrizelist')).data)).toEqual(namesOf(won))
  const log = texts((await play('yangji/getZujiList', { page: 1, limit: 10 })).data)
  expect(log.filter((text) => text !== '拼手气一次').slice(0, 4)).toEqual(namesOf(drawn))
  const pointsWon = won.map(({ name }) => Number(/^(\d+)积分/.exec(name)?.[1] ?? 0))
  expect(await points()).toBe(start + pointsWon.reduce((sum, count) => sum + count, 0))
})

it('two friends in the orchard see the same fruits, visits and ranking', async () => {
  const one = await enter(await member())
  const other = await enter(await member('13900000000'))
  const friendOf = async ({ play }: Player, { nickname }: Player) =>
    (await play('orchard/friendList', { type: 0, page: 1, limit: 10 })).data.find(
      (row: any) => row.nickname === nickname,
    )
  expect((await friendOf(one, other)).fid).toBe(other.userid)
  expect((await friendOf(other, one)).fid).toBe(one.userid)

  const visit = { otherId: one.userid }
  const before = (await one.play('orchard/getGameinfo')).data
  expect((await other.play('orchard/haoyoujiaoshui', visit)).data).toMatchObject({ guoshi: 2, shu_level: 7 })
  expect((await other.play('orchard/toushuidi', visit)).code).toBe(200)
  expect((await other.play('orchard/toushuidi', visit)).code).not.toBe(200)
  const after = (await one.play('orchard/getGameinfo')).data
  expect(after).toMatchObject({ guoshi: 2, shu_level: 7, shuidi: before.shuidi - 5 })
  const seen = (await other.play('orchard/getOtherGameinfo', visit)).data
  expect([seen.guoshi, seen.changuoshi_jindu]).toEqual([after.guoshi, after.changuoshi_jindu])

  const log = async ({ play }: Player) =>
    (await play('orchard/getZujiList', { page: 1, limit: 10 })).data.map((row: any) => row.content).join()
  expect(await log(one)).toContain('阿远收走了水滴')
  expect(await log(other)).toContain('从小满的果园收水滴')

  const ranking = async ({ play }: Player) => (await play('orchard/getPaihang', { type: 2 })).data
  const [ours, theirs] = [await ranking(one), await ranking(other)]
  expect(ours.list).toEqual(theirs.list)
  expect(ours.list[ours.oneself.mingci - 1]).toMatchObject({ nickname: '小满', num: ours.oneself.num })

  expect((await one.play('orchard/deleteFriend', { fid: other.userid })).code).toBe(200)
  expect(await friendOf(other, one)).toBeUndefined()
  expect((await other.play('orchard/getOtherGameinfo', visit)).code).not.toBe(200)
})

it('opening an invitation makes two players friends, and rewards the inviter once in each game', async () => {
  const host = await enter(await join('19900000003'))
  const visitor = await enter(await join('19900000004'))
  const open = () => visitor.play('yangji/addFriend', { friend_userid: host.userid })
  expect((await open()).code).toBe(200)
  await open()
  const guests = (await host.play('orchard/friendList', { type: 1, page: 1, limit: 10 })).data
  expect(guests).toEqual([expect.objectContaining({ id: visitor.userid, shuidi_num: 20, is_jiangli: 0 })])
  expect((await host.play('orchard/yaoqingJl', { yquserid: visitor.userid })).data.shuidi_num).toBe(50)
  expect((await host.play('orchard/yjYaoqingJl')).code).not.toBe(200)
  expect((await host.play('yangji/yjYaoqingJl')).data.siliao_num).toBe(120)

  await host.play('yangji/deleteFriend', { fid: visitor.userid })
  await open()
  expect((await host.play('yangji/yjYaoqingJl')).code).not.toBe(200)
  expect((await host.play('yangji/addFriend', { friend_userid: host.userid })).code).not.toBe(200)
})
