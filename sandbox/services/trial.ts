/*
 * Serves product trials: the campaigns, the members' applications, the winners and the reports
 * that winners write. An application is an order, so its result and its report are found through
 * that order. A report can be added once per order, starts under review, and can be changed only
 * after it was refused. The list of winners also gets one generated entry per trial campaign,
 * after those from real orders.
 */
import { HermesType, trialResults, trialReportStatuses } from '@/api/codes/promotion'
import type { TrialApplication, TrialInfo, TrialReport as ReportRecord, TrialWinner } from '@/api/trial'
import { maskMobile } from '../identity'
import { needsLogin, defineAlternatives, pageResponse, refuse, defineServices, type MemberCall } from '../service'
import { isPublicUpload } from '../uploads'
import {
  trialReportAuthorOf,
  campaignById,
  trialDrawTimeOf,
  productAndSkuById,
  singleStoreFilter,
  isTrialOrder,
  participantCountOf,
  seededInteger,
  memberById,
  containsBannedWord,
  nextId,
  now,
  orders,
  orderStatus,
  promotionOf,
  trialReportOfOrder,
  campaignsOfType,
  timeText,
  trialReports,
  trialApplicationsOf,
  trialResultOf,
  type Member,
  type Order,
  type TrialReport,
} from '../world'
import { campaignGoodsFields } from './collage'

const trialKinds = [
  { subType: HermesType.freeTrial, subTypeName: '免费试用' },
  { subType: HermesType.paidTrial, subTypeName: '低价试用' },
]

/**
 * Reads a JSON text that holds either one URL or a list of them; wrapping and flattening treats
 * both alike. A missing value gives an empty list, and so does malformed JSON, which leaves it to
 * the caller to refuse a request without files.
 */
const urlsIn = (text: unknown): string[] => {
  try {
    return [JSON.parse(String(text ?? '[]'))].flat().map(String)
  } catch {
    return []
  }
}

