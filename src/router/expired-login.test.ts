import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { minCache } from '@/utils/min-cache'

/**
 * `exposed` holds an object, so the page counts as built, and a refused request that the app has
 * sent by itself leaves it open. `isTop` is fixed and doesn't follow `router.pages`.
 */
const makePage = (name: string, query = {}, needsLogin = false) => ({
  record: { name, needsLogin },
  route: { value: { name, query } },
  hasUnsavedInput: { value: false },
  isTop: { value: true },
  exposed: { value: {} as object | null },
  emit: () => {},
})
/**
 * Vitest moves `vi.mock` above the imports, so the object that its factory uses has to be hoisted
 * as well. The navigation functions only record their calls and leave `pages` as it is.
 */
const router = vi.hoisted(() => ({
  pages: [] as ReturnType<typeof makePage>[],
  get currentRoute() {
    return this.pages.at(-1)!.route.value
  },
  isOpening: false,
  push: vi.fn(),
  pushTab: vi.fn(),
  replace: vi.fn(),
  replaceAll: vi.fn(),
  back: vi.fn(),
  closeBeneath: vi.fn(),
  resetTabs: vi.fn(),
}))
vi.mock('@/kit/pages', async (actual) => ({ ...(await actual<object>()), router }))

/** Loads the modules again. As after a reload, they have nothing in memory. */
async function loadModules() {
  vi.resetModules()
  const { useLoginStore } = await import('@/store/modules/login')
  // Tests have to use this `minCache` rather than the one imported at the top, because the
  // reloaded modules share this instance.
  const { minCache } = await import('@/utils/min-cache')
  const { createPinia, setActivePinia } = await import('pinia')
  // Has to run before `useLoginStore()` below, which needs an active pinia.
  setActivePinia(createPinia())
  const { showTapError } = await import('@/utils/failed-tap')
  return { login: useLoginStore(), minCache, showTapError, ...(await import('./expired-login')) }
}

const loginParams = { status: '1060', redirect: 'MyOrderList' }

beforeEach(() => {
  vi.clearAllMocks()
  minCache.clear()
  sessionStorage.clear()
  setActivePinia(createPinia())
  router.pages = [makePage('Index'), makePage('MyOrderList', { status: '1060' }, true)]
})

/**
 * Returns a new object each time, since `refusalHandlers` finds the handler of a refusal by its
 * object.
 */
const refusal = () => ({ statusCode: 401 })

test('several responses about the same expired login open only one login page', async () => {
  const { handleExpiredLogin, minCache } = await loadModules()
  minCache.set('ut', 'old')
  // While 'old' is logged in, a response to 'older' is late and must not log anybody out.
  handleExpiredLogin(refusal(), 'older')
  expect(minCache.get('ut')).toBe('old')
  handleExpiredLogin(refusal(), 'old')
  expect(minCache.get('ut')).toBeUndefined()
  // Nobody is logged in by now, so only `latestExpired`, which is 'old', keeps this response from
  // opening a second login page.
  handleExpiredLogin(refusal(), 'old') // the response to another request with the same login
  expect(router.push).toHaveBeenCalledExactlyOnceWith({ name: 'UserLogin', params: loginParams })
})

test('a guest’s refused request opens the login only if a tap has sent it and its page is still on top', async () => {
  const { handleExpiredLogin, showTapError } = await loadModules()
  const [home] = router.pages
  const refuseRequest = () => {
    const refused = refusal()
    handleExpiredLogin(refused, undefined, false, router.pages.at(-1))
    return refused
  }
  router.pages = [home, makePage('ProductDetail')]
  // Both refusals only store a handler, as the page is open to guests. `showTapError` then runs
  // the handler of the refusal it gets.
  const [first, second] = [refuseRequest(), refuseRequest()]
  expect(router.push).not.toHaveBeenCalled()
  showTapError(first)
  expect(router.push).toHaveBeenCalledExactlyOnceWith({ name: 'UserLogin', params: { redirect: 'ProductDetail' } })
  // The second handler compares the top page with the product page it was stored for, finds the
  // home page, and does nothing.
  router.pages = [home]
  showTapError(second)
  expect(router.push).toHaveBeenCalledTimes(1)
})

// The logout comes before the checks for an exception, so the token is gone in each of these cases
// although no page opens.
test.each([
  ['after a request that the app has sent by itself', 'MyOrderList', true],
  ['on the tab “Mine”', 'Mine', false],
  ['if that is already open', 'UserLogin', false],
])('an expired login is deleted without opening the login page %s', async (_, name, isAside) => {
  const { handleExpiredLogin, minCache } = await loadModules()
  minCache.set('ut', 'old')
  router.pages = [makePage(name)]
  handleExpiredLogin(refusal(), 'old', isAside)
  expect(minCache.get('ut')).toBeUndefined()
  expect([router.push.mock.calls, router.replace.mock.calls]).toEqual([[], []])
})

