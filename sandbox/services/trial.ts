import { HermesType, trialDraws, trialReportStatuses } from '@/api/codes/promotion'
import type { TrialApplication, TrialInfo, TrialReport as ReportRecord, TrialWinner } from '@/api/trial'
import { maskMobile } from '../identity'
import { needsLogin, defineAlternatives, paged, refuse, services, type MemberCall } from '../service'
import { isUpload } from '../uploads'
import {
  authorOf,
  campaignOf,
  drawnFrom,
  goodsOf,
  isShownIn,
  isTrial,
  joinedOf,
  luckyNumber,
  memberById,
  needsCheck,
  nextId,
  now,
  orders,
  orderStatus,
  promotionOf,
  reportOfOrder,
  runningCampaigns,
  timeText,
  trialReports,
  trialsOf,
  trialStatus,
  type Member,
  type Order,
  type TrialReport,
} from '../world'
import { goodsFields } from './collage'

const trialKinds = [
  { subType: HermesType.freeTrial, subTypeName: '免费试用' },
  { subType: HermesType.paidTrial, subTypeName: '低价试用' },
]

const addressesIn = (text: unknown): string[] => {
  try {
    return [JSON.parse(String(text ?? '[]'))].flat().map(String)
  } catch {
    return []
  }
}

const reportRow = (report: TrialReport): ReportRecord => {
  const { id, productId, text, pictures, video, writtenAt } = report
  const { product } = goodsOf(productId)!
  const { name, picture } = authorOf(report)
  return {
    id,
    mpId: productId,
    mpName: product.name,
    mpMainPicture: product.pictures[0],
    headPicUrl: picture,
    userNickname: name,
    reportTime: timeText(writtenAt),
    reportValue: text,
    picUrls: JSON.stringify(pictures),
    videoUrl: video,
  }
}

function applicationRow(order: Order, member: Member): TrialApplication {
  const [{ productId, skuId, price }] = order.lines
  const { product, sku } = goodsOf(skuId)!
  const report = reportOfOrder(order.code)
  return {
    id: Number(order.code),
    mpId: productId,
    mpName: product.name,
    mpMainPicture: product.pictures[0],
    trialPrice: price,
    productSalePrice: sku!.price,
    publishTime: timeText(drawnFrom(order)),
    applyTime: timeText(order.createdAt),
    orderCode: order.code,
    orderStatus: trialStatus(order) === trialDraws.won ? order.status : undefined,
    reportId: report?.id,
    reportStatus: report?.status ?? trialReportStatuses.underReview,
    userNickname: member.nickname,
  }
}

/**
 * Reads a report on a trial from the request. Refuses texts of the wrong length and reports without a picture or video.
 */
function draftOf({ body, origin }: MemberCall, saved?: TrialReport) {
  const text = String(body.reportValue ?? '')
  const pictures = addressesIn(body.picUrls).slice(0, 9)
  if (text.length < 50 || text.length > 500) throw refuse('输入字数限制50-500字哦')
  const video = body.videoUrl === undefined ? saved?.video : String(body.videoUrl) || undefined
  const files = [...pictures, video ?? []].flat()
  if (!files.length) throw refuse('请添加至少一张图片或一段视频')
  if (!files.every((file) => isUpload(file, origin))) throw refuse('图片还未上传成功，请重试')
  return { text, pictures, video, writtenAt: now(), status: trialReportStatuses.underReview }
}

export const alternatives = defineAlternatives({
  'GET /hermes-web/frontapi/trial/hermes/get': ({ data }) => {
    if (data) data.endTime = data.endTime.slice(0, 10)
  },
})

export default services({
  'GET /hermes-web/frontapi/trial/hermes/get': ({ query }): TrialInfo | undefined => {
    const campaign = campaignOf(query.hermesId)
    const { product, sku = product?.skus[0] } = goodsOf(query.mpId) ?? {}
    const trial = product && promotionOf(product, query.hermesId)
    if (campaign?.type !== HermesType.trial || trial?.id !== campaign.id || !sku) return undefined
    return {
      storeLimit: trial.stock,
      applyNum: joinedOf(campaign),
      now: timeText(),
      endTime: timeText(trial.endTime),
    }
  },
  'GET /hermes-web/frontapi/trial/type/list': () => trialKinds,
  'GET /hermes-web/frontapi/trial/mp/list': ({ query }) =>
    paged(
      runningCampaigns(HermesType.trial)
        .filter(({ subType }) => subType === Number(query.subType ?? HermesType.freeTrial))
        .filter(isShownIn(query))
        .map((campaign) => ({
          ...goodsFields(campaign),
          trialPrice: campaign.price,
          productSalePrice: goodsOf(campaign.productId)!.product.skus[0].price,
          storeSold: joinedOf(campaign),
        })),
      query,
    ),
  'GET /hermes-web/frontapi/trial/lottery/list': (): TrialWinner[] => [
    ...orders
      .filter((order) => isTrial(order) && trialStatus(order) === trialDraws.won)
      .map(({ memberId, lines: [{ productId }] }) => ({
        userMobile: maskMobile(memberById(memberId)?.mobile ?? ''),
        mpName: goodsOf(productId)!.product.name,
      })),
    ...runningCampaigns(HermesType.trial).map((campaign, index) => ({
      userMobile: `13${index % 10}****${luckyNumber(1000, 9999, 'winner', campaign.id)}`,
      mpName: goodsFields(campaign).mpName,
    })),
  ],

  'GET /hermes-web/frontapi/trial/user/list': needsLogin(({ query, member }) =>
    paged(
      trialsOf(member.id)
        .filter((order) => trialStatus(order) === Number(query.lotteryStatus ?? 0))
        .toSorted((a, b) => b.createdAt - a.createdAt)
        .map((order) => applicationRow(order, member)),
      query,
    ),
  ),
  'GET /hermes-web/frontapi/trial/report/list': ({ query }) =>
    paged(
      trialReports
        .filter(({ status }) => status === trialReportStatuses.approved)
        .toSorted((a, b) => b.writtenAt - a.writtenAt)
        .map(reportRow),
      query,
    ),
  // Until the staff has approved a report, only its author can read it.
  'GET /hermes-web/frontapi/trial/report/get': ({ query, member }) => {
    const report = trialReports.find(({ id }) => id === Number(query.id))
    if (!report || (report.status !== trialReportStatuses.approved && report.memberId !== member?.id))
      throw refuse('试用报告不存在')
    return reportRow(report)
  },
  'POST /hermes-web/frontapi/trial/report/add': needsLogin((call) => {
    const { body, member } = call
    const order = trialsOf(member.id).find(({ code }) => code === String(body.trialApplyRecordId))
    if (!order || trialStatus(order) !== trialDraws.won || order.status < orderStatus.received)
      throw refuse('收到试用商品后才能写报告')
    if (reportOfOrder(order.code)) throw refuse('您已提交过试用报告')
    const [{ productId }] = order.lines
    const own = { id: nextId(trialReports), memberId: member.id, orderCode: order.code, productId }
    trialReports.push({ ...own, ...draftOf(call) })
    return { containsSensitiveWord: needsCheck(String(body.reportValue)) }
  }),
  'POST /hermes-web/frontapi/trial/report/update': needsLogin((call) => {
    const { body, member } = call
    const report = trialReports.find(({ id, memberId }) => id === Number(body.id) && memberId === member.id)
    if (report?.status !== trialReportStatuses.refused) throw refuse('该试用报告不能修改')
    Object.assign(report, draftOf(call, report))
    return { containsSensitiveWord: needsCheck(String(body.reportValue)) }
  }),
})
