import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { feedback } from '@/kit/feedback'
import { pageKey } from '@/kit/pages/hooks'
import mVideo from './mVideo.vue'

const openStream = vi.hoisted(() => vi.fn<() => Promise<() => void>>())
vi.mock('./stream', () => ({ needsStreamPlayer: () => true, openStream }))

const start = vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue()
beforeEach(() => {
  start.mockClear()
  feedback.toast = undefined
})

const isTop = ref(true)
const show = () =>
  mount(mVideo, {
    props: { src: 'https://live.test/a.m3u8' },
    global: { provide: { [pageKey as symbol]: { isTop, on: () => () => {} } } },
  })

test('if a stream’s player fails to load, the shopper sees a toast, and the next tap starts the stream', async () => {
  openStream.mockRejectedValueOnce(new TypeError('Failed to fetch')).mockResolvedValue(() => {})
  const video = show()
  await video.get('button').trigger('click')
  await flushPromises()
  expect(feedback.toast?.title).toBe('视频暂时无法播放，请稍后再试')
  expect(video.emitted('fail')).toHaveLength(1)
  await video.get('button').trigger('click')
  await flushPromises()
  expect(start).toHaveBeenCalledOnce()
})

test.each(['closed', 'covered'])('a video whose page was %s while its stream loaded stays silent', async (change) => {
  for (const isLost of [true, false]) {
    isTop.value = true
    let end = () => {}
    const loading = new Promise<() => void>((resolve, reject) => {
      end = () => (isLost ? reject(new TypeError('Failed to fetch')) : resolve(() => {}))
    })
    openStream.mockReturnValueOnce(loading)
    const video = show()
    await video.get('button').trigger('click')
    if (change === 'closed') video.unmount()
    else isTop.value = false
    end()
    await flushPromises()
    expect(feedback.toast).toBeUndefined()
    expect(start).not.toHaveBeenCalled()
  }
})
