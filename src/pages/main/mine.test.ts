/*
 * Mounts the Mine page with the HTTP layer replaced, and checks what it shows and stores after
 * loading, refreshing and failing requests. A test fills `responses`, opens the page through
 * `openPage` and may then emit page events such as `pullDown`. The stores and `minCache` are the
 * real ones and outlive a single test, so `beforeEach` clears the cache and resets the login
 * store. The app store isn't reset there, so the test about the member's level sets that level
 * itself.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { createPage } from '@/kit/pages/page'
import { pageKey } from '@/kit/pages/hooks'
import { router, type Query } from '@/kit/pages'
import { globalStore } from '@/store'
import { useAppStore } from '@/store/modules/app'
import { useLoginStore } from '@/store/modules/login'
import { minCache } from '@/utils/min-cache'
import { onLoginExpired } from '@/utils/request/min-request'
import Mine from './mine.vue'

/**
 * `vi.mock` is moved above the imports, so `send` has to be created by `vi.hoisted` to exist when
 * the mock's factory uses it.
 */
const send = vi.hoisted(() => vi.fn())
vi.mock('@/kit/http', () => ({ send }))

/** Responses of the mocked services, by the end of the request's path. */
let responses: Record<string, object>
const modules = [{ id: 1, templateCode: 'member-info', templateVariable: { style: '1' } }]

beforeEach(() => {
  minCache.clear()
  useLoginStore().$reset()
  responses = { 'release/get': { code: '0', data: { moduleList: modules } } }
  send.mockReset().mockImplementation(async ({ url }: { url: string }) => {
    // The query is cut off before the comparison. A path without an entry is rejected like a lost
    // connection, so tests list only the responses that they need.
    const path = Object.keys(responses).find((end) => url.split('?')[0].endsWith(end))
    if (!path) throw { errMsg: 'request:fail' }
    return { data: responses[path], statusCode: 200, header: {}, cookies: [] }
  })
  vi.spyOn(console, 'error').mockImplementation(() => {})
  onLoginExpired(() => useLoginStore().logout())
})

async function openPage(query = {}) {
  const route = { name: 'Mine' as const, path: '/pages/main/mine', aliasPath: '/mine', fullPath: '/mine', query }
  vi.spyOn(router, 'currentRoute', 'get').mockReturnValue(route)
  const page = createPage({ ...route, title: '我的', load: vi.fn() }, route)
  const view = mount(Mine, {
    global: {
      plugins: [globalStore],
      provide: { [pageKey as symbol]: page },
      stubs: { mContainer: { template: '<div><slot /></div>' } },
    },
  })
  // Emitted after mounting, so that handlers which the component registers on the provided page
  // during its setup receive the event.
  page.emit('show')
  await flushPromises()
  return { page, view }
}

test('refreshing the Mine page with an expired login shows it as for a guest', async () => {
  const login = useLoginStore()
  login.setUt('old')
  login.member = { ...login.userInfo, id: 7, nickname: '小满' }
  const { page, view } = await openPage()
  expect(view.text()).toContain('小满')

  // The expiry is told in the body only, while the mocked HTTP status stays 200.
  responses['member/queryMember'] = { code: '99', statusCode: 401 }
  await Promise.all(page.emit('pullDown'))
  await flushPromises()
  expect(view.text()).toContain('登录/注册')
  expect(minCache.get('ut')).toBeUndefined()
})

test('the Mine page keeps the member’s level if its request fails, and still loads the other figures', async () => {
  useLoginStore().setUt('own')
  useAppStore().setMemberInfo({ memberLevelName: '金卡会员' })
  const hasRequested = (path: string) => send.mock.calls.some(([{ url }]) => url.includes(path))
  // No response is listed for the member's request, so it fails and the level set above has to
  // survive.
  const { page } = await openPage()
  expect(useAppStore().memberInfo.memberLevelName).toBe('金卡会员')
  expect([hasRequested('member/info/get'), hasRequested('myorder/count/get')]).toEqual([true, true])

  // A successful answer without a member, unlike a failed request, clears the level.
  responses['member/queryMember'] = { code: '0', data: { listObj: null } }
  await Promise.all(page.emit('pullDown'))
  expect(useAppStore().memberInfo).toEqual({ makerFlagStr: '', memberLevelName: '' })
})

test.each([
  [undefined, '页面没有加载成功'],
  [{ code: '0', data: null }, '这个页面还没有发布'],
])(
  'the Mine page can be loaded again after the response %o, and stays shown if a refresh fails',
  async (response, message) => {
    const released = responses['release/get']
    // `undefined` makes the request fail, whereas `data: null` is a successful answer without a
    // page. Each leads to its own message.
    responses = response ? { 'release/get': response } : {}
    const { page, view } = await openPage()
    expect(view.text()).toContain(message)
    responses['release/get'] = released
    await view.get('button').trigger('click')
    await flushPromises()
    expect(view.text()).toContain('登录/注册')

    responses = {}
    await Promise.all(page.emit('pullDown'))
    await flushPromises()
    expect(view.text()).toContain('登录/注册')
  },
)

// A `makerNum` in the query wins over the one behind `scene`. A `bizValue` that isn't JSON and the
// number 0 save nothing.
test.each<[Query, string | undefined]>([
  [{ scene: 'abc' }, 'M1'],
  [{ scene: 'abc', makerNum: 'M2' }, 'M2'],
  [{ scene: 'broken' }, undefined],
  [{ makerNum: '0' }, undefined],
])('opening the Mine page with %o saves the inviter %s', async (query, inviter) => {
  responses['share/param/get'] = { code: '0', data: { bizValue: query.scene === 'abc' ? '{"makerNum":"M1"}' : 'x' } }
  await openPage(query)
  expect([minCache.get('makerNum'), minCache.get('inviteMakerNum')]).toEqual([inviter, inviter])
})
