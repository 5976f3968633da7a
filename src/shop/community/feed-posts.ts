import { reactive } from 'vue'
import { attachmentTypes } from '@/api/codes/community'
import { commonFollowBatchList } from '@/api/common'
import type { PostInfo } from '@/api/post'
import { searchResultMpPriceStockList, type MpPriceStock } from '@/api/price'
import type { Id } from '@/api/types'
import { useRowChanges, usePagedList } from '@/hooks'
import { useLoginStore } from '@/store/modules/login'
import { isPricedForPlace, priceQueryFor } from '@/store/shop'
import { logUnlessRefused } from '@/utils/failures'
import { runWithBackgroundRetries } from '@/utils/background-retries'
import { minCache } from '@/utils/min-cache'
import { ratioInUrl } from '@/utils/picture-url'
import { ratioIfChanged } from '../block/media-ratio'
import { assignByKey } from '../block/assign-by-key'

/** Post in a feed, with data that the service for posts doesn't send. */
export interface FeedPost extends PostInfo {
  /** Time in ms at which the post was requested. `useToggle` compares it with the shopper's latest like or follow. */
  requestedAt: number
  price?: MpPriceStock
  /** Ratio of width to height in which the post's cover is drawn. */
  coverRatio?: number
}

/**
 * Returns the cover of a post. A video comes before all pictures. If the video has no cover of its own, the post's
 * first picture is used.
 */
export function postCoverOf({ attachDTOList }: Pick<PostInfo, 'attachDTOList'>) {
  const media = attachDTOList ?? []
  const video = media.find(({ type }) => type === attachmentTypes.video)
  return {
    video: video?.url,
    picture: video?.imageUrl || media.find(({ type }) => type !== attachmentTypes.video)?.url,
  }
}

/** Returns the cover for posts that are as wide as the page: the first picture or video. */
export function firstCoverOf({ attachDTOList }: Pick<PostInfo, 'attachDTOList'>) {
  const isVideo = attachDTOList?.[0]?.type === attachmentTypes.video
  return postCoverOf({ attachDTOList: isVideo ? attachDTOList : attachDTOList?.slice(0, 1) })
}

type Cover = ReturnType<typeof postCoverOf>
/**
 * Ratios of width to height of covers that have loaded before, by the posts' ids. A picture's url may change with each
 * response.
 */
const ratios = new Map(minCache.get('coverRatios'))
const coverKeyOf = (id: Id, { video }: Cover) => (video ? `${id} video` : String(id))

/**
 * Returns the ratio of width to height of a cover that hasn't loaded yet, if the cover was shown before or its url
 * contains the ratio.
 */
export function coverRatioOf(
  post: Pick<PostInfo, 'id' | 'attachDTOList'>,
  cover = postCoverOf(post),
): number | undefined {
  return ratios.get(coverKeyOf(post.id, cover)) ?? ratioInUrl(cover.picture || cover.video)
}

/**
 * Stores the ratio of width to height of a cover that has loaded. Only a cover below the screen takes on the new shape
 * at once, or else the content below it would move away from the shopper's finger.
 */
export function saveCoverRatio(post: FeedPost, cover: Cover, event: Event): void {
  const ratio = ratioIfChanged(event, coverRatioOf(post, cover))
  if (!ratio) return
  minCache.set('coverRatios', [...ratios.set(coverKeyOf(post.id, cover), ratio)].slice(-200), 0)
  if ((event.target as Element).getBoundingClientRect().top >= window.innerHeight) reactive(post).coverRatio = ratio
}

async function addPrices(posts: FeedPost[]) {
  const ids = [...new Set(posts.flatMap(({ mpId }) => mpId || []))]
  if (!ids.length) return
  await runWithBackgroundRetries(async () => {
    try {
      const { data } = await searchResultMpPriceStockList({ ...priceQueryFor(), ids })
      const prices = data?.map((price) => ({ mpId: price.mpId, price }))
      assignByKey(posts, 'mpId', prices, 'mpId')
    } finally {
      for (const post of posts) if (!isPricedForPlace(post.price)) reactive(post).price = undefined
    }
  })
}

async function addFollowStates(posts: FeedPost[]) {
  if (!posts.length || !useLoginStore().isLoggedIn) return
  const { data } = await commonFollowBatchList({ userIds: [...new Set(posts.map((post) => post.createUserid))] })
  const follows = data.map(({ userId, isFlow }) => ({ userId, isFlow }))
  assignByKey(posts, 'createUserid', follows, 'userId')
}

/** Loads posts page by page, and then their prices and whether the shopper follows the authors. */
export function useFeedPosts(
  load: (page: number, size: number) => Promise<PostInfo[] | null | undefined>,
  { cover = postCoverOf, ...options }: { cover?: typeof postCoverOf; loads?: 'atShow' | 'later' } = {},
) {
  const posts = usePagedList<FeedPost>(async (page, size) => {
    const requestedAt = Date.now()
    const rows = (await load(page, size)) ?? []
    const postsBefore = new Map(posts.items.map((post) => [post.id, post]))
    const newPosts = rows.map((row): FeedPost => {
      const { price, isFlow, coverRatio }: Partial<FeedPost> = postsBefore.get(row.id) ?? {
        coverRatio: coverRatioOf(row, cover(row)),
      }
      return { isFlow, ...row, price, coverRatio, requestedAt }
    })
    addPrices(newPosts).catch((error) => logUnlessRefused('post prices', error))
    addFollowStates(newPosts).catch((error) => logUnlessRefused('follows', error))
    return newPosts
  }, options)
  useRowChanges('post', posts)
  return posts
}
