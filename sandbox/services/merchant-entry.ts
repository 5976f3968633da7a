import type { MerchantEntryApply, MerchantEntryForm } from '@/api/merchant-entry'
import { entryStatus } from '@/api/codes/store'
import { checkMakerNum, maskAccount } from '../identity'
import { openNumber, openPicture } from './secrets'
import { needsLogin, refuse, services, type MemberCall } from '../service'
import { linkTo } from '../uploads'
import { applyAsMerchant, entryOf, type MerchantEntry } from '../world'

const pictures = [
  'businessLicenceUrl',
  'legalRepresentativeCertificateUrlPositive',
  'legalRepresentativeCertificateUrlBack',
] as const
const masked = [
  'contractMobile',
  'contractEmail',
  'legalRepresentativeMobile',
  'legalRepresentativeCertificateNo',
  'bankNo',
] as const
const texts = [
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

const linksTo = (names = '') => names.split(',').map(linkTo).join()
/**
 * Returns the file names for links to uploaded pictures. Some pictures may be new, others were saved with an earlier
 * application.
 */
function openPictures(links: unknown, owner: number, most: number) {
  const all = String(links || '').split(',')
  if (all.length > most) throw refuse(`最多上传${most}张图片`)
  return all.map((link) => openPicture(link, owner)).join()
}

function readForm({ body, member }: MemberCall, saved?: MerchantEntry): MerchantEntryForm {
  const given = <Name extends string>(names: readonly Name[], read: (name: Name) => string) =>
    Object.fromEntries(names.map((name) => [name, read(name)])) as Record<Name, string>
  const needed = {
    ...given(texts, (name) => String(body[name] ?? '').trim()),
    ...given(masked, (name) => openNumber(body[name], saved?.[name])),
    ...given(pictures, (name) => openPicture(body[name], member.id, saved?.[name])),
  }
  if (Object.values(needed).some((value) => !value)) throw refuse('请填写完整的入驻信息')
  if (![needed.contractMobile, needed.legalRepresentativeMobile].every((number) => /^1\d{10}$/.test(number)))
    throw refuse('手机号码不正确')
  if (!/^\d{17}[\dX]$/i.test(needed.legalRepresentativeCertificateNo)) throw refuse('身份证号码不正确')
  if (!/^\d{8,30}$/.test(needed.bankNo)) throw refuse('对公账户银行卡不正确')
  return {
    ...needed,
    bankAddress: body.bankAddress ?? [],
    otherLicenceUrl:
      body.otherLicenceUrl === undefined ? saved?.otherLicenceUrl : openPictures(body.otherLicenceUrl, member.id, 5),
    makerNum: saved?.makerNum || checkMakerNum(body.makerNum, member.mobile),
  }
}

const deposit = {
  registeredDeposit: 20000,
  registeredDepositDesc: '请用对公账户转账，并备注企业名称。到账后上传转账凭证。',
  collectionBankName: '中国工商银行上海市分行',
  collectionBankUsername: 'Lumeno 商城有限公司',
  collectionBankNo: '1001244309006700128',
}

function shown(entry: MerchantEntry): MerchantEntryApply {
  const links = pictures.map((name) => [name, linkTo(entry[name])])
  const hidden = masked.map((name) => [name, maskAccount(entry[name])])
  const { memberId: _, sentAt: _sent, ...own } = entry
  return {
    ...own,
    ...Object.fromEntries([...links, ...hidden]),
    otherLicenceUrl: linksTo(entry.otherLicenceUrl),
    registeredDepositVoucher: linksTo(entry.registeredDepositVoucher),
    ...(entry.status >= entryStatus.depositDue && deposit),
  }
}

const root = '/membra-web/frontapi/mycooperate'

const apply = needsLogin((call) => {
  const saved = entryOf(call.member.id)
  if (saved && saved.status !== entryStatus.refused) throw refuse('您的申请已提交，请勿重复提交')
  applyAsMerchant(call.member.id, readForm(call, saved))
})

export default services({
  [`GET ${root}/apply/get`]: needsLogin(({ member }) => {
    const entry = entryOf(member.id)
    return entry && shown(entry)
  }),
  [`POST ${root}/apply/add`]: apply,
  [`POST ${root}/apply/update`]: apply,
  [`POST ${root}/voucher/update`]: needsLogin(({ body, member }) => {
    const entry = entryOf(member.id)
    const { depositDue, voucherRefused, voucherSent } = entryStatus
    if (!entry || (entry.status !== depositDue && entry.status !== voucherRefused)) throw refuse('当前无需提交凭证')
    const registeredDepositVoucher = openPictures(body.registeredDepositVoucher, member.id, 1)
    if (!registeredDepositVoucher) throw refuse('请选择上传凭证')
    Object.assign(entry, { registeredDepositVoucher, status: voucherSent, voucherAuditRemark: undefined })
  }),
})
