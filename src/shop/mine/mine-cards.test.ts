/*
 * Mounts the cards of the Mine page one at a time with the app's real stores, and checks what they
 * show and which page a tap opens. Navigation and HTTP end in the mocks `push` and `send`, so a
 * test reads the route from the first and chooses the response through the second. The stores and
 * `minCache` outlive a single test, so they are emptied before each one. Several tests mount a
 * card as a guest and call `logIn` only afterwards, which also checks that a mounted card follows
 * the store.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { globalStore } from '@/store'
import { useAppStore } from '@/store/modules/app'
import { useLoginStore, type UserInfo } from '@/store/modules/login'
import { minCache } from '@/utils/min-cache'
import exampleDistributionCenter from './exampleDistributionCenter.vue'
import exampleMemberInfo from './exampleMemberInfo.vue'
import exampleMyOrder from './exampleMyOrder.vue'
import exampleWallet from './exampleWallet.vue'

/**
 * `vi.mock` is moved above the imports, so the mock that its factory uses must be created there
 * too, through `vi.hoisted`.
 */
const push = vi.hoisted(() => vi.fn())
// Only `useRouter` is replaced. The rest of the module stays real, since the cards and their hooks
// may import more from it.
vi.mock('@/kit/pages', async (load) => ({ ...(await load<object>()), useRouter: () => ({ push }) }))
const send = vi.hoisted(() => vi.fn())
vi.mock('@/kit/http', () => ({ send }))

const mountCard = (card: object, templateVariable: object, props: object = {}) =>
  mount(card, { props: { templateVariable, ...props }, global: { plugins: [globalStore] } })
const enabledShortcuts = (...labels: string[]) => labels.map((label) => ({ label, value: true }))
/**
 * Makes the member logged in. `figures` is separate from `record`, so a test can log in while the
 * numbers are still unknown. A key in `record` overrides the default even if its value is
 * undefined.
 */
const logIn = (record: Partial<UserInfo>, figures: Partial<UserInfo> = {}) => {
  const login = useLoginStore()
  login.setUt('login')
  login.member = { id: 7, nickname: '小满', ...record }
  Object.assign(login.figures, figures)
}

beforeEach(() => {
  push.mockClear()
  minCache.clear()
  useLoginStore().$reset()
  useAppStore().$reset()
})

test.each(['待付款:MyOrderList:1010', '待发货:MyOrderList:1050', '待收货:MyOrderList:1060', '待评价:MyCommentCenter'])(
  'an order shortcut on the Mine page opens the right list: %s',
  async (shortcut) => {
    // "待评价:MyCommentCenter" has no third part, so `status` is undefined and the expected params
    // contain only `source`. For "待付款:MyOrderList:1010" they also contain the number 1010.
    const [label, name, status] = shortcut.split(':')
    const card = mountCard(exampleMyOrder, { style: 1, iconList: enabledShortcuts(label) }, { source: 17 })
    await card.get('.mine-block__entry').trigger('click')
    // `open` in `useMineRouter` awaits the position message before it pushes, so the route is
    // known only after pending promises have run.
    await flushPromises()
    expect(push).toHaveBeenCalledWith({ name, params: { ...(status && { status: Number(status) }), source: 17 } })
  },
)

test('the numbers of orders are shown in full, and hidden if they are 0', () => {
  // 12000 must not be shortened, and 0 must leave the label alone, without a number before it.
  useLoginStore().setBadgeCount({ 待付款: 12000, 待发货: 0 })
  const card = mountCard(exampleMyOrder, { iconList: enabledShortcuts('待付款', '待发货') })
  expect(card.findAll('.mine-block__entry').map((entry) => entry.text())).toEqual(['12000 待付款', '待发货'])
})

test('the wallet card shows dashes to guests, and to members every known amount, even 0', async () => {
  // 积分 is switched off, so five entries give four numbers.
  const contentList = [...enabledShortcuts('优惠券', '卡包', '钱包', '红包'), { label: '积分', value: false }]
  const card = mountCard(exampleWallet, { contentList })
  const shownNumbers = () => card.findAll('.wallet__number').map((number) => number.text())
  expect(shownNumbers()).toEqual(['- -', '- -', '- -', '- -'])
  // The wallet amount is a floating-point sum that must appear rounded to two decimals, as 128.30.
  // There is no figure for 红包, so its dashes stay after the login, while the known 0 of 卡包 is
  // shown as 0.
  logIn({}, { wallet: { discountCouponNum: 100000, bankCardNum: 0, wallet: 128.1 + 0.2 } })
  await flushPromises()
  expect(shownNumbers()).toEqual(['100000', '0', '128.30', '- -'])
  // "100000" and "128.30" both have six characters, but only one element may have this class, so
  // the length of the text alone can't decide it.
  expect(card.findAll('.wallet__number--long')).toHaveLength(1)
})

