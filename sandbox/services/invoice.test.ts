/*
 * Checks invoice titles and invoices through the app's routes, as different shoppers would use
 * them. It works on the sandbox's world directly to find orders, issue invoices and move the
 * clock. Tests that need a finished order search for one of member 10001 without an invoice, so
 * they don't rely on a fixed order code. The last test calls the calculation of amounts by itself.
 */
import { expect, test } from 'vitest'
import { logInOrRegister, logInMember, newShopper, origin } from '../testing'
import { app } from '../app'
import { day, invoicedAmount, invoices, issueInvoice, moveClock, orderByCode, orders, orderStatus } from '../world'

const titles = '/membra-web/frontapi/myinvoicetitle'
const path = '/oms-api/frontapi/myinvoice'
const company = {
  invoiceType: 1,
  invoiceTitleType: 2,
  invoiceTitleContent: '杭州小舟科技有限公司',
  invoiceIdentificationCode: '91330106MA2H1R3K8T',
}

test('only its owner can see, change or delete an invoice title', async () => {
  const shopper = await logInOrRegister('13900009401')
  expect(await shopper.post(`${titles}/info/add`, { ...company, id: 0 })).toMatchObject({ code: '0' })
  const { data } = await shopper.get(`${titles}/query/list`)
  // This also compares the length of the array, so the shopper must have exactly one title at this
  // point.
  expect(data).toMatchObject([company])
  const [{ id }] = data
  const stranger = await logInMember()
  // Deleting a title that isn't found still succeeds, so the answer proves nothing. The comparison
  // with data below shows that the title is still there.
  await stranger.get(`${titles}/info/delete`, { id })
  for (const call of [
    stranger.get(`${titles}/query/id`, { id }),
    stranger.post(`${titles}/info/update`, { ...company, id }),
  ])
    expect(await call).toMatchObject({ code: '1' })
  expect((await shopper.get(`${titles}/query/list`)).data).toEqual(data)
  await shopper.get(`${titles}/info/delete`, { id })
  expect((await shopper.get(`${titles}/query/list`)).data).toEqual([])
})

test('a VAT invoice title can be chosen only after the staff has approved it', async () => {
  const shopper = await logInOrRegister('13900009402')
  const vat = { ...company, invoiceType: 2 }
  await shopper.post(`${titles}/info/add`, { ...vat, id: 0 })
  const loadOfferedTitles = () => shopper.get(`${titles}/apply/list`, { invoiceType: 2, invoiceTitleType: 2 })
  expect((await loadOfferedTitles()).data).toEqual([])
  const [{ id }] = (await shopper.get(`${titles}/query/list`)).data
  await app.request(`${origin}/sandbox/titles/${id}/通过`, { method: 'POST' })
  expect((await loadOfferedTitles()).data).toMatchObject([{ id, auditStatus: 1 }])
})

test('a VAT invoice shows the approved title, even if the request names another company', async () => {
  const shopper = await logInMember()
  const { data } = await shopper.get(`${titles}/apply/list`, { invoiceType: 2, invoiceTitleType: 2 })
  const { code: orderCode } = orders.find(
    (one) => one.memberId === 10001 && one.status === orderStatus.done && !invoiceFor(one.code),
  )!
  // The identification code in data[0] finds the approved title, and only the name is replaced,
  // which must have no effect. No email is needed, because VAT invoices are on paper.
  await shopper.post(`${path}/apply/add`, { ...data[0], orderCode, invoiceTitleContent: company.invoiceTitleContent })
  const { invoiceTitleContent } = (await shopper.get(`${path}/info/get`, { orderCode })).data
  expect(invoiceTitleContent).toBe(data[0].invoiceTitleContent)
})

test('an invoice can be requested only once, for the amount paid, and opens as a PDF once it is issued', async () => {
  const shopper = await logInMember()
  const order = orders.find(
    (one) => one.memberId === 10001 && one.status === orderStatus.done && !invoiceFor(one.code),
  )!
  const request = { ...company, orderCode: order.code, invoiceValue: 99999, email: 'a@b.cn' }
  expect(await (await logInOrRegister('13900009403')).post(`${path}/apply/add`, request)).toMatchObject({ code: '1' })
  expect(await shopper.post(`${path}/apply/add`, request)).toMatchObject({ code: '0' })
  expect(await shopper.post(`${path}/apply/add`, request)).toMatchObject({ message: '该订单已申请过发票' })

  const loadInvoice = async () => (await shopper.get(`${path}/info/get`, { orderCode: order.code })).data
  const { data: detail } = await shopper.get('/oms-api/frontapi/myorder/detail/get', { orderCode: order.code })
  expect(await loadInvoice()).toMatchObject({ invoiceProgress: '订单完成', invoiceValue: detail.paymentAmount })
  expect(await loadInvoice()).not.toHaveProperty('pdfUrl')
  expect(detail.operations).toMatchObject({ canRequireInvoice: { display: false }, canShowInvoice: { display: true } })

  issueInvoice(invoiceFor(order.code)!)
  const { invoiceProgress, pdfUrl } = await loadInvoice()
  expect(invoiceProgress).toBe('开票完成')
  // This request carries no shopper's login, since the code in the link has to be enough.
  const file = await app.request(pdfUrl)
  expect(file.headers.get('content-type')).toBe('application/pdf')
  expect((await file.text()).slice(0, 5)).toBe('%PDF-')
  // A link built for an invoice without a file could carry the word "undefined" as its code, which
  // must not open any invoice.
  expect(await newShopper().get(`${path}/file/get`, { code: 'undefined' })).toMatchObject({ code: '1' })
})

