import qrcode from 'qrcode'
import type { ShareCodeInfo } from '@/api/common'
import type { ShareData } from '@/api/share'
import { posterPicture } from '../pictures/addresses'
import { refuse, services, type Call } from '../service'
import { activities, bargains, buyingGroups, campaignOf, goodsOf, shareOf, shares } from '../world'

const invitation = posterPicture({
  title: '来Lumeno逛逛',
  text: '新人注册领礼券',
  emojis: ['🎁', '🛍️', '🍓'],
  look: 'red',
  scene: 'rays',
})

/** The titles of some links; a product follows where they have one. */
const titles: Record<number, string> = {
  53: '我下了一单，帮我助力领好礼',
  57: '快来和我一起拼团吧',
  58: '帮我砍一刀，底价就能带走',
  59: '一起来参加活动吧',
  61: '天天拼团，约上好友更便宜',
  62: '天天砍价，砍到底价拿走',
  63: '限时秒杀，先到先得',
  64: '好物免费试用',
  65: '大转盘，转出好礼',
  66: '砸金蛋，砸出好礼',
  67: '摇一摇，摇出好礼',
  70: '我买到了好东西，也送你一份好礼',
  71: '我的咨询',
  72: '我的咨询',
  73: '我的问答',
  74: '帮我看看这个问题',
  75: '大家都在咨询',
  76: '这个问题很有用',
  77: '问问买过的人',
  78: '买过的人这样说',
  79: '刮刮卡，刮出好礼',
}
const ofProduct = new Set([2, 57, 58, 75, 76, 77, 78])

/** A link must know the promotion, too: it is counted before its page has loaded anything. */
function valueOf(type: number, value: string) {
  const group = type === 57 && buyingGroups.find(({ code }) => code === value)
  if (group) return JSON.stringify({ groupBuyCode: value, hermesId: group.campaignId })
  const bargain = type === 58 && bargains.find(({ id }) => id === Number(value))
  return bargain ? JSON.stringify({ bargainOrderId: bargain.id, hermesId: bargain.campaignId }) : value
}

function share({ body, member, origin }: Call): ShareData {
  const type = Number(body.type)
  const { code, bizType, bizValue } = shareOf(type, valueOf(type, String(body.bizValue ?? '')), member?.id)
  const product = ofProduct.has(bizType) ? goodsOf(productIdOf(bizValue))?.product : undefined
  const event = bizType === 59 ? activities.find(({ id }) => id === Number(bizValue)) : undefined
  const picture = product?.pictures[0] ?? event?.picture ?? invitation
  const about = [titles[bizType], product?.name ?? event?.name].filter(Boolean).join('：')
  return {
    shareTitle: about || `${member?.nickname ?? '好友'}邀请你来Lumeno逛逛`,
    shareSummary: product?.sellingPoints.join('，') ?? '好物不贵，快来一起买',
    shareImage: picture,
    shareHref: `${origin}/?shareCode=${code}`,
    shareCode: code,
    posterImage: picture,
    url60x60: picture,
  }
}

/** A bare id, or a record as JSON text that names the product or its campaign. */
function productIdOf(bizValue: string) {
  try {
    const { mpId, hermesId } = JSON.parse(bizValue)
    return mpId ?? campaignOf(hermesId)?.productId ?? bizValue
  } catch {
    return bizValue
  }
}

/** Codes of kind 3 open the page that they name; what they stand for is that page's query. */
function qrTarget({ body, member, origin }: Call) {
  const bizValue = String(body.bizValue ?? '')
  if (Number(body.bizType) === 3 && !body.shareCode)
    return pageAddress(origin, String(body.page), Object.entries(JSON.parse(bizValue)))
  return `${origin}/?shareCode=${body.shareCode ?? shareOf(Number(body.bizType), bizValue, member?.id).code}`
}

function pageAddress(origin: string, page: string, fields: Iterable<[string, unknown]>) {
  const known = [...fields].filter(([, value]) => value).map(([name, value]) => [name, String(value)])
  return `${origin}/#/${page}?${new URLSearchParams(known)}`
}

/** The pictures of mini-program codes come without their "data:" head. */
async function qrPicture(call: Call) {
  const picture = await qrcode.toDataURL(qrTarget(call), { margin: 1, width: 300 })
  return picture.split(',')[1]
}

export default services({
  'POST /social-web/frontapi/common/share/code/add': share,
  'GET /social-web/frontapi/common/share/param/get': ({ query }): ShareCodeInfo => {
    const found = shares.find(({ code }) => code === query.shareCode)
    if (!found) throw refuse('分享内容已失效')
    return { bizType: found.bizType, bizValue: found.bizValue, shareCode: found.code }
  },
  'POST /social-web/frontapi/weixin/generate/shareUrlLink': ({ body, origin }) =>
    pageAddress(origin, String(body.path), new URLSearchParams(body.query)),
  'POST /api/weixin/getQrImgBase64': qrPicture,
  'POST /social-web/weixin/getQrImgBase64': qrPicture,
})
