/*
 * Plays the lottery grid from loading to the result, with a mocked API and fake timers.
 * `mountLottery` supplies the activity and `mockDraw` the answer to a draw. The tests then tap the
 * button, advance the clock past the animation, and look for the outcome in the grid, the modal
 * store or the toast. The modal store is shared, so it is reset before every test.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { lotteryGet, lotteryPost, type LotteryActivity, type LotteryAward } from '@/api/lottery'
import { feedback } from '@/kit/feedback'
import { globalStore } from '@/store'
import { useModalStore } from '@/store/modules/modal'
import orderConfirmLuck from './orderConfirmLuck.vue'

vi.mock('@/api/lottery', () => ({ lotteryGet: vi.fn(), lotteryPost: vi.fn() }))

beforeEach(() => {
  vi.useFakeTimers()
  vi.mocked(lotteryPost).mockReset()
  useModalStore().$reset()
})
afterEach(() => void vi.useRealTimers())

/**
 * By default a draw costs 10 of 50 points and no free draw is left, so the shopper is asked before
 * paying. Tests set `lotteryNum` to skip that question.
 */
const account = { exchangeCost: 10, point: 50, lotteryNum: 0, pointExchangeNum: 5 }

/**
 * `fields` is spread last and replaces whole properties, which is why tests that change the
 * account spread `account` again.
 */
async function mountLottery(fields: Partial<LotteryActivity> = {}, prizeCount = 10) {
  const awardList = Array.from({ length: prizeCount }, (_, index) => ({
    awardId: index + 1,
    type: 1,
    name: `奖${index + 1}`,
    levelName: '',
  }))
  vi.mocked(lotteryGet).mockResolvedValue({
    code: '0',
    data: { hermesId: 3, status: 4, startTime: '', endTime: '', awardList, userAccount: account, ...fields },
  })
  // The stub prints "中奖" while the prize popup is visible, so the grid's text tells whether the
  // prize has been revealed.
  const grid = mount(orderConfirmLuck, {
    props: { templateVariable: { active: [{ id: 3 }] } },
    global: {
      plugins: [globalStore],
      stubs: { LuckPrize: { props: ['visible'], template: '<p v-if="visible">中奖</p>' } },
    },
  })
  await flushPromises()
  return grid
}
const mockDraw = (fields: Partial<LotteryAward>) =>
  vi
    .mocked(lotteryPost)
    .mockResolvedValue({ code: '0', data: { awardId: 5, awardType: 1, awardName: '奖5', ...fields } })
const modal = () => useModalStore()
const congratulation = '恭喜你获得抽奖机会'
const cellTextsOf = (grid: Awaited<ReturnType<typeof mountLottery>>) =>
  grid.findAll('.luck__cell').map((cell) => cell.text())

// Cells are read in document order, which differs from the order of the awards: award 7 comes
// fourth, before award 4. Of ten awards, the last two are left out. With five, the places of
// awards 6 to 8 are filled.
test('the lottery shows eight prizes around its button, with "谢谢参与" in place of missing ones', async () => {
  expect(cellTextsOf(await mountLottery())).toEqual(['奖1', '奖2', '奖3', '奖7', '奖4', '奖8', '奖6', '奖5'])
  const none = '谢谢参与'
  expect(cellTextsOf(await mountLottery({}, 5))).toEqual(['奖1', '奖2', '奖3', none, '奖4', none, none, '奖5'])
})

// Two rows set several flags to pin which reason wins: sold-out prizes come before the daily
// limit, and the daily limit before the total one. In the first row, 5 points don't cover the cost
// of 10 and there is no free draw.
test.each<[string, Partial<LotteryActivity>]>([
  ['您的积分不足', { userAccount: { ...account, point: 5 } }],
  ['已全部抽完', { awardOut: true, todayTimesOut: true }],
  ['每天抽奖机会上限为3次', { todayTimesOut: true, todayTimesLimit: 3, totalTimesOut: true }],
  ['您的抽奖机会已用完', { totalTimesOut: true }],
])('the lottery refuses a draw and says why: %s', async (reason, fields) => {
  const grid = await mountLottery(fields)
  expect(grid.text()).not.toContain(congratulation)
  await grid.get('button').trigger('click')
  expect(modal().params.content).toContain(reason)
  expect(lotteryPost).not.toHaveBeenCalled()
})

