import qrcode from 'qrcode'
import type { ShareCodeInfo } from '@/api/common'
import type { ShareData } from '@/api/share'
import { posterPicture } from '../pictures/addresses'
import { refuse, services, type Call } from '../service'
import { goodsOf, shareOf, shares } from '../world'

const invitation = posterPicture({
  title: '来Lumeno逛逛',
  text: '新人注册领礼券',
  emojis: ['🎁', '🛍️', '🍓'],
  look: 'red',
  scene: 'rays',
})

function share({ body, member, origin }: Call): ShareData {
  const { code, bizType, bizValue } = shareOf(Number(body.type), String(body.bizValue ?? ''), member?.id)
  const product = bizType === 2 ? goodsOf(productIdOf(bizValue))?.product : undefined
  const picture = product?.pictures[0] ?? invitation
  return {
    shareTitle: product?.name ?? `${member?.nickname ?? '好友'}邀请你来Lumeno逛逛`,
    shareSummary: product?.sellingPoints.join('，') ?? '好物不贵，快来一起买',
    shareImage: picture,
    shareHref: `${origin}/?shareCode=${code}`,
    shareCode: code,
    posterImage: picture,
    url60x60: picture,
  }
}

/** A bare id, or a record with `mpId` as JSON text. */
function productIdOf(bizValue: string) {
  try {
    return JSON.parse(bizValue)?.mpId ?? bizValue
  } catch {
    return bizValue
  }
}

/** The pictures of mini-program codes come without their "data:" head. */
async function qrPicture({ body, member, origin }: Call) {
  const code = body.shareCode ?? shareOf(Number(body.bizType), String(body.bizValue ?? ''), member?.id).code
  const picture = await qrcode.toDataURL(`${origin}/?shareCode=${code}`, { margin: 1, width: 300 })
  return picture.split(',')[1]
}

export default services({
  'POST /social-web/frontapi/common/share/code/add': share,
  'GET /social-web/frontapi/common/share/param/get': ({ query }): ShareCodeInfo => {
    const found = shares.find(({ code }) => code === query.shareCode)
    if (!found) throw refuse('分享内容已失效')
    return { bizType: found.bizType, bizValue: found.bizValue, shareCode: found.code }
  },
  'POST /api/weixin/getQrImgBase64': qrPicture,
  'POST /social-web/weixin/getQrImgBase64': qrPicture,
})
