import { postWithRetry } from '@/utils/sending'
import { getList, getRecord, requireData, postRecord, postValue } from './requests'
import { getEntryTerms } from './common'
import { termsTypes } from './codes/member'
import type { CodeTexts } from './config'
import { type liveStatuses, defaultLiveReportReasons } from './codes/live'
import { ShareBizType } from './codes/share'
import type { CodeOf, Id } from './types'

/** Types of live streams. The page's header shows the `storeName` for `store`, and the `title` for any other type. */
export const liveTypes = { store: 1 } as const

/** Fields that a live stream and its recording have in common. */
export interface LiveShow {
  title: string
  coverImg?: string
  type: CodeOf<typeof liveTypes>
  storeName?: string
  /** Member id of the host. */
  userId: Id
  /** Picture of the host. */
  headerImg?: string
  /** Picture that the host has pinned to the screen. The app crops it to an upright format of 11:24. */
  pasterImg?: string
}

export interface LiveInfo extends LiveShow {
  status: CodeOf<typeof liveStatuses>
  /** Time at which the host paused the stream. 0 or missing if the stream isn't paused. */
  pauseTime?: number | string
  /** Nickname of the host. */
  nickname?: string
  /** Url of the video. Required as soon as the stream has started. */
  playAddress?: string
}

export interface LiveReplay extends LiveShow {
  /** Number of people who have watched the stream, including the host. */
  watchNum?: number
  productCount?: number
  /** Videos of the recording, in their order. Empty until the recording is ready. */
  replayAddresses?: { replayAddress: string }[]
}

export interface LiveFigures {
  /** Number of likes so far. */
  giveLikeNum?: number
  /** Number of people watching now, including the host. */
  watchNum?: number
}

/** A product sold in a live stream. Its price and stock come from `pricestock/list`. */
export interface LiveGoods {
  mpId: Id
  mpName: string
  pictureUrl?: string
}

/**
 * Leaves the id of the chosen store out of these requests. Only the requests for lists of live streams, in `live.ts`,
 * contain the store's id.
 */
const options = { noStoreId: true }

export const liveinfo = (data: { liveId: Id }) =>
  getRecord<LiveInfo>('/live-web/frontapi/livestream/live/info/get', data, options)
/** Returns the recording of a live stream that has ended. */
export const replayGet = (data: { liveId: Id }) =>
  getRecord<LiveReplay>('/live-web/frontapi/livestream/live/replay/get', data, options)
export const liveProductInfo = (data: { liveId: Id }) =>
  getList<LiveGoods>('/live-web/frontapi/livestream/liveproduct/info/list', data, options)
export const liveProductCount = (data: { liveId: Id }) =>
  getRecord<{ count?: number }>('/live-web/frontapi/livestream/liveproduct/count/get', data, options)
export const liveDataInfo = (data: { liveId: Id }) =>
  getRecord<LiveFigures>('/live-web/frontapi/livestream/livedata/info/get', data, options)
/**
 * Returns the signature with which the member logs in to the chat (`ChatRequest`). The app requests a new signature for
 * each connection, so each may expire soon.
 */
export const imSig = () =>
  getRecord<{ userId: Id; userSig: string }>('/live-web/frontapi/living/im/sig/get', {}, options).then(requireData)
/** Returns the retailer's notice, which live rooms and recordings show. */
export const liveNoticeGet = () => getEntryTerms({ entryType: termsTypes.liveNotice })

export interface LiveReport {
  liveId: Id
  /** Reason for the report: a key of the record that `loadLiveReportReasons` returns. */
  reportType: string
  remark?: string
  /** Urls of the pictures that the shopper has added. */
  pics?: string[]
}

/** Returns the reasons for reporting a live stream, by their keys. */
export const loadLiveReportReasons = async () => {
  const categorys = ['LIVE_REPORT_TYPE'] as const
  const { data } = await postRecord<Record<(typeof categorys)[number], CodeTexts>>(
    '/live-web/public/config/listMulti',
    { categorys },
    options,
  )
  return { data: data?.LIVE_REPORT_TYPE ?? defaultLiveReportReasons }
}
/**
 * Returns the QR code for a live room's poster as the base64 text of a picture, without the beginning of a data URL.
 * For the share code in the QR code, `share/param/get` has to return the room's id as `bizValue`.
 */
export const getQrImgBase64 = (data: { liveId: Id }) =>
  postValue<string>('/social-web/weixin/getQrImgBase64', {
    bizType: ShareBizType.live,
    page: 'pages/main/wx-share-page',
    ...data,
  })
/**
 * Reports a live stream. After a lost response, the app sends the same report again, and the service must count it
 * once.
 */
export const addReport = (data: LiveReport) =>
  postWithRetry('/live-web/frontapi/livestream/livereport/info/add', data, { noStoreId: true })
