import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { cardAnalysis, type CardAnalysis } from '@/api/maker'
import { feedback } from '@/kit/feedback'
import PaperPicture from './PaperPicture.vue'

vi.mock('@/api/maker', () => ({ cardAnalysis: vi.fn() }))

const said = (data?: CardAnalysis) => ({ code: '0', data: data! })

function open(modelValue = '') {
  const read: CardAnalysis[] = []
  const mOUpload = { name: 'mOUpload', props: ['modelValue'], template: '<i />' }
  const view = mount(PaperPicture, {
    props: { modelValue, type: 1, fault: '不正确', onRead: (one: CardAnalysis) => read.push(one) },
    global: { stubs: { mOUpload } },
  })
  const store = async (url: string) => {
    view.findComponent(mOUpload).vm.$emit('update:modelValue', url ? [url] : [])
    await flushPromises()
  }
  return { store, read, pictures: () => view.findComponent(mOUpload).props('modelValue') }
}

test('several saved pictures are split at their commas, but never within a picture’s URL', () => {
  const pictures = ['https://a.example/front.png?size=600,600', '/front.png?size=600,600']
  expect(open(pictures[1]).pictures()).toEqual([pictures[1]])
  for (const urls of [pictures, pictures.toReversed()]) expect(open(urls.join()).pictures()).toEqual(urls)
})

test('a new picture of papers clears the data read from the last one, whose late response is ignored', async () => {
  const { store, read } = open()
  let respondToFirst!: (one: ReturnType<typeof said>) => void
  vi.mocked(cardAnalysis).mockReturnValueOnce(new Promise((resolve) => (respondToFirst = resolve)))
  await store('/first.png')
  vi.mocked(cardAnalysis).mockRejectedValueOnce({ code: '1' })
  await store('/unreadable.png')
  respondToFirst(said({ number: '310115199605200028', name: '林小满' }))
  await flushPromises()
  expect(read.filter(({ number }) => number)).toEqual([])
  expect(feedback.toast?.title).toBe('不正确')
})
