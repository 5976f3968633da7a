import type { CmsLink } from '@/api/cms'
import { showToast } from '@/kit/feedback'
import { router, type Query } from '@/kit/pages'
import { storage } from '@/kit/storage'
import { minCache } from '@/utils/min-cache'
import { minRequest } from '@/utils/request/min-request'
import { navTo, navToWebView } from './nav-helper'

/** The pages that the retailer links to by their label. */
export const cmsNamedPages = [
  { label: '首页', path: '/pages/main/index' },
  { label: '个人中心', path: '/pages/main/mine' },
  { label: '购物车', path: '/pages/main/cart' },
  { label: '分类', path: '/pages/main/category' },
  { label: '消息', path: '/pages/news/news-center' },
  { label: '登录', path: '/pages/user/login' },
  { label: '社区', path: '/pages/main/community' },
  { label: '商家入驻', path: '/pages/my-cooperate/index' },
  { label: '社区团购', path: '/pages/community-groupon/list' },
  { label: '积分商城首页', path: '/pages/example/integral-mall' },
  { label: '我的订单', path: '/pages/my-order/list' },
  { label: '我的钱包', path: '/pages/my-wallet/index' },
  { label: '门店导购', path: '/pages/my-store-guide/index' },
  { label: '我的团', path: '/pages/hermes/my-collage' },
  { label: '我的抽奖', path: '/pages/activity/my-prize' },
  { label: '我的砍价', path: '/pages/hermes/my-bargain' },
  { label: '地址管理', path: '/pages/my-address/index' },
  { label: '我的咨询', path: '/pages/my-consult/list' },
  { label: '我的问答', path: '/pages/my-qa/list' },
  { label: '我的评价', path: '/pages/my-comment/center' },
  { label: '发票中心', path: '/pages/my-invoice/index' },
  { label: '我的优惠码', path: '/pages/my-discount-code/index' },
  { label: '试用活动报告页', path: '/pages/hermes/trial-report' },
  { label: '我的试用', path: '/pages/hermes/my-trial' },
  { label: '拼团页', path: '/pages/hermes/collage' },
  { label: '砍价页', path: '/pages/hermes/bargain' },
  { label: '礼品卡', path: '/pages/my-gift-card/index' },
  { label: '提货卡', path: '/pages/my-picking-card/index' },
  { label: '秒杀页', path: '/pages/hermes/seckill' },
  { label: '试用页', path: '/pages/hermes/trial' },
  { label: '邀请送礼', path: '' },
  { label: '签到', path: '/pages/my-sign/index' },
  { label: '直播广场', path: '/pages/live/area' },
  { label: '动画', path: '/pages/live/animation' },
  { label: '积分商城分类', path: '/pages/example/integral-category' },
  { label: '店铺首页', path: '/pages/store/index' },
  { label: '店铺分类', path: '/pages/store/category' },
  { label: '客服', path: '/pages/my-sobot/index' },
  { label: '店铺全部商品列表', path: '/pages/store/product' },
  { label: '商品收藏', path: '/pages/product/collection' },
  { label: '店铺收藏', path: '/pages/store/collection' },
  { label: '浏览足迹', path: '/pages/my-footprint/index' },
  { label: '我喜欢的', path: '/pages/post/collection' },
  { label: '定位', path: '/pages/position/index' },
  { label: '领券中心', path: '/pages/coupon/center' },
  { label: '通用', path: '/pages/common/index' },
  { label: '消息推送设置', path: '/pages/my-push/index' },
  { label: '账号日志', path: '/pages/my-log/index' },
  { label: '账号申诉', path: '/pages/user/account-appeal' },
  { label: '我的档案', path: '/pages/my-profile/index' },
]

const drawPages = ['activity/lucky-turntable', 'activity/golden-eggs', 'activity/shake-it', 'activity/scratch-card']
const gamePages = ['pages/orchard/game', 'pages/chicken/game']
const pointsMall = 3
const pointsSearch = 18

const sayUnbuilt = () => showToast({ title: '页面正在开发中...', icon: 'none' })
const appInfo = () => minCache.get('appInfo')

/** Opens what a link of a retailer-made page leads to. */
export function cmsLinkJump(link?: Partial<CmsLink>, extra: Query = {}): void {
  if (!link || !Object.keys(link).length) return
  const { type } = link
  const data = link.data ?? ''
  const ref = link.ref?.[0]
  const mall = Number(link.pageType) === pointsMall ? { pageType: pointsSearch } : {}
  switch (Number(type)) {
    case 1:
      return void openAddress(data).catch((error) => console.error('cmsLinkJump', error))
    case 2:
      return navTo('/pages/product/detail', { mpId: ref?.mpId, ...mall })
    case 3:
      return navTo('/pages/search/result', { keyword: data, ...mall })
    case 4:
      return openNamedPage(data, extra)
    case 5:
      return navTo('/pages/search/result', { navCategoryIds: ref?.id, pageType: 8, ...mall })
    case 6:
      return openContent(ref)
    default:
      showToast({ title: '系统开小差了', icon: 'none' })
  }
}

async function openAddress(address: string) {
  if (!address) return
  const draw = drawPages.find((page) => address.includes(page))
  if (draw) {
    const query = new URLSearchParams(address.split('?')[1])
    return navTo(`/pages/${draw}`, { hermesId: query.get('hermesId') ?? '' })
  }
  const game = gamePages.find((page) => address.includes(page))
  if (game) return void router.push({ path: `/${game}`, given: { token: await getGameToken() } })
  if (isGameHost(address)) return navToWebView(address, { token: await getGameToken() })
  navToWebView(address)
}

async function getGameToken() {
  const { data } = await minRequest.get<string>('/membra-web/frontapi/game/getTokenByUserId')
  return data
}

/** The token logs the member in: an address that only mentions the game's host must not get it. */
function isGameHost(address: string) {
  const domain = appInfo()?.h5Config?.gameDomain
  return !!domain && hostOf(address) === hostOf(domain.includes('//') ? domain : `https://${domain}`)
}

const hostOf = (address: string) => (URL.canParse(address) ? new URL(address).host : undefined)

function openNamedPage(label: string, extra: Query) {
  const page = cmsNamedPages.find((row) => row.label === label)
  if (!page) return sayUnbuilt()
  if (!page.path.startsWith('/pages/store')) return navTo(page.path, { ...page, ...extra })
  if (appInfo()?.domainMode === 2) return
  navTo(page.path, { ...page, storeId: storage.get('storeId'), ...extra })
}

function openContent(content?: NonNullable<CmsLink['ref']>[number]) {
  const { type, id } = content ?? {}
  if (type === 8) return navTo('/pages/community/message-detail', { id })
  if (type === 2 || type === 12) return navTo('/pages/example/marketing', { id, type })
  sayUnbuilt()
}
