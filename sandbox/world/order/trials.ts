import { HermesType, trialResults, trialReportStatuses } from '@/api/codes/promotion'
import type { CodeOf } from '@/api/types'
import { products } from '../goods/goods'
import { nameAndPictureOf } from '../member/members'
import { campaigns } from '../promotion/campaigns'
import { day, now } from '../tools/clock'
import { seededPick } from '../tools/seeded-random'
import { table } from '../tools/table'
import { isTrialOrder, orderStatus, ordersOf, type Order } from './orders'

/**
 * Returns the result of an application for a trial, in which some members win a product to test. Applications are
 * stored as orders.
 */
export function trialResultOf({ status, drawnAt }: Order) {
  if (status === orderStatus.cancelled) return drawnAt ? trialResults.lost : trialResults.cancelled
  return drawnAt ? trialResults.won : trialResults.notDrawn
}

/**
 * Returns the member's applications for trials, including cancelled ones. An application that is still waiting for its
 * payment doesn't count.
 */
export const trialApplicationsOf = (memberId: number) =>
  ordersOf(memberId).filter((order) => isTrialOrder(order) && (order.paidAt || order.status === orderStatus.cancelled))

export interface TrialReport {
  id: number
  /** Member id of the author. Missing for invented authors. */
  memberId?: number
  /** Number of an invented author. */
  buyer?: number
  orderCode?: string
  productId: number
  text: string
  pictures: string[]
  video?: string
  writtenAt: number
  /**
   * Result of the staff's check: one of `trialReportStatuses`. Until the report is approved, only its author can read
   * it.
   */
  status: CodeOf<typeof trialReportStatuses>
}

const sentences = [
  '收到的时候包装很完整，打开就能闻到淡淡的香味，做工比想象中细致很多。连续用了一个星期，没有任何不舒服的地方，家里人也都很喜欢。',
  '以前一直在犹豫要不要买，这次能先试用真的很好。上手很简单，不用看说明书就会用，放在家里也不占地方，颜值很高。',
  '试用了十天左右，说说真实感受：质量对得起价格，细节处理得不错。唯一的小建议是说明书的字可以再大一些，老人看起来有点吃力。',
]

const demoTrialReports = (): TrialReport[] =>
  campaigns
    .filter(({ type }) => type === HermesType.trial)
    .slice(0, 14)
    .map(({ productId }, index) => {
      const { pictures } = products.find(({ id }) => id === productId)!
      return {
        id: index + 1,
        buyer: 90_000 + index * 7,
        productId,
        text: `${seededPick(sentences, 'report', index)}${seededPick(sentences, 'more', index)}`,
        pictures: pictures.slice(0, 1 + (index % 3)),
        writtenAt: now() - (index + 1) * day,
        status: trialReportStatuses.approved,
      }
    })

export const trialReports = table<TrialReport>('trial-reports', demoTrialReports)

export const trialReportOfOrder = (code: string) => trialReports.find(({ orderCode }) => orderCode === code)

export const trialReportAuthorOf = ({ buyer, memberId }: TrialReport) => nameAndPictureOf(memberId ?? buyer!)
