/*
 * Runs `useFeedPosts` against a fake price request, and checks which cover a post gets and how its
 * proportions are remembered. Prices load after the posts without being awaited, so tests flush
 * promises before they read them. The region and the remembered ratios are shared by the whole
 * module, which is why the tests of ratios use different post ids.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import type { PostInfo } from '@/api/post'
import { searchResultMpPriceStockList } from '@/api/price'
import { setMapInfo } from '@/store/shop'
import { postCoverOf, coverRatioOf, firstCoverOf, saveCoverRatio, useFeedPosts, type FeedPost } from './feed-posts'

vi.mock('@/api/price', async (load) => ({ ...(await load<object>()), searchResultMpPriceStockList: vi.fn() }))

const photo = { type: 1, url: 'photo' }
// In the first case the photo comes first in the list, but the video still wins.
test.each([
  ['its own cover', [photo, { type: 2, url: 'film', imageUrl: 'cover' }], { video: 'film', picture: 'cover' }],
  ['the first picture', [{ type: 2, url: 'film' }, photo], { video: 'film', picture: 'photo' }],
  ['its first frame', [{ type: 2, url: 'film' }], { video: 'film', picture: undefined }],
])('a video in the feed shows %s before it plays', (_, attachDTOList, cover) =>
  expect(postCoverOf({ attachDTOList })).toEqual(cover),
)

test('a post keeps the price of its product when a reload of prices fails, but not in another region', async () => {
  const loadPrices = vi.mocked(searchResultMpPriceStockList)
  // `mpId` is a string here and a number in the rows. The id, title and type differ from the
  // post's own, to show that the price doesn't overwrite them.
  const price = { mpId: '71', id: 9, title: '商品', type: 5, salePriceWithTax: 12, pricedIn: '310115' }
  setMapInfo({ regionCode: 310115 })
  // Answers only the first page's request.
  loadPrices.mockResolvedValueOnce({ code: '0', data: [price] } as never)
  const rows = Array.from({ length: 20 }, (_, index) => ({
    id: index,
    title: `帖子${index}`,
    type: 2,
    mpId: 70 + index,
  }))
  const load = async (page: number, size: number) => rows.slice((page - 1) * size, page * size) as PostInfo[]
  const posts = useFeedPosts(load, { loads: 'later' })
  await posts.refresh()
  await flushPromises()
  expect(posts.items[1]).toMatchObject({ id: 1, title: '帖子1', type: 2, price: { salePriceWithTax: 12 } })

  loadPrices.mockRejectedValue(new Error('offline'))
  await posts.loadMore()
  // Only the new page is priced: products 80 to 89.
  expect(loadPrices.mock.lastCall![0].ids).toEqual(rows.slice(10).map(({ mpId }) => mpId))
  await posts.reload()
  await flushPromises()
  expect(posts.items).toHaveLength(20)
  expect(posts.items[1].price).toMatchObject({ salePriceWithTax: 12 })

  setMapInfo({ regionCode: 330106 })
  // This request fails too, but `addPrices` still drops prices that don't hold for the current
  // region, in its `finally` block.
  await posts.reload()
  expect(posts.items[1].price).toBeUndefined()
})

/** Simulates that a post's picture or video has loaded. Its height is 100 px. */
function simulateCoverLoad(post: FeedPost, cover: ReturnType<typeof postCoverOf>, naturalWidth: number) {
  // A `div` accepts these properties, whereas an `img` has them as read-only. A width of 160 gives
  // the ratio 160 / 100 = 1.6.
  const target = Object.assign(document.createElement('div'), { naturalWidth, naturalHeight: 100 })
  saveCoverRatio(post, cover, { target } as unknown as Event)
}

test('the picture and the video of a post each have their own proportions', () => {
  const post = { id: 50, attachDTOList: [photo, { type: 2, url: 'film' }] } as FeedPost
  simulateCoverLoad(post, postCoverOf(post), 160)
  // `firstCoverOf` sees only the photo, so this ratio is stored under "50", and the one above
  // under "50 video".
  simulateCoverLoad(post, firstCoverOf(post), 75)
  expect(coverRatioOf(post)).toBe(1.6)
  expect(coverRatioOf(post, firstCoverOf(post))).toBe(0.75)
})

test('a post keeps its shape in the feed that is shown, and has its picture’s proportions in the next one', async () => {
  const load = async () => [{ id: 51, attachDTOList: [photo] }] as PostInfo[]
  const [posts, later] = [0, 1].map(() => useFeedPosts(load, { loads: 'later' }))
  await posts.refresh()
  // The detached element reports a top of 0, which isn't below the screen, so the ratio is stored
  // but the shown post keeps its shape.
  simulateCoverLoad(posts.items[0], postCoverOf(posts.items[0]), 160)
  await posts.reload()
  expect(posts.items[0].coverRatio).toBeUndefined()
  // This feed hasn't held the post yet, so it looks up the stored ratio instead of copying the
  // earlier post's missing one.
  await later.refresh()
  expect(later.items[0].coverRatio).toBe(1.6)
})