test('a free draw starts without a question, runs only once, and stops on the prize', async () => {
  mockDraw({})
  const grid = await mountLottery({ userAccount: { ...account, point: 0, lotteryNum: 1 } })
  const { data } = await lotteryGet({ hermesId: 3 })
  // From now on the server reports that the chances are used up. The last expectation makes sure
  // that this doesn't change the text while the prize is being shown.
  vi.mocked(lotteryGet).mockResolvedValue({ code: '0', data: { ...data!, totalTimesOut: true } })
  await grid.get('button').trigger('click')
  // The second tap comes while the first draw is still running and must not send another request.
  await grid.get('button').trigger('click')
  await flushPromises()
  expect(lotteryPost).toHaveBeenCalledExactlyOnceWith({ hermesId: 3, isPointExchange: 0 })
  // The prize must still be hidden after 4400 ms and be revealed by 4500 ms.
  await vi.advanceTimersByTimeAsync(4400)
  expect(grid.text()).not.toContain('中奖')
  await vi.advanceTimersByTimeAsync(100)
  expect(grid.get('.luck__cell--lit').text()).toBe('奖5')
  expect(grid.text()).toContain('中奖')
  expect(grid.text(), 'the chance was there').toContain(congratulation)
})

test('a draw for points asks first, and one without a prize offers another draw', async () => {
  mockDraw({ awardType: 4, rewardPoint: 5 })
  const grid = await mountLottery()
  await grid.get('button').trigger('click')
  expect(modal().params.content).toBe('每次抽奖将消耗10积分')
  expect(lotteryPost).not.toHaveBeenCalled()
  // Confirming the question starts the draw. The later `confirm` belongs to the dialog without a
  // prize, and leads back to the question because the next draw costs points again.
  modal().params.confirm()
  await vi.advanceTimersByTimeAsync(5000)
  expect(lotteryPost).toHaveBeenCalledExactlyOnceWith({ hermesId: 3, isPointExchange: 1 })
  expect(modal().params.content).toContain('奖励您5积分')
  modal().params.confirm()
  expect(modal().params.content).toBe('每次抽奖将消耗10积分')
})

// The lottery is loaded again around a draw. Neither a rejected request nor a response without
// data may block the result or the button.
test.each([
  ['fails', () => Promise.reject({ code: '1' })],
  ['is empty', async () => ({ code: '0', data: null as never })],
])('the prize is shown and another draw is possible, even if reloading the lottery %s', async (_, reload) => {
  mockDraw({})
  const grid = await mountLottery({ userAccount: { ...account, lotteryNum: 2 } })
  vi.mocked(lotteryGet).mockImplementation(reload)
  await grid.get('button').trigger('click')
  await vi.advanceTimersByTimeAsync(5000)
  expect(grid.text()).toContain('中奖')
  await grid.get('button').trigger('click')
  expect(lotteryPost).toHaveBeenCalledTimes(2)
})

test('a failed draw can be repeated, and a toast shows the result if the lottery was closed meanwhile', async () => {
  // Rejects a single time, so the failure has to release the button for the second tap.
  vi.mocked(lotteryPost).mockRejectedValueOnce({ code: '1' })
  const grid = await mountLottery({ userAccount: { ...account, lotteryNum: 1 } })
  await grid.get('button').trigger('click')
  await flushPromises()
  mockDraw({ awardType: 4 })
  await grid.get('button').trigger('click')
  await flushPromises()
  expect(lotteryPost).toHaveBeenCalledTimes(2)
  // Leaving during the animation ends the component's scope, which makes `useDrawAnimation` show
  // the toast and never resolve. Hence no dialog may open, even 6 seconds later.
  grid.unmount()
  await flushPromises()
  expect(feedback.toast?.title).toBe('很遗憾您未中奖')
  await vi.advanceTimersByTimeAsync(6000)
  expect(modal().show).toBe(false)
})

test('“再来一次” and the button draw only once together, and a refusal is shown', async () => {
  mockDraw({ awardType: 4 })
  const grid = await mountLottery({ userAccount: { ...account, lotteryNum: 9 } })
  await grid.get('button').trigger('click')
  await vi.advanceTimersByTimeAsync(5000)
  vi.mocked(lotteryPost).mockRejectedValue({ code: '1', message: '今天的奖品已抽完' })
  modal().params.confirm()
  await grid.get('button').trigger('click')
  await flushPromises()
  // One call is the first draw, the other comes from "再来一次". A third would mean that the button
  // had started a draw alongside it.
  expect(lotteryPost).toHaveBeenCalledTimes(2)
  expect(feedback.toast?.title).toBe('今天的奖品已抽完')
})

test('a prize without a name is called a prize', async () => {
  mockDraw({ awardName: undefined })
  const grid = await mountLottery({ userAccount: { ...account, lotteryNum: 1 } })
  await grid.get('button').trigger('click')
  await flushPromises()
  grid.unmount()
  await flushPromises()
  // The comma is part of the check: the toast joins the two sentences of `drawResultOf`, the first
  // of which falls back to "奖品".
  expect(feedback.toast?.title).toContain('恭喜您获得奖品，')
})
