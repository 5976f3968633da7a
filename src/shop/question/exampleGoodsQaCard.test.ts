/*
 * Mounts the question card with different props and checks the text, the avatars and the events
 * that come out of it.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import exampleGoodsQaCard from './exampleGoodsQaCard.vue'

const membersWithPicture = (count: number) =>
  Array.from({ length: count }, (_, index) => ({ userPic: `/${index}.png` }))

// The text counts all members, but the avatars stop at three, so five members give "5人进行了回答" with
// 3 pictures.
test.each([
  [{ avatarList: membersWithPicture(5) }, '5人进行了回答', 3],
  [{ showAvatarEmpty: true }, '暂无回答', 0],
  [{}, '', 0],
])('a question’s card with %o shows "%s" and %i avatars', async (props, text, avatars) => {
  const card = mount(exampleGoodsQaCard, { props })
  await nextTick()
  expect(card.text().replace(/^Q\s*/, '')).toBe(text)
  expect(card.findAll('.avatar')).toHaveLength(avatars)
})

test('the buttons to delete and to write an answer don’t open the question', async () => {
  const ownAnswer = { username: '王小明', content: '很好用', del: true, id: 7 }
  const card = mount(exampleGoodsQaCard, { props: { aList: [ownAnswer], showAnswerBtn: true, onClick: () => {} } })
  expect(card.text()).toContain('王*明')
  await card.get('[aria-label=删除回答]').trigger('click')
  await card.get('.button').trigger('click')
  // The event carries the whole answer plus its position in `aList`, here 0.
  expect(card.emitted('del')).toEqual([[{ ...ownAnswer, index: 0 }]])
  expect(card.emitted('answer')).toHaveLength(1)
  // Both buttons lie inside the card, so this fails if either tap also counts as a tap on the
  // card.
  expect(card.emitted('click')).toBeUndefined()
})
