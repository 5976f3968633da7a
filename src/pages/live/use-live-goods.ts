import { ref, shallowRef } from 'vue'
import { liveProductInfo, type LiveGoods } from '@/api/live-room'
import { getPricesOfRows, type MpPriceStock } from '@/api/price'
import type { Id } from '@/api/types'
import { reloadAt, useNewPlace } from '@/hooks'
import { onRefused } from '@/kit/pages'
import { useRetry } from '@/shop/block/use-retry'
import { noPrice, priceChangesAt } from '@/shop/goods/goods-details'
import { isPricedHere, priceQuestion } from '@/store/shop'
import { refusalOf } from '@/utils/failures'
import { withPromotionPrice } from '@/utils/goods-price'
import { newestOnly } from '@/utils/newest-only'

/** One of a live's goods, with its price and stock at the shopper's place as soon as they are known. */
export type LiveGoodsItem = LiveGoods & Partial<MpPriceStock>

/** What a live sells, nothing until it is known. `reload` whenever it may have changed; the old rows stay meanwhile. */
export function useLiveGoods(liveId: () => Id) {
  const productList = shallowRef<LiveGoodsItem[]>()
  /** Why the latest question has failed, where the server says so. */
  const refusal = ref<string>()
  const begin = newestOnly()

  const retry = useRetry(reload)
  async function reload() {
    const isNewest = begin()
    try {
      const goods = (await liveProductInfo({ liveId: liveId() })).data
      if (!isNewest()) return
      const known = new Map(productList.value?.map((row) => [String(row.mpId), row]))
      productList.value = goods.map((row) => ({ ...known.get(String(row.mpId)), ...row }))
      refusal.value = undefined
      if (!goods.length) return retry.rest()
      const ids = goods.map(({ mpId }) => mpId)
      const prices = (await getPricesOfRows({ ids, ...priceQuestion(), queryHermesTag: 1 })).data ?? []
      if (!isNewest()) return
      const priceOf = new Map(prices.map((price) => [String(price.mpId), withPromotionPrice(price)]))
      productList.value = goods.map((row) => ({ ...row, ...priceOf.get(String(row.mpId)) }))
      retry.rest()
    } catch (error) {
      if (!isNewest()) return
      productList.value = productList.value?.map((row) => (isPricedHere(row) ? row : { ...row, ...noPrice }))
      refusal.value = refusalOf(error)
      retry.later(error)
    }
  }
  useNewPlace((isReturn) => isReturn || reload()) // lives ask at each show
  onRefused(reload)
  reloadAt(() => (productList.value ?? []).map(priceChangesAt), reload)
  return { productList, refusal, reload }
}
