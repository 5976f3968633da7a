/*
 * Checks which goods the dialog to confirm a receipt shows, depending on which parts of the order
 * have a pickup station.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import type { OrderRecord } from '@/api/my-order'
import { globalStore } from '@/store'
import OrderReceiveModal from './OrderReceiveModal.vue'

const allGoodsTexts = ['共3件商品', '/1.jpg']
/**
 * A station of zeros and empty texts counts as none, so this part is delivered just like one whose
 * station is undefined.
 */
const emptyStation = { lat: 0, lng: 0, detailAddress: '', fullAddress: '' }
const station = { lat: 31.2, lng: 121.5, fullAddress: '世纪大道100号' }

test.each([
  ['is brought', [undefined, emptyStation], allGoodsTexts],
  ['is fetched', [station, station], allGoodsTexts],
  ['is brought but for a part', [station, emptyStation], ['不含到店和自提的商品', '/2.jpg']],
])('the dialog to confirm the receipt of an order that %s shows the goods concerned', async (_, stations, texts) => {
  // Each part gets a picture numbered by its place. In the mixed order the second part is the
  // delivered one, so "/2.jpg" must appear.
  const orders = stations.map((orderCommunityGroupon, index) => ({
    orderCommunityGroupon,
    items: [{ productPicPath: `/${index + 1}.jpg` }],
  }))
  const order = { orderCode: 'A1', itemsTotalCount: 3, orders } as unknown as OrderRecord
  // The stubbed image keeps its props as attributes, which is why the picture's path can be found
  // in the HTML.
  const modal = mount(OrderReceiveModal, {
    props: { order },
    global: { plugins: [globalStore], stubs: { teleport: true, mImage: true } },
  })
  expect(modal.text()).toContain(texts[0])
  expect(modal.html()).toContain(texts[1])
})
