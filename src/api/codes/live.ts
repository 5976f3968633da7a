import type { CodeTexts } from '../config'

/**
 * States of a live stream. Blocks of retailer-made pages label a stream with a higher number "立即观看", though it can't be
 * opened.
 */
export const liveStatuses = { announced: 1, running: 2, ended: 3 } as const

/** Reasons for reporting a live stream, used if the service has none. The app sends the number. */
export const reportReasons: CodeTexts = {
  1: '虚假宣传',
  2: '售卖假货',
  3: '低俗内容',
  4: '诱导站外交易',
  5: '侵犯权益',
  6: '其他',
}
