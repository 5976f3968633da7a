import type { ReviewRow } from '@/api/comment-center'
import { parseServerTime } from '@/utils/server-time'

/** Returns the attributes of a product as text, such as "颜色:红,尺码:L". */
export const attributesText = ({ attributes }: Pick<ReviewRow, 'attributes'>) =>
  (attributes ?? []).map(({ name, value }) => [name, value].filter(Boolean).join(':')).join()

const day = 24 * 60 * 60 * 1000

/** Returns how many whole days after the review its follow-up was written, as text such as "3天后追评". */
export function followUpText(createTime: string | undefined, addTime: string) {
  const days = Math.floor((parseServerTime(addTime) - parseServerTime(createTime)) / day)
  return days > 0 ? `${days}天后追评` : '当天追评'
}
