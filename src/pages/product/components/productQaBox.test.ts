/*
 * Checks the text that productQaBox renders for different states of its questions and permissions.
 * Each case turns its data into a partial product page, provides it under the page's injection
 * key, mounts the box and compares its whole text without spaces.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import type { ProductPage } from '../provide-product-page'
import { productPageKey } from '../use-product-page'
import productQaBox from './productQaBox.vue'

const makeQuestion = (id: number, answers: string[] = []) => ({
  id,
  content: `问题${id}`,
  createTime: '',
  children: answers.map((content) => ({ content, createTime: '' })),
})
/**
 * An omitted `list` becomes an empty one, which is loaded but has no questions; null gets past the
 * default and stands for data that are not there yet. Omitted `permissions` allow viewing but not
 * asking.
 */
interface BoxData {
  list?: ReturnType<typeof makeQuestion>[] | null
  permissions?: object
}
const templateVariable = { title: '问大家', showAnswerNum: true, locationTipText: '买过的人来回答' }

// In the first case question 4 has an answer too, but the expected text ends after questions 1 and
// 3: only two are shown.
test.each([
  [
    'two questions, and first those that have answers',
    {
      list: [makeQuestion(1, ['好用']), makeQuestion(2), makeQuestion(3, ['还行', '好看']), makeQuestion(4, ['值得'])],
    },
    '问大家Q问题11个回答Q问题32个回答',
  ],
  ['one question with its first answer', { list: [makeQuestion(1, ['好用', '还行'])] }, '问大家Q问题12个回答A好用'],
  [
    'questions without answers where none has any',
    { list: [makeQuestion(1), makeQuestion(2)] },
    '问大家Q问题10个回答Q问题20个回答',
  ],
  ['one question without', { list: [makeQuestion(1)] }, '问大家Q问题10个回答A暂无回答，答友们正飞速赶来'],
  ['an invitation to ask', { permissions: { view: 1, publish: 1 } }, '暂无回答Q商品好不好，问问买过的人吧？问问买家'],
  ['no button to those who may not ask', {}, '暂无回答Q商品好不好，问问买过的人吧？'],
  ['no lack of questions before they are known', { list: null }, '问大家'],
  ['nothing where questions are off', { list: [makeQuestion(1)], permissions: { view: 0 } }, ''],
])('the questions on the product page show %s', (_, { list = [], permissions = { view: 1 } }: BoxData, text) => {
  const pageData = {
    feedback: { data: list && { consult: { list } } },
    permissions: { data: { qaConfigVO: permissions } },
  }
  const page = { product: {}, ...pageData } as unknown as ProductPage
  const global = { provide: { [productPageKey as symbol]: page } }
  const box = mount(productQaBox, { props: { templateVariable }, global })
  expect(box.text().replace(/\s/g, '')).toBe(text)
})
