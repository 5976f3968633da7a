import { ShareBizType } from '@/api/codes/share'
import { getQrImgBase64 } from '@/api/distribution'
import { getQrImgBase64 as getLiveCode } from '@/api/live-room'
import type { Id } from '@/api/types'
import { readBase64 } from '@/utils/picture'

interface Wanted {
  /** The kind of thing that the code opens, and its id or record. */
  bizType: number
  bizValue: Id | object
  /** Of the mini program; by default it finds the thing's own page. */
  page?: string
  shareCode?: string
}

/** The code on a poster, as the address of its picture. */
export async function posterCode({ bizValue, page = 'pages/main/wx-share-page', ...wanted }: Wanted): Promise<string> {
  const text = typeof bizValue === 'object' ? JSON.stringify(bizValue) : String(bizValue)
  const isLive = wanted.bizType === ShareBizType.live
  const { data } = await (isLive ? getLiveCode({ liveId: text }) : getQrImgBase64({ bizValue: text, page, ...wanted }))
  // Whoever makes the codes may answer an error's text in the place of a picture.
  const { text: picture, kind } = readBase64(data ?? '')
  if (!kind) throw new Error('no code to draw')
  return `data:image/${kind};base64,${picture}`
}
