/*
 * Builds the member's own page: a title, the member's details, orders, assets, a section for
 * distributors and three groups of tools. Small helpers turn short lists of labels, icons or
 * emojis into the objects the blocks take, so adding an entry usually means adding one word or
 * pair. In the tool groups, a name is both the text shown and, unless a link is given, the page it
 * leads to.
 */
import type { CmsLink } from '@/api/cms'
import { CmsPageType } from '@/api/codes/page'
import { emojiPictureUrl, iconPictureUrl, posterPictureUrl } from '../../pictures/picture-urls'
import { makeBlock, red, linkToPage } from '../blocks'
import type { CmsPageTemplate } from '../page'

/**
 * Gives each label an entry that is switched on, in the order of the arguments: '积分' becomes `{
 * label: '积分', value: true }`.
 */
const visibleEntries = (...labels: string[]) => labels.map((label) => ({ label, value: true }))
/**
 * Keys are the labels and values the icon names. `Object.entries` keeps the written order for keys
 * like these, so the order of the object literal is the order of the entries. A key that looks
 * like a whole number would jump to the front.
 */
const visibleEntriesWithIcons = (icons: Record<string, string>) =>
  Object.entries(icons).map(([label, icon]) => ({ label, value: true, iconPath: iconPictureUrl(icon) }))
/**
 * Spread at the start of a block's settings, so that a key written after it wins.
 */
const white = { backgroundStyle: 1, backgroundColor: '#ffffff', contentColorStyle: 1 }

/**
 * The default link is worked out from `name` only when no link is passed. A tool whose text
 * differs from its page's name must pass one: '积分商城' links to '积分商城首页', and '消息推送' to '消息推送设置'.
 */
const toolIcon = (name: string, emoji: string, link: CmsLink = linkToPage(name)) => ({
  name,
  imgSrc: emojiPictureUrl(emoji),
  link,
})

const page: CmsPageTemplate = {
  id: 126,
  type: CmsPageType.mine,
  bgColor: '#f5f5f5',
  // Keep `row` and `column` in step with the number of tools: the first group has 2 × 4 places for
  // its 8 tools, the second 1 × 5 for its 5. Their `list` is an array of arrays, here with a
  // single inner one. The last group is built from pairs of name and icon, and has no way to pass
  // another link, so renaming an entry there also changes where it leads. The member's background
  // picture has an empty title and no emojis, since the details are laid over it.
  blocks: () => [
    makeBlock('nav-bar-title', {
      showTitle: true,
      titleType: 1,
      title: '我的',
      titlePositon: 2,
      backgroundStyle: 1,
      backgroundColor: '#ffffff',
      contentColor: 1,
    }),
    makeBlock('member-info', {
      style: 1,
      avatarPosition: 'left',
      avatarShape: 1,
      nameFontSize: 36,
      nameStyle: ['bold', 'normal', 'none'],
      level: true,
      levelStyle: 1,
      memberCode: true,
      sign: true,
      contentColorStyle: 1,
      backgroundStyle: 2,
      backgroundColor: '#ffffff',
      imgSrc: posterPictureUrl({ title: '', emojis: [], look: 'deepRed', scene: 'plain', width: 750, height: 420 }),
      favoriteList: visibleEntries('商品收藏', '店铺收藏', '我喜欢的', '浏览足迹'),
    }),
    makeBlock('my-order', {
      ...white,
      style: 2,
      titleIcon: { text: '全部订单', iconPath: iconPictureUrl('file-check-line') },
      iconList: visibleEntriesWithIcons({
        待付款: 'wallet-2-line',
        待发货: 'box-line',
        待收货: 'truck-line',
        待评价: 'comment-line',
        '退款/售后': 'refund-cny-line',
      }),
    }),
    makeBlock('wallet', {
      ...white,
      style: 1,
      titleIcon: { text: '我的资产', iconPath: iconPictureUrl('wallet-2-line') },
      contentList: visibleEntries('优惠券', '积分', '钱包', '礼品卡', '提货卡', '权益卡', '银行卡'),
      titlePosition: 'center',
    }),
    makeBlock('distribution-center', {
      ...white,
      iconList: visibleEntriesWithIcons({
        推广商品: 'shopping-bag-1-line',
        邀请分销员: 'user-add-line',
        收入明细: 'bill-line',
      }),
    }),
    makeBlock('personal-img-text-nav', {
      style: 1,
      floorTitle: '天天有好事',
      scollType: 1,
      list: [
        [
          toolIcon('签到', '📅'),
          toolIcon('领券中心', '🎫'),
          toolIcon('积分商城', '🪙', linkToPage('积分商城首页')),
          toolIcon('我的抽奖', '🎡'),
          toolIcon('我的团', '🤝'),
          toolIcon('我的砍价', '🪓'),
          toolIcon('我的试用', '🧪'),
          toolIcon('直播广场', '📺'),
        ],
      ],
      row: 2,
      column: 4,
      imgSize: 50,
      fontSize: 24,
      color: '#262626',
      scollStyle: 'line',
      scollColor: red,
      bgStyle: 1,
      bgColor: '#ffffff',
      contentColorStyle: 1,
      marginTop: 24,
      marginBottom: 24,
    }),
    makeBlock('personal-img-text-nav', {
      style: 1,
      floorTitle: '账号与设置',
      scollType: 1,
      list: [
        [
          toolIcon('通用', '⚙️'),
          toolIcon('消息推送', '🔔', linkToPage('消息推送设置')),
          toolIcon('账号日志', '📋'),
          toolIcon('账号申诉', '🛟'),
          toolIcon('我的档案', '📏'),
        ],
      ],
      row: 1,
      column: 5,
      imgSize: 50,
      fontSize: 24,
      color: '#262626',
      bgStyle: 1,
      bgColor: '#ffffff',
      contentColorStyle: 1,
      marginTop: 24,
      marginBottom: 24,
    }),
    makeBlock('personal-characteristic', {
      style: 2,
      floorTitle: '服务与工具',
      list: [
        ['地址管理', 'location-line'],
        ['我的评价', 'comment-line'],
        ['我的问答', 'chat-1-line'],
        ['我的咨询', 'question-line'],
        ['发票中心', 'bill-line'],
        ['礼品卡', 'gift-line'],
        ['门店导购', 'user-star-line'],
        ['商家入驻', 'store-line'],
        ['客服', 'service-line'],
      ].map(([name, icon]) => ({ name, imgSrc: iconPictureUrl(icon), link: linkToPage(name) })),
      bgStyle: 1,
      bgColor: '#ffffff',
      contentColorStyle: 1,
    }),
  ],
}
export default page
