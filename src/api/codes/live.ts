import type { CodeTexts } from '../config'

/** How far a live has come. Blocks of retailer-made pages label a higher one "立即观看", though it can't be entered. */
export const liveStatuses = { announced: 1, running: 2, ended: 3 } as const

/** Why a live can be reported, where the services name no reasons. What is sent is the number. */
export const reportReasons: CodeTexts = {
  1: '虚假宣传',
  2: '售卖假货',
  3: '低俗内容',
  4: '诱导站外交易',
  5: '侵犯权益',
  6: '其他',
}
