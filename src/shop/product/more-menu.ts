import type { PopoverItem } from '@/components/layer/mPopover.vue'
import type { PageName } from '@/kit/pages'

/**
 * Returns the items of the "more" menu in navigation bars. "分享" opens no page, so that each page handles it itself.
 * `followedPage` is the page behind "我的关注".
 */
export const moreMenuItems = (followedPage: PageName = 'CommunityFollow'): PopoverItem[] => [
  { name: '消息', icon: 'message', to: { name: 'MyNewsCenter' } },
  { name: '首页', icon: 'home', to: { name: 'Index' } },
  { name: '搜索', icon: 'search', to: { name: 'Search' } },
  { name: '购物车', icon: 'cart', to: { name: 'Cart' } },
  { name: '我的收藏', icon: 'Collection', to: { name: 'ProductCollection' } },
  { name: '我的关注', icon: 'follow', to: { name: followedPage } },
  { name: '浏览足迹', icon: 'footmark', to: { name: 'MyFootprint' } },
  { name: '分享', icon: 'share' },
]
