/*
 * Checks that `lateLayer` fails silently while its popup is closed, but shows a toast and closes
 * the popup if loading fails after opening.
 */
import { mount, flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { defineComponent, h, ref } from 'vue'
import { feedback } from '@/kit/feedback'
import { PhoneError } from '@/kit/failure'
import { lateLayer } from './late-layer'

test('a popup that fails to load shows an error only if it was opened, and the next tap loads it again', async () => {
  const Sheet = defineComponent({
    props: { visible: Boolean },
    setup: (props) => () => props.visible && h('p', 'here'),
  })
  const load = vi.fn(async () => ({ default: Sheet }))
  // The first rejection meets the load at mounting, the second the load on opening; the third call
  // gets the `Sheet`.
  load.mockRejectedValueOnce(new PhoneError('lost')).mockRejectedValueOnce(new PhoneError('lost'))
  const Late = lateLayer(load)
  const visible = ref(false)
  const page = mount(() =>
    h(Late, { visible: visible.value, 'onUpdate:visible': (isOpen: boolean) => (visible.value = isOpen) } as object),
  )
  await flushPromises()
  expect(feedback.toast).toBeUndefined()

  visible.value = true
  await flushPromises()
  expect(feedback.toast?.title).toContain('网络不给力')
  expect(visible.value).toBe(false)
  // Closing after the failure renders again without a third load, because a failed layer loads
  // only when open.
  expect(load).toHaveBeenCalledTimes(2)

  visible.value = true
  await flushPromises()
  expect(page.text()).toBe('here')
})
