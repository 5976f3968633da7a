import { computed } from 'vue'
import type { InvoiceRequest } from '@/api/invoice'
import { invoiceModes, invoiceTitleTypes, invoiceTypes } from '@/api/codes/invoice'
import type { InvoiceTitle, TitleFields } from '@/api/invoice-title'
import type { UserAddress } from '@/api/address'
import { areaName } from '@/utils/area-name'
import { sameId } from '@/utils/same-id'
import { hasChineseCharacters, email as isEmail } from '@/utils/validators'

const { plain, vat } = invoiceTypes
export const personalTitleKind = 3

export interface InvoiceTitleGroup {
  /** Kind of the invoice titles. For companies, this is one of `invoiceTypes`, for persons `personalTitleKind`. */
  type: number
  data: InvoiceTitle[]
}

const titleKindOf = ({ invoiceTitleType, invoiceType = plain }: InvoiceTitle) =>
  invoiceTitleType === invoiceTitleTypes.person ? personalTitleKind : invoiceType

export const groupTitlesByKind = (titles?: InvoiceTitle[] | null): InvoiceTitleGroup[] =>
  [plain, vat, personalTitleKind]
    .map((type) => ({ type, data: (titles ?? []).filter((title) => titleKindOf(title) === type) }))
    .filter(({ data }) => data.length)

export const emptyInvoiceTitle = (): TitleFields => ({
  invoiceType: plain,
  invoiceTitleType: invoiceTitleTypes.person,
  invoiceTitleContent: '',
  invoiceIdentificationCode: '',
  registerAddress: '',
  registerPhone: '',
  bankDeposit: '',
  bankAccount: '',
})

/** Returns the width of the form's longest visible label in rpx, so that all values start at the same position. */
export const labelWidth = ({ invoiceTitleType }: Pick<TitleFields, 'invoiceTitleType'>) =>
  invoiceTitleType === invoiceTitleTypes.company ? 206 : 174

export const emptyInvoiceRequest = (): InvoiceRequest => ({
  ...emptyInvoiceTitle(),
  invoiceMode: invoiceModes.electronic,
  invoiceContent: '商品明细',
  email: '',
  orderCode: '',
  invoiceValue: 0,
  goodReceiverName: '',
  goodReceiverMobile: '',
  goodReceiverAddress: '',
  goodReceiverProvince: '',
  goodReceiverCity: '',
  goodReceiverArea: '',
  goodReceiverCountry: '',
})

/** Returns the receiver of a paper invoice, taken from one of the member's addresses. */
export function receiverFromAddress({
  id,
  userName,
  mobile,
  provinceName,
  cityName,
  regionName,
  detailAddress,
}: Partial<Omit<UserAddress, `${string}Code`>>) {
  const goodReceiverAddress = areaName([provinceName, cityName, regionName, detailAddress])
  return { goodReceiverId: id, goodReceiverName: userName, goodReceiverMobile: mobile, goodReceiverAddress }
}

/**
 * Updates the receiver of the invoice if the member has edited this address. A deleted address keeps only its `id`, so
 * that the member is asked for another one.
 */
export function updateReceiverIfEdited(request: InvoiceRequest, address: Partial<UserAddress>) {
  if (sameId(request.goodReceiverId, address.id)) Object.assign(request, receiverFromAddress(address))
}

const isNotBlank = (_: unknown, text: string) => !!text.trim()

/** Returns the validation rules for the rows of `InvoiceTitleFields` and for the receiver's e-mail address. */
export const useTitleRules = (form: TitleFields) =>
  computed(() => ({
    invoiceTitleContent: {
      required: true,
      validator: isNotBlank,
      message: form.invoiceTitleType === invoiceTitleTypes.company ? '请填写单位名称' : '请输入个人姓名',
    },
    invoiceIdentificationCode: [
      { required: true, message: '请填写纳税人识别号' },
      {
        validator: (_: unknown, code: string) => !hasChineseCharacters(code),
        message: '纳税人识别号禁止输入汉字',
      },
      { min: 15, max: 18, message: '纳税人识别号格式不正确(15或18位数字和字母组合)' },
    ],
    email: [
      { required: true, message: '请输入收票人邮箱' },
      { validator: (_: unknown, emailAddress: string) => isEmail(emailAddress), message: '请输入正确的邮箱账号' },
    ],
  }))
