/*
 * Drives the withdrawal form through typing, leaving the field and tapping buttons, with an
 * account and a send function that the tests control. The shown amount, the toasts and the calls
 * of send tell whether an amount was corrected, refused or withdrawn. Time matters because taps
 * shortly after a correction are ignored, so the tests move a faked clock instead of waiting. That
 * clock and the toast spy are shared by all tests, which is why both are dealt with before each
 * one.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { reactive, ref } from 'vue'
import { showToast } from '@/kit/feedback'
import { pageKey } from '@/kit/pages'
import WithdrawalForm from './WithdrawalForm.vue'

vi.mock('@/kit/feedback', async (load) => ({ ...(await load<object>()), showToast: vi.fn() }))
// Only the performance clock is faked. Timers stay real, so flushPromises can still finish.
vi.useFakeTimers({ toFake: ['performance'] })
// Events read the same faked clock, so a tap after the clock was advanced carries a later
// timestamp, too.
vi.spyOn(Event.prototype, 'timeStamp', 'get').mockImplementation(() => performance.now())
/** Lets 1 second pass, since buttons ignore taps for 0.6 seconds after an amount was corrected. */
const waitUntilButtonsReact = () => vi.advanceTimersByTime(1000)
// The clock runs on from test to test, so this pause keeps a correction in one test at a distance
// from the first tap in the next.
beforeEach(() => {
  vi.mocked(showToast).mockClear()
  waitUntilButtonsReact()
})
const shownToasts = () =>
  vi.mocked(showToast).mock.calls.map(([toast]) => (typeof toast === 'string' ? toast : toast.title))

/**
 * The account is reactive and its reload changes nothing by default, so a test can replace reload
 * to simulate a balance or state that changes on the server.
 */
function mountForm({ balance, ...props }: { balance: number; [prop: string]: unknown }, provide = {}) {
  const account = reactive({ data: { balance }, state: 'ready', reload: vi.fn().mockResolvedValue(undefined) })
  const send = vi.fn<(yuan: number) => Promise<unknown>>().mockResolvedValue(undefined)
  const form = mount(WithdrawalForm, { props: { account, send, ...props } as never, global: { provide } })
  const field = form.get('input')
  const findButton = (name: string) => form.findAll('button').find((one) => one.text() === name)!
  return {
    form,
    account,
    send,
    field,
    shownAmount: () => field.element.value,
    tapButton: (name: string) => findButton(name).trigger('click').then(flushPromises),
  }
}

const balanceTooLow = '可提现金额不足'
const amountTooLow = '单笔最低提现金额为10元'
// Typed amounts are rounded to cents, as 12.346 becomes 12.35, but a balance is cut: 35.567 allows
// 35.56, since 35.57 would be more than there is. Too high an amount is lowered to the limit,
// whereas one below the minimum stays as typed and only causes a toast.
test.each([
  { typed: '12.346', balance: 100, shown: '12.35', toasts: [] },
  { typed: '50', balance: 20, shown: '20', toasts: [balanceTooLow] },
  { typed: '35.57', balance: 35.567, shown: '35.56', toasts: [balanceTooLow] },
  { typed: '', balance: 20, shown: '0', toasts: [] },
  { typed: '20000', balance: 30_000, shown: '9999.99', toasts: ['单笔最高提现金额为9999.99元'] },
  { typed: '50', balance: -5, shown: '0', toasts: [balanceTooLow] },
  { typed: '0.0000001', balance: 20, shown: '0', toasts: [] },
  { typed: '150', balance: 100, minimum: 10, shown: '100', toasts: [balanceTooLow] },
  { typed: '5', balance: 100, minimum: 10, shown: '5', toasts: [amountTooLow] },
  { typed: '', balance: 100, minimum: 10, shown: '', toasts: [amountTooLow] },
])(
  'with "$typed" typed and a balance of $balance, leaving the withdrawal field shows "$shown"',
  async ({ typed, shown, toasts, ...props }) => {
    const { field, shownAmount } = mountForm(props)
    await field.setValue(typed)
    await field.trigger('blur')
    expect([shownAmount(), shownToasts()]).toEqual([shown, toasts])
  },
)

