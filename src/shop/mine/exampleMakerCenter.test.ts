/*
 * Checks what the maker card shows and where a tap leads, depending on the login and on a maker
 * status that may load late, fail or come from the cache. Many tests hold the response back
 * through `respond`, so that they can log out, open another page or finish the login while the
 * request is pending. Navigation ends in the mocked `push`.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { getMakerInfoByUserId } from '@/api/maker'
import { PhoneError } from '@/kit/failure'
import { pageKey } from '@/kit/pages/hooks'
import { createPage, type PageRecord, type Route } from '@/kit/pages/page'
import { globalStore } from '@/store'
import { useLoginStore } from '@/store/modules/login'
import { useModalStore } from '@/store/modules/modal'
import { minCache } from '@/utils/min-cache'
import exampleMakerCenter from './exampleMakerCenter.vue'

/**
 * `vi.mock` factories are moved above the imports, so the mock that they use has to be hoisted as
 * well.
 */
const push = vi.hoisted(() => vi.fn())
vi.mock('@/kit/pages', async (load) => ({ ...(await load<object>()), useRouter: () => ({ push }) }))
vi.mock('@/api/maker', async (load) => ({ ...(await load<object>()), getMakerInfoByUserId: vi.fn() }))

/**
 * Sets the token and the member's record together. A test that calls just `setUt` has a shopper
 * who is logged in but whose record hasn't loaded.
 */
const logIn = (id: number) => {
  const login = useLoginStore()
  login.setUt('known')
  login.member = { ...login.userInfo, id }
}
const mountCard = (provide = {}) =>
  mount(exampleMakerCenter, { global: { plugins: [globalStore], stubs: { ProductMakerCheck: true }, provide } })

// The maker status is cached outside the component, so without clearing it a card could start with
// the status of an earlier test.
beforeEach(() => {
  push.mockClear()
  minCache.clear()
  useLoginStore().$reset()
})

const makerResponse = (makerStatus: number) => ({ code: '0', data: { id: 7, makerStatus } })

// Status 1 leads to the form without parameters, while 2 and 4 pass the status on. The page opens
// on confirming, not on the tap itself.
test.each([
  [1, '申请完善创客信息，才能操作奥~', '认证', {}],
  [2, '您已提交认证申请，正在审核中，审核通过才能操作奥~', '查看', { makerStatus: 2 }],
  [4, '您已提交认证申请，审核不通过，可重新申请', '查看', { makerStatus: 4 }],
])(
  'a tap on the maker card with status %i opens a dialog that leads to the maker’s papers',
  async (status, content, confirmText, params) => {
    vi.mocked(getMakerInfoByUserId).mockResolvedValue(makerResponse(status))
    logIn(7)
    const card = mountCard()
    await card.get('.mine-block__title').trigger('click')
    await flushPromises()
    const modal = useModalStore().params
    expect(modal).toMatchObject({ title: '认证', content, confirmText })
    expect(push).not.toHaveBeenCalled()
    modal.confirm()
    expect(push).toHaveBeenCalledWith({ name: 'MyMakerEdit', params })
  },
)

test('a tap on the maker card opens the maker’s page as soon as the status has loaded', async () => {
  // The promise's `resolve` is kept so that the test decides when the server answers.
  let respond!: (response: ReturnType<typeof makerResponse>) => void
  vi.mocked(getMakerInfoByUserId).mockReturnValue(new Promise((resolve) => (respond = resolve)))
  useLoginStore().setUt('known')
  const card = mountCard()
  await card.get('.mine-block__entry').trigger('click')
  await flushPromises()
  logIn(7) // the member's own record loads only after the tap
  await flushPromises()
  // The tap has to be remembered through two waits, first for the member's record and then for the
  // status.
  expect(push).not.toHaveBeenCalled()
  respond(makerResponse(3))
  await flushPromises()
  expect(push).toHaveBeenCalledWith({ name: 'MyMakerHome', params: undefined })
  expect(card.text()).not.toContain('您还不是创客')
})

test('maker data that arrive after the login has ended are never shown to the next shopper', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // The request on mounting fails, so the status is still unknown when the tap comes.
  vi.mocked(getMakerInfoByUserId).mockRejectedValueOnce(new PhoneError('request:fail'))
  logIn(7)
  const card = mountCard()
  await flushPromises()
  let respond!: (response: ReturnType<typeof makerResponse>) => void
  vi.mocked(getMakerInfoByUserId).mockReturnValueOnce(new Promise((resolve) => (respond = resolve)))
  await card.get('.mine-block__entry').trigger('click')
  await flushPromises()
  useLoginStore().logout()
  await flushPromises()
  // The answer belongs to a login that has ended. Applying it would show one shopper's status to
  // the next.
  respond(makerResponse(5))
  await flushPromises()
  expect(card.text()).toContain('您还不是创客')
})

test('if the shopper opens another page before the maker’s status has loaded, no dialog covers that page', async () => {
  let respond!: (response: ReturnType<typeof makerResponse>) => void
  vi.mocked(getMakerInfoByUserId).mockReturnValue(new Promise((resolve) => (respond = resolve)))
  logIn(7)
  const page = createPage({ name: 'Mine' } as PageRecord, {} as Route)
  page.stage.value = 'top'
  const card = mountCard({ [pageKey as symbol]: page })
  await card.get('.mine-block__entry').trigger('click')
  page.stage.value = 'covered'
  // The modal store isn't reset between tests, so a dialog left open by an earlier one would spoil
  // the check below.
  useModalStore().setModalShow(false)
  respond(makerResponse(1))
  await flushPromises()
  expect(useModalStore().show).toBe(false)
  // Back on top, the same tap does open the dialog, which proves that the covered page was what
  // held it back.
  page.stage.value = 'top'
  await card.get('.mine-block__entry').trigger('click')
  await flushPromises()
  expect(useModalStore().show).toBe(true)
})

test('the maker card never offers makers to apply while their status loads again', async () => {
  vi.mocked(getMakerInfoByUserId).mockResolvedValue(makerResponse(3))
  logIn(7)
  const first = mountCard()
  // Without a cached status, the element is there until the response arrives.
  expect(first.find('.maker-center__apply').exists()).toBe(true)
  await flushPromises()
  expect(first.find('.maker-center__apply').exists()).toBe(false)
  minCache.set('makerStatus', 3)
  // This request never settles, so the second card can know about status 3 just from the cache.
  vi.mocked(getMakerInfoByUserId).mockReturnValue(new Promise(() => {}))
  expect(mountCard().find('.maker-center__apply').exists()).toBe(false)
})

test('the maker card offers to apply only to guests, and to members who are known not to be makers', async () => {
  const card = mountCard()
  // An element with the `--waits` modifier doesn't count as an offer, as the status is still
  // unknown then.
  const isOfferShown = () => card.find('.maker-center__apply:not(.maker-center__apply--waits)').exists()
  expect(isOfferShown()).toBe(true)
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.mocked(getMakerInfoByUserId).mockRejectedValue(new PhoneError('request:fail'))
  logIn(7)
  await flushPromises()
  // After a failed request nobody knows whether the member is a maker, so nothing is offered.
  // Status 0 from the reload below settles it, and the offer returns.
  expect(isOfferShown()).toBe(false)
  vi.mocked(getMakerInfoByUserId).mockResolvedValue(makerResponse(0))
  await card.vm.getAccount()
  expect(isOfferShown()).toBe(true)
  await card.get('.maker-center__apply button').trigger('click')
  expect(push).toHaveBeenCalledWith('MyMakerApply')
})
