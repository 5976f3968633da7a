import { postList, type PostInfo } from '@/api/post'
import type { MpPriceStock } from '@/api/price'
import { usePagedList } from '@/hooks'
import { noteFailure } from '@/utils/failures'
import { GoodsPriceModel } from '@/utils/goods-price'
import { addGoodsPrices } from '@/shop/goods/goods-details'
import type { GoodsRow } from '@/shop/goods/goods-settings'
import { searchGuid } from '../search/search-page-type'

/** A post with its cover and with the price of the product that it shows. */
export type FoundPost = PostInfo & Partial<Omit<MpPriceStock, 'mpId' | 'storeId'>> & { firstImg?: string }

/** A film shows itself before all pictures. */
export const coverOf = ({ attachDTOList: media = [] }: PostInfo) =>
  media.find(({ type, imageUrl }) => type === 2 && imageUrl)?.imageUrl ?? media[0]?.url

/** The posts that go with a word. */
export const useFoundPosts = (keyword: string) =>
  usePagedList<FoundPost>(
    async (pageNo, pageSize) => {
      const { data } = await postList({ pageNo, pageSize, keyword, guid: searchGuid(), historyType: 0 })
      const posts = (data?.postList ?? []).map((post) => ({
        ...new GoodsPriceModel(),
        ...post,
        firstImg: coverOf(post),
      }))
      const goods = posts.filter(({ mpId }) => mpId) as unknown as GoodsRow[]
      addGoodsPrices(goods).catch((error) => noteFailure('post prices', error))
      return posts
    },
    { ask: 'once' },
  )
