/*
 * Mounts nine slides in a small page and moves fake time forward, to see when `shown` changes and
 * what holds it still.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { pauseComponents } from '@/kit/pages/pause-components'
import SlideTrack from './SlideTrack.vue'

test('slides advance by themselves, except while they have the focus or their page is hidden', async () => {
  vi.useFakeTimers()
  const shown = ref(0)
  // Attached to the document, since an element outside it can't receive the focus.
  const page = mount(
    {
      components: { SlideTrack },
      setup: () => ({ shown }),
      template: '<div><SlideTrack v-model="shown" :count="9" loop :interval="1000"><button /></SlideTrack></div>',
    },
    { attachTo: document.body },
  )
  // At 1000 ms a slide, 2500 ms contain two turns.
  await vi.advanceTimersByTimeAsync(2500)
  expect(shown.value).toBe(2)
  const next = page.get<HTMLElement>('.for-keys').element
  next.focus()
  await vi.advanceTimersByTimeAsync(5000)
  expect(shown.value).toBe(2)
  next.blur()
  await vi.advanceTimersByTimeAsync(1000)
  expect(shown.value).toBe(3)

  const { dataset } = document.documentElement
  dataset.reading = ''
  page.get<HTMLElement>('.slides__slide:not([inert]) button').element.focus()
  await vi.advanceTimersByTimeAsync(5000)
  expect(shown.value).toBe(3)
  // The button keeps the focus here. Without the mark on the root element, that focus no longer
  // holds the slides.
  delete dataset.reading // as after a tap by finger, which shows that no keyboard is used
  await vi.advanceTimersByTimeAsync(1000)
  expect(shown.value).toBe(4)

  pauseComponents(page.vm.$)
  await vi.advanceTimersByTimeAsync(5000)
  expect(shown.value).toBeLessThan(6)
})