const trialReportRow = (report: TrialReport): ReportRecord => {
  const { id, productId, text, pictures, video, writtenAt } = report
  const { product } = productAndSkuById(productId)!
  const { name, picture } = trialReportAuthorOf(report)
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

/**
 * Builds a member's application from the order behind it, using only the order's first line. The
 * order status is given only for a won trial. An application without a report also shows as under
 * review, so `reportId` is what tells whether a report exists.
 */
function trialApplicationRow(order: Order, member: Member): TrialApplication {
  const [{ productId, skuId, price }] = order.lines
  const { product, sku } = productAndSkuById(skuId)!
  const report = trialReportOfOrder(order.code)
  return {
    id: Number(order.code),
    mpId: productId,
    mpName: product.name,
    mpMainPicture: product.pictures[0],
    trialPrice: price,
    productSalePrice: sku!.price,
    publishTime: timeText(trialDrawTimeOf(order)),
    applyTime: timeText(order.createdAt),
    orderCode: order.code,
    orderStatus: trialResultOf(order) === trialResults.won ? order.status : undefined,
    reportId: report?.id,
    reportStatus: report?.status ?? trialReportStatuses.underReview,
    userNickname: member.nickname,
  }
}

/**
 * Reads a member's report on the free trial of a product from the request. Refuses texts of the wrong length and
 * reports without a picture or video.
 */
function readTrialReport({ body, origin }: MemberCall, saved?: TrialReport) {
  const text = String(body.reportValue ?? '')
  // Pictures after the ninth are dropped without an error.
  const pictures = urlsIn(body.picUrls).slice(0, 9)
  // Both limits are allowed lengths: 50 and 500 characters pass, 49 and 501 don't.
  if (text.length < 50 || text.length > 500) throw refuse('输入字数限制50-500字哦')
  // A request without the field keeps the saved video, an empty value removes it, and any other
  // value replaces it.
  const video = body.videoUrl === undefined ? saved?.video : String(body.videoUrl) || undefined
  // A missing video becomes an empty list, which flattening removes, so `files` holds only real
  // entries and its length can be tested.
  const files = [...pictures, video ?? []].flat()
  if (!files.length) throw refuse('请添加至少一张图片或一段视频')
  if (!files.every((file) => isPublicUpload(file, origin))) throw refuse('图片还未上传成功，请重试')
  // The status is part of the result, so a refused report that is changed goes back under review,
  // with a new time of writing.
  return { text, pictures, video, writtenAt: now(), status: trialReportStatuses.underReview }
}

export const alternatives = defineAlternatives({
  'GET /hermes-web/frontapi/trial/hermes/get': ({ data }) => {
    // Keeps the first ten characters, the length of a date such as 2025-03-01, and so drops the
    // time of day.
    if (data) data.endTime = data.endTime.slice(0, 10)
  },
})

export default defineServices({
  'GET /hermes-web/frontapi/trial/hermes/get': ({ query }): TrialInfo | undefined => {
    const campaign = campaignById(query.hermesId)
    // If the lookup finds a product but no SKU, the product's first SKU stands in.
    const { product, sku = product?.skus[0] } = productAndSkuById(query.mpId) ?? {}
    const trial = product && promotionOf(product, query.hermesId)
    // The campaign must be a trial and also be the promotion found for this product. A campaign ID
    // combined with another product's ID therefore gets no data.
    if (campaign?.type !== HermesType.trial || trial?.id !== campaign.id || !sku) return undefined
    return {
      storeLimit: trial.stock,
      applyNum: participantCountOf(campaign),
      now: timeText(),
      endTime: timeText(trial.endTime),
    }
  },
  'GET /hermes-web/frontapi/trial/type/list': () => trialKinds,
  'GET /hermes-web/frontapi/trial/mp/list': ({ query }) =>
    pageResponse(
      campaignsOfType(HermesType.trial)
        .filter(({ subType }) => subType === Number(query.subType ?? HermesType.freeTrial))
        .filter(singleStoreFilter(query))
        .map((campaign) => ({
          ...campaignGoodsFields(campaign),
          trialPrice: campaign.price,
          productSalePrice: productAndSkuById(campaign.productId)!.product.skus[0].price,
          storeSold: participantCountOf(campaign),
        })),
      query,
    ),
  'GET /hermes-web/frontapi/trial/lottery/list': (): TrialWinner[] => [
    ...orders
      .filter((order) => isTrialOrder(order) && trialResultOf(order) === trialResults.won)
      .map(({ memberId, lines: [{ productId }] }) => ({
        userMobile: maskMobile(memberById(memberId)?.mobile ?? ''),
        mpName: productAndSkuById(productId)!.product.name,
      })),
    ...campaignsOfType(HermesType.trial).map((campaign, index) => ({
      userMobile: `13${index % 10}****${seededInteger(1000, 9999, 'winner', campaign.id)}`,
      mpName: campaignGoodsFields(campaign).mpName,
    })),
  ],

  'GET /hermes-web/frontapi/trial/user/list': needsLogin(({ query, member }) =>
    pageResponse(
      trialApplicationsOf(member.id)
        .filter((order) => trialResultOf(order) === Number(query.lotteryStatus ?? 0))
        .toSorted((a, b) => b.createdAt - a.createdAt)
        .map((order) => trialApplicationRow(order, member)),
      query,
    ),
  ),
  'GET /hermes-web/frontapi/trial/report/list': ({ query }) =>
    pageResponse(
      trialReports
        .filter(({ status }) => status === trialReportStatuses.approved)
        .toSorted((a, b) => b.writtenAt - a.writtenAt)
        .map(trialReportRow),
      query,
    ),
  // Until the staff has approved a report, only its author can read it.
  'GET /hermes-web/frontapi/trial/report/get': ({ query, member }) => {
    const report = trialReports.find(({ id }) => id === Number(query.id))
    // A missing report and one that the caller may not read get the same refusal, so the answer
    // doesn't reveal that an unapproved report exists.
    if (!report || (report.status !== trialReportStatuses.approved && report.memberId !== member?.id))
      throw refuse('试用报告不存在')
    return trialReportRow(report)
  },
  'POST /hermes-web/frontapi/trial/report/add': needsLogin((call) => {
    const { body, member } = call
    // Searching only the member's own applications makes another member's order look like one that
    // doesn't exist.
    const order = trialApplicationsOf(member.id).find(({ code }) => code === String(body.trialApplyRecordId))
    // The comparison relies on the numeric order of the statuses: received and any status with a
    // higher number pass.
    if (!order || trialResultOf(order) !== trialResults.won || order.status < orderStatus.received)
      throw refuse('收到试用商品后才能写报告')
    if (trialReportOfOrder(order.code)) throw refuse('您已提交过试用报告')
    const [{ productId }] = order.lines
    const own = { id: nextId(trialReports), memberId: member.id, orderCode: order.code, productId }
    // The report is read before anything is pushed, so a refused text or file leaves no row
    // behind.
    trialReports.push({ ...own, ...readTrialReport(call) })
    // A banned word doesn't stop the report from being saved; the answer only tells the app about
    // it.
    return { containsSensitiveWord: containsBannedWord(String(body.reportValue)) }
  }),
  'POST /hermes-web/frontapi/trial/report/update': needsLogin((call) => {
    const { body, member } = call
    const report = trialReports.find(({ id, memberId }) => id === Number(body.id) && memberId === member.id)
    // A report that doesn't exist or belongs to someone else has no status here, so it is refused
    // like one that is approved or still under review.
    if (report?.status !== trialReportStatuses.refused) throw refuse('该试用报告不能修改')
    // Reading comes first, so a refusal leaves the saved report as it was. The old report is
    // passed along so that its video can be kept.
    Object.assign(report, readTrialReport(call, report))
    return { containsSensitiveWord: containsBannedWord(String(body.reportValue)) }
  }),
})
