import { posterPicture, type PosterLook, type Scene } from '../../pictures/addresses'
import { hour, now } from '../tools/clock'
import { products } from '../goods/goods'
import { luckyNumber } from '../tools/luck'
import { table } from '../tools/table'

export interface Topic {
  id: number
  name: string
}

export const topics: Topic[] = [
  { id: 1, name: '今天吃什么' },
  { id: 2, name: '周末去露营' },
  { id: 3, name: '我的好物清单' },
  { id: 4, name: '小家改造' },
  { id: 5, name: '一周穿搭' },
  { id: 6, name: '带娃日常' },
]

export interface Post {
  id: number
  memberId: number
  title: string
  content: string
  pictures: string[]
  topicId: number
  productId?: number
  createdAt: number
  /** 1 under review, 2 approved, 3 refused. */
  auditStatus: number
  /** Beside those in `postLikes`. */
  likes: number
  comments: number
  collections: number
}

interface Draft {
  author: number
  topic: number
  title: string
  content: string
  /** What is written on the cover. */
  cover: [title: string, text: string, look: PosterLook, scene: Scene, height: number]
  /** The first one is linked, when the shop has it. */
  emojis: string[]
}

const drafts: Draft[] = [
  {
    author: 10011,
    topic: 1,
    title: '怎么挑到甜草莓？看这三处就够了',
    content: '看蒂叶有没有翘起来，看籽是不是凹进去，再闻一闻香味。到家先别洗，垫纸巾放冷藏，能多放两天。',
    cover: ['草莓怎么挑', '三招不踩雷', 'beauty', 'sun', 440],
    emojis: ['🍓', '🧺'],
  },
  {
    author: 10013,
    topic: 2,
    title: '第一次露营带什么？新手清单请收好',
    content: '帐篷、防潮垫、营地灯是底线，其余都可以慢慢添。提前看风力，超过四级就别去湖边了。',
    cover: ['新手露营清单', '三件就出发', 'sport', 'hills', 345],
    emojis: ['⛺', '🔦', '🧭'],
  },
  {
    author: 10012,
    topic: 1,
    title: '20分钟搞定一人食牛排，外焦里嫩',
    content: '牛排提前半小时回温，厨房纸吸干水，大火每面一分半，关火加黄油淋一淋，静置三分钟再切。',
    cover: ['一人食牛排', '20分钟上桌', 'snack', 'plain', 460],
    emojis: ['🥩', '🍳'],
  },
  {
    author: 10014,
    topic: 5,
    title: '小个子的冬天：大衣长度选对显高5厘米',
    content: '155以下选到膝盖上方的长度，腰线往上提一点，同色系内搭最省心。',
    cover: ['大衣显高公式', '155亲测', 'clothes', 'arch', 480],
    emojis: ['🧥', '🧣'],
  },
  {
    author: 10015,
    topic: 6,
    title: '两岁半能玩一下午的木质拼图',
    content: '从100片的开始，先找边角。孩子拼完会自己讲故事，大人终于能喝口热茶。',
    cover: ['安静半天神器', '两岁半实测', 'baby', 'sun', 345],
    emojis: ['🧩', '🧸'],
  },
  {
    author: 10016,
    topic: 3,
    title: '通勤三个月，说说这副降噪耳机的真实感受',
    content: '地铁里降噪很明显，人声还留一点，安全。充一次电能用一周，戴眼镜也不夹。',
    cover: ['降噪耳机', '三个月后再评价', 'digital', 'arch', 420],
    emojis: ['🎧', '🔋'],
  },
  {
    author: 10012,
    topic: 4,
    title: '厨房台面终于空了，只加了几个密封罐',
    content: '杂粮、茶叶、糖都倒进同一款罐子，贴上标签，做饭的心情都好了。',
    cover: ['台面收纳', '花100块的快乐', 'home', 'plain', 400],
    emojis: ['🫙', '🥢'],
  },
  {
    author: 10011,
    topic: 3,
    title: '给房间添一束花，一周都开心',
    content: '斜剪45度，两天换一次水，郁金香要深水养。花瓶放在进门就能看到的地方。',
    cover: ['每周一束花', '鲜花养护笔记', 'rose', 'sun', 470],
    emojis: ['🌷', '💐'],
  },
  {
    author: 10013,
    topic: 2,
    title: '周末骑行路线：沿着河走30公里',
    content: '全程平路，折叠车也没压力。中途有两处补给，带一瓶水就够。',
    cover: ['沿河骑行', '30公里平路', 'fresh', 'hills', 345],
    emojis: ['🚲', '🧢'],
  },
  {
    author: 10014,
    topic: 5,
    title: '一条牛仔裤，五天不重样',
    content: '周一衬衫，周二针织，周三西装……直筒的版型最百搭，裤脚盖住鞋面三分之一。',
    cover: ['五天不重样', '只用一条牛仔裤', 'blue', 'plain', 450],
    emojis: ['👖', '👟'],
  },
  {
    author: 10016,
    topic: 4,
    title: '桌面换了这盏灯，晚上写代码眼睛不酸了',
    content: '灯头放在显示器左上方，色温调到4000K。下面还能给手机充电。',
    cover: ['桌面改造', '一盏灯的事', 'night', 'sun', 400],
    emojis: ['💡', '⌨️'],
  },
  {
    author: 10015,
    topic: 6,
    title: '周末带娃放风筝，三分钟就飞起来',
    content: '背对着风，先放十米线再小跑。软体风筝摔不坏，孩子自己也能收。',
    cover: ['去放风筝吧', '新手三步法', 'drink', 'hills', 430],
    emojis: ['🪁', '🛴'],
  },
]

export const posts = table<Post>(
  'posts',
  () =>
    drafts.map(({ author, topic, title, content, cover, emojis }, place) => {
      const [word, text, look, scene, height] = cover
      const product = products.find(({ emoji }) => emoji === emojis[0])
      const id = 5001 + place
      return {
        id,
        memberId: author,
        title,
        content,
        pictures: [
          posterPicture({ title: word, text, look, scene, height, width: 345, emojis }),
          ...(product?.pictures.slice(1, 1 + (place % 3)) ?? []),
        ],
        topicId: topic,
        productId: product?.id,
        createdAt: now() - (2 + 7 * place) * hour,
        auditStatus: 2,
        likes: luckyNumber(20, 3000, 'post-likes', id),
        comments: luckyNumber(0, 90, 'post-comments', id),
        collections: luckyNumber(5, 800, 'post-collections', id),
      }
    }),
  { isKept: true },
)

export const postLikes = table<{ postId: number; memberId: number }>(
  'post-likes',
  () => [
    { postId: 5001, memberId: 10001 },
    { postId: 5007, memberId: 10001 },
  ],
  { isKept: true },
)

export const follows = table<{ memberId: number; userId: number }>(
  'follows',
  () => [10011, 10013].map((userId) => ({ memberId: 10001, userId })),
  { isKept: true },
)
