/*
 * Mounts the tile of a live room and checks its label, the page that a tap opens and the tracking
 * of that tap.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { router } from '@/kit/pages'
import { globalStore } from '@/store'
import { useAppStore } from '@/store/modules/app'
import cmsLiveItem from './cmsLiveItem.vue'

// Navigation and tracking are replaced, and their calls are forgotten between the rows of the
// table.
beforeEach(() => {
  vi.spyOn(router, 'push').mockReset().mockResolvedValue()
  vi.spyOn(useAppStore(), 'userBehaviorTrack').mockReset().mockResolvedValue()
})

// Rows without a page expect a label but neither navigation nor tracking. Status 4 shows that a
// status without an entry in `pageNames` is handled this way too.
test.each([
  [1, undefined, '预告'],
  [2, 'Livestream', '直播中'],
  [3, 'LiveBack', '回放'],
  [4, undefined, '立即观看'],
])('a tap on a live room with status %i opens %s', async (status, page, text) => {
  const item = { id: 8, status, coverImg: '', title: '果园直播', expectStartTime: '2030-01-01 20:00:00' }
  const itemObject = { id: 1, pageId: 2, templateCode: 'live', templateVariable: {} }
  const tile = mount(cmsLiveItem, {
    props: { item, templateVariable: { liveStateStyle: 2 }, itemObject },
    global: { plugins: [globalStore] },
  })
  expect(tile.text()).toContain(text)
  await tile.trigger('click')
  expect(vi.mocked(router.push).mock.calls).toMatchObject(page ? [[{ name: page, params: { liveId: 8 } }]] : [])
  expect(useAppStore().userBehaviorTrack).toHaveBeenCalledTimes(page ? 1 : 0)
})
