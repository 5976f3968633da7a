/*
 * Shows makers' papers that are under review, with their pictures and bank account, and offers
 * three decisions on them; a second table holds demo pictures to download.
 */
import { html } from 'hono/html'
import { makerKinds, makerStatuses, papersStatuses } from '@/api/codes/earning'
import { decideOnMakerPapers, makerPapers, memberById, demoDocuments, timeText } from '../world'
import { linksToPapers as pictures } from './papers'
import type { Section } from './section'

const kinds: Record<number, string> = {
  [makerKinds.person]: '个人',
  [makerKinds.soleTrader]: '个体工商户',
  [makerKinds.company]: '企业',
}

export const makerPapersSection: Section = {
  title: '创客认证',
  // Papers whose member isn't found show the member id in place of the mobile number.
  rows: () =>
    makerPapers
      .filter(({ status }) => status === papersStatuses.underReview)
      .map((papers) => ({
        id: papers.id,
        cells: {
          会员: memberById(papers.memberId)?.mobile ?? papers.memberId,
          分类: kinds[papers.category],
          姓名: papers.idCardName,
          证件: html`${pictures({ 正面: papers.idCardFrontUrl, 反面: papers.idCardBackUrl, 营业执照: papers.businessLicenceUrl })}`,
          账户: `${papers.bankName} ${papers.bankNo}`,
          时间: timeText(papers.sentAt),
        },
        actions: {
          // Approval has two outcomes, `active` and `mobileUnverified`, so the status to set is
          // passed along and not a plain yes or no; a refusal adds a reason.
          通过: () => decideOnMakerPapers(papers, makerStatuses.active),
          '通过，待验证手机号': () => decideOnMakerPapers(papers, makerStatuses.mobileUnverified),
          不通过: () => decideOnMakerPapers(papers, makerStatuses.refused, '证件照片与填写的信息不一致'),
        },
      })),
}

/** Demo papers, such as ID cards. Save them on the phone to upload them in the app's forms. */
export const demoDocumentsSection: Section = {
  title: '测试证件',
  // These rows have neither id nor actions, so the page draws no buttons for them. `download`
  // suggests the document's name for the saved picture.
  rows: () =>
    demoDocuments.map(({ name, picture }) => ({
      cells: {
        证件: name,
        图片: html`<a href="${picture}" download="${name}"><img src="${picture}" width="160" alt="" /></a>`,
      },
    })),
}
