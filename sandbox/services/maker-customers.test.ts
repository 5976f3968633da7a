/*
 * Tests the pages on which makers see their customers, their orders and the visits to their goods.
 * Each test calls the endpoints as a logged-in member and compares the counts with the lists. The
 * second test also edits a member in the sandbox world directly, so its last steps depend on the
 * visit added before.
 */
import { expect, test } from 'vitest'
import type { CumulativeCustomer } from '@/api/maker'
import { logInOrRegister, logInMember } from '../testing'
import { memberByMobile } from '../world'

const api = '/agent-web/api/makerApi'

test('the numbers of a maker’s customers and orders match their lists', async () => {
  const maker = await logInMember()
  const { data: counts } = await maker.post(`${api}/cumulativeCustomerCount`)
  // The search types stand in the order of the expected counts: 0 for members, 1 for makers, 2 for
  // merchants.
  const lists = await Promise.all(
    [0, 1, 2].map((searchType) => maker.post(`${api}/cumulativeCustomer`, { searchType, limit: 100 })),
  )
  expect(lists.map(({ data }) => data.length)).toEqual([counts.memberCount, counts.makerCount, counts.merchantCount])

  const { data: buyers } = await maker.post(`${api}/queryCustomerList`, { limit: 100 })
  const { data: totals } = await maker.post('/agent-web/makerOrder/countOrderByTime')
  expect(buyers).toHaveLength(totals.orderNum)
  const customers: CumulativeCustomer[] = lists[0].data
  expect(Math.max(...customers.map(({ num }) => num!))).toBeGreaterThan(1)
  // No quoted value may be a full mobile number, that is a 1 followed by ten digits.
  expect(JSON.stringify([lists, buyers])).not.toMatch(/"1\d{10}"/)
})

test('a visit to a maker’s goods counts by the kind of visitor, and only the maker can list it', async () => {
  const maker = await logInMember()
  const stranger = await logInOrRegister('13700000001')
  const { data: shop } = await maker.post(`${api}/makerProductQuery`, { userId: 10001 })
  const before = (await maker.post(`${api}/makerFootStepQueryCount`)).data
  await stranger.post(`${api}/makerFootStepAdd`, { userId: 10001, mpId: shop[0].mpId })
  const after = (await maker.post(`${api}/makerFootStepQueryCount`)).data
  expect(after).toEqual({ ...before, nonMember: before.nonMember + 1 })
  const query = { filters: { type: 3, makerMobile: '13700000001' } }
  expect((await maker.post(`${api}/makerFootStepQuery`, query)).data).toMatchObject([{ mpId: shop[0].mpId }])
  expect((await stranger.post(`${api}/makerFootStepQuery`, query)).data).toEqual([])

  // The visit is already recorded, yet it now counts as a member's, because its kind is worked out
  // on reading from the visitor's current inviter.
  memberByMobile('13700000001')!.parentMakerNum = '800000'
  expect((await maker.post(`${api}/makerFootStepQueryCount`)).data.member).toBe(before.member + 1)
  const [order] = (await maker.post(`${api}/queryCustomerList`, {})).data
  expect((await stranger.post(`${api}/queryCustomerList`, { orderCode: order.orderCode })).code).toBe('1')
})
