import type { CodeTexts } from '../config'

/**
 * States of a live stream. If a service sends a number above 3, blocks of retailer-made pages show the label "立即观看",
 * but the stream can't be opened.
 */
export const liveStatuses = { announced: 1, running: 2, ended: 3 } as const

/** Reasons for reporting a live stream, used if the service has no list of its own. The app sends the number. */
export const defaultLiveReportReasons: CodeTexts = {
  1: '虚假宣传',
  2: '售卖假货',
  3: '低俗内容',
  4: '诱导站外交易',
  5: '侵犯权益',
  6: '其他',
}
