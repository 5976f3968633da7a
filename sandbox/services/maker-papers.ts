/*
 * Turns members into makers and takes in their identity and bank papers. A member first becomes a
 * maker through addMakerInfo, and only then can addMakerApplyInfo store papers, which wait under
 * review. The client reads them back with links to the pictures and masked numbers, so a new
 * application after a refusal is read together with the saved papers. Card recognition works on
 * the member's own uploaded pictures and stores nothing. The alternatives reshape two of the
 * answers.
 */
import type { CardAnalysis, MakerApplyInfo } from '@/api/maker'
import { makerKinds, makerStatuses, papersStatuses, payeeTypes } from '@/api/codes/earning'
import { validMakerNum, maskAccount } from '../identity'
import { recognizeDocument } from './recognition'
import { restoreMaskedNumber, requireOwnPicture } from './masked-fields'
import { needsLogin, defineAlternatives, refuse, defineServices, type Call, type MemberCall } from '../service'
import { linkToFile, ownFileName, readPrivateFile } from '../uploads'
import { becomeMaker, makerConditions, makerPapers, nextId, now, makerPapersOf, type MakerPapers } from '../world'

const pictureFields = ['idCardFrontUrl', 'idCardBackUrl', 'businessLicenceUrl'] as const
/**
 * readMakerPapers destructures its restored numbers by position, so this order must match the
 * names there.
 */
const numberFields = ['idCardNo', 'bankNo', 'bankPhone', 'contactMobile'] as const

