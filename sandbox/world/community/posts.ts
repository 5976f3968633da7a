/*
 * Generates the demo content of the community: posts, likes, favourites and follows, each held in
 * a table. Posts come from two sources, a short handwritten list and text templates filled in for
 * products, and `makeDemoPosts` joins both. Random choices are seeded with the ids of posts,
 * members or products, so these ids decide what a post looks like and who likes it. The likes are
 * derived from the finished posts, and both likes and follows from the demo members. At the end
 * come the rule for who sees a post and the conversion of members' text to HTML.
 */
import { attachmentTypes, postStatuses } from '@/api/codes/community'
import { filmUrl, posterPictureUrl, type PosterLook, type Scene } from '../../pictures/picture-urls'
import type { PostAttachment } from '@/api/post'
import { products, type Product } from '../goods/goods'
import { members } from '../member/members'
import { hour, minute, now } from '../tools/clock'
import { seededRandom, seededInteger, seededPick } from '../tools/seeded-random'
import { table } from '../tools/table'
import { postEndings, postTexts, themeOf, type PostTexts } from './post-texts'

export interface PostTopic {
  id: number
  name: string
}

/**
 * Ids follow from the position, starting at 1, and `DemoPost.topic` refers to them: the camping
 * post has topic 2, '周末去露营'. Add new names at the end, since inserting one earlier shifts all
 * later ids.
 */
export const postTopics: PostTopic[] = [
  '今天吃什么',
  '周末去露营',
  '我的好物清单',
  '小家改造',
  '一周穿搭',
  '带娃日常',
  '厨房新手村',
  '减脂餐打卡',
  '零食测评',
  '在家喝点好的',
  '小个子穿搭',
  '说走就走',
  '数码真心话',
  '收纳整理术',
  '换季护肤',
  '亲子时光',
  '运动一百天',
  '慢下来读书',
].map((name, index) => ({ id: index + 1, name }))

export const maxTopicsPerPost = 3

export interface Post {
  id: number
  memberId: number
  title: string
  /** HTML, in which only line breaks, bold text and pictures are allowed. */
  content: string
  attachments: PostAttachment[]
  topicIds: number[]
  /**
   * Missing if the post isn't linked to a product, as when no product has the first emoji of a
   * demo post.
   */
  productId?: number
  createdAt: number
  /**
   * One of `postStatuses`. With any status but approved, `postsVisibleTo` returns the post to its
   * author only.
   */
  auditStatus: number
  /** Reason why the staff has refused the post, shown to its author. */
  refusal?: string
  /** Number of likes from invented people. Likes from members are in `postLikes`. */
  likes: number
  /** Number of invented people who have the post among their favourites. Members are in `postFavorites`. */
  collections: number
}

interface DemoPost {
  author: number
  topic: number
  title: string
  content: string
  /** Texts and look of the drawn cover picture. */
  cover: [title: string, text: string, look: PosterLook, scene: Scene, height: number]
  /** Emojis on the cover. If a product has the first emoji, the post links to that product. */
  emojis: string[]
}

/**
 * The position of an entry sets its post id, its age and its number of product photos. The likes
 * and favourites of member 10001 below refer to these ids, so reordering entries moves them to
 * other posts. Ids of product posts start at 5101, which leaves room for 100 entries here.
 */
