import { backEndUrl } from '@/kit/back-end'

const env = import.meta.env

export const apiBaseUrl = backEndUrl
export const gameServerUrl: string = env.VITE_GAME_SERVER_URL || apiBaseUrl

export const paymentProviderMiniProgramId: string = env.VITE_PAYMENT_MINI_PROGRAM_ID ?? ''
/** Id of the payment provider's mini-program in Alipay, in which the shopper pays. */
export const alipayAppId: string = env.VITE_ALIPAY_APP_ID ?? ''

/** Ids by which the mobile carriers know the app. Members can then log in by the phone's own number. */
export const carrierAppIds: Record<string, string> = {
  ios: env.VITE_CARRIER_IOS_APP_ID ?? '',
  android: env.VITE_CARRIER_ANDROID_APP_ID ?? '',
}

/** Text that names the operator of the servers. Shown on the pages "手机号注册" and "关于我们". */
export const serverOperatorText: string = env.VITE_COMPUTING_CREDIT ?? ''

/** Number under which the shop is registered with the Chinese government. The page "关于我们" shows it. */
export const filingNumber: string = env.VITE_FILING_NUMBER ?? ''

/**
 * Address of the customer-service chat, which is another company's web page. Default: a page of the back end, such as
 * the sandbox's own chat.
 */
export const chatUrl: string = env.VITE_CHAT_URL || `${apiBaseUrl}chat-service/h5/chat`
/** Number by which the company that runs the chat knows the shop. */
export const chatTenant: string = env.VITE_CHAT_TENANT ?? ''

/** Place that is used for shoppers who haven't chosen any. It is the retailer's own address. */
export const defaultPosition = {
  address: '世纪大道100号',
  cityCode: 310100,
  cityName: '上海市',
  detailAddress: 'Lumeno大厦',
  latitude: 31.2347,
  longitude: 121.5076,
  provinceCode: 310000,
  provinceName: '上海市',
  regionCode: 310115,
  regionName: '浦东新区',
}

const FNS = {
  MESSAGE: true,
  MY_CONSULT: true,
  MY_QA: true,
  DISTRIBUTION: true,
  MEMBER_CODE: true,
  USER_BEHAVIOR_TRACK: true,
  KEFU: true,
  LANGUAGE: false,
  CONTACT_US: false,
  DISCOUNT_CODE: true,
  POPULARITY: false,
  CMS_API_COMMON: true,
  SEARCH_O2O_B2C_SHOW: true,
  WX_TAB_BAR: false,
}

/**
 * Design values of the app and of retailer-made pages. The pages may use all of them, even those that the app itself
 * doesn't use. Sizes without a unit are in rpx. "$--name" stands for the value of another entry.
 */