const requiredFields = [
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
const businessFields = ['businessLicenceNo', 'uniCredit', 'businessAddress', 'mainCompanyName'] as const
const companyAccountFields = [
  'companySubBankName',
  'companyBankPayNum',
  'companyBankProvince',
  'companyBankCity',
] as const

const makerCategories: number[] = Object.values(makerKinds)
const payeeTypesOfSoleTraders: (number | undefined)[] = [payeeTypes.company, payeeTypes.owner]

type PapersFields = Omit<MakerPapers, 'id' | 'memberId' | 'status' | 'sentAt'>

/** Reads a maker's papers and refuses incomplete ones. Only the fields that this kind of maker needs are kept. */
function readMakerPapers({ body, member }: MemberCall, saved?: MakerPapers): PapersFields {
  // Anything that isn't a number becomes NaN, which isn't among the categories, so it is refused
  // like an unknown one.
  const category = Number(body.category)
  const accountType = category === makerKinds.soleTrader ? Number(body.accountType) : undefined
  if (
    !makerCategories.includes(category) ||
    (category === makerKinds.soleTrader && !payeeTypesOfSoleTraders.includes(accountType))
  )
    throw refuse('请选择创客分类')
  const isBusiness = category !== makerKinds.person
  // Companies always use a company account, sole traders only if they chose that payee type, and
  // persons never.
  const isCompanyAccount = category === makerKinds.company || accountType === payeeTypes.company

  // A field missing from the request keeps its saved value, whereas one sent blank overrides it
  // and is then refused if it is required.
  const fields: Call['body'] = { ...saved, ...body }
  const trimmedField = (name: string) => String(fields[name] ?? '').trim()
  const trimmedFields = <Name extends string>(names: readonly Name[]) =>
    Object.fromEntries(names.map((name) => [name, trimmedField(name)])) as Record<Name, string>
  // Pictures and numbers bypass the merged fields. The client was given links and masked numbers
  // instead of the stored values, so the helpers need the sent and the saved value separately.
  const readPicture = (name: (typeof pictureFields)[number]) => requireOwnPicture(body[name], member.id, saved?.[name])
  const [idCardNo, bankNo, bankPhone, contactMobile] = numberFields.map((name) =>
    restoreMaskedNumber(body[name], saved?.[name]),
  )

  // Holds only what must be filled in, because the next check refuses every falsy value.
  // accountType has to stay out, as it is undefined for persons and companies.
  const papers = {
    category,
    ...trimmedFields(requiredFields),
    idCardFrontUrl: readPicture('idCardFrontUrl'),
    idCardBackUrl: readPicture('idCardBackUrl'),
    idCardNo,
    bankNo,
    bankPhone,
    contactMobile,
    ...(isBusiness && {
      businessLicenceUrl: readPicture('businessLicenceUrl'),
      businessLicenceNo: trimmedField('businessLicenceNo'),
    }),
    ...(isCompanyAccount
      ? { companySubBankName: trimmedField('companySubBankName'), companyBankPayNum: trimmedField('companyBankPayNum') }
      : { bankUsername: trimmedField('bankUsername') }),
  }
  if (Object.values(papers).some((value) => !value)) throw refuse('请填写完整的创客信息')
  if (!/^\d{17}[\dX]$/i.test(idCardNo)) throw refuse('身份证号码不正确')
  if (![bankPhone, contactMobile].every((number) => /^1\d{10}$/.test(number))) throw refuse('手机号码不正确')
  if (!/^\d{8,30}$/.test(bankNo)) throw refuse('银行卡账号不正确')
  // Fields added after the check may be blank, such as uniCredit or companyBankProvince. The
  // licence number is repeated here with the value that was already checked.
  return {
    ...papers,
    accountType,
    ...(isBusiness && trimmedFields(businessFields)),
    ...(isCompanyAccount && { ...trimmedFields(companyAccountFields), companyBankAddress: body.companyBankAddress }),
  }
}

/**
 * The links and masked numbers are spread last, so they replace the stored values. Adding a
 * sensitive field to the papers means adding it to one of the two lists or to the fields dropped
 * here, or else it goes out as stored.
 */
function makerApplyInfoOf(papers: MakerPapers): MakerApplyInfo {
  const links = pictureFields.map((name) => [name, papers[name] && linkToFile(papers[name])])
  const masked = numberFields.map((name) => [name, maskAccount(papers[name])])
  const { memberId: _, sentAt: _sent, signedAt: _signed, ...own } = papers
  return { ...own, ...Object.fromEntries([...links, ...masked]) }
}

export const alternatives = defineAlternatives({
  // A real service may leave out the district if the city has none.
  'GET /agent-web/api/makerApi/getMakerApplyInfoByUserId'({ data }) {
    // With no data both codes are undefined and thus equal, and the optional chaining then makes
    // the deletion do nothing.
    if (data?.regionCode !== data?.cityCode) return
    for (const name of ['regionCode', 'regionName']) delete data?.[name]
  },
  // A real service may send the card's number with spaces, as it is printed on the card.
  'POST /membra-web/media/cardAnalysis'({ data }) {
    // The lookahead demands a further digit after each group of four, so 12345678 becomes "1234
    // 5678" with no space at the end.
    if (data.card_number) data.card_number = data.card_number.replace(/\d{4}(?=\d)/g, '$& ')
  },
})

export default defineServices({
  'POST /agent-web/api/makerApi/addMakerInfo': needsLogin(({ body, member }) => {
    if (member.makerNum) throw refuse('您已经是创客')
    if (!makerConditions(member).makerCanApply) throw refuse('您还未满足成为创客的条件')
    // An inviter already on record wins, and the number in the request is then not looked at.
    const inviter = member.parentMakerNum || validMakerNum(body.makerNum, member.mobile)
    if (!inviter) throw refuse('请填写推荐码')
    becomeMaker(member, inviter)
  }),
  'GET /agent-web/api/makerApi/getMakerApplyInfoByUserId': needsLogin(({ member }) => {
    const papers = makerPapersOf(member.id)
    return papers && makerApplyInfoOf(papers)
  }),
  'POST /agent-web/api/makerApi/addMakerApplyInfo': needsLogin((call) => {
    const { member } = call
    const saved = makerPapersOf(member.id)
    if (!member.makerNum) throw refuse('您还不是创客')
    if (saved && saved.status !== papersStatuses.refused) throw refuse('您的申请已提交，请勿重复提交')
    // readMakerPapers throws before anything is stored, so an incomplete form leaves the refused
    // papers as they were. The new papers carry no signedAt, so an earlier signature doesn't pass
    // to them.
    const papers: MakerPapers = {
      id: saved?.id ?? nextId(makerPapers),
      memberId: member.id,
      status: papersStatuses.underReview,
      sentAt: now(),
      ...readMakerPapers(call, saved),
    }
    // Refused papers are replaced in place under the same id, so that the member doesn't end up
    // with two entries.
    if (saved) makerPapers[makerPapers.indexOf(saved)] = papers
    else makerPapers.push(papers)
    member.makerStatus = makerStatuses.underReview
  }),

  'POST /membra-web/media/cardAnalysis': needsLogin(async ({ body, member }): Promise<CardAnalysis> => {
    const file = ownFileName(body.url, member.id)
    // A file that isn't the member's, an unreadable picture and a card of another type than
    // requested all end in the same refusal.
    const picture = file && readPrivateFile(file)
    const card = picture ? await recognizeDocument(picture.content) : undefined
    if (!card?.reads || card.type !== Number(body.type)) throw refuse('图片无法识别，请重新拍摄')
    return card.reads
  }),
})
