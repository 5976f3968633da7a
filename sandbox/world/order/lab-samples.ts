import { randomBytes } from 'node:crypto'
import { goodsKinds } from '@/api/codes/product'
import { productByName, productAndSkuById } from '../goods/goods'
import { day, now, timeText } from '../tools/clock'
import { total } from '../tools/money'
import { table } from '../tools/table'
import { subOrderOfLine } from './sub-orders'
import { orders, type Order } from './orders'

/** Sample that a buyer takes with a test kit, and that a laboratory examines. */
export interface LabSample {
  orderCode: string
  /** Number of the sample within its order, from 1. */
  place: number
  name: string
  /** Code on the test kit. */
  code: string
  takenAt: string
  carrierId: string
  waybill: string
  sentAt?: number
  /**
   * Time at which the staff has attached the report. Without it, the report is ready five days after the sample was
   * sent.
   */
  reportedAt?: number
  /** Random code in the URL of the report. Everybody who has the code can open the report. */
  fileCode: string
}

const newFileCode = () => randomBytes(12).toString('hex')

/** Creates the demo member's sample, which was examined. The order has a second kit, which is still unused. */
function demoLabSamples(): LabSample[] {
  const kit = productByName('口腔菌群检测套装').id
  const order = orders.find(({ lines }) => lines.some(({ productId }) => productId === kit))
  if (!order) return []
  const takenAt = timeText(now() - 7 * day)
  const parcel = { carrierId: '1', waybill: '7261094458213', sentAt: now() - 6 * day }
  return [
    { ...parcel, orderCode: order.code, place: 1, name: '小满', code: 'KQ20260418', takenAt, fileCode: newFileCode() },
  ]
}

export const labSamples = table<LabSample>('samples', demoLabSamples)

/** Returns the number of kits in an order line. "2人份" means two kits in each piece. */
const testKitCountOf = ({ options, num }: Order['lines'][number]) => num * (Number(/(\d+)人份/.exec(options)?.[1]) || 1)

export function sentTestKitCountOf(order: Order) {
  const kits = order.lines.filter(
    (line) =>
      subOrderOfLine(order, line).sentAt && productAndSkuById(line.productId)?.product.kind === goodsKinds.testKit,
  )
  return total(kits.map(testKitCountOf))
}

export const labSamplesOf = ({ code }: Order) => labSamples.filter(({ orderCode }) => orderCode === code)
export const isLabSampleComplete = ({ name, code, carrierId, waybill }: LabSample) =>
  !!(name && code && carrierId && waybill)
export const hasLabReport = ({ sentAt, reportedAt }: LabSample) =>
  !!sentAt && now() >= Math.min(reportedAt ?? Infinity, sentAt + 5 * day)

export function labSampleStatusText(sample: LabSample) {
  if (!sample.sentAt) return '已采样'
  if (hasLabReport(sample)) return '已检测'
  return now() < sample.sentAt + day ? '已寄出' : '检测中'
}

/**
 * Saves the data of a sample. The name and the kit's code can't be changed afterwards. Saving a complete sample again
 * changes nothing.
 */
export function saveLabSample(
  order: Order,
  number: number,
  fields: Omit<LabSample, 'orderCode' | 'place' | 'fileCode'>,
) {
  let sample = labSamplesOf(order).find((sample) => sample.place === number)
  if (!sample) {
    sample = { ...fields, orderCode: order.code, place: number, fileCode: newFileCode() }
    labSamples.push(sample)
  }
  const { name, code } = sample
  if (!isLabSampleComplete(sample)) Object.assign(sample, fields, { name, code })
  if (isLabSampleComplete(sample)) sample.sentAt ??= now()
}
