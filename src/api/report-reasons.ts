import type { CodeTexts } from './config'

/** Why a live can be reported, where the services name no reasons. What is sent is the number. */
export const reportReasons: CodeTexts = {
  1: '虚假宣传',
  2: '售卖假货',
  3: '低俗内容',
  4: '诱导站外交易',
  5: '侵犯权益',
  6: '其他',
}
