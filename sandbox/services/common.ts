import qrcode from 'qrcode'
import type { ShareCodeInfo } from '@/api/common'
import type { ShareData } from '@/api/share'
import type { AppInfo } from '@/api/types'
import { refuse, services, type Call } from '../service'
import { saveDataUrl, saveUpload } from '../uploads'
import { goodsOf, regions, regionsUnder, settingLists, settingTexts, shareOf, shares, type Region } from '../world'
import { posterPicture } from '../pictures/addresses'

const textOf = ({ query }: Call) => settingTexts[query.key] ?? ''
const upload = ({ body }: Call) => saveUpload(body.file)

const city = ({ code, name }: Region) => ({ areaCode: code, areaName: name })
const hotCities = [310100, 110100, 440100, 440300, 330100, 510100, 320100, 420100, 500100]

/** Areas that a province runs itself belong to no city, and where the map knows no place nothing can be delivered. */
const cities = regions.filter(({ level, name, points }) => level === 2 && points.length && !/直辖|^县$/.test(name))

function citiesByInitial() {
  const initials = [...new Set(cities.map(({ abbreviation }) => abbreviation))].toSorted()
  return initials.map((initials) => ({
    initials,
    infoVOList: cities.filter(({ abbreviation }) => abbreviation === initials).map(city),
  }))
}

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
  'GET /membra-web/frontapi/common/appinfo/get': (): AppInfo => ({
    domainMode: 1,
    sobotSwitch: true,
    platform: 'BCO',
    channelCodes: ['110001', '110003'],
    orderCreateSync: false,
    defaultLocation: { cityCode: 310100 },
    h5Config: { gameDomain: 'games.lumeno.example' },
    liveConfig: { sdkAppId: 0 },
  }),

  'GET /membra-web/public/page/getStringValue': textOf,
  'GET /api/membra-web/public/page/getStringValue': textOf,
  'GET /membra-web/public/config/list': ({ query }) => settingLists[query.category] ?? {},
  'POST /membra-web/public/config/listMulti': ({ body }) =>
    Object.fromEntries([body.categorys].flat().map((category) => [category, settingLists[category] ?? {}])),

  'GET /social-web/frontapi/common/location/children/list': ({ query }) =>
    regionsUnder(query.parentCode).map(({ code, name, abbreviation, level }) => ({ code, name, abbreviation, level })),
  'GET /social-web/frontapi/common/location/list': () => ({
    hotCityList: cities.filter(({ code }) => hotCities.includes(code)).map(city),
    initialsAreaVOList: citiesByInitial(),
  }),

  'POST /social-web/frontapi/common/share/code/add': share,
  'GET /social-web/frontapi/common/share/param/get': ({ query }): ShareCodeInfo => {
    const found = shares.find(({ code }) => code === query.shareCode)
    if (!found) throw refuse('分享内容已失效')
    return { bizType: found.bizType, bizValue: found.bizValue, shareCode: found.code }
  },
  'POST /api/weixin/getQrImgBase64': qrPicture,
  'POST /social-web/weixin/getQrImgBase64': qrPicture,

  'POST /api/frontapi/common/file/add': upload,
  'POST /social-web/frontapi/common/file/add': upload,
  'POST /api/frontapi/common/file/string/add': ({ body }) => saveDataUrl(body.file),

  'POST /api/data-bus/userBehavior/track.do': () => undefined,
})
