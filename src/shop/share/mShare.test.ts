/*
 * Mounts the share sheet against mocked settings, share and QR code requests, and checks which
 * channels it offers and what choosing one does. The settings text decides the channel list, while
 * the QR code request decides whether a poster can open. Each test starts from fresh stores and
 * default answers, changes one of them if needed, then clicks or changes props and waits for the
 * promises to settle. An opened poster shows up as a `shareShow` event on the shared event bus.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { getQrImgBase64 } from '@/api/distribution'
import { shareCreate } from '@/api/share'
import { PhoneError } from '@/kit/failure'
import { feedback } from '@/kit/feedback'
import { useAppStore } from '@/store/modules/app'
import { useLoginStore } from '@/store/modules/login'
import { events } from '@/utils/events'
import mShare from './mShare.vue'

/**
 * Vitest moves `vi.mock` calls above the imports, so their factories can only reach a variable
 * that is hoisted as well. `page` reads `text` when it is called, which lets a test change the
 * settings right up to mounting.
 */
const settings = vi.hoisted(() => ({ text: '' }))
vi.mock('@/api/config', () => ({ page: async () => ({ data: settings.text }) }))
vi.mock('@/api/distribution', () => ({ getQrImgBase64: vi.fn() }))
vi.mock('@/api/share', () => ({ shareCreate: vi.fn() }))

/**
 * Registered once for the whole file, so `beforeEach` clears its calls instead of subscribing
 * again.
 */
const posterHandler = vi.fn()
events.on('shareShow', posterHandler)

beforeEach(() => {
  setActivePinia(createPinia())
  posterHandler.mockClear()
  settings.text = '{"APP":["WECHAT","URL","POSTER"],"H5":["QQ"]}'
  // The reset also drops rejections that an earlier test has set with `mockRejectedValue`, which
  // would otherwise stay in force.
  vi.mocked(getQrImgBase64).mockReset().mockResolvedValue({ code: '0', data: 'R0lGO' })
  const share = { shareTitle: '绿茶', shareSummary: '', shareImage: '/tea.png', posterImage: '' }
  vi.mocked(shareCreate)
    .mockReset()
    .mockResolvedValue({ code: '0', data: { ...share, shareHref: 'https://a.cn', shareCode: 'c1' } })
})

/**
 * Channels are looked up once, after the first requests have settled. With the default settings
 * they are WECHAT, URL and POSTER, so `channels[2]` is the poster.
 */
async function mountSheet(props = {}) {
  const panel = mount(mShare, { props: { bizValue: 1, modelValue: true, ...props } })
  const track = vi.spyOn(useAppStore(), 'userBehaviorTrack').mockResolvedValue()
  await flushPromises()
  const channels = panel.findAll('.share-channels__item')
  return { panel, track, channels, names: channels.map((channel) => channel.text()) }
}

// Names follow the order of the `APP` list, and entries under `H5` are ignored: QQ is missing from
// the first result.
test.each([
  ['what the retailer offers in the app', '{"APP":["URL","POSTER"],"H5":["QQ"]}', {}, ['复制链接', '海报']],
  ['without a poster when the page wants none', '{"APP":["URL","POSTER"]}', { showPoster: false }, ['复制链接']],
  ['nothing when the settings are broken', 'oops', {}, []],
])('the share sheet shows %s', async (_, text, props, names) => {
  settings.text = text
  expect((await mountSheet(props)).names).toEqual(names)
})

