import { postAgain } from '@/utils/sending'
import { getList, getRecord, orFail, postRecord, postValue } from './ask'
import { getEntryTerms } from './common'
import { termsTypes } from './codes/member'
import type { CodeTexts } from './config'
import { type liveStatuses, reportReasons } from './codes/live'
import { ShareBizType } from './codes/share'
import type { CodeOf, Id } from './types'

/** A store's goes by the `storeName`, any other by its title. */
export const liveTypes = { store: 1 } as const

/** One broadcast: what its room and its replay have in common. */
export interface LiveShow {
  title: string
  coverImg?: string
  type: CodeOf<typeof liveTypes>
  storeName?: string
  /** The host, a member, and their picture. */
  userId: Id
  headerImg?: string
  /** A picture that the host has pinned to the screen, upright: it is cut to 11:24. */
  pasterImg?: string
}

export interface LiveInfo extends LiveShow {
  status: CodeOf<typeof liveStatuses>
  /** Since when the host has interrupted it; 0 or nothing while it goes on. */
  pauseTime?: number | string
  /** The host's. */
  nickname?: string
  /** The stream, needed as soon as it runs. */
  playAddress?: string
}

export interface LiveReplay extends LiveShow {
  /** How many have watched it, with the host. */
  watchNum?: number
  productCount?: number
  /** Its films, in their order; none while they are being made. */
  replayAddresses?: { replayAddress: string }[]
}

export interface LiveFigures {
  /** All likes so far. */
  giveLikeNum?: number
  /** How many watch now, with the host. */
  watchNum?: number
}

/** What is sold in it. Prices and stock come from `pricestock/list`. */
export interface LiveGoods {
  mpId: Id
  mpName: string
  pictureUrl?: string
}

/** A room is the whole mall's. Why there is nothing to see, or to say, it tells in its place. */
const options = { noStoreId: true }

export const liveinfo = (data: { liveId: Id }) =>
  getRecord<LiveInfo>('/live-web/frontapi/livestream/live/info/get', data, options)
/** What an ended one was. */
export const replayGet = (data: { liveId: Id }) =>
  getRecord<LiveReplay>('/live-web/frontapi/livestream/live/replay/get', data, options)
export const liveProductInfo = (data: { liveId: Id }) =>
  getList<LiveGoods>('/live-web/frontapi/livestream/liveproduct/info/list', data, options)
export const liveProductCount = (data: { liveId: Id }) =>
  getRecord<{ count?: number }>('/live-web/frontapi/livestream/liveproduct/count/get', data, options)
export const liveDataInfo = (data: { liveId: Id }) =>
  getRecord<LiveFigures>('/live-web/frontapi/livestream/livedata/info/get', data, options)
/** The member's way into the chat (`ChatOrder`), for a short time. */
export const imSig = () =>
  getRecord<{ userId: Id; userSig: string }>('/live-web/frontapi/living/im/sig/get', {}, options).then(orFail)
/** The retailer's words to everybody who watches. */
export const liveNoticeGet = () => getEntryTerms({ entryType: termsTypes.liveNotice })

export interface LiveReport {
  liveId: Id
  /** A key of `liveReportTypes`. */
  reportType: string
  remark?: string
  /** Addresses of pictures. */
  pics?: string[]
}

/** The reasons for which a live can be reported, by key. */
export const liveReportTypes = async () => {
  const categorys = ['LIVE_REPORT_TYPE'] as const
  const { data } = await postRecord<Record<(typeof categorys)[number], CodeTexts>>(
    '/live-web/public/config/listMulti',
    { categorys },
    options,
  )
  return { data: data?.LIVE_REPORT_TYPE ?? reportReasons }
}
/**
 * The code on a room's poster: a GIF as base64 text, without the head of a data URL. It opens the room, whose id
 * `share/param/get` answers as the `bizValue`.
 */
export const getQrImgBase64 = (data: { liveId: Id }) =>
  postValue<string>('/social-web/weixin/getQrImgBase64', {
    bizType: ShareBizType.live,
    page: 'pages/main/wx-share-page',
    ...data,
  })
/** The same one again counts once. */
export const addReport = (data: LiveReport) =>
  postAgain('/live-web/frontapi/livestream/livereport/info/add', data, { noStoreId: true })
