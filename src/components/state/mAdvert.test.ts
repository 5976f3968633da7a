/*
 * Mounts the advert with a mocked search response and tells by the image and the text whether
 * slides are shown.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { adSearch } from '@/api/search'
import mAdvert from './mAdvert.vue'

vi.mock('@/api/search')

const material_content = { picture: { img: '/a.png' } }
/**
 * None of these may become a slide: types 1 and 3 have no picture here, and type 2 doesn't count
 * although it has one.
 */
const withoutPicture = [{ type: 1 }, { type: 2, material_content }, { type: 3 }]

test.each([
  [
    'a slide for each picture',
    [...withoutPicture, { type: 1, material_content }, { type: 1, material_content }],
    '1/2',
  ],
  ['nothing without any picture', withoutPicture, ''],
])('an advert shows %s', async (_, adMaterialList, text) => {
  vi.mocked(adSearch).mockResolvedValue({ code: '0', data: { adInfos: [{ adMaterialList }] } })
  const advert = mount(mAdvert, { props: { space: 508, mode: 'num' } })
  await flushPromises()
  expect([advert.find('img').exists(), advert.text()]).toEqual([!!text, text])
})
