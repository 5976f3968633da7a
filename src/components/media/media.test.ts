/*
 * Checks what the media components make of their props: the size of a covering picture, the length
 * of a media list, the turns of a swiper and the start time in a video's URL.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { events } from '@/utils/events'
import { addUnit } from '@/utils/theme'
import { videoUrl } from './media'
import mImage from './mImage.vue'
import mMediaList from './mMediaList.vue'
import mSwiper from './mSwiper.vue'

// The box is 654 × 358, and the larger ratio of box to picture sets the scale. For 900 × 300 the
// ratios are about 0.73 and 1.19, so the height becomes 358 and the width 900 × 358 / 300 = 1074.
test.each([
  ['a square', 500, 500, 654, 654],
  ['a wide picture', 900, 300, 1074, 358],
  ['a tall one', 300, 600, 654, 1308],
])('%s covers its box without losing its proportions', async (_, width, height, shownWidth, shownHeight) => {
  const image = mount(mImage, { props: { src: '/a.png', auto: true, width: 654, height: 358 } })
  // No picture is really loaded, so its natural size is set by hand before the `load` event.
  Object.defineProperties(image.element, { naturalWidth: { value: width }, naturalHeight: { value: height } })
  await image.trigger('load')
  const { width: renderedWidth, height: renderedHeight } = (image.element as HTMLElement).style
  expect([renderedWidth, renderedHeight]).toEqual([addUnit(shownWidth), addUnit(shownHeight)])
})

test('a media list shows only six pictures, but its preview opens all of them', async () => {
  const urls = Array.from({ length: 8 }, (_, number) => ({ src: `/${number}.png` }))
  const list = mount(mMediaList, { props: { urls } })
  const shown = vi.fn()
  events.on('previewShow', shown)
  expect(list.findAll('button')).toHaveLength(6)
  expect(list.text()).toBe('共8张')
  await list.findAll('button')[2].trigger('click')
  // `urls` holds all eight pictures, and `current` is the index of the tapped one.
  expect(shown).toHaveBeenCalledWith({ urls, current: 2 })
})

test('slides advance by themselves in a loop, and return to the first one if their number changes', async () => {
  vi.useFakeTimers()
  const swiper = mount(mSwiper, { props: { list: ['/1.png', '/2.png', '/3.png'], mode: 'num' } })
  const shownTexts: string[] = []
  for (let turn = 0; turn < 4; turn++) {
    await vi.advanceTimersByTimeAsync(3000)
    shownTexts.push(swiper.text())
  }
  expect(shownTexts).toEqual(['2/3', '3/3', '1/3', '2/3'])
  await swiper.setProps({ list: ['/4.png', '/5.png', '/6.png'] })
  // Three new slides for three old ones keep the position. Only the change to two resets it.
  expect(swiper.text()).toBe('2/3')
  await swiper.setProps({ list: ['/4.png', '/5.png'] })
  expect(swiper.text()).toBe('1/2')
  vi.useRealTimers()
})

// A start of 7 s applies even with a cover, while 0.001 is used only if both are missing.
test.each([
  ['shows its cover', { hasCover: true }, '/a.mp4'],
  ['without a cover shows its first frame', {}, '/a.mp4#t=0.001'],
  ['that was left in the middle goes on there', { start: 7, hasCover: true }, '/a.mp4#t=7'],
])('a video %s', (_, state, address) => {
  expect(videoUrl('/a.mp4', state)).toBe(address)
})
