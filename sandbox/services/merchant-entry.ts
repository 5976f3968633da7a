/*
 * Takes a member's application to become a merchant, from the form to the transfer voucher, and
 * shows it back with masked numbers and links to pictures. Adding and updating share one handler,
 * which accepts a form only if there is no application yet or the last one was refused. The saved
 * application goes into the form reader, so that values left as they were shown can be matched
 * with it. The voucher request comes later and changes the stored entry itself, moving its status
 * on.
 */
import type { MerchantEntryApply, MerchantEntryForm } from '@/api/merchant-entry'
import { merchantEntryStatus } from '@/api/codes/store'
import { validMakerNum, maskAccount } from '../identity'
import { restoreMaskedNumber, requireOwnPicture } from './masked-fields'
import { needsLogin, refuse, defineServices, type MemberCall } from '../service'
import { linkToFile } from '../uploads'
import { applyAsMerchant, merchantApplicationOf, type MerchantApplication } from '../world'

const pictureFields = [
  'businessLicenceUrl',
  'legalRepresentativeCertificateUrlPositive',
  'legalRepresentativeCertificateUrlBack',
] as const
const maskedFields = [
  'contractMobile',
  'contractEmail',
  'legalRepresentativeMobile',
  'legalRepresentativeCertificateNo',
  'bankNo',
] as const
const textFields = [
  'orgName',
  'businessLicenceNo',
  'uniCredit',
  'registeredDetailAddress',
  'businessPeriodBegin',
  'businessPeriodEnd',
  'legalRepresentativeName',
  'bankName',
  'subBankName',
  'bankPayNum',
  'bankProvinceName',
  'bankCityName',
] as const

/**
 * A missing value counts as an empty text, which still passes through linkToFile once, because
 * splitting an empty text gives one empty part. "a,b" becomes two links joined by a comma.
 */
const linksToFiles = (names = '') => names.split(',').map(linkToFile).join()
/** Returns the file names of uploaded pictures. Some may have been saved with an earlier application. */
function fileNamesOfPictures(links: unknown, owner: number, maxCount: number) {
  // Without pictures this is a list of one empty text, so requireOwnPicture runs once even then.
  const all = String(links || '').split(',')
  if (all.length > maxCount) throw refuse(`最多上传${maxCount}张图片`)
  return all.map((link) => requireOwnPicture(link, owner)).join()
}

function readEntryForm({ body, member }: MemberCall, saved?: MerchantApplication): MerchantEntryForm {
  const readFields = <Name extends string>(names: readonly Name[], read: (name: Name) => string) =>
    Object.fromEntries(names.map((name) => [name, read(name)])) as Record<Name, string>
  const needed = {
    ...readFields(textFields, (name) => String(body[name] ?? '').trim()),
    ...readFields(maskedFields, (name) => restoreMaskedNumber(body[name], saved?.[name])),
    ...readFields(pictureFields, (name) => requireOwnPicture(body[name], member.id, saved?.[name])),
  }
  // Every name in the three lists above is required, so a name added there becomes mandatory. The
  // fields added to the result further down are not checked here.
  if (Object.values(needed).some((value) => !value)) throw refuse('请填写完整的入驻信息')
  // The patterns test what restoreMaskedNumber returned, not the raw request, since a masked
  // number would not match them.
  if (![needed.contractMobile, needed.legalRepresentativeMobile].every((number) => /^1\d{10}$/.test(number)))
    throw refuse('手机号码不正确')
  if (!/^\d{17}[\dX]$/i.test(needed.legalRepresentativeCertificateNo)) throw refuse('身份证号码不正确')
  if (!/^\d{8,30}$/.test(needed.bankNo)) throw refuse('对公账户银行卡不正确')
  // A request without otherLicenceUrl keeps the saved pictures, while one that sends the field
  // replaces them. A makerNum saved earlier wins over the one in the request.
  return {
    ...needed,
    bankAddress: body.bankAddress ?? [],
    otherLicenceUrl:
      body.otherLicenceUrl === undefined
        ? saved?.otherLicenceUrl
        : fileNamesOfPictures(body.otherLicenceUrl, member.id, 5),
    makerNum: saved?.makerNum || validMakerNum(body.makerNum, member.mobile),
  }
}

const deposit = {
  registeredDeposit: 20000,
  registeredDepositDesc: '请用对公账户转账，并备注企业名称。到账后上传转账凭证。',
  collectionBankName: '中国工商银行上海市分行',
  collectionBankUsername: 'Lumeno 商城有限公司',
  collectionBankNo: '1001244309006700128',
}

function merchantEntryInfoOf(entry: MerchantApplication): MerchantEntryApply {
  const links = pictureFields.map((name) => [name, linkToFile(entry[name])])
  const hidden = maskedFields.map((name) => [name, maskAccount(entry[name])])
  const { memberId: _, sentAt: _sent, ...own } = entry
  // The order of the spreads matters: `own` holds bare file names and unmasked numbers, and the
  // later entries with the same keys replace them.
  return {
    ...own,
    ...Object.fromEntries([...links, ...hidden]),
    otherLicenceUrl: linksToFiles(entry.otherLicenceUrl),
    registeredDepositVoucher: linksToFiles(entry.registeredDepositVoucher),
    ...(entry.status >= merchantEntryStatus.depositDue && deposit),
  }
}

const servicePath = '/membra-web/frontapi/mycooperate'

const saveApplication = needsLogin((call) => {
  const saved = merchantApplicationOf(call.member.id)
  if (saved && saved.status !== merchantEntryStatus.refused) throw refuse('您的申请已提交，请勿重复提交')
  applyAsMerchant(call.member.id, readEntryForm(call, saved))
})

export default defineServices({
  [`GET ${servicePath}/apply/get`]: needsLogin(({ member }) => {
    const entry = merchantApplicationOf(member.id)
    return entry && merchantEntryInfoOf(entry)
  }),
  [`POST ${servicePath}/apply/add`]: saveApplication,
  [`POST ${servicePath}/apply/update`]: saveApplication,
  [`POST ${servicePath}/voucher/update`]: needsLogin(({ body, member }) => {
    const entry = merchantApplicationOf(member.id)
    const { depositDue, voucherRefused, voucherSent } = merchantEntryStatus
    if (!entry || (entry.status !== depositDue && entry.status !== voucherRefused)) throw refuse('当前无需提交凭证')
    const registeredDepositVoucher = fileNamesOfPictures(body.registeredDepositVoucher, member.id, 1)
    if (!registeredDepositVoucher) throw refuse('请选择上传凭证')
    // The stored entry changes only after all checks have passed. With the new status, a second
    // voucher is refused until the first one has been refused.
    Object.assign(entry, { registeredDepositVoucher, status: voucherSent, voucherAuditRemark: undefined })
  }),
})
