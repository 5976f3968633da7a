/*
 * Holds the articles as plain data and turns each into a retailer-made page. The data is exported
 * too, along with a function for cover pictures, so that an article can be shown outside its own
 * page. The conversion runs once on loading, but the blocks of a page, and with them the goods
 * below the text, are worked out anew for each request.
 */
import { CmsPageType } from '@/api/codes/page'
import { posterPictureUrl, type Poster } from '../../pictures/picture-urls'
import { goodsRowsBlock, picturesBlock, textBlock, titleBlock } from '../blocks'
import type { CmsPageTemplate } from '../page'
import { goodsOfCategories } from '../goods-lists'

export interface Article {
  /**
   * Also the id of the article's page, so it must be unique among all pages, not only among
   * articles.
   */
  id: number
  name: string
  description: string
  /** Id of the article's category, such as 702 for news of events. */
  categoryId: number
  /**
   * One poster for two uses: the picture at the top of the page and the cover from
   * `articleCoverUrlOf`. Each use sets its own height.
   */
  cover: Poster
  parts: [heading: string, text: string][]
  /** Names of the categories whose goods are shown below the article. */
  about: string[]
}

/**
 * The names in `about` must match categories exactly. An unknown one throws an error, not on
 * loading but when the rows of goods are first asked for, which already happens when the page is
 * released.
 */
export const articles: Article[] = [
  {
    id: 801,
    categoryId: 701,
    name: '一周不重样的早餐，十分钟就好',
    description: '前一晚准备好，早上多睡一会儿',
    cover: { title: '早餐一周', text: '十分钟就好', emojis: ['🍳', '🥛', '🥑'], look: 'snack', scene: 'sun' },
    parts: [
      ['周一：牛油果鸡蛋吐司', '吐司烤到边缘微黄，铺上压碎的牛油果，放一颗溏心蛋，撒一点黑胡椒。'],
      ['周三：燕麦酸奶杯', '睡前把燕麦泡进牛奶里，早上加蓝莓和一勺蜂蜜，装进罐子就能带走。'],
      ['周五：虾仁小馄饨', '周末多包一些冷冻起来，水开下锅，三分钟就能吃上热的。'],
    ],
    about: ['牛奶果汁', '肉禽蛋品'],
  },
  {
    id: 802,
    categoryId: 701,
    name: '小户型收纳：先减后藏，最后才买盒子',
    description: '三步腾出一平方米',
    cover: { title: '小家变大', text: '三步腾出一平方米', emojis: ['🧺', '🫙', '🛋️'], look: 'home', scene: 'arch' },
    parts: [
      ['先减', '半年没用过的东西，先装进一个箱子。一个月后还没打开，就可以送人了。'],
      ['再藏', '常用的放在手边，不常用的放高处。台面只留三样东西，看起来就清爽。'],
      ['最后买盒子', '量好尺寸再下单，选同一个颜色，不用贴标签也找得到。'],
    ],
    about: ['清洁收纳', '厨房餐具'],
  },
  {
    id: 803,
    categoryId: 702,
    name: '第一次去露营，这份清单就够了',
    description: '装备、天气和吃什么',
    cover: { title: '露营清单', text: '新手看这篇', emojis: ['⛺', '🔦', '🍢'], look: 'fresh', scene: 'hills' },
    parts: [
      ['看天气', '风力超过四级不去湖边，夜里低于十度要带厚睡袋。'],
      ['带装备', '帐篷、防潮垫、营地灯是必需的，桌椅可以先租。'],
      ['吃什么', '在家切好腌好，到了营地只要加热。记得把垃圾带走。'],
    ],
    about: ['户外露营'],
  },
  {
    id: 804,
    categoryId: 703,
    name: '会员等级与积分怎么用',
    description: '签到、购物和试用都能得积分',
    cover: { title: '积分攻略', text: '攒得快 花得值', emojis: ['🪙', '🎁', '🏆'], look: 'orange', scene: 'rays' },
    parts: [
      ['怎么得到积分', '每天签到、确认收货、写评价和试用报告，都会得到积分。'],
      ['怎么使用积分', '在积分商城兑换商品和优惠券，也可以参加抽奖。'],
      ['等级有什么用', '银卡以上的会员享受会员价，等级越高，生日礼越丰厚。'],
    ],
    about: ['礼品文创'],
  },
  {
    id: 805,
    categoryId: 702,
    name: '活动报名要注意什么？一次说清楚',
    description: '怎么报名，怎么取消，费用怎么退',
    cover: { title: '报名须知', text: '三分钟看完', emojis: ['🎟️', '📅', '🙋'], look: 'blue', scene: 'hills' },
    parts: [
      ['怎么报名', '在社区的“活动”里选好活动，填上姓名和手机号就可以。名额有限，先到先得。'],
      ['怎么取消', '报名截止前，可以在“我的活动”里取消或修改。来不了的话请早点取消，把名额留给别人。'],
      ['当天带什么', '带上手机，到了现场报名字签到。户外活动请看前一天的天气提醒。'],
    ],
    about: ['户外露营'],
  },
  {
    id: 806,
    categoryId: 703,
    name: '怎样的动态更容易被看到',
    description: '三个小习惯，让更多人喜欢你的分享',
    cover: { title: '写好动态', text: '被更多人看到', emojis: ['📸', '✏️', '💡'], look: 'purple', scene: 'sun' },
    parts: [
      ['第一张图最重要', '光线亮一点，主角只留一个。竖着拍的照片在列表里占的地方更大。'],
      ['标题说结果', '“用了一个月”比“好物分享”更让人想点开。'],
      ['选对话题', '最多可以选三个话题，选最贴近内容的，喜欢它的人才能找到你。'],
    ],
    about: ['灯具摆件'],
  },
]

const articlePageOf = ({ id, name, cover, description, parts, about }: Article): CmsPageTemplate => ({
  id,
  type: CmsPageType.article,
  bgColor: '#ffffff',
  // With three parts, the page has eleven blocks: picture, title, description, three pairs of
  // heading and text, a heading and the goods. For article 801, the goods thus have the id
  // 8011100, and a further part would move it by 200. If none of the five best sellers counts for
  // the current store, the heading above them is dropped, but its position stays taken and the id
  // of the goods remains the same.
  blocks: () => [
    picturesBlock([{ ...cover, height: 360 }]),
    titleBlock(name, undefined, { fontSize: 40 }),
    textBlock(description, { fontColor: '#999999', fontSize: 26 }),
    ...parts.flatMap(([heading, content]) => [titleBlock(heading), textBlock(content)]),
    titleBlock('文中提到的好物'),
    goodsRowsBlock(() => goodsOfCategories(...about).slice(0, 5)),
  ],
})

/**
 * The size comes after the spread, so it holds even if the cover has a size of its own.
 */
export const articleCoverUrlOf = ({ cover }: Article) => posterPictureUrl({ ...cover, width: 654, height: 358 })

/**
 * All articles share one page type, so a query needs the id to reach any but the first.
 */
export default articles.map(articlePageOf)
