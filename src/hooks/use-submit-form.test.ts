/*
 * Checks how forms are sent, kept as drafts and combined with a record that loads late, on the
 * real router, modal store and `minCache`. The helpers mount a form on the top page and hand out
 * functions that end its promises, so a test can set the order of responses, page events and
 * exits. Drafts pass from one opening of a form to the next through `keptForms` in the cache,
 * which the tests also read to see what was kept.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { reactive, toRefs, type Ref } from 'vue'
import { feedback } from '@/kit/feedback'
import { router, startRouter } from '@/kit/pages'
import { pageKey } from '@/kit/pages/hooks'
import { useModalStore } from '@/store/modules/modal'
import { minCache } from '@/utils/min-cache'
import { useRecordForm } from './use-record-form'
import { useSubmitForm } from './use-submit-form'

beforeAll(() => {
  const records = (['Index', 'MyAddressSet'] as const).map((name) => {
    const isTab = name === 'Index'
    // The pages load empty components, since the tests mount their own form.
    return { name, path: name, aliasPath: `/${name}`, title: '', isTab, load: async () => ({ default: {} }) }
  })
  return startRouter({
    records,
    moreRecords: async () => [],
    home: 'Index',
    cleanParams: (params) => params,
    guard: () => {},
    mayReturnTo: () => true,
    afterNavigation: () => {},
  })
})
beforeEach(async () => {
  setActivePinia(createPinia())
  feedback.toast = undefined
  // Drafts live in this cache and could otherwise turn up in the form of the next test.
  minCache.clear()
  await router.pushTab('Index')
  await router.push('MyAddressSet')
})

/** Opens a form and submits it. The upload of its pictures and the response end only when the test says so. */
function openAndSubmitForm() {
  let finishUpload!: (isStored: boolean) => void
  let respond!: (message: string) => void
  const pictures = new Promise<boolean>((resolve) => (finishUpload = resolve))
  const send = vi.fn(() => new Promise<string>((resolve) => (respond = resolve)))
  const setup = () => {
    void useSubmitForm({ check: () => pictures, send, hasUnsavedInput: () => true }).submit()
    return () => null
  }
  mount({ setup }, { global: { provide: { [pageKey as symbol]: router.pages.at(-1) } } })
  // `respond` is set only once `send` runs, so the wrapper looks it up when it is called.
  return { send, finishUpload: () => finishUpload(true), respond: (message: string) => respond(message) }
}
const openPageNames = () => router.pages.map(({ record }) => record.name)
const modal = () => useModalStore()

test.each([
  ['stay', ['Index', 'MyAddressSet'], 1],
  ['leave', ['Index'], 0],
])(
  'once the pictures are uploaded, the form waits for the member’s decision to %s, and is sent only if they stay',
  async (wish, pages, sent) => {
    const { finishUpload, send } = openAndSubmitForm()
    router.pressBack()
    expect(modal().show).toBe(true)
    finishUpload()
    await flushPromises()
    // The check is through, but `submit` still waits for the answer to the open question.
    expect(send).not.toHaveBeenCalled()
    if (wish === 'leave') modal().params.confirm()
    modal().setModalShow(false)
    await flushPromises()
    expect(openPageNames()).toEqual(pages)
    expect(send).toHaveBeenCalledTimes(sent)
  },
)

test('a member can leave a form that is being sent, and sees the outcome on the next page', async () => {
  const { finishUpload, respond } = openAndSubmitForm()
  finishUpload()
  await flushPromises()
  router.pressBack()
  expect(openPageNames()).toEqual(['Index'])
  const reload = vi.fn()
  router.pages[0].on('outdated', reload)
  respond('提交成功！')
  await flushPromises()
  expect(feedback.toast?.title).toBe('提交成功！')
  expect(reload).toHaveBeenCalledOnce()
  expect(openPageNames()).toEqual(['Index'])
})

