/*
 * Mounts the full-screen preview with plain URLs and with records, and checks the counter, the
 * texts and the index handed to `close`.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import mPreview from './mPreview.vue'
import SlideTrack from './SlideTrack.vue'

test('starts at the given picture, and returns the index of the last shown one on closing', async () => {
  const close = vi.fn()
  const preview = mount(mPreview, { props: { urls: ['a.png', 'b.png', 'c.png'], current: 1, close } })
  expect(preview.get('.preview__count').text()).toBe('2/3')
  // Plays a swipe by emitting the track's new `v-model` value.
  await preview.getComponent(SlideTrack).setValue(2)
  expect(preview.get('.preview__count').text()).toBe('3/3')
  await preview.get('[aria-label=关闭]').trigger('click')
  // The index counts from 0, so the third picture, shown as 3/3, is returned as 2.
  expect(close.mock.calls).toEqual([[2]])
})

test('shows a price only for pictures with attributes, and a video with its cover', () => {
  const urls = [
    { src: 'a.png', attrs: ['雾蓝', 'XL'], salePriceWithTax: 79.9 },
    { src: 'b.png', salePriceWithTax: 79.9 },
    { type: 2, url: 'c.mp4', imageUrl: 'c.png' },
  ]
  const pages = mount(mPreview, { props: { urls } }).findAll('.preview__page')
  // b.png has the same price but no `attrs`, so its page stays without text.
  expect(pages.map((page) => page.text())).toEqual(['雾蓝 XL￥79.90', '', ''])
  expect(pages[2].get('video').attributes()).toMatchObject({ src: 'c.mp4', poster: 'c.png' })
})
