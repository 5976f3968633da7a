/*
 * Opens links through `saveSharer` and then asks `sharerOfGoods` who earns on a purchase. The two
 * are connected only by what is kept in `minCache`, so the tests also write the buyer's own
 * numbers and codes there.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { Query } from '@/kit/pages'
import { useLoginStore } from '@/store/modules/login'
import { minCache } from '@/utils/min-cache'
import { minRequest } from '@/utils/request/min-request'
import { saveSharer, sharerOfGoods } from './sharers'

// `void` matters: Vitest would call a function returned from `beforeEach` as a cleanup.
beforeEach(() => void minCache.clear())

test('opening a printed code without a maker forgets the maker of an earlier link', async () => {
  await saveSharer({ makerNum: '800002' })
  vi.spyOn(minRequest, 'get').mockResolvedValue({ code: '0', data: { bizValue: '{"mpId":3,"shareUserId":7}' } })
  await saveSharer({ scene: 'A1' })
  // The id arrives as the number 7 but is stored as text.
  expect([minCache.get('makerNum'), minCache.get('shareUserId')]).toEqual([undefined, '7'])
})

const openLink = async (query: Query, ids: number[] = []) => (await saveSharer(query)).assignGoods(ids)

test('each sharer earns on the goods of their own links, even if others share other goods later', async () => {
  await openLink({ makerNum: '800002' }, [1, 11])
  // The same maker again: 2 joins 1 and 11 in the entry already saved.
  await openLink({ makerNum: '800002' }, [2])
  await openLink({ shareCode: 'A1', shareUserId: '7' }, [3])
  // Without a sharer nothing is assigned, so 3 decides when 4 and 3 are bought together.
  await openLink({}, [4])
  expect(sharerOfGoods(['11'])).toMatchObject({ extField1: '800002' })
  expect(sharerOfGoods([2])).toMatchObject({ extField1: '800002' })
  expect(sharerOfGoods([4, 3])).toMatchObject({ agentShareCode: 'A1', extField3: '7' })
  await openLink({ shareCode: 'A1', shareUserId: '7' }, [1])
  expect(sharerOfGoods([1])).toMatchObject({ agentShareCode: 'A1' })
  expect(sharerOfGoods([11])).toMatchObject({ extField1: '800002' })
})

test('goods that nobody shared count for the latest sharer, but never for the buyer', async () => {
  expect(sharerOfGoods([4])).toEqual({})
  await openLink({ shareCode: 'A1', shareUserId: '7' }, [3])
  // Even without goods, this link puts the maker first in the list, where the fallback looks.
  await openLink({ makerNum: '800002' })
  expect(sharerOfGoods([4])).toEqual({ extField1: '800002' })

  useLoginStore().member.id = 5
  minCache.set('ownMakerNum', '800005')
  minCache.set('ownShareCodes', ['A5'])
  // `ownShareCodes` contains only the share codes that the buyer has created on this phone. Links from other phones are
  // recognised by the buyer's user id or maker number.
  const links = [{ makerNum: '800005', shareCode: 'B5' }, { shareCode: 'A5' }, { shareUserId: '5', shareCode: 'C5' }]
  // Each link takes over 4 when it is saved. On reading, the buyer's own ids and codes are
  // removed, which leaves these sharers empty, so they are skipped and 800002 comes next.
  for (const own of links) await openLink(own, [4])
  expect(sharerOfGoods([4])).toEqual({ extField1: '800002' })
  // The commission for a maker's shop window goes to this maker, even if the buyer has shared the link to it.
  await openLink({ makerNum: '800003', shareUserId: '5' }, [4])
  // Only the buyer's user id is removed here. `toEqual` ignores the fields that are left
  // undefined.
  expect(sharerOfGoods([4])).toEqual({ extField1: '800003' })
})

test.each(['', '0'])('a link with "%s" as the maker’s number counts for the member who shared it', async (makerNum) => {
  minCache.set('ownMakerNum', '') // the buyer is no maker
  await openLink({ makerNum, shareUserId: '7', shareCode: 'A1' }, [3])
  expect(sharerOfGoods([3])).toEqual({ agentShareCode: 'A1', extField3: '7' })
})

test('buyers don’t earn by their own links, even before their record has loaded', async () => {
  useLoginStore().$reset()
  // The buyer's id is given only in the cache, as the login store has just been reset.
  minCache.set('memberId', 5)
  await openLink({ shareCode: 'A1' }, [3])
  await openLink({ shareCode: 'C5', shareUserId: '5' }, [4])
  // The buyer's own link is dropped together with its claim to 4, so the earlier sharer counts.
  expect(sharerOfGoods([4])).toEqual({ agentShareCode: 'A1' })
})
