/*
 * Taps the button of a video whose stream is mocked, so that each test decides when loading ends
 * and whether it fails. The results are read from the toast, the `fail` event and the calls of
 * `play`.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { feedback } from '@/kit/feedback'
import { pageKey } from '@/kit/pages/hooks'
import mVideo from './mVideo.vue'

/**
 * `vi.hoisted` creates the mock early enough for the `vi.mock` factory, which is moved above the
 * imports.
 */
const openStream = vi.hoisted(() => vi.fn<() => Promise<() => void>>())
vi.mock('./stream', () => ({ needsStreamPlayer: () => true, openStream }))

const play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue()
beforeEach(() => {
  // `mockClear` forgets only the calls. The resolved result of `play` stays.
  play.mockClear()
  feedback.toast = undefined
})

/**
 * Shared by the tests, so one that sets it to false must restore it before the next video is
 * mounted.
 */
const isTop = ref(true)
const mountVideo = () =>
  mount(mVideo, {
    props: { src: 'https://live.test/a.m3u8' },
    global: { provide: { [pageKey as symbol]: { isTop, on: () => () => {} } } },
  })

test('if a stream’s player fails to load, the shopper sees a toast, and the next tap starts the stream', async () => {
  openStream.mockRejectedValueOnce(new TypeError('Failed to fetch')).mockResolvedValue(() => {})
  const video = mountVideo()
  await video.get('button').trigger('click')
  await flushPromises()
  expect(feedback.toast?.title).toBe('视频暂时无法播放，请稍后再试')
  expect(video.emitted('fail')).toHaveLength(1)
  await video.get('button').trigger('click')
  await flushPromises()
  expect(play).toHaveBeenCalledOnce()
})

test.each(['closed', 'covered'])('a video whose page was %s while its stream loaded stays silent', async (change) => {
  // A late failure must show no toast, and a late success must not start the video.
  for (const isLost of [true, false]) {
    isTop.value = true
    // Replaced at once, since a promise runs its executor synchronously.
    let finishLoading = () => {}
    const loading = new Promise<() => void>((resolve, reject) => {
      finishLoading = () => (isLost ? reject(new TypeError('Failed to fetch')) : resolve(() => {}))
    })
    openStream.mockReturnValueOnce(loading)
    const video = mountVideo()
    await video.get('button').trigger('click')
    if (change === 'closed') video.unmount()
    else isTop.value = false
    finishLoading()
    await flushPromises()
    expect(feedback.toast).toBeUndefined()
    expect(play).not.toHaveBeenCalled()
  }
})
