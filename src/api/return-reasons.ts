import type { CodeTexts } from './config'
import { returnTypes } from './return-codes'

/** Why goods go back, where no `RETURN_REASON_` of `CodeLists` is answered. What is sent is the number. */
export const returnReasons: Record<number, CodeTexts> = {
  [returnTypes.refundUnsent]: { 1: '不想要了', 2: '商品缺货', 3: '与商家协商一致', 4: '其他' },
  [returnTypes.refundSent]: { 1: '商品破损', 2: '少件漏发', 3: '与描述不符', 4: '其他' },
  [returnTypes.giveBack]: { 1: '尺码不合适', 2: '质量问题', 3: '七天无理由', 4: '其他' },
  [returnTypes.exchange]: { 1: '尺码换货', 2: '颜色换货', 3: '质量问题', 4: '其他' },
}