const css: Record<string, string> = {
  '--primary-c': '#FF0000',
  '--info-c': '#FF7F4E',
  '--warning-c': '#D98E0F',
  '--success-c': '#04B854',
  '--danger-c': '#FA5051',
  '--primary-light-c': '#FFE5E5',
  '--success-light-c': '#ECFCF3',
  '--warning-light-c': '#FFF7E9',
  '--danger-light-c': '#FEEDED',
  '--white-c': 'rgb(255, 255, 255)',

  '--font-primary-c': '#262626',
  '--font-regular-c': '#666666',
  '--font-secondary-c': '#999999',
  '--font-placeholder-c': '#cccccc',
  '--bg-body-c': '#f5f5f5',
  '--bg-content-c': '#fff',
  '--bg-title-c': '#f9f9f9',
  '--line-base-c': '#eee',
  '--line-light-c': '#D9D9D9',
  '--line-dark-c': '#ccc',

  '--primary-start-c': '#FF0000',
  '--primary-end-c': '#FF774D',
  '--info-start-c': '#FEA500',
  '--info-end-c': '#FFBC00',
  '--hermes-c': '#F02020',
  '--hermes-light-c': '#FDE8E8',
  '--hermes-start-c': '#FE702C',
  '--hermes-end-c': '#FF3B4A',
  '--freight-c': '#004EE0',
  '--freight-light-c': '#E5EDFB',
  '--freight-start-c': '#3FBCFA',
  '--freight-end-c': '#236DF8',

  '--font-xl-fz': '36',
  '--font-lg-fz': '32',
  '--font-md-fz': '28',
  '--font-sm-fz': '24',
  '--font-xs-fz': '20',
  '--font-lh': '1.5',

  '--card-style': 'card',
  '--card-ml': '24',
  '--card-mr': '24',
  '--card-mt': '16',
  '--card-mb': '16',
  '--card-bdrs': '8', // only for retailer-made pages; the app's own cards use `--card-radius` in `app.css`

  '--btn-primary-c': '#fff',
  // The app's own buttons use `--main-ground` in `app.css`.
  '--btn-primary-bgc': 'linear-gradient(135deg, $--primary-c 0%, $--primary-end-c 100%)',
  '--btn-info-bgc': 'linear-gradient(90deg, $--info-start-c 0%, $--info-end-c 100%)',
  '--btn-warning-bgc': '$--warning-c',
  '--btn-success-bgc': '$--success-c',
  '--btn-danger-bgc': '$--danger-c',
  '--btn-xl-h': '88rpx',
  '--btn-xl-bdrd': '12rpx',
  '--btn-xl-p': '0 26rpx',
  '--btn-lg-h': '72rpx',
  '--btn-lg-bdrd': '8rpx',
  '--btn-lg-p': '0 24rpx',
  '--btn-md-h': '56rpx',
  '--btn-md-bdrd': '6rpx',
  '--btn-md-p': '0 24rpx',
  '--btn-sm-h': '48rpx',
  '--btn-sm-bdrd': '6rpx',
  '--btn-sm-p': '0 24rpx',
  '--btn-xs-h': '40rpx',
  '--btn-xs-bdrd': '4rpx',
  '--btn-xs-p': '0 16rpx',
  '--btn-round-bdrd': '48rpx',

  '--price-fz': '48',
  '--dialog-w': '640',
  '--dialog-bdrd': '8',
  '--dialog-style': 'line',
  '--dialog-title-c': '#262626',
  '--dialog-content-c': '#666666',
  '--dialog-btn-primary-c': '#e76a60',
  '--dialog-btn-default-c': '#999999',
  '--popup-bdtlrs': '8',
  '--popup-bdtrrs': '8',
  '--popup-title-c': '#262626',
  '--popup-title-fz': '28',
  '--popup-title-ta': 'center',

  '--search-style': 'fill',
  '--search-h': '60',
  '--search-bgc': '#f4f4f4',
  '--search-bdrd': '8',
  '--search-text-ta': 'center',
  '--cell-h': '88',
  '--cell-line-style': 'center',
  '--cell-mt': '8',
  '--cell-mb': '8',
  '--cell-fz': '28',
  '--tag-h': '56',
  '--tag-bdrd': '8',
  '--tag-bdc': '#f4f4f4',
  '--tag-c': '#262626',
  '--tag-active-bgc': '#fff5f5',
  '--tag-active-c': '#ff0000',
  '--tag-mr': '8',
  '--tag-mb': '8',
  '--tab-h': '80',
  '--tab-fz': '28',
  '--tab-active-c': '#262626',
  '--tab-c': '#666666',
  '--tab-active-bdc': '#ff0000',

  '--icon-shopping': 'url("/icon.svg")',
  'u-type-primary': '$--primary-c',
}

const toJson = (text = '') => JSON.stringify(text)

export const settings = {
  COMMIT: {
    COMMIT_ID: toJson(env.VITE_COMMIT_ID),
    CURRENT_BRANCH: toJson(env.VITE_COMMIT_BRANCH),
    COMMIT_DETAIL: toJson(env.VITE_COMMIT_DETAIL),
    BUILD_TIME: toJson(env.VITE_BUILD_TIME),
  },
  FNS,
  css,
  /** Id of the app in WeChat. */
  appid: (env.VITE_WECHAT_APP_ID ?? '') as string,
  /** Id of the retailer's mini-program in WeChat. */
  appletAppId: (env.VITE_WECHAT_MINI_PROGRAM_ID ?? '') as string,
}
