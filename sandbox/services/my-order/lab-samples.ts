/*
 * Lists the laboratory samples of an order, saves them and serves their reports. Listing and
 * saving need a login and begin with orderWithTestKits, while a report needs only its file code.
 * labSampleRow turns a stored sample into the fields of the answer, and saving uses the same row
 * to fill in what a request leaves out.
 */
import type { GeneSample, GeneSampleInfo } from '@/api/sample'
import { drawPdf } from '../pdf'
import { ownOrder } from '../own-order'
import { needsLogin, refuse, defineServices, type Call, type MemberCall } from '../../service'
import {
  hasLabReport,
  now,
  sentTestKitCountOf,
  labSamples,
  labSamplesOf,
  labSampleStatusText,
  saveLabSample,
  settingLists,
  timeText,
  type LabSample,
} from '../../world'

const filePath = '/oms-api/frontapi/myorder/geneReport'

function orderWithTestKits(call: MemberCall) {
  const order = ownOrder(call, call.body.orderCode)
  if (!sentTestKitCountOf(order)) throw refuse('订单不存在')
  return order
}

/**
 * The id is the order code followed by the place, so place 2 of order A7 gives A72.
 */
const labSampleIdOf = ({ orderCode, place }: LabSample) => `${orderCode}${place}`
const labSampleRow = (sample: LabSample, origin: string): GeneSample => ({
  id: labSampleIdOf(sample),
  name: sample.name,
  code: sample.code,
  testTime: sample.takenAt,
  deliveryCompanyId: sample.carrierId,
  deliveryCompanyName: settingLists.EXPRESS_CONFIG[sample.carrierId],
  deliveryExpressNbr: sample.waybill,
  testingStatusStr: labSampleStatusText(sample),
  fileUrl: hasLabReport(sample) ? `${origin}${filePath}?code=${sample.fileCode}` : undefined,
})

function labSampleList(call: MemberCall): GeneSampleInfo {
  const order = orderWithTestKits(call)
  const saved = labSamplesOf(order)
  // The list has one entry for each kit sent. With three kits and one saved sample, the last two
  // entries hold only the required field, as spreading undefined adds nothing.
  return {
    titleInfo: '采样前30分钟请勿进食、饮水或刷牙；采样后请于48小时内寄回，报告约5天后出具。',
    list: Array.from({ length: sentTestKitCountOf(order) }, (_, index) => ({
      ...(saved[index] && labSampleRow(saved[index], call.origin)),
      required: 1,
    })),
  }
}

function addOrUpdateLabSample(call: MemberCall) {
  const order = orderWithTestKits(call)
  const { id, name: taker, code: kit } = call.body
  const saved = labSamplesOf(order)
  // A new sample has no id. If it is sent twice, it is recognised by the code of its kit and by the person's name.
  const existing = saved.find((sample) =>
    id ? labSampleIdOf(sample) === String(id) : sample.code === kit && sample.name === taker,
  )
  // An id must match a saved sample, and a new sample needs a free kit: with two kits sent and two
  // samples saved, a third is refused.
  if (!existing && (id || saved.length >= sentTestKitCountOf(order))) throw refuse('样本不存在')
  // The request overrides the stored row, so one with just the id and the waybill still passes the
  // checks of name, code and time below.
  const body: Call['body'] = { ...(existing && labSampleRow(existing, call.origin)), ...call.body }
  const { testTime, deliveryCompanyId } = body
  const trimmedField = (field: string) => String(body[field] ?? '').trim()
  const [name, code, waybill] = ['name', 'code', 'deliveryExpressNbr'].map(trimmedField)
  if (!name || !code) throw refuse('请填写采集人姓名和采集条码')
  if ([name, code, waybill].some(({ length }) => length > 20)) throw refuse('填写的内容过长')
  if (!testTime || testTime > timeText()) throw refuse('采集时间不能晚于当前时间')
  // The sample itself is left out, or saving it again with its own code would be refused.
  if (labSamples.some((other) => other !== existing && other.code === code)) throw refuse('该试剂盒码已被使用')
  // An unknown carrier isn't refused but stored as an empty id.
  const carrierId = settingLists.EXPRESS_CONFIG[deliveryCompanyId] ? String(deliveryCompanyId) : ''
  // An existing sample keeps its place, and so its id. A new one gets the next place: with one
  // saved, place 2.
  saveLabSample(order, existing?.place ?? saved.length + 1, {
    name,
    code,
    takenAt: String(testTime),
    carrierId,
    waybill,
  })
}

/**
 * Returns the report on a sample as a PDF to anybody who has its code. Phones open it in a viewer that doesn't know the
 * member's login.
 */
function labReport({ query }: Call) {
  const sample = labSamples.find(({ fileCode }) => fileCode === query.code)
  // A report that isn't ready is refused with the same text as an unknown code.
  if (!sample || !hasLabReport(sample)) throw refuse('报告不存在')
  const texts = [
    { text: '口腔菌群检测报告', x: 220, y: 48, size: 18 },
    { text: `受检人：${sample.name}`, x: 36, y: 84 },
    { text: `试剂盒码：${sample.code}`, x: 220, y: 84 },
    { text: `采集时间：${sample.takenAt}`, x: 36, y: 108 },
    { text: '菌群多样性　　良好', x: 36, y: 156 },
    { text: '有益菌占比　　正常', x: 36, y: 180 },
    { text: '龋齿相关菌　　偏低', x: 36, y: 204 },
    { text: '建议：保持早晚刷牙，每半年检查一次口腔。', x: 36, y: 252 },
    { text: `报告日期：${timeText(now()).slice(0, 10)}`, x: 400, y: 356 },
    { text: '演示报告，不作诊断依据', x: 36, y: 388, size: 9 },
  ]
  return new Response(drawPdf(texts, [124, 336]), { headers: { 'content-type': 'application/pdf' } })
}

export default defineServices({
  'POST /oms-api/frontapi/myorder/queryGeneInfoList': needsLogin(labSampleList),
  'POST /oms-api/frontapi/myorder/saveGeneInfo': needsLogin(addOrUpdateLabSample),
  [`GET ${filePath}` as const]: labReport,
})