test('an issued invoice can be replaced once, within 30 days, and both stay readable', async () => {
  const shopper = await logInMember()
  const { code: orderCode, storeId } = orders.find(
    (one) => one.memberId === 10001 && one.status === orderStatus.done && !invoiceFor(one.code),
  )!
  const requestInvoice = (fields: object) =>
    shopper.post(`${path}/apply/add`, { orderCode, email: 'a@b.cn', ...fields })
  // False can have two causes: the button is hidden, or the value of the invoice differs from the
  // amount paid.
  const canReplaceInvoice = async () => {
    const { data } = await shopper.get('/oms-api/frontapi/myorder/detail/get', { orderCode })
    return data.operations.canReorderInvoice.display && data.invoiceValue === data.paymentAmount
  }
  const loadListedInvoices = async () =>
    (await shopper.get(`${path}/info/list`)).data.filter((one: { orderCode: string }) => one.orderCode === orderCode)
  const loadInvoiceStates = async () =>
    (await loadListedInvoices()).map((one: { invoiceStatusStr: string }) => one.invoiceStatusStr)

  await requestInvoice(company)
  expect(await canReplaceInvoice()).toBe(false)
  issueInvoice(invoiceFor(orderCode)!)
  moveClock(29 * day)
  expect(await canReplaceInvoice()).toBe(true)
  // Together with the 29 days above this makes 30, and the offer has ended by then.
  moveClock(day)
  expect(await canReplaceInvoice()).toBe(false)
  moveClock(-30 * day) // turns the clock back, so that this request has the same time as the first one

  const person = { invoiceType: 1, invoiceTitleType: 1, invoiceTitleContent: '小满' }
  expect(await requestInvoice({ ...person, email: '' })).toMatchObject({ code: '1' })
  // A refused request must leave the issued invoice valid and replaceable.
  expect([await loadInvoiceStates(), await canReplaceInvoice()]).toEqual([['已开票'], true])
  // The fields of the company are sent along with a person's title, so its identification code
  // reaches the service and has to be emptied there. The check of the latest invoice below relies
  // on this.
  expect(await requestInvoice({ ...company, ...person })).toMatchObject({ code: '0' })
  expect([await loadInvoiceStates(), await canReplaceInvoice()]).toEqual([['已提交', '已换开'], false])
  // Here invoiceFor would return the first match, which is the replaced invoice, so the new one is
  // taken from the end of the list.
  issueInvoice(invoices.at(-1)!)
  expect([await loadInvoiceStates(), await canReplaceInvoice()]).toEqual([['已开票', '已换开'], false])
  expect(await requestInvoice(company)).toMatchObject({ message: '该订单已申请过发票' })

  const [latest, replaced] = await loadListedInvoices()
  // A row of the list serves as the query, and its createTime selects the invoice. Each invoice
  // must be found by its own time, although the clock was turned back between the requests.
  const loadInvoice = async (query: { createTime?: string }) =>
    (await shopper.get(`${path}/info/get`, { orderCode, storeId, ...query })).data
  const { invoiceTitleContent, invoiceIdentificationCode: taxpayerIdentificationCode } = company
  expect(await loadInvoice(replaced)).toMatchObject({
    title: '已换开，本发票作废',
    invoiceTitleContent,
    taxpayerIdentificationCode,
  })
  expect(await loadInvoice(latest)).toMatchObject({ ...person, taxpayerIdentificationCode: '' })
  expect(await loadInvoice({})).toEqual(await loadInvoice(latest))
})

/**
 * Defined after tests that use it, which works because their callbacks run only once the whole
 * module has been evaluated.
 */
const invoiceFor = (code: string) => invoices.find(({ orderCode }) => orderCode === code)

test('the newest requested invoices are listed first, and can be filtered by month', async () => {
  const shopper = await logInMember()
  const { data } = await shopper.get(`${path}/info/list`, { limit: 100 })
  const times = data.map(({ createTime }: { createTime: string }) => createTime)
  // The times are texts of one fixed format that starts with the year, so sorting them as text
  // sorts them by time.
  expect(times).toEqual(times.toSorted().toReversed())
  const month = times.at(-1).slice(0, 7)
  // Day 31 works for shorter months too, because the service compares these limits as text and
  // doesn't parse them.
  const query = { invoiceTimeFrom: `${month}-01 00:00:00`, invoiceTimeTo: `${month}-31 23:59:59` }
  const { data: some } = await shopper.get(`${path}/info/list`, query)
  expect(some).toEqual(data.filter(({ createTime }: { createTime: string }) => createTime.startsWith(month)))
  expect(orderByCode(some[0].orderCode)!.memberId).toBe(10001)
})

test('a cent refunded too much by one store is subtracted from the other store’s invoice', () => {
  const [order] = orders
  const lines = [1001, 1002].map((storeId, index) => ({
    ...order.lines[0],
    id: index + 1,
    storeId,
    refundedCash: [5001, 0][index],
  }))
  const parts = [1001, 1002].map((storeId) => ({ storeId, delivery: '', final: 5000 }))
  const amounts = [1001, 1002].map((storeId) => invoicedAmount({ ...order, lines, parts }, storeId))
  // The first store has refunded 5001 of its 5000, and its invoice can't go below 0. The remaining
  // cent is taken from the second store, 5000 - 1 = 4999, so both together match 10000 - 5001.
  expect(amounts).toEqual([0, 4999])
})
