/*
 * Holds the notices of the mini-games as fixed data and turns one of them into HTML. A notice
 * consists of pairs of heading and text, with an optional film or picture above them. Nothing here
 * sorts the list, so a new notice has to be written at the top to come first.
 */
import { filmUrl, posterPictureUrl, type PosterLook } from '../../pictures/picture-urls'

export interface GameNotice {
  id: number
  title: string
  /** URL of a film that is shown above the text. */
  film?: string
  picture?: string
  /**
   * Each pair becomes an `h3` and a `p`, in the order given.
   */
  parts: [heading: string, text: string][]
}

/**
 * Pictures and film posters share this size, so both kinds of notice open with a banner of the
 * same shape.
 */
const noticeBannerUrl = (title: string, text: string, look: PosterLook, ...emojis: string[]) =>
  posterPictureUrl({ title, text, look, emojis, width: 686, height: 280 })

/** Notices of the mini-games, newest first. */
export const gameNotices: GameNotice[] = [
  {
    id: 912,
    title: '新玩法：帮好友浇水，果树长得更快',
    picture: noticeBannerUrl('互相浇水', '一起收果实', 'fresh', '🌳', '💧', '🍎'),
    parts: [
      ['怎么去好友的果园', '打开果园里的“好友”，点“串门”就能看到TA的果树。'],
      ['能做什么', '每天可以帮每位好友浇水3次，每次用掉你的10g水滴；还能从TA那里收5g水滴。'],
      ['果实归谁', '树是谁的，果实就归谁。记得请好友也来帮你浇浇水。'],
    ],
  },
  {
    id: 911,
    title: '视频｜周末的果园，是这样醒来的',
    film: filmUrl('outdoors'),
    parts: [
      ['清晨六点', '露水还在叶子上，鸡已经出来散步了。这段一分钟的短片，送给还没起床的你。'],
      ['看完记得', '回到果园收一收今天的九个水滴，它们每天零点重新冒出来。'],
    ],
  },
  {
    id: 910,
    title: '转盘上新：双黄蛋和66积分来了',
    picture: noticeBannerUrl('拼手气', '一枚鸡蛋转一次', 'orange', '🎡', '🥚', '🪙'),
    parts: [
      ['奖品有哪些', '粮食、双黄蛋和积分。积分抽中后马上到账，可以在“我的积分”里查看。'],
      ['怎么参加', '在养鸡场点“拼手气”，每次消耗1枚鸡蛋。抽到的奖品在“我的奖品”和“足迹”里都能找到。'],
    ],
  },
  {
    id: 909,
    title: '养鸡指南：第一次养鸡看这篇',
    parts: [
      ['第一步：收粮食', '天上飘着九个粮食泡泡，点一下就收进袋子，每天都有。'],
      ['第二步：喂小鸡', '每次喂50g，小鸡要吃3分钟。吃饭的时候别打扰它。'],
      ['第三步：等鸡蛋', '吃够100g就会下一枚蛋。鸡蛋可以兑换积分，也可以去转转盘。'],
    ],
  },
  {
    id: 908,
    title: '果园指南：从小苗到大树要几步',
    parts: [
      ['浇水', '每次浇水用10g水滴。第20次浇水后，果树结出第一颗果实，之后每8次结一颗。'],
      ['长大', '果树一共有8级，越长越茂盛。'],
      ['收获', '1颗果实可以兑换1积分，买东西时直接抵扣。'],
    ],
  },
  {
    id: 907,
    title: '粮食和水滴不够了？这些办法都管用',
    parts: [
      ['每天签到', '养鸡场和果园各签一次，各得20g。'],
      ['逛逛商城', '每个游戏每天有3次“浏览商城”的奖励，停留满时间才能领到，中途离开就不算了。'],
      ['邀请好友', '好友打开你的邀请链接后，你们就成为好友，你还能领到20g奖励。'],
    ],
  },
  {
    id: 906,
    title: '鸡蛋和果实怎么兑换成积分',
    parts: [
      ['点“去兑换”', '1枚鸡蛋兑换5积分，1颗果实兑换1积分，一次全部兑换。'],
      ['积分去哪儿了', '兑换后马上进入你的商城积分账户，明细里可以看到每一笔。'],
    ],
  },
  {
    id: 905,
    title: '排行榜是怎么算的',
    parts: [
      ['总排行榜', '按一共收获的鸡蛋或果实排名，兑换掉的也算在内。'],
      ['今日排行榜', '只看今天的收获，零点重新开始。'],
    ],
  },
  { id: 904, title: '冬季作息：小鸡提前回窝', parts: [['天冷了', '夜里小鸡会早点休息，不影响喂养和下蛋。']] },
  {
    id: 903,
    title: '请勿使用外挂，公平养鸡',
    parts: [['我们会检查', '粮食、鸡蛋和果实都由服务器记账。使用外挂的账号会被移出排行榜。']],
  },
  { id: 902, title: '系统维护：周三凌晨2点至3点', parts: [['维护期间', '暂时不能喂鸡和浇水，已有的鸡蛋和果实都在。']] },
  {
    id: 901,
    title: '养鸡场和果园开张啦',
    parts: [['欢迎', '每天花一分钟，养一只鸡，种一棵树，把收获带回商城花。']],
  },
]

/**
 * The film comes first, then the picture, then the parts. A missing film or picture leaves
 * `undefined` in the array, which the filter drops: notice 909 has neither, so its HTML is just
 * three headings with their paragraphs. The words on the poster are fixed and fit notice 911, so a
 * second film would show the same poster.
 */
export const noticeHtmlOf = ({ film, picture, parts }: GameNotice) =>
  [
    film &&
      `<video controls src="${film}" poster="${noticeBannerUrl('周末的果园', '一分钟短片', 'sport', '🌅', '🐓')}"></video>`,
    picture && `<img src="${picture}" alt="">`,
    ...parts.map(([heading, text]) => `<h3>${heading}</h3><p>${text}</p>`),
  ]
    .filter(Boolean)
    .join('')
