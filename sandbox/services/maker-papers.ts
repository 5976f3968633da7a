import type { CardAnalysis, MakerApplyInfo } from '@/api/maker'
import { makerKinds, makerStatuses, papersStatuses, payeeTypes } from '@/api/codes/earning'
import { checkMakerNum, maskAccount } from '../identity'
import { cardOn } from './recognition'
import { openNumber, openPicture } from './secrets'
import { needsLogin, defineAlternatives, refuse, services, type Call, type MemberCall } from '../service'
import { linkTo, ownFile, readPrivate } from '../uploads'
import { becomeMaker, makerConditions, makerPapers, nextId, now, papersOf, type MakerPapers } from '../world'

const pictures = ['idCardFrontUrl', 'idCardBackUrl', 'businessLicenceUrl'] as const
const numbers = ['idCardNo', 'bankNo', 'bankPhone', 'contactMobile'] as const

const always = [
  'idCardName',
  'bankName',
  'contactName',
  'provinceCode',
  'provinceName',
  'cityCode',
  'cityName',
  'regionCode',
  'regionName',
  'detailAddress',
] as const
const ofBusinesses = ['businessLicenceNo', 'uniCredit', 'businessAddress', 'mainCompanyName'] as const
const ofCompanyAccounts = ['companySubBankName', 'companyBankPayNum', 'companyBankProvince', 'companyBankCity'] as const

const kinds: number[] = Object.values(makerKinds)
const accounts: (number | undefined)[] = [payeeTypes.company, payeeTypes.owner]

type Fields = Omit<MakerPapers, 'id' | 'memberId' | 'status' | 'sentAt'>

/**
 * Reads a maker's papers from a request and refuses incomplete ones. Makers earn by recommending the shop, and can
 * withdraw their income once the staff has approved the papers. Only the fields that this kind of maker needs are kept.
 */
function readPapers({ body, member }: MemberCall, saved?: MakerPapers): Fields {
  const category = Number(body.category)
  const accountType = category === makerKinds.soleTrader ? Number(body.accountType) : undefined
  if (!kinds.includes(category) || (category === makerKinds.soleTrader && !accounts.includes(accountType)))
    throw refuse('请选择创客分类')
  const isBusiness = category !== makerKinds.person
  const isCompanyAccount = category === makerKinds.company || accountType === payeeTypes.company

  const given: Call['body'] = { ...saved, ...body }
  const text = (name: string) => String(given[name] ?? '').trim()
  const texts = <Name extends string>(names: readonly Name[]) =>
    Object.fromEntries(names.map((name) => [name, text(name)])) as Record<Name, string>
  const picture = (name: (typeof pictures)[number]) => openPicture(body[name], member.id, saved?.[name])
  const [idCardNo, bankNo, bankPhone, contactMobile] = numbers.map((name) => openNumber(body[name], saved?.[name]))

  const papers = {
    category,
    ...texts(always),
    idCardFrontUrl: picture('idCardFrontUrl'),
    idCardBackUrl: picture('idCardBackUrl'),
    idCardNo,
    bankNo,
    bankPhone,
    contactMobile,
    ...(isBusiness && {
      businessLicenceUrl: picture('businessLicenceUrl'),
      businessLicenceNo: text('businessLicenceNo'),
    }),
    ...(isCompanyAccount
      ? { companySubBankName: text('companySubBankName'), companyBankPayNum: text('companyBankPayNum') }
      : { bankUsername: text('bankUsername') }),
  }
  if (Object.values(papers).some((value) => !value)) throw refuse('请填写完整的创客信息')
  if (!/^\d{17}[\dX]$/i.test(idCardNo)) throw refuse('身份证号码不正确')
  if (![bankPhone, contactMobile].every((number) => /^1\d{10}$/.test(number))) throw refuse('手机号码不正确')
  if (!/^\d{8,30}$/.test(bankNo)) throw refuse('银行卡账号不正确')
  return {
    ...papers,
    accountType,
    ...(isBusiness && texts(ofBusinesses)),
    ...(isCompanyAccount && { ...texts(ofCompanyAccounts), companyBankAddress: body.companyBankAddress }),
  }
}

function shown(papers: MakerPapers): MakerApplyInfo {
  const links = pictures.map((name) => [name, papers[name] && linkTo(papers[name])])
  const masked = numbers.map((name) => [name, maskAccount(papers[name])])
  const { memberId: _, sentAt: _sent, signedAt: _signed, ...own } = papers
  return { ...own, ...Object.fromEntries([...links, ...masked]) }
}

export const alternatives = defineAlternatives({
  // The district may be missing if the city has none.
  'GET /agent-web/api/makerApi/getMakerApplyInfoByUserId'({ data }) {
    if (data?.regionCode !== data?.cityCode) return
    for (const name of ['regionCode', 'regionName']) delete data?.[name]
  },
  // The card's number may contain spaces, as it is printed on the card.
  'POST /membra-web/media/cardAnalysis'({ data }) {
    if (data.card_number) data.card_number = data.card_number.replace(/\d{4}(?=\d)/g, '$& ')
  },
})

export default services({
  'POST /agent-web/api/makerApi/addMakerInfo': needsLogin(({ body, member }) => {
    if (member.makerNum) throw refuse('您已经是创客')
    if (!makerConditions(member).makerCanApply) throw refuse('您还未满足成为创客的条件')
    const inviter = member.parentMakerNum || checkMakerNum(body.makerNum, member.mobile)
    if (!inviter) throw refuse('请填写推荐码')
    becomeMaker(member, inviter)
  }),
  'GET /agent-web/api/makerApi/getMakerApplyInfoByUserId': needsLogin(({ member }) => {
    const papers = papersOf(member.id)
    return papers && shown(papers)
  }),
  'POST /agent-web/api/makerApi/addMakerApplyInfo': needsLogin((call) => {
    const { member } = call
    const saved = papersOf(member.id)
    if (!member.makerNum) throw refuse('您还不是创客')
    if (saved && saved.status !== papersStatuses.refused) throw refuse('您的申请已提交，请勿重复提交')
    const papers: MakerPapers = {
      id: saved?.id ?? nextId(makerPapers),
      memberId: member.id,
      status: papersStatuses.underReview,
      sentAt: now(),
      ...readPapers(call, saved),
    }
    if (saved) makerPapers[makerPapers.indexOf(saved)] = papers
    else makerPapers.push(papers)
    member.makerStatus = makerStatuses.underReview
  }),

  'POST /membra-web/media/cardAnalysis': needsLogin(async ({ body, member }): Promise<CardAnalysis> => {
    const file = ownFile(body.url, member.id)
    const picture = file && readPrivate(file)
    const card = picture ? await cardOn(picture.content) : undefined
    if (!card?.reads || card.type !== Number(body.type)) throw refuse('图片无法识别，请重新拍摄')
    return card.reads
  }),
})
