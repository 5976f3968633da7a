/*
 * Checks what becomes of a form when its page is left before or during the request. The router and
 * the modal store are the real ones, while `begin` mounts a component that submits during setup
 * and holds the check and the request open. A test then sets the order of events with `pressBack`,
 * `store` and `answer`, and flushes promises so that `submit` can move on.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { feedback } from '@/kit/feedback'
import { router, startRouter } from '@/kit/pages'
import { pageKey } from '@/kit/pages/hooks'
import { useModalStore } from '@/store/modules/modal'
import { useSentForm } from './use-sent-form'

beforeAll(() => {
  const records = (['Index', 'MyAddressSet'] as const).map((name) => {
    const isTab = name === 'Index'
    return { name, path: name, aliasPath: `/${name}`, title: '', isTab, load: async () => ({ default: {} }) }
  })
  return startRouter({
    records,
    moreRecords: async () => [],
    home: 'Index',
    cleanParams: (params) => params,
    guard: () => {},
    isOpen: () => true,
    after: () => {},
  })
})
beforeEach(async () => {
  setActivePinia(createPinia())
  feedback.toast = undefined
  await router.pushTab('Index')
  await router.push('MyAddressSet')
})

/** A form whose pictures and answer take their time. */
function begin() {
  let store!: (isStored: boolean) => void
  let answer!: (told: string) => void
  const pictures = new Promise<boolean>((resolve) => (store = resolve))
  const send = vi.fn(() => new Promise<string>((resolve) => (answer = resolve)))
  const setup = () => {
    void useSentForm({ check: () => pictures, send, isFilled: () => true }).submit()
    return () => null
  }
  // The component is mounted outside the app, so it is given the top page of the stack by hand.
  mount({ setup }, { global: { provide: { [pageKey as symbol]: router.pages.at(-1) } } })
  // `answer` is assigned only when `send` runs. The wrapper reads it at the time of the call; the
  // bare variable would still be undefined here.
  return { send, store: () => store(true), answer: (told: string) => answer(told) }
}
const opened = () => router.pages.map(({ record }) => record.name)
const modal = () => useModalStore()

test.each([
  ['stay', ['Index', 'MyAddressSet'], 1],
  ['leave', ['Index'], 0],
])('while the pictures are on their way, those who %s decide whether the form is sent', async (wish, pages, sent) => {
  const { store, send } = begin()
  router.pressBack()
  expect(modal().show).toBe(true)
  store()
  await flushPromises()
  expect(send).not.toHaveBeenCalled()
  if (wish === 'leave') modal().params.confirm()
  // Closing the dialog without `confirm` counts as staying, so `confirm` has to come first for
  // those who leave.
  modal().setModalShow(false)
  await flushPromises()
  expect(opened()).toEqual(pages)
  expect(send).toHaveBeenCalledTimes(sent)
})

test('a form that is on its way holds nobody back, and they read on the next page what has come of it', async () => {
  const { store, answer } = begin()
  store()
  await flushPromises()
  router.pressBack()
  expect(opened()).toEqual(['Index'])
  const askAnew = vi.fn()
  // The news goes to the page that is on top by then, so Index has to listen before the answer
  // comes.
  router.pages[0].on('outdated', askAnew)
  answer('提交成功！')
  await flushPromises()
  expect(feedback.toast?.title).toBe('提交成功！')
  expect(askAnew).toHaveBeenCalledOnce()
  expect(opened()).toEqual(['Index'])
})