test('a form’s draft is restored after a restart of the app, but without its secrets', async () => {
  const openForm = () => {
    const owner = reactive({ name: '', idCardNo: '3101****', idCardFrontUrl: '', idCardBackUrl: '' })
    // `toRefs` ties these fields to `owner`, so a value that is restored into `form` shows up in
    // `owner` too. `places` belongs to `form` alone.
    const form = reactive({ ...toRefs(owner), places: [] as string[] })
    const setup = () => {
      useSubmitForm({ send: async () => {}, form, secrets: ['idCardNo', 'idCardFrontUrl', 'idCardBackUrl'] })
      return () => null
    }
    mount({ setup }, { global: { provide: { [pageKey as symbol]: router.pages.at(-1) } } })
    return { owner, form }
  }
  const { owner, form } = openForm()
  router.pages.at(-1)!.emit('hide')
  // Nothing has been changed yet, so hiding the page keeps no draft, although `idCardNo` has a
  // value from the start.
  expect(minCache.get('keptForms')).toEqual({})
  Object.assign(owner, { name: '王小明', idCardNo: '110101', idCardFrontUrl: 'front.jpg', idCardBackUrl: 'back.jpg' })
  form.places = ['上海']
  router.pages.at(-1)!.emit('hide')
  const savedForms = minCache.get('keptForms')!
  expect(JSON.stringify(savedForms)).not.toMatch(/110101|jpg/)

  await router.pushTab('Index')
  expect(minCache.get('keptForms')).toEqual({}) // the member has left the form
  minCache.set('keptForms', savedForms) // as if the phone had closed the app instead
  await router.push('MyAddressSet')
  const next = openForm()
  // A changed secret comes back empty, not with its initial 3101****.
  expect(next.owner).toEqual({ name: '王小明', idCardNo: '', idCardFrontUrl: '', idCardBackUrl: '' })
  expect(next.form.places).toEqual(['上海'])
})

/**
 * Differs from `known` below in the town, the street and `isDefault`, so the result shows which of
 * the two records a field came from.
 */
const late = { userName: '小满', cityName: '杭州市', detailAddress: '古墩路18号', isDefault: 1 }
test.each([
  ['a name', { userName: '王小明' }, { ...late, userName: '王小明' }],
  [
    'a street, which stays in its town',
    { detailAddress: '南京路1号' },
    { ...late, cityName: '上海市', detailAddress: '南京路1号' },
  ],
  ['what the service tells nothing of', { remark: '放门口' }, { ...late, remark: '放门口' }],
])(
  'a record that loads late replaces all fields except those that the member has changed: %s',
  async (_, typed, filled) => {
    const page = router.pages.at(-1)!
    page.route.value.query.id = '5'
    const known = { userName: '小满', cityName: '上海市', detailAddress: '南京路', isDefault: 0 }
    Object.assign(page.given, { record: known })
    const form = reactive({ userName: '', cityName: '', detailAddress: '', isDefault: 0, remark: '' })
    let respond!: (response: { data: typeof late }) => void
    const fetch = () => new Promise<{ data: typeof late }>((resolve) => (respond = resolve))
    const setup = () => {
      // `together` treats town and street as one entry. In the second case only `detailAddress` is
      // typed, yet `cityName` stays 上海市 from `known` instead of becoming 杭州市, because the new
      // street belongs to the town that was on the screen.
      useRecordForm(form, fetch, (record) => Object.assign(form, record), { together: ['cityName', 'detailAddress'] })
      return () => null
    }
    mount({ setup }, { global: { provide: { [pageKey as symbol]: page } } })
    page.emit('show')
    Object.assign(form, typed)
    // `fetch` must have run by now, as it sets `respond`.
    respond({ data: late })
    await flushPromises()
    expect(form).toEqual({ remark: '', ...filled })
    page.emit('hide')
    const [{ changes }] = Object.values(minCache.get('keptForms')!)
    // `toMatchObject` leaves room for fields that are kept along with the typed one, such as the
    // town of a changed street.
    expect(JSON.parse(changes)).toMatchObject(typed)
  },
)

test('a refusal that arrives after the response to a newer request doesn’t hide the form', async () => {
  const page = router.pages.at(-1)!
  page.route.value.query.id = '5'
  const respondTo: ((response: Promise<{ data: object }>) => void)[] = []
  // Resolving with a promise passes on its outcome, so the same function can answer or refuse. The
  // index in `respondTo` is the order of the requests.
  const fetch = () => new Promise<{ data: object }>((resolve) => respondTo.push(resolve))
  let isReady!: Ref<boolean>
  const setup = () => {
    ;({ isReady } = useRecordForm(reactive({}), fetch, () => {}))
    return () => null
  }
  mount({ setup }, { global: { provide: { [pageKey as symbol]: page } } })
  for (const _ of ['opened', 'shown again']) page.emit('show')
  respondTo[1](Promise.resolve({ data: {} }))
  await flushPromises()
  // The older request is refused last. By then the newer one has made the form ready, and that has
  // to stand.
  respondTo[0](Promise.reject({ code: '1' }))
  await flushPromises()
  expect(isReady.value).toBe(true)
})

