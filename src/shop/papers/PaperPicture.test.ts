/*
 * Tests the field for pictures of papers with a stubbed upload component and a mocked text
 * recognition. `mountField` plays the upload by emitting the stub's event, and collects in
 * `readData` whatever the field reports through `onRead`. The tests cover how saved URLs are split
 * and which response counts when uploads overlap.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { cardAnalysis, type CardAnalysis } from '@/api/maker'
import { feedback } from '@/kit/feedback'
import PaperPicture from './PaperPicture.vue'

vi.mock('@/api/maker', () => ({ cardAnalysis: vi.fn() }))

const cardResponse = (data?: CardAnalysis) => ({ code: '0', data: data! })

function mountField(modelValue = '') {
  const readData: CardAnalysis[] = []
  const mOUpload = { name: 'mOUpload', props: ['modelValue'], template: '<i />' }
  const view = mount(PaperPicture, {
    props: { modelValue, type: 1, errorMessage: '不正确', onRead: (data: CardAnalysis) => readData.push(data) },
    global: { stubs: { mOUpload } },
  })
  const uploadPicture = async (url: string) => {
    // An empty `url` stands for a removed picture, so the list becomes empty instead of holding an
    // empty text.
    view.findComponent(mOUpload).vm.$emit('update:modelValue', url ? [url] : [])
    await flushPromises()
  }
  return { uploadPicture, readData, shownUrls: () => view.findComponent(mOUpload).props('modelValue') }
}

test('several saved pictures are split at their commas, but never within a picture’s URL', () => {
  // Both URLs contain a comma in "600,600", so splitting at every comma would give four pieces
  // instead of two.
  const pictures = ['https://a.example/front.png?size=600,600', '/front.png?size=600,600']
  expect(mountField(pictures[1]).shownUrls()).toEqual([pictures[1]])
  // Both orders are tried, so that the comma between pictures is recognised before a full URL as
  // well as before a path that starts with a slash.
  for (const urls of [pictures, pictures.toReversed()]) expect(mountField(urls.join()).shownUrls()).toEqual(urls)
})

test('a new picture of papers clears the data read from the last one, whose late response is ignored', async () => {
  const { uploadPicture, readData } = mountField()
  let respondToFirst!: (one: ReturnType<typeof cardResponse>) => void
  // Keeps the first request open, so that the test can answer it after the second one has failed.
  vi.mocked(cardAnalysis).mockReturnValueOnce(new Promise((resolve) => (respondToFirst = resolve)))
  await uploadPicture('/first.png')
  vi.mocked(cardAnalysis).mockRejectedValueOnce({ code: '1' })
  await uploadPicture('/unreadable.png')
  respondToFirst(cardResponse({ number: '310115199605200028', name: '林小满' }))
  await flushPromises()
  // `onRead` may also report empty data to clear the form, so only entries with a number would
  // show that the late response got through.
  expect(readData.filter(({ number }) => number)).toEqual([])
  expect(feedback.toast?.title).toBe('不正确')
})
