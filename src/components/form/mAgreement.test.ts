/*
 * Checks what a tap on an agreement does when its text fails to load, arrives later or is missing.
 * The request is mocked, and a stub stands in for the popup, so its content is found inside the
 * mounted view.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { entryTerms } from '@/api/common'
import { handleComponentError } from '@/utils/failed-tap'
import mAgreement from './mAgreement.vue'

vi.mock('@/api/common', () => ({ entryTerms: vi.fn() }))

test('an agreement that failed to load is loaded again by the next tap, and can’t be accepted before', async () => {
  // The stub renders its slots only while visible, so a found article means that the popup is
  // open.
  const mPopup = { props: ['visible'], template: '<div v-if="visible"><slot /><slot name="footer" /></div>' }
  // This rejects every call until it is replaced below, so the first tap's attempt fails too.
  vi.mocked(entryTerms).mockRejectedValue({ code: '1' })
  const slots = { default: '定金协议' }
  const global = { stubs: { mPopup, mButton: true }, config: { errorHandler: handleComponentError } }
  const view = mount(mAgreement, { props: { types: 36 }, slots, global })
  await flushPromises()
  await view.get('button').trigger('click')
  await flushPromises()
  expect(view.find('article').exists() || view.find('m-button-stub').exists()).toBe(false)

  // The same view is used on, without mounting it again, to show that it recovers.
  vi.mocked(entryTerms).mockResolvedValue({ code: '0', data: [{ title: '定金协议', content: '定金不退' }] })
  await view.get('button').trigger('click')
  await flushPromises()
  expect(view.get('article').text()).toContain('定金不退')
})

test('an agreement without a text doesn’t open and needs no consent', async () => {
  vi.mocked(entryTerms).mockResolvedValue({ code: '0', data: [{ title: '定金协议' }] })
  const mPopup = { props: ['visible'], template: '<div v-if="visible" class="sheet" />' }
  const view = mount(mAgreement, {
    props: { types: 37 },
    slots: { default: '定金协议' },
    global: { stubs: { mPopup } },
  })
  await flushPromises()
  // The event has come once before the first tap.
  expect(view.emitted('none')).toHaveLength(1)
  await view.get('button').trigger('click')
  await flushPromises()
  expect(view.find('.sheet').exists()).toBe(false)
})
