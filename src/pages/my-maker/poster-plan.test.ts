/*
 * Checks the texts of the three posters and their order.
 */
import { expect, test } from 'vitest'
import { posterPlan } from './poster-plan'

const invitation = { maker: { name: '林小满', makerNum: '800000' }, code: 'code', avatar: 'avatar' }
/**
 * Images and boxes become empty arrays, which flatMap drops, so only the texts remain, in the
 * order of the plan.
 */
const posterTextsOf = (tab: number) =>
  posterPlan(tab, invitation).items.flatMap((item) => (item.type === 'text' ? item.text : []))

test.each([
  [1, ['好物多多,林小满邀请你来体验']],
  [2, ['林小满邀请你来成为创客', '去分享好物,获得佣金']],
  [3, ['林小满邀请你来入驻商城']],
])('poster %i shows the maker’s name, number and invitation', (tab, words) =>
  expect(posterTextsOf(tab)).toEqual(['Lumeno', '林小满', '推荐码：800000', ...words]),
)