test('a poster counts as shared only when it is chosen, and has the texts that the page has set', async () => {
  const { panel, track, channels } = await mountSheet({ posterOptions: { posterTitle: '明前绿茶', posterImg: '' } })
  // The code has been fetched before any click, but nothing is tracked or emitted yet. After the
  // click the count is still 1, since the poster reuses the loaded code.
  expect(getQrImgBase64).toHaveBeenCalledTimes(1)
  expect([track.mock.calls, posterHandler.mock.calls, panel.emitted('itemClick')]).toEqual([[], [], undefined])

  await channels[2].trigger('click')
  await flushPromises()
  expect(track).toHaveBeenCalledWith({ ev: 'share', prn: '绿茶', pri: 1 })
  expect(getQrImgBase64).toHaveBeenCalledTimes(1)
  // The page's title wins over the shared one, 绿茶, while its empty `posterImg` falls back to the
  // `shareImage`.
  expect(posterHandler.mock.lastCall![0]).toMatchObject({ posterTitle: '明前绿茶', posterImg: '/tea.png' })
  expect(panel.emitted('close')).toEqual([[true]])
  expect(panel.emitted('update:modelValue')).toEqual([[false]])
})

test('without its QR code the poster doesn’t open, and the share sheet stays open for another try', async () => {
  // This rejects the loading in advance too, which stays silent. The toast comes from the click,
  // which sends the request again because a failed one isn't kept.
  vi.mocked(getQrImgBase64).mockRejectedValue(new PhoneError('request:fail'))
  const { panel, channels } = await mountSheet()
  await channels[2].trigger('click')
  await flushPromises()
  expect(posterHandler).not.toHaveBeenCalled()
  expect(feedback.toast?.title).toBe('网络不给力，请稍后再试')
  expect(panel.emitted('close')).toBeUndefined()

  // The request succeeds here, but its data is an error message instead of a picture, so
  // `loadPosterCode` throws.
  vi.mocked(getQrImgBase64).mockResolvedValue({ code: '0', data: btoa('{"errcode":41030}') })
  await channels[2].trigger('click')
  await flushPromises()
  expect(posterHandler).not.toHaveBeenCalled()

  vi.mocked(getQrImgBase64).mockResolvedValue({ code: '0', data: 'R0lGO' })
  await channels[2].trigger('click')
  await flushPromises()
  expect(posterHandler).toHaveBeenCalledTimes(1)
})

test('a share sheet that is opened offline has a button to try again', async () => {
  // Only the first request fails. The button's new attempt gets the default answer from
  // `beforeEach`, hence three channels.
  vi.mocked(shareCreate).mockRejectedValueOnce(new PhoneError('request:fail'))
  const { panel, names } = await mountSheet()
  expect(names).toEqual([])
  await panel
    .findAll('button')
    .find((button) => button.text() === '重试')!
    .trigger('click')
  await flushPromises()
  expect(panel.findAll('.share-channels__item')).toHaveLength(3)
})

test('no poster is prepared if the retailer’s settings offer none', async () => {
  settings.text = '{"APP":["URL"]}'
  const { panel } = await mountSheet({ modelValue: false, posterOptions: { posterPrice: '¥9.90' } })
  // Without POSTER in the settings, even the share data isn't requested in advance, as it would
  // only be needed for the code.
  expect(shareCreate).not.toHaveBeenCalled()
  await panel.setProps({ modelValue: true })
  await flushPromises()
  expect(getQrImgBase64).not.toHaveBeenCalled()
})

test('the share sheet prepares its link only once for each shared product and login', async () => {
  const posterOptions = { posterPrice: '¥9.90' }
  const { panel } = await mountSheet({ modelValue: false, posterOptions })
  // A new object with equal contents, such as a parent's render may pass, must not cause another
  // request. A different `bizValue` or login must.
  await panel.setProps({ posterOptions: { ...posterOptions } })
  await flushPromises()
  expect(shareCreate).toHaveBeenCalledTimes(1)
  await panel.setProps({ bizValue: 2 })
  await flushPromises()
  expect(shareCreate).toHaveBeenCalledTimes(2)
  useLoginStore().ut = 'another'
  await flushPromises()
  expect(shareCreate).toHaveBeenCalledTimes(3)
  // Opening the sheet uses what was loaded while it was closed.
  await panel.setProps({ modelValue: true })
  await flushPromises()
  expect(shareCreate).toHaveBeenCalledTimes(3)
})