const demoPosts: DemoPost[] = [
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

const toPictureAttachment = (url: string): PostAttachment => ({ url, type: attachmentTypes.picture })

/**
 * Returns the URLs of the product's pictures, with the size (600 × 600) at the end of each URL. The feed reads it there
 * to leave the right space.
 */
const pictureUrlsWithSizeOf = ({ pictures }: Product) =>
  pictures.map((address) => `${address}${address.split('_').length < 4 ? '_' : ''}_600_600`)

function makeDemoPost({ author, topic, title, content, cover, emojis }: DemoPost, index: number): Post {
  const [coverTitle, text, look, scene, height] = cover
  // Takes the first product with this emoji. If there is none, the post has only its drawn cover
  // and no link. Otherwise 0, 1 or 2 photos follow the cover, depending on `index % 3`; the
  // product's first picture is skipped.
  const product = products.find(({ emoji }) => emoji === emojis[0])
  const id = 5001 + index
  return {
    id,
    memberId: author,
    title,
    content,
    attachments: [
      posterPictureUrl({ title: coverTitle, text, look, scene, height, width: 345, emojis }),
      ...(product ? pictureUrlsWithSizeOf(product).slice(1, 1 + (index % 3)) : []),
    ].map(toPictureAttachment),
    topicIds: [topic],
    productId: product?.id,
    createdAt: now() - (2 + 7 * index) * hour,
    auditStatus: postStatuses.approved,
    likes: seededInteger(20, 3000, 'post-likes', id),
    collections: seededInteger(5, 800, 'post-collections', id),
  }
}

/**
 * The lower limit leaves out member 10001, whose likes and follows are listed by hand below. The
 * generated pairs therefore can't repeat the handwritten ones.
 */
export const demoCommunityMembers = () => members.filter(({ id }) => id >= 10011)

/** Returns the last word of the product's name, which says what the product is. */
const shortNameOf = ({ name }: Product) => name.split(/[·\s]/).at(-1)!

function makePostAboutProduct(product: Product, index: number): Post {
  // Seeds the random choices below. The same product can come up twice in the list, but with
  // another index and so another id, which gives its second post its own author, pictures and
  // counts.
  const id = 5101 + index
  const { tone, emoji } = product
  const { titles, openings, middles, covers, scenes, topics: about } = postTexts[themeOf(product)]
  const name = shortNameOf(product)
  // Takes the texts of a list in turn, so that neighbouring posts differ.
  const pickTextByIndex = (list: PostTexts['titles'], step: number) => list[Math.floor(index / step) % list.length]
  // Only products with the tone 'sport' can get a film, about half of their posts.
  const isFilm = tone === 'sport' && seededRandom('post-film', id) < 0.5
  // Made even if the post doesn't show it as a picture, because a film uses it as its still image.
  const cover = posterPictureUrl({
    title: pickTextByIndex(covers, 1),
    text: name,
    look: tone as PosterLook,
    scene: seededPick(scenes, 'post-scene', id),
    height: seededPick([345, 400, 460, 520], 'post-height', id),
    width: 345,
    emojis: [emoji],
  })
  // About 60 % of the posts start with the drawn cover, the others directly with photos. `shown`
  // is cut to between one and four pictures below, and a film comes in addition to them.
  const isDrawn = seededRandom('post-drawn', id) < 0.6
  const photos = pictureUrlsWithSizeOf(product).slice(1)
  const shown = isDrawn ? [cover, ...photos] : photos
  // Openings change with each post, middles with every second one. With four texts in each list,
  // posts 0 and 4 share opening 0 but have middles 0 and 2. The steps of 83 minutes in `createdAt`
  // exceed the random shift of up to 60, so a higher index always means an older post. Squaring
  // the likes makes high numbers rare: 20 becomes 400, 40 becomes 1600.
  return {
    id,
    memberId: seededPick(demoCommunityMembers(), 'post-author', id).id,
    title: pickTextByIndex(titles, 1).replace('{}', name),
    content: [pickTextByIndex(openings, 1), pickTextByIndex(middles, 2), seededPick(postEndings, 'post-end', id)].join(
      '<br>',
    ),
    attachments: [
      ...(isFilm ? [{ url: filmUrl('outdoors'), type: attachmentTypes.video, imageUrl: cover }] : []),
      ...shown.slice(0, seededInteger(1, 4, 'post-pictures', id)).map(toPictureAttachment),
    ],
    topicIds: about.slice(0, seededInteger(1, about.length, 'post-topics', id)),
    productId: product.id,
    createdAt: now() - 3 * hour - index * 83 * minute - seededInteger(0, 60, 'post-minute', id) * minute,
    auditStatus: postStatuses.approved,
    likes: seededInteger(0, 40, 'post-likes', id) ** 2,
    collections: seededInteger(0, 300, 'post-collections', id),
  }
}

function makeDemoPosts(): Post[] {
  // The check of `tone` keeps products for which there are texts. The sort below draws its numbers
  // from the product id alone, so a product keeps the same number in each comparison, which a
  // consistent order requires.
  const productsWithTexts = products.filter(({ tone, kind, isOffSale }) => tone in postTexts && !kind && !isOffSale)
  // Products are sorted by category. Shuffling them mixes the feed.
  const mixed = productsWithTexts.toSorted(
    (a, b) => seededRandom('post-place', a.id) - seededRandom('post-place', b.id),
  )
  // Goes through the products a second time in reverse until there are 300 posts. With 200
  // products, the last 100 of the mixed list get two posts; with 300 or more, none does.
  const twice = [...mixed, ...mixed.toReversed()].slice(0, 300)
  // The two groups overlap in time: demo posts are 2 to 79 hours old, and product posts start at
  // about 3 hours. The table as a whole isn't sorted by date.
  return [...demoPosts.map(makeDemoPost), ...twice.map(makePostAboutProduct)]
}

export const posts = table<Post>('posts', makeDemoPosts)

/**
 * Each demo member likes about 3 % of the posts by others, never their own. These pairs are
 * separate from the number in `Post.likes`.
 */
export const postLikes = table<{ postId: number; memberId: number }>('post-likes', () => [
  { postId: 5001, memberId: 10001 },
  { postId: 5007, memberId: 10001 },
  ...demoCommunityMembers().flatMap(({ id }) =>
    posts
      .filter((post) => post.memberId !== id && seededRandom('post-likes', id, post.id) < 0.03)
      .map((post) => ({ postId: post.id, memberId: id })),
  ),
])

/**
 * Refers to the second, fifth and twelfth entry of `demoPosts`.
 */
export const postFavorites = table<{ postId: number; memberId: number }>('post-favorites', () =>
  [5002, 5005, 5012].map((postId) => ({ postId, memberId: 10001 })),
)

/** Pairs of members: `memberId` follows `userId`. */
export const memberFollows = table<{ memberId: number; userId: number }>('follows', () => [
  ...[10011, 10013, 10021, 10025].map((userId) => ({ memberId: 10001, userId })),
  ...[10011, 10012, 10022, 10025].map((memberId) => ({ memberId, userId: 10001 })),
  ...demoCommunityMembers().flatMap(({ id }) =>
    demoCommunityMembers()
      .filter((other) => other.id !== id && seededRandom('follows', id, other.id) < 0.2)
      .map((other) => ({ memberId: id, userId: other.id })),
  ),
])

/**
 * Without a member id, as for a visitor who isn't logged in, no pair matches and the result is
 * false.
 */
export const isFollowing = (memberId: number | undefined, userId: number) =>
  memberFollows.some((follow) => follow.memberId === memberId && follow.userId === userId)

/** Returns the posts that a member can see: all approved posts and the member's own. */
export const postsVisibleTo = (memberId?: number) =>
  posts.filter((post) => post.auditStatus === postStatuses.approved || post.memberId === memberId)

/**
 * Applied after escaping, so it looks for `&lt;` instead of `<` and turns only these exact forms
 * back into tags: `<b>` returns, while `<i>` or a `<b>` with attributes stays text. Quotes aren't
 * escaped, so the address of a picture must not contain any, or it could end the `src` attribute
 * early. Ampersands have to be escaped first, or the `&` of each new `&lt;` would be escaped
 * again.
 */
const allowedMarkup = /&lt;(\/?b|\/?strong|br ?\/?)&gt;|&lt;img src="(https:\/\/[^"<>\s]+)" ?\/?&gt;/g

/**
 * Turns a member's text into safe HTML. Line breaks, bold text and https pictures are kept. Other tags are shown as
 * plain text.
 */
export const toSafeHtml = (text: string) =>
  text
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replace(allowedMarkup, (_, tag, source) => (tag ? `<${tag}>` : `<img src="${source}">`))
    .replace(/\r?\n/g, '<br>')
