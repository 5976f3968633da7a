import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { showToast } from '@/kit/feedback'
import { pageKey } from '@/kit/pages'
import WithdrawalForm from './WithdrawalForm.vue'

vi.mock('@/kit/feedback', async (load) => ({ ...(await load<object>()), showToast: vi.fn() }))
vi.useFakeTimers({ toFake: ['performance'] })
vi.spyOn(Event.prototype, 'timeStamp', 'get').mockImplementation(() => performance.now())
/**
 * Lets 1 second pass. Buttons ignore taps in the first 0.6 seconds after an amount was corrected, so that the shopper
 * can read it.
 */
const read = () => vi.advanceTimersByTime(1000)
beforeEach(() => {
  vi.mocked(showToast).mockClear()
  read()
})
const shownToasts = () =>
  vi.mocked(showToast).mock.calls.map(([toast]) => (typeof toast === 'string' ? toast : toast.title))

function open(props: object, provide = {}) {
  const send = vi.fn<(yuan: number) => Promise<unknown>>().mockResolvedValue(undefined)
  const form = mount(WithdrawalForm, { props: { send, ...props }, global: { provide } })
  const field = form.get('input')
  const button = (name: string) => form.findAll('button').find((one) => one.text() === name)!
  return { form, send, field, shown: () => field.element.value, tap: (name: string) => button(name).trigger('click') }
}

const short = '可提现金额不足'
const little = '单笔最低提现金额为10元'
test.each([
  { typed: '12.346', balance: 100, shown: '12.35', says: [] },
  { typed: '50', balance: 20, shown: '20', says: [short] },
  { typed: '35.57', balance: 35.567, shown: '35.56', says: [short] },
  { typed: '', balance: 20, shown: '0', says: [] },
  { typed: '20000', balance: 30_000, shown: '9999.99', says: ['单笔最高提现金额为9999.99元'] },
  { typed: '50', balance: -5, shown: '0', says: [short] },
  { typed: '0.0000001', balance: 20, shown: '0', says: [] },
  { typed: '150', balance: 100, least: 10, shown: '100', says: [short] },
  { typed: '5', balance: 100, least: 10, shown: '5', says: [little] },
  { typed: '', balance: 100, least: 10, shown: '', says: [little] },
])(
  'with "$typed" typed and a balance of $balance, leaving the withdrawal field shows "$shown"',
  async ({ typed, shown, says, ...props }) => {
    const { field, shown: now } = open(props)
    await field.setValue(typed)
    await field.trigger('blur')
    expect([now(), shownToasts()]).toEqual([shown, says])
  },
)

test('a corrected amount is withdrawn only after the shopper has had time to read it, and only once', async () => {
  const { form, send, field, shown, tap } = open({ balance: 35.5 })
  await field.setValue('80')
  await tap('提现')
  vi.advanceTimersByTime(400)
  await tap('提现') // second tap of a double tap
  expect([shown(), shownToasts(), send.mock.calls]).toEqual(['35.5', [short], []])

  read()
  send.mockRejectedValueOnce({ code: '1', message: '银行维护中' })
  void tap('提现')
  await tap('提现')
  await flushPromises()
  expect(send.mock.calls).toEqual([[35.5]])
  expect([shown(), form.emitted('failed')]).toEqual(['35.5', [[]]])

  await tap('提现')
  await flushPromises()
  expect(send).toHaveBeenCalledTimes(2)
  expect([shown(), form.emitted('sent'), shownToasts()]).toEqual(['', [[]], [short, '银行维护中']])
})

test('a toast confirms the withdrawal if the shopper has left the page meanwhile', async () => {
  const { form, field, tap } = open({ balance: 35.5 }, { [pageKey as symbol]: { isTop: ref(false) } })
  await field.setValue('20')
  await tap('提现')
  await flushPromises()
  expect([shownToasts(), form.emitted('sent')]).toEqual([['提现申请已提交'], undefined])
})

test('the withdrawal dialog opens only after the shopper has had time to read the corrected amount', async () => {
  const { form, field, tap } = open({ balance: 35.5, asksFirst: true })
  const dialog = form.getComponent({ name: 'myDistributionCashConfirm' })
  await field.setValue('80')
  await tap('提现')
  expect(dialog.props('visible')).toBe(false)
  read()
  await tap('提现')
  expect(dialog.props()).toMatchObject({ visible: true, amount: 35.5 })
})

test.each([
  [20_000, '9999.99'],
  [35.567, '35.56'],
  [1.15, '1.15'],
])('withdrawing all of %d enters %s, and a toast asks for the missing account', async (balance, all) => {
  const { send, shown, tap } = open({ balance, missing: () => '请选择提现渠道' })
  await tap('全部提现')
  expect(shown()).toBe(all)
  await tap('提现')
  expect([shownToasts(), send.mock.calls]).toEqual([['请选择提现渠道'], []])
})
