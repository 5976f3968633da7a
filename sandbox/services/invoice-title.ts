/*
 * Lets a logged-in member save, change, delete and choose titles for invoices. The titles of all
 * members are in one list, and each handler looks only at the member's own, so somebody else's
 * title seems not to exist. A title for VAT invoices waits for approval after it is added and
 * after each change, while a plain one can be used at once.
 */
import { invoiceTitleTypes, invoiceTypes, invoiceTitleApprovals } from '@/api/codes/invoice'
import type { InvoiceTitle, TitleFields } from '@/api/invoice-title'
import { sameId } from '@/utils/same-id'
import { needsLogin, refuse, defineServices, type MemberCall } from '../service'
import { dropRows, invoiceTitles, nextId, invoiceTitlesOf, type SavedInvoiceTitle } from '../world'

const { plain, vat } = invoiceTypes
const { person, company } = invoiceTitleTypes

const invoiceTitleRow = ({ memberId: _memberId, ...title }: SavedInvoiceTitle): InvoiceTitle => title

/**
 * Missing values become an empty text, not the word "undefined", so the check for a missing name
 * catches them. Trimming first keeps leading spaces from using up the 100 characters.
 */
const trimmedText = (value: unknown) =>
  String(value ?? '')
    .trim()
    .slice(0, 100)

/**
 * Reads an invoice title from a request and refuses invalid fields. The details of a company are kept only for
 * companies.
 */
export function readInvoiceTitle(body: Record<string, unknown>): TitleFields {
  const isCompany = Number(body.invoiceTitleType) === company
  // Only these fields are copied, so an id, owner or auditStatus in the request has no effect.
  // Unknown or missing types fall back to plain and person.
  const title = {
    invoiceType: Number(body.invoiceType) === vat ? vat : plain,
    invoiceTitleType: isCompany ? company : person,
    invoiceTitleContent: trimmedText(body.invoiceTitleContent),
    invoiceIdentificationCode: isCompany ? trimmedText(body.invoiceIdentificationCode) : '',
    registerAddress: isCompany ? trimmedText(body.registerAddress) : '',
    registerPhone: isCompany ? trimmedText(body.registerPhone) : '',
    bankDeposit: isCompany ? trimmedText(body.bankDeposit) : '',
    bankAccount: isCompany ? trimmedText(body.bankAccount) : '',
  }
  if (!title.invoiceTitleContent) throw refuse(isCompany ? '请填写单位名称' : '请输入个人姓名')
  if (isCompany && !/^[\w-]{15,18}$/.test(title.invoiceIdentificationCode)) throw refuse('纳税人识别号格式不正确')
  if (title.invoiceType === vat && !isCompany) throw refuse('增值税专用发票只能开给单位')
  return title
}

/**
 * The update writes into the object returned here, so this has to be the stored title and not a
 * copy.
 */
function ownInvoiceTitle({ member }: MemberCall, id: unknown) {
  const title = invoiceTitlesOf(member.id).find((one) => sameId(one.id, id))
  if (!title) throw refuse('发票抬头不存在或已删除')
  return title
}

const path = '/membra-web/frontapi/myinvoicetitle'

export default defineServices({
  [`GET ${path}/query/list`]: needsLogin(({ member }) => invoiceTitlesOf(member.id).map(invoiceTitleRow)),
  [`GET ${path}/query/id`]: needsLogin((call) => invoiceTitleRow(ownInvoiceTitle(call, call.query.id))),
  /**
   * Returns the titles that can be used for an invoice. Titles for VAT invoices must be approved by the staff first.
   */
  [`GET ${path}/apply/list`]: needsLogin(({ query, member }) =>
    invoiceTitlesOf(member.id)
      .filter(({ invoiceTitleType }) => invoiceTitleType === Number(query.invoiceTitleType ?? person))
      .filter(({ invoiceType }) => invoiceType === Number(query.invoiceType ?? plain))
      .filter(({ invoiceType, auditStatus }) => invoiceType === plain || auditStatus === invoiceTitleApprovals.approved)
      .map(invoiceTitleRow),
  ),
  [`POST ${path}/info/add`]: needsLogin(({ body, member }) => {
    const title = readInvoiceTitle(body)
    if (invoiceTitlesOf(member.id).length >= 50) throw refuse('最多保存50个发票抬头')
    const auditStatus = title.invoiceType === vat ? invoiceTitleApprovals.waiting : invoiceTitleApprovals.approved
    invoiceTitles.push({ ...title, auditStatus, id: nextId(invoiceTitles), memberId: member.id })
  }),
  [`POST ${path}/info/update`]: needsLogin((call) => {
    const saved = ownInvoiceTitle(call, call.body.id)
    const { invoiceType, invoiceTitleType } = saved
    // Saved fields go in first, so fields missing from the request keep their values. The two
    // types go in last, so a request can't change them. The checks run before anything is
    // assigned, so a refused change leaves the title as it was.
    Object.assign(saved, readInvoiceTitle({ ...saved, ...call.body, invoiceType, invoiceTitleType }))
    // The approval was for the old fields, so the title drops out of apply/list until it is
    // approved again.
    if (invoiceType === vat) saved.auditStatus = invoiceTitleApprovals.waiting
  }),
  // Succeeds even if the title is already deleted. If the connection breaks, browsers send a GET request again by
  // themselves.
  [`GET ${path}/info/delete`]: needsLogin(({ query, member }) =>
    dropRows(invoiceTitles, (one) => one.memberId === member.id && sameId(one.id, query.id)),
  ),
})