test('a corrected amount is withdrawn only after the shopper has had time to read it, and only once', async () => {
  const { form, send, field, shownAmount, tapButton } = mountForm({ balance: 35.5 })
  await field.setValue('80')
  // The field hasn't been left yet, so this tap itself has to correct 80 to 35.5, and it must not
  // send anything.
  await tapButton('提现')
  vi.advanceTimersByTime(400)
  await tapButton('提现') // the second tap of a double tap
  expect([shownAmount(), shownToasts(), send.mock.calls]).toEqual(['35.5', [balanceTooLow], []])

  waitUntilButtonsReact()
  send.mockRejectedValueOnce({ code: '1', message: '银行维护中' })
  // The first tap isn't awaited, so the second one arrives while the withdrawal is still under way
  // and must not send another.
  void tapButton('提现')
  await tapButton('提现')
  await flushPromises()
  expect(send.mock.calls).toEqual([[35.5]])
  expect(shownAmount()).toBe('35.5')

  // The refusal was queued for one call only, so this attempt succeeds: it empties the field and
  // emits `sent` without arguments.
  await tapButton('提现')
  await flushPromises()
  expect(send).toHaveBeenCalledTimes(2)
  expect([shownAmount(), form.emitted('sent'), shownToasts()]).toEqual(['', [[]], [balanceTooLow, '银行维护中']])
})

test('the balance is loaded again before a withdrawal, which may have been lowered by an earlier one', async () => {
  const { account, send, field, shownAmount, tapButton } = mountForm({ balance: 30 })
  account.reload.mockImplementation(async () => void (account.data.balance = 10))
  await field.setValue('20')
  await tapButton('提现')
  expect([shownAmount(), shownToasts(), send.mock.calls]).toEqual(['10', [balanceTooLow], []])

  // The amount of 10 fits the balance by now, so only the failed reload can keep it from being
  // sent.
  account.reload.mockImplementation(async () => void (account.state = 'failed'))
  waitUntilButtonsReact()
  await tapButton('提现')
  expect(send).not.toHaveBeenCalled()
})

test('a toast confirms the withdrawal if the shopper has left the page meanwhile', async () => {
  // A page that isn't on top gets a toast instead of the `sent` event.
  const { form, field, tapButton } = mountForm({ balance: 35.5 }, { [pageKey as symbol]: { isTop: ref(false) } })
  await field.setValue('20')
  await tapButton('提现')
  await flushPromises()
  expect([shownToasts(), form.emitted('sent')]).toEqual([['提现申请已提交'], undefined])
})

test('the withdrawal dialog opens only after the shopper has had time to read the corrected amount', async () => {
  const { form, field, tapButton } = mountForm({ balance: 35.5, needsConfirmation: true })
  const dialog = form.getComponent({ name: 'myDistributionCashConfirm' })
  await field.setValue('80')
  await tapButton('提现')
  expect(dialog.props('visible')).toBe(false)
  waitUntilButtonsReact()
  await tapButton('提现')
  expect(dialog.props()).toMatchObject({ visible: true, amount: 35.5 })
})

// 1.15 is here because 1.15 * 100 is 114.99999999999999 in floating point, so simply cutting that
// to whole cents would give 1.14.
test.each([
  [20_000, '9999.99'],
  [35.567, '35.56'],
  [1.15, '1.15'],
])('withdrawing all of %d enters %s, and a toast asks for the missing account', async (balance, shownText) => {
  const { send, shownAmount, tapButton } = mountForm({ balance, missingMessage: () => '请选择提现渠道' })
  await tapButton('全部提现')
  expect(shownAmount()).toBe(shownText)
  await tapButton('提现')
  expect([shownToasts(), send.mock.calls]).toEqual([['请选择提现渠道'], []])
})