test.each([
  ['3', true],
  [4, false],
])(
  'after the login of member 3 has expired, member %s gets back the unfinished purchase and the address: %s',
  async (memberId, isTheirs) => {
    const before = await loadModules()
    const home = { id: 3, regionCode: 310115, address: '丁香路 8 号', userName: '林小满' }
    const purchase = { businessType: 7, mpList: [{ mpId: 5, num: 2 }] }
    for (const [key, value] of Object.entries({
      ut: 'old',
      memberId: 3,
      mobile: '13800000000',
      store: { storeId: 7 },
      location: home,
      OrderConfirmParams: purchase,
      makerNum: '800002',
    }))
      before.minCache.set(key as 'ut', value as never)
    before.handleExpiredLogin(refusal(), 'old')
    expect(JSON.stringify(localStorage)).not.toMatch(/小满|13800000000|丁香路|mpId/)
    // The member's data may wait in `sessionStorage`, but the token must not be among them.
    // `loginEntries` keeps it out of `taken`.
    expect(JSON.stringify(sessionStorage)).not.toContain('"old"')
    expect(before.minCache.get('store')).toEqual({ storeId: 7 }) // the shopper stays in the chosen store

    // Acts as a reload between logout and login, so what the member gets back has to come from
    // storage.
    const { minCache, login, continueAfterLogin, awaitsNewLogin } = await loadModules()
    expect(awaitsNewLogin()).toBe(true)
    minCache.set('makerNum', '800009') // the guest has followed a maker's invitation since the logout
    const page = makePage('UserLogin', loginParams)
    router.pages.push(page)
    // Has to come before `continueAfterLogin`, which compares the new member with the kept one and
    // then deletes the record.
    login.saveMember({ ...login.userInfo, id: memberId })
    continueAfterLogin(page as never)
    expect(minCache.get('OrderConfirmParams')).toEqual(isTheirs ? purchase : undefined)
    expect(minCache.get('location')).toEqual(isTheirs ? home : undefined)
    // An entry is restored only if it still has the value that the logout left. '800009' is newer,
    // so '800002' doesn't come back, even for member 3.
    expect(minCache.get('makerNum')).toBe('800009')
    expect([awaitsNewLogin(), sessionStorage.length]).toEqual([false, 0])
    // `MyOrderList` lies directly beneath the login and was open before. Member 3 therefore just
    // steps back to it, while member 4 must not see it and lands on the home tab.
    expect([router.back.mock.calls.length, router.pushTab.mock.calls]).toEqual(isTheirs ? [1, []] : [0, [['Index']]])
  },
)

// Ids decide if both are known, so a changed number does no harm in the fourth case. In the second
// case the numbers decide, and `continueAfterLogin` puts the id 3 back from the record.
test.each([
  ['the id hadn’t loaded before', { mobile: '13800000000' }, { memberId: 3, mobile: '13800000000' }, true],
  ['the id isn’t told again', { memberId: 3, mobile: '13800000000' }, { mobile: '13800000000' }, true],
  ['another id isn’t told', { memberId: 3, mobile: '13800000000' }, { mobile: '13900000000' }, false],
  ['the number has changed meanwhile', { memberId: 3, mobile: '13800000000' }, { memberId: 3, mobile: '135' }, true],
  ['nothing is known of either', { mobile: '' }, { mobile: '' }, false],
])('recognises whether the same member has logged in again if %s', async (_, entriesBefore, entriesAfter, isTheirs) => {
  const { handleExpiredLogin, continueAfterLogin, awaitsSameMember, minCache } = await loadModules()
  const saveEntries = (entries: object) =>
    Object.entries(entries).forEach(([key, value]) => minCache.set(key as 'ut', value))
  saveEntries({ ...entriesBefore, ut: 'old', OrderConfirmParams: { mpList: [] } })
  handleExpiredLogin(refusal(), 'old')
  saveEntries(entriesAfter)
  // Has to be checked before `continueAfterLogin`, which deletes the record, so that the result
  // would be false in every case.
  expect(awaitsSameMember()).toBe(!isTheirs)
  continueAfterLogin(router.pages.at(-1) as never)
  expect([!!minCache.get('OrderConfirmParams'), minCache.get('memberId')]).toEqual([isTheirs, isTheirs ? 3 : undefined])
})

test('after the login of another member, a page that has a `redirect` itself opens anew with all its params', async () => {
  const { continueAfterLogin, login } = await loadModules()
  // This `redirect` is the page's own parameter. `findRequestedPage` strips `redirect` from the
  // login's query and is left with `location` alone, so the full params can only come from the
  // route of the open page.
  const query = { redirect: 'Position', location: 'position' }
  const page = makePage('UserLogin', { redirect: 'Position', location: 'position' })
  router.pages = [makePage('Index'), makePage('Position', query), page]
  // Really removes the pages here, because `continueAfterLogin` looks at the page beneath the
  // login afterwards. No login has ended in this test, so `Position` doesn't count as open before,
  // and it closes. `Index` is then beneath, which leads to `replace` instead of `back`.
  router.closeBeneath.mockImplementationOnce((isClosed) => {
    router.pages = router.pages.filter((one) => one === page || !isClosed(one))
  })
  login.saveMember({ ...login.userInfo, id: 4 })
  continueAfterLogin(page as never)
  expect(router.pages).toHaveLength(2)
  expect(router.replace).toHaveBeenCalledExactlyOnceWith({ name: 'Position', params: query })
})

test('another member who logs in continues on the page that was opened after the login had expired', async () => {
  const { handleExpiredLogin, continueAfterLogin, login, minCache } = await loadModules()
  minCache.set('ut', 'old')
  minCache.set('memberId', 3)
  handleExpiredLogin(refusal(), 'old')
  const page = makePage('UserLogin', { redirect: 'ProductDetail', mpId: '5' })
  // The record was made while `Index` and `MyOrderList` were open. The product page isn't in it,
  // so member 4 may go there, and `replaceAll` is called instead of `pushTab`.
  router.pages = [makePage('Index'), makePage('ProductDetail', { mpId: '5' }), page]
  login.saveMember({ ...login.userInfo, id: 4 })
  continueAfterLogin(page as never)
  expect(router.replaceAll).toHaveBeenCalledExactlyOnceWith({ name: 'ProductDetail', params: { mpId: '5' } })
})
