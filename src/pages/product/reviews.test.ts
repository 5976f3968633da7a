import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import type { ProductComment } from '@/api/product'
import productCommentBox from './components/productCommentBox.vue'
import { raterCount, reviewCard } from './reviews'

test.each([
  [undefined, '0'],
  [100, '100'],
  [350, '3*100'],
  [1000, '10*100'],
  [3500, '3*1000'],
  [10_000, '10*1000'],
  [25_000, '2万+'],
])('%s raters read %s', (count, text) => expect(raterCount(count)).toBe(text))

const review = { id: 1, userNickname: '木*', rate: 5, content: '好', createTime: '2026-01-01 08:00:00', upNum: 0 }
const attributes = [
  { name: '颜色', value: '红' },
  { name: '尺码', value: 'L' },
]

test.each<[Partial<ProductComment>, string]>([
  [{ productColor: '红色 L', mpAttr: JSON.stringify(attributes) }, '红色 L'],
  [{ mpAttr: JSON.stringify(attributes) }, '规格:颜色 红尺码 L'],
  [{ mpAttr: 'no list' }, ''],
  [{}, ''],
])('%j was bought as "%s"', (bought, text) => expect(reviewCard({ ...review, ...bought }).productColor).toBe(text))

const templateVariable = { title: '商品评价', showCommentBtn: true, showConsultBtn: true }
const textOf = (props: object) => mount(productCommentBox, { props: { templateVariable, ...props } }).text()

test('the block asks only whom the shop lets ask, and tells no rate that it does not know', () => {
  const config = { list: [review], mpId: 9, ratingUserCount: 1, positiveRate: 0 }
  expect(textOf({ config })).toContain('好评度0%')
  expect(textOf({ config })).not.toContain('购买咨询')
  expect(textOf({ config: { ...config, positiveRate: null }, permissions: { publish: 1 } })).not.toContain('好评度')
  expect(textOf({ config, permissions: { publish: 1 }, consultNum: 0 })).toMatch(/购买咨询$/)
  expect(textOf({ config, permissions: { publish: 1 }, consultNum: '3' })).toContain('购买咨询(3)')
  expect(textOf({ config: { ...config, list: [] } })).toContain('暂无评价')
  expect(textOf({ config: { ...config, list: null } })).not.toContain('暂无评价')
})
