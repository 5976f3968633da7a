import { computed, ref, shallowRef } from 'vue'
import { liveProductInfo, type LiveGoods } from '@/api/live-room'
import { searchResultMpPriceStockList, type MpPriceStock } from '@/api/price'
import type { Id } from '@/api/types'
import { reloadAt, useGoodsReload, useRetry } from '@/hooks'
import { onOutdated } from '@/kit/pages'
import { nextPriceChangeOf } from '@/shop/goods/goods-details'
import { isPricedForPlace, priceQueryFor } from '@/store/shop'
import { refusalTextOf } from '@/utils/failures'
import { withPromotionPrice } from '@/utils/goods-price'
import { newestOnly } from '@/utils/newest-only'

/** Product in a live stream. The price and stock at the shopper's location are added once they are loaded. */
export type LiveGoodsItem = LiveGoods & Partial<MpPriceStock>

/** Adds the type of the promotion, which is its sub-type rounded down to hundreds: 1502 belongs to 1500. */
const withPromotionType = (price: MpPriceStock): MpPriceStock =>
  price.hermesSubType ? { ...price, hermesType: Math.floor(price.hermesSubType / 100) * 100 } : price

/**
 * Returns the goods of a live stream with their prices. The caller loads them by `reload`, which keeps the old prices
 * until the new ones arrive.
 */
export function useLiveGoods(liveId: () => Id) {
  const goods = shallowRef<LiveGoods[]>()
  const prices = shallowRef(new Map<string, MpPriceStock>())
  const productList = computed(() =>
    goods.value?.map((row): LiveGoodsItem => ({ ...row, ...prices.value.get(String(row.mpId)) })),
  )
  /** Reason why the latest request has failed, if the server gave one. */
  const refusal = ref<string>()
  const beginRequest = newestOnly()

  const retry = useRetry(reload)
  async function reload() {
    const isNewest = beginRequest()
    try {
      const { data } = await liveProductInfo({ liveId: liveId() })
      if (!isNewest()) return
      goods.value = data
      refusal.value = undefined
      if (!data.length) return retry.stopRetrying()
      const ids = data.map(({ mpId }) => mpId)
      const response = await searchResultMpPriceStockList({ ids, ...priceQueryFor(), queryHermesTag: 1 })
      if (!isNewest()) return
      const found = new Map<string, MpPriceStock>()
      for (const row of response.data) found.set(String(row.mpId), { ...found.get(String(row.mpId)), ...row })
      prices.value = new Map([...found].map(([mpId, row]) => [mpId, withPromotionPrice(withPromotionType(row))]))
      retry.stopRetrying()
    } catch (error) {
      if (!isNewest()) return
      prices.value = new Map([...prices.value].filter(([, price]) => isPricedForPlace(price)))
      refusal.value = refusalTextOf(error)
      retry.scheduleRetry(error)
    }
  }
  useGoodsReload((isReturn) => isReturn || reload()) // when the viewer comes back to the page, its `onShow` already reloads the goods
  onOutdated(reload)
  reloadAt(() => (productList.value ?? []).map(nextPriceChangeOf), reload)
  return { productList, refusal, reload }
}
