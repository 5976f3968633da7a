import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import type { ProductComment } from '@/api/product'
import productCommentBox from './components/productCommentBox.vue'
import { reviewCountText, reviewCardProps } from './reviews'
import { productPageKey } from './use-product-page'

test.each([
  [null, ''],
  ['1.2万', '1.2万'],
  [0, '0'],
  [100, '100'],
  [350, '300+'],
  [1000, '1000+'],
  [3500, '3000+'],
  [10_000, '10000+'],
  [25_000, '2万+'],
])('%s reviewers are shown as %s', (count, text) => expect(reviewCountText(count)).toBe(text))

const review = {
  requestedAt: 0,
  id: 1,
  userNickname: '木*',
  rate: 5,
  content: '好',
  createTime: '2026-01-01 08:00:00',
  upNum: 0,
}
const attributes = [
  { name: '颜色', value: '红' },
  { name: '尺码', value: 'L' },
]

test.each<[Partial<ProductComment>, string]>([
  [{ productColor: '红色 L', mpAttr: JSON.stringify(attributes) }, '红色 L'],
  [{ mpAttr: JSON.stringify(attributes) }, '规格:颜色 红尺码 L'],
  [{ mpAttr: '[{"name":"定制","value":""}]' }, '规格:定制'],
  [{ mpAttr: 'no list' }, ''],
  [{}, ''],
])('a review with %j shows the bought variant as "%s"', (bought, text) =>
  expect(reviewCardProps({ ...review, ...bought }).productColor).toBe(text),
)

const templateVariable = { title: '商品评价', showCommentBtn: true, showConsultBtn: true }
function commentBoxText(
  { count, ...rate }: { count?: unknown; positiveRate?: number },
  consultConfigVO = {},
  reviews: object[] | null = [review],
) {
  const page = {
    product: { mainMpId: 9, query: {} },
    reviews: { data: reviews },
    feedback: { data: { count, rate } },
    permissions: { data: { consultConfigVO } },
  }
  const global = { provide: { [productPageKey as symbol]: page } }
  return mount(productCommentBox, { props: { templateVariable }, global }).text()
}

test('the review block lets shoppers ask only if the shop allows it, and hides an unknown rating', () => {
  const publishAllowed = { publish: 1 }
  expect(commentBoxText({ positiveRate: 0 })).toContain('好评度0%')
  expect(commentBoxText({})).not.toContain('购买咨询')
  expect(commentBoxText({}, publishAllowed)).not.toContain('好评度')
  expect(commentBoxText({ count: 0 }, publishAllowed)).toMatch(/购买咨询$/)
  expect(commentBoxText({ count: '3' }, publishAllowed)).toContain('购买咨询(3)')
  expect(commentBoxText({}, {}, [])).toContain('暂无评价')
  expect(commentBoxText({}, {}, null)).not.toContain('暂无评价')
})
