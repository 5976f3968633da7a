import { invoiceTitleTypes, invoiceTypes, titleReviews } from '@/api/codes/invoice'
import type { InvoiceTitle, TitleFields } from '@/api/invoice-title'
import { sameId } from '@/utils/same-id'
import { needsLogin, refuse, services, type MemberCall } from '../service'
import { dropRows, invoiceTitles, nextId, titlesOf, type SavedTitle } from '../world'

const { plain, vat } = invoiceTypes
const { person, company } = invoiceTitleTypes

const row = ({ memberId: _memberId, ...title }: SavedTitle): InvoiceTitle => title

const text = (value: unknown) =>
  String(value ?? '')
    .trim()
    .slice(0, 100)

/**
 * Reads an invoice title from a request and refuses invalid fields. The details of a company are kept only for
 * companies.
 */
export function readTitle(body: Record<string, unknown>): TitleFields {
  const isCompany = Number(body.invoiceTitleType) === company
  const title = {
    invoiceType: Number(body.invoiceType) === vat ? vat : plain,
    invoiceTitleType: isCompany ? company : person,
    invoiceTitleContent: text(body.invoiceTitleContent),
    invoiceIdentificationCode: isCompany ? text(body.invoiceIdentificationCode) : '',
    registerAddress: isCompany ? text(body.registerAddress) : '',
    registerPhone: isCompany ? text(body.registerPhone) : '',
    bankDeposit: isCompany ? text(body.bankDeposit) : '',
    bankAccount: isCompany ? text(body.bankAccount) : '',
  }
  if (!title.invoiceTitleContent) throw refuse(isCompany ? '请填写单位名称' : '请输入个人姓名')
  if (isCompany && !/^[\w-]{15,18}$/.test(title.invoiceIdentificationCode)) throw refuse('纳税人识别号格式不正确')
  if (title.invoiceType === vat && !isCompany) throw refuse('增值税专用发票只能开给单位')
  return title
}

function ownTitle({ member }: MemberCall, id: unknown) {
  const title = titlesOf(member.id).find((one) => sameId(one.id, id))
  if (!title) throw refuse('发票抬头不存在或已删除')
  return title
}

const path = '/membra-web/frontapi/myinvoicetitle'

export default services({
  [`GET ${path}/query/list`]: needsLogin(({ member }) => titlesOf(member.id).map(row)),
  [`GET ${path}/query/id`]: needsLogin((call) => row(ownTitle(call, call.query.id))),
  /**
   * Returns the titles that can be used for an invoice. Titles for VAT invoices must be approved by the staff first.
   */
  [`GET ${path}/apply/list`]: needsLogin(({ query, member }) =>
    titlesOf(member.id)
      .filter(({ invoiceTitleType }) => invoiceTitleType === Number(query.invoiceTitleType ?? person))
      .filter(({ invoiceType }) => invoiceType === Number(query.invoiceType ?? plain))
      .filter(({ invoiceType, auditStatus }) => invoiceType === plain || auditStatus === titleReviews.approved)
      .map(row),
  ),
  [`POST ${path}/info/add`]: needsLogin(({ body, member }) => {
    const title = readTitle(body)
    if (titlesOf(member.id).length >= 50) throw refuse('最多保存50个发票抬头')
    const auditStatus = title.invoiceType === vat ? titleReviews.waiting : titleReviews.approved
    invoiceTitles.push({ ...title, auditStatus, id: nextId(invoiceTitles), memberId: member.id })
  }),
  [`POST ${path}/info/update`]: needsLogin((call) => {
    const saved = ownTitle(call, call.body.id)
    const { invoiceType, invoiceTitleType } = saved
    Object.assign(saved, readTitle({ ...saved, ...call.body, invoiceType, invoiceTitleType }))
    if (invoiceType === vat) saved.auditStatus = titleReviews.waiting
  }),
  [`GET ${path}/info/delete`]: needsLogin((call) => {
    const title = ownTitle(call, call.query.id)
    dropRows(invoiceTitles, (one) => one === title)
  }),
})
