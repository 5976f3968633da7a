/*
 * Drives the invoice application page through its DOM, with the HTTP layer replaced by a mock, and
 * checks the amount, the visible options and the data sent. openPage mounts the page, emits its
 * show event and returns helpers; the tests tap options by their text and then look for the
 * request among the calls that the mock recorded. The mock is shared by the tests, so openPage
 * resets it before each mount.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { feedback } from '@/kit/feedback'
import { createPage } from '@/kit/pages/page'
import { pageKey } from '@/kit/pages/hooks'
import { globalStore } from '@/store'
import MyInvoiceApply from './apply.vue'

/**
 * vi.mock is moved above the imports, so the function that it hands out must be created by
 * vi.hoisted; a plain const would not be initialised yet.
 */
const send = vi.hoisted(() => vi.fn())
vi.mock('@/kit/http', () => ({ send }))

async function openPage(order: object) {
  const path = 'myinvoice/apply/add'
  // The reset also drops recorded calls, or fillInAndSubmit could find the request of an earlier
  // test. The submitting URL is answered with null, every other one with the order.
  send.mockReset().mockImplementation(async ({ url }: { url: string }) => {
    return {
      data: { code: '0', data: url.includes(path) ? null : { orderCode: 'A1', ...order } },
      header: {},
      cookies: [],
    }
  })
  const route = {
    name: 'MyInvoiceApply',
    path: '/pages/my-invoice/apply',
    fullPath: '',
    query: { orderCode: 'A1' },
  } as const
  const page = createPage({ ...route, title: '申请开票', load: vi.fn() } as never, route as never)
  const view = mount(MyInvoiceApply, {
    global: {
      plugins: [globalStore],
      provide: { [pageKey as symbol]: page },
      stubs: { mContainer: { template: '<div><slot /></div>' } },
    },
  })
  // Emitted after mounting, so that handlers registered during setup exist; the flush then lets
  // the mocked replies reach the page.
  page.emit('show')
  await flushPromises()
  const tap = (text: string) =>
    view
      .findAll('[role=radio], button')
      .find((one) => one.text() === text)!
      .trigger('click')
  return {
    view,
    tap,
    optionTexts: () => view.findAll('[role=radio]').map((one) => one.text()),
    async fillInAndSubmit() {
      const [name, mail] = view.findAll('input[type=text], input[type=email]')
      await name.setValue('小满')
      await mail.setValue('a@b.cn')
      await tap('提交申请')
      await flushPromises()
      // Gives undefined if no application was sent, which is how a test sees that the form was
      // held back.
      return send.mock.calls.map(([call]) => call).find(({ url }) => url.includes(path))?.data
    },
  }
}

// The text '30.80' has to be sent as the number 30.8, and an invoiceValue of 0 gives way to the
// payment amount, while 20 takes precedence over it.
test.each([
  [{ paymentAmount: '30.80' }, 30.8],
  [{ paymentAmount: 30.8, invoiceValue: 0 }, 30.8],
  [{ paymentAmount: 30.8, invoiceValue: 20 }, 20],
])('an order with %o gets an invoice for %d yuan', async (order, amount) => {
  const { view, fillInAndSubmit } = await openPage(order)
  expect(view.text()).toContain(`¥${amount.toFixed(2)}`)
  expect(await fillInAndSubmit()).toMatchObject({ invoiceValue: amount })
})

test('a second tap on the invoice type deselects it, and hides the options that depend on it', async () => {
  const { tap, optionTexts } = await openPage({ paymentAmount: 30.8 })
  const allOptions = ['普通发票', '电子发票', '个人', '单位', '商品明细']
  expect(optionTexts()).toEqual(allOptions)
  await tap('普通发票')
  expect(optionTexts()).toEqual(['普通发票', '单位', '商品明细'])
})

test.each([
  ['普通发票', '请选择发票类型'],
  ['电子发票', '请选择开票方式'],
  ['个人', '请选择抬头类型'],
  ['商品明细', '请选择发票内容'],
])(
  'after deselecting %s, the invoice form isn’t sent, and a toast names the missing choice',
  async (choice, message) => {
    const { tap, fillInAndSubmit } = await openPage({ paymentAmount: 30.8 })
    await tap(choice)
    expect(await fillInAndSubmit()).toBeUndefined()
    expect(feedback.toast?.title).toBe(message)
    // Tapping again restores the choice, and the same form now goes out, so nothing else was
    // holding it back.
    await tap(choice)
    expect(await fillInAndSubmit()).toBeDefined()
  },
)