// The store holds the level 金卡会员 in all three rows, yet cards 2 and 3 are expected to show 普通会员.
test.each([
  [1, '立即登录', '金卡会员'],
  [2, '查看权益', '普通会员'],
  [3, '查看权益', '普通会员'],
])('member card %i shows guests the login (%s), and members their name and level (%s)', async (style, offer, level) => {
  const card = mountCard(exampleMemberInfo, {
    style,
    level: true,
    levelStyle: 1,
    favoriteList: enabledShortcuts('商品收藏'),
  })
  expect(card.text()).toContain('登录/注册')
  expect(card.text()).toContain('- -')
  expect(card.text()).toContain(offer)
  await card.get('.member__name').trigger('click')
  expect(push).toHaveBeenLastCalledWith('UserLogin')

  // 100 messages must appear as "99+", and the 6 favourite products as "6".
  logIn({}, { message: 100, favorite: { articleCount: 0, footStepCount: 0, productCount: 6, storeCount: 0 } })
  useAppStore().setMemberInfo({ memberLevelName: '金卡会员' })
  await flushPromises()
  for (const text of ['小满', level, '6', '99+']) expect(card.text()).toContain(text)
  await card.get('.member__name').trigger('click')
  await flushPromises()
  expect(push).toHaveBeenLastCalledWith({ name: 'MyAccountSet', params: undefined })
})

test('the member card shows dashes until the level and the numbers have loaded', async () => {
  const card = mountCard(exampleMemberInfo, {
    style: 1,
    level: true,
    levelStyle: 1,
    favoriteList: enabledShortcuts('商品收藏'),
  })
  logIn({})
  await flushPromises()
  // The member is logged in, but no level name has arrived, which must not be mistaken for an
  // ordinary member.
  expect(card.get('.member__level').text()).toBe('- -')
  expect(card.get('.member__favorites').text()).toContain('- -')
  // An empty name is a loaded answer: the member has no special level, so the dashes give way to
  // 普通会员.
  useAppStore().setMemberInfo({ memberLevelName: '' })
  await flushPromises()
  expect(card.get('.member__level').text()).toBe('普通会员')
})

test('in an app of a single store, only member card 1 hides the followed stores', () => {
  // This has to be in the cache before the cards are mounted. `beforeEach` removes it again for
  // the next test.
  minCache.set('appInfo', { domainMode: 2 })
  const texts = [1, 2, 3].map((style) =>
    mountCard(exampleMemberInfo, { style, favoriteList: enabledShortcuts('店铺收藏') }).text(),
  )
  expect(texts.map((text) => text.includes('店铺收藏'))).toEqual([false, true, true])
})

test.each([1, 2, 3])(
  'the configured icons replace the default ones of member card %i, even if there are none',
  (style) => {
    // Without an argument `iconList` is undefined, which keeps the default icons. An empty list
    // counts as configured and replaces them.
    const iconCountWith = (iconList?: []) =>
      mountCard(exampleMemberInfo, { style, sign: true, iconList }).findAll('.member__icons [aria-label]').length
    expect(iconCountWith()).toBeGreaterThan(1)
    // Card 3 keeps one icon, the one for the settings, even when the configured list is empty.
    expect(iconCountWith([])).toBe(style === 3 ? 1 : 0)
  },
)

test('without settings the member card renders nothing', () => {
  expect(mountCard(exampleMemberInfo, {}).text()).toBe('')
})

test('a logged-in member whose record is still loading isn’t shown as a guest', async () => {
  // Sets only the token and no member, which is the state between the login and the response with
  // the member's record.
  useLoginStore().ut = 'token'
  const card = mountCard(exampleMemberInfo, { style: 1, level: true, levelStyle: 1 })
  expect(card.get('.member__name').text()).toBe('- -')
  expect(card.text()).not.toContain('登录')
  expect(mountCard(exampleDistributionCenter, {}).text()).not.toContain('您还不是')
  // The record has now loaded but has no nickname, so the name becomes empty instead of staying at
  // the dashes.
  logIn({ nickname: undefined })
  await flushPromises()
  expect(card.get('.member__name').text()).toBe('')
})

test('the distribution card offers to apply only once it has loaded that the member has no commission account', async () => {
  const offer = '您还不是分销合伙人'
  const commissionResponse = (isCommission: boolean) => ({ code: '0', data: { isCommission } })
  const refused = { code: '1', message: '分销员不存在' }
  logIn({})
  // Three ways to learn that there is no account: a refusal, a success without data, and a success
  // that says so. None of them may show the offer before the response is there, hence the check
  // ahead of the flush.
  for (const response of [refused, { code: '0', data: null }, commissionResponse(false)]) {
    send.mockResolvedValue({ data: response, header: {}, cookies: [] })
    const card = mountCard(exampleDistributionCenter, {})
    expect(card.text()).not.toContain(offer)
    await flushPromises()
    expect(card.text()).toContain(offer)
  }

  // The first load finds an account and the reload is refused. The data already loaded must
  // survive that, or a partner would be invited to apply again.
  send.mockResolvedValueOnce({ data: commissionResponse(true), header: {}, cookies: [] })
  const card = mountCard(exampleDistributionCenter, {})
  await flushPromises()
  send.mockResolvedValue({ data: refused, header: {}, cookies: [] })
  await (card.vm as unknown as { getUserCommissionAccount: () => Promise<void> }).getUserCommissionAccount()
  expect(card.text()).not.toContain(offer)
})