const stored = { userName: '小满', city: '上海市' }
/** Opens the form of a record whose stored name is 小满. The form's request ends only when the test says so. */
async function openRecord(loadStoredRecord = async () => ({ data: stored }), known = stored) {
  // The first opening uses the page from `beforeEach`. After `leave` only Index is open, so the
  // next opening needs a new page.
  if (router.pages.length < 2) await router.push('MyAddressSet')
  const page = router.pages.at(-1)!
  page.route.value.query.id = '5'
  page.given.record = known
  const form = reactive({ userName: '', city: '' })
  let finishRequest!: (outcome: Promise<void>) => void
  // Each opening has its own `finishRequest`, so a test can end overlapping requests one by one.
  const update = vi.fn<(sent: object) => Promise<void>>(() => new Promise((resolve) => (finishRequest = resolve)))
  let save!: () => void
  const setup = () => {
    const { saveAndLeave } = useRecordForm(form, loadStoredRecord, (record) => Object.assign(form, record))
    // The copy fixes what was sent, so later changes to `form` don't alter the recorded call.
    save = () => void saveAndLeave(() => update({ ...form }))
    return () => null
  }
  mount({ setup }, { global: { provide: { [pageKey as symbol]: page } } })
  page.emit('show')
  await flushPromises()
  function leave() {
    router.pressBack()
    // Uses the page taken at the opening, since it is no longer in `router.pages` after going
    // back.
    page.emit('hide')
  }
  return {
    form,
    update,
    save,
    leave,
    async saveAndLeave(userName: string) {
      form.userName = userName
      save()
      // Lets the request start before the page is left. If the record is still loading, the
      // request starts only on leaving.
      await flushPromises()
      leave()
    },
    async finishUpdate(outcome = Promise.resolve()) {
      finishRequest(outcome)
      await flushPromises()
    },
  }
}

test('changes that are refused after the member has left the form are there when it opens again', async () => {
  const first = await openRecord()
  await first.saveAndLeave('王小明')
  await first.finishUpdate(Promise.reject({ code: '1' }))
  const reopened = await openRecord()
  // The stored name is still 小满, so 王小明 can only come from the draft.
  expect(reopened.form.userName).toBe('王小明')
  await reopened.saveAndLeave('李小红')
  await reopened.finishUpdate()
  expect(minCache.get('keptForms')).toEqual({})
})

/**
 * These are functions because a rejected promise created here would have no handler until its test
 * runs, and Vitest would report it as an error.
 */
const [refused, saved] = [() => Promise.reject({ code: '1' }), () => Promise.resolve()]
// The first request sends the new name, the second one the new name and the new town. If only the
// first is refused, the second has saved both, so nothing is kept. If only the second is refused,
// the name is already stored and just the town is kept. If both are refused, both changes are
// kept.
test.each([
  ['the first', refused, saved, undefined],
  ['the second', saved, refused, { city: '杭州市' }],
  ['both', refused, refused, { userName: '王小明', city: '杭州市' }],
])(
  'if a record is changed again while it is being saved, only changes that aren’t saved are there when its form opens again: %s refused',
  async (_, firstOutcome, secondOutcome, kept) => {
    const first = await openRecord()
    await first.saveAndLeave('王小明')
    // The given record already has the new name, so the town is the only change made in this form.
    // Its loading never ends, so the second request starts only when the member leaves.
    const second = await openRecord(() => new Promise(() => {}), { ...stored, userName: '王小明' })
    second.form.city = '杭州市'
    await second.saveAndLeave('王小明')
    await first.finishUpdate(firstOutcome())
    expect(minCache.get('keptForms')).toEqual({}) // the second request may still succeed
    await second.finishUpdate(secondOutcome())
    const [draft] = Object.values(minCache.get('keptForms')!)
    // Without a draft, `draft` is undefined, which is what the first case expects.
    expect(draft && JSON.parse(draft.changes)).toEqual(kept)
  },
)

test.each([
  ['the record has arrived', 'respond', '杭州市'],
  ['two seconds have passed', 'wait', '上海市'],
  ['the member has left the page', 'leave', '上海市'],
] as const)('a form that is saved while its record loads is sent once %s', async (_, end, city) => {
  vi.useFakeTimers()
  let respond!: () => void
  const { form, save, update, leave } = await openRecord(
    () => new Promise((resolve) => (respond = () => resolve({ data: { userName: '小满', city: '杭州市' } }))),
  )
  form.userName = '王小明'
  save()
  // Still 100 ms short of the two seconds that a save waits for the record.
  await vi.advanceTimersByTimeAsync(1900)
  expect(update).not.toHaveBeenCalled()
  // `respond` is set when loading starts, so the functions are collected only now. Just the one
  // named by `end` is called.
  await { respond, leave, wait: () => vi.advanceTimersByTimeAsync(100) }[end]()
  await flushPromises()
  // The entered name is sent in all three cases. The town is 杭州市 only if the record has arrived,
  // and otherwise 上海市 from the given record.
  expect(update).toHaveBeenCalledExactlyOnceWith({ userName: '王小明', city })
  vi.useRealTimers()
})
