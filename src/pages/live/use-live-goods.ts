import { computed, ref, shallowRef } from 'vue'
import { liveProductInfo, type LiveGoods } from '@/api/live-room'
import { searchResultMpPriceStockList, type MpPriceStock } from '@/api/price'
import type { Id } from '@/api/types'
import { reloadAt, useNewPlace } from '@/hooks'
import { onOutdated } from '@/kit/pages'
import { useRetry } from '@/shop/block/use-retry'
import { priceChangesAt } from '@/shop/goods/goods-details'
import { isPricedHere, priceQuestion } from '@/store/shop'
import { refusalOf } from '@/utils/failures'
import { withPromotionPrice } from '@/utils/goods-price'
import { newestOnly } from '@/utils/newest-only'

/** One of a live's goods, with its price and stock at the shopper's place as soon as they are known. */
export type LiveGoodsItem = LiveGoods & Partial<MpPriceStock>

/** What kind of promotion it is says its sub-type, whose number stands within the kind's hundred. */
const withKind = (price: MpPriceStock): MpPriceStock =>
  price.hermesSubType ? { ...price, hermesType: Math.floor(price.hermesSubType / 100) * 100 } : price

/** What a live sells, nothing until it is known. `reload` whenever it may have changed; the old prices stay meanwhile. */
export function useLiveGoods(liveId: () => Id) {
  const goods = shallowRef<LiveGoods[]>()
  const prices = shallowRef(new Map<string, MpPriceStock>())
  const productList = computed(() =>
    goods.value?.map((row): LiveGoodsItem => ({ ...row, ...prices.value.get(String(row.mpId)) })),
  )
  /** Why the latest question has failed, where the server says so. */
  const refusal = ref<string>()
  const begin = newestOnly()

  const retry = useRetry(reload)
  async function reload() {
    const isNewest = begin()
    try {
      const { data } = await liveProductInfo({ liveId: liveId() })
      if (!isNewest()) return
      goods.value = data
      refusal.value = undefined
      if (!data.length) return retry.rest()
      const ids = data.map(({ mpId }) => mpId)
      const answer = await searchResultMpPriceStockList({ ids, ...priceQuestion(), queryHermesTag: 1 })
      if (!isNewest()) return
      const found = new Map<string, MpPriceStock>()
      for (const row of answer.data) found.set(String(row.mpId), { ...found.get(String(row.mpId)), ...row })
      prices.value = new Map([...found].map(([mpId, row]) => [mpId, withPromotionPrice(withKind(row))]))
      retry.rest()
    } catch (error) {
      if (!isNewest()) return
      prices.value = new Map([...prices.value].filter(([, price]) => isPricedHere(price)))
      refusal.value = refusalOf(error)
      retry.later(error)
    }
  }
  useNewPlace((isReturn) => isReturn || reload()) // lives ask at each show
  onOutdated(reload)
  reloadAt(() => (productList.value ?? []).map(priceChangesAt), reload)
  return { productList, refusal, reload }
}
