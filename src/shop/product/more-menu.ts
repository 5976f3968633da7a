import type { PopoverItem } from '@/components/layer/mPopover.vue'
import type { PageName } from '@/kit/pages'

/** The "more" menu of pages around a product; "分享" is for the page to open. Most mean the people whom one follows. */
export const moreMenu = (followed: PageName = 'CommunityFollow'): PopoverItem[] => [
  { name: '消息', icon: 'message', to: { name: 'MyNewsCenter' } },
  { name: '首页', icon: 'home', to: { name: 'Index' } },
  { name: '搜索', icon: 'search', to: { name: 'Search' } },
  { name: '购物车', icon: 'cart', to: { name: 'Cart' } },
  { name: '我的收藏', icon: 'Collection', to: { name: 'ProductCollection' } },
  { name: '我的关注', icon: 'follow', to: { name: followed } },
  { name: '浏览足迹', icon: 'footmark', to: { name: 'MyFootprint' } },
  { name: '分享', icon: 'share' },
]
