import { ShareBizType } from '@/api/codes/share'
import { getQrImgBase64 } from '@/api/distribution'
import { getQrImgBase64 as getLiveCode } from '@/api/live-room'
import type { Id } from '@/api/types'
import { parseBase64Picture } from '@/utils/picture'

interface PosterCodeOptions {
  /** Kind of the thing that the code opens, from `ShareBizType`. */
  bizType: number
  /** Id of the thing that the code opens. Some kinds need a record instead. */
  bizValue: Id | object
  /** Path of the page that the code opens, in the retailer's mini-program or after a scan by this app. */
  page?: string
  shareCode?: string
}

/** Returns the code for a poster, as a picture in a data URL. */
export async function loadPosterCode({
  bizValue,
  page = 'pages/main/wx-share-page',
  ...wanted
}: PosterCodeOptions): Promise<string> {
  const text = typeof bizValue === 'object' ? JSON.stringify(bizValue) : String(bizValue)
  const isLive = wanted.bizType === ShareBizType.live
  const { data } = await (isLive ? getLiveCode({ liveId: text }) : getQrImgBase64({ bizValue: text, page, ...wanted }))
  // If the service fails, it may send an error message as text in place of the picture.
  const { text: picture, kind } = parseBase64Picture(data ?? '')
  if (!kind) throw new Error('no code to draw')
  return `data:image/${kind};base64,${picture}`
}
