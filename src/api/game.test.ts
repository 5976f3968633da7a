import { beforeEach, expect, test, vi } from 'vitest'
import { PhoneError } from '@/kit/failure'
import { feedback } from '@/kit/feedback'
import { showError } from '@/utils/failures'
import { globalData } from '@/utils/global-data'
import { minCache } from '@/utils/min-cache'
import { minRequest } from '@/utils/request/min-request'
import { chickenApi, orchardApi, wheelApi } from './game'

const pages = vi.hoisted(() => [] as { id: string }[])
vi.mock('@/kit/pages', () => ({ router: { pages, back: () => pages.pop() } }))
beforeEach(() => {
  vi.restoreAllMocks()
  pages.splice(0, Infinity, { id: 'home' }, { id: 'games' }, { id: 'farm' })
})

const refusal = { message: '登录信息为空' }

test('a refused login to the game shows no toast if another page has opened meanwhile', async () => {
  vi.spyOn(minRequest, 'get').mockImplementation(async () => {
    pages.push({ id: 'notices' })
    return { code: '0', data: '' }
  })
  const error = await chickenApi.loadTaskState().catch((error) => error)
  expect(error).toMatchObject(refusal)
  showError(error)
  expect(feedback.toast).toBeUndefined()
})

test('a refused login to the game isn’t tried again, and closes only the game’s page', async () => {
  vi.useFakeTimers()
  const loadToken = vi.spyOn(minRequest, 'get').mockResolvedValue({ code: '0', data: '' })
  const refused = vi.fn()
  chickenApi.addFriend(7).catch(refused)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(refused).toHaveBeenCalledWith(expect.objectContaining(refusal))
  expect(loadToken).toHaveBeenCalledTimes(1)
  expect(pages).toHaveLength(2)
})

test('a game login that arrives after a change of member isn’t saved for the new one', async () => {
  minCache.set('ut', 'first')
  vi.spyOn(minRequest, 'get').mockResolvedValue({ code: '0', data: 'key' })
  vi.spyOn(globalData.request, 'post').mockImplementation(async () => {
    minCache.set('ut', 'next')
    pages.push({ id: 'login' })
    return { code: 200, data: { token: 'player' } }
  })
  await expect(chickenApi.loadTaskState()).rejects.toMatchObject(refusal)
  expect(minCache.get('taobaoke_userinfo')).toBeUndefined()
  minCache.delete('ut')
})

test('fields that are missing from the chicken game’s responses become 0 or an empty list', async () => {
  minCache.set('taobaoke_userinfo', 'player')
  vi.spyOn(globalData.request, 'post').mockResolvedValue({ code: 200, data: { chuopaopao_num: 10 } })
  expect((await chickenApi.getGameinfo()).data).toMatchObject({ chuopaopao_num: 10, LingquArr: [], jidan: 0 })
  expect((await chickenApi.loadTaskState()).data).toMatchObject({ yj_daka_siliao_num: 0, yj_liulan_day_limit: 0 })
  minCache.delete('taobaoke_userinfo')
})

test.each([undefined, null, '', {}])('the friend list is empty if the game’s server sends %j', async (data) => {
  minCache.set('taobaoke_userinfo', 'player')
  vi.spyOn(globalData.request, 'post').mockResolvedValue({ code: 200, data })
  expect((await chickenApi.friendList({ page: 1, limit: 10 })).data).toEqual([])
  minCache.delete('taobaoke_userinfo')
})

test('in the chicken game, friends with a gift count as invited by the player', async () => {
  minCache.set('taobaoke_userinfo', 'player')
  const data = [
    { id: 1, fid: 7 },
    { id: 8, fid: 8, siliao_num: 50 },
    { id: 9, is_jiangli: 1 },
    { id: 4, fid: 10, is_jiangli: 0, siliao_num: 0 },
  ]
  vi.spyOn(globalData.request, 'post').mockResolvedValue({ code: 200, data })
  const friends = (await chickenApi.friendList({ page: 1, limit: 10 })).data
  expect(friends.map(({ isInvited }) => isInvited)).toEqual([false, true, true, false])
  minCache.delete('taobaoke_userinfo')
})

test('a lost request to feed the chicken fails, even though the previous meal has just ended', async () => {
  vi.useFakeTimers()
  minCache.set('taobaoke_userinfo', 'player')
  vi.spyOn(globalData.request, 'post').mockImplementation(async (path) => {
    if (path.endsWith('/weiyang')) throw new PhoneError('request:fail')
    return { code: 200, data: { chishi_endtime: Date.now() / 1000 - 60 } }
  })
  await Promise.all([
    expect(chickenApi.weiyang()).rejects.toMatchObject({ errMsg: 'request:fail' }),
    vi.runAllTimersAsync(),
  ])
  minCache.delete('taobaoke_userinfo')
})

test.each([
  ['a draw', 'zhuanpan', wheelApi.playReward],
  ['an exchange', 'duihuan', chickenApi.duihuan],
  ['taking drops', 'toushuidi', () => orchardApi.toushuidi(8)],
])('%s succeeds after a lost response, even if all entries of the log have the same id', async (_, action, act) => {
  vi.useFakeTimers()
  minCache.set('taobaoke_userinfo', 'player')
  const logLine = (addtime?: string) => ({ id: 7, action, num: '+5g', addtime })
  for (const [older, latest] of [
    [logLine('10:01'), logLine('10:02')],
    [logLine(), logLine()],
  ]) {
    const log = [older, { id: 7, action: 'weiyang' }]
    const send = vi.spyOn(globalData.request, 'post').mockImplementation(async (path) => {
      if (!path.endsWith(`/${action}`) && !path.endsWith('/playReward')) return { code: 200, data: [...log] }
      log.unshift(latest)
      throw new PhoneError('request:fail')
    })
    await Promise.all([act(), vi.runAllTimersAsync()])
    expect(log).toHaveLength(3)
    send.mockRestore()
  }
  minCache.delete('taobaoke_userinfo')
})
