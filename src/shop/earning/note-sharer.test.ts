/*
 * Opens a series of links and checks who has a part in which goods. The steps build on the sharers
 * remembered before, so their order matters.
 */
import { expect, test } from 'vitest'
import { noteSharer, sharerOf } from './note-sharer'

test('each sharer has a part in the goods of their own links, whoever shares something else later', async () => {
  const open = async (query: Record<string, string>, ids: number[]) => (await noteSharer(query)).nameGoods(ids)
  await open({ makerNum: '800002' }, [1, 11])
  await open({ makerNum: '800002' }, [2])
  await open({ shareCode: 'A1', shareUserId: '7' }, [3])
  await open({}, [4])
  expect(sharerOf(['11'])).toMatchObject({ extField1: '800002' })
  expect(sharerOf([2])).toMatchObject({ extField1: '800002' })
  expect(sharerOf([4, 3])).toMatchObject({ agentShareCode: 'A1', extField3: '7' })
  expect(sharerOf([4])).toEqual({})
  // Moves 1 from the maker to this sharer, while 11, from the same link of the maker, stays.
  await open({ shareCode: 'A1', shareUserId: '7' }, [1])
  expect(sharerOf([1])).toMatchObject({ agentShareCode: 'A1' })
  expect(sharerOf([11])).toMatchObject({ extField1: '800002' })
})
