/*
 * Checks that `tagRows` keeps all tags in order and starts a new row when one doesn't fit.
 */
import { expect, test } from 'vitest'
import { tagRows } from './poster'

test.each([
  [['限时抢购', '满 99 包邮'], 1],
  [['限时抢购', '满 99 包邮', '新人专享', '次日送达', '七天无理由退货'], 2],
  [['一条比整张海报还要长的活动标签一条比整张海报还要长的活动标签', '包邮'], 2],
  [[], 0],
])('a poster puts the tags %s into %i rows', (tags, count) => {
  // In the second case, four tags leave about 132 of the first row's 710, too little for the
  // fifth, which needs 208.
  const rows = tagRows(tags, 690)
  expect(rows.flat()).toEqual(tags)
  expect(rows).toHaveLength(count)
})
