import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { feedback } from '@/kit/feedback'
import mVideo from './mVideo.vue'

const openStream = vi.hoisted(() => vi.fn<() => Promise<() => void>>())
vi.mock('./stream', () => ({ needsPlayer: () => true, openStream }))

test('a stream whose player can’t be loaded says so, and starts with the next tap', async () => {
  const start = vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue()
  openStream.mockRejectedValueOnce(new TypeError('Failed to fetch')).mockResolvedValue(() => {})
  const video = mount(mVideo, { props: { src: 'https://live.test/a.m3u8' } })
  const player = video.vm as unknown as { play(): Promise<void> }
  await player.play()
  expect(feedback.toast?.title).toBe('视频暂时无法播放，请稍后再试')
  expect(video.emitted('fail')).toHaveLength(1)
  await player.play()
  expect(start).toHaveBeenCalledOnce()
})
